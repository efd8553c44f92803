// What somebody who has not read a word does with his next turn on an island: he merges what lies about,
// follows the moving hand, sends his cats to work and claims what he has earned.
#pragma once

#include "board/World.h"
#include "data/catalogue/ItemData.h"
#include "engine/base/Random.h"
#include "quests/HintTargets.h"
#include "quests/QuestEnding.h"
#include "quests/WorldQuests.h"
#include "state/outside/Location.h"

namespace Purrfold {

// Between turns it remembers just a counter and a random generator; the World is handed in anew
// with each call. The helpers that act return true when the world has accepted the deed, so that
// Act can try one after another until something has happened.
class IslandTurns {
public:
    // False: he sees nothing to do.
    bool Act(World& world) {
        if (Claim(world)) return true;
        constexpr int betweenWishes = 4;
        // This comes on turns 0, 4, 8 and so on, beside the turn's own deed. Its success isn't
        // reported: when nothing else can be done, Act still says false. Turns that end with a
        // claim aren't counted.
        if (_turns++ % betweenWishes == 0) SendACat(world);
        // The order is the priority: the first that succeeds ends the turn, so the random tap
        // comes when nothing with a purpose is left.
        return OpenCloud(world) || UseKey(world) || FollowHints(world) || Merge(world) || TapSomething(world);
    }

private:
    static bool Claim(const World& world) {
        for (const auto& quest : world.levelState.Quests)
            if (quest->Status == QuestStatus::FINISHED) {
                // The quest is a parameter and no capture: a coroutine keeps its parameters in its
                // own frame, while captures would die with this lambda as soon as Claim returns.
                const auto claim = [](QuestPointer one) -> Task<> { co_await QuestEnding::Claim(one); };
                Spawn(claim(quest)).Release();
                return true;
            }
        return false;
    }

    static bool OpenCloud(World& world) {
        for (int region = 0; region < int(world.clouds.Regions().size()); ++region)
            if (world.clouds.CanOpen(region)) return world.clouds.Tap(region) == CloudTap::Opened;
        return false;
    }

    static bool Drop(World& world, ItemId item, CellCoords to) {
        if (world.hand.Lift(item) != Refusal::None) return false;
        return world.hand.Drop(to) == Refusal::None;
    }

    static bool UseKey(World& world) {
        for (const CellCoords cell : world.board.Cells()) {
            const std::string key = world.board.At(cell).KeyItem();
            if (key.empty() || !world.board.IsActive(cell)) continue;
            // The first awake item of that name settles it. If its drop is refused, no other key
            // is tried in this turn, and Act goes on to the hints.
            for (const BoardItem* item : world.board.Items())
                if (item->Name() == key && world.board.IsAwake(*item)) return Drop(world, item->Id, cell);
        }
        return false;
    }

    static bool Follow(World& world, const QuestMark& mark) {
        const auto spot = FindHintSpot(world, mark);
        if (!spot) return false;
        const auto cellOf = [](SignPlace place) { return CellCoords{int(place.X), int(place.Y)}; };
        const BoardItem* item = world.board.ItemAt(cellOf(spot->from));
        if (!item) return false;
        if (spot->to) return Drop(world, item->Id, cellOf(*spot->to));
        return Tap(world, *item);
    }

    // What it can only drag about is found better below.
    bool FollowHints(World& world) {
        for (const auto& hint : WorldQuests::Instance().Hints()) {
            const QuestMark& mark = *hint.mark;
            const bool isExact = mark.Type != QuestMarkType::SWIPE || mark.X != 0 || mark.Y != 0;
            if (isExact && Follow(world, mark)) return true;
        }
        return false;
    }

    using Alike = std::vector<const BoardItem*>;

