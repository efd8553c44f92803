/*
 * Keeps the quests of just the current season registered in WorldQuests; calling it again for the
 * same season only looks for quests to add.
 */
#include "quests/PlayedSeason.h"

#include "quests/WorldQuests.h"
#include "state/events/SeasonStateList.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

void PlayedSeason::InitQuests() {
    auto& quests = WorldQuests::Instance();
    const auto current = Player().SeasonStates->GetCurrent();
    // _season still holds the former season here, so its quests can be found and removed.
    if (_season && _season != current) quests.Remove(*_season);
    _season = current;
    if (!current) return;
    if (QuestsSM* manager = quests.Find(*current)) return manager->InitQuests();
    if (const auto* models = SeasonQuestLoader::Instance().GetSeasonQuests(current->Name))
        quests.Register(*current, *models, {.maxQuests = 1, .container = "SeasonState"});
}

} // namespace Purrfold
