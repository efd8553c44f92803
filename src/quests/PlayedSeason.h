// The quests of the season that the player plays, one at a time.
#pragma once

#include "state/outside/SeasonQuests.h"

#include <memory>

namespace Purrfold {

class SeasonState;

class PlayedSeason final : public SeasonQuests {
public:
    void InitQuests() override;

private:
    std::shared_ptr<SeasonState> _season;
};

} // namespace Purrfold
