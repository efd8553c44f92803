/*
 * Keeps the stock and the schedules of store items. Start runs when an item awakes: it makes the
 * store's state if there is none, lets Grow catch up on due refills and sets the throwing going;
 * after that Grow and Throw arm their own timers. Taps and throws end in PullOut, a coroutine that
 * may wait for a film or a window, while cats take goods through FinishCollect. Several of these
 * steps can remove the item, so ids are looked up again after them.
 */
#include "board/ItemStores.h"

#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/RewardCompiler.h"
#include "engine/base/Random.h"
#include "state/Clock.h"
#include "state/outside/Ads.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

int DrawInterval(int min, int max) {
    return std::max(1, Service<Random>().Range(min, max));
}

namespace {

int DrawRefill(const ItemStoreSettings& settings) {
    return DrawInterval(settings.MinInternalSpawnTime, settings.MaxInternalSpawnTime);
}
int DrawThrow(const ItemStoreSettings& settings) {
    return DrawInterval(settings.MinExternalSpawnTime, settings.MaxExternalSpawnTime);
}

std::shared_ptr<ItemStoreState> NewStore(const ItemStoreSettings& settings) {
    const int space = Service<Random>().Range(settings.MinSpace, settings.MaxSpace + 1);
    auto store =
        std::make_shared<ItemStoreState>(space, settings.InternalGenerations, settings.ExternalGenerations);
    store->SetItemCount(std::min(space, settings.InitialCount));
    return store;
}

bool CanRefill(const ItemStoreState& store, const ItemStoreSettings& settings) {
    // A setting of 0 or less means no limit; otherwise the store counts down what is left to it.
    return settings.InternalGenerations <= 0 || store.InternalGenerations > 0;
}
bool CanThrow(const ItemStoreState& store, const ItemStoreSettings& settings) {
    return settings.ExternalSpawn && (settings.ExternalGenerations <= 0 || store.ExternalGenerations > 0);
}

// One good for the interval that is over. A full store begins its wait anew.
void Refill(ItemStoreState& store, const ItemStoreSettings& settings, std::int64_t now) {
    if (store.HasSpace()) store.SetItemCount(store.ItemCount() + 1);
    if (store.InternalGenerations > 0) --store.InternalGenerations;
    const int interval = DrawRefill(settings);
    if (!store.HasSpace()) {
        store.LastSpawnTime = now;
        store.NextSpawnTime = now + interval;
    } else {
        // Moving on from the old moment, not from now, keeps what is overdue. Due at 1000, seen at
        // 1100, with draws of 30: the moment becomes 1030, 1060, 1090 and 1120, which makes four
        // goods if there is space to spare.
        store.LastSpawnTime += interval;
        store.NextSpawnTime += interval;
    }
}

} // namespace

ItemStores::ItemStores(World& world)
    : _world(world) {
    _awakening = world.board.OnItemAwake.Connect(
        [this](const BoardItem& item, Awakening awakening) { Start(item, awakening); });
}

const ItemStoreSettings* ItemStores::SettingsOf(const BoardItem& item) {
    return ItemPartsLoader::Instance().Store(item.Name());
}
int ItemStores::StockOf(ItemId id) const {
    const BoardItem* item = _world.board.Find(id);
    return item && item->State->ItemStore ? item->State->ItemStore->ItemCount() : 0;
}

// ---- Growing

void ItemStores::Start(const BoardItem& item, Awakening awakening) {
    const ItemStoreSettings* settings = SettingsOf(item);
    if (!settings || _world.levelState.IsFinished) return;
    auto& store = item.State->ItemStore;
    const ItemId id = item.Id;
    const std::int64_t now = NowSeconds(), closed = Player().OfflineTimeStamp;
    if (!store) {
        store = NewStore(*settings);
    } else if (!settings->OfflineSpawn && !_world.timers.MomentOf(id, ItemClock::Refill) &&
               store->LastSpawnTime <= closed) {
        // Takes the absence out of the wait: last good at 100, closed at 130 and back at 1000
        // gives 970, so the 30 seconds already waited still count.
        store->LastSpawnTime += now - closed;
    }
    // Built when the table gave it more space: what it holds stays inside, new goods wait until that is
    // taken.
    store->SetMaxSpace(std::min(store->MaxSpace(), settings->MaxSpace));
    // Goods that go straight onto the board would never fill the store.
    const int throws =
        settings->ExternalSpawn && settings->ConnectInternal ? int(_world.board.Cells().size()) : 0;
    // The board's number of cells limits how many goods are thrown in one catching up; after that
    // they stay inside and fill the store.
    if (settings->InternalSpawn && settings->MaxInternalSpawnTime > 0) Grow(id, throws);
    // Grow may have emptied the store and removed the item, so the reference passed in is not used
    // again.
    if (settings->ExternalSpawn)
        if (const BoardItem* still = _world.board.Find(id)) BeginThrowing(*still, *settings, awakening);
}

