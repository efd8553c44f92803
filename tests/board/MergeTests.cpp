/*
 * Plays merges through the hand: an item is lifted, shown in a preview over a cell and dropped,
 * and the drop may start a chain of merges. A chain rests after a merge that makes the next one
 * possible, until Continue or FinishAll moves it on, so the tests call FinishAll where they want
 * the final board. Items are counted by name, and the picture tells where they lie. The later
 * tests cover saving in the middle of a chain, the agreement of preview and drop, and the merge
 * points that drops use up.
 */
#include "board/BoardTest.h"

using namespace Purrfold;

namespace {

using MergeTest = BoardTest;

TEST_F(MergeTest, ThreeMakeOneAndFiveMakeTwo) {
    struct Case {
        int items;
        std::map<std::string, int> left;
    };
    // Five give two where three give one, so four leave one over and six leave none. Of ten, one
    // stays and the rest become three yarn_2, which merge into one yarn_3.
    const Case cases[] = {
        {3, {{"yarn_2", 1}}},
        {4, {{"yarn_1", 1}, {"yarn_2", 1}}},
        {5, {{"yarn_2", 2}}},
        {6, {{"yarn_2", 2}}},
        {7, {{"yarn_1", 1}, {"yarn_2", 2}}},
        {10, {{"yarn_1", 1}, {"yarn_3", 1}}}, // three of the next level merge on
    };
    for (const Case& c : cases) {
        // The gap at cell 1 is where the first yarn is dropped, which joins it to the row of the
        // others.
        std::string row = "yarn_1 .";
        for (int i = 1; i < c.items; ++i)
            row += " yarn_1";
        Play({row});
        EXPECT_EQ(Drag({0, 0}, {1, 0}), Refusal::None);
        world->merging.FinishAll();
        EXPECT_EQ(CountItems(), c.left) << c.items;
        Close();
        // The save is removed as well, so that the next case starts with its own row and not with
        // what is left of this one.
        LevelPersistence::TryRemove(level).Result();
    }
}

TEST_F(MergeTest, ItemsMergeOnlySideBySide) {
    Play({"yarn_1 .      .", ".      yarn_1 .", "yarn_1 .      ."});
    // The three yarns touch at their corners only, so a drop in place does nothing. Moving the
    // middle one to the left makes a column, and that merges.
    Drag({0, 0}, {0, 0});
    EXPECT_EQ(CountItems()["yarn_1"], 3);
    Drag({1, 1}, {0, 1});
    EXPECT_EQ(CountItems(), (std::map<std::string, int>{{"yarn_2", 1}}));
}

TEST_F(MergeTest, ADropOntoALikeItemMergesWhereThatOneLies) {
    Play({"yarn_1 . . yarn_1 yarn_1"});
    Drag({0, 0}, {3, 0});
    // The result lies at cell 3, where the like item was, not at the end of the row or where the
    // drag began.
    EXPECT_EQ(Picture(), Rows{". . . yarn_2 ."});
    ASSERT_EQ(Seen<ItemsMerged>().size(), 1u);
    EXPECT_EQ(Seen<ItemsMerged>()[0].items.size(), 3u);
    EXPECT_FALSE(Seen<ItemsMerged>()[0].isBig);
}

TEST_F(MergeTest, AnUnlikeItemMakesRoom) {
    Play({"yarn_1 . flower_1 ."});
    Drag({0, 0}, {2, 0});
    // The flower is pushed aside to cell 3, since the yarn takes its cell.
    EXPECT_EQ(Picture(), Rows{". . yarn_1 flower_1"});
    Drag({2, 0}, {3, 0});
    EXPECT_EQ(Picture(), Rows{". . flower_1 yarn_1"}); // into the place that has become free
}

TEST_F(MergeTest, LargeItemsTouchWithAllOfTheirSides) {
    EditItem("yarn_1", "1x1", "2x2");
    Play({"yarn_1 . . yarn_1 .", ".      . . .      .", ".      . . .      .", ".      . yarn_1 . .",
          ".      . .      . ."});
    // Beside one and above the other.
    EXPECT_EQ(world->hand.Lift(ItemAt({1, 1})), Refusal::None);
    // A 2x2 item at x 4 would need column 5, which a board five wide doesn't have.
    EXPECT_EQ(world->hand.Over({4, 0}).plan.refusal, Refusal::NoPlace);
    // Here the yarn would cover x and y from 1 to 2. Its right side touches the yarn at 3,0 and
    // its lower side the one at 2,3, so all three merge.
    EXPECT_EQ(world->hand.Over({1, 1}).plan.merging.size(), 3u);
    EXPECT_EQ(world->hand.Drop({1, 1}), Refusal::None);
    EXPECT_EQ(CountItems(), (std::map<std::string, int>{{"yarn_2", 1}}));
    // The yarn_2 still has the size 1x1, so 24 of the 25 cells are free.
    EXPECT_EQ(world->board.Indexes.EmptyFields.Count(), 24);
}

TEST_F(MergeTest, ALargeItemPushesOthersOutOfItsWholeArea) {
    EditItem("yarn_1", "1x1", "2x2");
    Play({"yarn_1 . flower_1 wood_1", ".      . .        ."});
    EXPECT_EQ(Drag({0, 0}, {2, 0}), Refusal::None);
    // The yarn needs four cells, so both items in its way move into the column that it has just
    // left.
    EXPECT_EQ(Picture(), (Rows{". flower_1 yarn_1 yarn_1", ". wood_1 yarn_1 yarn_1"}));
    SaveAndReload();
    EXPECT_EQ(Picture(), (Rows{". flower_1 yarn_1 yarn_1", ". wood_1 yarn_1 yarn_1"}));
}

TEST_F(MergeTest, InTheCampThePlayerDecidesHowItemsMerge) {
    level = "Camp";
    EditItem("yarn_1", "chain\nyarn", "Clews");
    // A reference to the shared settings, so the changes below take effect at once on the board
    // that is already open.
    auto& settings = SettingsPreset::GameSettings();
    settings.onlyOverlapMerge = true;
    settings.preferCatFiveMerges = true;
    Play({"flower_1 . flower_1 flower_1 . . . yarn_1 . yarn_1 yarn_1"});
    // The flower lands beside two others and nothing happens, because only a drop onto a like item
    // merges now. The next drop is onto one and does.
    Drag({0, 0}, {1, 0});
    EXPECT_EQ(CountItems()["flower_1"], 3);
    Drag({1, 0}, {2, 0});
    EXPECT_EQ(CountItems()["flower_2"], 1);
    Drag({7, 0}, {9, 0}); // clews wait for five
    EXPECT_EQ(CountItems()["yarn_1"], 3);
    settings.preferCatFiveMerges = false;
    settings.onlyOverlapMerge = false;
    // The refused merge may have pushed yarns about, so the board is asked where one lies.
    const auto* yarn = world->board.Items().back();
    Drag(yarn->Cell, yarn->Cell);
    EXPECT_EQ(CountItems()["yarn_2"], 1);
}

TEST_F(MergeTest, ACoinThatRollsOutLiesBesideItWhileThereIsRoom) {
    level = "Camp";
    Play({"yarn_6 yarn_6 . yarn_6"});
    Drag({3, 0}, {1, 0});
    EXPECT_EQ(CountItems(), (std::map<std::string, int>{{"yarn_7", 1}, {"coin_3", 1}}));
    // The merge itself has freed cells, so the extra coin finds ground and needs no bubble.
    EXPECT_TRUE(world->bubbles.All().empty());
}

// ---- Chains

TEST_F(MergeTest, AChainRestsBetweenItsMergesAndPaysItsComboAtTheEnd) {
    // The dropped yarn makes a row of three, whose yarn_2 completes the pair to its right, and the
    // yarn_3 from that completes the pair below. The chain keeps one id throughout, and its combo
    // of 3 is reported once, at the end.
    Play({"yarn_1 yarn_1 .      yarn_2 yarn_2", "yarn_1 .      yarn_3 yarn_3 ."});
    Drag({0, 1}, {2, 0});
    ASSERT_EQ(Seen<ChainWaits>().size(), 1u);
    EXPECT_TRUE(Seen<ComboReached>().empty());
    const MergeId merge = Seen<ChainWaits>()[0].merge;

    world->merging.Continue(merge);
    world->merging.Continue(merge);
    EXPECT_FALSE(world->merging.IsResting());
    EXPECT_EQ(CountItems(), (std::map<std::string, int>{{"yarn_4", 1}}));
    ASSERT_EQ(Seen<ComboReached>().size(), 1u);
    EXPECT_EQ(Seen<ComboReached>()[0].count, 3);
    world->merging.Continue(merge); // it is over
}

TEST_F(MergeTest, OneMergeIsNoComboHoweverMuchComesOfIt) {
    Play({"yarn_1 yarn_1 yarn_1 yarn_1 . yarn_1"});
    // Five yarns make two yarn_2 in one merge, so the combo counts merges and not the items that
    // come of them.
    Drag({5, 0}, {4, 0});
    ASSERT_EQ(CountItems()["yarn_2"], 2);
    ASSERT_EQ(Seen<ComboReached>().size(), 1u);
    EXPECT_EQ(Seen<ComboReached>()[0].count, 1);
}

TEST_F(MergeTest, NothingIsLostWhenTheGameEndsBetweenTwoSteps) {
    const Rows rows{"yarn_1 yarn_1   .      yarn_2 yarn_2", "yarn_1 flower_1 yarn_3 yarn_3 wood_1"};
    using Items = std::map<std::string, int>;
    const Items rest{{"flower_1", 1}, {"wood_1", 1}};
    const auto with = [&](Items more) {
        // Adds the flower and the wood, which take no part and must be there after each step.
        more.insert(rest.begin(), rest.end());
        return more;
    };
    const Items steps[] = {
        with({{"yarn_1", 3}, {"yarn_2", 2}, {"yarn_3", 2}}), // in the hand
        with({{"yarn_2", 3}, {"yarn_3", 2}}),
        with({{"yarn_3", 3}}),
        with({{"yarn_4", 1}}),
    };
    // Stop 0 ends the game with the yarn still in the hand, stop 1 right after the drop, and stops
    // 2 and 3 after one and two further merges. The reload must give back that very state, neither
    // losing the held item nor running the waiting merge by itself.
    for (std::size_t stop = 0; stop < std::size(steps); ++stop) {
        Play(rows);
        ASSERT_EQ(world->hand.Lift(ItemAt({0, 1})), Refusal::None);
        if (stop > 0) world->hand.Drop({2, 0});
        for (std::size_t step = 1; step < stop; ++step)
            world->merging.Continue(Seen<ChainWaits>().back().merge);
        EXPECT_EQ(CountItems(), steps[stop]) << stop;
        const Rows before = Picture();
        SaveAndReload();
        EXPECT_EQ(CountItems(), steps[stop]) << stop;
        EXPECT_EQ(Picture(), before);
        // Otherwise the next round could take the id of a chain from this one.
        events.clear();
        Close();
        LevelPersistence::TryRemove(level).Result();
    }
}

// ---- The preview

TEST_F(MergeTest, ThePreviewShowsWhatTheDropDoes) {
    // Real boards, played at random.
    int merges = 0;
    for (const char* name : {"level_1", "level_4", "level_7", "level_9"}) {
        level = name;
        Open();
        // A value of -1 means that drops aren't counted, so the points can't run out during 300
        // turns.
        save->State().SetMergePoints(-1);
        for (int turn = 0; turn < 300; ++turn) {
            const auto& cells = world->board.Cells();
            const auto items = world->board.Items();
            const BoardItem& item = *items[std::size_t(Service<Random>().Range(0, int(items.size())))];
            if (world->hand.CanLift(item.Id) != Refusal::None) continue;
            world->hand.Lift(item.Id);
            CellCoords to = cells[std::size_t(Service<Random>().Range(0, int(cells.size())))];
            // Every other time to a place where something merges.
            for (const CellCoords cell : turn % 2 ? cells : std::vector<CellCoords>())
                if (!world->hand.Over(cell).plan.merging.empty()) to = cell;
            if (!world->board.At(to).KeyItem().empty()) { // opens clouds first
                world->hand.PutBack();
                continue;
            }
            // Asked again for the chosen cell, because the search above may have left the hand
            // over another one.
            const DropPreview preview = world->hand.Over(to);
            const auto before = CountItems();
            events.clear();
            ASSERT_EQ(world->hand.Drop(to), preview.plan.refusal);
            const auto merged = Seen<ItemsMerged>();
            ASSERT_EQ(merged.empty(), preview.plan.merging.empty());
            if (merged.empty()) {
                ASSERT_EQ(CountItems(), before);
            } else {
                ++merges;
                ASSERT_EQ(merged[0].items.size(), preview.plan.merging.size());
                const auto appeared = Seen<ItemAppeared>();
                // A merge may bring more than the preview promises, so the count may be higher,
                // but the promised results have to come first and in the same order.
                ASSERT_GE(appeared.size(), preview.results.size());
                for (std::size_t i = 0; i < preview.results.size(); ++i) {
                    ASSERT_EQ(appeared[i].name, preview.results[i].name);
                    ASSERT_EQ(appeared[i].cell, preview.results[i].cell) << name << " turn " << turn;
                }
            }
            // Ends a resting chain, so that the next turn and the comparison after a reload start
            // from a settled board.
            world->merging.FinishAll();
            if (turn % 50 == 0) {
                const Rows picture = Picture();
                const auto counts = CountItems();
                SaveAndReload();
                ASSERT_EQ(Picture(), picture);
                ASSERT_EQ(CountItems(), counts);
            }
        }
        Close();
    }
    // Without enough merges the checks above would have passed on empty lists.
    EXPECT_GT(merges, 20);
}

TEST_F(MergeTest, AnItemDestroyedInTheHandFreesTheHand) {
    Play({"yarn_1 flower_1"});
    const ItemId yarn = ItemAt({0, 0});
    world->hand.Lift(yarn);
    EXPECT_EQ(world->hand.Lift(ItemAt({1, 0})), Refusal::HandIsFull);
    // The item is removed from outside while it is held. The hand must let go of it by itself, or
    // it would refuse the next item as full.
    world->board.Remove(yarn, ItemRemoveSource::DESTROYBYENEMY);
    EXPECT_FALSE(world->hand.IsDragging());
    EXPECT_EQ(world->hand.Over({1, 0}).plan.refusal, Refusal::NoItem);
    EXPECT_EQ(world->hand.Lift(ItemAt({1, 0})), Refusal::None);
}

TEST_F(MergeTest, WhoGoesOnWhileHisLastMoveStillMergesLosesNothing) {
    Play({"yarn_1 yarn_1 . yarn_2 yarn_2 . wood_1 wood_1 . wood_1", "yarn_1 . . . . . . . . ."});
    LevelJState& state = save->State();
    state.SetMergePoints(1);
    Drag({0, 1}, {2, 0});
    // The last point is spent on this drop, but its chain still rests and can go on. So the next
    // drop, which would have merged the woods, does nothing and doesn't lose the level yet. After
    // FinishAll the same kind of drop does.
    ASSERT_TRUE(world->merging.IsResting());
    Drag({9, 0}, {8, 0});
    EXPECT_EQ(CountItems()["wood_1"], 3);
    EXPECT_FALSE(state.IsFailed);
    world->merging.FinishAll();
    EXPECT_EQ(CountItems()["yarn_3"], 1);
    Drag({8, 0}, {8, 0});
    EXPECT_TRUE(state.IsFailed);
}

TEST_F(MergeTest, EveryDropCostsAMergePointAndWithoutOneTheLevelIsLost) {
    Play({"yarn_1 yarn_1 . yarn_1"});
    LevelJState& state = save->State();
    state.SetMergePoints(1);
    // Putting an item back where it lay costs a point even though nothing merges.
    Drag({3, 0}, {3, 0});
    EXPECT_EQ(state.MergePoints(), 0);
    // This would make a row of three, but there are no points left: no yarn merges and the level
    // is lost.
    Drag({3, 0}, {2, 0});
    EXPECT_EQ(CountItems()["yarn_1"], 3);
    EXPECT_TRUE(state.IsFailed);

    player.Money->AddMoneyValue(MoneyName::GEMS, 100);
    EXPECT_TRUE(world->player.BuyMergePoints());
    EXPECT_FALSE(state.IsFailed);
    EXPECT_EQ(state.MergePoints(), 15);
    state.SetMergePoints(0);
    state.IsFailed = true;
    EXPECT_FALSE(world->player.BuyMergePoints()); // only once

    // Here -1 stands for no limit, and adding 5 must not turn it into a limit of 4.
    state.SetMergePoints(-1);
    world->player.AddMergePoints(5);
    EXPECT_EQ(state.MergePoints(), -1);
}

} // namespace
