/*
 * Plays out the ways a player gets more moves or fish: by paying gems or by finishing a quest.
 * Each test sets the wallet, points or power directly, then taps through the real windows and
 * compares the balance before and after the answer. Game time is played between taps so that
 * windows can open and close before the next one is looked for.
 */
#include "app/RoadGame.h"
#include "framework/windows/WindowManager.h"
#include "quests/QuestEnding.h"
#include "screens/level/PowerWindow.h"
#include "state/settings/SettingsPreset.h"

namespace Purrfold {

// Whoever can't pay hears why, and where the missing gems are to be had.
TEST(MoreMovesTest, ALostLevelGoesOnForGems) {
    RoadGame game;
    game.Start("level_5");
    // Hints come one after another, so they are tapped away until none is found.
    while (game.Find("HintWindow")) {
        game.Tap("HintWindow");
        game.Play(3.2);
    }
    World& world = *World::Find();
    MoneyState& wallet = *Player().Money;
    // One gem short of the price of 10.
    wallet.SetMoneyValue(MoneyName::GEMS, 9);
    world.levelState.SetMergePoints(0);
    world.player.FailLevel();
    game.Play(1.2);
    // Taps the offer, notes whether the expected window came, then closes it with Escape so that
    // the next call starts from the lost window again.
    const auto ask = [&](const char* answer) {
        game.Tap("LevelFailedWindow/Window/Buttons/Moves");
        game.Play(1);
        const bool isTold = game.Find(answer) != nullptr;
        game.Press(Key::Escape);
        game.Play(1.5);
        return isTold;
    };
    EXPECT_TRUE(ask("NoMoneyWindow"));
    wallet.SetMoneyValue(MoneyName::GEMS, 10);
    // There are enough gems now, but spending is switched off, which must bring a different window
    // and leave all 10 in place. The setting is turned back on before the real purchase.
    SettingsPreset::GameSettings().purchases = false;
    EXPECT_TRUE(ask("CannotSpendGemsInfoWindow"));
    EXPECT_EQ(wallet.GetMoneyValue(MoneyName::GEMS), 10);
    SettingsPreset::GameSettings().purchases = true;
    game.Tap("LevelFailedWindow/Window/Buttons/Moves");
    game.Play(1);
    EXPECT_EQ(wallet.GetMoneyValue(MoneyName::GEMS), 10) << "it asks first";
    game.Tap("MessageWindow/Window/Buttons/Yes");
    game.Play(1.5);
    EXPECT_FALSE(game.Find("LevelFailedWindow"));
    // The 10 gems are gone, and the points went from 0 to 15.
    EXPECT_EQ(wallet.GetMoneyValue(MoneyName::GEMS), 0);
    EXPECT_EQ(world.levelState.MergePoints(), 15);
    EXPECT_FALSE(world.levelState.IsFailed);
}

// Runs once with only the lost window open and once with the question about paying on top of it.
// In both cases the quest's 15 points must close every window and make the level active again.
TEST(MoreMovesTest, ThoseThatAQuestPaysBehindTheLostWindowLetHimPlayOn) {
    for (const bool isAskedToPay : {false, true}) {
        RoadGame game;
        game.Start("level_9");
        game.ReadHints();
        for (Window* window : Service<IWindowManager>().GetWindows())
            window->Close(Immediately::Yes);
        game.Play(1);
        LevelJState& board = World::Find()->levelState;
        // Running out of points loses the level by itself once time is played; FailLevel isn't
        // called here.
        board.SetMergePoints(0);
        game.Play(3);
        ASSERT_TRUE(game.Find("LevelFailedWindow"));
        if (isAskedToPay) game.Tap("LevelFailedWindow/Window/Buttons/Moves");
        game.Play(1);
        // The result of the search is used unchecked, so level_9 must have a quest of this name.
        QuestEnding::Finish(*std::ranges::find(board.Quests, "level_9_2", &QuestState::Name));
        game.Play(3);
        EXPECT_EQ(board.MergePoints(), 15);
        EXPECT_FALSE(board.IsFailed);
        EXPECT_EQ(Player().CurrentLevel()->Status, LevelProgressStatus::ACTIVE);
        EXPECT_TRUE(Service<IWindowManager>().GetWindows().empty()) << isAskedToPay;
        // Losing again must still offer moves for gems: those paid by the quest don't use up the
        // offer.
        board.SetMergePoints(0);
        game.Play(3);
        EXPECT_TRUE(game.Find("LevelFailedWindow/Window/Buttons/Moves")) << "he may still buy some";
    }
}

// Answering No must cost nothing and leave the first window open, since Buy is tapped there again.
// Yes fills the power from 0 to 20 at two gems each, so 100 - 40 = 60 remain.
TEST(MoreMovesTest, FishForGemsAreAskedForFirst) {
    RoadGame game;
    game.Start("Camp");
    MoneyState& wallet = *Player().Money;
    wallet.SetMoneyValue(MoneyName::GEMS, 100);
    Player().SetPower(0);
    Service<IWindowManager>().Show<SuggestIncreasePowerToMaxWindow>();
    game.Play(1);
    game.Tap("SuggestIncreasePowerToMaxWindow/Window/Buttons/Buy");
    game.Play(1);
    game.SavePicture("fish_question");
    EXPECT_EQ(wallet.GetMoneyValue(MoneyName::GEMS), 100);
    game.Tap("MessageWindow/Window/Buttons/No");
    game.Play(1);
    EXPECT_EQ(wallet.GetMoneyValue(MoneyName::GEMS), 100);
    game.Tap("SuggestIncreasePowerToMaxWindow/Window/Buttons/Buy");
    game.Play(1);
    game.Tap("MessageWindow/Window/Buttons/Yes");
    game.Play(1);
    EXPECT_EQ(wallet.GetMoneyValue(MoneyName::GEMS), 60); // two for each of 20
    EXPECT_EQ(Player().Power(), 20);
}

} // namespace Purrfold
