/*
 * Plays the start of the game through its failures, and tests the content check and the command
 * line beside it. A failing start gets broken files before StartUp runs; the test then looks for
 * StartFailedWindow, and taps Retry. Where a counter named begun is used, it tells whether the
 * start got as far as the task handed to StartUp. Broken content reaches the game through a folder
 * put first in Resources, or through PURRFOLD_CONTENT, which has to be set before the code that
 * reads it and is cleared right after. Services must be bound before a test asks for them.
 */
#include "RoadGame.h"
#include "app/Bindings.h"
#include "app/CheckGame.h"
#include "app/CommandLine.h"
#include "app/StartUp.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/formats/StuffKinds.h"
#include "data/texts/TranslateManager.h"
#include "engine/files/DataFolder.h"
#include "engine/files/Preferences.h"
#include "engine/files/Resources.h"
#include "engine/files/SafeFile.h"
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

// Two faults lie at two depths. The constants stop the start before the task, so begun stays 0;
// the player table is read inside the task, so begun is 1 when it fails. Removing one file at a
// time shows both, and the third try goes through.
TEST(StartUpTest, ShowsWhyItFailedAndTriesAgain) {
    PlayTest play;
    Service<LogHub>().SetConsole(false);
    const TestFolder folder;
    std::filesystem::create_directories(folder / "Data");
    // The whole real table with one unknown row after it, so that this row is the only fault.
    std::ofstream(folder / "Data/constants.csv")
        << *SafeFile(GameContent() / "Data/constants.csv").Read() << "no_such_constant,1\n";
    // The quoted cell holds a word where an amount belongs and runs over several lines.
    std::ofstream(folder / "Data/player.csv") << "money\n\"coins:many\n\n\n\n\n\n\"\n";
    // This folder is searched before the real content, so its tables hide the real ones. Deleting
    // a table lets the next try find the real one.
    Service<Resources>().AddFirst(folder.path);
    BindServices(play.context);
    Service<Preferences>().Set("accept_gdpr", std::int64_t(1));
    int begun = 0;
    StartUp startUp([&]() -> Task<> {
        ++begun;
        // Asking for the loader is what reads player.csv, so its fault is raised within the task.
        PlayerLoader::Instance();
        co_return;
    });
    startUp.Run();
    play.Play(2.5); // the overlay leaves, the window comes
    EXPECT_EQ(begun, 0);
    EXPECT_FALSE(Service<IScreenLockerManager>().IsLocked());
    // Nothing has been mended yet: this try must fail as the first did and bring the window back.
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

// What the game reads must never cost the player what he has.
TEST(StartUpTest, ABrokenTableStopsTheStartAndLeavesTheSaveAlone) {
    const TestFolder left;
    {
        // Makes a save that needs the tables broken below: a camp for the grid, a chest for
        // timed_chest, a booster for boosters. It is left in a folder that outlives this game.
        RoadGame game;
        Service<Preferences>().Set("accept_gdpr", std::int64_t(1));
        Service<Preferences>().Flush();
        game.Start("Camp");
        Player().Money->SetMoneyValue(MoneyName::GEMS, 66);
        Player().TimedChest.AddChest("chest_2");
        Player().BoosterStates.Add(StuffBooster("boost_cat_speed_1h"));
        game.Save();
        game.LeaveIn(left.path);
    }
    const auto textOf = [](const std::filesystem::path& folder, const char* file) {
        return *SafeFile(folder / "Save" / file).Read();
    };
    // One way to break a table: word is found in the real text and replaced by instead, or the
    // table is cut off there.
    struct Case {
        const char *table, *word, *instead; // none: the table ends there
        bool isRecorded;                    // else somebody has put the save there by hand
    };
    const Case cases[] = {
        {"Levels/Camp/grid", "\n16,", nullptr, true},
        {"timed_chest", "28800", "x", true},
        {"timed_chest", "28800", "x", false},
        {"timed_chest", "\nchest_2", nullptr, false},
        {"boosters", "50", "x", true},
    };
    for (const Case& broken : cases) {
        SCOPED_TRACE(broken.table);
        // Both folders are new for each case, so neither a broken table nor a changed save reaches
        // the next one.
        const TestFolder content, saved;
        std::filesystem::copy(left.path, saved.path,
                              std::filesystem::copy_options::recursive |
                                  std::filesystem::copy_options::overwrite_existing);
        // Without this file the save counts as one put there by hand, and it has to be spared just
        // the same.
        if (!broken.isRecorded) std::filesystem::remove(saved / "Save/last.save");
        const std::string file = std::string("Data/") + broken.table + ".csv";
        std::string text = *SafeFile(GameContent() / file).Read();
        const auto place = text.find(broken.word);
        // If a table no longer holds the word, the test stops here instead of passing with nothing
        // broken.
        ASSERT_NE(place, text.npos);
        // A cut keeps one character of the word, the line break. For "\nchest_2" the table ends
        // cleanly before that row: it reads well but lacks a chest that the save names.
        if (broken.instead)
            text.replace(place, std::string(broken.word).size(), broken.instead);
        else
            text.resize(place + 1);
        std::filesystem::create_directories((content / file).parent_path());
        std::ofstream(content / file) << text;

        ::setenv("PURRFOLD_CONTENT", content.path.c_str(), 1);
        // PURRFOLD_CONTENT is set around this constructor only, so this game takes the broken
        // table over the real one.
        RoadGame game(saved.path);
        ::unsetenv("PURRFOLD_CONTENT");
        StartUp startUp([] { return StartGame(); });
        startUp.Run();
        game.WaitFor("StartFailedWindow");
        ASSERT_TRUE(game.Find("StartFailedWindow"));
        // Waits for any saving under way, so that a save overwritten by mistake is on the disk
        // before the files are compared.
        Service<Saves>().Finish(); // he closes the game
        for (const char* kept : {"player.json", "level_Camp.json"})
            EXPECT_TRUE(textOf(game.folder.path, kept) == textOf(saved.path, kept)) << kept;

        // With the broken table gone the same running game must start from the untouched save and
        // find the gems, the booster and the chest again.
        std::filesystem::remove(content / file);
        game.Tap("StartFailedWindow/Window/Buttons/Retry");
        game.Settle();
        EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::GEMS), 66);
        EXPECT_EQ(Player().BoosterStates.Items().size(), 1u);
        EXPECT_TRUE(Player().TimedChest.ContainChest(0));
    }
}