// All that has become due, and then it waits for the next one.
void ItemStores::Grow(ItemId id, int throwsLeft) {
    const std::int64_t now = NowSeconds();
    // Looked up in every round, because a pull below can remove the item. The loop ends because
    // each refill moves the next moment on by at least a second.
    while (const BoardItem* item = _world.board.Find(id)) {
        const ItemStoreSettings& settings = *SettingsOf(*item);
        const auto store = item->State->ItemStore;
        // After the clock was set a moment may lie too far ahead.
        store->LastSpawnTime = std::min(store->LastSpawnTime, now);
        // No wait is longer than the longest interval: with now at 1000 and 60 seconds at most, a
        // moment of 5000 is dropped and drawn again below.
        if (now + settings.MaxInternalSpawnTime < store->NextSpawnTime)
            store->NextSpawnTime = store->LastSpawnTime;
        if (store->LastSpawnTime >= store->NextSpawnTime)
            store->NextSpawnTime = store->LastSpawnTime + DrawRefill(settings);
        if (_world.levelState.IsFinished || !CanRefill(*store, settings)) return;
        if (now < store->NextSpawnTime) {
            _world.timers.Set(id, ItemClock::Refill, store->NextSpawnTime, [this, id] { Grow(id); });
            return;
        }
        Refill(*store, settings, now);
        // Growth by timer comes with throwsLeft at 0, so only the catching up in Start throws from
        // here.
        if (throwsLeft-- > 0 && CanThrow(*store, settings)) Spawn(PullOut(id, Outlet::Missed)).Release();
    }
}

// ---- Taking out

bool ItemStores::CanTap(ItemId id) const {
    const BoardItem* item = _world.board.Find(id);
    const ItemStoreSettings* settings = item ? SettingsOf(*item) : nullptr;
    if (!settings || !settings->TapSpawn || StockOf(id) <= 0) return false;
    const RewardData* reward = item->Data->GetInternalSpawnReward();
    return reward && IsFilmReady(*reward);
}

bool ItemStores::IsFilmReady(const RewardData& reward) {
    return reward.VideoPlacementName.empty() ||
           Service<IADManager>().ContentHasAvailable(reward.VideoPlacementName);
}

void ItemStores::Tap(ItemId id) {
    // Nothing is checked here, so CanTap must have said yes: PullOut needs an item that is on the
    // board and is a store.
    Spawn(PullOut(id, Outlet::Tap)).Release();
}

// Stock and generations fall in the step that gives. Whoever waits for a film or a window keeps the item.
Task<> ItemStores::PullOut(ItemId id, Outlet outlet) {
    // Kept as a local because this object may be gone after a wait; the address is then compared
    // before anything of the world is touched.
    World& world = _world;
    const BoardItem& item = *world.board.Find(id);
    const ItemStoreSettings& settings = *SettingsOf(item);
    // Shared pointers keep the state alive through the waits, even if the item leaves the board.
    const auto state = item.State;
    const auto store = state->ItemStore;
    // A tap takes from stock; a throw does so only when the settings connect the two, and
    // otherwise gives the external reward and leaves the stock alone.
    const bool isFromStock = outlet == Outlet::Tap || settings.ConnectInternal;
    const RewardData* reward =
        isFromStock ? item.Data->GetInternalSpawnReward() : item.Data->GetExternalSpawnReward();
    if (!reward || !world.board.IsAwake(item) || (isFromStock && store->ItemCount() <= 0)) co_return;

    RewardOptions options = NearCell(item.Cell);
    if (outlet != Outlet::Tap) options.Range = settings.AutoSpawnRange;
    options.DoNotUseBubble = outlet == Outlet::Throw || !settings.UseBubblesOnSpawn;
    const bool isCounted = outlet != Outlet::Tap && store->ExternalGenerations > 0;

    // A chest's window shows its film itself.
    const bool hasFilm = !reward->VideoPlacementName.empty() && reward->Method != RewardMethod::CHEST;
    bool isEarned = true;
    // Marks the item as in use during the waits; it is released below unless the board or the item
    // is gone.
    if (outlet == Outlet::Tap) world.board.SetUser(id, ItemUser::Agent);
    // A throw shows no film: if its reward asks for one, it is not earned and the result stays
    // ERROR.
    if (hasFilm) isEarned = outlet == Outlet::Tap && co_await WatchVideo(reward->VideoPlacementName);
    if (World::Find() != &world) co_return;      // the player has left the board
    if (hasFilm) options.DoNotUseBubble = false; // nobody watches it for nothing
    auto result = RewardCheckResult::ERROR;
    if (isEarned)
        result = co_await WorldRewards::Instance().Give(*reward, RewardSource::SPAWN, state, options);
    // Paid before asking whether the board is still there: the goods have been given, and the
    // state outlives the board.
    if (result == RewardCheckResult::SUCCESS) {
        if (isFromStock)
            store->SetItemCount(std::max(0, store->ItemCount() - 1)); // a cat may have been quicker
        if (isCounted) --store->ExternalGenerations;
    }
    if (World::Find() != &world) co_return;
    if (result == RewardCheckResult::SUCCESS && outlet == Outlet::Tap)
        world.items.CountTap(*state->GetProto());
    // The id alone is not enough; another state under it means that this is not the item that
    // gave.
    if (const BoardItem* still = world.board.Find(id); !still || still->State != state) co_return;
    if (outlet == Outlet::Tap) world.board.SetUser(id, ItemUser::Nobody);
    if (result == RewardCheckResult::NO_ROOM && outlet == Outlet::Tap) world.Refuse(Refusal::NoRoom, id);
    if (result == RewardCheckResult::SUCCESS && isFromStock) RemoveIfEmpty(id);
}

