#include "board/Collecting.h"

#include "board/Neighbours.h"
#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/ItemLoader.h"
#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"
#include "engine/base/Random.h"
#include "state/Clock.h"

namespace Purrfold {

Collecting::Collecting(World& world)
    : _world(world) {
    for (const BoardItem* item : world.board.Items())
        StartRestoreDurability(*item);
    _onRemoved = world.board.OnItemRemoved.Connect([this](const BoardItem& item, ItemRemoveSource) {
        _restoresAt.erase(item.Id);
        WantedItems.remove(item.Id);
    });
    // Wherever it is put down, a source needs its rest anew.
    _onMoved = world.board.Happened.Connect([this](const BoardEvents& events) {
        for (const BoardEvent& event : events)
            if (const auto* moved = std::get_if<ItemMoved>(&event))
                if (const BoardItem* item = _world.board.Find(moved->item)) StartRestoreDurability(*item);
    });
}

bool Collecting::CanCollect(const BoardItem& item) const {
    return item.Data->CollectResult != nullptr;
}
bool Collecting::CanBuild(const BoardItem& item) const {
    return ItemLoader::Instance().Get(item.Data->BuildItemName) != nullptr;
}

std::shared_ptr<ItemState> Collecting::FinishCollect(ItemId id) {
    const BoardItem* item = _world.board.Find(id);
    if (!item || !CanCollect(*item)) return nullptr;
    const Board::Act act(_world.board);
    const std::string name = item->Name();
    const CellCoords cell = item->Cell;
    auto loot = DrawLoot(*item);
    if (!loot) {
        LogInfo("Cat looted no item from " + name);
        return nullptr;
    }
    _world.board.TakeUp(loot, cell);
    if (const BoardItem* source = _world.board.Find(id)) WearDown(*source);
    return loot;
}

std::shared_ptr<ItemState> Collecting::DrawLoot(const BoardItem& item) const {
    std::vector<std::string> candidates;
    StuffList rest;
    for (const std::string& name : item.Data->CollectResult->Get()) {
        const RewardData* reward = RewardLoader::Instance().Get(name);
        if (!reward) {
            LogError("Missing rewardData: " + name);
            continue;
        }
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
    if (const ItemData* data = ItemLoader::Instance().Get(drawn)) return Board::NewItem(*data);
    LogError("Missing item: " + drawn);
    return nullptr;
}

void Collecting::WearDown(const BoardItem& item) {
    ItemState& state = *item.State;
    if (state.Durability() <= 0) return; // it never runs dry
    state.SetDurability(state.Durability() - 1);
    if (state.Durability() > 0)
        StartRestoreDurability(item);
    else
        _world.items.UseUp(item.Id);
}

void Collecting::StartRestoreDurability(const BoardItem& item) {
    _restoresAt.erase(item.Id);
    if (!item.Data->CollectResult || item.State->Durability() >= item.Data->Durability) return;
    const float delay = item.Data->GetDurabilityRestoreCooldown();
    if (delay > 0) _restoresAt[item.Id] = NowSeconds() + std::max<std::int64_t>(1, std::int64_t(delay));
}

void Collecting::Update() {
    const std::int64_t now = NowSeconds();
    std::vector<ItemId> due;
    for (const auto& [item, moment] : _restoresAt)
        if (moment <= now) due.push_back(item);
    for (const ItemId id : due) {
        const BoardItem* item = _world.board.Find(id);
        // A long absence brings back as many points as it had room for.
        while (item && _restoresAt.contains(id) && _restoresAt[id] <= now) {
            const std::int64_t moment = _restoresAt[id];
            item->State->SetDurability(item->State->Durability() + 1);
            StartRestoreDurability(*item);
            if (_restoresAt.contains(id)) _restoresAt[id] += moment - now;
        }
    }
}

void Collecting::RequestWork(ItemId id) {
    const BoardItem* item = _world.board.Find(id);
    if (!item) return;
    auto& cats = Service<CatsOnBoard>();
    const auto ask = [&](ItemJob job, auto request) {
        if (const std::int64_t worker = item->WorkerOf(job))
            cats.RequestGoFaster(worker);
        else
            (cats.*request)(item->Cell);
    };
    if (CanCollect(*item))
        ask(ItemJob::Collect, &CatsOnBoard::RequestCollect);
    else if (CanBuild(*item))
        ask(ItemJob::Build, &CatsOnBoard::RequestBuild);
}

} // namespace Purrfold
