// The built-in tests that conditions name as "prep." and a code, such as `prep.is_camp`.
#pragma once

#include "data/formats/Conditions.h"

#include <string_view>

namespace Purrfold {

// None for a code that no test has.
std::shared_ptr<const BaseConditionData> MakePreparedCondition(std::string_view code, bool inversion);

} // namespace Purrfold