void ItemStores::RemoveIfEmpty(ItemId id) {
    const BoardItem* item = _world.board.Find(id);
    // The item must be a store: StockOf also gives 0 for others, and those have no settings.
    if (item && StockOf(id) == 0 && SettingsOf(*item)->RemoveOnEmpty) _world.items.FadeAway(id);
}

bool ItemStores::CanCollect(ItemId id) const {
    const BoardItem* item = _world.board.Find(id);
    const ItemStoreSettings* settings = item ? SettingsOf(*item) : nullptr;
    return settings && settings->CollectByCat && StockOf(id) > 0;
}

const ItemData* ItemStores::FinishCollect(ItemId id) {
    const BoardItem* item = _world.board.Find(id);
    const RewardData* reward = item ? item->Data->GetInternalSpawnReward() : nullptr;
    if (!reward || StockOf(id) == 0) return nullptr;
    const Board::Act act(_world.board);
    const auto goods = RewardCompiler::SplitStuff<StuffItem>(RewardCompiler::CompileRewardStuff(*reward));
    if (goods.Found.empty()) {
        if (item->Data->CollectResult) return nullptr; // cats find something else on it
        LogError("No items in reward " + reward->Name + " for item " + item->Name());
        return nullptr;
    }
    const auto& taken = goods.Found[std::size_t(Service<Random>().Range(0, int(goods.Found.size())))];
    const ItemData* loot = ItemLoader::Instance().Get(taken->Name);
    if (!loot) LogError("Missing item: " + taken->Name);
    // Copied now, because RemoveIfEmpty may take the item away before the rest is given.
    const CellCoords cell = item->Cell;
    item->State->ItemStore->SetItemCount(StockOf(id) - 1);
    RemoveIfEmpty(id);
    if (!goods.Rest.empty())
        WorldRewards::Instance().GiveAtOnce(goods.Rest, RewardSource::COLLECT, nullptr, NearCell(cell));
    return loot;
}

// ---- Throwing

void ItemStores::BeginThrowing(const BoardItem& item, const ItemStoreSettings& settings,
                               Awakening awakening) {
    const ItemId id = item.Id;
    if (_world.timers.MomentOf(id, ItemClock::Throw)) return;
    ItemState& state = *item.State;
    const std::int64_t now = NowSeconds(), closed = Player().OfflineTimeStamp;
    if (awakening == Awakening::Anew || state.LastSpawnTime > closed) {
        state.LastSpawnTime = state.NextSpawnTime = now;
    } else { // the time while the game was closed does not count
        // Both move by the absence, so the remaining wait stays the same: last 100, next 160,
        // closed at 130 and back at 1000 gives 970 and 1030, still 30 seconds to go.
        state.LastSpawnTime += now - closed;
        state.NextSpawnTime += now - closed;
    }
    if (state.LastSpawnTime == state.NextSpawnTime) state.NextSpawnTime += DrawThrow(settings);
    const std::int64_t intervals = ConstantsLoader::Instance().Get().MaxExternalSpawnTimeIntervals;
    // Limits the arrears: with 60 seconds at most and 3 intervals, nothing older than 180 seconds
    // is made up for.
    if (const std::int64_t earliest = now - settings.MaxExternalSpawnTime * intervals;
        state.LastSpawnTime < earliest)
        state.LastSpawnTime = state.NextSpawnTime = earliest;
    _world.timers.Set(id, ItemClock::Throw, state.NextSpawnTime, [this, id] { Throw(id); });
}

void ItemStores::Throw(ItemId id) {
    const BoardItem* item = _world.board.Find(id);
    if (!item || _world.levelState.IsFinished) return;
    const ItemStoreSettings& settings = *SettingsOf(*item);
    const auto state = item->State;
    ItemStoreState& store = *state->ItemStore;
    if (!CanThrow(store, settings)) return;
    const int interval = DrawThrow(settings);
    state->LastSpawnTime += interval;
    state->NextSpawnTime += interval;
    // Armed before the pull, which may wait long, give nothing or remove the item; the rhythm does
    // not depend on it.
    _world.timers.Set(id, ItemClock::Throw, state->NextSpawnTime, [this, id] { Throw(id); });

    Spawn(PullOut(id, Outlet::Throw)).Release();
}

} // namespace Purrfold
