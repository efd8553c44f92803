/*
 * Carries out drops and merges, and the chain reactions that follow. Drop plans, moves the items,
 * merges once and opens a session whose Waiting queue holds the new items. Advance looks for the
 * first of them that can merge, announces it and returns; the chain then rests in _sessions until
 * Continue is called with its id, which merges and advances again. When the queue runs dry, the
 * session is erased and Finish gives the rewards of the whole chain.
 */
#include "board/Merging.h"

#include "board/CellSearch.h"
#include "board/MergeResult.h"
#include "board/Neighbours.h"
#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/ItemLoader.h"
#include "data/formats/RewardChoosers.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/ComboResultData.h"
#include "data/rewards/RewardCompiler.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "state/settings/SettingsPreset.h"

namespace Purrfold {

MergeRules Merging::RulesFor(const BoardItem& item) const {
    MergeRules rules;
    if (!Service<Location>().IsCamp()) return rules;
    const SettingsPreset& settings = SettingsPreset::GameSettings();
    rules.onlyOnto = settings.onlyOverlapMerge;
    const bool isClew = std::ranges::find_first_of(item.Data->Tags, ClewItemsTags) != item.Data->Tags.end();
    if (settings.preferCatFiveMerges && isClew) rules.minimum = MergeMinimum::Five;
    return rules;
}

void Merging::Drop(ItemId id, CellCoords at) {
    Board& board = _world.board;
    const Board::Act act(board);
    const BoardItem& item = *board.Find(id);
    MergeRules rules = RulesFor(item);
    // Takes name and type now, as the merge may remove the item they come from.
    MergeSession session{MergeId(++_lastMerge), item.Name(), item.Data->Type, at, rules.minimum, {}};

    // Keys are used before the drop is planned, so that the plan sees the board as they leave it.
    board.CheckArea(at, {item.Width(), item.Height()}, [&](CellCoords cell) {
        if (!board.At(cell).KeyItem().empty()) _world.clouds.UseKey(cell);
        return true;
    });
    DropPlan plan = PlanDrop(board, item, at, rules);
    if (!plan.merging.empty() && !_world.player.CheckMergePoints()) {
        if (!IsResting()) _world.player.FailLevel(); // what still merges on may win
        // Planned again without merging, so that the item can still be laid down.
        rules.noMerging = true;
        plan = PlanDrop(board, item, at, rules);
    }
    Relocate(plan);
    if (!plan.merging.empty()) {
        const auto items = Merge(session, plan.merging, at);
        session.Waiting.assign(items.begin(), items.end());
    }
    board.SetUser(id, ItemUser::Nobody);
    _world.player.TakeMergePoints(1); // every drop costs one

    if (Service<Location>().IsCamp() && !SettingsPreset::GameSettings().allowChainReactions)
        session.Waiting.clear();
    // Stored first, because Advance erases the session from the map when nothing is left to merge.
    Advance(_sessions[session.Id] = session);
}

void Merging::Relocate(const DropPlan& plan) {
    Board& board = _world.board;
    for (const ItemId item : plan.intoBubbles)
        _world.bubbles.Create(board.Find(item)->Cell, item);
    // Old cells are noted before the rearranging, and listeners are told after it, when the items
    // lie in their new places.
    std::vector<ItemMoved> told;
    for (const auto& [id, to] : plan.moves) {
        const BoardItem& item = *board.Find(id);
        // Relies on the plan naming the dropped item first; the others were pushed aside.
        told.push_back({id, item.Cell, to, told.empty() ? ItemMove::Dropped : ItemMove::Pushed});
        board.CheckArea(to, {item.Width(), item.Height()}, [&](CellCoords cell) {
            board.CancelReserve(cell);
            return true;
        });
    }
    board.Rearrange(plan.moves);
    for (const ItemMoved& move : told)
        board.Tell(move);
}

// ---- One merge

std::vector<ItemId> Merging::Merge(const std::vector<ItemId>& items, CellCoords at) {
    // This session is never stored: the caller gets the new ids, and neither chain nor combo
    // follows.
    MergeSession session{};
    session.Id = MergeId(++_lastMerge);
    session.IsByHelper = true;
    return Merge(session, items, at);
}

std::vector<ItemId> Merging::Merge(MergeSession& session, const std::vector<ItemId>& ids, CellCoords at) {
    Board& board = _world.board;
    const Board::Act act(board);
    std::vector<const BoardItem*> items;
    for (const ItemId id : ids)
        items.push_back(board.Find(id));
    const ItemData& kind = *items.front()->Data;
    // Shared, because the bonuses name this state as their source after the item is gone.
    const auto source = items.front()->State;
    const RewardOptions options = NearCell(at);
    // Drawn while the merged items still exist; the pointers in items must not be used after the
    // removal below.
    const MergeResult result = DrawMergeResult(items, options);
    const bool isBig = YieldOf(int(items.size())).next > 1;

    ItemsMerged merged{session.Id, {}, at, session.Merges++, isBig};
    std::vector<CellCoords> deadCells;
    for (const BoardItem* item : items) {
        for (const CellCoords cell : board.CellsUnder(*item))
            if (board.At(cell).IsDead()) deadCells.push_back(cell);
        // A held item is shown where it was dropped, not in the cell it was lifted from.
        merged.items.push_back(
            {item->Id, item->Name(), item->User == ItemUser::Hand ? at : item->Cell,
             board.At(item->Cell).IsDead() ? ItemRemoveSource::DEADMERGE : ItemRemoveSource::MERGE});
    }
    for (const MergedItem& item : merged.items)
        board.Remove(item.item, item.source);
    board.Tell(std::move(merged));
    // Healed before the placing, so that new items can use this ground.
    for (const CellCoords cell : deadCells)
        _world.deadLand.HealFull(cell, RewardSource::MERGE_HARD);

    const auto newItems = PlaceAll(result.Items, at);
    for (const CatData* cat : result.Cats)
        Service<CatsOnBoard>().AddCatAtCell(*cat, at);
    GiveBonuses(result.Bonuses, source.get(), at);
    Report(session, kind, isBig);
    return newItems;
}

std::vector<ItemId> Merging::PlaceAll(const std::vector<const ItemData*>& items, CellCoords at) {
    Board& board = _world.board;
    std::vector<ItemId> placed;
    for (const ItemData* data : items) {
        // One by one, as each placed item narrows the room for the next. What finds none goes into
        // a bubble and is not returned, so it takes no part in the chain.
        const auto room = CollectNearestEmptyCells(board, at, 1, {data->Width, data->Height});
        if (room.empty()) {
            _world.bubbles.Create(at, {{data->Name}});
            continue;
        }
        placed.push_back(board.Place(Board::NewItem(*data), room[0]));
        board.Tell(ItemAppeared{placed.back(), data->Name, room[0], ItemEntry::Merged, at});
    }
    return placed;
}

// What rolls out lies down beside it: in bubbles it would hide the board, and gifts that matter.
void Merging::GiveBonuses(const StuffList& bonuses, const ItemState* source, CellCoords at) {
    const auto [finds, rest] = RewardCompiler::SplitStuff<StuffItem>(bonuses);
    const RewardOptions options = NearCell(at);
    auto& rewards = WorldRewards::Instance();
    rewards.GiveStuffsNoBubble({finds.begin(), finds.end()}, RewardSource::MERGE, source, options);
    rewards.GiveAtOnce(rest, RewardSource::MERGE, source, options);
}

void CountMerge(Board& board, const std::string& name, const std::vector<std::string>& tags, bool isBig) {
    board.ProgressAim("merge", {name});
    board.ProgressAim("merge_tag", {tags});
    if (!isBig) return;
    board.ProgressAim("merge5", {name});
    board.ProgressAim("merge5_tag", {tags});
}

void Merging::Report(const MergeSession& session, const ItemData& kind, bool isBig) {
    // A helper's big merge counts for merge and merge_tag, but not for merge5.
    CountMerge(_world.board, kind.Name, kind.Tags, isBig && !session.IsByHelper);
    if (session.IsByHelper) return; // the rest tells what the player does
    _world.Report("MERGE", kind);
    ++Service<SessionCounts>().Merge[kind.Name];
    if (const auto progress = Player().CurrentLevel()) {
        ++progress->Run.Merge[kind.Name];
        ++progress->Run.MergeStepsCount;
    }
}

// ---- The chain

// Passes over the new items that cannot merge, and rests before the first one that can.
void Merging::Advance(MergeSession& session) {
    Board& board = _world.board;
    for (; !session.Waiting.empty(); session.Waiting.pop_front()) {
        const BoardItem* item = board.Find(session.Waiting.front());
        if (!item) continue;
        // The item stays at the front of the queue, where Continue will look for it.
        if (item->CanInteract() && !PlanMerge(board, *item, session.Minimum).empty()) {
            board.Tell(ChainWaits{session.Id, item->Cell});
            return;
        }
        // An item that cannot merge counts as an attempt; one that is gone does not.
        ++session.Attempts;
    }
    // The reference points into _sessions, so the session is moved out before erasing destroys it.
    const MergeSession finished = std::move(session);
    _sessions.erase(finished.Id);
    Finish(finished);
}

void Merging::Continue(MergeId merge) {
    const auto found = _sessions.find(merge);
    if (found == _sessions.end()) return;
    const Board::Act act(_world.board);
    // Waiting is not empty here: Advance leaves a session stored only with something at its front.
    MergeSession& session = found->second;
    // The player may have moved things meanwhile.
    const BoardItem* item = _world.board.Find(session.Waiting.front());
    const auto items =
        item && item->CanInteract() ? PlanMerge(_world.board, *item, session.Minimum) : std::vector<ItemId>();
    if (!items.empty()) {
        session.Waiting.pop_front();
        ++session.Attempts;
        const auto next = Merge(session, items, item->Cell);
        // New items join at the end, so older ones get their turn first.
        session.Waiting.insert(session.Waiting.end(), next.begin(), next.end());
    }
    Advance(session);
}

void Merging::FinishAll() {
    // The first chain is fetched again each time, because Continue may have erased it.
    while (!_sessions.empty())
        Continue(_sessions.begin()->first);
}

void Merging::Finish(const MergeSession& session) {
    const Board::Act act(_world.board);
    const RewardOptions options = NearCell(session.At);
    const auto* combo = session.Type ? session.Type->ComboResult.get() : nullptr;
    // Attempts decide the reward, while Merges is what listeners are told. Say a drop merges into
    // one item, and that merges into one that cannot go on: Merges is 2, and Attempts is 2 as
    // well, because the drop's own merge does not count but the last, vain try does.
    if (const RewardData* reward = combo ? combo->GetReward(session.Attempts) : nullptr) {
        _world.board.Tell(ComboReached{session.Merges, session.At});
        WorldRewards::Instance().GiveAtOnce(RewardCompiler::CompileRewardStuff(*reward), RewardSource::MERGE,
                                            nullptr, options);
    }
    const RewardChooserData* chooser = _world.player.GetMergeAutoRewardChooser();
    for (int i = chooser ? _world.player.GetMergeAutoRewardCount() : 0; i > 0; --i)
        WorldRewards::Instance().GiveAndForget(chooser->Choose(), RewardSource::MERGE, nullptr, options);
}

} // namespace Purrfold
