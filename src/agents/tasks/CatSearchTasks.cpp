// How a cat finds work and claims it, and where it puts what it has brought.
#include "agents/Cat.h"
#include "agents/WorldAgents.h"
#include "agents/tasks/CatTasks.h"
#include "board/CellSearch.h"
#include "board/World.h"
#include "data/catalogue/ItemLoader.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/RewardLoader.h"

namespace Purrfold {

namespace {

// Finds items to collect or build and empty cells to unload on, and keeps the claims that cats lay
// on items. The searches claim nothing: they leave a cell or an item id in the cat's variables,
// and a Reserve task then writes the cat's id on the item as the worker for one job. A worker of 0
// means nobody, and a merge claim blocks the other jobs too. For collecting, the player's wishes
// come first, then forgotten items, then whatever lies around.
bool IsFree(const BoardItem& item, ItemJob job) {
    return item.CanInteract() && item.WorkerOf(job) == 0 && item.WorkerOf(ItemJob::Merge) == 0;
}
using Claims = bool (*)(const BoardItem&); // whether nobody's claim is in the way
bool IsFreeToCollect(const BoardItem& item) {
    return IsFree(item, ItemJob::Collect);
}
// Looser than IsFreeToCollect: neither a merge claim nor an item that cannot be interacted with is
// turned down.
bool HasNoCollector(const BoardItem& item) {
    return item.WorkerOf(ItemJob::Collect) == 0;
}
bool IsFreeToBuild(const BoardItem& item) {
    return IsFree(item, ItemJob::Build);
}
bool IsAnybodys(const BoardItem&) {
    return true;
}

// ---- Something to collect

// Where the collection types come in the cat's likings: those of the source, or of what it yields.
std::size_t RankOf(const ItemData& source, const std::vector<const CollectionTypeData*>& likings) {
    // A lower rank is better. A type that is not among the likings ends up at the list's size,
    // behind all that are.
    const auto rank = [&](const CollectionTypeData* type) {
        return std::size_t(std::ranges::find(likings, type) - likings.begin());
    };
    std::size_t best = rank(source.Type);
    if (!source.CollectResult) return best;
    // Follows each result to its reward and on to the items in it; stuff of other kinds is passed
    // over. With three likings, a source of an unlisted type starts at 3, and if it yields an item
    // of the second type the rank becomes 1.
    for (const auto& result : source.CollectResult->List)
        if (const RewardData* reward = RewardLoader::Instance().Get(result.Result))
            for (const StuffPointer& stuff : reward->Stuff)
                if (const auto loot = As<StuffItem>(stuff))
                    if (const ItemData* data = ItemLoader::Instance().Get(loot->Name))
                        best = std::min(best, rank(data->Type));
    return best;
}

// Made for a single Begin: it only refers to the cat and the board. The claim test comes from the
// caller, so the same search can be strict or loose about claims.
class CollectableSearch {
public:
    CollectableSearch(Cat& cat, int searchRange, Claims isFree)
        : _cat(cat)
        , _board(cat.agents.world.board)
        , _searchRange(searchRange)
        , _isFree(isFree) {}

