/*
 * Plays levels to their end and checks what the player is left with: the counted win, stars,
 * gifts, money and the windows on the way. The state travels in Player().LevelResult: after
 * FinishLevel the win is counted and cards are laid out, some get selected, and TakeLevelResult
 * sends the chosen ones to OwedToCamp, where CountInCamp finds them. Tests that need one stage
 * alone fill the result by hand. To see what outlasts a restart, a second RoadGame is opened on
 * the folder of the first, so the first has to save before that.
 */
#include "app/RoadGame.h"
#include "data/catalogue/LevelLoader.h"
#include "data/formats/StuffKinds.h"
#include "engine/net/HttpClient.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "level/LevelFinish.h"
#include "level/LevelResult.h"
#include "level/WorldTimeout.h"
#include "online/IOnlineService.h"
#include "quests/QuestEnding.h"
#include "quests/WorldQuests.h"
#include "screens/level/ExitWindows.h"
#include "screens/level/LevelHud.h"
#include "screens/map/MapCat.h"
#include "screens/map/MapPoint.h"
#include "screens/map/WorldMap.h"
#include "shop/window/ShopSlots.h"
#include "state/money/MaxMoney.h"
#include "state/outside/Location.h"
#include "state/outside/ProgressSaver.h"
#include "state/save/LevelPersistence.h"
#include "ui/Doors.h"
#include "ui/stuff/StuffCard.h"
#include "ui/windows/EmptyPlaceholderWindow.h"
#include "ui/windows/MessageWindow.h"

#include <map>