TEST(StartUpTest, DamagedPicturesAreToldAndTriedAgain) {
    PlayTest play;
    Service<LogHub>().SetConsole(false);
    const TestFolder folder;
    play.context.Bind(std::make_unique<DataFolder>(folder.path));
    BindServices(play.context);
    Service<Preferences>().Set("accept_gdpr", std::int64_t(1));
    // The file begins as a PNG does and then breaks off, so it is found by its name and fails only
    // when it is read.
    std::ofstream(folder / "torn.png") << "\x89PNG and no more";
    // The picture is read ahead of its use, so the fault comes up while the start is waiting and
    // not in LoadAtlas.
    Service<Pages>().SetReadsAhead(true);
    Service<Pages>().LoadAtlas({folder / "torn.png"});
    int begun = 0;
    StartUp startUp([&]() -> Task<> {
        ++begun;
        co_return;
    });
    startUp.Run();
    // Plays game time and sleeps a little real time in turn, because the reading goes on beside
    // the game. It gives up after 3000 rounds, which is 300 seconds of game time and at least 6
    // real ones.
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
    // Copies a real file and keeps two thirds of it, rounded down: 100 bytes leave 66. The folder
    // must exist first, as copy_file does not make it.
    const auto cut = [&](const std::string& file) {
        std::filesystem::create_directories((folder / file).parent_path());
        std::filesystem::copy_file(GameContent() / file, folder / file);
        std::filesystem::resize_file(folder / file, std::filesystem::file_size(folder / file) * 2 / 3);
    };
    // The file that is cut, and the words by which the report must name it. These differ where the
    // check tells more than the path or calls the file otherwise.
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
    // This file is whole, but its key is misspelt on purpose: the report has to give the file, the
    // line, the object and the unknown key.
    std::ofstream(folder / "Prefabs/Test/Sign.xml")
        << R"(<object><Label/><Localized key="ui_paly"/></object>)";
    ::setenv("PURRFOLD_CONTENT", folder.path.c_str(), 1);
    std::string faults;
    // All faults are joined into one text, so their order does not matter and a failed search can
    // print the whole report.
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
    // No frame is played after this, so the language and both volumes must be set by the time Run
    // returns. Music that is off stands at -80, sound that is on at 0.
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
    // A failed parse holds a reason instead of a command. It must quote the word that was not
    // understood; the two lines below lack a value and use an unknown name.
    EXPECT_EQ(ParseCommandLine({"--size", "big"}).Reason(), "\"big\" is no window size");
    EXPECT_FALSE(ParseCommandLine({"--board"}));
    EXPECT_FALSE(ParseCommandLine({"--cheat"}));
}

} // namespace