    std::optional<CellCoords> FindWanted() const {
        // The wish leaves the list even if the item then turns out to be claimed, and the answer
        // is nothing.
        const auto wanted = TakeWanted();
        return wanted ? IfFree(*wanted) : std::nullopt;
    }
    std::optional<CellCoords> Find() const {
        // A wish settles the search. If its item is claimed, nothing is returned and no other
        // source is tried this time.
        if (const auto wanted = TakeWanted()) return IfFree(*wanted);
        // Others go on with the rest when those are taken.
        const auto isFree = [this](const ItemState& one) {
            // A remembered item may have left the board by now. One that is still there must pass
            // the same tests as a source found around the cat.
            const BoardItem* item = _board.Find(one);
            return item && Passes(item->Cell) && IfFree(item->Cell);
        };
        if (const auto forgotten = _cat.agents.world.levelState.GetForgottenItem(isFree))
            return _board.Find(*forgotten)->Cell;
        return FindAround();
    }

private:
    // What the player asked for while nobody had time.
    std::optional<CellCoords> TakeWanted() const {
        // A reference to the list that all cats share, so a wish taken by one cat is gone for the
        // others.
        auto& wanted = _cat.agents.world.collecting.WantedItems;
        // Wishes whose item is not on the board are skipped but stay in the list.
        for (auto place = wanted.begin(); place != wanted.end(); ++place)
            if (const BoardItem* item = _board.Find(*place)) {
                // Erasing makes the iterator useless, which does no harm because the loop ends
                // here. The item belongs to the board, not to the list, and can still be read.
                wanted.erase(place);
                return item->Cell;
            }
        return std::nullopt;
    }
    std::optional<CellCoords> IfFree(CellCoords cell) const {
        const BoardItem* item = _board.ItemAt(cell);
        return item && _isFree(*item) ? std::optional(cell) : std::nullopt;
    }
    // Wishes do not go through this test. That is how an item marked ForceCollect can be fetched
    // when the player asks for it, while the cats' own search leaves it alone.
    bool Passes(CellCoords cell) const {
        const BoardItem* item = _board.ItemAt(cell);
        return item && _board.IsAwake(*item) && !item->Data->ForceCollect &&
               _cat.agents.world.collecting.CanCollect(*item);
    }
    std::optional<CellCoords> FindAround() const {
        const CatTypeData* type = _cat.data.CatType;
        const auto test = [this](CellCoords cell) { return Passes(cell) && IfFree(cell); };
        const auto& sources = _board.Indexes.ItemsForCats.Get(BoardIndexes::COLLECT);
        // Without likings, up to _searchRange of the nearest sources are gathered and one of them
        // is drawn.
        if (!type || type->CollectPriority.empty())
            return _cat.agents.Draw(
                NearestOf(_board, sources, _cat.Cell(), _searchRange, _cat.data.InteractionRange, test));

        // With likings, all sources are looked at and not just the nearest few, since the best
        // liked one may lie farther off.
        const auto cells =
            NearestOf(_board, sources, _cat.Cell(), int(sources.size()), _cat.data.InteractionRange, test);
        std::optional<CellCoords> best;
        // The starting rank is the limit to beat. With three likings an unlisted type has rank 3:
        // it passes against a limit of 4 when CollectWithoutPriority is set, and fails against 3
        // when it is not.
        std::size_t bestRank = type->CollectPriority.size() + (type->CollectWithoutPriority ? 1 : 0);
        for (const CellCoords cell : cells)
            if (const std::size_t rank = RankOf(*_board.ItemAt(cell)->Data, type->CollectPriority);
                rank < bestRank) {
                // Only a strictly better rank replaces the choice, so among equals the one that
                // NearestOf names first is kept.
                best = cell;
                bestRank = rank;
            }
        return best;
    }

    Cat& _cat;
    const Board& _board;
    const int _searchRange;
    const Claims _isFree;
};

class SearchForCollectableItemField final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override {
        read("targetItemField", _targetItemField);
        read("searchRange", _searchRange);
        read("wantedOnly", _wantedOnly);
    }
    Outcome Begin(Cat& cat) const override {
        const CollectableSearch search(cat, _searchRange, IsFreeToCollect);
        // With wantedOnly the cat looks at nothing but the player's wishes.
        const auto cell = _wantedOnly ? search.FindWanted() : search.Find();
        if (cell) _targetItemField.Set(cat.variables, *cell);
        return Answer(cell.has_value());
    }

private:
    Variable<CellCoords> _targetItemField;
    int _searchRange = 3; // of so many one is drawn
    bool _wantedOnly = false;
};

// Also where somebody means to merge; it tells the item, too.
class IsCollectableItemNear final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override {
        read("targetItemField", _targetItemField);
        read("collectableItem", _item);
        read("searchRange", _searchRange);
    }
    Outcome Begin(Cat& cat) const override {
        // An item somebody means to merge can be found here, yet ReserveCollectableItem will
        // refuse it, because it asks the stricter IsFree.
        const auto cell = CollectableSearch(cat, _searchRange, HasNoCollector).Find();
        if (!cell) return Outcome::Failure;
        _targetItemField.Set(cat.variables, *cell);
        _item.Set(cat.variables, cat.agents.world.board.ItemAt(*cell)->Id);
        return Outcome::Success;
    }

private:
    Variable<CellCoords> _targetItemField;
    Variable<ItemId> _item;
    int _searchRange = 3;
};

