/*
 * Checks that player and board states survive being written and read, and that files of earlier
 * forms are brought up to date on the way. Two large texts hold a player and a board; Through
 * reads one into a state and writes it again, and a JSON comparison has to find no difference.
 * Further tests go through the kinds of stuff, the entries that are dropped, the upgrades made
 * while reading, the silence of a load until AfterLoad, and the identifier that a save uses up. A
 * member newly written by a state needs its place in these texts as well.
 */
#include "StateTest.h"
#include "data/formats/StuffKinds.h"
#include "state/board/LevelJState.h"
#include "state/save/StuffForm.h"

#include <nlohmann/json.hpp>

using namespace Purrfold;
using Json = nlohmann::json;

namespace {

// Every member with a value of its own. What is read and written again must be the same.
constexpr std::string_view player = R"({
"ConfigVersion":5,"CloudsUnlockedTotalCount":9,"CloudsUnlockedPremiumTotalCount":2,"TotalCompletedLevelsCount":7,
"StarCount":31,"OrbCount":4,"Money":{"_storage":{"COINS":70,"GEMS":9,"CARROTS":3}},
"Counters":{"camp_healed_fields":{"Name":"camp_healed_fields","Count":12,"CreateTimestamp":1790000000}},
"PresetCounters":{"purrfold.gems.1":{"Name":"purrfold.gems.1","Count":2,"CreateTimestamp":1790000001}},
"GrantedPurchases":[{"TransactionId":"T-1","ProductId":"purrfold.gems.1","Timestamp":1790000002}],
"CalendarReward":{"LastRewardDate":"2026-12-24T08:00:00+00:00","LastRewardDayNumber":3},
"DailyQuests":{"Quests":[],"FinishedQuests":{"daily_merge":true},"LastDailyQuestDate":"2026-12-24T08:00:01+00:00",
  "LastQuestDayNumber":2},
"Subscriptions":{"purrfold.subs":{"DaysUsed":1,"PurchaseDateTime":"2026-12-02T08:00:00Z","SubscriptionId":21,
  "SubscriptionDuration":30,"LastRewardDay":"2026-12-03T08:00:00Z"}},
"ShopTaps":["yarn_1"],"CatPower":140,"CatPowerLevel":141,"Power":17,"ItemsAndCatsReadyForTap":["yarn_2"],
"KnownItemsAndCats":["yarn_1","yarn_2"],
"Levels":[{"Name":"level_1","Status":2,"Count":3,"MaxPoints":900,"MaxStarCount":3,"MinTime":61,"CycleWinCount":1,
  "CyclesCount":2,"CycleStep":1,"LevelHintsEnabled":true,"TimeOnLevelByAttempts":{"0":75,"1":40},
  "OvertimePurchasesTotalCount":1,"OvertimeFreeGettingTotalCount":2}],
"PendingFinishedLevels":["level_1"],"SelectedLevel":"level_2",
"LevelResult":{"Level":"level_1","IsSpeedLevel":true,"Count":1,"Chosen":[],"IsCounted":true,"Stars":3,"Points":950,
  "PreviousMaxPoints":900,"IsScoreShown":true,"Cards":[{"Stuff":null,"IsFree":true,"Selected":true,"Recieved":true,
  "IsTimedChest":true}],"RewardCount":7,"IsDoubled":true},
"OwedToCamp":[],"BoughtForCamp":[],"CycleReward":[],"LastPowerTime":1799999999123,"IsPlayEnabled":true,
"IsCampEnabled":true,"IsNurseryEnabled":true,"IsGoToCamp":true,"IsSoundEnabled":true,"IsAppRated":true,
"SpecialOffers":[],"AlreadyGivenSpecialOfferNames":["offer_starter"],"AlreadyStartedSpecialOfferNames":["offer_fish"],
"OffersShowcaseStates":[],"RegisterTimeStamp":1790000002,"OfflineTimeStamp":1799999999,"SpentUSD":5.98,
"MaxUSDPayment":4.99,"DaysAsPayer":6,"DaysAsNonPayer":5,"RetentionDays":11,"ActiveDaysAfterPayment":4,"ActiveDaysAll":10,
"IsPayer":true,"ItemInfoOpened":true,"RateUsRating":4,"FacebookConnected":true,"UTCTime":"2027-01-15T07:59:59.5Z",
"WakeupAllCatsBacktime":1799999990,"CloudSaveConflictResolved":true,"UniqCounter":4294967297,
"IAPRequests":{"u1":{"ID":"u1","RewardID":"r","StoreID":"s","CreateTimestamp":3,"BonusIndex":1,"PendingSessionsCount":1,
  "Status":1,"TransactionID":"t"}},
"PresetStates":{"401":{"PresetID":401}},
"Quests":[{"Name":"player_merge","Status":1,"Aims":[
  {"Status":1,"Count":1,"CounterValue":2,"TypeCode":"merge"},{"Status":0,"Count":0,"CounterValue":0,"TypeCode":"double_tap"}],
  "ChosenRewards":["r"],"JustRecieved":false,"RewardCharged":true,"RewardGiveMoment":1}],
"FinishedQuests":{"player_first":true},"LastLocation":"Nursery","EventStates":[],"SeasonStates":[],
"BoosterStates":[{"BoosterID":"boost_power","AddTime":"2027-01-14T08:00:00Z","IsOver":false}],
"TimedChest":{"Chests":["chest_2","","chest_3"],"OpeningChest":2,"OpeningStartTime":"2027-01-15T07:00:00Z"},
"OfferGroups":["big_payer"],"ActiveDays":["24.12.2026"],"ActiveDaysWithoutIAP":["25.12.2026"],"SpecialOfferChain":{},
"ActivatedPromoCodes":["MEOW"]})";

