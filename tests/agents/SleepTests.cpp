// Sleep on a clock that is set.
#include "agents/AgentsTest.h"

using namespace Purrfold;

namespace {

TEST_F(AgentsTest, ASleeperWakesAlthoughTheClockWasSetBack) {
    Settle({"house_2 . .", ". . ."}); // 210 seconds
    AddCat("tabby_1", {1, 1}).state->SetStamina(0);
    ASSERT_TRUE(LiveUntil([&] { return agents->cats.NotSleepingCatsCount() == 0; }));
    Wait(-30 * 86'400);
    Live(0.1);
    Wait(200);
    Live(0.1);
    EXPECT_EQ(agents->cats.NotSleepingCatsCount(), 0) << "it sleeps as long as ever";
    Wait(15);
    Live(1.1);
    EXPECT_EQ(agents->cats.NotSleepingCatsCount(), 1);
}

} // namespace
