// What a tap gives, and what the reports hear of it.
#include "board/BoardTest.h"

namespace Purrfold {

namespace {

TEST_F(BoardTest, GemsAreReportedWhenThePlayerHasThem) {
    level = "Camp";
    Play({"gem_1 gem_1 coin_1"});
    const auto countReports = [&] { return std::ranges::count(reports.events, "[rewards]gems_recived"); };
    const int most = 1000;
    player.Money->AddMoneyValue(MoneyName::GEMS, most);
    EXPECT_EQ(world->items.Tap(ItemAt({0, 0})), TapResult::Refused);
    EXPECT_EQ(countReports(), 0) << "nothing fitted into the purse";

    ASSERT_TRUE(player.Money->TakeMoney({StuffMoney(MoneyName::GEMS, 10)}).empty());
    const ItemId gem = ItemAt({0, 0});
    EXPECT_EQ(world->items.Tap(gem), TapResult::RewardGiven);
    EXPECT_EQ(world->items.Tap(gem), TapResult::Refused) << "it is gone";
    world->items.Tap(ItemAt({2, 0}));
    EXPECT_EQ(countReports(), 1);
    EXPECT_EQ(player.Money->GetMoneyValue(MoneyName::GEMS), most - 9);
}

} // namespace

} // namespace Purrfold