// Entries refer to each other by identifier: item 17 lies on the first cell, is the ItemID of cat
// 18 and, like that cat, names house 20. The enemy's 4294967296 is 2 to the power 32, so it is
// lost if an identifier is ever narrowed to 32 bits.
constexpr std::string_view board = R"({
"ConfigVersion":1,
"Items":{"17":{"ID":17,"Name":"yarn_1","Durability":3,"Amount":4,"LastRewardTime":5,"NextSpawnTime":6,"LastSpawnTime":7,
  "InitTime":8,"Aviary":{"Name":"bank","StateNames":["bank_1","bank_2"]},"CatHouseID":20,
  "ItemStore":{"LastSpawnTime":1,"NextSpawnTime":2,"ItemCount":3,"MaxSpace":4,"InternalGenerations":5,
  "ExternalGenerations":6},"FirstDropRewardRecieved":true,"CollectPriority":9,"IAPRequestID":"x","HealthPower":10}},
"Cats":{"18":{"ID":18,"Name":"gatherer_1","Nick":"minka","IsGuest":true,"Status":2,"Stamina":5,"ItemID":17,"ItemSourceName":"bush",
  "StartSleepTime":100,"X":1.25,"Y":-2.5,"Z":0.1,"CatHouseID":20}},
"Automergers":{"19":{"ID":19,"TypeName":"bunny","Status":2,"Stamina":4,"Experience":30,
  "ItemsDisabledFromMerge":["yarn_1"],"X":1,"Y":2,"Z":3}},
"CatHouses":{"20":{"ID":20,"StartSleepTime":101}},
"Enemies":{"4294967296":{"ID":4294967296,"Name":"slime_1","Status":2,"X":3,"Y":4,"Z":5,"HealthPower":6}},
"CatNames":["minka"],
"FieldMatrix":[[{"Status":1,"DeadCount":0,"DeadMax":3,"CloudPower":0,"KeyCloudGroup":0,"ItemID":17,"KeyItemGroup":2,
  "KeyItem":"key_1","Preset":0,"Changed":true,"Released":true,"Blocked":false}],[{"Status":14,"DeadCount":2,"DeadMax":2,"CloudPower":5,
  "KeyCloudGroup":1,"ItemID":0,"KeyItemGroup":0,"KeyItem":"","Preset":7,"Changed":false,"Released":false,"Blocked":true}]],
"CloudRegions":[{"Power":5,"OffsetX":1,"OffsetY":0,"Matrix":[[1]],"PresetID":7,"KeyGroup":1,"IAPRequestID":""}],
"CloudRegionMatrix":[[0],[1]],
"Bubbles":[{"Items":[{"Name":"yarn_1","Amount":1,"ItemId":3}],"Name":null,"Amount":0,"ItemId":0,"X":1,"Y":2,"Z":0,
  "BubbleColor":1}],
