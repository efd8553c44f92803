// Tells the quests what happened. Tells nobody until the quests bind their own.
#pragma once

#include "data/catalogue/AimReport.h"
#include "engine/time/Task.h"

#include <string_view>

namespace Purrfold {

class QuestReports {
public:
    virtual ~QuestReports() = default;
    virtual void ProgressAim(std::string_view /*code*/, const AimParameters& /*parameters*/ = {}) {}
    // The camp has just opened, or the player's own quests begin for another reason.
    virtual void OpenPlayerQuests() {}
    // The level is won.
    virtual Task<> EndBoardQuests() { co_return; }
};

} // namespace Purrfold
