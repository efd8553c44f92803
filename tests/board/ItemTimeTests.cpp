// What happens on the board by itself, on a clock that the test moves.
#include "BoardTest.h"
#include "data/catalogue/ItemLoader.h"

namespace Purrfold {

namespace {

// Gives the tests a store whose settings they choose and a clock that they move. Waiting and
// updating are one step here, so a long wait reaches the timers as a single jump and not as many
// small ones.
struct ItemTimeTest : BoardTest {
    // The settings are written with spaces for easy reading, but the table wants one on each line,
    // hence the quotes around the field. It is called before Play, so that the board opens with
    // this table.
    void Store(std::string settings) const {
        std::ranges::replace(settings, ' ', '\n');
        Table("item_parts", "item,part,settings\nstore_yarn,ItemStore,\"" + settings + "\"\n");
    }
    void WaitAndUpdate(std::int64_t seconds) {
        Wait(seconds);
        world->timers.Update();
    }
    int Stock() const { return world->stores.StockOf(ItemAt({0, 0})); }
    // The game is closed for so long.
    void StayAway(std::int64_t seconds) {
        // The time stamp must be set before the save and the clock moved after it, because the
        // absence is the difference between the two. It may be negative, for a clock that was set
        // back.
        player.OfflineTimeStamp = clock.now.UnixSeconds();
        ASSERT_TRUE(save->SaveAsync().Result());
        Close();
        Wait(seconds);
        Open();
    }
};

TEST_F(ItemTimeTest, AStoreFillsUpAndATapTakesOneOut) {
    Store("InitialCount=1 MinSpace=3 MaxSpace=3 InternalSpawn=true MinInternalSpawnTime=60 "
          "MaxInternalSpawnTime=60 TapSpawn=true");
    Play({"store_yarn . ."});
    EXPECT_EQ(Stock(), 1);
    WaitAndUpdate(59);
    EXPECT_EQ(Stock(), 1);
    WaitAndUpdate(1);
    EXPECT_EQ(Stock(), 2);
    // An hour is sixty times the spawn time, but the stock stops at MaxSpace, 3.
    WaitAndUpdate(3600);
    EXPECT_EQ(Stock(), 3);

    reports.aims.clear();
    EXPECT_EQ(world->items.Tap(ItemAt({0, 0})), TapResult::RewardGiven);
    EXPECT_EQ(Stock(), 2);
    EXPECT_EQ(Heard("tap"), 1);
    world->items.Tap(ItemAt({0, 0}));
    EXPECT_EQ(Picture(), Rows{"store_yarn yarn_1 yarn_1"});
    // The board is full: the good stays inside.
    world->items.Tap(ItemAt({0, 0}));
    EXPECT_EQ(Stock(), 1);
    EXPECT_EQ(Seen<Refused>().back().why, Refusal::NoRoom);
}

TEST_F(ItemTimeTest, AStoreFromBeforeItsTableShrankKeepsItsGoodsAndTakesNoMoreThanNewOnes) {
    Store("InitialCount=2 MinSpace=2 MaxSpace=2 InternalSpawn=true MinInternalSpawnTime=60 "
          "MaxInternalSpawnTime=60 OfflineSpawn=true TapSpawn=true");
    Play({"store_yarn . . ."});
    // Puts into the state what a save from a roomier table would hold: space for 9 and 4 goods,
    // where the table now allows 2.
    ItemStoreState& store = *world->board.ItemAt({0, 0})->State->ItemStore;
    store.SetMaxSpace(9);
    store.SetItemCount(4);
    StayAway(3600);
    EXPECT_EQ(Stock(), 4);
    for (int i = 0; i < 3; ++i)
        world->items.Tap(ItemAt({0, 0}));
    // An hour away neither trimmed the 4 goods nor added to them. Three taps leave 1, and from
    // there the store fills up to the 2 of its table and no further.
    EXPECT_EQ(Stock(), 1);
    WaitAndUpdate(3600);
    EXPECT_EQ(Stock(), 2);
}

// One case of the absence test: settings added to the common ones, how long the game is closed,
// and the stock expected on return.
struct Absence {
    const char* settings;
    std::int64_t seconds;
    int stock;
};
// Found by the test library through its name, so that a failing case is printed in words.
void PrintTo(const Absence& absence, std::ostream* out) {
    *out << absence.seconds << " seconds, " << absence.settings;
}
struct AbsenceTest : ItemTimeTest, testing::WithParamInterface<Absence> {};

TEST_P(AbsenceTest, IsWorkedOut) {
    // The settings of the case come last and override the common ones, as with
    // MaxInternalSpawnTime=0 after the 60.
    Store("MinSpace=50 MaxSpace=50 InternalSpawn=true MinInternalSpawnTime=60 MaxInternalSpawnTime=60 " +
          std::string(GetParam().settings));
    Play({"store_yarn ."});
    StayAway(GetParam().seconds);
    EXPECT_EQ(Stock(), GetParam().stock);
}

constexpr std::int64_t year = 365 * 86'400;
// With a spawn time of 60 seconds, 59 bring nothing and 600 bring 10. A year would bring 525,600,
// so there the space of 50 or the limit of 4 generations decides. A longest time of 0 means no
// goods at all, while times between 0 and 1 have to fill the store and come to an end. A negative
// absence brings nothing.
INSTANTIATE_TEST_SUITE_P(Stores, AbsenceTest,
                         testing::Values(Absence{"OfflineSpawn=true", 59, 0},
                                         Absence{"OfflineSpawn=true", 10 * 60, 10},
                                         Absence{"OfflineSpawn=true", year, 50},
                                         Absence{"OfflineSpawn=true InternalGenerations=4", year, 4},
                                         Absence{"OfflineSpawn=true MaxInternalSpawnTime=0", year, 0},
                                         Absence{"OfflineSpawn=true MinInternalSpawnTime=0 "
                                                 "MaxInternalSpawnTime=1",
                                                 year, 50},
                                         Absence{"OfflineSpawn=false", year, 0},
                                         Absence{"OfflineSpawn=true", -year, 0}));

TEST_F(ItemTimeTest, AStoreGoesOnAfterTheClockWasSetBack) {
    Store("MinSpace=5 MaxSpace=5 InternalSpawn=true MinInternalSpawnTime=60 MaxInternalSpawnTime=60");
    Play({"store_yarn ."});
    // The first update starts the timer at the old time, the second lets it see the earlier one.
    // The good comes 60 seconds later, not only when the clock has made up the lost day.
    WaitAndUpdate(0);
    WaitAndUpdate(-86'400);
    WaitAndUpdate(60);
    EXPECT_EQ(Stock(), 1);
}

TEST_F(ItemTimeTest, ABudStillOpensAfterTheClockWasSetBack) {
    // Replaces the range in the item's table by a fixed 30 seconds, so that the moment of opening
    // is known.
    EditItem("bud", "180-240", "30");
    Play({"a:bud ."});
    WaitAndUpdate(0);
    WaitAndUpdate(-86'400);
    WaitAndUpdate(30);
    EXPECT_EQ(Picture(), Rows{"flower_3 ."});
}

TEST_F(ItemTimeTest, AStoreThrowsGoodsOutOfItsStockWhileThereIsRoom) {
    // The yarn_8 on the board leaves a single free cell, so one good can lie there at a time.
    // While it is taken the stock stays at 2; each sale then lets one more out, and with the last
    // one RemoveOnEmpty takes the store away.
    Store("InitialCount=3 MinSpace=3 MaxSpace=3 ExternalSpawn=true ConnectInternal=true "
          "MinExternalSpawnTime=10 MaxExternalSpawnTime=10 RemoveOnEmpty=true");
    Play({"store_yarn . yarn_8"});
    WaitAndUpdate(10);
    EXPECT_EQ(Picture(), Rows{"store_yarn yarn_1 yarn_8"});
    WaitAndUpdate(10);
    EXPECT_EQ(Stock(), 2); // no room, and no bubble either
    EXPECT_TRUE(save->State().Bubbles.empty());
    world->items.Sell(ItemAt({1, 0}));
    WaitAndUpdate(10);
    world->items.Sell(ItemAt({1, 0}));
    WaitAndUpdate(10);
    EXPECT_EQ(Picture(), Rows{". yarn_1 yarn_8"}); // it was used up
}

TEST_F(ItemTimeTest, ABudOpensIntoAFlower) {
    EditItem("bud", "180-240", "30");
    Play({"a:bud ."});
    WaitAndUpdate(29);
    EXPECT_EQ(Picture(), Rows{"bud ."});
    // Not out of the player's hand.
    world->hand.Lift(ItemAt({0, 0}));
    // By now 34 seconds have passed, more than the bud's 30, yet it stays in the hand. It opens at
    // the first update after the drop, in the cell where it was put.
    WaitAndUpdate(5);
    EXPECT_TRUE(world->hand.IsDragging());
    world->hand.Drop({1, 0});
    WaitAndUpdate(1);
    EXPECT_EQ(Picture(), Rows{". flower_3"});
    EXPECT_EQ(Heard("die_timeout"), 1);
}

TEST_F(ItemTimeTest, ABudFadesWhileTheGameIsClosedButNotBelowGreyLand) {
    EditItem("bud", "180-240", "30");
    Play({"a:bud d1:bud"});
    StayAway(3600);
    world->timers.Update();
    EXPECT_EQ(Picture(), (Rows{"flower_3 d1:bud"}));
    // The hour below grey land didn't count. The bud's 30 seconds begin when its land wakes, so it
    // is still a bud after 29.
    world->deadLand.HealFull({1, 0}, RewardSource::COMPLETE_HEAL);
    WaitAndUpdate(29);
    EXPECT_EQ(Picture(), (Rows{"flower_3 bud"}));
    WaitAndUpdate(1);
    EXPECT_EQ(Picture(), (Rows{"flower_3 flower_3"}));
}

TEST_F(ItemTimeTest, ABushThatIsPickedEmptyRestsAtHomeAndIsFullAgain) {
    for (const bool isHome : {true, false}) {
        Play({"a:bush"});
        // Whether the bush is at home is asked of the location, not of the level that the board
        // was opened with. Only at home does picking it empty turn it into bush_rest.
        Service<Location>().SetLevel(isHome ? "Camp" : "level_10");
        const int full = world->board.Find(ItemAt({0, 0}))->State->Durability();
        for (int i = 0; i < full; ++i)
            ASSERT_TRUE(world->collecting.FinishCollect(ItemAt({0, 0})));
        EXPECT_EQ(Picture(), Rows{isHome ? "bush_rest" : "bush"});
        WaitAndUpdate(1200);
        EXPECT_EQ(Picture(), Rows{"bush"});
    }
}

// No cat is put to work here, and the 1200 seconds are divided by a save and a reload.
TEST_F(ItemTimeTest, AYoungTreeGrowsAlsoWithoutACatAndWhileNobodyPlays) {
    Play({"site_tree"});
    WaitAndUpdate(600);
    SaveAndReload();
    WaitAndUpdate(600);
    EXPECT_EQ(Picture(), Rows{"tree"});
}

TEST_F(ItemTimeTest, ABushThatIsMovedNeedsItsWholeRestAgain) {
    Play({"a:bush . ."});
    const ItemId bush = ItemAt({0, 0});
    const auto state = world->board.Find(bush)->State;
    const int full = state->Durability();
    ASSERT_TRUE(world->collecting.FinishCollect(bush));
    WaitAndUpdate(150); // it takes three to four minutes
    // Together the two waits are 300 seconds, longer than the longest rest of 240, but the move
    // starts the rest again. Only 150 of them count, and 100 more make it 250, enough in any case.
    world->board.Rearrange({{bush, {1, 0}}});
    WaitAndUpdate(150);
    EXPECT_EQ(state->Durability(), full - 1);
    WaitAndUpdate(100);
    EXPECT_EQ(state->Durability(), full);
}

// The bush is forgotten after 310 seconds of updates. Moving it into a bubble takes it off the
// board, and its entry has to go with it.
TEST_F(ItemTimeTest, WhatNobodyCollectsIsForgottenUntilItIsGone) {
    Play({"a:bush ."});
    for (int i = 0; i < 31; ++i)
        WaitAndUpdate(10);
    EXPECT_EQ(save->State().ForgottenItems.size(), 1u);
    world->bubbles.Create({0, 0}, ItemAt({0, 0}));
    EXPECT_TRUE(save->State().ForgottenItems.empty());
}

TEST_F(ItemTimeTest, BubblesFloatBesideEachOther) {
    const std::string row = ". . . . . . . .";
    Play({row, row, row, row, row, row, row, row});
    for (int i = 0; i < 3; ++i)
        world->bubbles.Create({1, 6}, {{"yarn_1"}});
    const auto& all = save->State().Bubbles;
    ASSERT_EQ(all.size(), 3u);
    for (std::size_t i = 0; i < 3; ++i) {
        // The index wraps around, so the pairs are 0 and 1, 1 and 2, 2 and 0, which are all there
        // are among three. They were created at one spot and must have moved apart by more than a
        // cell.
        const auto &one = all[i], &next = all[(i + 1) % 3];
        EXPECT_GT(std::hypot(one->X - next->X, one->Y - next->Y), 1);
    }
}

TEST_F(ItemTimeTest, AFlyingGiftIsCaughtOnceAndWaitsForRoom) {
    Play({"yarn_1 ."});
    WorldRewards::Instance().GiveItemNow("butterfly", nullptr, NearCell({0, 0}));
    const GiftId gift = Seen<GiftLaunched>().at(0).gift;
    // Fills the last free cell. The refused catch mustn't use up the gift, since the same id is
    // caught again once the cell is free; after that the id is unknown.
    const auto blocker = world->board.Place(Board::NewItem(*ItemLoader::Instance().Get("yarn_2")), {1, 0});
    EXPECT_EQ(world->gifts.Catch(gift, {0, 0}), Refusal::NoRoom);
    world->board.Remove(blocker, ItemRemoveSource::SOLD);
    EXPECT_EQ(world->gifts.Catch(gift, {0, 0}), Refusal::None);
    EXPECT_EQ(world->board.Items().size(), 2u);
    EXPECT_EQ(world->gifts.Catch(gift, {0, 0}), Refusal::NoItem);
}

} // namespace

} // namespace Purrfold
