/*
 * Works out where a number of opened cards lies in the table of presents, and hands out the
 * presents that are reached. Both searches return pointers into the table they are given, so it
 * must outlive the results. SegmentAt also counts on rows in rising order.
 */
#include "screens/collection/CollectionProgress.h"

#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"
#include "engine/base/Log.h"
#include "state/debts/Debts.h"

namespace Purrfold {

const std::vector<CollectionRewardSettings>& CollectionRewards() {
    return Service<ICollectionRewardSettingsProvider>().Settings();
}

CollectionSegment SegmentAt(const std::vector<CollectionRewardSettings>& rows, int opened) {
    // With rows at 5, 15 and 30, 7 opened cards give length 10, position 2 and the row at 15. 20
    // cards give length 15, position 5 and no present; 30 give an empty segment.
    int start = 0;
    for (const CollectionRewardSettings& row : rows) {
        if (row.KnownItemsCount > opened)
            return {row.KnownItemsCount - start, opened - start, &row == &rows.back() ? nullptr : &row};
        start = row.KnownItemsCount;
    }
    return {};
}

std::vector<const CollectionRewardSettings*> ReachedBetween(const std::vector<CollectionRewardSettings>& rows,
                                                            int before, int after) {
    std::vector<const CollectionRewardSettings*> reached;
    // The lower bound is left out and the upper one counts: going from 4 to 5 reaches a row at 5,
    // going from 5 to 6 doesn't reach it again.
    for (const CollectionRewardSettings& row : rows)
        if (row.KnownItemsCount > before && row.KnownItemsCount <= after && &row != &rows.back())
            reached.push_back(&row);
    return reached;
}

namespace {
Task<> Deliver(const RewardData& reward) {
    // The reward is held by reference across this wait, so it must outlive it. The world is looked
    // up afterwards because it can change meanwhile.
    const auto result = co_await WorldRewards::Instance().Give(reward, RewardSource::ITEM_COLLECTION);
    World* world = World::Find();
    if (!world || (result != RewardCheckResult::ERROR && result != RewardCheckResult::NO_ROOM)) co_return;
    OweToBoard(world->levelState, RewardCompiler::CompileRewardStuff(reward));
}
} // namespace

void GiveCollectionReward(const CollectionRewardSettings& row) {
    // Release lets the delivery run on without an owner, so closing a window doesn't stop it.
    if (const RewardData* reward = RewardLoader::Instance().Get(row.RewardName))
        Spawn(Deliver(*reward)).Release();
    else
        LogError("[ItemCollection] no reward " + row.RewardName);
}

} // namespace Purrfold
