/*
 * Checks that what the player is given arrives once and in full, whether it lands on the board,
 * floats in a bubble, goes into the purse or stays owed. Most tests draw a small board as rows of
 * names, hand out a list through WorldRewards or tap an item, and then compare the counted items
 * and the money. Many save and reload in between, to show that the half-done state is kept. The
 * level has to be set before Play, since the camp and the other levels treat money and debts
 * differently. Cells are given as column and row, and the purse starts with 50 coins.
 */
#include "board/BoardTest.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/RewardLoader.h"
#include "level/BoardScenePlay.h"
#include "level/LevelResult.h"
#include "state/debts/Debts.h"

using namespace Purrfold;

namespace {

using GivingTest = BoardTest;

// The count is the number of pieces and the amount is what each of them holds: ("bag_coins", 2,
// 40) makes two bags of 40.
StuffPointer Item(const std::string& name, int count = 1, int amount = 0) {
    return std::make_shared<StuffItem>(name, count, amount);
}

TEST(LevelCycles, TheMapPromisesTheWinsThatAGiftReallyTakes) {
    const BoardScenePlay play("level_4");
    LevelProgressState progress("level_4");
    std::vector<int> taken;
    for (int gift = 0; gift < 6; ++gift) {
        // The promise is read before the loop, because AdvanceCycle moves the same progress on.
        const int promised = NextCycleGift(progress).wins;
        // Starts at 1 because the call that ends the loop is a win as well: one empty answer and
        // then a gift make 2.
        int wins = 1;
        while (AdvanceCycle(progress).empty())
            ++wins;
        EXPECT_EQ(wins, promised);
        taken.push_back(wins);
    }
    EXPECT_EQ(taken, (std::vector<int>{2, 3, 3, 3, 4, 4})) << "the second round is longer";
}

TEST_F(GivingTest, OneUnknownItemCostsNobodyTheRest) {
    Play({". .", ". ."});
    // The unknown item stands in the middle, so that the wood and the coins after it show that the
    // list is followed to its end.
    const StuffList gifts{Item("yarn_1", 3), Item("no_such_item"), Item("wood_1"),
                          std::make_shared<StuffMoney>(MoneyName::COINS, 10)};
    EXPECT_EQ(WorldRewards::Instance().GiveAtOnce(gifts, RewardSource::QUEST), RewardCheckResult::SUCCESS);
    EXPECT_EQ(CountItems(), (std::map<std::string, int>{{"wood_1", 1}, {"yarn_1", 3}}));
    // The four pieces would fit into the four empty cells, yet GiveAtOnce makes a bubble.
    // CountItems includes what bubbles hold.
    EXPECT_EQ(world->bubbles.All().size(), 1u);
    EXPECT_EQ(player.Money->GetMoneyValue(MoneyName::COINS), 60);
}

TEST_F(GivingTest, WhatTheTablesHaveForgottenStaysOwedInSilence) {
    Play({". ."});
    const StuffList gifts{Item("no_such_item", 2), std::make_shared<StuffCat>("no_such_cat", 1),
                          std::make_shared<StuffChoice>("no_such_kind")};
    EXPECT_EQ(WorldRewards::Instance().GiveAtOnce(gifts, RewardSource::QUEST), RewardCheckResult::SUCCESS);
    EXPECT_TRUE(Logged("nobody can give"));
    // Forgets the message just checked, so that the next check sees what the reload itself logs.
    errors.clear();
    SaveAndReload();
    EXPECT_FALSE(Logged("nobody can give")) << "not tried at every start";
    // Three entries went in and two stay owed. The size is asserted because the next line reads
    // the first of them.
    ASSERT_EQ(save->State().PendingRewards.size(), 2u);
    EXPECT_EQ(save->State().PendingRewards[0]->GetUniqueName(), "item:no_such_item");
}

TEST_F(GivingTest, ABubbleReleasesWhatFindsRoom) {
    Play({"wood_1 . ."});
    // Three pieces for two free cells, so one tap cannot empty the bubble.
    const BubbleId bubble = world->bubbles.Create({0, 0}, {{"yarn_1"}, {"bag_coins", 25}, {"flower_1"}});
    SaveAndReload();
    ASSERT_EQ(world->bubbles.All().size(), 1u);
    // The id from before the reload still finds the bubble. The answer is NoRoom although two
    // pieces have left it, because the third has no cell.
    EXPECT_EQ(world->bubbles.Tap(bubble), Refusal::NoRoom);
    EXPECT_EQ(world->bubbles.Find(bubble)->Items.size(), 1u);
    EXPECT_EQ(world->bubbles.Tap(bubble), Refusal::NoRoom);
    // Frees the one cell that the last piece needs; the next tap then empties the bubble and
    // removes it.
    world->items.Sell(ItemAt({0, 0}));
    EXPECT_EQ(world->bubbles.Tap(bubble), Refusal::None);
    EXPECT_EQ(world->bubbles.Find(bubble), nullptr);
    EXPECT_EQ(CountItems(), (std::map<std::string, int>{{"bag_coins", 1}, {"flower_1", 1}, {"yarn_1", 1}}));
}

TEST_F(GivingTest, ItemsLandNearTheirCellWithWhatTheyHold) {
    Play({". . .", ". wood_1 .", ". . ."});
    auto& engine = WorldRewards::Instance();
    // The wood already lies in the named cell, so the bags have to find room around it.
    EXPECT_EQ(
        engine.GiveStuffsNoBubble({Item("bag_coins", 2, 40)}, RewardSource::TAP, nullptr, NearCell({1, 1})),
        RewardCheckResult::SUCCESS);
    for (const CellCoords cell : world->board.Indexes.ItemsByName.Get("bag_coins"))
        EXPECT_EQ(world->board.ItemAt(cell)->State->Amount, 40);
    EXPECT_EQ(engine.GiveStuffsNoBubble({Item("yarn_1", 8)}, RewardSource::TAP, nullptr, NearCell({1, 1})),
              RewardCheckResult::SUCCESS);
    // The wood, two bags and six of the eight yarns fill the nine cells.
    EXPECT_EQ(world->board.Items().size(), 9u);
    EXPECT_EQ(CountItems()["yarn_1"], 8); // two of them in a bubble
    RewardOptions noBubble = NearCell({1, 1});
    // With the board full and the bubble forbidden, there is nowhere left to put even one piece.
    noBubble.DoNotUseBubble = true;
    EXPECT_EQ(engine.GiveStuffsNoBubble({Item("yarn_1")}, RewardSource::TAP, nullptr, noBubble),
              RewardCheckResult::NO_ROOM);
}

TEST_F(GivingTest, WithoutBubblesAllFitsOrNothingIsGiven) {
    Play({". . wood_1"});
    RewardOptions noBubble = NearCell({1, 0});
    noBubble.DoNotUseBubble = true;
    const auto give = [&](int count) {
        // The coin comes first in the list, so paying entry by entry would show up in the purse
        // when the yarn finds no room.
        const StuffList gifts{std::make_shared<StuffMoney>(MoneyName::COINS, 1), Item("yarn_1", count)};
        return WorldRewards::Instance().GiveStuffsNoBubble(gifts, RewardSource::SPAWN, nullptr, noBubble);
    };
    // Three yarns for two free cells: the board and the 50 coins stay as they were. Two yarns fit
    // exactly.
    EXPECT_EQ(give(3), RewardCheckResult::NO_ROOM);
    EXPECT_EQ(player.Money->GetMoneyValue(MoneyName::COINS), 50);
    EXPECT_EQ(Picture(), Rows{". . wood_1"});
    EXPECT_EQ(give(2), RewardCheckResult::SUCCESS);
    EXPECT_EQ(Picture(), Rows{"yarn_1 yarn_1 wood_1"});
}

TEST_F(GivingTest, WhatWasRefusedIsAllThatTheNextTapGives) {
    // Gives the chest two rewards in one field, parted by a line break inside the quotes.
    EditItem("chest_1", "open_chest_1", "\"open_chest_1\nopen_chest_2\"");
    std::vector<std::string> asked;
    bool isOpened = true;
    Service<RewardWindows>().openChest = [&](const RewardData& reward, ItemStatePointer,
                                             auto&) -> Task<bool> {
        asked.push_back(reward.Name);
        // Answers with the old value and leaves false behind: the first reward is accepted and the
        // next one refused, until the test sets the flag again.
        co_return std::exchange(isOpened, false);
    };
    Play({"chest_1 . ."});
    world->items.Tap(ItemAt({0, 0}));
    SaveAndReload();
    // The chest stays on the board as long as one of its rewards is still to be taken.
    EXPECT_EQ(CountItems()["chest_1"], 1);
    isOpened = true;
    world->items.Tap(ItemAt({0, 0}));
    // The first tap asks for both and gets the first; the tap after the reload asks for the second
    // alone. A third open_chest_1 or a missing repeat would mean that the refusal was not
    // remembered rightly.
    EXPECT_EQ(asked, (std::vector<std::string>{"open_chest_1", "open_chest_2", "open_chest_2"}));
    EXPECT_EQ(CountItems()["chest_1"], 0);
}

TEST_F(GivingTest, ThePresentOfAFirstTapComesOnceHoweverFullTheBoardIs) {
    // Puts a reward into the fifth field, which was empty, before Play builds the board with the
    // item.
    EditItem("yarn_1", "true,-,-,-,-,2", "true,-,-,-,give_flower_1,2");
    Play({"yarn_1"});
    world->items.Tap(ItemAt({0, 0}));
    SaveAndReload();
    world->items.Tap(ItemAt({0, 0}));
    // The yarn fills the only cell, so the flower has to be counted outside the cells. One flower
    // after two taps shows that the reload did not bring the present back.
    EXPECT_EQ(CountItems(), (std::map<std::string, int>{{"yarn_1", 1}, {"flower_1", 1}}));
}

TEST_F(GivingTest, AChestRemembersWhatItHasLaidOut) {
    Play({"chest_choice ."});
    // Written straight into the item's state, so that the test covers the saving and not the
    // drawing.
    world->board.ItemAt({0, 0})->State->DrawnChoice = {Item("yarn_2", 2), Item("wood_1")};
    SaveAndReload();
    const StuffList& drawn = world->board.ItemAt({0, 0})->State->DrawnChoice;
    // The lists hold pointers, and the reload makes new objects; their texts are compared because
    // the pointers would differ.
    EXPECT_EQ(StuffBase::ToString(drawn), StuffBase::ToString({Item("yarn_2", 2), Item("wood_1")}));
}

TEST_F(GivingTest, WhatIsOverItsCapFillsABagOfItsOwn) {
    level = "Camp";
    // Changes the loaded player data in place. InitBaseValues has to come after it for the caps of
    // 10 to take hold.
    auto& caps = const_cast<MoneyList&>(PlayerLoader::Instance().Get().MaxMoney);
    caps.clear();
    constexpr MoneyName capped[] = {MoneyName::COINS, MoneyName::GEMS, MoneyName::STONES, MoneyName::CARROTS};
    for (const MoneyName money : capped)
        caps.emplace_back(money, 10);
    MaxMoney::Instance().InitBaseValues();
    Play({". . . . ."});
    for (const MoneyName money : capped) {
        player.Money->SetMoneyValue(money, 8);
        // 8 and 5 make 13: 10 stay in the purse and 3 go into a bag of that money's own kind.
        WorldRewards::Instance().GiveAtOnce({std::make_shared<StuffMoney>(money, 5)}, RewardSource::QUEST);
        EXPECT_EQ(player.Money->GetMoneyValue(money), 10) << int(money);
    }
    EXPECT_EQ(CountItems(), (std::map<std::string, int>{
                                {"bag_carrots", 1}, {"bag_coins", 1}, {"bag_gems", 1}, {"bag_stones", 1}}));
    const ItemId crate = ItemAt(world->board.Indexes.ItemsByName.Get("bag_carrots").front());
    EXPECT_EQ(world->items.Tap(crate), TapResult::Refused) << "the purse is still full";
    // With 2 in the purse the 3 from the bag fit below the cap of 10, which makes 5.
    player.Money->SetMoneyValue(MoneyName::CARROTS, 2);
    EXPECT_EQ(world->items.Tap(crate), TapResult::RewardGiven);
    EXPECT_EQ(player.Money->GetMoneyValue(MoneyName::CARROTS), 5);
}

TEST_F(GivingTest, MoneyBeyondTheCapIsNeverLost) {
    level = "Camp";
    Play({"bag_coins . ."});
    // The purse has 50 and its cap is 100, so 50 of the 80 go in and 30 stay in the bag. The tap
    // still counts as RewardGiven.
    world->board.ItemAt({0, 0})->State->Amount = 80;
    EXPECT_EQ(world->items.Tap(ItemAt({0, 0})), TapResult::RewardGiven);
    EXPECT_EQ(player.Money->GetMoneyValue(MoneyName::COINS), 100); // the cap
    ASSERT_EQ(world->board.Items().size(), 1u);
    EXPECT_EQ(world->board.Items()[0]->State->Amount, 30);
    // The purse is full, so the 5 go into the bag that is already there, 30 to 35, though the cell
    // named here is free.
    WorldRewards::Instance().GiveAtOnce({std::make_shared<StuffMoney>(MoneyName::COINS, 5)},
                                        RewardSource::MERGE, nullptr, NearCell({2, 0}));
    ASSERT_EQ(world->board.Items().size(), 1u) << "no second one beside it";
    EXPECT_EQ(world->board.Items()[0]->State->Amount, 35);
    Close();

    Play({"yarn_1"}); // the ground of the bag is gone: it floats
    // Two gifts in a row: the 35 from the bag, then 4, then 5 make 44 in one bubble.
    for (const int coins : {4, 5})
        WorldRewards::Instance().GiveAtOnce({std::make_shared<StuffMoney>(MoneyName::COINS, coins)},
                                            RewardSource::MERGE);
    ASSERT_EQ(world->bubbles.All().size(), 1u) << "nor a second bubble";
    EXPECT_EQ(world->bubbles.All().begin()->second->Items[0].Amount, 44);
    Close();

    level = "level_2";
    Play({". ."});
    auto& engine = WorldRewards::Instance();
    const StuffList coins{std::make_shared<StuffMoney>(MoneyName::COINS, 7)};
    EXPECT_EQ(engine.GiveAtOnce(coins, RewardSource::QUEST), RewardCheckResult::SUCCESS);
    // Outside the camp the coins count as points of the level too.
    EXPECT_EQ(save->State().Points(), 7);
    // The second gift tells whether debts are joined: 7 and 7 must become one owed bag of 14, not
    // two of 7.
    engine.GiveAtOnce(coins, RewardSource::QUEST);
    EXPECT_EQ(player.Money->GetMoneyValue(MoneyName::COINS), 100);
    EXPECT_EQ(StuffBase::ToString(player.OwedToCamp), StuffBase::ToString({Item("bag_coins", 1, 14)}));
}

TEST_F(GivingTest, ABagBelowACloudSwallowsNothing) {
    level = "Camp";
    Play({"c9:bag_coins-1 ."});
    player.Money->SetMoneyValue(MoneyName::COINS, 100); // the cap
    WorldRewards::Instance().GiveAtOnce({std::make_shared<StuffMoney>(MoneyName::COINS, 6)},
                                        RewardSource::MERGE);
    // The full purse sends the 6 to a bag. A new one takes the free cell, instead of the amount
    // going into the bag in the first cell.
    ASSERT_TRUE(world->board.ItemAt({1, 0}));
    EXPECT_EQ(world->board.ItemAt({1, 0})->State->Amount, 6);
}

TEST_F(GivingTest, SellingPaysInTheCampOnly) {
    // The level comes first and must leave the 50 coins alone; the camp then starts from 50 and
    // adds 4 for the sale.
    for (const auto& [where, coins] : {std::pair("level_2", 50), std::pair("Camp", 54)}) {
        level = where;
        Play({"yarn_2 wood_1"});
        EXPECT_EQ(world->items.Sell(ItemAt({0, 0})), Refusal::None);
        // The cell is empty by now, so a second sale is refused and pays nothing.
        EXPECT_EQ(world->items.Sell(ItemAt({0, 0})), Refusal::NoItem);
        EXPECT_EQ(player.Money->GetMoneyValue(MoneyName::COINS), coins) << where;
        EXPECT_EQ(CountItems()["yarn_2"], 0);
        Close();
    }
}

TEST_F(GivingTest, ATapGivesAndThenCoolsDown) {
    Play({". . .", ". a:wonder_garden .", ". . ."});
    const ItemId garden = ItemAt({1, 1});
    EXPECT_EQ(world->items.Tap(garden), TapResult::RewardGiven);
    // Tapped again with no time passed, so the refusal has to be NotReady and not a lack of room,
    // of which there is plenty.
    EXPECT_EQ(world->items.Tap(garden), TapResult::Refused);
    EXPECT_EQ(Seen<Refused>().back().why, Refusal::NotReady);
    SaveAndReload();
    // Four hours and one second, enough for the wait to be over. The item is looked up anew, since
    // the reload came between.
    Wait(14'401);
    EXPECT_EQ(world->items.Tap(ItemAt({1, 1})), TapResult::RewardGiven);
}

// Each countdown is drawn from a range.
TEST_F(GivingTest, WhatASignCountsDownToIsAsLongAfterAVisitElsewhere) {
    Play({". . . .", ". a:wonder_garden . .", ". . . a:bush_rest"});
    EXPECT_EQ(world->items.Tap(ItemAt({1, 1})), TapResult::RewardGiven);
    const auto left = [&] {
        // The fade is kept as a moment and the reward as seconds left; taking away the present
        // time makes the two alike.
        return std::pair(*world->items.SecondsToReward(ItemAt({1, 1})),
                         *world->timers.MomentOf(ItemAt({3, 2}), ItemClock::Fade) - NowSeconds());
    };
    // Three visits, because a countdown drawn anew could match by chance once.
    for (int visit = 0; visit < 3; ++visit) {
        const auto [reward, fade] = left();
        // The lower bounds leave far more than the 180 seconds that the three visits use up, so
        // neither countdown ends during the test.
        EXPECT_GT(reward, 10'000);
        EXPECT_GT(fade, 600);
        Wait(60);
        SaveAndReload();
        EXPECT_EQ(left(), std::pair(reward - 60, fade - 60));
    }
}

TEST_F(GivingTest, ASerialRewardGivesOnePieceAtATimeAndSaysWhenThereIsNoRoom) {
    Play({"chest_1 ."});
    const auto chest = world->board.ItemAt({0, 0})->State;
    // Two bags are still to come, with one free cell beside the chest.
    chest->SerialRewards = {Item("bag_coins", 2, 40)};
    RewardData reward;
    reward.Method = RewardMethod::SERIAL;
    const auto give = [&] {
        return WorldRewards::Instance().Give(reward, RewardSource::TAP, chest, NearCell({0, 0})).Result();
    };
    EXPECT_EQ(give(), RewardCheckResult::SUCCESS);
    EXPECT_EQ(world->board.ItemAt({1, 0})->State->Amount, 40);
    // Leaves the list of events empty, so that the one refusal counted below belongs to the second
    // call.
    events.clear();
    EXPECT_EQ(give(), RewardCheckResult::NO_ROOM);
    ASSERT_EQ(Seen<Refused>().size(), 1u);
    EXPECT_EQ(Seen<Refused>()[0].why, Refusal::NoRoom);
    // Makes room again. The bag that was refused has to be still in the series and must come now.
    world->board.Remove(ItemAt({1, 0}), ItemRemoveSource::SOLD);
    EXPECT_EQ(give(), RewardCheckResult::SUCCESS);
    // After the last piece the series itself is unset, so the chest no longer counts as being in
    // the middle of one.
    EXPECT_FALSE(chest->SerialRewards);
}

TEST_F(GivingTest, WithoutABoardItsRewardsWaitInTheCamp) {
    // Starts without Play, so there is no board when the reward is given; SUCCESS then means that
    // it was taken on as a debt.
    StartSettings();
    const RewardData* bubble = RewardLoader::Instance().Get("give3_bag_coins");
    EXPECT_EQ(WorldRewards::Instance().Give(*bubble, RewardSource::QUEST).Result(),
              RewardCheckResult::SUCCESS);
    level = "Camp";
    Play({". ."});
    EXPECT_EQ(CountItems()["bag_coins"], 3);
}

TEST_F(GivingTest, BoardThingsForTheCampWaitThereForThePlayer) {
    Play({"yarn_1"});
    const StuffList gifts{Item("flower_1", 2), std::make_shared<StuffMoney>(MoneyName::COINS, 5)};
    Owe(gifts);
    // The coins need no board and are paid at once, 50 to 55; the flowers wait for the camp.
    EXPECT_EQ(player.Money->GetMoneyValue(MoneyName::COINS), 55);
    Close();
    level = "Camp";
    Play({". ."});
    EXPECT_EQ(CountItems()["flower_1"], 2);
    // The debt must be gone once it is paid, or the next visit would pay it again.
    EXPECT_TRUE(player.OwedToCamp.empty());
}

TEST_F(GivingTest, WhatNeedsABoardWaitsForOneAndWhatNobodyKnowsIsToldOnce) {
    Play({"yarn_1"});
    // Playing and closing leaves a started game without a board, which is the state that Owe is
    // tried in.
    Close();
    Owe({std::make_shared<StuffPoint>(7), std::make_shared<StuffChoice>("no_such_kind")});
    EXPECT_TRUE(Logged("nobody can give"));
    errors.clear();
    level = "Camp";
    Play({". ."});
    // The 7 points reach the next board that opens, while the unknown choice is not reported a
    // second time.
    EXPECT_EQ(save->State().Points(), 7);
    EXPECT_FALSE(Logged("nobody can give"));
}

} // namespace