namespace Purrfold {
namespace {

// Several entries of one name add up: 2 and 1 make 3. Stuff that has no name and count, such as
// money, is passed over.
std::map<std::string, int> CountInCamp() {
    std::map<std::string, int> counts;
    for (const StuffPointer& stuff : Player().OwedToCamp)
        if (const auto item = As<StuffNameCount>(stuff)) counts[item->Name] += item->GetCount();
    return counts;
}

// Counts the same kinds as CountInCamp, so that the two maps can be compared directly. Timed
// chests are left out even when they are selected.
std::map<std::string, int> CountChosen(const LevelResultState& result) {
    std::map<std::string, int> counts;
    for (const ResultCard& card : result.Cards)
        if (const auto item = As<StuffNameCount>(card.Stuff); item && card.Selected && !card.IsTimedChest)
            counts[item->Name] += item->GetCount();
    return counts;
}

// The cards are changed in the state itself and not by taps, so the saver has to be asked by hand;
// otherwise a snapshot might lack the choice.
void ChooseAllFree() {
    for (ResultCard& card : Player().LevelResult.Cards)
        if (card.IsFree && card.IsSelectable()) card.Selected = true;
    Service<ProgressSaver>().Ask();
}

// What a level teaches and asks before it begins.
void ReadWhatOpens(RoadGame& game) {
    // Closing one window may bring up the next, so each kind is closed until none is found. The
    // hints go first, then the quests.
    while (game.Find("HintWindow")) {
        game.Tap("HintWindow");
        game.Play(2);
    }
    while (game.Find("QuestInfoWindow")) {
        game.Tap("QuestInfoWindow/Window/Close");
        game.Play(1);
    }
}

// Goes the rest of the road, from wherever the game was killed, and tells what was still to be taken.
std::map<std::string, int> FinishTheRoad(RoadGame& game) {
    game.Settle();
    // An empty answer means that the result had been taken before the kill. The caller then has to
    // expect what the first game chose.
    if (!Player().LevelResult.IsWaiting()) return {};
    EXPECT_TRUE(Player().LevelResult.IsCounted);
    ChooseAllFree();
    const auto chosen = CountChosen(Player().LevelResult);
    TakeLevelResult();
    game.Settle();
    return chosen;
}

// One game is played through and copied at 12 + 1 + 12 = 25 moments. Each copy is then opened as
// if the game had been killed there, and brought to its end. Wherever it was cut, the win must
// count once and the camp must hold the gifts once.
TEST(LevelEndTest, KilledAtAnyStepTheWinCountsOnceAndEveryRewardComesOnce) {
    std::vector<std::unique_ptr<TestFolder>> snapshots;
    std::map<std::string, int> expected;
    {
        RoadGame game;
        game.Start("level_2");
        const auto snap = [&] {
            auto& copy = snapshots.emplace_back(std::make_unique<TestFolder>());
            game.context.Bind<DataFolder>(std::make_unique<DataFolder>(game.folder.path));
            game.LeaveIn(copy->path);
        };
        game.Play(3);
        FinishLevel();
        for (int step = 0; step < 12; ++step) { // the last side quests, the count, the score
            game.Play(0.3);
            snap();
        }
        ChooseAllFree();
        // Read before TakeLevelResult, while the cards still show what was chosen. This is what
        // the camp has to hold in the first game and in copies whose result was already taken.
        expected = CountChosen(Player().LevelResult);
        ASSERT_FALSE(expected.empty());
        game.Play(3);
        snap();
        TakeLevelResult();
        for (int step = 0; step < 12; ++step) { // the delivery, the move, the map
            game.Play(0.25);
            snap();
        }
        game.Settle();
        EXPECT_TRUE(Service<Location>().IsMap());
        EXPECT_EQ(CountInCamp(), expected);
    }
    int wonBefore = 0;
    for (const auto& snapshot : snapshots) {
        RoadGame game(snapshot->path);
        game.Start();
        const auto level = Player().GetLevelByName("level_2");
        if (!level || level->Count() == 0) continue; // killed before the win was saved: it is still to win
        ++wonBefore;
        const auto chosen = FinishTheRoad(game);
        EXPECT_EQ(level->Count(), 1);
        EXPECT_EQ(Player().StarCount(), level->MaxStarCount);
        EXPECT_FALSE(Player().LevelResult.IsWaiting());
        EXPECT_TRUE(Player().GetLevelByName("level_3")) << "the next level is open";
        // If something was still to be taken, the choice was made anew after the restart, and it
        // may differ from the first game's. If not, the delivery is the one that the first game
        // made.
        EXPECT_EQ(CountInCamp(), chosen.empty() ? expected : chosen);
    }
    // The last 13 copies, one after the choice and 12 after the taking, were made when the win was
    // already counted. More than 12 means that at least that many kept it.
    EXPECT_GT(wonBefore, 12);
}

TEST(LevelEndTest, TheBestTimeIsThatOfPlayingAndNeverGetsLost) {
    RoadGame game;
    game.Start("level_2");
    ReadWhatOpens(game);
    const auto level = Player().GetLevelByName("level_2");
    // The clock is set back after the opening windows, so that reading them isn't part of the 8.5
    // s. The time is a whole number, hence the tolerance of 1.
    World::Find()->levelState.Time = 0;
    game.Play(8.5);
    const int played = World::Find()->levelState.Time;
    EXPECT_NEAR(played, 8, 1);
    FinishLevel();
    game.Play(8); // whatever he looks at now is no play
    EXPECT_EQ(level->MinTime, played);
    LevelJState& board = World::Find()->levelState;
    // With 8 s played, the same time keeps 8, a slower 13 keeps 8 too, and 3 becomes the new best.
    // The faster one has to come last, as it lowers the best for whatever follows. IsCounted is
    // reset before each call, so that the win is counted again.
    for (const auto& [time, best] : {std::pair(0, played), {played + 5, played}, {3, 3}}) {
        board.Time = time;
        Player().LevelResult.IsCounted = false;
        CountLevelResult();
        EXPECT_EQ(level->MinTime, best);
    }
}

TEST(LevelEndTest, AWinWhoseBoardIsNotShownAgainCountsOnTheMap) {
    RoadGame game;
    game.Start("level_2");
    game.Play(1);
    FinishLevel();
    // The test needs a save in which the win is there but not yet counted. If it were counted
    // already, the second game would have nothing left to do on the map.
    ASSERT_FALSE(Player().LevelResult.IsCounted) << "the last errand may still be done";
    game.Save();
    RoadGame again(game.folder.path);
    again.Start("Map");
    EXPECT_TRUE(Player().LevelResult.IsCounted);
    EXPECT_FALSE(Player().LevelResult.Cards.empty());
    EXPECT_EQ(Player().GetLevelByName("level_2")->MaxStarCount, Player().StarCount());
    EXPECT_GT(Player().StarCount(), 0);
    EXPECT_TRUE(again.Find("Result"));
}

TEST(LevelEndTest, AnIslandWonAgainBringsOnlyTheStarsBeyondItsBest) {
    // The win brings 5 stars. Over a best of 2 that adds 5 - 2 = 3, and below a best of 9 it adds
    // nothing and takes nothing away.
    for (const auto& [best, more] : {std::pair(2, 3), std::pair(9, 0)}) {
        RoadGame game;
        game.Start("level_2");
        game.Play(1);
        Player().GetLevelByName("level_2")->MaxStarCount = best;
        const int before = Player().StarCount();
        // The level's own stars come on top of the board's, so the board gets what is lacking to
        // 5. A table that gives 3 leaves 2 for the board, and the sum holds whatever the table
        // says.
        World::Find()->levelState.SetStarCount(5 - LevelLoader::Instance().Get("level_2")->StarCount);
        FinishLevel();
        CountLevelResult();
        EXPECT_EQ(Player().LevelResult.Stars, 5);
        EXPECT_EQ(Player().StarCount() - before, more);
    }
}

TEST(LevelEndTest, AWonIslandTakesNoMoreMoney) {
    RoadGame game;
    Service<HttpClient>().PretendReach(NetworkReach::LocalNetwork); // the store answers
    Service<IOnlineService>().Initialize();
    game.Start("level_6");
    game.Play(1);
    ReadWhatOpens(game);
    Player().Money->SetMoneyValue(MoneyName::GEMS, 500);
    const auto& quests = World::Find()->levelState.Quests;
    // A side quest that can be skipped is needed: the refusal below must come from the win and not
    // from the quest. The search has to find one before it is dereferenced.
    const auto open = std::ranges::find_if(
        quests, [](const auto& quest) { return !quest->Proto->IsMain && quest->Proto->CanSkip(); });
    ASSERT_NE(open, quests.end());
    FinishLevel();
    // The skip is asked for after the win but before the result is shown. It has to answer TooLate
    // and leave the 500 gems alone.
    Task<QuestEnding::Skip> skipping = QuestEnding::SkipQuest(*open);
    game.Play(0.5); // between "Great!" and "Well done!"
    EXPECT_EQ(skipping.Result(), QuestEnding::Skip::TooLate);
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::GEMS), 500);
    Service<Doors>().shop(ShopTabType::None);
    game.Play(0.5);
    const auto& tabs = game.Need("ShopWindow/Window/Tabs").Children();
    // The tabs stand in the order of shopTabs, so one index serves both. Just those of type Real
    // may be active on a won island.
    for (std::size_t i = 0; i < std::size(shopTabs); ++i) // nothing that would stay on the island
        EXPECT_EQ(tabs[i]->IsSelfActive(), shopTabs[i].type == ShopTabType::Real) << i;
}

