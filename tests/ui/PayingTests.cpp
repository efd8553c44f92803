/*
 * Checks what the player is told when he cannot pay, and where the windows then lead him. The
 * fixture fills the wallet before each test, and tests that follow a button put their own
 * callbacks into Doors to see which one is called.
 */
#include "ui/UiPlay.h"

#include "state/settings/SettingsPreset.h"
#include "ui/Doors.h"
#include "ui/money/MoneyInfoWindow.h"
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
    // Collects the ids, each with a space behind it, before it closes the two windows that a
    // refused sale opens here. The two seconds let them go, so the next call tells only what is
    // new.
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
    const auto buy = [&](const MoneyList& cost) { return Buy({cost, "", [] { return true; }}); };
    EXPECT_EQ(buy(price), SaleAnswer::Sold);
    EXPECT_EQ(Told(), "");
    // Enough coins, but one gem short of the two.
    Own(10, 1);
    EXPECT_EQ(buy(price), SaleAnswer::MoneyMissing);
    EXPECT_EQ(play.TextAt("NoMoneyWindow/Window/Title/Text"), "Short of gems");
    EXPECT_EQ(Told(), "NoMoneyWindow ");
    // The gem is still missing, yet the lock must be the answer that wins.
    SettingsPreset::GameSettings().purchases = false;
    EXPECT_EQ(buy(price), SaleAnswer::GemsLocked) << "more gems would not help";
    EXPECT_EQ(Told(), "CannotSpendGemsInfoWindow ");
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

TEST_F(PayingTest, NobodyIsTakenFromTheIslandThatHePlays) {
    bool hasLeft = false;
    // An island is being played here, so the button only closes the window and must not call this.
    Service<Doors>().map = [&] { hasLeft = true; };
    ShowNoMoney(MoneyName::COINS);
    play.Play(1);
    EXPECT_EQ(play.TextAt("NoMoneyWindow/Window/Buttons/Yes/Text"), "Got it");
    play.Tap("NoMoneyWindow/Window/Buttons/Yes");
    play.Play(1);
    EXPECT_FALSE(hasLeft);
}

TEST_F(PayingTest, APurseTellsItsLimitHoweverHighItIs) {
    // Changes the loaded limits in place; InitBaseValues must come after it for MaxMoney to take
    // them over. The 100 in the bar are the fixture's coins.
    auto& caps = const_cast<MoneyList&>(PlayerLoader::Instance().Get().MaxMoney);
    caps = {StuffMoney(MoneyName::COINS, 1'003'000)};
    MaxMoney::Instance().InitBaseValues();
    ShowMoneyInfo(MoneyName::COINS);
    play.Play(1);
    EXPECT_EQ(play.TextAt("CoinsInfoWindow/Window/Body/Bar/Text"), "100/1003000");
}

} // namespace Purrfold
