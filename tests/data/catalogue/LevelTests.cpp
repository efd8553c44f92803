/*
 * Checks the data that levels are built from: their order, parameters, flying additions, shop
 * slots, speed plays, wrapped items, quests and the constants. The fixture supplies an item and
 * two rewards for other tables to name, and each test writes its own tables before asking a
 * loader. Much of it is about the difference between a key that is absent, one with a dash and one
 * with nothing, and about which bad entries are logged and dropped while the rest is still loaded.
 */
#include "data/DataTest.h"
#include "data/formats/StuffKinds.h"

#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/LevelLoader.h"
#include "data/catalogue/QuestAims.h"
#include "data/catalogue/QuestLoader.h"
#include "data/catalogue/ShopLoader.h"
#include "data/catalogue/SpeedLevelLoader.h"
#include "data/formats/RewardData.h"

namespace Purrfold {

namespace {

// Gives each test the item petal and the rewards coins and star, so names such as "none" or
// "nothing" stay unknown.
struct Levels : DataTest {
    Levels() {
        ItemTables({"petal"});
        Table("rewards",
              "@,name,method,stuff,end\n@,coins,instant,money:coins:5,-\n@,star,instant,star:1,-\n");
    }
    // A level whose side tables are empty unless the test wrote them before.
    void Level(const std::string& name, const std::string& values = "") const {
        const std::string path = "Levels/" + name + "/";
        for (const char* table : {"cats", "enemies", "shop"})
            if (!std::filesystem::exists(folder / "Data" / (path + table + ".csv")))
                Table(path + table, "name\n");
        // Unlike the side tables, this one is overwritten on each call, so a test can write the
        // same level a second time with other values.
        Table(path + "level", "key,value\n" + values);
    }
};

} // namespace

TEST_F(Levels, StandInTheirOrder) {
    Table("levels", "name\none\ntwo\nthree\n");
    const auto& levels = LevelLoader::Instance();
    EXPECT_EQ(levels.GetFirstLevel(), "one");
    EXPECT_EQ(levels.GetNextLevel("two"), "three");
    EXPECT_EQ(levels.GetNextLevel("three"), std::nullopt);
    // "camp" isn't in the table and its index is -1. Simply adding one to that would wrongly lead
    // to the first level.
    EXPECT_EQ(levels.GetNextLevel("camp"), std::nullopt);
    EXPECT_EQ(levels.GetLevelByIndex(-1), std::nullopt);
    EXPECT_EQ(levels.GetLevelIndex("camp"), -1);
}

TEST_F(Levels, AKeyWithoutAValueIsNotAMissingKey) {
    Table("levels", "name\n");
    Level("plain");
    // A dash and an empty value are different inputs, and each key has its own answer to them.
    // center takes two cells instead of one.
    Level("told", "camp_countdown,-\nmerge_points,-\nfinish_seed,\ncenter,12,7\nhint,a:b\nstart_hint,c:"
                  "d\nCenter,1,1\n");
    // The blank line between the names is dropped, but the repeated name is kept.
    Level("seeded", "finish_seed,\"petal\n\npetal\"\n");
    auto& levels = LevelLoader::Instance();
    EXPECT_EQ(levels.Get("plain")->CampCountdown, -1);
    EXPECT_EQ(levels.Get("plain")->FinishSeed, std::nullopt);
    EXPECT_EQ(levels.Get("plain")->MergeAutoRewardChooser, nullptr);
    EXPECT_EQ(levels.Get("plain")->FinishRewardChooser, nullptr);
    const LevelData& told = *levels.Get("told");
    // Without the key this is -1, with a dash it is 0, so the two cases can be told apart.
    EXPECT_EQ(told.CampCountdown, 0);
    EXPECT_EQ(told.MergePoints, -1);
    // An empty list, not nullopt: the key is there but names no seed.
    EXPECT_EQ(told.FinishSeed, std::vector<std::string>());
    EXPECT_EQ(told.Center, (CellCoords{12, 7}));
    EXPECT_EQ(told.StartHint->Hints.at(0).title, "c");
    // Keys are matched by case, so Center is unknown and 12,7 from center stands.
    EXPECT_TRUE(Logged("level.csv:8: Unknown level parameter Center"));
    EXPECT_EQ(levels.Get("seeded")->FinishSeed, (std::vector<std::string>{"petal", "petal"}));
    // The same object comes back even after another level was loaded, so the reference taken above
    // still holds.
    EXPECT_EQ(levels.Get("told"), &told);
}

TEST_F(Levels, ABrokenLevelCanBeAskedAgain) {
    Table("levels", "name\n");
    Level("one", "power,much\n");
    EXPECT_TRUE(ErrorOf([] { LevelLoader::Instance().Get("one"); }).starts_with("Levels/one/level.csv:2: "));
    // The failed load isn't remembered, so the next Get reads the corrected file.
    Level("one", "power,3\n");
    EXPECT_EQ(LevelLoader::Instance().Get("one")->Power, 3);
}

TEST_F(Levels, ThingsFlyInFromTheFirstRowOn) {
    Table("levels", "name\n");
    // This table has no header, so its first row is already data. It asks for a delay from 30 to
    // 20, which is logged and becomes 30; the second row names an unknown reward and is dropped.
    Table("Levels/one/autoadds", "coins,-,30,20,1,2,3,4,0.5,1,true\nnothing,1,1,1,1,1,1,1,1,1,true\n");
    Level("one");
    const auto& adds = LevelLoader::Instance().Get("one")->AutoAdds;
    ASSERT_EQ(adds.size(), 1u);
    EXPECT_EQ(adds[0].Reward->Name, "coins");
    EXPECT_EQ(adds[0].SpawnDelay, 30);
    EXPECT_EQ(adds[0].MaxDelayWithinOneWave, 1);
    EXPECT_TRUE(Logged("[AutoAddLoader] coins: max can't be less than min"));
    EXPECT_TRUE(Logged("[AutoAddLoader] Reward with name nothing doesn't exist"));
}

TEST_F(Levels, EachHasItsOwnShopSlots) {
    Table("Levels/one/shop", "name\nslot,yarn:100:2,60,\"a\nb:3\",-\n");
    Table("Levels/two/shop", "name\nslot,fish,0,-,-\n");
    auto& shops = ShopLoader::Instance();
    shops.Load("one");
    // Both levels have a slot of the same name; loading the second must not replace that of the
    // first.
    shops.Load("two");
    EXPECT_EQ(shops.Get("one", "slot")->Items->ToString(), "yarn:100:2");
    // A name without a number counts as 1.
    EXPECT_EQ(shops.Get("one", "slot")->RequiredSlots, (std::map<std::string, int>{{"a", 1}, {"b", 3}}));
    EXPECT_EQ(shops.Get("two", "slot")->Items->ToString(), "fish:100:0");
}

TEST_F(Levels, SpeedPlaysAreCountedUpToTheFirstGap) {
    Table("speed_levels",
          "@,name,time,stuff,double,more,cost,free,end\n@,fast:1,60,cat:tabby:1,-,10,gems:1,true,-\n"
          "@,fast:2,50,cat:tabby:1,-,10,-,-,-\n@,fast:4,40,-,-,-,-,-,-\n");
    const auto& plays = SpeedLevelLoader::Instance();
    // The records count from 1 but Get counts from 0, so index 1 is fast:2 with its 50.
    EXPECT_EQ(plays.Get("fast", 1)->Timeout, 50);
    EXPECT_EQ(plays.GetAll("fast").size(), 2u);
    // fast:3 is missing, so counting stops at two and fast:4 can't be reached.
    EXPECT_EQ(plays.Get("fast", 2), nullptr);
}

TEST_F(Levels, AnItemMayHaveNoWrappedVariants) {
    Table("level_items", "@,name,cost,power,chest,vault,end\n@,petal,coins:5,1,-,-,-\n");
    const LevelItemData& petal = *LevelItemLoader::Instance().Get("petal");
    EXPECT_NE(petal.GetItem(), nullptr);
    // Joining the names checks in one go that both dashes became empty text.
    EXPECT_EQ(petal.ChestName + petal.VaultName, "");
}

TEST_F(Levels, QuestsJoinMarksAimsAndRewards) {
    Table("quest_marks", "first,target,tap,2,3,4\nwrong,target,TAP,0,0,0\n");
    Table("quest_aims", "three,merge,text,-,first,-,-,yarn_2,true,3\nodd,fly,text,-,-,-,-,x\n");
    // q names one unknown aim and one unknown reward, which are left out. idle has only the aim
    // odd, whose kind "fly" can't be parsed, so the quest is left with no aims and is dropped
    // itself.
    Table(
        "quests",
        "q,-,title,text,-,auto,\"three\nmissing\",\"coins\nnone\nstar\",-,true,false,true,false,-,4,gems:2\n"
        "idle,-,title,text,-,-,odd,coins,-,-,-,-,-,-,-,-\n");
    const QuestMap quests = QuestLoader::LoadPlayerQuests();
    ASSERT_EQ(quests.Size(), 1u);
    const QuestData& quest = *quests.Find("q");
    EXPECT_EQ(quest.Source, QuestSource::PLAYER);
    // The word auto makes a mark that points at the quest's own name.
    EXPECT_EQ(quest.FinishMark->TargetName, "q");
    EXPECT_EQ(quest.RewardCount, 2);
    EXPECT_EQ(StuffBase::ToString(quest.RewardsAsStuff), "money:COINS:5 | star x 1 | ");
    EXPECT_TRUE(quest.IsAutoGive && quest.IsMain && quest.CanSkip());
    ASSERT_EQ(quest.Aims.size(), 1u);
    // The aims are held by their base type; the cast gives null if merge was read as another kind,
    // and the assert stops the test before it is used.
    const auto* aim = dynamic_cast<const QuestAimItemBase*>(quest.Aims[0].get());
    ASSERT_TRUE(aim);
    EXPECT_EQ(aim->Item, "yarn_2");
    EXPECT_EQ(aim->Count, 3);
    EXPECT_TRUE(aim->IsAnyGreater);
    EXPECT_EQ(aim->Mark->Priority, 2);
    for (const char* error :
         {"Unknown type name TAP of mark wrong", "Can't parse quest aim (fly) odd", "No aims in quest idle"})
        EXPECT_TRUE(Logged(error)) << error;
}

TEST_F(Levels, ConstantsHaveDefaultsOfTheirOwn) {
    Table("constants",
          "key,value\ncollect_priority_double_speed,-\ndefault_language,\npower_speed,\"1,5\"\nsky,blue\n");
    const ConstantsData& constants = ConstantsLoader::Instance().Get();
    EXPECT_EQ(constants.CollectPrioritySpeed, 0);
    EXPECT_EQ(constants.DefaultLanguageCode, std::nullopt);
    // A comma serves as the decimal sign here; the quotes keep it from splitting the cell.
    EXPECT_EQ(constants.PowerSpeed, 1.5f);
    // The table has no row for this one, so it shows the built-in default.
    EXPECT_EQ(constants.MaxSubsDuration, 90);
    EXPECT_TRUE(Logged("Unknown constant: sky"));
}

} // namespace Purrfold