TEST(LevelEndTest, WhatWasBoughtThereCountsAsChosen) {
    LevelResultState result;
    const auto gift = std::make_shared<StuffItem>("yarn_2");
    // One card is selected, one was already received and one is neither, which makes 2. The bare
    // state is enough here, without a game.
    result.Cards = {{.Stuff = gift, .Selected = true}, {.Stuff = gift, .Recieved = true}, {.Stuff = gift}};
    EXPECT_EQ(result.SelectedCount(), 2);
}

TEST(LevelEndTest, WhoPicksNothingIsAskedAboutTheFreeGifts) {
    RoadGame game;
    game.Start("level_2");
    game.Play(1);
    ReadWhatOpens(game);
    FinishLevel();
    game.TapScoreAway();
    EXPECT_EQ(Player().GetLevelByName("level_2")->MaxPoints, Player().LevelResult.Points);
    game.WaitFor("Result/Window/Leave");
    game.SavePicture("level_result");
    EXPECT_GT(Player().LevelResult.SelectedCount(), 0) << "what costs nothing comes along by itself";
    // The free gifts come selected, so they are put back by hand to reach the question. Children
    // without a StuffCard and cards that can't be deselected are passed over.
    for (Object* card : game.Need("Result/Window/Cards/Content").Children())
        if (card->Find<StuffCard>() && card->Need<StuffCard>().State().CanBeDeselect)
            card->Need<StuffCard>().Select(false);
    game.Tap("Result/Window/Leave");
    game.Play(1);
    ASSERT_TRUE(game.Find("MessageWindow"));
    // Yes goes on from the question. The free gifts still arrive although nothing was selected by
    // hand, as the camp and the orbs show at the end.
    game.Tap("MessageWindow/Window/Buttons/Yes");
    game.WaitFor("Map");
    game.Settle();
    EXPECT_TRUE(Service<Location>().IsMap());
    EXPECT_FALSE(CountInCamp().empty());
    EXPECT_GT(Player().OrbCount(), 0);
}

