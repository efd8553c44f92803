/*
 * Checks that a sale takes its price and hands over its goods together, or does neither. Every
 * test gives Sell a price, a name and a callback that says whether the goods were handed over,
 * then compares the answer with what is left in a wallet that starts with 100 coins and 5 gems.
 * Completed sales are also followed through the spending reports, which the fixture catches in
 * place of the base's listener.
 */
#include "state/money/Sale.h"

#include "state/StateTest.h"
#include "state/outside/ProgressSaver.h"
#include "state/settings/SettingsPreset.h"

namespace Purrfold {

namespace {

struct SaleReports final : IGameLogging {
    std::vector<std::string> spent;
    void OnAnyEvent(std::string_view name, const LogValues& values) override {
        const auto text = [&](const char* value) { return std::get<std::string>(values.at(value)); };
        if (name == "balance_spend") spent.push_back(text("resource_spent") + " " + text("type"));
    }
};

struct SaleTest : StateTest {
    SaleReports sales;
    MoneyState& wallet;
    const MoneyList price{StuffMoney(MoneyName::COINS, 10), StuffMoney(MoneyName::GEMS, 2)};

    SaleTest()
        : wallet(*NewPlayer().Money) {
        context.Lend<IGameLogging>(&sales);
        Own(100, 5);
    }
    void Own(int coins, int gems) const {
        wallet.SetMoneyValue(MoneyName::COINS, coins);
        wallet.SetMoneyValue(MoneyName::GEMS, gems);
    }
    std::string Left() const {
        return std::to_string(wallet.GetMoneyValue(MoneyName::COINS)) + " " +
               std::to_string(wallet.GetMoneyValue(MoneyName::GEMS));
    }
};

} // namespace

TEST_F(SaleTest, PriceAndGoodsChangeHandsTogetherOrNotAtAll) {
    const auto refuse = [] { return false; };
    const auto fail = []() -> bool { throw std::runtime_error("no room"); };
    const auto neverAsked = []() -> bool { throw std::logic_error("nothing may be handed over"); };
    EXPECT_EQ(Sell({price, "hat", refuse}), SaleAnswer::NotHandedOver);
    EXPECT_EQ(Sell({price, "hat", fail}), SaleAnswer::NotHandedOver);
    EXPECT_TRUE(Logged("hat: no room"));
    EXPECT_EQ(Left(), "100 5");
    // The callback already sees 100 - 10 coins and 5 - 2 gems: the price leaves first and comes
    // back if the goods are refused.
    EXPECT_EQ(Sell({price, "hat", [&] { return Left() == "90 3"; }}), SaleAnswer::Sold);
    EXPECT_EQ(Left(), "90 3");
    Own(100, 1);
    EXPECT_EQ(Sell({price, "hat", neverAsked}), SaleAnswer::MoneyMissing);
    // The wallet is still a gem short, so GemsLocked also shows that the lock is asked before the
    // money.
    SettingsPreset::GameSettings().purchases = false;
    EXPECT_EQ(Sell({price, "hat", neverAsked}), SaleAnswer::GemsLocked);
    EXPECT_EQ(Left(), "100 1");
    EXPECT_EQ(Sell({{price[0]}, "hat", [] { return true; }}), SaleAnswer::Sold) << "coins are never locked";
    EXPECT_EQ(sales.spent, (std::vector<std::string>{"10:0:2:0 hat", "10:0:0:0 hat"}));
}

TEST_F(SaleTest, ASecondTapPaysNothing) {
    bool isOpen = false;
    // exchange returns the old value: false on the first call, which hands the door over, and true
    // on the second, which refuses.
    const Sale door{price, "door", [&] { return !std::exchange(isOpen, true); }};
    EXPECT_EQ(Sell(door), SaleAnswer::Sold);
    EXPECT_EQ(Sell(door), SaleAnswer::NotHandedOver);
    EXPECT_EQ(Left(), "90 3");
}

TEST_F(SaleTest, APriceWithARandomPartIsTakenAsItWasShown) {
    const MoneyList shown = FixPrice({StuffMoney(MoneyName::COINS, IntRange{1, 50})});
    const int asked = shown[0].GetCount();
    EXPECT_EQ(Sell({shown, "hat", [] { return true; }}), SaleAnswer::Sold);
    EXPECT_EQ(wallet.GetMoneyValue(MoneyName::COINS), 100 - asked);
}

// The purse holds 1000 gems.
TEST_F(SaleTest, WhatAFullPurseCouldNotHoldFindsRoomAndAFailedSaleTakesNothingOfIt) {
    Own(100, 1000);
    // Paying 2 gems leaves 998, so the one added by the callback fits and 999 remain.
    EXPECT_EQ(Sell({{price[1]},
                    "swap",
                    [&] {
                        EXPECT_TRUE(wallet.AddMoneyValue(MoneyName::GEMS, 1));
                        return true;
                    }}),
              SaleAnswer::Sold);
    EXPECT_EQ(Left(), "100 999");
    wallet.SetMoneyValue(MoneyName::GEMS, 1500, MoneyCap::Ignored); // paid for
    // Giving the 2 gems back under the cap of 1000 would lose 500; the purse must return to
    // exactly 1500.
    EXPECT_EQ(Sell({{price[1]}, "hat", [] { return false; }}), SaleAnswer::NotHandedOver);
    EXPECT_EQ(Left(), "100 1500");
}

} // namespace Purrfold
