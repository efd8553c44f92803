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
    // The purse already holds its 1000 gems, so the tap is refused, and the item must stay for the
    // taps below.
    EXPECT_EQ(world->items.Tap(ItemAt({0, 0})), TapResult::Refused);
    EXPECT_EQ(countReports(), 0) << "nothing fitted into the purse";

    ASSERT_TRUE(player.Money->TakeMoney({StuffMoney(MoneyName::GEMS, 10)}).empty());
    const ItemId gem = ItemAt({0, 0});
    EXPECT_EQ(world->items.Tap(gem), TapResult::RewardGiven);
    EXPECT_EQ(world->items.Tap(gem), TapResult::Refused) << "it is gone";
    // This taps the coin, which must not add to the reports of gems.
    world->items.Tap(ItemAt({2, 0}));
    EXPECT_EQ(countReports(), 1);
    // 1000 - 10 + 1 = 991: one gem came in, although its item was tapped twice after there was
    // room.
    EXPECT_EQ(player.Money->GetMoneyValue(MoneyName::GEMS), most - 9);
}

TEST_F(BoardTest, ASunThatWouldShineInVainIsAskedFor) {
    constexpr auto asks = TapResult::NeedsConfirmation, shines = TapResult::RewardGiven;
    const auto tap = [&](int x, Confirmed confirmed = Confirmed::No) {
        return world->items.Tap(ItemAt({x, 0}), confirmed);
    };
    level = "Camp";
    // The first sun wakes the dead land at x = 5, beyond the gap. That leaves thorns at 6 and
    // clouded land at 7, so the second has to ask.
    Play({"sun_1 sun_1 sun_1 . - d3 s d3c9"});
    EXPECT_EQ(tap(0), shines) << "it reaches land that lies apart";
    EXPECT_EQ(tap(1), asks) << "neither thorns nor what lies below clouds wakes";
    EXPECT_EQ(tap(1, Confirmed::Yes), shines) << "an errand may want it";
    // Fresh dead land in the open gives the third sun something to wake, so it needs no
    // confirmation.
    world->deadLand.Kill({3, 0}, 2);
    EXPECT_EQ(tap(2), shines);
    Close();
    level = "Nursery";
    Play({"sun_1 ."});
    EXPECT_EQ(tap(0), asks);
    Close();
    level = "level_2";
    Play({"sun_1 ."});
    EXPECT_EQ(tap(0), shines) << "points count there";
}

} // namespace

} // namespace Purrfold
