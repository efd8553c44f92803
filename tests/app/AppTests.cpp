#include "app/Bindings.h"
#include "app/CommandLine.h"
#include "app/StartUp.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/texts/TranslateManager.h"
#include "engine/files/DataFolder.h"
#include "engine/files/Preferences.h"
#include "engine/files/Resources.h"
#include "engine/files/TestFolder.h"
#include "engine/sound/Sounds.h"
#include "engine/testing/PlayTest.h"
#include "framework/windows/ScreenLocker.h"
#include "framework/windows/WindowManager.h"
#include "state/settings/SettingsPreset.h"

#include <fstream>

using namespace Purrfold;

namespace {

TEST(StartUpTest, ShowsWhyItFailedAndTriesAgain) {
    PlayTest play;
    Service<LogHub>().SetConsole(false);
    const TestFolder folder;
    std::filesystem::create_directories(folder / "Data");
    std::ofstream(folder / "Data/constants.csv") << "name,value\nno_such_constant,1\n";
    std::ofstream(folder / "Data/player.csv") << "nobody\n";
    Service<Resources>().AddFirst(folder.path);
    BindServices(play.context);
    Service<Preferences>().Set("accept_gdpr", std::int64_t(1));
    int begun = 0;
    StartUp startUp([&]() -> Task<> {
        ++begun;
        PlayerLoader::Instance();
        co_return;
    });
    startUp.Run();
    play.Play(2.5); // the overlay leaves, the window comes
    EXPECT_EQ(begun, 0);
    EXPECT_FALSE(Service<IScreenLockerManager>().IsLocked());
    play.Tap("StartFailedWindow/Window/Buttons/Retry");
    play.Play(2.5);
    ASSERT_TRUE(play.Find("StartFailedWindow")) << "it fails again, and says so again";
    std::filesystem::remove(folder / "Data/constants.csv");
    play.Tap("StartFailedWindow/Window/Buttons/Retry");
    play.Play(2.5);
    EXPECT_EQ(begun, 1);
    ASSERT_TRUE(play.Find("StartFailedWindow")) << "the services are ready, but the game can't begin";
    std::filesystem::remove(folder / "Data/player.csv");
    play.Tap("StartFailedWindow/Window/Buttons/Retry");
    play.Play(2.5);
    EXPECT_EQ(begun, 2);
    EXPECT_FALSE(play.Find("StartFailedWindow"));
}

TEST(StartUpTest, SpeaksAndSoundsAsThePlayerChoseBeforeAnythingIsShown) {
    PlayTest play;
    Service<LogHub>().SetConsole(false);
    const TestFolder folder;
    play.context.Bind<DataFolder>(std::make_unique<DataFolder>(folder.path));
    BindServices(play.context);
    auto& settings = SettingsPreset::GameSettings();
    settings.language = Language::German;
    settings.music = false;
    StartUp startUp([]() -> Task<> { co_return; });
    startUp.Run();
    EXPECT_EQ(Service<ITranslateManager>().GetCurrentCulture().Code, "de");
    EXPECT_EQ(Service<Sounds>().Volumes().Parameter("MusicVolume"), -80);
    EXPECT_EQ(Service<Sounds>().Volumes().Parameter("SoundVolume"), 0);
}

TEST(CommandLineTest, TakesWhatItKnowsAndNamesWhatItDoesNot) {
    const auto command = ParseCommandLine({"--board", "Camp", "--size", "800x600", "--picture", "a.png"});
    ASSERT_TRUE(command);
    EXPECT_EQ(command->board, "Camp");
    EXPECT_EQ(command->game.windowSize, Vec2(800, 600));
    EXPECT_EQ(command->game.picture, "a.png");
    EXPECT_EQ(ParseCommandLine({"--size", "big"}).Reason(), "\"big\" is no window size");
    EXPECT_FALSE(ParseCommandLine({"--board"}));
    EXPECT_FALSE(ParseCommandLine({"--cheat"}));
}

} // namespace