    // The item's own cell comes first, then the active ones among its four neighbours. IsCell has
    // to be asked before IsActive, for a step from the edge leads off the board.
    static std::vector<CellCoords> Around(const World& world, const BoardItem& item) {
        std::vector<CellCoords> cells{item.Cell};
        for (const CellCoords step : {CellCoords{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
            const CellCoords cell{item.Cell.X + step.X, item.Cell.Y + step.Y};
            if (world.board.IsCell(cell) && world.board.IsActive(cell)) cells.push_back(cell);
        }
        return cells;
    }

    // The largest merge that one drop makes, waking land counted twice.
    static bool MergeNow(World& world, const Alike& alike) {
        // The loops merely compare plans, and the one drop follows after them, so the pointers are
        // used before the board changes. Without a plan the item stays null, and the answer is
        // false.
        std::tuple<int, const BoardItem*, CellCoords> best{0, nullptr, {}};
        for (const BoardItem* item : alike) {
            if (world.hand.CanLift(item->Id) != Refusal::None) continue;
            for (const BoardItem* other : alike) {
                if (item == other) continue;
                for (const CellCoords cell : Around(world, *other)) {
                    const DropPlan plan = PlanDrop(world.board, *item, cell, world.merging.RulesFor(*item));
                    if (plan.refusal != Refusal::None || plan.merging.empty()) continue;
                    // Three items of which two sleep are worth 3 + 2 = 5 and beat four that are
                    // awake. On a tie the plan found first stays, since a larger worth is needed
                    // to replace it.
                    int worth = int(plan.merging.size());
                    for (const ItemId merged : plan.merging)
                        worth += !world.board.IsAwake(*world.board.Find(merged));
                    if (worth > std::get<0>(best)) best = {worth, item, cell};
                }
            }
        }
        const auto [worth, item, cell] = best;
        return item && Drop(world, item->Id, cell);
    }

    static bool AreNeighbours(const BoardItem& a, const BoardItem& b) {
        return std::abs(a.Cell.X - b.Cell.X) + std::abs(a.Cell.Y - b.Cell.Y) == 1;
    }

    // One more beside a sleeping one of its kind, or else beside any. What lies well stays there.
    static bool Gather(World& world, Alike alike) {
        constexpr std::size_t fewest = 3;
        if (alike.size() < fewest) return false;
        // Sleeping ones come first as anchors, each group in its old order. The list is taken by
        // value, so sorting it leaves the caller's untouched.
        std::ranges::stable_partition(alike, [&](const auto* one) { return !world.board.IsAwake(*one); });
        for (const BoardItem* anchor : alike) {
            // Which neighbours count depends on the anchor. For an awake anchor, an item with any
            // neighbour of its kind stays where it is; for a sleeping one it stays just when that
            // neighbour sleeps too. So two awake ones may be parted to join a sleeper, but what
            // was brought to a sleeper isn't carried away again.
            const auto liesWell = [&](const BoardItem* item) {
                return std::ranges::any_of(alike, [&](const BoardItem* other) {
                    return AreNeighbours(*item, *other) &&
                           (world.board.IsAwake(*anchor) || !world.board.IsAwake(*other));
                });
            };
            for (const CellCoords cell : Around(world, *anchor)) {
                if (!world.board.IsEmpty(cell)) continue;
                for (const BoardItem* item : alike)
                    if (item != anchor && !liesWell(item) && Drop(world, item->Id, cell)) return true;
            }
        }
        return false;
    }

    static bool Merge(World& world) {
        std::map<std::string, Alike> kinds;
        for (const BoardItem* item : world.board.Items())
            if (item->Data->MergeResult && world.board.At(item->Cell).IsRevealed())
                kinds[item->Name()].push_back(item);
        // A merge of any kind goes before gathering of any kind. The map is sorted by name, so
        // kinds are tried in a fixed order.
        for (const auto& [name, alike] : kinds)
            if (MergeNow(world, alike)) return true;
        for (const auto& [name, alike] : kinds)
            if (Gather(world, alike)) return true;
        return false;
    }

    static bool Tap(World& world, const BoardItem& item) {
        // He sees that there is no room for what it holds.
        if (world.stores.CanTap(item.Id) && world.board.Indexes.EmptyFields.Count() == 0) return false;
        return world.items.CanTap(item.Id) == Refusal::None &&
               world.items.Tap(item.Id, Confirmed::Yes) == TapResult::RewardGiven;
    }

    // The first, from a random one on, with which something can be done.
    template <class Do> bool WithSomeItem(World& world, Do act) {
        const auto items = world.board.Items();
        // With five items and a start at 3 the order is 3, 4, 0, 1, 2. The random start keeps the
        // items at the front from getting most of the taps. On an empty board the loop doesn't
        // run.
        const std::size_t first = std::size_t(_random.Range(0, int(items.size())));
        for (std::size_t i = 0; i < items.size(); ++i) {
            const BoardItem& item = *items[(first + i) % items.size()];
            if (world.board.IsAwake(item) && item.CanInteract() && act(item)) return true;
        }
        return false;
    }
    bool TapSomething(World& world) {
        return WithSomeItem(world, [&](const BoardItem& item) { return Tap(world, item); });
    }
    void SendACat(World& world) {
        WithSomeItem(world, [&](const BoardItem& item) {
            const bool canWork = world.collecting.CanCollect(item) || world.collecting.CanBuild(item);
            if (canWork) world.collecting.RequestWork(item.Id);
            return canWork;
        });
    }

    int _turns = 0;
    // The seed is fixed, so that a game that went wrong can be played again with the same choices.
    Random _random{7};
};

// For who looks into why it was not won: the aims, and what lies about.
inline std::string WhatIsLeft() {
    std::string text;
    for (const auto& quest : Service<Location>().LevelState->Quests)
        for (const auto& aim : quest->Aims)
            text += "\n    " + aim->Proto->Name + ": " + std::to_string(aim->Count) + " of " +
                    std::to_string(aim->Proto->Count);
    std::map<std::string, int> items;
    if (const World* world = World::Find())
        for (const BoardItem* item : world->board.Items())
            if (world->board.IsAwake(*item)) ++items[item->Name()];
    text += "\n    awake:";
    for (const auto& [name, count] : items)
        text += " " + name + " " + std::to_string(count);
    return text;
}

} // namespace Purrfold
