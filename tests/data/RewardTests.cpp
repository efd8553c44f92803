/*
 * Writes small reward tables and follows them from the row to what the player would receive.
 * Choosers turn a name, a list or a number into rewards; pools and rewards are then compiled into
 * amounts of stuff, and merge tables draw item names. Loaders are reached through `Instance()` and
 * read the tables that the fixture has written. Draws are random, so results are either forced by
 * chances of 100 and -1 or counted over a thousand tries with a margin. Circular references must
 * end and be logged.
 */
#include "data/DataTest.h"
#include "data/formats/StuffKinds.h"

#include "data/formats/CellParsers.h"
#include "data/formats/MergeResultData.h"
#include "data/rewards/ChoicesLoader.h"
#include "data/rewards/ComboResultData.h"
#include "data/rewards/LevelRewards.h"
#include "data/rewards/RewardChooserLoader.h"
#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"

using namespace Purrfold;

namespace {

struct Rewards : DataTest {
    // Some rows are wrong on purpose: `odd` has an unknown method, `snake` contains itself, `loop`
    // lists itself and `wrong` has bad ranges. Each has to be logged without harm to the good rows
    // beside it.
    Rewards() {
        Table("rewards", "@,name,method,stuff,pools,cost,preset,camera,video,log,end\n"
                         "@,a,bubble,item:a:1,-,-,-,-,-,-,-\n"
                         "@,b,instant,item:b:1,-,-,-,-,-,-,-\n"
                         "@,c,chest,-,pool,gems:5,12,true,video_chest,on,-\n"
                         "@,odd,preset,-,-,-,-,-,-,-,-\n");
        Table("multi_stuff", "@,name,stuff,pools,min,max,types,default pools,default,end\n"
                             "@,pool,star:2\npoint:1:0:1,-,3,3,2,-,-,-\n"
                             "@,full,item:a:1\nitem:b:1\nitem:c:1,-,1,1,2,-,-,-\n"
                             "@,poor,-,-,1,1,2,pool,heal:1,-\n"
                             "@,snake,heal:1,snake,3,3,1,-,-,-\n");
        Table("reward_choosers", "name,type,param\n"
                                 "count,range,\"1-2:a\n3:b\n4:-\ndef:all\"\n"
                                 "all,list,\"a,b\"\n"
                                 "any,random,\"a,b\"\n"
                                 "wrong,range,\"5-3:a,2-:a,x-9:a,7,8:a\"\n"
                                 "loop,list,\"a,loop\"\n"
                                 "one,single,a\n");
    }
    static std::string Names(const RewardList& rewards) {
        std::string names;
        for (const auto* reward : rewards)
            names += reward->Name;
        return names;
    }
    static std::string Choose(std::string_view chooser) {
        return Names(RewardChooserLoader::Instance().Get(chooser)->Choose());
    }
    // Works for choosers of the range type alone: for another type the cast gives null, which is
    // then used without a check.
    static std::string ChooseBy(std::string_view chooser, int number) {
        const auto* range =
            dynamic_cast<const RewardChooserRangeData*>(RewardChooserLoader::Instance().Get(chooser));
        return Names(range->Choose(number));
    }
    // The pool has to be in the table, because what the loader returns is dereferenced at once.
    static std::string Compiled(std::string_view pool) {
        return StuffBase::ToString(
            RewardCompiler::CompileMultiStuff(*MultiStuffLoader::Instance().Get(pool)));
    }
};

TEST_F(Rewards, ARecordHoldsEveryColumn) {
    const RewardData* c = RewardLoader::Instance().Get("c");
    ASSERT_TRUE(c);
    EXPECT_EQ(c->Method, RewardMethod::CHEST);
    EXPECT_TRUE(c->Stuff.empty());
    EXPECT_EQ(c->MultiStuff.at(0).MultiStuff, "pool");
    EXPECT_EQ(c->Cost.at(0).ToString(), "money:GEMS:5");
    EXPECT_EQ(c->PresetId, 12);
    EXPECT_TRUE(c->IsMoveCamera);
    EXPECT_EQ(c->VideoPlacementName, "video_chest");
    EXPECT_TRUE(c->AmplitudeLog);
    EXPECT_FALSE(c->IsPreset()); // the video pays, not the store
    EXPECT_EQ(c->ToString(), "c (CHEST : pool; preset 12)");
    EXPECT_EQ(RewardLoader::Instance().Get("a")->ToString(), "a (BUBBLE : item:a x 1)");
    // A row with an unknown method is left out as a whole instead of being kept with some default
    // method.
    EXPECT_EQ(RewardLoader::Instance().Get("odd"), nullptr);
    EXPECT_TRUE(Logged("Unknown method name preset for reward odd"));
}

TEST_F(Rewards, ChoosersStandForTheRewardsOfTheMoment) {
    EXPECT_EQ(ChooseBy("count", 1) + ChooseBy("count", 2) + ChooseBy("count", 3), "aab");
    // Having nothing for a number differs from not knowing it: 4 is listed with a dash and gives
    // nothing, while 0 is not listed and falls to `def`, which stands for a and b.
    EXPECT_EQ(ChooseBy("count", 4), "");
    EXPECT_EQ(ChooseBy("count", 0), "ab");
    // Without a number a range chooser also uses its `def` entry.
    EXPECT_EQ(Choose("count"), "ab");
    EXPECT_EQ(Choose("a"), "a");
    // Several names may stand in one cell. b gives itself and `all` gives a and b, in that order
    // and with the repeated b kept.
    EXPECT_EQ(Choose("b\r\nall"), "bab");
    EXPECT_EQ(Choose("nothing"), "");
    EXPECT_TRUE(Logged("Unknown reward nothing"));
    // An even draw strays by about 16 in a thousand tries, so a margin of 60 leaves chance
    // failures rare.
    EXPECT_NEAR(OfThousand([] { return Choose("any") == "a"; }), 500, 60);
    auto& choosers = RewardChooserLoader::Instance();
    // Asking twice must give the same object, even for a name that no table has; a line break and
    // a comma count as the same separator.
    EXPECT_EQ(choosers.Get("x"), choosers.Get("x"));
    EXPECT_EQ(choosers.Get("x\ny"), choosers.Get("x,y"));
    EXPECT_TRUE(Logged("Unknown type single of reward chooser one"));
}

TEST_F(Rewards, WrongRangesAreLeftOut) {
    EXPECT_EQ(ChooseBy("wrong", 8), "a");
    EXPECT_EQ(ChooseBy("wrong", 4) + ChooseBy("wrong", 2) + ChooseBy("wrong", 7), "");
    for (const char* fault : {"Wrong range 5-3 in reward chooser wrong", "Wrong range 2- in",
                              "Wrong range x-9 in", "Wrong format of reward chooser wrong"})
        EXPECT_TRUE(Logged("reward_choosers.csv:8: " + std::string(fault))) << errors;
}

TEST_F(Rewards, AChooserThatLeadsBackToItselfGivesNothingThere) {
    // The list gives a, and where it reaches itself it adds nothing, so the call returns instead
    // of running on forever.
    EXPECT_EQ(Choose("loop"), "a");
    EXPECT_TRUE(Logged("reward chooser loop refers to itself"));
}

TEST_F(Rewards, MergeResultsDrawGuaranteedThenWeightedThenChance) {
    const auto draw = [](const MergeResultPointer& table) {
        std::string names;
        for (const auto& name : table->Get())
            names += name;
        return names;
    };
    // Without chances the weights alone decide: a has 1 of 1 + 3 = 4, which is 250 in a thousand.
    const auto weighted = MergeResultParser::Parse("a::1\nb::3");
    EXPECT_NEAR(OfThousand([&] { return draw(weighted) == "a"; }), 250, 50);
    // A chance of n passes in n + 1 of 100 tries, so 49 gives about 500 in a thousand and 9 about
    // 100. a has no chance written and comes each time.
    const auto mixed = MergeResultParser::Parse("b:49:2\nc:9\na");
    int b = 0, c = 0;
    for (int i = 0; i < 1000; ++i) {
        const std::string names = draw(mixed);
        EXPECT_TRUE(names == "a" || names == "ab" || names == "ac" || names == "acb") << names;
        // Testing the last letter is enough because b, when drawn, stands behind a and c.
        b += names.back() == 'b';
        c += names.find('c') != names.npos;
    }
    EXPECT_NEAR(b, 500, 60);
    EXPECT_NEAR(c, 100, 40);
    // Three ways to get nothing: a chance of -1, a weight of -1, and a chance above 100, which is
    // not treated as certain.
    EXPECT_EQ(draw(MergeResultParser::Parse("never:-1\nnone:50:-1\nodd:101")), "");
    EXPECT_EQ(MergeResultData().GetOne(), "");
    EXPECT_EQ(mixed->ToString(), "b:49:2,c:9:0,a:100:0");
}

TEST_F(Rewards, AMergeAsksTheTablesOfAnyOfItsItems) {
    const auto yarn = MergeResultParser::Parse("yarn_2"), fish = MergeResultParser::Parse("fish_2");
    const auto* count =
        dynamic_cast<const RewardChooserRangeData*>(RewardChooserLoader::Instance().Get("count"));
    // The values hold plain pointers into `yarn` and `fish`, so those tables have to live as long
    // as the chooser.
    const MergeResultChooser two(
        {{"yarn_1", yarn.get(), nullptr, count}, {"fish_1", fish.get(), nullptr, count}});
    EXPECT_NEAR(OfThousand([&] { return two.GetItems().at(0) == "yarn_2"; }), 500, 60);
    EXPECT_TRUE(two.GetBonuses().empty());
    // The number of merged values is what the range chooser is asked for: two fall into 1-2 and
    // give a, three give b.
    EXPECT_EQ(Names(two.GetMergeCountRewards()), "a");
    const MergeValues one{"yarn_1", yarn.get(), nullptr, count};
    EXPECT_EQ(Names(MergeResultChooser({one, one, one}).GetMergeCountRewards()), "b");
}

TEST_F(Rewards, PoolsKeepToTheirNumberOfKinds) {
    EXPECT_TRUE(Compiled("pool").starts_with("star x 6 | "));
    // All three items are certain, but the pool allows two kinds, so c is left out.
    EXPECT_EQ(Compiled("full"), "item:a x 1 | item:b x 1 | ");
    // Nothing of its own: the default pool, then the default stuff while there is room for a kind.
    Service<Random>().Seed(3);
    // `pool` gives 2 stars in each of 3 draws, hence 6. If it also drew a point, both kinds are
    // used up and the default heal finds no room.
    const std::string poor = Compiled("poor");
    EXPECT_TRUE(poor == "star x 6 | heal x 1 | " || poor.starts_with("star x 6 | point x ")) << poor;
    // The reference to itself adds nothing, and its own heal still comes in each of the 3 draws.
    EXPECT_EQ(Compiled("snake"), "heal x 3 | ");
    EXPECT_TRUE(Logged("multi_stuff snake lies in itself"));
    EXPECT_TRUE(StuffBase::ToString(RewardCompiler::CompileRewardStuff(*RewardLoader::Instance().Get("c")))
                    .starts_with("star x 6 | "));
}

TEST_F(Rewards, ALevelsItemMayBecomeItsChestOrItsVault) {
    // Three real items are needed for the lookups. `lost` is missing here but present in
    // level_items, which gives the last case its fault.
    ItemTables({"lamp", "lamp_chest", "lamp_vault"});
    Table("level_items", "@,name,cost,power,chest,vault,end\n@,lamp,gems:5,10,lamp_chest,lamp_vault,-\n"
                         "@,lost,gems:5,0,-,-,-\n");
    // 100 and -1 make a step certain or impossible, which removes luck from the cases. The free
    // chance is tried first, so the 0 for the paid one has no effect once it passes.
    const auto draw = [](const char* item, float free, float paid, float chest, float vault) {
        LevelRewardData level;
        level.Item = item;
        level.ChanceFree = free;
        level.ChancePaid = paid;
        level.ChanceChest = chest;
        level.ChanceVault = vault;
        const auto [stuff, isFree] = level.GetItem();
        return (stuff ? stuff->Name : "none") + (isFree ? " free" : " paid");
    };
    // The vault is certain here and yet the lamp stays a lamp: the vault comes into question after
    // the chest has passed, and -1 prevents that.
    EXPECT_EQ(draw("lamp", 100, 0, -1, 100), "lamp free");
    EXPECT_EQ(draw("lamp", -1, 100, 100, -1), "lamp_chest paid");
    EXPECT_EQ(draw("lamp", 100, 0, 100, 100), "lamp_vault free");
    EXPECT_EQ(draw("lamp", -1, -1, 0, 0), "none paid");
    // The draw itself succeeds as free, but the name leads to no item, so the result is empty and
    // logged.
    EXPECT_EQ(draw("lost", 100, 0, -1, 0), "none free");
    EXPECT_TRUE(Logged("level item lost gives \"lost\", which is no item"));
}

TEST_F(Rewards, LevelsCombosAndChoices) {
    Table("level_rewards",
          "@,name,stuff,chest,preview,item,free,paid,chest,vault,gift,count,premium,elite,super,cycle,"
          "cats,dynamic,range,end\n"
          "@,level_1,star:1\nstar:2,gold,-,-,100,-,-,-,-,item:a:1\nitem:b:1,-,heal:1,-,c1\nc2,50\n2.5,"
          "10,2-4,-\n");
    const auto* level = LevelRewardLoader::Instance().Get("level_1");
    ASSERT_TRUE(level);
    EXPECT_EQ(level->CycleRewards, (std::vector<std::string>{"c1", "c2"}));
    EXPECT_EQ(level->CatChances, (std::vector<float>{50, 2.5f}));
    EXPECT_EQ(level->DynamicItemsRange, IntRange(2, 4));
    const CompiledLevelReward compiled = level->CompileStuff();
    // The two star lines, 1 and 2, are merged into 3, while the rewards by level count below stay
    // two separate entries.
    EXPECT_EQ(StuffBase::ToString(compiled.Stuff), "star x 3 | ");
    EXPECT_EQ(compiled.StuffLevelCount.size(), 2u);
    EXPECT_EQ(StuffBase::ToString(compiled.StuffElite), "heal x 1 | ");
    EXPECT_EQ(compiled.TimedChest, "gold");
    // The free chance of 100 passes although the row names no item, so `Free` can be true while
    // `Item` is null.
    EXPECT_TRUE(compiled.Free);
    EXPECT_EQ(compiled.Item, nullptr);

    const auto combo = ComboResultParser::Parse("a\nb");
    // Counted from 1, and a combo longer than the list keeps getting its last reward.
    EXPECT_EQ(combo->GetReward(1)->Name + combo->GetReward(2)->Name + combo->GetReward(9)->Name, "abb");

    Table("choices", "name,pools,count,reroll\nchest,pool:50,3,gems:10\n");
    // The pool's chance of 50 is not part of the printed text.
    EXPECT_EQ(ChoicesLoader::Instance().Get("chest")->ToString(), "chest : pool : 3 : money:GEMS:10");
}

} // namespace
