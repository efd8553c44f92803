// Points and colours in the drawing's JSON files: [1.5, 2] and "#RRGGBB" or "#RRGGBBAA".
#pragma once

#include "engine/base/Math.h"

#include <nlohmann/json_fwd.hpp>

namespace Purrfold {

Vec2 ReadVec2(const nlohmann::json& json);
Color ReadColor(const nlohmann::json& json);

} // namespace Purrfold
