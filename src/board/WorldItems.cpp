/*
 * Carries out what the player and the game do to single items: taps, rewards, sales, upgrades,
 * damage and the end of an item. The Can methods find the reason against an act before it changes
 * anything. Tap picks one way by the item's data; a drop goes from GiveDrop, by way of
 * GiveDropRewards if there are windows, to OnDropGiven, which finishes it. LeftInside keeps what
 * an interrupted drop still owes. Whatever is needed of an item after its removal, such as state
 * and cell, is copied before.
 */
#include "board/WorldItems.h"

#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/AviaryLoader.h"
#include "data/catalogue/CollectionCards.h"
#include "data/catalogue/ItemLoader.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"
#include "state/Clock.h"
#include "state/money/Sale.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "state/settings/SettingsPreset.h"

namespace Purrfold {

// ---- New items

namespace {
void Learn(const ItemData& item) {
    if (HasCard(item)) Player().ItemAddedToCollection(item.Name);
}
} // namespace

WorldItems::WorldItems(World& world)
    : _world(world) {
    _onAdded = world.board.OnItemAdded.Connect([this](const BoardItem& item) { OnAdded(item); });
    if (!Service<Location>().IsCamp()) return;
    // Items that the board already holds do not pass through OnAdded here, so the camp's awake
    // ones are learned now; they are not counted and bring no create reward.
    for (const BoardItem* item : world.board.Items())
        if (world.board.IsAwake(*item)) Learn(*item->Data);
}

void WorldItems::OnAdded(const BoardItem& item) {
    Learn(*item.Data);
    ++Service<SessionCounts>().Create[item.Name()];
    if (const auto progress = Player().CurrentLevel()) ++progress->Run.Create[item.Name()];
    if (const RewardData* reward = item.Data->GetCreateReward())
        WorldRewards::Instance().GiveAndForget({reward}, RewardSource::CREATE, item.State);
}

// ---- Taps

namespace {
// Goes through all that the drop can turn out to be, so one healing result among many is enough to
// ask.
bool GivesHealing(const ItemData& item) {
    return item.DropReward && std::ranges::any_of(item.DropReward->List, [](const auto& one) {
               const RewardData* reward = RewardLoader::Instance().Get(one.Result);
               return reward && std::ranges::any_of(reward->Stuff, [](const StuffPointer& stuff) {
                          return stuff->Type == StuffHeal::TYPE;
                      });
           });
}
} // namespace

// What is precious at home; and a sun with nothing to shine on, but for islands, where points count.
bool WorldItems::AsksBeforeTap(const ItemData& item) const {
    const auto& location = Service<Location>();
    if (!SettingsPreset::GameSettings().tapConfirm) return false;
    if (item.TapConfirm && (location.IsCamp() || location.IsEvent())) return true;
    return !location.IsLevel() && GivesHealing(item) && !_world.deadLand.CanHealAround();
}

Refusal WorldItems::CanTap(ItemId id) const {
    const BoardItem* item = _world.board.Find(id);
    if (!item) return Refusal::NoItem;
    if (_world.levelState.IsFinished) return Refusal::LevelFinished;
    if (item->Data->Draggable && _world.hand.IsDragging()) return Refusal::HandIsFull;
    if (!_world.board.IsAwake(*item)) return Refusal::OnDeadLand;
    return item->CanInteract() ? Refusal::None : Refusal::Busy;
}

TapResult WorldItems::Tap(ItemId id, Confirmed confirmed) {
    if (CanTap(id) != Refusal::None) return TapResult::Refused; // nothing to say: the item does not listen
    const Board::Act act(_world.board);
    const BoardItem& item = *_world.board.Find(id);
    const ItemData& data = *item.Data;
    ++Service<SessionCounts>().Tap[data.Name];
    if (const auto progress = Player().CurrentLevel()) ++progress->Run.Tap[data.Name];

    if (confirmed == Confirmed::No && AsksBeforeTap(data)) return TapResult::NeedsConfirmation;

    // Comes before the choice below, so that the first present is paid whichever way the tap goes,
    // even when the drop itself is not ready.
    if (data.GetFirstDropReward() && !item.State->FirstDropRewardRecieved)
        GiveFirstDrop(*item.State, item.Cell);

    // The order decides: an item with an upgrade never gets to its store or its drop. When the
    // upgrade item is missing, it is only selected.
    if (!data.UpgradeItemName.empty()) {
        if (ItemLoader::Instance().Get(data.UpgradeItemName)) return TapResult::OpenUpgrade;
        LogError("Missing item: " + data.UpgradeItemName);
    } else if (ItemPartsLoader::Instance().CatHouse(data.Name)) {
        // Only a house with cats in it opens; an empty one is refused, but the tap still counts
        // for the quests.
        const auto house = item.State->GetCatHouse();
        const bool isAsleep = house && house->CatIDs.Count() > 0;
        if (!isAsleep) _world.Refuse(Refusal::NobodySleeps, id);
        ReportTap(data);
        return isAsleep ? TapResult::OpenCatHouse : TapResult::Refused;
    } else if (_world.stores.CanTap(id)) {
        _world.stores.Tap(id); // counts for quests when something comes out
        _world.Report("TAP", data);
        return TapResult::RewardGiven;
    } else if (data.DropReward) {
        return GiveDrop(item);
    } else if (ItemStores::SettingsOf(item)) {
        return TapResult::Selected; // it is empty
    }
    ReportTap(data);
    return TapResult::Selected;
}

std::optional<std::int64_t> WorldItems::SecondsToReward(ItemId id) {
    const BoardItem* item = _world.board.Find(id);
    if (!item || !item->Data->DropReward) return std::nullopt;
    // A reward in the future was none: the clock was set.
    std::int64_t& last = item->State->LastRewardTime;
    // A last reward at 1000 and a cooldown of 60 leave 30 seconds at 1030 and 0 at 1100. If it
    // lies at 5000 while the clock says 1000, it becomes 1000 and the cooldown runs from now. So
    // this question can change the item's state.
    last = std::min(last, NowSeconds());
    const auto cooldown = std::int64_t(std::ceil(item->Data->GetCooldown(last)));
    return std::max<std::int64_t>(0, last + cooldown - NowSeconds());
}

namespace {
void ReportGems(const ItemData& item, const StuffList& stuffs) {
    if (item.GetTypeName() != "Cat_Gems") return;
    for (const auto& money : RewardCompiler::SplitStuff<StuffMoney>(stuffs).Found)
        if (money->Name == MoneyName::GEMS)
            return Service<IGameLogging>().OnGemsReceived(item.Name, money->GetCount());
}
} // namespace

TapResult WorldItems::GiveDrop(const BoardItem& item) {
    const ItemId id = item.Id;
    if (std::ranges::count(item.Data->Tags, "Offer_Chests") > 0)
        Service<IGameLogging>().OnSpecialChestClicked(item.Name());
    // There is a value here: Tap comes this way only for an item on the board with a DropReward.
    if (*SecondsToReward(id) > 0) {
        _world.Refuse(Refusal::NotReady, id);
        return TapResult::Refused;
    }
    // Rewards left from an earlier try come again by name. A new choice would let the player close
    // a window and tap for something better.
    const auto& left = item.State->LeftInside;
    DropReward drop = WorldRewards::Instance().CompileDropReward(
        left.empty() ? item.Data->DropReward->Get() : left, item.State.get(), item.Cell);
    if (drop.Why != Refusal::None) {
        _world.Refuse(drop.Why, id);
        return TapResult::Refused;
    }
    // Without windows the drop ends now. With them it goes on by itself, so RewardGiven may be
    // returned before the player has answered.
    if (drop.Rewards.empty())
        OnDropGiven(id, drop);
    else
        Spawn(GiveDropRewards(id, std::move(drop))).Release();
    return TapResult::RewardGiven;
}

// Nobody touches the item while a window may ask about its reward.
Task<> WorldItems::GiveDropRewards(ItemId id, DropReward drop) {
    // Kept in the coroutine's own frame: after a wait this object may be gone, so the address is
    // compared with the world in play before anything is touched.
    World& world = _world;
    world.board.SetUser(id, ItemUser::Agent);
    const auto source = world.board.Find(id)->State;
    bool isRefused = false;
    for (const RewardData* reward : drop.Rewards) {
        if (isRefused) break;
        const auto result =
            co_await WorldRewards::Instance().Give(*reward, RewardSource::TAP, source, drop.Options);
        if (World::Find() != &world) co_return; // the player has left the board
        isRefused = result != RewardCheckResult::SUCCESS;
        // Crossed out after each success, not at the end: if A, B and C are owed and B's window is
        // closed, A is paid and B and C stay inside.
        if (!isRefused) CrossOut(*source, drop, *reward);
    }
    const BoardItem* item = world.board.Find(id);
    // The item went, or the id means another one, since a window was opened: then there is nobody
    // to release and nothing to finish.
    if (!item || item->State != source) co_return;
    const Board::Act act(world.board);
    world.board.SetUser(id, ItemUser::Nobody);
    if (!isRefused) OnDropGiven(id, drop);
}

// What was given is given, also when the player leaves the next one closed: that stays inside.
void WorldItems::CrossOut(ItemState& item, const DropReward& drop, const RewardData& given) {
    auto& left = item.LeftInside;
    // The list is filled at the first payment; an empty one means a drop that is still untouched.
    // One entry goes for each reward, so of A, A, B a paid A leaves A, B.
    if (left.empty()) left = drop.Options.RewardNames;
    if (const auto done = std::ranges::find(left, given.Name); done != left.end()) left.erase(done);
}

// What comes at once waits for the rest: a chest that stays closed gives nothing.
void WorldItems::OnDropGiven(ItemId id, const DropReward& drop) {
    const BoardItem* item = _world.board.Find(id);
    if (!item) return;
    const ItemData& data = *item->Data;
    const StuffList stuff = RewardCompiler::CollectStuffs(drop.Stuff, drop.Options);
    const auto result = stuff.empty() ? RewardCheckResult::SUCCESS
                                      : WorldRewards::Instance().GiveStuffsNoBubble(
                                            stuff, RewardSource::TAP, item->State.get(), drop.Options);
    // What could not be given is still inside.
    if (result == RewardCheckResult::OVERFLOW) _world.Refuse(Refusal::WalletIsFull, id);
    const bool mayWork = result == RewardCheckResult::OVERFLOW || drop.Rewards.empty();
    // An overflow leaves the item and LeftInside for another tap, and so does any other failure
    // when the drop had no windows. After paid windows another failure no longer holds up the end:
    // the item goes or begins its cooldown.
    if (result != RewardCheckResult::SUCCESS && mayWork) return;
    ReportGems(data, stuff);
    item->State->LeftInside.clear();
    if (data.Disposable) {
        // Both are copied, for the item is gone after Remove, while the fade reward still needs
        // its state and its place.
        const auto state = item->State;
        const CellCoords cell = item->Cell;
        _world.board.Remove(id, ItemRemoveSource::REWARDGIVEN);
        GiveFadeReward(data, state, cell);
    } else {
        // The cooldown counts from here, so a refused or unfinished drop does not start it.
        item->State->LastRewardTime = NowSeconds();
    }
    ReportTap(data);
}

// A present: nobody is asked, and what can't be given now is owed to this board.
void WorldItems::GiveFirstDrop(ItemState& item, CellCoords cell) {
    item.FirstDropRewardRecieved = true;
    const RewardData& reward = *item.GetProto()->GetFirstDropReward();
    RewardOptions options = NearCell(cell);
    options.RewardNames = {reward.Name};
    WorldRewards::Instance().GiveAtOnce(RewardCompiler::CompileRewardStuff(reward, options),
                                        RewardSource::TAP, &item, options);
}

// Kept apart from the report, since Tap reports a store's tap at once, but it counts only when
// something comes out.
void WorldItems::CountTap(const ItemData& item) {
    _world.board.ProgressAim("tap", {item.Name});
    _world.board.ProgressAim("tap_tag", {item.Tags});
}

void WorldItems::ReportTap(const ItemData& item) {
    CountTap(item);
    _world.Report("TAP", item);
}

// ---- Selling, upgrading, building

Refusal WorldItems::CanSell(ItemId id) const {
    const BoardItem* item = _world.board.Find(id);
    if (!item) return Refusal::NoItem;
    if (!item->Data->Sellable) return Refusal::NotForSale;
    return item->CanInteract() ? Refusal::None : Refusal::Busy;
}

// In the camp it pays SellCost; elsewhere the item goes for nothing.
Refusal WorldItems::Sell(ItemId id) {
    if (const Refusal refusal = CanSell(id); refusal != Refusal::None) return _world.Refuse(refusal, id);
    const Board::Act act(_world.board);
    const BoardItem& item = *_world.board.Find(id);
    const ItemData& data = *item.Data;
    // Paid while the purse is as large as this item made it.
    if (Service<Location>().IsCamp())
        WorldRewards::Instance().GiveAtOnce(ToStuffList(data.SellCost), RewardSource::SELL, nullptr,
                                            NearCell(item.Cell));
    _world.board.Remove(id, ItemRemoveSource::SOLD);
    return Refusal::None;
}

Refusal WorldItems::CanUpgrade(ItemId id) const {
    const BoardItem* item = _world.board.Find(id);
    if (!item) return Refusal::NoItem;
    if (!item->CanInteract()) return Refusal::Busy;
    if (!ItemLoader::Instance().Get(item->Data->UpgradeItemName)) return Refusal::NoNextItem;
    return Player().Money->HasMoney(item->Data->UpgradeCost) ? Refusal::None : Refusal::NotEnoughMoney;
}

Refusal WorldItems::Upgrade(ItemId id, std::optional<MoneyList> price) {
    if (const Refusal refusal = CanUpgrade(id); refusal != Refusal::None) return _world.Refuse(refusal, id);
    const Board::Act act(_world.board);
    const BoardItem& item = *_world.board.Find(id);
    const ItemData& data = *item.Data;
    const auto old = item.State;
    const CellCoords cell = item.Cell;
    const auto upgrade = [&] {
        Replace(id, *ItemLoader::Instance().Get(data.UpgradeItemName));
        return true;
    };
    // The full name is needed: inside the class, Sell means the member above. The replacement is
    // handed to the sale, and any answer but Sold is told to the player as a lack of money.
    if (::Purrfold::Sell({price ? *price : FixPrice(data.UpgradeCost), "uprgade_item", upgrade}) !=
        SaleAnswer::Sold)
        return _world.Refuse(Refusal::NotEnoughMoney, id);
    if (const RewardData* reward = data.GetUpgradeReward())
        WorldRewards::Instance().GiveAtOnce(RewardCompiler::CompileRewardStuff(*reward),
                                            RewardSource::UPGRADE, old.get(), NearCell(cell));
    return Refusal::None;
}

Refusal WorldItems::CanUpgradeAviary(ItemId id) const {
    const BoardItem* item = _world.board.Find(id);
    if (!item) return Refusal::NoItem;
    // An item without an aviary and one at its last state give the same reason. Having just the
    // stars asked for is enough.
    const AviaryStateData* next = item->State->Aviary ? item->State->Aviary->NextStateProto() : nullptr;
    if (!next || !ItemLoader::Instance().Get(next->ItemName)) return Refusal::NoNextItem;
    return Player().StarCount() >= next->StarCount ? Refusal::None : Refusal::NotEnoughStars;
}

Refusal WorldItems::UpgradeAviary(ItemId id, const MoneyList& cost) {
    if (const Refusal refusal = CanUpgradeAviary(id); refusal != Refusal::None)
        return _world.Refuse(refusal, id);
    const Board::Act act(_world.board);
    const auto upgrade = [&] {
        // Looked up when the sale calls, and read before Replace, which takes the item off the
        // board.
        const auto& aviary = *_world.board.Find(id)->State->Aviary;
        Replace(id, *ItemLoader::Instance().Get(aviary.NextStateProto()->ItemName));
        return true;
    };
    if (::Purrfold::Sell({cost, "aviary_upgrade", upgrade}) != SaleAnswer::Sold)
        return _world.Refuse(Refusal::NotEnoughMoney, id);
    return Refusal::None;
}

// Takes no price and tells the player nothing; the caller gets the reason.
Refusal WorldItems::Build(ItemId id) {
    const BoardItem* item = _world.board.Find(id);
    if (!item) return Refusal::NoItem;
    const ItemData* next = ItemLoader::Instance().Get(item->Data->BuildItemName);
    if (!next) return Refusal::NoNextItem;
    Replace(id, *next);
    return Refusal::None;
}

ItemId WorldItems::Replace(ItemId id, const ItemData& next) {
    Board& board = _world.board;
    const Board::Act act(board);
    const CellCoords cell = board.Find(id)->Cell;
    // Removed first, so that its own cells count as empty. From 1x1 to 2x2 three more must be
    // free; if they are not, the new item waits in a bubble and None comes back.
    board.Remove(id, ItemRemoveSource::UPGRADE);
    if (!board.CheckArea(cell, {next.Width, next.Height},
                         [&](CellCoords under) { return board.IsEmpty(under); })) {
        _world.bubbles.Create(cell, {{next.Name}});
        return ItemId::None;
    }
    const ItemId item = board.Place(Board::NewItem(next), cell);
    board.Tell(ItemAppeared{item, next.Name, cell, ItemEntry::Replaced, {}});
    return item;
}

// ---- The end of an item

int WorldItems::TakeDamage(ItemId id, int damage) {
    const BoardItem* item = _world.board.Find(id);
    if (!item) return 0;
    const auto state = item->State;
    if (state->HealthPower <= 0) return state->HealthPower;
    const Board::Act act(_world.board);
    state->HealthPower -= damage;
    _world.board.Tell(ItemDamaged{id, state->HealthPower, item->Data->HealthPower});
    const RewardData* reward = item->Data->GetBreakReward();
    // Health 5 and damage 8 give -3, which is told as it is. Without a break reward the item stays
    // on the board with that.
    if (state->HealthPower > 0 || !reward) return state->HealthPower;
    const CellCoords cell = item->Cell;
    _world.board.Remove(id, ItemRemoveSource::DESTROYBYENEMY);
    WorldRewards::Instance().GiveAndForget({reward}, RewardSource::TAP, state, NearCell(cell));
    return state->HealthPower;
}

// This and UseUp differ only in the source that the board hears. An item that is gone is passed
// over here, as RemoveWithFadeReward takes its presence for granted.
void WorldItems::FadeAway(ItemId id) {
    const BoardItem* item = _world.board.Find(id);
    if (item) RemoveWithFadeReward(id, ItemRemoveSource::TIMEOUT);
}
void WorldItems::UseUp(ItemId id) {
    if (_world.board.Find(id)) RemoveWithFadeReward(id, ItemRemoveSource::COLLECT);
}

void WorldItems::RemoveWithFadeReward(ItemId id, ItemRemoveSource source) {
    const Board::Act act(_world.board);
    const BoardItem& item = *_world.board.Find(id);
    const ItemData& data = *item.Data;
    const auto state = item.State;
    const CellCoords cell = item.Cell;
    // Removed before the reward is given, so that what comes out can stand in the cell it leaves.
    _world.board.Remove(id, source);
    GiveFadeReward(data, state, cell);
}

void WorldItems::GiveFadeReward(const ItemData& data, std::shared_ptr<ItemState> item, CellCoords cell) {
    if (!data.FadeReward || !_world.board.IsActive(cell)) return;
    auto& rewards = WorldRewards::Instance();
    // Each name is tried as an item first, then as a reward; one that is neither gives nothing,
    // and the rest still follow.
    for (const std::string& name : data.FadeReward->Get()) {
        if (ItemLoader::Instance().Get(name))
            rewards.GiveStuffsNoBubble({std::make_shared<StuffItem>(name)}, RewardSource::FADE, nullptr,
                                       NearCell(cell));
        else if (const RewardData* reward = RewardNamed(name))
            rewards.GiveAndForget({reward}, RewardSource::FADE, item, NearCell(cell));
    }
}

} // namespace Purrfold
