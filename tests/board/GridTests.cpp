/*
 * Draws boards as rows of text, plays on them and compares the picture afterwards, mostly to see
 * what becomes of a saved game when the table of its level changes. The usual path is Play, some
 * moves, Draw with the new table, SaveAndReload and then Picture; the order matters, because the
 * saved board meets the new table when the level opens again. The first test parses single cells
 * without a board, and the last ones question the cell searches and the indexes of a running
 * board.
 */
#include "board/BoardTest.h"
#include "board/CellSearch.h"
#include "board/GridCell.h"
#include "engine/testing/GameContent.h"

using namespace Purrfold;

namespace {

using GridTest = BoardTest;

// The parser's answer has two layers: the outer one is false for text that is wrong, the inner one
// for text that is right but means no cell.
TEST(GridCellTest, FlagsAndNumbersAreReadAsTheDesignersWriteThem) {
    using enum FieldStatus;
    struct Case {
        const char* text;
        FieldStatus status;
        int dead, power, preset, key;
        const char* item;
        int amount;
    };
    // In grass-d3c5-yarn_1 the letters carry their own numbers, dead count 3 and cloud power 5,
    // and the item follows; a last number such as the 25 of bag_coins is its amount. A bare c
    // before g3 takes its power from the preset, 3, whereas c12g3 keeps 12.
    const Case cases[] = {
        {"grass-a", ALIVE, 0, 0, 0, 0, "", 0},
        {"grass-ad3", DEAD, 3, 0, 0, 0, "", 0},
        {"grass-d3c5-yarn_1", DEAD | CLOUD, 3, 5, 0, 0, "yarn_1", 0},
        {"grass-s", SUPER_DEAD, 0, 0, 0, 0, "", 0},
        {"grass-c12g3", ALIVE | CLOUD, 0, 12, 3, 0, "", 0},
        {"grass-cg3", ALIVE | CLOUD, 0, 3, 3, 0, "", 0},
        {"grass-l2", ALIVE | CLOUD, 0, 0, 0, 2, "", 0},
        {"grass-b", ALIVE | BLOCKED, 0, 0, 0, 0, "", 0},
        {"grass-a-bag_coins-25", ALIVE, 0, 0, 0, 0, "bag_coins", 25},
    };
    for (const Case& c : cases) {
        const auto read = ParseGridCell(c.text);
        ASSERT_TRUE(read && *read) << c.text;
        const GridCell& cell = **read;
        EXPECT_EQ(cell.Setup.Status, c.status) << c.text;
        EXPECT_EQ(cell.Setup.DeadCount, c.dead) << c.text;
        EXPECT_EQ(cell.Setup.CloudPower, c.power) << c.text;
        EXPECT_EQ(cell.Setup.Preset, c.preset) << c.text;
        EXPECT_EQ(cell.Setup.KeyCloudGroup, c.key) << c.text;
        EXPECT_EQ(cell.Item, c.item) << c.text;
        EXPECT_EQ(cell.Amount, c.amount) << c.text;
    }
    // With a k among the letters the name behind them is the key item, so Item has to stay empty.
    const auto key = ParseGridCell("grass-ak2-key_1");
    EXPECT_EQ((*key)->KeyItem, "key_1");
    EXPECT_EQ((*key)->KeyGroup, 2);
    EXPECT_EQ((*key)->Item, "");
    for (const char* nothing : {"", "-", "grass", "grass-"})
        EXPECT_FALSE(*ParseGridCell(nothing)) << nothing;
    for (const char* bad : {"grass-c", "grass-dx", "grass-a-yarn_1-many"})
        EXPECT_FALSE(ParseGridCell(bad)) << bad;
}

// Both messages count from one, column first: the bad c lies at x 1, y 0 and is reported as 2,1.
// Text that can't be parsed leaves a hole, an unknown item leaves plain empty ground.
TEST_F(GridTest, OneBadCellCostsOneCell) {
    Play({"yarn_1 c d2", "no_such_item . ."});
    EXPECT_EQ(Picture(), (Rows{"yarn_1 - d2", ". . ."}));
    EXPECT_TRUE(Logged("ParseFieldValue Error. String: grass-c Coords: 2,1"));
    EXPECT_TRUE(Logged("Wrong item no_such_item on grid cell (1,2)"));
}

// Cell 0 stays empty because the player took its yarn away, and cell 1 keeps that yarn instead of
// the new flower. Grey land keeps its saved strength but takes the new item, so the third cell is
// d2:stone_1 and not d3. The untouched empty cells 4 and 6 become what the new table says.
TEST_F(GridTest, ANewTableShowsWhereNobodyPlayedAndNowhereElse) {
    Play({"yarn_1 .  d2:wood_1 d2     .  d4:wood_2 ."});
    Drag({0, 0}, {1, 0});
    world->deadLand.Heal({5, 0}, 1, RewardSource::MERGE); // partly: its item is still the table's
    Draw({"flower_1 flower_1 d3:stone_1 d2:sun_1 d1 d4:stone_2 yarn_3"});
    SaveAndReload();
    EXPECT_EQ(Picture(), Rows{". yarn_1 d2:stone_1 d2:sun_1 d1 d3:stone_2 yarn_3"});
}

// A saved strength of 0 can't be told from the table's old mistake, so such land takes the new
// strength and cloud. The last cell was healed by the player and stays awake with its yarn.
TEST_F(GridTest, GreyLandThatAskedForNoHealingBecomesWhatTheMendedTableSays) {
    Play({". d0 d0:wood_1 d0:yarn_1"});
    world->deadLand.HealFull({3, 0}, RewardSource::MERGE);
    Draw({". d9c50 d9c50:wood_1 d9c50:yarn_1"});
    SaveAndReload();
    EXPECT_EQ(Picture(), Rows{". d9c50 d9c50:wood_1 yarn_1"});
}

// The three closed c5 cells all get the new power 8, while the cell whose cloud was opened stays
// open although the new table draws c8 there.
TEST_F(GridTest, AClosedCloudOpensAsTheNewTableSaysAndWhole) {
    Play({". c5 c5:wood_1 c5 c7:wood_1 c9"});
    world->clouds.Open(world->clouds.RegionAt({5, 0}));
    Draw({". c8 c8:wood_1 c8 l2:wood_1 c8"});
    SaveAndReload();
    EXPECT_EQ(Picture(), Rows{". c8 c8:wood_1 c8 c0:wood_1 ."});
    ASSERT_EQ(world->clouds.Regions().size(), 2u);
    // The picture shows a key cloud as c0, so its lock has to be asked for separately.
    EXPECT_EQ(world->clouds.LockOf(1), CloudLock::Key);
}

// The yarn was moved by the player before the land died beneath it. It therefore survives the
// reload in its new place, can't be lifted while the ground is grey, and isn't counted as created
// a second time when it wakes.
TEST_F(GridTest, WhatLiesOnKilledLandStaysThePlayers) {
    Play({"yarn_1 wood_1 ."});
    Drag({0, 0}, {2, 0});
    world->deadLand.Kill({0, 0}, 3);
    world->deadLand.Kill({2, 0}, 3);
    EXPECT_EQ(world->hand.Lift(ItemAt({2, 0})), Refusal::OnDeadLand);
    SaveAndReload();
    EXPECT_EQ(Picture(), Rows{"d3 wood_1 d3:yarn_1"});
    reports.aims.clear();
    const int created = player.CurrentLevel()->Run.Create["yarn_1"];
    world->deadLand.HealFull({2, 0}, RewardSource::MERGE);
    EXPECT_EQ(player.CurrentLevel()->Run.Create["yarn_1"], created); // it counted long ago
    EXPECT_EQ(world->hand.Lift(ItemAt({2, 0})), Refusal::None);
}

// The yarn is two cells wide, so healing one of them doesn't wake it yet and the picture names it
// in both. The destroyed wood doesn't return, although its cell is still as grey as the table drew
// it.
TEST_F(GridTest, TheTableBringsAnItemOnlyOnce) {
    EditItem("yarn_1", "1x1", "2x1");
    Play({"d1:yarn_1 d1 d2:wood_1"});
    world->board.Remove(ItemAt({2, 0}), ItemRemoveSource::DESTROYBYENEMY);
    world->deadLand.HealFull({0, 0}, RewardSource::MERGE); // half of what the yarn lies on
    SaveAndReload();
    EXPECT_EQ(Picture(), Rows{"yarn_1 d1:yarn_1 d2"});
    world->deadLand.HealFull({1, 0}, RewardSource::MERGE);
    EXPECT_EQ(player.CurrentLevel()->Run.Create["yarn_1"], 1); // it counts now, not before
}

TEST_F(GridTest, ItemsWhoseGroundIsGoneComeBackInABubble) {
    Play({"yarn_1 . ."});
    Drag({0, 0}, {2, 0});
    // The new table has a hole exactly where the yarn was put, so there is no ground left to hold
    // it.
    Draw({". . -"});
    SaveAndReload();
    EXPECT_EQ(Picture(), Rows{". . -"});
    ASSERT_EQ(world->bubbles.All().size(), 1u);
    EXPECT_EQ(world->bubbles.Tap(world->bubbles.All().begin()->first), Refusal::None);
    EXPECT_EQ(CountItems()["yarn_1"], 1);
    EXPECT_TRUE(save->State().Bubbles.empty());
}

TEST_F(GridTest, AnItemThatNoTableKnowsIsKeptUntilOneDoes) {
    Play({"yarn_1 ."});
    Drag({0, 0}, {1, 0});
    // Renames the item in the saved state and opens the level again. Both lists are gone through,
    // because an item of unknown name is put aside among UnknownItems.
    const auto rename = [&, held = save](const char* name) {
        Close();
        for (const auto& [id, item] : held->State().Items)
            item->Name = name;
        for (BubbleItemData& aside : held->State().UnknownItems)
            aside.Name = name;
        ASSERT_TRUE(held->SaveAsync().Result());
        Open();
    };
    rename("lost_1");
    EXPECT_EQ(Picture(), Rows{". ."});
    EXPECT_TRUE(world->bubbles.All().empty());
    rename("yarn_1");
    ASSERT_EQ(world->bubbles.All().size(), 1u);
    EXPECT_EQ(world->bubbles.Tap(world->bubbles.All().begin()->first), Refusal::None);
    EXPECT_EQ(CountItems()["yarn_1"], 1);
    EXPECT_TRUE(save->State().UnknownItems.empty());
}

// The board is drawn anew from the table of two cells, and the yarn is given back beside it:
// CountItems finds it although the picture doesn't show it. The wood below the closed cloud isn't
// given back.
TEST_F(GridTest, ABoardOfAnotherSizeBeginsAnewButGivesTheItemsBack) {
    Play({"yarn_1 . c5:wood_1"});
    Drag({0, 0}, {1, 0});
    Draw({". flower_1"});
    SaveAndReload();
    EXPECT_EQ(Picture(), Rows{". flower_1"});
    EXPECT_EQ(CountItems(), (std::map<std::string, int>{{"flower_1", 1}, {"yarn_1", 1}}));
    EXPECT_EQ(save->State().Items.Count(), 2);
}

TEST_F(GridTest, AllBoardsOfTheGameOpenWithoutAComplaint) {
    // Loaded before the loop, so that its own messages are gone once errors is cleared for the
    // first level.
    ConstantsLoader::Instance(); // other tables may complain for themselves
    const auto levels = std::filesystem::directory_iterator(GameContent() / "Data/Levels");
    for (const auto& folderOfLevel : levels) {
        level = folderOfLevel.path().filename().string();
        errors.clear();
        Open();
        EXPECT_GT(world->board.Items().size(), 0u) << level;
        const Rows picture = Picture();
        SaveAndReload();
        EXPECT_EQ(Picture(), picture) << level;
        EXPECT_EQ(errors, "") << level;
        Close();
    }
}

// ---- Searching

TEST_F(GridTest, TheNearestCellsComeFirstAndInARing) {
    // The centre comes first, then the four cells beside it from the right, round by way of y + 1,
    // and then the four corners. The third argument is an upper limit: 99 cells are asked for and
    // the 25 of the board are returned.
    Play({". . . . .", ". . . . .", ". . . . .", ". . . . .", ". . . . ."});
    const std::vector<CellCoords> ring{{2, 2}, {3, 2}, {2, 3}, {1, 2}, {2, 1},
                                       {3, 1}, {3, 3}, {1, 3}, {1, 1}};
    EXPECT_EQ(CollectNearestCells(world->board, {2, 2}, 9, 1), ring);
    EXPECT_EQ(CollectNearestCells(world->board, {2, 2}, 2, 1).size(), 2u);
    EXPECT_EQ(CollectNearestCells(world->board, {2, 2}, 99, 100).size(), 25u);
}

TEST_F(GridTest, FullAndEmptyBoardsFindRoomEquallyNear) {
    // Eight rows less the nine yarns leave 39 empty cells at width 6 and 87 at width 12. The
    // answer must be the same distance, 2, from the middle of the yarns.
    for (const int width : {6, 12}) { // below and above 64 empty cells
        Rows rows;
        for (int y = 0; y < 8; ++y) {
            std::string row;
            for (int x = 0; x < width; ++x)
                row += x < 3 && y < 3 ? "yarn_1 " : ". ";
            rows.push_back(row);
        }
        Play(rows);
        const auto found = CollectNearestEmptyCells(world->board, {1, 1}, 1);
        ASSERT_EQ(found.size(), 1u);
        EXPECT_EQ(GetDistance(found[0], {1, 1}), 2);
        const auto large = CollectNearestEmptyCells(world->board, {1, 1}, 1, {2, 2});
        ASSERT_EQ(large.size(), 1u);
        EXPECT_EQ(GetDistance(large[0], {1, 1}), 2);
        // Nine rows can't fit on a board of eight, so the result is empty.
        EXPECT_TRUE(CollectNearestEmptyCells(world->board, {1, 1}, 1, {9, 9}).empty());
        Close();
        // Without this the next width would meet the save of the narrower board.
        LevelPersistence::TryRemove(level).Result();
    }
}

TEST_F(GridTest, TheIndexesFollowThePlay) {
    Play({"yarn_1 yarn_1 d1:yarn_1 yarn_1", "d1 d1 d1 d1"});
    const BoardIndexes& indexes = world->board.Indexes;
    // Three and not four, since the yarn on grey land isn't counted. The mean x of the others, 0,
    // 1 and 3, is 4/3, and the centre is the yarn at 1.
    EXPECT_EQ(indexes.ItemsByName.GetCount("yarn_1"), 3);
    EXPECT_EQ(indexes.GetItemsToMerge("yarn_1")->size(), 3u);
    EXPECT_EQ(*indexes.GetClusterCenterByItemName("yarn_1"), (CellCoords{1, 0}));
    EXPECT_EQ(indexes.BoundaryDeadFields.Count(), 4); // the one below the dead one touches no life
    world->board.Remove(ItemAt({0, 0}), ItemRemoveSource::SOLD);
    // Two awake yarns are too few for a merge, and the answer is then a null pointer, not an empty
    // list.
    EXPECT_EQ(indexes.GetItemsToMerge("yarn_1"), nullptr);
    EXPECT_EQ(indexes.EmptyFields.Count(), 1);
    for (const CellCoords cell : world->board.Cells())
        world->deadLand.HealFull(cell, RewardSource::MERGE);
    EXPECT_EQ(indexes.ItemsByName.GetCount("yarn_1"), 3);
    EXPECT_EQ(indexes.BoundaryDeadFields.Count(), 0);
    // Five grey cells were healed one after another, but this is reported once.
    EXPECT_EQ(Heard("heal_all"), 1);
}

} // namespace
