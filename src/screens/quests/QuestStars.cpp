/*
 * Adds up the stars in a quest's rewards, and for a main quest the level's own; without a world or
 * outside a level the sum is 0.
 */
#include "screens/quests/QuestStars.h"

#include "board/World.h"
#include "data/catalogue/LevelData.h"
#include "data/catalogue/QuestData.h"
#include "data/formats/StuffKinds.h"
#include "state/outside/Location.h"

namespace Purrfold {

int StarsFor(const QuestData& quest) {
    const World* world = World::Find();
    if (!world || !Service<Location>().IsLevel()) return 0;
    // A main quest in a level of 3 stars whose rewards hold one more star gives 4.
    int stars = quest.IsMain ? world->levelData.StarCount : 0; // the win's own
    for (const RewardData* reward : quest.Rewards)
        for (const StuffPointer& stuff : reward->Stuff)
            if (const auto star = As<StuffStar>(stuff)) stars += star->GetMaxCount();
    return stars;
}

} // namespace Purrfold
