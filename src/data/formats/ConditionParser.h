// Compiles condition texts; the language is described in Conditions.h.
#pragma once

#include "data/formats/Cell.h"
#include "data/formats/Conditions.h"

namespace Purrfold {

class ConditionParser {
public:
    // nullptr for no condition.
    static ConditionPointer Parse(Cell text);
    // Into an existing condition's groups: `a&&b` is one.
    static ConditionGroup ParseOrElement(std::string_view text);
};

} // namespace Purrfold