TEST(LevelEndTest, ACatOfTheCampComesByItsNameAndStaysThePlayers) {
    RoadGame game;
    game.Start("Camp");
    const auto& camp = Service<Location>().LevelState->Cats;
    ASSERT_FALSE(camp.IsEmpty());
    const std::string builder = "calico_1";
    std::string nick;
    for (const auto& [id, cat] : camp)
        if (cat->Name == builder) nick = cat->Nick;
    // The nick is how he is recognised on the island. If it were empty, the search there could
    // match another cat without a nick.
    ASSERT_NE(nick, "");
    game.Save();
    Player().UpdateLastLevel();
    Service<GameScene>().LoadLevel("level_2");
    game.Settle();
    ReadWhatOpens(game);
    WorldRewards::Instance().GiveStuff(std::make_shared<StuffPortal>("builder", 1), RewardSource::QUEST);
    // Location now has the state of level_2, so its cats are asked for anew; the reference to the
    // camp's cats belongs to the place that was left.
    const auto& here = Service<Location>().LevelState->Cats;
    const auto guest =
        std::find_if(here.begin(), here.end(), [&](const auto& cat) { return cat.second->Nick == nick; });
    ASSERT_NE(guest, here.end());
    EXPECT_EQ(guest->second->Name, builder);
    game.Play(4);
    game.SavePicture("friend_from_home");
    // The finds are drawn at random, so one draw proves little. Even if he came up just once in
    // ten draws, sixty would miss him with a chance of 0.9^60, less than 0.2 percent.
    for (int i = 0; i < 60; ++i) // the chance to come along as a gift is high
        for (const StuffPointer& cat : DrawBoardFinds(*World::Find()).cats)
            EXPECT_NE(As<StuffCat>(cat)->CatStateID, guest->second->ID) << "he lives there already";
}

TEST(LevelEndTest, CoinsOfTheGiftsThatAFullPurseCannotHoldArriveAtHome) {
    RoadGame game;
    game.Start("level_2");
    game.Play(1);
    const int most = MaxMoney::Instance().Get(MoneyName::COINS);
    // Adding the maximum fills the purse whatever was in it. None of the 120 coins fits in after
    // that, so the whole sum has to go home in one bag.
    Player().Money->AddMoneyValue(MoneyName::COINS, most);
    LevelResultState& result = Player().LevelResult;
    result.Level = "level_2";
    // Marked as counted and shown, the handmade result stands where the player would leave the
    // gifts, and TakeLevelResult can be called without a played level.
    result.IsCounted = result.IsScoreShown = true;
    ResultCard card;
    card.Stuff = std::make_shared<StuffMoney>(MoneyName::COINS, 120);
    card.Selected = true;
    result.Cards = {card};
    TakeLevelResult();
    game.Settle();
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::COINS), most);
    // The lists hold pointers, which would differ even for equal stuff, so their texts are
    // compared.
    EXPECT_EQ(StuffBase::ToString(Player().OwedToCamp),
              StuffBase::ToString({std::make_shared<StuffItem>("bag_coins", 1, 120)}));
}

