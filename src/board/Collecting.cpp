/*
 * Takes loot out of items on the board and keeps track of how its sources wear and recover.
 * FinishCollect asks the stores first, draws from the item's own loot list otherwise, hands the
 * loot to the board and only then wears the source down. WearDown either uses the source up or
 * starts the restore timer, which also starts when an item awakes. RequestWork comes before all
 * this: it only asks the cats to do the job.
 */
#include "board/Collecting.h"

#include "board/Neighbours.h"
#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/ItemLoader.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"
#include "engine/base/Random.h"
#include "state/Clock.h"

namespace Purrfold {

Collecting::Collecting(World& world)
    : _world(world) {
    // Both lambdas hold this, so the object must stay in place for as long as they are connected.
    _awakening = world.board.OnItemAwake.Connect(
        [this](const BoardItem& item, Awakening) { StartRestoreDurability(item); });
    _removing = world.board.OnItemRemoved.Connect(
        [this](const BoardItem& item, ItemRemoveSource) { WantedItems.remove(item.Id); });
}

bool Collecting::CanCollect(const BoardItem& item) const {
    return item.Data->CollectResult || _world.stores.CanCollect(item.Id);
}
bool Collecting::CanBuild(const BoardItem& item) const {
    return ItemLoader::Instance().Get(item.Data->BuildItemName) != nullptr;
}

std::shared_ptr<ItemState> Collecting::FinishCollect(ItemId id) {
    const BoardItem* item = _world.board.Find(id);
    if (!item || !CanCollect(*item)) return nullptr;
    const Board::Act act(_world.board);
    _world.aging.RememberAgain(*item);
    // Name and cell are copied because collecting from a store may change or remove the item. The
    // old pointer is not used after that; the item is looked up again.
    const std::string name = item->Name();
    const CellCoords cell = item->Cell;
    const ItemData* data = _world.stores.CanCollect(id) ? _world.stores.FinishCollect(id) : nullptr;
    item = _world.board.Find(id);
    // What a store hands out costs no durability, even if the item has a loot list as well.
    const bool isWorn = !data && item && item->Data->CollectResult;
    if (isWorn) data = DrawLoot(*item);
    // No item came out, though DrawLoot may already have given rewards of other kinds.
    if (!data) {
        LogInfo("Cat looted no item from " + name);
        return nullptr;
    }
    const auto loot = Board::NewItem(*data);
    _world.board.TakeUp(loot, cell);
    if (const BoardItem* source = _world.board.Find(id); source && isWorn) WearDown(*source);
    return loot;
}

const ItemData* Collecting::DrawLoot(const BoardItem& item) const {
    // Items compete and one of them is drawn, while everything else is handed out in full. A name
    // that fills two of three candidate places is drawn from both.
    std::vector<std::string> candidates;
    StuffList rest;
    for (const std::string& name : item.Data->CollectResult->Get()) {
        const RewardData* reward = RewardNamed(name);
        if (!reward) continue;
        for (const StuffPointer& stuff : RewardCompiler::CompileRewardStuff(*reward, NearCell(item.Cell)))
            if (const auto one = As<StuffItem>(stuff))
                candidates.push_back(one->Name);
            else
                rest.push_back(stuff);
    }
    if (!rest.empty())
        WorldRewards::Instance().GiveAtOnce(rest, RewardSource::COLLECT, nullptr, NearCell(item.Cell));
    if (candidates.empty()) return nullptr;
    const std::string& drawn = candidates[std::size_t(Service<Random>().Range(0, int(candidates.size())))];
    if (const ItemData* data = ItemLoader::Instance().Get(drawn)) return data;
    LogError("Missing item: " + drawn);
    return nullptr;
}

void Collecting::WearDown(const BoardItem& item) {
    ItemState& state = *item.State;
    // Since 0 stands for an endless source, one that is worn down to 0 must be used up at once.
    // From 2, the first collection leaves 1 and starts the timer; a second one before it fires
    // leaves 0 and uses the source up.
    if (state.Durability() <= 0) return; // it never runs dry
    state.SetDurability(state.Durability() - 1);
    if (state.Durability() > 0)
        StartRestoreDurability(item);
    else
        _world.items.UseUp(item.Id);
}

// After each collection, and wherever it is put down, a source needs its rest anew.
void Collecting::StartRestoreDurability(const BoardItem& item) {
    const ItemId id = item.Id;
    // Cancelled first, so that a new collection restarts the wait and does not add a second timer.
    _world.timers.Cancel(id, ItemClock::Durability);
    if (!item.Data->CollectResult || item.State->Durability() >= item.Data->Durability) return;
    const float delay = item.Data->GetDurabilityRestoreCooldown();
    if (delay <= 0) return;
    // Fractions are cut and the wait is at least a second: 0.4 becomes 1, and 2.9 becomes 2. The
    // callback keeps the id because the item may be gone by then. It calls this method again, so
    // the points return one by one until the data's durability is reached.
    _world.timers.Set(id, ItemClock::Durability,
                      NowSeconds() + std::max<std::int64_t>(1, std::int64_t(delay)), [this, id] {
                          const BoardItem* source = _world.board.Find(id);
                          if (!source) return;
                          source->State->SetDurability(source->State->Durability() + 1);
                          StartRestoreDurability(*source);
                      });
}

void Collecting::RequestWork(ItemId id) {
    const BoardItem* item = _world.board.Find(id);
    if (!item) return;
    auto& cats = Service<CatsOnBoard>();
    // If a cat already has this job at the item, it is hurried and no other is asked.
    const auto ask = [&](ItemJob job, auto request) {
        if (const std::int64_t worker = item->WorkerOf(job))
            cats.RequestGoFaster(worker);
        else
            (cats.*request)(item->Cell);
    };
    // Collecting goes first, so building is asked for only while there is nothing to collect.
    if (CanCollect(*item))
        ask(ItemJob::Collect, &CatsOnBoard::RequestCollect);
    else if (CanBuild(*item))
        ask(ItemJob::Build, &CatsOnBoard::RequestBuild);
}

} // namespace Purrfold
