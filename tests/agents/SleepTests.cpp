// Sleep on a clock that is set.
#include "agents/AgentsTest.h"

using namespace Purrfold;

namespace {

// Checks how long a cat sleeps when the clock jumps, and how a house shares out its beds. The
// first test moves the clock with Wait and follows it with a short Live, in which the agents can
// notice the new time. The second asks CatHouses directly and lets no time pass.
TEST_F(AgentsTest, ASleeperWakesAlthoughTheClockWasSetBack) {
    Settle({"house_2 . .", ". . ."}); // 210 seconds
    AddCat("tabby_1", {1, 1}).state->SetStamina(0);
    ASSERT_TRUE(LiveUntil([&] { return agents->cats.NotSleepingCatsCount() == 0; }));
    Wait(-30 * 86'400);
    Live(0.1);
    // 200 seconds are still short of 210, and the 15 that follow go past it.
    Wait(200);
    Live(0.1);
    EXPECT_EQ(agents->cats.NotSleepingCatsCount(), 0) << "it sleeps as long as ever";
    Wait(15);
    Live(1.1);
    EXPECT_EQ(agents->cats.NotSleepingCatsCount(), 1);
}

TEST_F(AgentsTest, AReservedBedIsKeptForItsCat) {
    Settle({"house_1 . . .", ". . . ."}); // two beds
    CatHouses& houses = agents->houses;
    const CatHouse& house = houses.All().front();
    CatState &first = *AddCat("tabby_1", {1, 1}).state, &second = *AddCat("tabby_1", {2, 1}).state,
             &third = *AddCat("tabby_1", {3, 1}).state;
    EXPECT_TRUE(houses.Reserve(house, first));
    EXPECT_TRUE(houses.Reserve(house, first)) << "it is one bed all the same";
    EXPECT_TRUE(houses.Reserve(house, second));
    EXPECT_FALSE(houses.Reserve(house, third));
    EXPECT_FALSE(houses.AddCat(house, third));
    // Both beds are only reserved, yet no house is offered any more.
    EXPECT_FALSE(houses.GetCatHouse());
    EXPECT_TRUE(houses.CanPutCat(house, first));
    EXPECT_FALSE(houses.CanPutCat(house, third));

    houses.CancelReserve(house, first);
    EXPECT_TRUE(houses.AddCat(house, first));
    agents->cats.RemoveCat(second);
    // One of two beds is taken by the first cat, and the other is free again.
    EXPECT_EQ(house.GetFreeSpots(), 1) << "who has left needs no bed";
}

} // namespace