// What the player asked for, and must wait: somebody comes back to it.
class RememberWish final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override { read("collectableItem", _item); }
    Outcome Begin(Cat& cat) const override {
        const ItemId* item = _item.Find(cat.variables);
        // Needs the id still in the variable. CancelReserveCollectableItem clears the setting of
        // the same name, so a wish has to be remembered before the claim is dropped.
        if (item && cat.agents.world.board.Find(*item)) cat.agents.cats.Remember(*item);
        // Succeeds even when there was nothing to remember, so it does not break off a sequence.
        return Outcome::Success;
    }

private:
    Variable<ItemId> _item;
};

// ---- Something to build

template <Claims Test> class BuildableSearch final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override {
        read("targetItemField", _targetItemField);
        read("searchRange", _searchRange);
    }
    Outcome Begin(Cat& cat) const override {
        const Board& board = cat.agents.world.board;
        const auto cells = NearestOf(board, board.Indexes.ItemsForCats.Get(BoardIndexes::BUILD), cat.Cell(),
                                     _searchRange, cat.data.InteractionRange, [&](CellCoords cell) {
                                         const BoardItem* item = board.ItemAt(cell);
                                         // Whether the item can be built is taken from the BUILD
                                         // index. The claim test is all that sets the two variants
                                         // apart.
                                         return item && board.IsAwake(*item) && Test(*item);
                                     });
        // One of up to _searchRange cells is drawn; when there is none, the target keeps its old
        // value.
        const auto drawn = cat.agents.Draw(cells);
        if (drawn) _targetItemField.Set(cat.variables, *drawn);
        return Answer(drawn.has_value());
    }

private:
    Variable<CellCoords> _targetItemField;
    int _searchRange = 3;
};
using SearchForBuildableItemField = BuildableSearch<IsFreeToBuild>;
using IsBuildableItemNear = BuildableSearch<IsAnybodys>; // also where another cat builds

// ---- Room for what it carries

class IsEmptyFieldNear final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override {
        read("targetEmptyField", _targetEmptyField);
        read("maxSearchRange", _maxSearchRange);
        read("leavesPart", _leavesPart);
    }
    Outcome Begin(Cat& cat) const override {
        const Board& board = cat.agents.world.board;
        // At least one cell must be empty beyond those to be left. With 100 land cells and a part
        // of 0.25, 25 empty ones fail and 26 go on.
        if (board.Indexes.EmptyFields.Count() <= CellsToLeave(board)) return Outcome::Failure;
        // A cat that carries nothing, or something without data, looks around itself for a room of
        // the default size.
        const auto item = cat.state->Item();
        const ItemData* data = item ? item->GetProto() : nullptr;
        const CellCoords* company =
            data ? board.Indexes.GetClusterCenterByItemName(data->Name) : nullptr; // of its kind
        const CellSize size = data ? CellSize{data->Width, data->Height} : CellSize{};
        // The search starts at the middle of a cluster of the same item if there is one, and
        // otherwise at the cat. The size makes sure that a larger item fits.
        auto room =
            CollectNearestEmptyCells(board, company ? *company : cat.Cell(), 1, size, _maxSearchRange);
        // Rather far from its kind than in a bubble.
        if (room.empty() && company)
            room = CollectNearestEmptyCells(board, cat.Cell(), 1, size, _maxSearchRange);
        if (!room.empty()) _targetEmptyField.Set(cat.variables, room[0]);
        return Answer(!room.empty());
    }

