/*
 * Plays the whole game and checks what it tells of a run. A listener lent in place of the game's
 * logging turns chosen events into short lines, which are compared in order with the road taken.
 * The second test reads the count of idle seconds before and after a touch.
 */
#include "app/RoadGame.h"
#include "state/outside/Reporting.h"

namespace Purrfold {
namespace {

struct HeardOnTheRoad final : IGameLogging {
    std::vector<std::string> lines;
    void OnAnyEvent(std::string_view name, const LogValues& values) override {
        // Throws if the key is missing or holds no string, so it is called only once the name
        // matches.
        const auto text = [&](const char* key) { return std::get<std::string>(values.at(key)); };
        if (name == "[user]registred") lines.push_back("registered");
        if (name == "dlg_welcome") lines.push_back("welcome to " + text("destination"));
        if (name == "first_start") lines.push_back("starts");
        if (name == "loading_scene") lines.push_back(text("from") + " > " + text("to"));
        if (name == "[tutorial]step_completed") lines.push_back("lesson " + text("step_completed"));
        if (name == "[error]unhanledExceptions") lines.push_back("failed: " + text("message"));
    }
};

TEST(RunReportTest, TellsTheRoadFromPlaceToPlace) {
    HeardOnTheRoad heard;
    RoadGame game;
    game.context.Lend<IGameLogging>(&heard);
    game.Start();
    Service<GameScene>().LoadMap();
    game.Settle();
    // The first move has no place to come from, hence the empty name before the arrow.
    EXPECT_EQ(heard.lines, (std::vector<std::string>{"registered", "lesson 1/7", " > level_1",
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
    // Together with the next check this allows 10 to 16 seconds, as starting the game takes time
    // too.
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
