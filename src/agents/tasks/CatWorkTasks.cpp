// A cat at work: it collects, builds, and brings home what it has found.
#include "agents/Cat.h"
#include "agents/WorldAgents.h"
#include "agents/tasks/CatTasks.h"
#include "board/World.h"
#include "data/catalogue/ItemLoader.h"

namespace Purrfold {

namespace {

// Times the work on one item. Begin fixes the item and the duration in cat.run, Continue turns
// elapsed time into progress from 0 to 1, and End puts progress back to -1, which tells idle from
// just begun.
class StartCatProgressBar final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override {
        read("targetItemField", _targetItemField);
        read("progressType", _progressType);
    }
    Outcome Begin(Cat& cat) const override {
        const BoardItem* item = cat.agents.world.board.ItemAt(_targetItemField.Get(cat.variables));
        if (!item) return Outcome::Failure;
        const float base = _progressType == "BUILD"     ? item->Data->BuildTime
                           : _progressType == "COLLECT" ? item->Data->CollectTime
                                                        : 1;
        // A BuildTime of 6 with a multiplier of 1.5 and a cat speed of 2 gives 6 / 3 = 2 seconds;
        // after one second progress is 0.5.
        const float speed = cat.data.HarvestMultiplier * cat.agents.CatSpeed();
        // Without any speed the duration is 0, which Continue takes as done at once instead of
        // dividing by it.
        cat.run.duration = speed > 0 ? base / speed : 0;
        cat.run.item = item->Id;
        cat.progress = 0;
        return Outcome::Running;
    }
    Outcome Continue(Cat& cat, float) const override {
        const BoardItem* item = cat.agents.world.board.Find(cat.run.item);
        // The id alone is not enough: an item that was moved to another cell, or that can't be
        // used just now, ends the work too.
        const bool isThere = item && item->CanInteract() && item->Cell == _targetItemField.Get(cat.variables);
        if (!isThere) return Outcome::Failure; // the player has taken it
        cat.progress = cat.run.duration > 0 ? std::min(1.f, cat.run.elapsed / cat.run.duration) : 1;
        return cat.progress >= 1 ? Outcome::Success : Outcome::Running;
    }
    void End(Cat& cat) const override { cat.progress = -1; }

private:
    Variable<CellCoords> _targetItemField;
    std::string _progressType = "COLLECT";
};

// The price of one finished job, shared by collecting and building: one point of stamina, and the
// cat no longer counts as new.
void Tire(Cat& cat) {
    cat.state->SetStamina(cat.state->Stamina() - 1);
    cat.isNew = false;
}

class GiveCollectedReward final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override { read("collectableItem", _item); }
    Outcome Begin(Cat& cat) const override {
        World& world = cat.agents.world;
        const BoardItem* source = world.board.Find(_item.Get(cat.variables));
        // A vanished item is a Success as well, so the graph goes on; nothing is collected and no
        // stamina is spent.
        if (!source || cat.state->HasItem()) return Outcome::Success; // full paws take nothing more
        const Board::Act act(world.board);
        // Copied before FinishCollect changes the board, so that source need not be read
        // afterwards.
        const std::string name = source->Name();
        // Without loot the paws stay empty and the cat does not tire.
        if (const auto loot = world.collecting.FinishCollect(source->Id)) {
            cat.state->SetItem(loot, name);
            Tire(cat);
        }
        return Outcome::Success;
    }

private:
    Variable<ItemId> _item;
};

class GiveBuildedReward final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override { read("buildableItem", _item); }
    Outcome Begin(Cat& cat) const override {
        cat.agents.world.items.Build(_item.Get(cat.variables));
        Tire(cat);
        return Outcome::Success;
    }

private:
    Variable<ItemId> _item;
};

// ---- Letting go

class DropItem final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override { read("targetEmptyField", _targetEmptyField); }
    Outcome Begin(Cat& cat) const override {
        const auto item = cat.state->Item();
        const CellCoords* cell = _targetEmptyField.Find(cat.variables);
        if (!item || !cell) return Outcome::Failure;
        Board& board = cat.agents.world.board;
        const Board::Act act(board);
        // Read before the item leaves the paws, because the quest aims below still need it on both
        // ways out.
        const std::string source = cat.state->ItemSourceName();
        const ItemData* data = item->GetProto();
        const auto isEmpty = [&](CellCoords under) { return board.IsEmpty(under); };
        // The area is tested again on arrival and for the full size of the item, since the board
        // may have changed during the walk.
        if (data && board.CheckArea(*cell, {data->Width, data->Height}, isEmpty)) {
            cat.state->DropItem();
            const ItemId placed = board.Place(item, *cell);
            board.Tell(ItemAppeared{placed, item->Name, *cell, ItemEntry::Placed, cat.Cell()});
        } else {
            PutIntoBubble(cat); // somebody was quicker, or nobody knows the thing any more
        }
        if (source.empty()) return Outcome::Success;
        // Collecting counts for quests here, when the loot is put down, and not in
        // GiveCollectedReward. A bubble counts as much as a place on the board.
        board.ProgressAim("collect", {source});
        if (const ItemData* known = ItemLoader::Instance().Get(source))
            board.ProgressAim("collect_tag", {known->Tags});
        return Outcome::Success;
    }

private:
    Variable<CellCoords> _targetEmptyField;
};

// Succeeds with empty paws too, as PutIntoBubble then does nothing.
class BubbleItemAbove final : public TaskOf<Cat> {
    Outcome Begin(Cat& cat) const override {
        const Board::Act act(cat.agents.world.board);
        PutIntoBubble(cat);
        return Outcome::Success;
    }
};

} // namespace

TaskKinds CatWorkTasks() {
    return {{"StartCatProgressBar", MakeTask<StartCatProgressBar>},
            {"GiveCollectedReward", MakeTask<GiveCollectedReward>},
            {"GiveBuildedReward", MakeTask<GiveBuildedReward>},
            {"DropItem", MakeTask<DropItem>},
            {"BubbleItemAbove", MakeTask<BubbleItemAbove>}};
}

} // namespace Purrfold
