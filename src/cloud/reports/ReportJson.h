// Reports as JSON. Only for those who send them: the library's header is a large one.
#pragma once

#include "state/outside/Reporting.h"

#include <nlohmann/json.hpp>

namespace Purrfold {

using Json = nlohmann::ordered_json;

Json ToJson(const LogValue& value);
Json ToJson(const LogValues& values);
std::string ToText(const Json& json); // one line; broken letters are replaced

} // namespace Purrfold
