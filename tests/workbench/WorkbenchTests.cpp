// Developers reach any state of the game, and lose none on the way.
#include "workbench/Workbench.h"

#include "app/RoadGame.h"
#include "data/catalogue/EventsLoader.h"
#include "data/catalogue/SeasonsLoader.h"
#include "data/texts/TimeUtil.h"
#include "engine/files/Packing.h"
#include "engine/files/SafeFile.h"
#include "engine/ui/TextField.h"
#include "framework/windows/WindowManager.h"
#include "state/events/EventStateList.h"
#include "state/money/MaxMoney.h"
#include "state/outside/Location.h"
#include "workbench/DatePickerWindow.h"
#include "workbench/SaveBackups.h"
#include "workbench/Tool.h"

#include <map>

namespace Purrfold {

namespace {

namespace fs = std::filesystem;

// Starts a game with the workbench bound and gathers the errors logged from then on. errors is
// declared before log, so the vector exists before the listener can write to it and outlives it on
// destruction.
struct WorkbenchGame : RoadGame {
    std::vector<std::string> errors;
    Connection log = Service<LogHub>().Listen([this](const LogLine& line) {
        if (line.message.find("OnlineService isn\'t initialized") != std::string::npos)
            return; // as in all tests
        if (line.type == LogType::Error || line.type == LogType::Exception) errors.push_back(line.message);
    });

    explicit WorkbenchGame(const std::string& board = "Camp") {
        BindWorkbench(context);
        Start(board);
        CloseAll();
    }
    // Closing one window may bring up the next, so this works in rounds, with 0.6 of play between
    // them for the windows to go. Eight rounds is the limit, so a window that stays open cannot
    // hang the test.
    void CloseAll() {
        for (int i = 0; i < 8 && !Service<IWindowManager>().GetWindows().empty(); ++i) {
            for (Window* window : Service<IWindowManager>().GetWindows())
                window->Close();
            Play(0.6);
        }
    }
    // Moving waits for the disk.
    void Travel() {
        // The first 60 steps run even if IsMoving is false, because a move may not have begun yet.
        // After that the loop ends with the move, or at 3000 steps. The sleep gives the disk real
        // time, which played time alone would not.
        for (int i = 0; i < 3000 && (i < 60 || Service<GameScene>().IsMoving()); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            Play(0.1);
        }
        Play(1.5);
    }
    // The page is built anew on every call and held in a local, so the tool found stays valid
    // while it runs. A missing name fails the test but returns only from Use, so the caller
    // carries on.
    void Use(Tools (*page)(), const std::string& name, int number = 1) {
        const Tools tools = page();
        const auto tool = std::ranges::find(tools, name, &Tool::name);
        ASSERT_NE(tool, tools.end()) << name;
        tool->use(number);
        Play(0.3);
    }
    // Keeps the game playing while the task runs, for at most 2000 steps, which is at least four
    // real seconds.
    template <class Result> Result Await(Task<Result> task) {
        for (int i = 0; i < 2000 && !task.IsFinished(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            Play(0.05);
        }
        return task.Result();
    }
    int Coins() { return Player().Money->GetMoneyValue(MoneyName::COINS); }
};

} // namespace

TEST(Workbench, ThreeTapsGiveAThousandGems) {
    WorkbenchGame game;
    const int gems = Player().Money->GetMoneyValue(MoneyName::GEMS);
    game.Tap("Gear/Open");
    game.Play(0.5);
    game.SavePicture("workbench");
    // With the gear before it and the tool after it, this makes three taps; the search text is set
    // directly.
    game.Tap("TestButtons/Window/Tabs/Tab");
    game.Need("TestButtons/Window/Search").Need<TextField>().SetText("+1000");
    // The test calls the handler itself and does not rely on SetText to raise it.
    game.Need("TestButtons/Window/Search").Need<TextField>().changed("+1000");
    game.Play(0.1);
    game.Tap("TestButtons/Window/Tools/Content/Tool");
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::GEMS), gems + 1000);
}

// Each tool is used once; none may log an error, whatever it finds.
TEST(Workbench, EveryToolWorksInTheCamp) {
    WorkbenchGame game;
    for (const ToolPage& page : ToolPages) {
        if (page.tools == &PlaceTools || page.tools == &DayTools) continue; // those lead away
        for (const Tool& tool : page.tools()) {
            // Cleared for each tool, so that an error is blamed on the tool that caused it.
            game.errors.clear();
            Guard("test", [&] { tool.use(1); });
            game.Play(0.02);
            // The message after << is evaluated only when the check fails, so front() is never
            // called on an empty list.
            EXPECT_TRUE(game.errors.empty())
                << page.title << ": " << tool.name << ": " << game.errors.front();
        }
    }
    game.CloseAll();
}

