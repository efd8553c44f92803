#include "data/DataTest.h"

#include "data/catalogue/EventsLoader.h"
#include "data/catalogue/GoodsLoader.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/catalogue/SeasonQuestLoader.h"
#include "data/catalogue/SeasonsLoader.h"
#include "data/settings/AllSettings.h"
#include "data/settings/IAPSettingsProvider.h"
#include "data/settings/StoreProducts.h"

namespace Purrfold {

namespace {

// Time stands still until a test moves it, so a limit can be hit to the second.
struct Calendar final : ServerClock {
    ServerTime now;
    ServerTime Now() const override { return now; }
};
struct Player final : PlayerFigures {
    int stars = 10, catPower = 10, bought = 0;
    int StarCount() const override { return stars; }
    int CatPower() const override { return catPower; }
    int PresetCounter(std::string_view) const override { return bought; }
};
// Knows the one product "gold" and gives null for any other id.
struct Store final : StoreProducts {
    StoreProduct product{"gold", "4,99 €"};
    const StoreProduct* Find(std::string_view id) const override {
        return id == product.Id ? &product : nullptr;
    }
};

struct Sales : DataTest {
    // The context owns the clock and the figures; these references let a test change what the
    // loaded data will see. The casts hold because the bound objects are of just these types. As
    // members, both are bound before the constructor body runs.
    Calendar& calendar = static_cast<Calendar&>(context.Bind<ServerClock>(std::make_unique<Calendar>()));
    Player& player = static_cast<Player&>(context.Bind<PlayerFigures>(std::make_unique<Player>()));

