// Plays boards at random: whatever the player does, each item stays in exactly one place, and a board that
// is saved and shown again is the same board.
#include "board/BoardTest.h"
#include "data/formats/StuffKinds.h"

#include "data/catalogue/ItemLoader.h"

#include <set>

using namespace Purrfold;

namespace {

// Random turns are played on an open board, and after each one the items the board shows, the
// cells and bubbles of the save, and the save's own list of items have to agree. Act makes the
// move, Faults and CatPowerOfItems check it, and Everything is compared across a reload.
struct RandomPlay : BoardTest {
    std::set<std::int64_t> wasAwake; // items that have lain in the open

    // Any uses the result as an index, so a list has to hold at least one entry before it is drawn
    // from.
    int DrawBelow(int count) { return Service<Random>().Range(0, count); }
    template <class List> auto Any(const List& list) {
        return list[std::size_t(DrawBelow(int(list.size())))];
    }

    // Makes one random move and returns a text for the failure message. The text tells what was
    // tried, not what came of it: "sell yarn_1" is returned even when nothing was sold.
    std::string Act() {
        const auto items = world->board.Items();
        const CellCoords cell = Any(world->board.Cells());
        if (items.empty()) return "nothing";
        const ItemId item = Any(items)->Id;
        const std::string name = world->board.Find(item)->Name();
        // Draws 14 and 15 have no case of their own, so a plain drag comes up twice as often as
        // any other move.
        switch (DrawBelow(16)) {
        default:
            if (world->hand.Lift(item) == Refusal::None) world->hand.Drop(cell);
            return "drag " + name;
        case 0: { // into company
            if (world->hand.Lift(item) != Refusal::None) return "no lift";
            CellCoords to = cell;
            // The lifted item is held over each cell in turn, and the last cell that promises a
            // merge is kept. If none does, it is dropped on the random cell like an ordinary drag.
            for (const CellCoords place : world->board.Cells())
                if (!world->hand.Over(place).plan.merging.empty()) to = place;
            world->hand.Drop(to);
            return "merge " + name;
        }
        case 1:
            world->merging.FinishAll();
            return "chain";
        case 2:
            world->items.Tap(item, Confirmed::Yes);
            return "tap " + name;
        case 3:
            if (world->board.IsAwake(*world->board.Find(item)) && DrawBelow(3) == 0) world->items.Sell(item);
            return "sell " + name;
        case 4:
            if (const auto& bubbles = world->bubbles.All(); !bubbles.empty())
                world->bubbles.Tap(std::next(bubbles.begin(), DrawBelow(int(bubbles.size())))->first);
            return "bubble";
        case 5:
            if (const int region = world->clouds.RegionAt(cell); region >= 0) world->clouds.Tap(region);
            return "cloud";
        case 6:
            if (world->board.IsActive(cell)) world->deadLand.Kill(cell, 1 + DrawBelow(3));
            return "kill land";
        case 7:
            world->deadLand.HealAround(cell, DrawBelow(6), RewardSource::MERGE);
            return "heal";
        case 8:
            WorldRewards::Instance().GiveStuffsNoBubble({std::make_shared<StuffItem>(name, 1 + DrawBelow(3))},
                                                        RewardSource::TAP, nullptr, NearCell(cell));
            return "gift " + name;
        case 9:
            if (world->board.IsAwake(*world->board.Find(item))) world->items.TakeDamage(item, 1);
            return "damage " + name;
        case 10:
            if (world->board.IsAwake(*world->board.Find(item))) world->bubbles.Create(cell, item);
            return "into a bubble: " + name;
        case 11: // a cat has built something, perhaps too large for its place
            if (!world->board.IsAwake(*world->board.Find(item))) return "nothing";
            world->items.Replace(item, *ItemLoader::Instance().Get(DrawBelow(2) ? "market_2" : "yarn_1"));
            return "build on " + name;
        case 12:
            // No Drop follows, so later turns may begin with an item in the hand, and Faults must
            // find nothing wrong meanwhile.
            world->hand.Lift(item); // and the game goes on around it
            return "lift " + name;
        case 13: // stores fill, buds open
            // The product runs from 0 to 19 * 399 = 7581, so the wait lies between -100 and 7481
            // and may be negative.
            Wait(DrawBelow(20) * DrawBelow(400) - 100);
            world->timers.Update();
            return "time";
        }
    }

