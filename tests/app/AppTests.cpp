#include "app/Bindings.h"
#include "app/CheckGame.h"
#include "app/CommandLine.h"
#include "app/StartUp.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/texts/TranslateManager.h"
#include "engine/files/DataFolder.h"
#include "engine/files/Preferences.h"
#include "engine/files/Resources.h"
#include "engine/files/TestFolder.h"
#include "engine/sound/Sounds.h"
#include "engine/testing/GameContent.h"
#include "engine/testing/PlayTest.h"
#include "framework/windows/ScreenLocker.h"
#include "framework/windows/WindowManager.h"
#include "state/settings/SettingsPreset.h"

#include <cstdlib>
#include <fstream>
#include <thread>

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

TEST(StartUpTest, DamagedPicturesAreToldAndTriedAgain) {
    PlayTest play;
    Service<LogHub>().SetConsole(false);
    const TestFolder folder;
    play.context.Bind(std::make_unique<DataFolder>(folder.path));
    BindServices(play.context);
    Service<Preferences>().Set("accept_gdpr", std::int64_t(1));
    std::ofstream(folder / "torn.png") << "\x89PNG and no more";
    Service<Pages>().SetReadsAhead(true);
    Service<Pages>().LoadAtlas({folder / "torn.png"});
    int begun = 0;
    StartUp startUp([&]() -> Task<> {
        ++begun;
        co_return;
    });
    startUp.Run();
    const auto waitFor = [&](auto isThere) {
        for (int i = 0; i < 3000 && !isThere(); ++i) {
            play.Play(0.1);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return isThere();
    };
    ASSERT_TRUE(waitFor([&] { return play.Find("StartFailedWindow") != nullptr; }));
    play.Play(1);
    play.SavePicture("damaged_pictures");
    EXPECT_EQ(begun, 0);
    play.Tap("StartFailedWindow/Window/Buttons/Retry");
    EXPECT_TRUE(waitFor([&] { return begun == 1; })) << "the next reading finds them whole";
}

TEST(CheckGameTest, NamesEveryFileThatWasCutOff) {
    const TestFolder folder;
    const auto cut = [&](const std::string& file) {
        std::filesystem::create_directories((folder / file).parent_path());
        std::filesystem::copy_file(GameContent() / file, folder / file);
        std::filesystem::resize_file(folder / file, std::filesystem::file_size(folder / file) * 2 / 3);
    };
    const std::pair<const char*, const char*> cases[] = {
        {"Behaviors/cat.json", "Behaviors/cat.json"},
        {"Behaviors/automerger.json", "Behaviors/automerger.json"},
        {"Sounds/coin.ogg", "Sounds/coin.ogg: the sound is cut off"},
        {"AudioDictionary.json", "[AudioDictionary]"},
        {"Data/shop_item_types.csv", "shop_item_types.csv"},
    };
    for (const auto& [file, told] : cases)
        cut(file);
    std::filesystem::create_directories(folder / "Prefabs/Test");
    std::ofstream(folder / "Prefabs/Test/Sign.xml")
        << R"(<object><Label/><Localized key="ui_paly"/></object>)";
    ::setenv("PURRFOLD_CONTENT", folder.path.c_str(), 1);
    std::string faults;
    for (const std::string& fault : CheckLooks())
        faults += fault + "\n";
    ::unsetenv("PURRFOLD_CONTENT");
    for (const auto& [file, told] : cases)
        EXPECT_NE(faults.find(told), faults.npos) << told << " is not in\n" << faults;
    EXPECT_NE(faults.find("Test/Sign.xml:1: \"Sign\": Localized key: there is no text \"ui_paly\""),
              faults.npos)
        << faults;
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