    Sales() {
        BindSettings(context);
        ItemTables({});
        // The reward x in the first row doesn't exist. The third row has a word for its id and a
        // dash for active, and it is not among the loaded presets.
        Table(
            "presets",
            "id,store,text,view,price,currency,money,rewards,tape,sticker,type,days,shop,active,limit,other\n"
            "1,gold,-,-,3.5,USD,coins:5,\"a\nx\nb\",-,-,subs,30,true,true,2,-\n"
            "2,silver,-,-,4.99,USD,-,-,-,-,cons,0,true,true,0,-\n"
            "oops,off,-,-,1,USD,-,-,-,-,cons,0,true,-,0,-\n");
        Table("rewards", "@,name,method,stuff,end\n@,a,instant,star:1,-\n@,b,instant,star:2,-\n");
    }
    void Go(std::string_view moment) {
        // The result is used without a look at whether parsing worked, so the moment must be
        // written as time, then day: "10:30:00 5.3.2024".
        calendar.now = *DateTimeParser::TryParse(moment, DateTimeParser::TimeAndDay);
    }
};

} // namespace

TEST_F(Sales, EventsComeAndGo) {
    Table("events",
          "name\n"
          "fair,level,8.5.2024,15.5.2024,1.5.2024,10,5,-,-,-,-,-,1,\"10:a\n30:b\n60:a\",10:a,-,-,-,-,-,-\n"
          "late,level,8.7.2024,-,1.7.2024,0,0,-,-,-,-,-,1,-,-,-,-,-,-,-,-\n");
    const EventData& fair = *EventsLoader::Instance().Get("fair");
    // Announced, available, within its life, only stars missing.
    const auto states = [&] {
        // Puts the four answers into one word, so a single comparison also shows that the other
        // states are off.
        return std::string(fair.IsAnnounced() ? "N" : "-") + (fair.IsAvailable() ? "A" : "-") +
               (fair.WithinLifeTime() ? "L" : "-") + (fair.OnlyNeedStars() ? "S" : "-");
    };
    Go("23:59:59 30.4.2024");
    EXPECT_EQ(states(), "----");
    EXPECT_EQ(EventsLoader::Instance().GetNextEvent(), &fair);
    Go("23:59:59 7.5.2024");
    // Its life begins with the announcement on 1.5., a week before it becomes available.
    EXPECT_EQ(states(), "N-L-");
    EXPECT_EQ(EventsLoader::Instance().GetNextEvent()->Name, "late");
    Go("00:00:00 8.5.2024");
    EXPECT_EQ(states(), "-AL-");
    player.stars = 9;
    // One star too few ends availability and life alike, and only the fourth answer tells why.
    EXPECT_EQ(states(), "---S");
    Go("00:00:00 15.5.2024");
    // The end date itself no longer counts: at its first second even the missing star doesn't
    // matter.
    EXPECT_EQ(states(), "----");

    using Interval = EventData::Interval;
    EXPECT_EQ(fair.GetRewardIntervalValues(0), (Interval{0, 10, 0}));
    // Rewards stand at 10, 30 and 60. With 45 points, 45 - 30 = 15 are done of the 60 - 30 = 30 up
    // to the next one, which has index 2.
    EXPECT_EQ(fair.GetRewardIntervalValues(45), (Interval{15, 30, 2}));
    EXPECT_EQ(fair.GetRewardIntervalValues(70), (Interval{10, 0, 3}));
    // Past the last reward the length is 0; the part is then 1 instead of a division by zero.
    EXPECT_EQ(fair.GetRewardIntervalValues(70).Part(), 1);
}

TEST_F(Sales, SeasonsOpenTheirQuestsDayByDay) {
    // Comes before the seasons are loaded, as they are later asked for their store products.
    context.Get<IIAPSettingsProvider>().Initialize();
    Table("Seasons/seasons",
          "name\nspring,1.3.2024,1.6.2024,20,5,-,1,2,3,-,-,-,-,-,-,-,10,20\nendless,-,-,0,0,-,1,1,1,-,-,-\n");
    Table("Seasons/quest_marks", "");
    Table("Seasons/quest_aims", "aim,heal,t,-,-,-,-,3\n");
    Table("Seasons/quests", "q1,-,t,t,-,-,aim,a,-,-,-,-,true,-,-,-\nq2,-,t,t,-,-,aim,a,-,-,-,-,true,-,-,-\n");
    Table("Seasons/season_quests", "season\nspring,q1,a,b,a,3\nendless,q2,a,a,a,5\n");
    const SeasonQuestData& quest = *SeasonQuestLoader::Instance().Get("q1");
    Go("00:00:00 4.3.2024");
    // q1 opens 3 days after 1.3., and the exact moment is still too early; one second later it is
    // open.
    EXPECT_FALSE(quest.Quest->Check());
    Go("00:00:01 4.3.2024");
    EXPECT_TRUE(quest.Quest->Check());
    // A season without a start has no date to count its 5 days from, so the quest's date stays
    // "never".
    EXPECT_TRUE(SeasonQuestLoader::Instance().Get("q2")->StartDate.IsNever());

    const SeasonData& spring = *quest.Season;
    EXPECT_TRUE(spring.CanBeAnnounced());
    EXPECT_EQ(SeasonsLoader::Instance().GetAnnounced(), &spring);
    // Raised from 10; until now the season was checked only for being announced.
    player.catPower = 20;
    EXPECT_TRUE(spring.IsAvailable());
    EXPECT_EQ(spring.GetIAPDataByProductId("silver").second, SeasonSubscriptionType::PLATINUM);
    // "off" belongs to the preset that wasn't loaded, so there is no data to point to.
    EXPECT_EQ(spring.GetIAPDataByProductId("off").first, nullptr);
}

TEST_F(Sales, PresetsHavePricesLimitsAndGifts) {
    const PresetData& gold = *PresetsLoader::Instance().Get("gold");
    EXPECT_EQ(PresetsLoader::Instance().Get(1), &gold);
    EXPECT_EQ(PresetsLoader::Instance().GetAll().size(), 2u);
    EXPECT_EQ(gold.Rewards().size(), 2u);
    // Gifts count from 0 among the rewards that exist: x is gone, so 1 is b.
    EXPECT_EQ(StuffBase::ToString(gold.Gift(1)), "star x 2 | ");
    player.bought = 1;
    EXPECT_TRUE(gold.InLimit());
    player.bought = 2;
    // The limit is 2, so a second purchase uses it up.
    EXPECT_FALSE(gold.InLimit());

    // No store is bound yet, so the price comes from the table. Only its end is compared, which
    // leaves the decimal sign open.
    EXPECT_TRUE(PresetsLoader::Instance().Get("silver")->GetPrice().ends_with("99 USD"));
    context.Bind<StoreProducts>(std::make_unique<Store>());
    // Once the store knows the product, its own text replaces the 3.5 USD of the table.
    EXPECT_EQ(gold.GetPrice(), "4,99 €");
}

TEST_F(Sales, GroupsOfferByPriority) {
    Table("offer_groups/offer_groups_conditions_priority", "condition,priority\nlate,5\nfirst,1\nmiddle,3\n");
    Table("offer_groups/offer_groups", "id,content\n"
                                       "g,\"special_offer:a:late\nspecial_offer:b:first\noffers_showcase:c\n"
                                       "offers_showcase:d:middle\"\nempty,special_offer:a:never\n");
    std::string order;
    for (const auto& entry : OfferGroupsLoader::Instance().Get("g")->Content)
        order += entry.EntityId;
    // Lower numbers come first: first is 1, middle 3, late 5. The entry c has no condition and is
    // left out.
    EXPECT_EQ(order, "bda");
    // Its only condition, never, has no priority; the entry falls away, and a group without
    // entries isn't kept.
    EXPECT_EQ(OfferGroupsLoader::Instance().Get("empty"), nullptr);
}

TEST_F(Sales, OffersRunByDate) {
    Table("special_offers",
          "name\nnow,l,d,-,1,3600,10:30:00 5.3.2024,-,0,-,0,-,-\nevent,l,d,-,1,3600,5.3.2024,true,0,-,0,-,-\n"
          "dateless,l,d,-,1,3600,-,-,0,-,0,-,-\n");
    const auto running = [] { return SpecialOfferLoader::Instance().GetStartToDateOfferNames(); };
    Go("10:30:00 5.3.2024");
    // The hour runs from 10:30:00 to 11:30:00 with both ends excluded, so the offer isn't running
    // at its very first second.
    EXPECT_TRUE(running().empty());
    Go("11:29:59 5.3.2024");
    EXPECT_EQ(running(), std::vector<std::string>{"now"});
    Go("11:30:00 5.3.2024");
    EXPECT_TRUE(running().empty());
}

TEST_F(Sales, GoodsLookLikeOtherThingsInTheShop) {
    Table("goods", "name\npack,title,pic,money:coins:5,text,#fff,-\n");
    // The shop gets the goods through the item interface, with name, label, picture and contents
    // taken from the goods row.
    const IShopItemData& pack = GoodsLoader::Instance().Get("pack")->AsShopItem();
    EXPECT_EQ(pack.GetTypeName(), "pack");
    EXPECT_EQ(pack.Label, "title");
    EXPECT_EQ(pack.Type->Image.Name(), "pic");
    EXPECT_EQ(pack.AsStuff->ToString(), "money:COINS:5");
}

TEST_F(Sales, GoodsThatStandForGoodsGiveNothing) {
    Table("goods", "name\nloop,t,-,goods:loop,t,-,-\npack,t,-,money:coins:5,t,-,-\n");
    // Goods that named themselves would have no end when followed. The entry stays but holds null,
    // so its Stuff must be tested before use.
    EXPECT_EQ(GoodsLoader::Instance().Get("loop")->Stuff, nullptr);
    EXPECT_TRUE(Logged("goods.csv:2: goods cannot stand for goods"));
    EXPECT_NE(GoodsLoader::Instance().Get("pack")->Stuff, nullptr);
}

TEST_F(Sales, NicknamesRunOut) {
    Table("names", "name\nMia\nLeo\nMia\n");
    const auto& names = NamesLoader::Instance();
    // Mia stands in the table twice, and both are ruled out once the name is taken. That leaves a
    // single answer, whatever way the name is picked.
    EXPECT_EQ(names.ChooseName({"Mia"}), "Leo");
    EXPECT_EQ(names.ChooseName({"Mia", "Leo"}), std::nullopt);
}

} // namespace Purrfold