TEST(Workbench, EveryPlaceIsReachedAndAnAdvancedCampStands) {
    WorkbenchGame game;
    // Windows are closed last, since arriving can open some that would cover the next place.
    const auto go = [&](const std::string& name) {
        game.Use(&PlaceTools, name);
        game.Travel();
        game.CloseAll();
    };
    go("Nursery");
    EXPECT_TRUE(Service<Location>().IsNursery());
    go("level_3");
    EXPECT_EQ(Service<Location>().Level(), "level_3");
    // Finishes the level entered just before, so the result must name level_3.
    go("Finish level");
    EXPECT_EQ(Player().LevelResult.Level, "level_3");
    go("Map");
    EXPECT_TRUE(Service<Location>().IsMap());
    // The list made here lives through the whole loop, while go looks each camp up again by name.
    for (const Tool& camp : PlaceTools()) {
        if (!camp.name.starts_with("Camp, day ")) continue;
        go(camp.name);
        ASSERT_TRUE(World::Find()) << camp.name;
        EXPECT_GT(World::Find()->board.Items().size(), 30u) << camp.name;
        EXPECT_GT(Player().CatPower(), 100) << camp.name;
    }
    // Relies on the loop above having left a camp with a cat power over 100, so a value below that
    // shows the reset.
    go("Reset level");
    EXPECT_LT(Player().CatPower(), 100);
    // This tool asks first, so go does not fit: the window needs time to appear and Yes must be
    // tapped before travelling.
    game.Use(&PlaceTools, "New game");
    game.Play(1);
    game.Tap("MessageWindow/Window/Buttons/Yes");
    game.Travel();
    EXPECT_EQ(Player().Levels.Count(), 1);
    EXPECT_TRUE(game.errors.empty()) << game.errors.front();
}

TEST(Workbench, AnyFestivalBeginsOnItsDay) {
    WorkbenchGame game;
    const EventData& festival = *EventsLoader::Instance().GetAll().back();
    game.Use(&DayTools, festival.Name);
    game.Travel();
    ASSERT_TRUE(festival.IsAvailable());
    EXPECT_TRUE(Player().EventStates->Contains(festival.Name));
    EXPECT_TRUE(Service<Location>().IsCamp());
    game.Use(&DayTools, "Real date");
    game.Travel();
    EXPECT_LE(std::abs(TimeUtil::PresentTimeOffset()), 1);
    EXPECT_FALSE(festival.WithinLifeTime());
}

TEST(Workbench, RefusesDaysThatDoNotExist) {
    // The order is hour, minute, day, month, year. 2028 is a leap year and has a 29 February; 2027
    // has none, April ends at 30, and hours end at 23.
    EXPECT_TRUE(DatePickerWindow::DateOf({23, 59, 29, 2, 2028}));
    EXPECT_FALSE(DatePickerWindow::DateOf({0, 0, 29, 2, 2027}));
    EXPECT_FALSE(DatePickerWindow::DateOf({0, 0, 31, 4, 2027}));
    EXPECT_FALSE(DatePickerWindow::DateOf({24, 0, 1, 4, 2027}));
}

TEST(Workbench, ABackupComesBackWholeOrNotAtAll) {
    WorkbenchGame game;
    const auto setCoins = [](int coins) {
        Player().Money->SetMoneyValue(MoneyName::COINS, coins, MoneyCap::Ignored);
    };
    // The backups hold 111 and the running game later holds 222, so the coins tell which save is
    // in use.
    setCoins(111);
    // The same name twice: the second backup must get a number instead of replacing the first.
    for (int i = 0; i < 2; ++i)
        ASSERT_TRUE(game.Await(SaveBackups::Make("a")));
    auto backups = SaveBackups::List();
    ASSERT_EQ(backups.size(), 2u);
    EXPECT_EQ(backups[1].path.filename(), "a (2) Save Backup.zip");
    EXPECT_FALSE(SaveBackups::Rename(backups[1], "a")) << "nothing is written over";
    EXPECT_FALSE(SaveBackups::Rename(backups[1], "../a"));
    EXPECT_TRUE(SaveBackups::Rename(backups[1], "b"));
    EXPECT_TRUE(fs::exists(SaveBackups::Folder() / "b Save Backup.zip"));

    setCoins(222);
    const std::string whole = *SafeFile(backups[0].path).Read();
    std::string flipped = whole;
    // XOR with a non-zero value always changes the byte, while the length stays the same.
    flipped[flipped.size() / 3] ^= 0x55;
    // The archive's order is not assumed: player.json may be the first or the second entry. Its
    // genuine content goes into the later cases, so that only the other entry can be the reason
    // for refusal.
    const auto player =
        (*Unzip(whole))[0].name.ends_with("player.json") ? (*Unzip(whole))[0] : (*Unzip(whole))[1];
    const std::pair<const char*, std::string> damaged[] = {
        {"cut", whole.substr(0, whole.size() / 2)},
        {"flipped", flipped},
        {"no player", *Zip({{"Save/level_Camp.json", "{}"}})},
        {"a way out", *Zip({{"Save/player.json", player.content}, {"Save/../../evil.json", "{}"}})},
        {"another file", *Zip({{"Save/player.json", player.content}, {"device-id", "x"}})},
        {"a broken board",
         *Zip({{"Save/player.json", player.content}, {"Save/level_Camp.json", "{\"Items"}})}};
    for (const auto& [name, bytes] : damaged) {
        const fs::path path = SaveBackups::Folder() / (std::string(name) + " Save Backup.zip");
        ASSERT_TRUE(SafeFile(path).Write(bytes));
        EXPECT_FALSE(SaveBackups::Restore(path)) << name;
        // Gives a wrongly started restore time to show before the coins are checked.
        game.Play(0.3);
        EXPECT_EQ(game.Coins(), 222) << name;
    }
    // The untouched backup must still work after all the refusals; the coins are read once the
    // travel is over.
    EXPECT_TRUE(SaveBackups::Restore(backups[0].path));
    game.Travel();
    EXPECT_EQ(game.Coins(), 111);
    EXPECT_TRUE(SaveBackups::Delete(backups[0]));
}

} // namespace Purrfold
