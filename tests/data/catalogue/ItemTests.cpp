/*
 * Feeds small tables to the loaders of items, cats, cat power and aviaries and compares the
 * objects that come out. The fixture writes the shared tables first, and each test then replaces
 * or adds its own. That has to happen before the test asks for Instance(), since that call is
 * where the tables are read and where a bad item cell throws. Names in one table are joined to
 * objects from another, so several tests leave a name unknown on purpose and look at what becomes
 * of the record.
 */
#include "data/DataTest.h"

#include "data/catalogue/AviaryLoader.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/EnemiesLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/formats/RewardChoosers.h"

namespace Purrfold {

namespace {

struct Items : DataTest {
    Items() {
        ItemTables({});
        // Only yarn is marked for the book. An item of type wonder can therefore be in the
        // collection and still belong to no listed collection type.
        Table("collection_types", "name,label,description,picture,book,combo\n"
                                  "yarn,type_yarn,type_yarn_desc,yarn_1,true,\"a\nb\"\n"
                                  "wonder,l,d,yarn_1,false,-\n");
    }
    // The cells of a record with nothing but what it must have; others by position.
    static std::string Item(const std::string& name, std::map<int, std::string> cells = {}) {
        // try_emplace leaves a caller's own cell alone, so a test can still pass an unknown type
        // in 4 or a bad size in 8.
        cells.try_emplace(4, "yarn");
        cells.try_emplace(8, "1x1");
        std::string row = name;
        // With the name as cell 0 this makes 56 cells, each a dash unless given. Cells are found
        // by position, so a column added to the item table shifts the numbers used in the tests
        // below.
        for (int i = 1; i < 56; ++i)
            row += "," + (cells.contains(i) ? cells[i] : "-");
        return row + "\n";
    }
    // Replaces the whole items table with one row. Tables that the row refers to must be written
    // before the call, because the items are read here. The returned item stays the property of
    // the loader.
    const ItemData& Load(const std::string& row) {
        Table("items", "name\n" + row);
        return *ItemLoader::Instance().GetAll().at(0);
    }
};

// A null result gives empty text, so a missing one fails the comparison instead of crashing the
// run.
std::string Text(const MergeResultPointer& results) {
    return results ? results->ToString() : "";
}
std::string Text(const MoneyList& price) {
    return StuffBase::ToString(ToStuffList(price));
}

} // namespace

TEST_F(Items, EveryColumnHasItsPlace) {
    Table("reward_choosers", "name,type,rewards\nbonus_by_count,range,\"5:a,def:b\"\n");
    Table("aviaries", "name,label,description\nlighthouse,l,d\n");
    // Get finds no aviary that has no states, so the lighthouse needs at least this one.
    Table("aviary_states", "state,aviary,item,picture,stars,cost\nbuilt,lighthouse,lamp_1,-,3,coins:5\n");
    // The row fills every cell, and neighbours mostly hold different values, so that a column read
    // from the wrong place shows up in a wrong field. A run of true cells can't show this.
    const ItemData& item =
        Load("yarn_2,item_yarn_2,yarn_desc,yarn_2,yarn,\"chain\nWonders\",2,Rare,2x3,"
             "loot:50,1.5,2-3,4,true,wool,yarn_3,bonus:20,bonus_by_count,drop,10-20,true,coins:1,"
             "coins:7,true,true,true,8,30-40,0.5,lighthouse,\"built,,lit\",9,60-70,fade,true,inner,"
             "outer,coins:11,yarn_9,gems:2,upgraded,true,house,12.5,created,first,13,true,true,1-4,"
             "broken,true,true,gems:3,true,14.5\n");
    EXPECT_EQ(item.Name, "yarn_2");
    EXPECT_EQ(item.Label, "item_yarn_2");
    EXPECT_EQ(item.Description, "yarn_desc");
    EXPECT_EQ(item.Image.Name(), "yarn_2");
    EXPECT_EQ(item.GetTypeName(), "yarn");
    // The tags share one quoted cell and are split at the line break.
    EXPECT_EQ(item.Tags, (std::vector<std::string>{"chain", "Wonders"}));
    EXPECT_EQ(item.Level, 2);
    EXPECT_EQ(item.Rarity, Rarity::RARE);
    EXPECT_EQ(item.Width, 2);
    EXPECT_EQ(item.Height, 3);
    // The cells covered: 2 x 3.
    EXPECT_EQ(item.Size, 6);
    EXPECT_EQ(Text(item.CollectResult), "loot:50:0");
    EXPECT_EQ(item.CollectTime, 1.5f);
    EXPECT_EQ(item.CollectCooldown, FloatRange(2, 3));
    EXPECT_EQ(item.CollectPriority, 4);
    EXPECT_TRUE(item.ForceCollect);
    EXPECT_EQ(item.MergeGroup, "wool");
    // A bare name is filled up with 100 and 0, while "loot:50" above keeps its 50 and gets only
    // the 0.
    EXPECT_EQ(Text(item.MergeResult), "yarn_3:100:0");
    EXPECT_EQ(Text(item.MergeBonusResult), "bonus:20:0");
    ASSERT_TRUE(item.MergeCountBonus);
    EXPECT_EQ(item.MergeCountBonus->Name, "bonus_by_count");
    EXPECT_EQ(Text(item.DropReward), "drop:100:0");
    EXPECT_EQ(item.DropRewardCooldown, FloatRange(10, 20));
    EXPECT_TRUE(item.DropRewardCooldownVisible);
    EXPECT_EQ(Text(item.DropRewardCost), "money:COINS:1 | ");
    EXPECT_EQ(Text(item.SellCost), "money:COINS:7 | ");
    EXPECT_TRUE(item.Disposable && item.Draggable && item.Sellable);
    EXPECT_EQ(item.Durability, 8);
    EXPECT_EQ(item.DurabilityRestore, FloatRange(30, 40));
    EXPECT_EQ(item.BubbleScale, 0.5f);
    ASSERT_TRUE(item.Aviary);
    EXPECT_EQ(item.Aviary->Name, "lighthouse");
    // The empty middle name is kept, so the later ones don't move up a place.
    EXPECT_EQ(item.AviaryStateNames, (std::vector<std::string>{"built", "", "lit"}));
    EXPECT_EQ(item.CatPower, 9);
    EXPECT_EQ(item.FadeTime, FloatRange(60, 70));
    EXPECT_EQ(Text(item.FadeReward), "fade:100:0");
    EXPECT_TRUE(item.FadeTimerVisible);
    EXPECT_EQ(item.InternalSpawnReward, "inner");
    EXPECT_EQ(item.ExternalSpawnReward, "outer");
    EXPECT_EQ(Text(item.MaxMoneyBonus), "money:COINS:11 | ");
    EXPECT_EQ(item.UpgradeItemName, "yarn_9");
    EXPECT_EQ(Text(item.UpgradeCost), "money:GEMS:2 | ");
    EXPECT_EQ(item.UpgradeReward, "upgraded");
    EXPECT_TRUE(item.InCollection);
    EXPECT_EQ(item.BuildItemName, "house");
    EXPECT_EQ(item.BuildTime, 12.5f);
    EXPECT_EQ(item.CreateReward, "created");
    EXPECT_EQ(item.FirstDropReward, "first");
    EXPECT_EQ(item.HealthPower, 13);
    EXPECT_TRUE(item.EnemyBreakable && item.CatBreakable);
    EXPECT_EQ(item.BreakRewardCount, IntRange(1, 4));
    EXPECT_EQ(item.BreakIntoReward, "broken");
    EXPECT_TRUE(item.SellConfirm && item.TapConfirm);
    EXPECT_EQ(Text(item.UnlockReward), "money:GEMS:3 | ");
    EXPECT_TRUE(item.OffGrid);
    EXPECT_EQ(item.MergeTime, 14.5f);
    EXPECT_EQ(item.AsStuff->ToString(), "item:yarn_2 x 1");
    EXPECT_TRUE(ItemLoader::Instance().IsWonder("yarn_2"));
}

TEST_F(Items, TimesCountOnlyForWhatTheyBelongTo) {
    // Cells 10, 19 and 20 hold the collect time, the drop cooldown and its visibility. Cells 9 and
    // 18, the results they belong to, are dashes, so all three fall back to zero or false.
    const ItemData& item = Load(Item("rock", {{10, "5"}, {19, "7-8"}, {20, "true"}}));
    EXPECT_EQ(item.CollectTime, 0);
    EXPECT_EQ(item.DropRewardCooldown, FloatRange(0));
    EXPECT_FALSE(item.DropRewardCooldownVisible);
}

TEST_F(Items, AreFoundByTagAndInTheCollectionBook) {
    Table("items", "name\n" + Item("a", {{5, "x"}, {41, "true"}}) + Item("b", {{5, "\"x\ny\""}}) +
                       Item("c", {{5, "y"}, {4, "wonder"}, {41, "true"}}) + Item("lost", {{4, "nowhere"}}));
    const auto& items = ItemLoader::Instance();
    const auto names = [](const auto& list) {
        std::string text;
        for (const auto* item : list)
            text += item->Name;
        return text;
    };
    // Tags are taken in the order asked and items in table order: y gives b and c, x adds a but
    // not b a second time, and z gives nothing.
    EXPECT_EQ(names(items.GetTags({"y", "x", "z"})), "bca");
    ASSERT_EQ(items.GetCollectionTypes().size(), 1u);
    // b is of type yarn but not marked for the collection; c is marked, but its type isn't in the
    // book.
    EXPECT_EQ(names(items.GetCollectionItems(*items.GetCollectionTypes()[0])), "a");
    EXPECT_EQ(items.Get("lost"), nullptr);
    EXPECT_TRUE(Logged("items.csv:6: Unknown type nowhere of item lost"));
}

TEST_F(Items, ABadCellEndsTheTableAndNamesItsPlace) {
    Table("items", "name,label\n" + Item("a") + Item("b", {{8, "large"}}));
    const std::string first = ErrorOf([] { ItemLoader::Instance(); });
    EXPECT_TRUE(first.starts_with("items.csv:3: \"large\" is no size such as 2x3")) << first;
    // Asking again fails with the same words, so a failed load never leaves a half-filled loader
    // to be handed out.
    EXPECT_EQ(ErrorOf([] { ItemLoader::Instance(); }), first);
}

TEST_F(Items, CatsAreReadAlongAndOneBadCatCostsOnlyItself) {
    Table("items", "name\n");
    Table("cat_types", "name,tactics,first,rest\ngatherer,\"collect,Sleep\",\"yarn,moon\",true\n");
    // The cells that all three cats share. The cell right after them is the one that holds "much"
    // in the bad row.
    const std::string rest = ",yarn,1,Epic,-,-,5,1,1,1,10,2,";
    Table("cats", "name\ntabby_1,l,d,-,gatherer,-" + rest + "-,true,coins:3,1,2,3,4-5,6,false,-,#FF0000\n" +
                      "bad,l,d,-,gatherer,-" + rest + "much,-,-,-,-,-,-,-,-,-,-\n" +
                      "tabby_2,l,d,-,gatherer,-" + rest + "2,-,-,-,-,-,-,-,-,-,-\n");
    // The items are asked for before the cats, since the cats are read along with them.
    ItemLoader::Instance();
    const auto& cats = CatLoader::Instance();
    ASSERT_EQ(cats.GetAll().size(), 2u);
    const CatData& cat = *cats.Get("tabby_1");
    EXPECT_EQ(cat.GetTypeName(), "gatherer");
    EXPECT_EQ(cat.CatType->Tactics, (std::vector{CatAction::COLLECT, CatAction::SLEEP}));
    ASSERT_EQ(cat.CatType->CollectPriority.size(), 2u);
    // "moon" is no known type. It becomes null but keeps its place, so code that walks this list
    // has to expect null entries.
    EXPECT_EQ(cat.CatType->CollectPriority[1], nullptr);
    EXPECT_EQ(cat.SleepMultiplier, 1);
    // A colour written without alpha gets 0.35 here; a dash gives a colour that is zero
    // throughout.
    EXPECT_EQ(cat.MergeEffectColor, (Color{1, 0, 0, 0.35f}));
    EXPECT_EQ(cats.Get("tabby_2")->MergeEffectColor, (Color{0, 0, 0, 0}));
    EXPECT_EQ(cats.GetCatsByType(cat.Type)->size(), 2u);
    // A bad cat is logged and left out, whereas a bad item ends its whole table.
    EXPECT_TRUE(Logged("cats.csv:3: ")) << errors;
}

TEST_F(Items, CatPowerReachesLevels) {
    Table("cat_power", "power,level\n0,1\n100,2\n300,3\n");
    const auto& levels = CatPowerLoader::Instance();
    // The level is the highest one whose power has been reached: 299 is still short of 300 and
    // gives 2. Below the first row it is 0, and past the last row it stays 3.
    const std::pair<int, int> cases[] = {{-5, 0}, {0, 1}, {99, 1}, {100, 2}, {299, 2}, {300, 3}, {9999, 3}};
    for (const auto& [power, level] : cases)
        EXPECT_EQ(levels.CalcLevel(power), level) << power;
    // There is no row for level 4, and -1 says so.
    EXPECT_EQ(levels.CatPowerForLevel(4), -1);
    EXPECT_TRUE(levels.NeedIncreaseLevel(300, 2));
    EXPECT_FALSE(levels.NeedIncreaseLevel(1000, 3));
}

TEST_F(Items, AviaryStatesFollowEachOtherOnlySideBySide) {
    Table("aviaries", "name\nA,l,d\nB,l,d\nempty,l,d\n");
    Table("aviary_states", "state\ns1,A,x,-,1,-\ns2,A,x,-,1,-\nt1,B,x,-,1,-\ns3,A,x,-,1,-\n");
    const auto& aviaries = AviaryLoader::Instance();
    EXPECT_EQ(aviaries.GetNextState("A", "s1"), aviaries.GetState("A", "s2"));
    // s3 is also a state of A, but t1 of B stands between them in the table, so s2 has no
    // successor. The order of rows matters, not only the aviary they name.
    EXPECT_EQ(aviaries.GetNextState("A", "s2"), nullptr);
    EXPECT_EQ(aviaries.Get("A")->States.size(), 3u);
    EXPECT_EQ(aviaries.Get("empty"), nullptr);
}

} // namespace Purrfold
