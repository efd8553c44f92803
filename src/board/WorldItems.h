// What the player does with single items, apart from dragging them: tap, sell, upgrade.
#pragma once

#include "board/BoardEvents.h"
#include "data/formats/StuffMoney.h"
#include "engine/time/Task.h"

namespace Purrfold {

struct ItemData;
class World;
struct DropReward;
struct RewardData;

// What a tap came to. Where it names a window, the view opens it. An item with an aviary opens its panel,
// too.
enum class TapResult {
    Refused, // the event says why
    Selected,
    NeedsConfirmation, // call again with Confirmed::Yes
    RewardGiven,
    OpenUpgrade,
    OpenCatHouse,
};
enum class Confirmed { No, Yes };

class WorldItems {
public:
    explicit WorldItems(World& world);

    Refusal CanTap(ItemId item) const;
    TapResult Tap(ItemId item, Confirmed confirmed = Confirmed::No);
    void CountTap(const ItemData& item); // for the quests
    // Until a tap gives its reward again; 0 when it is ready, nothing when taps give none.
    std::optional<std::int64_t> SecondsToReward(ItemId item);

    Refusal CanSell(ItemId item) const;
    Refusal Sell(ItemId item); // for money in the camp, for nothing elsewhere
    Refusal CanUpgrade(ItemId item) const;
    // For the price that the player was shown, or else the usual one.
    Refusal Upgrade(ItemId item, std::optional<MoneyList> price = {});
    Refusal CanUpgradeAviary(ItemId item) const;
    Refusal UpgradeAviary(ItemId item, const MoneyList& cost);
    Refusal Build(ItemId item); // a cat has finished it

    // Another item in its place. It goes into a bubble when it is too large, and then there is none.
    ItemId Replace(ItemId item, const ItemData& next);
    int TakeDamage(ItemId item, int damage); // gives the health that is left
    // Its time was over, or cats have taken all of it. What it leaves behind comes to lie near its cell.
    void FadeAway(ItemId item);
    void UseUp(ItemId item);

private:
    void OnAdded(const BoardItem& item);
    bool AsksBeforeTap(const ItemData& item) const;
    TapResult GiveDrop(const BoardItem& item);
    Task<> GiveDropRewards(ItemId item, DropReward drop);
    static void CrossOut(ItemState& item, const DropReward& drop, const RewardData& given);
    void GiveFirstDrop(ItemState& item, CellCoords cell);
    void OnDropGiven(ItemId item, const DropReward& drop);
    void RemoveWithFadeReward(ItemId item, ItemRemoveSource source);
    void GiveFadeReward(const ItemData& data, std::shared_ptr<ItemState> item, CellCoords cell);
    void ReportTap(const ItemData& item);

    World& _world;
    Connection _onAdded;
};

} // namespace Purrfold
