#include "ui/UiPlay.h"

#include "state/settings/SettingsPreset.h"
#include "ui/Doors.h"
#include "ui/money/Paying.h"

namespace Purrfold {

namespace {

struct PayingTest : testing::Test {
    UiPlay play;
    const MoneyList price{StuffMoney(MoneyName::COINS, 10), StuffMoney(MoneyName::GEMS, 2)};

    PayingTest() { Own(100, 100); }
    void Own(int coins, int gems) {
        play.Wallet().SetMoneyValue(MoneyName::COINS, coins);
        play.Wallet().SetMoneyValue(MoneyName::GEMS, gems);
    }
    std::string Told() {
        std::string told;
        for (Window* window : Service<IWindowManager>().GetWindows())
            told += window->WindowId() + " ";
        Service<IWindowManager>().CloseAll({"NoMoneyWindow", "CannotSpendGemsInfoWindow"});
        play.Play(2);
        return told;
    }
};

} // namespace

TEST_F(PayingTest, WhatStandsInTheWayIsTold) {
    EXPECT_TRUE(CanPay(price));
    EXPECT_EQ(Told(), "");
    Own(10, 1);
    EXPECT_FALSE(CanPay(price));
    EXPECT_EQ(play.TextAt("NoMoneyWindow/Window/Title/Text"), "Short of gems");
    EXPECT_EQ(Told(), "NoMoneyWindow ");
    SettingsPreset::GameSettings().purchases = false;
    EXPECT_FALSE(CanPay(price));
    EXPECT_EQ(Told(), "NoMoneyWindow ");
    EXPECT_FALSE(CanPay(price, AskFirst::Lock));
    EXPECT_EQ(Told(), "CannotSpendGemsInfoWindow ");
    Own(10, 2);
    EXPECT_FALSE(CanPay(price));
    EXPECT_EQ(Told(), "CannotSpendGemsInfoWindow ");
    EXPECT_TRUE(CanPay({StuffMoney(MoneyName::COINS, 10)})) << "coins are never locked";
}

TEST_F(PayingTest, AFailedDeliveryCostsNothing) {
    const auto pay = [&](auto deliver) {
        auto paying = PayFor(price, deliver);
        play.Frames(5);
        return paying.Result();
    };
    const auto coins = [&] { return play.Wallet().GetMoneyValue(MoneyName::COINS); };
    EXPECT_TRUE(pay([&]() -> Task<bool> {
        EXPECT_EQ(coins(), 90);
        co_return true;
    }));
    EXPECT_EQ(coins(), 90);
    EXPECT_FALSE(pay([]() -> Task<bool> { co_return false; }));
    EXPECT_EQ(coins(), 90);
    Own(5, 100);
    EXPECT_FALSE(pay([]() -> Task<bool> { throw std::logic_error("nothing may be delivered"); }));
    EXPECT_EQ(play.Wallet().GetMoneyValue(MoneyName::GEMS), 100);
}

TEST_F(PayingTest, TheButtonLeadsToWhereItIsToBeHad) {
    auto tabs = ShopTabType::None;
    Service<Doors>().shop = [&](ShopTabType asked) { tabs = asked; };
    ShowNoMoney(MoneyName::CARROTS);
    play.Play(1);
    play.Tap("NoMoneyWindow/Window/Buttons/Yes");
    play.Play(1);
    EXPECT_EQ(int(tabs), 48);
}

} // namespace Purrfold
