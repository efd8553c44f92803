#include "FestivalGame.h"
#include "state/money/MoneyState.h"

namespace Purrfold {
namespace {

using Day = FestivalGame::Day;

// Each phase as the player sees it: look at them in pictures/festival_*.
TEST(FestivalTest, EachPhaseIsSeenInThreeLanguages) {
    for (const auto& [language, code] : {std::pair("English", "en"), {"Russian", "ru"}, {"Korean", "ko"}}) {
        const auto picture = [code = code](FestivalGame& game, const std::string& phase) {
            game.SavePicture("festival_" + phase + "_" + code);
        };
        FestivalGame game(Day::Announced);
        Service<ITranslateManager>().SetCulture(language);
        ASSERT_TRUE(game.Event());
        game.CloseAll();
        picture(game, "1_camp");
        game.Tap("Event");
        game.Play(2);
        EXPECT_TRUE(game.Open("EventAnnounceWindow"));
        picture(game, "2_announced");
        game.MoveTo(Day::Begun);
        game.Play(3);
        EXPECT_FALSE(game.Open("EventAnnounceWindow"));
        ASSERT_TRUE(game.Open("EventBattlePassWindow"));
        picture(game, "3_pass");
        game.Tap("Book/Play");
        game.Play(2);
        game.Travel();
        ASSERT_TRUE(Service<Location>().IsEvent())
            << Service<Location>().Level() << int(Service<Location>().Scene);
        game.CloseAll();
        game.Play(2);
        game.CloseAll();
        picture(game, "4_island");
        game.Event()->SetProgress(480);
        game.Play(4);
        ASSERT_TRUE(game.Open("EventBattlePassWindow"));
        picture(game, "5_rewards");
        game.CloseAll();
        game.MoveTo(Day::Over);
        game.Play(3);
        game.Travel();
        EXPECT_TRUE(Service<Location>().IsCamp());
        game.CloseAll();
        game.Tap("Event");
        game.Play(2);
        picture(game, "6_missed");
        game.Tap("Book/Close");
        game.Play(2);
        Player().Money->SetMoneyValue(MoneyName::GEMS, 100);
        game.Tap("Buttons/Spin");
        game.Play(2);
        picture(game, "7_spin");
        game.Tap("Buttons/Collect");
        game.Play(2);
        EXPECT_FALSE(game.Event());
    }
}

} // namespace
} // namespace Purrfold
