/*
 * Checks that a lesson owed to the player waits until he stops tapping, and that the debt is
 * cleared only after he had time to read.
 */
#include "ui/UiPlay.h"

#include "data/formats/StuffParser.h"
#include "state/debts/Debts.h"
#include "ui/windows/HintWindow.h"

namespace Purrfold {

TEST(Lessons, WaitUntilThePlayerRestsAndAreOwedUntilTheyWereRead) {
    UiPlay play("Camp");
    const auto isOpen = [&] { return play.Open(HintWindow::Id) != nullptr; };
    const Vec2 ground{640, 360};
    play.Tap(ground);
    Owe({StuffParser::Parse("hint:hint_home_tent_title:hint_home_tent:house_1")});
    // A tap every two seconds keeps him busy, so the lesson must hold back each time.
    for (int tap = 0; tap < 5; ++tap) {
        play.Play(2);
        EXPECT_FALSE(isOpen()) << tap;
        play.Tap(ground);
    }
    EXPECT_EQ(Player().OwedToCamp.size(), 1u) << "nobody loses it who leaves now";
    // Bounded, so a lesson that never opens fails the check below instead of hanging the test.
    for (int frame = 0; frame < 200 && !isOpen(); ++frame)
        play.Frame();
    play.Frame(5); // its picture takes so long
    play.Tap(ground);
    EXPECT_TRUE(isOpen()) << "he has just begun to read";
    EXPECT_EQ(Player().OwedToCamp.size(), 1u) << "nor who leaves now";
    play.Play(3);
    play.Tap(ground);
    play.Play(6);
    EXPECT_FALSE(isOpen()) << "once is enough";
    EXPECT_TRUE(Player().OwedToCamp.empty());
}

} // namespace Purrfold
