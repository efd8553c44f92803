/*
 * Checks the wallet's arithmetic and the caps that limit it. MoneyTest takes the wallet of a new
 * player and tries adding, paying from a price list, and earning while another addition is still
 * running. Caps come from MaxMoney, which starts from a base value and is raised by items on the
 * camp's board or by active boosters, so the later tests change those sources and read the cap
 * again. BoosterTest also moves time forward to let boosters run out.
 */
#include "data/formats/StuffKinds.h"
#include "events/LiveTest.h"
#include "state/board/LevelJState.h"
#include "state/player/BoosterStateList.h"

#include <limits>

using namespace Purrfold;

namespace {

constexpr int most = std::numeric_limits<int>::max();

struct MoneyTest : StateTest {
    MoneyState& wallet = *NewPlayer().Money;
    int Coins() const { return wallet.GetMoneyValue(MoneyName::COINS); }
    int Stars() const { return wallet.GetMoneyValue(MoneyName::STARS); }
};

TEST_F(MoneyTest, AmountsStayBetweenNothingAndTheirCap) {
    struct Case {
        MoneyName name;
        int before;
        std::int64_t delta;
        int after;
    };
    // Coins have a cap of 100 here: 90 + 30 stops at 100, and 90 - 100 stops at 0. Stars can reach
    // the largest int, so 1 + most, which no int can hold, must stop there.
    const Case cases[] = {
        {MoneyName::COINS, 90, 30, 100}, {MoneyName::COINS, 90, -100, 0},
        {MoneyName::COINS, 100, 1, 100}, {MoneyName::STARS, most, 1, most}, // no cap
        {MoneyName::STARS, 5, -5, 0},    {MoneyName::STARS, 1, most, most},
    };
    for (const Case& c : cases) {
        wallet.SetMoneyValue(c.name, c.before);
        wallet.AddMoneyValue(c.name, c.delta);
        EXPECT_EQ(wallet.GetMoneyValue(c.name), c.after) << c.before << " + " << c.delta;
    }
}

TEST_F(MoneyTest, APriceListIsPaidWholeOrNotAtAll) {
    struct Case {
        MoneyList prices;
        int coinsLeft, gemsLeft;
        std::string missing;
    };
    using enum MoneyName;
    // Prices of one currency are added up before the check: 50 + 60 coins against 100 leaves 10
    // missing, and nothing is taken. In the last case three times most exceeds an int, and the
    // shortfall stops at its lowest value.
    const Case cases[] = {
        {{}, 100, 20, ""},
        {{StuffMoney(COINS, 50), StuffMoney(GEMS, 10)}, 50, 10, ""},
        {{StuffMoney(COINS, 50), StuffMoney(COINS, 50)}, 0, 20, ""},
        {{StuffMoney(COINS, 50), StuffMoney(COINS, 60)}, 100, 20, "money:COINS:-10"},
        {{StuffMoney(COINS, 110), StuffMoney(GEMS, 10)}, 100, 20, "money:COINS:-10"},
        {{StuffMoney(COINS, most), StuffMoney(COINS, most), StuffMoney(COINS, most)},
         100,
         20,
         "money:COINS:-2147483648"},
    };
    for (const Case& c : cases) {
        wallet.SetMoneyValue(COINS, 100);
        wallet.SetMoneyValue(GEMS, 20);
        EXPECT_EQ(wallet.HasMoney(c.prices), c.missing.empty());
        std::string missing;
        for (const StuffMoney& one : wallet.TakeMoney(c.prices))
            missing += one.ToString();
        EXPECT_EQ(missing, c.missing);
        EXPECT_EQ(Coins(), c.coinsLeft);
        EXPECT_EQ(wallet.GetMoneyValue(GEMS), c.gemsLeft);
    }
}

TEST_F(MoneyTest, AQuestThatPaysAtThatMomentIsNotOverwritten) {
    wallet.SetMoneyValue(MoneyName::STARS, 0);
    // Called from inside AddMoneyValue. A total worked out before this call and stored after it
    // would lose the 100 added here.
    reports.onAim = [&](std::string_view) {
        reports.onAim = nullptr;
        wallet.AddMoneyValue(MoneyName::STARS, 100);
    };
    wallet.AddMoneyValue(MoneyName::STARS, 5);
    EXPECT_EQ(Stars(), 105);
}

TEST_F(MoneyTest, ItemsInTheCampRaiseTheCapAndAreForgottenWithTheirBoard) {
    constexpr int bonus = 200;
    Table("items", "header\nbank,-,-,-,yarn,-,1,Common,1x1,-,-,-,-,-,-,-,-,-,-,-,-,-,-,-,-,-,-,-,-,-,-,-,-,-,"
                   "-,-,-,coins:200\n");
    auto camp = std::make_unique<LevelJState>();
    Service<Location>().LevelState = camp.get();
    auto& caps = MaxMoney::Instance();
    caps.Listen(*camp);
    // The table gives bank coins:200, so registering it lifts the cap from 100 to 300 through the
    // listener set up just before.
    StateFactory::RegisterState(std::make_shared<ItemState>("bank", 1, 0, 0), camp->Items);
    EXPECT_EQ(caps.Get(MoneyName::COINS), 100 + bonus) << errors;
    wallet.SetMoneyValue(MoneyName::COINS, 100 + bonus);
    camp->Items.begin()->second->ProceedRemove();
    EXPECT_EQ(caps.Get(MoneyName::COINS), 100);
    EXPECT_TRUE(camp->Items.IsEmpty());

    // Above a lowered cap money can be spent, not earned.
    wallet.AddMoneyValue(MoneyName::COINS, -1);
    EXPECT_EQ(Coins(), 99 + bonus);
    wallet.AddMoneyValue(MoneyName::COINS, 1000);
    EXPECT_EQ(Coins(), 99 + bonus);
    // The board is destroyed at the end of this test, so the listener and the raw pointer to it
    // have to go first.
    caps.StopListening();
    Service<Location>().LevelState = nullptr;
}

struct BoosterTest : LiveTest {
    BoosterTest() {
        MoveTo(Date(5, 5));
        Table("boosters",
              "id,kind,source,percent,seconds,date\nrich,PLAYER_MAX_MONEY,NONE,50,3600,\n"
              "a,PLAYER_POWER,NONE,10,7200,\nb,PLAYER_POWER,NONE,15.5,7200,\nold,CAT_SPEED,SEASON,20,0,\n");
    }
};

TEST_F(BoosterTest, BoostersRaiseCapsUntilTheirTimeIsOver) {
    Table("player", "m,x,c,p,s,a,b,c,d\n-,coins:5,0,0,0,true,true,true,true\n");
    PlayerJState& player = NewPlayer();
    player.Init();
    auto& sums = Service<BoosterSums>();
    int told = 0;
    const auto listening_ = sums.ChangeEvent.Connect([&] { ++told; });
    player.BoosterStates.Add(StuffBooster("rich"));
    EXPECT_EQ(told, 1);
    EXPECT_EQ(MaxMoney::Instance().Get(MoneyName::COINS), 8); // 7.5, to the even number
    Pass(3600);
    EXPECT_EQ(MaxMoney::Instance().Get(MoneyName::COINS), 8);
    // The 3600 seconds are counted to the end: the booster still works at 3600 and is over at
    // 3601.
    Pass(1);
    EXPECT_EQ(MaxMoney::Instance().Get(MoneyName::COINS), 5) << "by itself";
    player.BoosterStates.Add(StuffBooster("a"));
    player.BoosterStates.Add(StuffBooster("b"));
    EXPECT_EQ(player.BoosterStates.Count(), 2u);
    EXPECT_EQ(MaxMoney::Instance().Get(MoneyName::COINS), 5);
    // Boosters of one kind add up, 10 + 15.5 = 25.5; the percent is rounded to 26, but the
    // multiplier keeps the fraction.
    EXPECT_EQ(sums.GetPercent(BoosterName::PLAYER_POWER), 26);
    EXPECT_FLOAT_EQ(sums.GetMultiplier(BoosterName::PLAYER_POWER), 1.255f);
    player.BoosterStates.Add(BoosterState{"old", {}});     // of no season
    player.BoosterStates.Add(BoosterState{"gone", Now()}); // of no table
    EXPECT_EQ(player.BoosterStates.Count(), 2u);
}

} // namespace
