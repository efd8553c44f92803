/*
 * Feeds small tables to the settings providers and checks what they make of them: values,
 * defaults, limits and error messages. A test writes its tables first, then initializes a provider
 * from the fixture's context and asks it. Several cases hold that a failed attempt leaves nothing
 * behind, and that short rows fall back to defaults or to what earlier rows said.
 */
#include "data/DataTest.h"

#include "data/settings/AllSettings.h"
#include "data/settings/AutomergerSettings.h"
#include "data/settings/ConstantsProvider.h"
#include "data/settings/DailySettings.h"
#include "data/settings/IAPSettingsProvider.h"
#include "data/settings/SeasonRewardPreviews.h"
#include "data/settings/ShopItemSettings.h"

namespace Purrfold {

namespace {

struct SettingsTables : DataTest {
    SettingsTables() { BindSettings(context); }
    // The tables must be written before this call, because Initialize reads them. The provider
    // belongs to the context, so the reference is good only as long as the fixture lives.
    template <class Provider> Provider& Load() {
        auto& provider = context.Get<Provider>();
        provider.Initialize();
        return provider;
    }
};

} // namespace

// Initialize fails twice, first without a table and then on an unknown name, and the same provider
// must still succeed at the third attempt.
TEST_F(SettingsTables, AProviderIsReadyOnlyWithItsTable) {
    auto& constants = context.Get<IConstantsProvider>();
    EXPECT_EQ(ErrorOf([&] { constants.Initialize(); }), "No resource with path Data\\constants exists");
    EXPECT_FALSE(constants.IsReady());
    Table("constants", "key,value\nsky,blue\n");
    EXPECT_EQ(ErrorOf([&] { constants.Initialize(); }),
              "constants.csv:2: there is no constant \"sky\" (value)");
    // A dash reads as 0, a cell with a line break as a list of two, and the decimal comma in 1,5
    // as 1.5. The count of daily quests is not in the table and keeps its default of 4.
    Table("constants", "key,value\nmax_subscription_duration_days,-\npower_max,\nfinish_level_seed,"
                       "\"a\nb\"\npower_speed,\"1,5\"\n");
    bool told = false;
    // Subscribed before the successful attempt, so that the change to ready is heard.
    const auto hearing = constants.IsReadyChangesStream().Subscribe([&](bool ready) { told = ready; });
    constants.Initialize();
    EXPECT_TRUE(told && constants.IsReady());
    EXPECT_EQ(constants.Get().MaxSubsDuration, 0);
    EXPECT_EQ(constants.Get().PowerSpeed, 1.5f);
    EXPECT_EQ(constants.Get().FinishLevelSeed, (std::vector<std::string>{"a", "b"}));
    EXPECT_EQ(constants.Get().DailyQuestsMainTypeCount, 4);
    EXPECT_EQ(ErrorOf([&] { constants.Update(); }), "Reserved.");
}

// The second attempt must fail for the same reason as the first. Had day 1 been kept from the
// failed reading, it would now be called a duplicate itself. The repaired table skips day 2, which
// the provider accepts.
TEST_F(SettingsTables, ABrokenTableCanBeReadAgain) {
    Table("calendar_rewards", "day,rewards\n1,a\n2,b\n2,c\n");
    auto& calendar = context.Get<ICalendarRewardSettingsProvider>();
    const std::string reason = ErrorOf([&] { calendar.Initialize(); });
    EXPECT_EQ(reason, "calendar_rewards.csv:4: day 2 stands here twice (day)");
    EXPECT_EQ(ErrorOf([&] { calendar.Initialize(); }), reason);
    Table("calendar_rewards", "day,rewards\n1,a\n3,b\n");
    calendar.Initialize();
    EXPECT_EQ(calendar.GetSettings().size(), 2u);
}

// The row nap ends before its type and the row spring before its subscription, so both show the
// default value.
TEST_F(SettingsTables, ColumnsThatARowLacksKeepTheirDefaults) {
    Table("Daily/quest_marks", "");
    Table("Daily/quest_aims", "aim,heal,t,-,-,-,-,3\n");
    Table("Daily/quests", "nap,-,t,t,-,-,aim,-,-,-,true,-,true,-,-,-\n");
    Table("Daily/daily_quests", "name,type\nnap\n");
    EXPECT_EQ(Load<IDailyQuestSettingsProvider>().GetSetting("nap")->Type, DailyQuestType::MAIN);
    Table("Seasons/season_rewards_preview", "season,subscription\nspring\n");
    const auto* spring = Load<ISeasonRewardPreviewSettingsProvider>().GetSettingsBySeasonName("spring");
    EXPECT_EQ(spring->at(0)->SeasonSubsViewType, SeasonSubsViewType::GOLD);
}

// Each step adds the progress to the cost, and the cap holds for each currency by itself. After 2
// steps coins are 10 + 2 * 5 = 20; after 9 they would be 55 and stop at 22. Gems start from
// nothing and have no cap, so they reach 9.
TEST_F(SettingsTables, ShopPricesRiseUpToTheirCap) {
    Table("shop_items", "id,name,picture,grey,cost,progress,-,-,most,stars,max_stars,unlocks,tap,cap\n"
                        "rising,x,-,-,coins:10,\"coins:5\ngems:1\",-,-,coins:22,0,0,-,-,3-6\n"
                        "short,x\n");
    const auto& items = Load<IShopItemSettingsProvider>().Settings();
    const ShopItemSettings& rising = *items.Find("rising");
    const auto price = [&](int count) {
        return StuffBase::ToString(ToStuffList(rising.GetCostWithProgress(count)));
    };
    EXPECT_EQ(price(2), "money:COINS:20 | money:GEMS:2 | ");
    EXPECT_EQ(price(9), "money:COINS:22 | money:GEMS:9 | ");
    std::set<int> caps;
    // The upper end of 3-6 is excluded. With 200 draws it is next to impossible to miss one of
    // three values that are about equally likely.
    for (int i = 0; i < 200; ++i)
        caps.insert(rising.GetBuyCap());
    EXPECT_EQ(caps, (std::set{3, 4, 5}));
    EXPECT_EQ(items.Find("short")->GetBuyCap(), 0);
}

// Tags add up from level to level within a model: level 1 of A has x, level 2 adds y without
// doubling x, and level 3, whose row ends early, keeps both. The row of B in between must not mix
// in its z. The level for y is 2, the lowest that has it.
TEST_F(SettingsTables, AutomergersKeepWhatTheyLearnt) {
    Table(
        "automerger_levels",
        "model\nA,1,Common,x,5,a_1,-,1,1\nB,1,Rare,z,5,b_1,-,1,1\nA,2,Epic,\"y\nx\",9,a_2,-,2,1\nA,3,Epic\n");
    const auto& levels = Load<IAutomergerLevelSettingsProvider>();
    const auto& rows = *levels.GetSettingsByModel("A");
    EXPECT_EQ(rows.at(1)->ItemsToMergeTags, (std::vector<std::string>{"x", "y"}));
    EXPECT_EQ(rows.at(2)->ItemsToMergeTags, (std::vector<std::string>{"x", "y"}));
    EXPECT_EQ(levels.GetLevelByTags("A", {"y"}), 2);
    EXPECT_THROW(levels.GetLevelByTags("A", {"z"}), std::out_of_range);
    EXPECT_EQ(levels.GetSettingsByModel("C"), nullptr);
}

// The gift moves on with each full hour and starts over at the end of its list: hours 0 to 3 give
// x, y, z and x again. A product without gifts has the index -1.
TEST_F(SettingsTables, GiftsOfProductsChangeByTheHour) {
    struct Hour final : ServerClock {
        std::int64_t hours = 0;
        ServerTime Now() const override { return ServerTime::FromUnixSeconds(hours * 3600 + 5); }
    };
    // The context owns the clock. The reference stays with the test, so that it can turn the hours
    // while the settings read them.
    auto& clock = static_cast<Hour&>(context.Bind<ServerClock>(std::make_unique<Hour>()));
    const std::string rest = ",-,-,cons,0,true,true,0,-\n";
    Table("presets",
          "id\n7,a,-,-,1,USD,-,\"x\ny\nz\"" + rest + "8,b,-,-,1,USD,-,-" + rest + "x,c,-,-,1,USD,-,-" + rest);
    Load<IIAPSettingsProvider>();
    const IAPSettings& preset = *FindIAPSettings(7);
    std::string gifts;
    for (clock.hours = 0; clock.hours < 4; ++clock.hours)
        gifts += preset.GetCurrentRewardId();
    EXPECT_EQ(gifts, "xyzx");
    EXPECT_EQ(FindIAPSettings(8)->GetCurrentRewardIndex(), -1);
    EXPECT_TRUE(Logged("Empty shop preset name"));
}

} // namespace Purrfold
