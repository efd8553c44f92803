/*
 * Works out the stars that quests bring on the current level, from the World and Location of the
 * moment; elsewhere the counts are 0. StarsFor counts for a single quest, StarsOfIsland adds it up
 * over the level's tables, and IsStarLeft applies it to the quests still running.
 */
#include "quests/QuestStars.h"

#include "board/World.h"
#include "data/catalogue/LevelData.h"
#include "data/catalogue/QuestData.h"
#include "data/formats/StuffKinds.h"
#include "quests/WorldQuests.h"
#include "state/outside/Location.h"

namespace Purrfold {

int StarsFor(const QuestData& quest) {
    const World* world = World::Find();
    if (!world || !Service<Location>().IsLevel()) return 0;
    int stars = quest.IsMain ? world->levelData.StarCount : 0; // the win's own
    // A main quest on a level with a StarCount of 1, with a star reward of at most 2, makes 3.
    for (const RewardData* reward : quest.Rewards)
        for (const StuffPointer& stuff : reward->Stuff)
            if (const auto star = As<StuffStar>(stuff)) stars += star->GetMaxCount();
    return stars;
}

int StarsOfIsland() {
    int stars = 0;
    if (const World* world = World::Find())
        for (const QuestData* quest : world->levelData.Quests.InOrder())
            stars += StarsFor(*quest);
    return stars;
}

bool EndsIsland(const QuestData& quest) {
    return quest.IsMain && quest.Source == QuestSource::LEVEL && Service<Location>().IsLevel();
}

bool IsStarLeft() {
    // Main quests are left out, since claiming one is what ends the island.
    return std::ranges::any_of(WorldQuests::Instance().Quests(), [](const QuestPointer& quest) {
        return quest->Status == QuestStatus::ACTIVE && quest->Proto->Source == QuestSource::LEVEL &&
               !quest->Proto->IsMain && StarsFor(*quest->Proto) > 0;
    });
}

} // namespace Purrfold
