/*
 * Formats the present local time into a fixed buffer; a result over 31 characters comes back
 * empty.
 */
#include "engine/time/LocalTime.h"

#include <ctime>

namespace Purrfold {

std::string LocalMoment(const char* form) {
    const std::time_t now = std::time(nullptr);
    std::tm parts{};
    ::localtime_r(&now, &parts);
    char text[32];
    return {text, std::strftime(text, sizeof text, form, &parts)};
}

} // namespace Purrfold
