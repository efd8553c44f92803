/*
 * Checks how grey land is healed and how clouds open, by calling deadLand and clouds of a small
 * drawn board directly. The result is read from the picture, from the events and sounds that were
 * recorded, and from the save. Many tests save and reload at the end, because what was healed or
 * opened has to be found again in the saved state. Grey land and clouds can share a cell, and the
 * tests of bought land look at what opening the cloud does to the land below it.
 */
#include "board/BoardTest.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/catalogue/ShopData.h"
#include "data/formats/StuffKinds.h"
#include "state/money/BoughtCloudRegions.h"

using namespace Purrfold;

namespace {

using LandTest = BoardTest;

// ---- Dead land

TEST_F(LandTest, HealingIsBookedAtOnce) {
    // Heal returns what was really used. Of d5 the first call takes 2 and leaves 3, so the second
    // gets 3 of its 4 and the third nothing. This works because each call lowers the count before
    // it returns.
    Play({". d5:yarn_1 ."});
    EXPECT_EQ(world->deadLand.Heal({1, 0}, 2, RewardSource::LEVEL_RESULT, CellCoords{0, 0}), 2);
    EXPECT_EQ(world->deadLand.Heal({1, 0}, 4, RewardSource::LEVEL_RESULT, CellCoords{0, 0}), 3);
    EXPECT_EQ(world->deadLand.Heal({1, 0}, 4, RewardSource::LEVEL_RESULT), 0);
    const auto healed = Seen<LandHealed>();
    ASSERT_EQ(healed.size(), 2u);
    EXPECT_EQ(healed[0].left, 3);
    EXPECT_TRUE(healed[1].isAlive);
    EXPECT_EQ(Seen<ItemWoke>().size(), 1u);
    EXPECT_EQ(Heard("heal_field"), 1);
    EXPECT_EQ(save->State().Points(), 4); // of the grade d5
    SaveAndReload();
    EXPECT_EQ(Picture(), Rows{". yarn_1 ."});
}

TEST_F(LandTest, SuperDeadLandWakesOnlyForAMergeOnIt) {
    Play({"yarn_1 yarn_1 s:yarn_1 s"});
    world->deadLand.HealFull({2, 0}, RewardSource::LEVEL_RESULT);
    EXPECT_EQ(Picture(), Rows{"yarn_1 yarn_1 s:yarn_1 s"});
    // A drop in place still merges with the neighbours. The yarn on the third cell takes part and
    // wakes its land, while the last cell, where nothing merged, stays as it was.
    Drag({0, 0}, {0, 0});
    EXPECT_EQ(Picture(), Rows{"yarn_2 . . s"});
    EXPECT_EQ(Heard("die_dead_merge"), 1);
    EXPECT_EQ(Heard("heal_field_by_merge"), 1) << "a merge on the grey land wakes it, too";
}

TEST_F(LandTest, AMergeHealsTheNearestLandFirst) {
    // The bonus of 3 goes to the three cells closest to the merge, and two of the five stay grey.
    Play({"yarn_1 yarn_1 yarn_1 d1 d1 d1 d1 d1"}); // its bonus heals three
    Drag({0, 0}, {0, 0});
    EXPECT_EQ(Picture(), Rows{"yarn_2 . . . . . d1 d1"});
    EXPECT_EQ(Heard("heal"), 1);
    world->merging.FinishAll();
}

TEST_F(LandTest, OnTheLargestLevelsLandIsHealedByItsDistanceAlone) {
    Table("Levels/level_2/level", "key,value,value_2\ncenter,3,0\nlow_performance_search,true,-\n");
    Play({". d1 d1 d2 d1"});
    // The centre takes 2 of the 3 and the last one goes to a neighbour. Both neighbours are
    // equally near, and the left one gets it. The second call asks for 9 and uses the 2 that
    // remain.
    EXPECT_EQ(world->deadLand.HealAround({3, 0}, 3, RewardSource::LEVEL_RESULT), 3);
    EXPECT_EQ(Picture(), Rows{". d1 . . d1"}) << "also where no life is near";
    EXPECT_EQ(world->deadLand.HealAround({3, 0}, 9, RewardSource::LEVEL_RESULT), 2);
}

TEST_F(LandTest, ThornsDoNotKeepHealingFromLandThatLiesApart) {
    Play({". s - d3 d3"});
    // The thorny cell takes nothing and the hole doesn't stop the search: 3 go to the first d3,
    // which wakes, and 1 to the next, which becomes d2.
    EXPECT_EQ(world->deadLand.HealAround({0, 0}, 4, RewardSource::TAP), 4);
    EXPECT_EQ(Picture(), Rows{". s - . d2"});
}

TEST_F(LandTest, HealingWithoutDeadLandBecomesPoints) {
    Play({"yarn_1"});
    WorldRewards::Instance().GiveStuff(std::make_shared<StuffHeal>(5), RewardSource::MERGE);
    EXPECT_EQ(save->State().Points(), 5);
}

TEST_F(LandTest, AHealingItemWakesTheLandAlongItsEdgesAndIsUsedUp) {
    Play({"d5 d5 d5", "s a:spring d5c9", ". d1 d5"});
    EXPECT_EQ(world->deadLand.SpendHealingItem(world->board.ItemAt({1, 1})->Id), Refusal::None);
    // The four cells beside the spring are tried, not the corners. Even the s cell wakes and
    // strength doesn't matter, but the cell below a closed cloud stays grey.
    EXPECT_EQ(Picture(), (Rows{"d5 . d5", ". . d5c9", ". . d5"}));
}

// The only grey cell touches the spring at a corner, which doesn't count, so the call is refused
// and the spring isn't used up.
TEST_F(LandTest, AHealingItemWithNothingToWakeIsKept) {
    Play({". . .", ". a:spring .", ". . d5"});
    EXPECT_EQ(world->deadLand.SpendHealingItem(world->board.ItemAt({1, 1})->Id), Refusal::NothingToGive);
    EXPECT_EQ(Picture(), (Rows{". . .", ". spring .", ". . d5"}));
}

// ---- Clouds

TEST_F(LandTest, CloudsOfOneKindThatTouchAreOneRegion) {
    Play({"c5 c5 c7 c0 .", "c5 .  c7 .  c0", "g3 g3 l1 l1 c5"});
    std::vector<std::size_t> sizes;
    for (int i = 0; i < int(world->clouds.Regions().size()); ++i)
        sizes.push_back(world->clouds.CellsOf(i).size());
    // Regions are numbered by their first cell, row by row. The two c0 cells touch at a corner
    // only and stay apart, and so does the c5 at the bottom right from the three at the top left.
    EXPECT_EQ(sizes, (std::vector<std::size_t>{3, 2, 1, 1, 2, 2, 1}));
    EXPECT_EQ(world->clouds.LockOf(4), CloudLock::Purchase);
    EXPECT_EQ(world->clouds.LockOf(5), CloudLock::Key);
    // An L-shape carries its sign where its cells meet.
    EXPECT_EQ(world->clouds.SignOf(0).X, 0.5f);
    EXPECT_EQ(world->clouds.SignOf(0).Y, 0.5f);
}

TEST_F(LandTest, CatPowerOpensACloudWithAllThatLiesBelow) {
    Play({". c8:yarn_1 d2c8 c8"});
    player.SetCatPower(7);
    EXPECT_EQ(world->clouds.Tap(0), CloudTap::NeedsCatPower);
    EXPECT_EQ(world->hand.Lift(ItemAt({1, 0})), Refusal::OnDeadLand);
    player.SetCatPower(8);
    events.clear();
    // The power must reach the 8 of the cloud; 7 is too little. Opening also wakes the d2 land
    // below, and the border lists the open cell that the region touches.
    EXPECT_EQ(world->clouds.Tap(0), CloudTap::Opened);
    EXPECT_EQ(world->clouds.Tap(0), CloudTap::Gone);
    ASSERT_EQ(Seen<CloudOpened>().size(), 1u);
    EXPECT_EQ(Seen<CloudOpened>()[0].border, (std::vector<CellCoords>{{0, 0}}));
    EXPECT_EQ(Heard("reveal"), 1);
    SaveAndReload();
    EXPECT_TRUE(world->clouds.Regions().empty());
    EXPECT_EQ(world->hand.Lift(ItemAt({1, 0})), Refusal::None);
}

TEST_F(LandTest, ABoughtCloudIsGoneWhenTheBoardOpens) {
    level = "Camp";
    const int preset = PresetsLoader::Instance().GetAll().front()->NumID;
    const std::string gold = "g" + std::to_string(preset);
    Play({". " + gold + ":yarn_1 " + gold});
    EXPECT_EQ(world->clouds.Tap(0), CloudTap::OfferPurchase);
    // Records the purchase without touching the cloud, so it is the opening of the board that has
    // to take it away.
    player.CountPreset(PresetsLoader::Instance().Get(preset)->StoreID);
    SaveAndReload();
    EXPECT_EQ(Picture(), Rows{". yarn_1 ."});
    EXPECT_EQ(player.CloudsUnlockedPremiumTotalCount(), 1);
}

TEST_F(LandTest, BoughtLandIsAwakeHoweverFarFromLifeItLies) {
    level = "Camp";
    Play({". d9 - d5g101:yarn_1 d5g101"});
    SaveAndReload();
    world->clouds.Open(0);
    // Cell 1 is still grey and cell 2 a hole, so no life lies beside the bought land, and it is
    // awake all the same. Killing it later is kept, because waking happens once and not at each
    // opening.
    EXPECT_EQ(Picture(), Rows{". d9 - yarn_1 ."});
    world->deadLand.Kill({4, 0}, 3);
    SaveAndReload();
    EXPECT_EQ(Picture(), Rows{". d9 - yarn_1 d3"}) << "it was awake once";
    Close();

    // It lies open and grey in the saves of those who bought it when it stayed so.
    Draw({"d9 d5g102:yarn_1 d5g102"});
    Open();
    for (const int x : {1, 2})
        save->State().FieldMatrix.At(x, 0).RemoveFlag(FieldStatus::CLOUD);
    SaveAndReload();
    EXPECT_EQ(Picture(), Rows{"d9 yarn_1 ."});
}

TEST_F(LandTest, AnIslandIsOwnedFromTheMomentItsCloudIsGone) {
    level = "Camp";
    Play({". g101 . g102"});
    // Ownership is worked out afresh from the saved state at each question, so it follows from the
    // missing cloud alone. Opening the g101 cloud gives the orchard and leaves the lagoon.
    const auto isOwned = [&](const char* island) {
        BoughtCloudRegions::Instance().InitLevelValues(save->State()); // as the game's start does
        return BoughtCloudRegions::Instance().IsIslandBought(island);
    };
    EXPECT_FALSE(isOwned("isle_orchard"));
    world->clouds.Open(0);
    EXPECT_TRUE(isOwned("isle_orchard"));
    EXPECT_FALSE(isOwned("isle_lagoon"));
}

TEST_F(LandTest, TheRightItemOnAKeyCellOpensAllItsClouds) {
    Play({"key_1 wood_1 ak2:key_1 l2:yarn_1 l3 l2"});
    EXPECT_EQ(world->clouds.Tap(0), CloudTap::NeedsKey);
    EXPECT_EQ(world->clouds.KeyOf(2), "key_1");
    EXPECT_EQ(Drag({1, 0}, {2, 0}), Refusal::WrongKey);
    EXPECT_EQ(Drag({0, 0}, {2, 0}), Refusal::None);
    // Both l2 regions open, although the l3 cloud lies between them, and this is heard once. The
    // key stays on its cell as an ordinary item, and l3 stays closed, shown as c0.
    EXPECT_EQ(Picture(), Rows{". wood_1 key_1 yarn_1 c0 ."});
    EXPECT_EQ(Heard("unlock_key_clouds"), 1);
    SaveAndReload();
    EXPECT_EQ(world->clouds.KeyOf(2), "");
    EXPECT_EQ(Picture(), Rows{". wood_1 key_1 yarn_1 c0 ."});
}

} // namespace
