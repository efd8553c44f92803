// One analytics session: when it was, and what was done in it.
#pragma once

#include "state/outside/Reporting.h"

namespace Purrfold {

struct GameSession {
    std::string guid;
    std::int64_t startTime = 0, lastEventTime = 0; // the device's, in Unix seconds
    SessionCounts counts;

    static GameSession New(std::int64_t now);
    static std::optional<GameSession> Read(const std::string& text);
    std::string Write() const;
    LogValues Report() const; // of its end
};

std::string MakeGuid(); // "0f8fad5b-d9cb-469f-a165-70867728950e"

} // namespace Purrfold