TEST(LevelEndTest, TheMapOpensAtTheIslandToBeWonNext) {
    RoadGame game;
    game.Start("level_1");
    // Islands 1 to 7 are won in turn, each after UpdateLastLevel, and one more update follows for
    // the eighth. SelectedLevel is then set back on purpose: the map must not open there.
    for (int i = 1; i <= 7; ++i) {
        Player().UpdateLastLevel();
        Player().IncreaseCompleteLevelCount("level_" + std::to_string(i));
    }
    Player().UpdateLastLevel();
    Player().SelectedLevel = "level_1"; // played once more
    game.Save();
    RoadGame again(game.folder.path);
    again.Start("Map");
    again.Play(3);
    const Vec2 place = again.PlaceOf(WorldMap::Find()->GetPoint("level_8")->Owner());
    // The picture is 1280 wide, so a place between 0 and 1280 is on the screen without any
    // scrolling by hand.
    EXPECT_GT(place.x, 0);
    EXPECT_LT(place.x, 1280);
    again.SavePicture("map_next_island");
}

TEST(LevelEndTest, TheCatGoesOnToAnIslandThatCallsIt) {
    RoadGame game;
    game.Start("level_1");
    Player().UpdateLastLevel();
    Player().IncreaseCompleteLevelCount("level_1");
    Player().UpdateLastLevel();
    // The save says level_1 although level_2 is open. The map has to notice this when it opens,
    // select the next island and walk the cat there, for which the 5 s leave time.
    Player().SelectedLevel = "level_1"; // the game ended before it could go on
    game.Save();
    RoadGame again(game.folder.path);
    again.Start("Map");
    again.Play(5);
    const WorldMap& map = *WorldMap::Find();
    EXPECT_EQ(Player().SelectedLevel, "level_2");
    EXPECT_NEAR(Distance(map.Cat().Owner().WorldPosition(), map.GetPoint("level_2")->Stand()), 0, 1);
}

TEST(LevelEndTest, TheLastIslandStandsBesideItsPanelWhichTellsAWholeDay) {
    RoadGame game;
    game.Start("level_1");
    // Runs until the loader has no level for the index, so all of them are won and no next island
    // calls the cat away.
    for (int i = 0; const auto name = LevelLoader::Instance().GetLevelByIndex(i); ++i) {
        Player().UpdateLastLevel();
        Player().IncreaseCompleteLevelCount(*name);
    }
    Player().SelectedLevel = "level_15";
    Player().IsGoToCamp = false;
    game.Save();
    RoadGame again(game.folder.path);
    again.Start("Map");
    again.Play(3);
    const WorldMap& map = *WorldMap::Find();
    const Object& island = map.GetPoint("level_15")->Owner();
    // Scrolled this far, the island stands on the right, beyond 900. Without that the check after
    // the tap would prove nothing: the map has to move it left of 640, the middle of the screen.
    map.FindInChildren<ScrollView>()->SetNormalizedPosition({0.9f, 0});
    ASSERT_GT(again.PlaceOf(island).x, 900);
    again.Tap(island);
    again.Play(1);
    EXPECT_LT(again.PlaceOf(island).x, 640);
    const std::string chest = again.Need("Column/Chest/Text").Need<Label>().Text();
    // A full day must read as 24 hours and not roll over to 00:00:00.
    EXPECT_TRUE(chest.ends_with(" 24:00:00")) << chest;
}