"UnknownItems":[{"Name":"lost_1","Amount":2,"ItemId":5}],"Quests":[],"FinishedQuests":{"q":true},"PendingRewards":[],"FinishRewards":["r"],"ForgottenItems":[17],"Timeout":-1,
"Points":5,"StarCount":6,"Time":7,"IsFinished":true,"IsFailed":true,"MergePoints":8,"MergePointsBoughtCount":9,
"ShopState":{"States":[{"Name":"slot_1","CreateTimestamp":1790000000,"ShopItemName":"yarn_1","Count":2,"Countable":true,
  "RequiredSlots":{"slot_0":1},"IsRequiresSlots":true,"Bought":3}]},
"EverInitialized":true,"AwaitsStart":true,"Counters":{}})";

struct RoundTripTest : StateTest {
    // Reads the text into a new State and parses what ToJson writes from it. Parsed values are
    // handed back so that spacing and the order of members do not count. A failed read reports its
    // reason but does not stop the test, and the comparison still runs.
    template <class State> static Json Through(std::string_view file) {
        State state;
        const auto read = FromJson(file, state);
        EXPECT_TRUE(read) << read.Reason();
        return Json::parse(ToJson(state));
    }
};

TEST_F(RoundTripTest, GoodsThatAnEarlierVersionOwedWithTheirPurchaseStayOwed) {
    PlayerJState read;
    // Here the goods sit in ForCamp inside the purchase; reading moves them to the player's own
    // BoughtForCamp. The range [2,2] has one possible value and is printed as x 2.
    ASSERT_TRUE(FromJson(R"({"Money":{},"GrantedPurchases":[{"TransactionId":"T-1","ForCamp":[
        {"Type":"item","Name":"chest_1","Count":[2,2]}]}]})",
                         read));
    ASSERT_EQ(read.BoughtForCamp.size(), 1u);
    EXPECT_EQ(read.BoughtForCamp[0]->ToString(), "item:chest_1 x 2");
}

TEST_F(RoundTripTest, APlayerReadAndWrittenIsTheSame) {
    // The difference is a list of changes with their paths, empty when both are equal; compared as
    // text, a failure shows where the two part.
    EXPECT_EQ(Json::diff(Json::parse(player), Through<PlayerJState>(player)).dump(), "[]");
}

TEST_F(RoundTripTest, ABoardReadAndWrittenIsTheSame) {
    EXPECT_EQ(Json::diff(Json::parse(board), Through<LevelJState>(board)).dump(), "[]");
}

TEST_F(RoundTripTest, EveryKindOfStuffIsReadBack) {
    constexpr std::string_view words = "money item cat enemy event_point portal heal merge_point point star "
                                       "goods booster choice special_offer "
                                       "offers_showcase group_offer preset counter hint island subs chest";
    std::istringstream all{std::string(words)};
    int count = 0;
    for (std::string word; all >> word; ++count) {
        StuffPointer stuff;
        // The same members are offered to each kind. Only the form of the name differs: money
        // takes a number, the others a text.
        const Json saved{{"Type", word},
                         {"Count", {2, 4}},
                         {"Weight", 5},
                         {"Chance", 60},
                         {"Name", word == "money" ? Json(2) : Json("n")}};
        ASSERT_TRUE(FromJson(saved.dump(), stuff));
        ASSERT_TRUE(stuff) << word;
        EXPECT_EQ(stuff->Type, word);
        EXPECT_EQ(stuff->Weight, 5);
        StuffPointer again;
        ASSERT_TRUE(FromJson(ToJson(stuff), again));
        // Two written forms are compared, not one of them with saved, because writing can add
        // members that saved lacks, such as Conditions and Amount for the item below.
        EXPECT_EQ(ToJson(again), ToJson(stuff));
    }
    EXPECT_EQ(count, 22);
    // Fixes the exact text, order included: Weight 0 and Chance 100 are written though nobody set
    // them, and absent conditions appear as null.
    EXPECT_EQ(
        ToJson(StuffPointer(std::make_shared<StuffItem>("yarn_1", IntRange(2, 3), 4))),
        R"({"Type":"item","Weight":0,"Chance":100,"Conditions":null,"Count":[2,3],"Name":"yarn_1","Amount":4})");
}

