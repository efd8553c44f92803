#include "app/RoadGame.h"
#include "state/outside/GameLogging.h"

namespace Purrfold {
namespace {

struct HeardOnTheRoad final : IGameLogging {
    std::vector<std::string> lines;
    void OnRegistred(std::int64_t) override { lines.push_back("registered"); }
    void SessionStart(std::string_view money) override { lines.push_back("back with " + std::string(money)); }
    void DlgWelcome(std::string_view place) override { lines.push_back("welcome to " + std::string(place)); }
    void FirstStart() override { lines.push_back("starts"); }
    void LoadingScene(std::string_view from, std::string_view to, int) override {
        lines.push_back(std::string(from) + " > " + std::string(to));
    }
    void OnTutorialStepCompleted(int step, int of) override {
        lines.push_back("lesson " + std::to_string(step) + " of " + std::to_string(of));
    }
    void OnUnhandledException(std::string_view message, std::string_view) override {
        lines.push_back("failed: " + std::string(message));
    }
};

TEST(RunReportTest, TellsTheRoadFromPlaceToPlace) {
    HeardOnTheRoad heard;
    RoadGame game;
    game.context.Lend<IGameLogging>(&heard);
    game.Start();
    Service<GameScene>().LoadMap();
    game.Settle();
    EXPECT_EQ(heard.lines, (std::vector<std::string>{"registered", "lesson 1 of 7", " > level_1",
                                                     "welcome to level_1", "starts", "level_1 > Map"}));
    heard.lines.clear();
    LogException("Somewhere", std::runtime_error("a cat on the keyboard"));
    game.Frame();
    ASSERT_EQ(heard.lines.size(), 1u);
    EXPECT_NE(heard.lines[0].find("a cat on the keyboard"), std::string::npos);
    game.context.Lend<IGameLogging>(nullptr);
}

TEST(RunReportTest, NobodyIsIdleWhoTouchesTheScreen) {
    RoadGame game;
    game.Start("Map");
    game.Play(10);
    EXPECT_NEAR(Service<RunTimes>().TimeOfInactivity, 10, 6);
    EXPECT_GE(Service<RunTimes>().TimeOfInactivity, 10);
    game.Touch(PointerPhase::Down, {640, 100});
    game.Frame();
    EXPECT_EQ(Service<RunTimes>().TimeOfInactivity, 0);
    game.Touch(PointerPhase::Up, {640, 100});
    game.Frame();
}

} // namespace
} // namespace Purrfold