TEST(LevelEndTest, LeavingNamesTheFishOnlyWhereGoingOnCostsOne) {
    // Both texts begin alike; the sentence about the fish may end the one of level_2 and must be
    // missing from that of the speed level.
    for (const auto& [level, costs] : {std::pair("level_2", true), {"speed_1", false}}) {
        RoadGame game;
        game.Start(level);
        const Window* window = Service<IWindowManager>().Show<ExitLevelWindow>();
        game.Play(1);
        const std::string text = window->Owner().NeedChild("Window/Body/Text").Need<Label>().Text();
        EXPECT_TRUE(text.starts_with("The island will wait")) << text;
        EXPECT_EQ(text.ends_with("costs 1 fish."), costs) << text;
    }
}

TEST(LevelEndTest, TheGiftsStayAndTheErrandsAreOver) {
    RoadGame game;
    game.Start("level_3");
    game.Play(3);
    game.SavePicture("level_3_opens");
    ReadWhatOpens(game);
    auto& board = *Service<Location>().LevelState;
    // Counts just the quests that the level itself brought. Others may stay in the list after the
    // end.
    const auto quests = [&] {
        return std::ranges::count_if(WorldQuests::Instance().Quests(), [](const QuestPointer& quest) {
            return quest->Proto->Source == QuestSource::LEVEL;
        });
    };
    ASSERT_GT(quests(), 0);
    std::vector<std::string> finishedByTheFeast;
    // Connected before FinishLevel, so that nothing finished by the end itself is missed. What the
    // feast does to the board must not pass for errands that the player has done.
    const auto hearing = WorldQuests::Instance().finished.Connect(
        [&](const QuestPointer& quest) { finishedByTheFeast.push_back(quest->Name); });
    FinishLevel();
    game.TapScoreAway("level_3_score");
    // The dead land is woken by the end of the level, which is the kind of change that an errand
    // could have counted.
    EXPECT_EQ(World::Find()->board.Indexes.DeadFields.Count(), 0);
    EXPECT_EQ(quests(), 0) << "nothing is shown that can't be claimed";
    EXPECT_TRUE(finishedByTheFeast.empty());
    EXPECT_TRUE(board.IsFinished);
    game.WaitFor("Result/Window/Leave");
    game.Press(Key::Escape);
    game.Play(1);
    EXPECT_TRUE(game.Find("Result/Window/Leave")) << "only Continue leads on";
}

TEST(LevelEndTest, AFreeGiftBeyondTheEdgeIsShown) {
    RoadGame game;
    game.Start("level_5");
    game.Play(1);
    ReadWhatOpens(game);
    LevelResultState& result = Player().LevelResult;
    result.Level = "level_5";
    result.IsCounted = result.IsScoreShown = true;
    result.RewardCount = 11;
    for (int i = 0; i < result.RewardCount; ++i) {
        ResultCard card;
        card.Stuff = std::make_shared<StuffItem>("yarn_3", 1, 0);
        // Just the last of the 11 cards is free: for i = 10, 10 + 1 equals RewardCount. The row is
        // long enough that this card begins beyond the right edge.
        card.IsFree = i + 1 == result.RewardCount;
        result.Cards.push_back(card);
    }
    ShowLevelResult();
    game.Play(1);
    const Object& last = *game.Need("Result/Window/Cards/Content").Children().back();
    // After one second the card must still be out of sight, else the second check would hold
    // without any scrolling. Four seconds later the row has moved by itself.
    EXPECT_GT(game.PlaceOf(last).x, 1280);
    game.Play(4);
    EXPECT_LT(game.PlaceOf(last).x, 1280);
    game.SavePicture("many_gifts");
}

TEST(LevelEndTest, TheWritersOfTablesCanSeeWhatALevelGives) {
    RoadGame game;
    game.Start("level_4");
    std::vector<std::string> lines;
    // The listener has to be there before TestFinishReward, which answers through the log alone.
    // Just the beginnings are compared, since the amounts after them depend on the tables.
    const auto hearing =
        Service<LogHub>().Listen([&](const LogLine& line) { lines.push_back(line.message); });
    TestFinishReward("level_4");
    const auto tells = [&](std::string_view start) {
        return std::ranges::any_of(lines, [&](const auto& line) { return line.starts_with(start); });
    };
    for (const char* line : {"Finish reward for level_4", "free coins: ", "[dynamic] items: "})
        EXPECT_TRUE(tells(line)) << line;
    EXPECT_EQ(Player().LevelResult.Level, "") << "nothing is given";
}

