// What rewards ask the player, or tell. Features above the board put their windows here:
//
//     Service<RewardWindows>().openChest = &AskToOpenChest;
//
// Whatever nobody has put here yet is answered with no, and hints are not shown.
#pragma once

#include "data/RewardOptions.h"
#include "data/formats/StuffMoney.h"
#include "engine/time/Task.h"

#include <functional>

namespace Purrfold {

class StuffHint;
struct ItemData;
struct ItemState;
struct RewardData;
using ItemStatePointer = std::shared_ptr<ItemState>;

struct RewardWindows {
    // Whether the player opens it for this price, which is taken afterwards.
    std::function<Task<bool>(const RewardData&, ItemStatePointer chest, const MoneyList& price)> openChest;
    // What the player takes out of it for this price, which is taken afterwards; nothing when it was closed
    // again.
    std::function<Task<StuffList>(const RewardData&, ItemStatePointer chest, const MoneyList& price)>
        chooseFromChest;
    // Whether it was bought for real money; the goods come with the purchase.
    std::function<Task<bool>(const RewardData&, ItemStatePointer chest)> buyChest;

    std::function<void(const StuffHint&)> showHint; // `CountAsRead` at its end, or it comes again
    // Whether what home teaches may be shown now. Whoever says no settles the debts when it may.
    std::function<bool()> mayTeach;
    std::function<void(int preset, const ItemData*)> offerSubscription;
    // Islands that were owned already, and the gems that were paid back for them.
    std::function<void(std::vector<std::string> islands, int gems)> tellCompensation;
    // The camp has another shape since it was last seen.
    std::function<void()> tellCampMoved;
    // What a film was watched for: it waits in a bubble at the cell.
    std::function<void(const ItemData&, std::optional<CellCoords>)> showFilmReward;
};

} // namespace Purrfold