private:
    int CellsToLeave(const Board& board) const {
        // The cast cuts off the fraction: half of 95 land cells leaves 47, not 48. A part of zero
        // or less leaves none.
        return _leavesPart > 0 ? int(float(board.CountLand()) * _leavesPart) : 0;
    }

    Variable<CellCoords> _targetEmptyField;
    int _maxSearchRange = 15;
    float _leavesPart = 0; // of the land that stays free for the player
};

// ---- Claims

template <ItemJob Job> class Reserve : public TaskOf<Cat> {
public:
    // The setting's name differs between collecting and building, so the derived struct passes it
    // along with the job. Only the pointer is kept, so the text must outlive the task; string
    // literals do.
    explicit Reserve(const char* parameter)
        : _parameter(parameter) {}
    void Read(TaskSettings& read) override { read(_parameter, _item); }
    Outcome Begin(Cat& cat) const override {
        Board& board = cat.agents.world.board;
        const BoardItem* item = board.Find(_item.Get(cat.variables));
        // Asked again at the moment of claiming, as another cat may have been quicker since the
        // search. A claim the cat already holds makes this fail too.
        if (!item || !IsFree(*item, Job)) return Outcome::Failure;
        // As 0 stands for nobody, a cat's id must not be 0, or its claim would not show.
        board.SetWorker(item->Id, Job, cat.Id());
        return Outcome::Success;
    }

private:
    const char* _parameter;
    Variable<ItemId> _item;
};

// Only its own claim.
template <ItemJob Job> class CancelReserve : public TaskOf<Cat> {
public:
    explicit CancelReserve(const char* parameter)
        : _parameter(parameter) {}
    void Read(TaskSettings& read) override { read(_parameter, _item); }
    Outcome Begin(Cat& cat) const override {
        Board& board = cat.agents.world.board;
        const BoardItem* item = board.Find(_item.Get(cat.variables));
        // An item that is gone, or is claimed by another cat by now, is left untouched.
        if (item && item->WorkerOf(Job) == cat.Id()) board.SetWorker(item->Id, Job, 0);
        // Cleared even if there was no claim to drop, so that later tasks do not go on with an
        // item the cat has given up.
        _item.Clear(cat.variables);
        return Outcome::Success;
    }

private:
    const char* _parameter;
    Variable<ItemId> _item;
};

struct ReserveCollectableItem final : Reserve<ItemJob::Collect> {
    ReserveCollectableItem()
        : Reserve("collectableItem") {}
};
struct ReserveBuildableItem final : Reserve<ItemJob::Build> {
    ReserveBuildableItem()
        : Reserve("buildableItem") {}
};
// The job and the setting must match those of ReserveCollectableItem, or the claim made there
// would not be found and released.
struct CancelReserveCollectableItem final : CancelReserve<ItemJob::Collect> {
    CancelReserveCollectableItem()
        : CancelReserve("collectableItem") {}
};
struct CancelReserveBuildableItem final : CancelReserve<ItemJob::Build> {
    CancelReserveBuildableItem()
        : CancelReserve("buildableItem") {}
};

} // namespace

// SearchForBuildableItemField and IsBuildableItemNear are one template with different claim tests,
// so a change to BuildableSearch reaches both.
TaskKinds CatSearchTasks() {
    return {{"SearchForCollectableItemField", MakeTask<SearchForCollectableItemField>},
            {"IsCollectableItemNear", MakeTask<IsCollectableItemNear>},
            {"IsBuildableItemNear", MakeTask<IsBuildableItemNear>},
            {"RememberWish", MakeTask<RememberWish>},
            {"SearchForBuildableItemField", MakeTask<SearchForBuildableItemField>},
            {"IsEmptyFieldNear", MakeTask<IsEmptyFieldNear>},
            {"ReserveCollectableItem", MakeTask<ReserveCollectableItem>},
            {"ReserveBuildableItem", MakeTask<ReserveBuildableItem>},
            {"CancelReserveCollectableItem", MakeTask<CancelReserveCollectableItem>},
            {"CancelReserveBuildableItem", MakeTask<CancelReserveBuildableItem>}};
}

} // namespace Purrfold
