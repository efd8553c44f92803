#include "app/RoadGame.h"
#include "engine/files/Preferences.h"

#include "screens/quests/HintHands.h"
#include "state/outside/Location.h"
#include <thread>

namespace Purrfold {
namespace {

struct FirstSteps : RoadGame {
    std::optional<PointedPlace> WatchHand() {
        const HintHand* hand = CurrentScene().FindComponent<HintHand>();
        return hand ? hand->Pointed() : std::nullopt;
    }
    // Waits for the hand and does what it shows.
    bool Follow() {
        constexpr int patience = 30;
        std::optional<PointedPlace> pointed;
        for (int i = 0; i < patience && !pointed; ++i) {
            Play(0.5);
            std::this_thread::sleep_for(std::chrono::milliseconds(5)); // the disk has its own time
            pointed = WatchHand();
        }
        if (!pointed) return false;
        if (Distance(pointed->from, pointed->to) > 10)
            Drag(pointed->from, pointed->to, 10);
        else
            Tap(pointed->from);
        Play(1);
        return true;
    }
    static bool IsWon(const std::string& level) {
        const auto progress = Player().GetLevelByName(level);
        return progress && progress->WasEverSuccessfullyFinished();
    }
};

} // namespace

// From the very first picture, doing nothing but what the hand shows.
TEST(FirstStepsTest, WhoCannotReadWinsTheFirstThreeLevels) {
    FirstSteps game;
    Service<Preferences>().Set("accept_gdpr", std::int64_t(1));
    game.Start();
    int steps = 0;
    while (!FirstSteps::IsWon("level_3") && steps++ < 300) {
        if (game.Follow()) continue;
        game.SavePicture("no_hand");
        FAIL() << "no hand on " << Service<Location>().Level() << " after " << steps << " steps";
    }
    EXPECT_TRUE(FirstSteps::IsWon("level_3"));
}

} // namespace Purrfold
