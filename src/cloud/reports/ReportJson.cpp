/*
 * Turns report values into JSON objects and JSON into text, for storing and for sending.
 */
#include "cloud/reports/ReportJson.h"

namespace Purrfold {

Json ToJson(const LogValue& value) {
    return std::visit([](const auto& plain) { return Json(plain); }, static_cast<const LogVariant&>(value));
}

Json ToJson(const LogValues& values) {
    Json json = Json::object();
    for (const auto& [name, value] : values)
        json[name] = ToJson(value);
    return json;
}

std::string ToText(const Json& json) {
    // The default handler would throw on invalid UTF-8.
    return json.dump(-1, ' ', false, Json::error_handler_t::replace);
}

} // namespace Purrfold
