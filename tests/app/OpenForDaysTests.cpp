// A game that nobody closes: what a day brings comes to him, too.
#include "RoadGame.h"
#include "data/catalogue/OfferLoaders.h"
#include "state/Clock.h"
#include "state/offers/SpecialOfferStateList.h"

namespace Purrfold {

namespace {

// Days are passed by moving the wall clock under a running game and then playing one second, in
// which the game has to notice the jump. The scene is not loaded again, so what a new day brings
// must come without a restart. Each test compares the player's state before and after such jumps.
struct OpenGame : RoadGame {
    void Pass(std::int64_t seconds) {
        MoveWallClock(double(seconds));
        Play(1);
    }
};

constexpr std::int64_t day = 86400;

} // namespace

TEST(OpenForDays, ASubscriptionPaysEachDayAtHome) {
    OpenGame game;
    game.Start("Camp");
    Player().AddSubscription({"purrfold.daily.gems", 201, 30});
    const int gems = Player().Money->GetMoneyValue(MoneyName::GEMS);
    // A minute more than a day each time, so that the border of the day is surely crossed.
    for (int i = 0; i < 5; ++i)
        game.Pass(day + 60);
    const auto subscription = Player().GetSubscription("purrfold.daily.gems");
    EXPECT_EQ(subscription->DaysUsed, 5);
    EXPECT_EQ(subscription->DaysMissed(), 0);
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::GEMS), gems + 5 * 15);
    // Makes 33 days in all, but the subscription has 30: the gems must stop at 30 * 15 = 450.
    for (int i = 5; i < 33; ++i)
        game.Pass(day + 60);
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::GEMS), gems + 30 * 15) << "not a day more";
}

TEST(OpenForDays, AnOfferBeginsOnItsDate) {
    OpenGame game;
    const SpecialOfferData* next = nullptr;
    // Finds the nearest start that still lies ahead, so the test does not hang on one offer's
    // name.
    for (const SpecialOfferData* offer : SpecialOfferLoader::Instance().GetAll())
        if (offer->DateToStart > Now() && (!next || offer->DateToStart < next->DateToStart)) next = offer;
    ASSERT_TRUE(next);
    // Stops one day before the start, so the pass of a day and a minute below ends 60 seconds
    // after it.
    game.MoveWallClock(double(next->DateToStart.UnixSeconds() - NowSeconds() - day));
    game.Start("Camp");
    const auto isThere = [&] {
        return std::ranges::any_of(*Player().SpecialOffers,
                                   [&](const auto& offer) { return offer->Name == next->Name; });
    };
    EXPECT_FALSE(isThere());
    game.Pass(day + 60);
    EXPECT_TRUE(isThere()) << next->Name;
}

} // namespace Purrfold