TEST(LevelEndTest, ASpeedLevelsCatIsNoGiftThatWaitsToBeUnpacked) {
    RoadGame game;
    game.Start("speed_1");
    game.Tap("StartLevelWindow/Window/Buttons/Start");
    game.Play(3);
    ReadWhatOpens(game);
    FinishLevel();
    game.Play(3);
    ASSERT_TRUE(Player().LevelResult.IsSpeedLevel);
    game.TapScoreAway();
    const auto gems = [] { return Player().Money->GetMoneyValue(MoneyName::GEMS); };
    // Enough gems for the second cat, and a round number to compare with: it stays 100 until the
    // question is answered with Yes.
    Player().Money->SetMoneyValue(MoneyName::GEMS, 100);
    game.WaitFor("LevelResultDuplicateEffectWindow");
    const char* second = "LevelResultDuplicateEffectWindow/Window/Buttons/Buy";
    // This tap comes as soon as the window is found. It must neither pay nor leave a question
    // waiting, so five seconds later no MessageWindow may be there.
    game.Tap(second); // an impatient tap, before there is anything to see
    game.Play(5);
    game.SavePicture("speed_result");
    EXPECT_FALSE(game.Find("MessageWindow"));
    game.Tap(second);
    game.Play(1);
    EXPECT_EQ(gems(), 100) << "a tap alone pays nothing";
    game.Tap("MessageWindow/Window/Buttons/Yes");
    game.Play(1);
    EXPECT_LT(gems(), 100);
    EXPECT_TRUE(Player().LevelResult.IsDoubled);
    TakeLevelResult();
    game.Settle();
    // The cat must not come as an orb. On an ordinary level the gifts do leave orbs, as the test
    // of the free gifts shows.
    EXPECT_EQ(Player().OrbCount(), 0);
}

