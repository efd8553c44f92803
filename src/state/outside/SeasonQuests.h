// Runs the quests of the current season. There are none until the quests bind their own.
#pragma once

namespace Purrfold {

class SeasonQuests {
public:
    virtual ~SeasonQuests() = default;
    virtual void InitQuests() {} // looks again at which quest may run
};

} // namespace Purrfold
