#include "app/RoadGame.h"
#include "framework/windows/WindowManager.h"
#include "screens/level/PowerWindow.h"
#include "state/settings/SettingsPreset.h"

namespace Purrfold {

// Whoever can't pay hears why, and where the missing gems are to be had.
TEST(MoreMovesTest, ALostLevelGoesOnForGems) {
    RoadGame game;
    game.Start("level_5");
    while (game.Find("HintWindow")) {
        game.Tap("HintWindow");
        game.Play(3.2);
    }
    World& world = *World::Find();
    MoneyState& wallet = *Player().Money;
    wallet.SetMoneyValue(MoneyName::GEMS, 9);
    world.levelState.SetMergePoints(0);
    world.player.FailLevel();
    game.Play(1.2);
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
    EXPECT_EQ(wallet.GetMoneyValue(MoneyName::GEMS), 0);
    EXPECT_EQ(world.levelState.MergePoints(), 15);
    EXPECT_FALSE(world.levelState.IsFailed);
}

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