// One long race, in which each part builds on the one before: the clock starts and pauses, runs
// out, is filled up for nothing, then for gems from the shop, and at last the offer is refused and
// the level is lost.
TEST(LevelEndTest, ALostSpeedLevelGoesOnWithMoreTime) {
    RoadGame game;
    Service<HttpClient>().PretendReach(NetworkReach::LocalNetwork); // for the store
    Service<IOnlineService>().Initialize();
    game.Play(1);
    game.Start("speed_1");
    LevelJState& board = *Service<Location>().LevelState;
    EXPECT_TRUE(Service<Location>().IsSpeedLevel());
    ASSERT_TRUE(game.Find("StartLevelWindow"));
    game.SavePicture("speed_start");
    const auto& clock = LevelTimer::Find()->Need<AlphaGroup>();
    EXPECT_EQ(clock.Alpha(), 0) << "the window shows the time";
    game.Tap("StartLevelWindow/Window/Buttons/Start");
    game.Play(3);
    ReadWhatOpens(game);
    EXPECT_EQ(clock.Alpha(), 1);
    const int before = board.Timeout();
    game.Play(3);
    EXPECT_LT(board.Timeout(), before) << "the clock runs";
    auto& windows = Service<IWindowManager>();
    // This window stays open until after the next checks. So it is the MessageWindow alone that
    // stops the clock, and closing it has to let the clock run on.
    windows.Show<EmptyPlaceholderWindow>({RealSeconds{60}});
    const int above = board.Timeout();
    game.Play(3);
    EXPECT_LT(board.Timeout(), above) << "nothing covers the board";
    windows.Show<MessageWindow>();
    const int covered = board.Timeout();
    game.Play(3);
    EXPECT_EQ(board.Timeout(), covered);
    windows.CloseAll({"MessageWindow"});
    game.Play(3);
    EXPECT_LT(board.Timeout(), covered);
    windows.CloseAll({EmptyPlaceholderWindow::Id});
    game.Play(1);
    // One second is left and 2.5 are played, so the time runs out and the offer appears. The same
    // step is used for each later offer.
    board.SetTimeout(1);
    game.Play(2.5);
    ASSERT_TRUE(game.Find("SuggestOvertimeWindow"));
    game.SavePicture("speed_overtime");
    game.Tap("SuggestOvertimeWindow/Window/Buttons/Take"); // the first one is free
    game.Play(1.5);
    // From nothing to more than 30: the time was really added, and the 1.5 s played since then
    // can't hide it.
    EXPECT_GT(board.Timeout(), 30);
    EXPECT_FALSE(board.IsFailed);
    board.SetTimeout(1);
    game.Play(2.5);

    // Who lacks the gems buys them, comes back and plays on.
    Player().Money->SetMoneyValue(MoneyName::GEMS, 0);
    game.Tap("SuggestOvertimeWindow/Window/Buttons/Take");
    game.Play(2);
    ASSERT_TRUE(game.Find("ShopWindow"));
    // The offer must wait behind the shop. If leaving for the shop counted as a refusal, the level
    // would be lost while he buys.
    EXPECT_FALSE(game.Find("LevelFailedWindow"));
    Player().Money->AddMoneyValue(MoneyName::GEMS, 100);
    game.Tap("ShopWindow/Window/Close");
    game.Play(2);
    // The gems are there now, so the same button leads to a question instead of the shop, and Yes
    // pays for the time.
    game.Tap("SuggestOvertimeWindow/Window/Buttons/Take");
    game.Play(1);
    game.Tap("MessageWindow/Window/Buttons/Yes");
    game.Play(1.5);
    EXPECT_GT(board.Timeout(), 30);
    EXPECT_FALSE(board.IsFailed);

    board.SetTimeout(1);
    game.Play(2.5);
    // Closing the offer without taking it is what loses the level. Until here IsFailed had to stay
    // false.
    game.Tap("SuggestOvertimeWindow/Window/Close");
    game.Play(1.5);
    EXPECT_TRUE(board.IsFailed);
    ASSERT_TRUE(game.Find("LevelFailedWindow"));
    game.SavePicture("speed_failed");
    EXPECT_FALSE(game.Find("LevelFailedWindow/Window/Buttons/Moves")->IsSelfActive())
        << "moves would cost gems and bring no time";
    game.Tap("LevelFailedWindow/Window/Buttons/Map");
    game.Play(3);
    EXPECT_FALSE(game.Find("LevelFailedWindow")) << "it is lost only once";
    // At most 100 rounds, which is about a second of real waiting and 25 s of game time. A move
    // that never ends fails at the check below instead of hanging.
    for (int i = 0; i < 100 && Service<GameScene>().IsMoving(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10)); // the save is written meanwhile
        game.Play(0.25);
    }
    EXPECT_TRUE(Service<Location>().IsMap());
}

// The last chain still merges while he asks for more time.
TEST(LevelEndTest, ARaceThatIsWonSellsNoTime) {
    RoadGame game;
    game.Start("speed_1");
    game.Tap("StartLevelWindow/Window/Buttons/Start");
    game.Play(3);
    ReadWhatOpens(game);
    // With one free overtime already used, this offer costs gems. A free one would leave the purse
    // at 100 in any case, and the last check would prove nothing.
    Player().CurrentLevel()->OvertimeFreeGettingTotalCount = 1;
    Player().Money->SetMoneyValue(MoneyName::GEMS, 100);
    WorldTimeout::Find()->GiveSuggestOvertimeWindow();
    game.Play(1);
    // The win comes while the offer is open. The two taps after it then try to buy, and no gems
    // may be taken for time that is no longer needed.
    FinishLevel();
    game.Tap("SuggestOvertimeWindow/Window/Buttons/Take");
    game.Play(1);
    game.Tap("MessageWindow/Window/Buttons/Yes");
    game.Play(2);
    EXPECT_FALSE(game.Find("SuggestOvertimeWindow"));
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::GEMS), 100);
}

} // namespace
} // namespace Purrfold