TEST_F(RoundTripTest, WhatNoTableKnowsAnyMoreIsLeftOutWithAWord) {
    LevelJState state;
    // Two rewards go, one of unknown type and one with no type, and so do two aims, one of unknown
    // code and one whose Count is a text. Such entries are dropped alone; the rest of the file is
    // still read.
    ASSERT_TRUE(FromJson(R"({"Items":{},"PendingRewards":[{"Type":"bomb"},{"Type":"star"},{"Count":[1,1]}],
        "Quests":[{"Name":"q","Aims":[{"TypeCode":"dance"},{"TypeCode":"tap","Count":"two"},{"TypeCode":"merge"}]}]})",
                         state));
    ASSERT_EQ(state.PendingRewards.size(), 1u);
    EXPECT_EQ(state.PendingRewards[0]->Type, "star");
    ASSERT_EQ(state.Quests.at(0)->Aims.size(), 1u);
    EXPECT_TRUE(Logged("left out"));
}

TEST_F(RoundTripTest, OlderFilesAreBroughtUpToDate) {
    LevelJState state;
    // This text has no ConfigVersion and ends up with 1. Reading works Blocked, DeadCount and
    // Preset into the cell's Status, so the same stored 1 becomes 10 or 5, while 0 stays 0. A
    // bubble with a Name and no Items gets that one thing as its first item.
    ASSERT_TRUE(FromJson(
        R"({"FieldMatrix":[[{"Status":1,"Blocked":true,"DeadCount":2},{"Status":0},{"Status":1,"Preset":3}]],
        "Bubbles":[{"Name":"x","Amount":2}]})",
        state));
    EXPECT_EQ(int(state.FieldMatrix.At(0, 0).Status()), 10); // dead and blocked
    EXPECT_EQ(int(state.FieldMatrix.At(0, 1).Status()), 0);
    EXPECT_EQ(int(state.FieldMatrix.At(0, 2).Status()), 5); // alive under a cloud
    EXPECT_EQ(state.ConfigVersion, 1);
    EXPECT_EQ(state.MergePoints(), 0);
    EXPECT_EQ(state.Bubbles.at(0)->Items.at(0).Name, "x");

    PlayerJState old;
    // Values that cannot stand are mended: version -3 becomes 0, a chest the tables lack leaves
    // its slot empty, and OpeningChest 7 points at no slot, so nothing is opening. A level with
    // Status 2 but no Count is given a Count of 1.
    ASSERT_TRUE(FromJson(R"({"ConfigVersion":-3,"Levels":[{"Name":"level_1","Status":2}],
        "TimedChest":{"Chests":["chest_2","no_such_chest"],"OpeningChest":7}})",
                         old));
    EXPECT_EQ(old.ConfigVersion, 0);
    EXPECT_FALSE(old.ItemInfoOpened());
    EXPECT_EQ(old.Levels[0]->Count(), 1);
    EXPECT_EQ(old.TimedChest.GetChestState(0), ChestState::Locked);
    EXPECT_EQ(old.TimedChest.GetChestState(1), ChestState::None);
    EXPECT_FALSE(old.TimedChest.IsOpening());
}

TEST_F(RoundTripTest, LoadingIsSilentAndTellsAfterwards) {
    NewPlayer();
    reports.properties.clear();
    PlayerJState state;
    ASSERT_TRUE(FromJson(player, state));
    EXPECT_TRUE(reports.properties.empty());
    // Must follow the load: only now do the loaded values go out as properties. The file says
    // IsPayer, and for this payer the days as a non-payer are not among them.
    state.AfterLoad();
    EXPECT_EQ(std::get<std::int64_t>(reports.properties["power"]), 17);
    EXPECT_TRUE(std::get<bool>(reports.properties["payer"]));
    EXPECT_FALSE(reports.properties.contains("active_days_as_non_payer"));
    EXPECT_EQ(state.CloudsUnlockedTotalCount(), 9);
}

TEST_F(RoundTripTest, ASaveUsesUpOneIdentifier) {
    NewPlayer();
    // DrawId gives 1, the save takes 2 for itself and leaves the counter there, so the next draw
    // is 3. UniqCounter thus holds the last number given, not the next.
    EXPECT_EQ(Player().DrawId(), 1);
    ASSERT_TRUE(PlayerPersistence::Instance().SaveAsync().Result());
    EXPECT_EQ(Json::parse(ToJson(Player()))["UniqCounter"], 2);
    EXPECT_EQ(Player().DrawId(), 3);
}

} // namespace
