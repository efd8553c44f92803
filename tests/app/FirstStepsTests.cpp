#include "app/RoadGame.h"
#include "engine/files/Preferences.h"
#include "engine/time/BackgroundWorker.h"
#include "screens/quests/HintHands.h"
#include "state/outside/Location.h"
#include "state/save/Saves.h"

namespace Purrfold {
namespace {

struct FirstSteps : RoadGame {
    std::optional<PointedPlace> WatchHand() {
        for (const HintHand* hand : CurrentScene().AllComponents<HintHand>())
            if (const auto pointed = hand->Pointed()) return pointed;
        return std::nullopt;
    }
    // Waits for the hand and does what it shows.
    bool Follow() {
        constexpr int patience = 120; // a cat may be busy with what the hand waits for
        std::optional<PointedPlace> pointed;
        for (int i = 0; i < patience && !pointed; ++i) {
            Play(0.5);
            // The game's clock runs ahead of the real one here: half a second would be over before any disk
            // or search of a cat is done.
            Service<Saves>().WaitForDisk();
            Service<BackgroundWorker>().Finish();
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
};

} // namespace

// From the very first picture to the camp, doing nothing but what the hand shows.
TEST(FirstStepsTest, WhoCannotReadFindsHome) {
    FirstSteps game;
    Service<Preferences>().Set("accept_gdpr", std::int64_t(1));
    game.Start();
    for (int steps = 0; !Service<Location>().IsCamp(); ++steps) {
        if (steps < 600 && game.Follow()) continue;
        game.SavePicture("no_hand");
        FAIL() << "on " << Service<Location>().Level() << " after " << steps << " steps";
    }
    for (const char* level : {"level_1", "level_2", "level_3", "level_7"})
        EXPECT_TRUE(Player().GetLevelByName(level)->WasEverSuccessfullyFinished()) << level;
}

} // namespace Purrfold
