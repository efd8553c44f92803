// Log lines made of pieces, which need no conversion: `JobLogger::Log("Sleeping cats: ", count)`.
#pragma once

#include "engine/base/Log.h"

#include <sstream>

namespace Purrfold::JobLogger {

template <class... Segments> std::string AppendToString(const Segments&... segments) {
    std::ostringstream text;
    (text << ... << segments);
    return text.str();
}

template <class... Segments> void Log(const Segments&... segments) {
    LogInfo(AppendToString(segments...));
}
template <class... Segments> void LogWarning(const Segments&... segments) {
    Purrfold::LogWarning(AppendToString(segments...));
}
template <class... Segments> void LogError(const Segments&... segments) {
    Purrfold::LogError(AppendToString(segments...));
}

} // namespace Purrfold::JobLogger