    // What is wrong with the board; empty when all is well.
    std::string Faults() const {
        std::ostringstream faults;
        const Board& board = world->board;
        std::map<std::int64_t, int> places;
        for (const CellCoords cell : board.Cells()) {
            const BoardItem* item = board.ItemAt(cell);
            const auto saved = board.At(cell).Item();
            // ItemAt may find a large item at several cells, but it is saved at its own Cell
            // alone. A 2x2 item is thus counted once, and its other three cells must save nothing.
            const auto expected = item && item->Cell == cell ? item->State : nullptr;
            if (saved != expected) faults << "cell " << board.At(cell).Name() << " saves another item; ";
            if (saved && saved->IsRegistered()) ++places[saved->ID];
            if (board.At(cell).IsEmpty() &&
                board.At(cell).IsRevealed() != board.Indexes.EmptyFields.Contains(cell))
                faults << "cell " << board.At(cell).Name() << " is wrongly known as empty or not; ";
        }
        for (const auto& bubble : save->State().Bubbles)
            for (const BubbleItemData& entry : bubble->Items)
                if (entry.ItemId != 0) ++places[entry.ItemId];
        // Looking up an id that was not counted adds it with 0, so a lost item is reported as
        // being in 0 places.
        for (const auto& [id, item] : save->State().Items)
            if (places[id] != 1) faults << item->Name << " is in " << places[id] << " places; ";
        for (const auto& [id, count] : places)
            if (!save->State().Items.Contains(id)) faults << "nobody keeps item " << id << "; ";
        return faults.str();
    }

    // In the camp each item counts once, from when it first lay in the open until it is gone.
    int CatPowerOfItems() {
        int power = 0;
        for (const auto& [id, item] : save->State().Items) {
            const BoardItem* shown = world->board.Find(*item);
            // An item that the board does not show, such as one in a bubble, counts at once. One
            // on the board waits until it has been seen awake, and then stays counted even if it
            // sleeps again.
            const bool sleeps = shown && !wasAwake.contains(id) && !world->board.IsAwake(*shown);
            if (!sleeps) {
                wasAwake.insert(id);
                power += item->GetProto()->CatPower;
            }
        }
        return power;
    }

    std::string Everything() const {
        std::ostringstream text;
        for (const std::string& row : Picture())
            text << row << "\n";
        for (const BoardItem* item : world->board.Items())
            text << item->Name() << " " << item->State->Amount << " " << item->State->ID << "\n";
        for (const auto& bubble : save->State().Bubbles)
            for (const BubbleItemData& entry : bubble->Items)
                text << "bubble " << entry.Name << " " << entry.Amount << " " << entry.ItemId << "\n";
        text << save->State().Points() << " points, " << player.CatPower() << " cat power, "
             << player.Money->ToString();
        return text.str();
    }

    void PlayAtRandom(int turns) {
        Service<RewardWindows>().openChest = [this](const RewardData&, ItemStatePointer,
                                                    auto&) -> Task<bool> { co_return DrawBelow(2) == 0; };
        save->State().SetMergePoints(-1);
        // What remains without the items' share must not change. With 500 in all and 20 from items
        // it is 480, so waking an item worth 5 has to bring the player to 505.
        const int ownPower = player.CatPower() - CatPowerOfItems();
        for (int turn = 0; turn < turns; ++turn) {
            const std::string act = Act();
            ASSERT_EQ(Faults(), "") << level << ", turn " << turn << ": " << act;
            if (level == "Camp") {
                ASSERT_EQ(player.CatPower() - CatPowerOfItems(), ownPower) << "turn " << turn << ": " << act;
            }
            // Turns 0, 25, 50 and so on go on to a reload, which makes 16 reloads in 400 turns.
            if (turn % 25 != 0) continue;
            const std::string before = Everything();
            SaveAndReload();
            ASSERT_EQ(Everything(), before) << level << ", turn " << turn << ": " << act;
            // Everything does not show which cells are known as empty, so an equal text is not
            // enough and Faults looks at the reloaded board too.
            ASSERT_EQ(Faults(), "") << level << ", turn " << turn << ": reload";
        }
    }
};

TEST_F(RandomPlay, EachItemIsInOnePlaceAndABoardReturnsAsItWas) {
    for (const char* name : {"Camp", "level_4", "level_9", "event_festival"}) {
        level = name;
        Open();
        player.SetCatPower(500);
        PlayAtRandom(400);
        // A failed ASSERT leaves PlayAtRandom but not this test, so without this check the next
        // level would be played after the failure.
        if (HasFatalFailure()) return;
        Close();
    }
}

TEST_F(RandomPlay, LargeItemsHalfOnDeadLandToo) {
    level = "Camp";
    // The sizes are changed before Play lays out the board, so that its items already cover
    // several cells when the random turns begin.
    EditItem("yarn_3", "1x1", "2x2");
    EditItem("yarn_4", "1x1", "2x1");
    Play({"a:yarn_3 d2 .      yarn_1 yarn_1 c3:yarn_4 d1c3 -",
          ".        .  yarn_2 yarn_2 yarn_1 .         .    .",
          "s        s  yarn_1 .      .      d2:yarn_3 .    .",
          "-        .  .      d1     d1     d2        .    .",
          ".        .  .      key_1  .      yarn_4    .    .",
          "ak1:key_1 .  l1:yarn_3 l1   l1     d1l1   .    l1:yarn_1"});
    PlayAtRandom(1500);
}

} // namespace
