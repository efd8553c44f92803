/*
 * Checks that player and board survive broken files, full disks, killed processes, wrong clocks
 * and saves from strangers. The fixture writes and reads the save folder directly, while loading
 * and saving go through PlayerPersistence, LevelPersistence and Saves, so a test can damage a file
 * between two real saves. The orb count and the board's Time serve as version marks: they tell
 * which save a loaded player or board came from. Beside player.json and the level files lie
 * RESERVE files with the older text, and Copies holds folders by day for when both fail.
 */
#include "StateTest.h"
#include "state/board/LevelJState.h"
#include "state/outside/ProgressSaver.h"
#include "state/save/LevelPersistence.h"
#include "state/save/Saves.h"

#include <random>
#include <set>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>

using namespace Purrfold;

namespace {

struct SaveFileTest : StateTest {
    std::filesystem::path Save(std::string_view name) const { return folder / "Save" / name; }
    void Write(std::string_view name, std::string_view text) const {
        std::filesystem::create_directories(folder / "Save");
        std::ofstream(Save(name), std::ios::binary) << text;
    }
    std::string Read(std::string_view name) const {
        std::ifstream file(Save(name), std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    int SaveCount() const {
        return int(std::distance(std::filesystem::directory_iterator(folder / "Save"), {}));
    }
    PlayerJState& Load() { return *PlayerPersistence::Instance().LoadAsync().Result(); }
    std::shared_ptr<LevelPersistence> Board(const char* name) {
        return LevelPersistence::GetInstanceAsync(name).Result();
    }
    void SaveWithOrbs(int orbs) {
        Player().SetOrbCount(orbs);
        ASSERT_TRUE(PlayerPersistence::Instance().SaveAsync().Result());
    }
};

TEST_F(SaveFileTest, AFirstStartMakesANewPlayerAndWritesNothingYet) {
    MaxMoney::Instance().InitBaseValues();
    EXPECT_EQ(Load().Money->GetMoneyValue(MoneyName::COINS), 50);
    EXPECT_FALSE(std::filesystem::exists(Save("player.json")));
    ASSERT_TRUE(PlayerPersistence::Instance().SaveAsync().Result());
    EXPECT_TRUE(std::filesystem::exists(Save("player.json")));
    EXPECT_EQ(errors, "");
    Write("player.json", R"({"Levels":[]})"); // a save without a wallet gets the first one
    EXPECT_EQ(Load().Money->GetMoneyValue(MoneyName::COINS), 50);
}

TEST_F(SaveFileTest, ABrokenSaveIsKeptAsideAndTheOneBeforeIsLoaded) {
    NewPlayer();
    SaveWithOrbs(1);
    SaveWithOrbs(2);
    const std::string whole = Read("player.json");
    const std::string cases[] = {whole.substr(0, whole.size() / 2),
                                 "",
                                 "\x7f\x01garbage",
                                 "[1,2]",
                                 R"({"sound":true})",
                                 R"({"Money":{"_storage":"rich"}})",
                                 std::string(5000, '[')};
    // Loading puts the reserve in place of the broken file, so both are written again for each
    // case; the reserve holds the save before, with 1 orb.
    const std::string reserve = Read("playerRESERVE.json");
    for (const std::string& broken : cases) {
        Write("player.json", broken);
        Write("playerRESERVE.json", reserve);
        errors.clear();
        const int filesBefore = SaveCount();
        EXPECT_EQ(Load().OrbCount(), 1) << broken.substr(0, 40);
        EXPECT_TRUE(Logged("player.json")) << errors;
        EXPECT_EQ(SaveCount(), filesBefore + 1) << "the broken file is still there, under another name";
        errors.clear();
        EXPECT_EQ(Load().OrbCount(), 1) << "and the good one was put in its place";
        EXPECT_EQ(errors, "");
    }
}

TEST_F(SaveFileTest, WhenNothingCanBeReadTheGameBeginsAnewAndDeletesNothing) {
    MaxMoney::Instance().InitBaseValues();
    Write("player.json", "{");
    Write("playerRESERVE.json", "}");
    EXPECT_EQ(Load().OrbCount(), 0);
    EXPECT_EQ(Read("player.broken-1.json"), "{");
    EXPECT_EQ(Read("playerRESERVE.json"), "}");
}

// The child saves as fast as it can and tells each save that is done; then it is killed in the middle of
// something.
TEST_F(SaveFileTest, KilledAtAnyMomentTheGameLoadsTheLastSaveOrTheOneUnderWay) {
    NewPlayer();
    StartSettings();
    for (int i = 0; i < 2000; ++i)
        Player().KnownItemsAndCats.push_back("item_" + std::to_string(i));
    auto board = Board("level_2");
    Service<Saves>().Play(board);
    const auto save = [&](int orbs) {
        board->State().Time = orbs;
        SaveWithOrbs(orbs);
    };
    save(1);
    std::mt19937 random(5);
    for (int round = 0; round < 300; ++round) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const int before = Player().OrbCount();
        const pid_t child = fork();
        if (child == 0) {
            // Each number goes into the pipe only after its save has returned, so every number the
            // parent reads stands for a finished save.
            for (int orbs = before + 1;; ++orbs) {
                save(orbs);
                if (write(ends[1], &orbs, sizeof orbs) != sizeof orbs) _exit(1);
            }
        }
        // The parent must close its writing end, or read below would wait for ever instead of
        // reporting the end once the child is dead.
        close(ends[1]);
        usleep(random() % 4000);
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        int last = before;
        for (int told; read(ends[0], &told, sizeof told) == sizeof told;)
            last = told;
        close(ends[0]);

        const int loaded = Load().OrbCount();
        ASSERT_GE(loaded, last);
        // With 7 as the last number told, save 8 may have been completed without being told, so 7
        // and 8 are both right; 6 would be a lost save, and 9 can't have begun before 8 was told.
        ASSERT_LE(loaded, last + 1);
        ASSERT_EQ(Player().KnownItemsAndCats.size(), 2000u);
        board->LoadAgain();
        ASSERT_EQ(board->State().Time, loaded) << "player and board drifted apart";
        Service<Saves>().Play(board);
        for (const auto& left : std::filesystem::directory_iterator(folder / "Save"))
            ASSERT_EQ(left.path().filename().string().find(".fresh"), std::string::npos) << left;
    }
    EXPECT_EQ(errors, "");
}

// Nothing that is larger than the limit can be written, as on a disk that is nearly full.
struct SmallDisk {
    rlimit before{};
    // The system sends SIGXFSZ at the limit, which ends the process by default; ignored, it lets
    // the write fail with an error instead. Only the soft limit is lowered, so the destructor may
    // raise it again. The limit holds for the whole process, so the object should live no longer
    // than the writes that are to fail.
    explicit SmallDisk(rlim_t bytes) {
        signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit now{bytes, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &now);
    }
    ~SmallDisk() { setrlimit(RLIMIT_FSIZE, &before); }
};

TEST_F(SaveFileTest, WhenTheBoardFindsNoRoomThePlayerIsNotSavedEither) {
    NewPlayer();
    StartSettings();
    const auto board = Board("level_2");
    board->MarkChanged();
    SaveWithOrbs(1);
    const std::string savedBoard = Read("level_level_2.json"), savedPlayer = Read("player.json");
    int told = 0;
    const auto hearing = Service<Saves>().failed.Connect([&](Saves::Trouble) { ++told; });
    // Each name takes 8 characters in the file, quotes and comma included, so 10000 of them need
    // about 80,000 bytes and can't fit into the 50,000 allowed below.
    for (int i = 0; i < 10000; ++i)
        board->State().CatNames.push_back("minka");
    Player().SetOrbCount(2);
    {
        const SmallDisk disk(50'000);
        board->MarkChanged();
        EXPECT_FALSE(PlayerPersistence::Instance().SaveAsync().Result());
        EXPECT_FALSE(PlayerPersistence::Instance().SaveAsync().Result());
        EXPECT_EQ(told, 1);
        EXPECT_EQ(Read("player.json"), savedPlayer);
        EXPECT_EQ(Read("level_level_2.json"), savedBoard);
    }
    // The limit is gone and nobody marks the board again: a failed save must leave it marked as
    // changed.
    EXPECT_TRUE(PlayerPersistence::Instance().SaveAsync().Result()) << "the board is still to be saved";
    EXPECT_EQ(Load().OrbCount(), 2);
    board->LoadAgain();
    EXPECT_EQ(board->State().CatNames.size(), 10000u);
}

TEST_F(SaveFileTest, ADiskThatWasFullFromTheStartIsToldToo) {
    NewPlayer();
    SaveWithOrbs(1);
    SaveWithOrbs(2);
    Write("player.json", "{");
    const SmallDisk disk(10);
    Saves saves; // can't put the older save in its place
    int told = 0;
    const auto hearing = saves.failed.Connect([&](Saves::Trouble) { ++told; });
    EXPECT_FALSE(saves.WriteAsync().Result());
    EXPECT_FALSE(saves.WriteAsync().Result());
    EXPECT_EQ(told, 1);
}

TEST_F(SaveFileTest, PlayerAndBoardFallBackTogether) {
    NewPlayer();
    StartSettings();
    const auto board = Board("Camp");
    for (int save = 1; save <= 3; ++save) {
        board->State().Time = save;
        board->State().EverInitialized = save > 1;
        board->State().FieldMatrix = Matrix<FieldState>(1, 1);
        board->MarkChanged();
        SaveWithOrbs(save);
    }
    // The third save left Time 3 in the file and Time 2 in the reserve. Whether the board is cut
    // off, lacks its fields or is empty, the player must step back to 2 with it, although
    // player.json itself is whole.
    const std::string whole = Read("level_Camp.json");
    for (const std::string& broken : {whole.substr(0, 500), std::string(R"({"Items":{}})"), std::string()}) {
        Write("level_Camp.json", broken);
        EXPECT_EQ(Load().OrbCount(), 2) << broken.substr(0, 20);
        board->LoadAgain();
        EXPECT_EQ(board->State().Time, 2);
        // Saving 3 again moves the repaired 2 into the reserves, so the next case starts from the
        // same versions.
        board->State().Time = 3;
        board->MarkChanged();
        SaveWithOrbs(3);
    }
}

TEST_F(SaveFileTest, ABoardThatWasLeftLongAgoLiesThereTwice) {
    NewPlayer();
    StartSettings();
    {
        const auto board = Board("level_2");
        for (int save = 1; save <= 2; ++save) {
            board->State().Time = save;
            board->MarkChanged();
            SaveWithOrbs(save);
        }
    }
    // The board is not held or changed any more, so this save leaves Time 2 in both its file and
    // its reserve. Breaking the file then costs nothing, and the player keeps the newest orb
    // count.
    SaveWithOrbs(3);
    for (const int orbs : {4, 5}) {
        Write("level_level_2.json", "{");
        EXPECT_EQ(Load().OrbCount(), orbs - 1) << "the player need not step back";
        EXPECT_EQ(Board("level_2")->State().Time, 2);
        SaveWithOrbs(orbs);
    }
}

TEST_F(SaveFileTest, ASaveCountsEvenIfItsFilesCannotTakeTheirPlaces) {
    NewPlayer();
    SaveWithOrbs(1);
    std::filesystem::remove(Save("player.json"));
    // A folder with something in it can't be replaced by a file, so the finished save can't move
    // to player.json. It still counts, and loading must find it elsewhere until the place is free.
    std::filesystem::create_directories(Save("player.json/in the way"));
    SaveWithOrbs(2);
    EXPECT_FALSE(PlayerPersistence::Instance().SaveAsync().Result()) << "the next one can't begin";
    EXPECT_EQ(Load().OrbCount(), 2);
    std::filesystem::remove_all(Save("player.json"));
    EXPECT_EQ(Load().OrbCount(), 2);
    SaveWithOrbs(3);
    EXPECT_EQ(Load().OrbCount(), 3);
}

TEST_F(SaveFileTest, NumbersAreReadWholeOrNotAtAll) {
    NewPlayer();
    Player().Money->SetMoneyValue(MoneyName::COINS, 2'000'000'000, MoneyCap::Ignored);
    SaveWithOrbs(1);
    EXPECT_EQ(Load().Money->GetMoneyValue(MoneyName::COINS), 2'000'000'000);
    std::map<int, int> attempts;
    // 4294967297 is 2^32 + 1 and would become 1 if cut to 32 bits; the entry is dropped instead,
    // while its neighbour is kept.
    ASSERT_TRUE(FromJson(R"({"4294967297":5,"2":7})", attempts));
    EXPECT_EQ(attempts, (std::map<int, int>{{2, 7}}));
}

TEST_F(SaveFileTest, AWholeDayIsKeptForWhenEverythingElseIsBroken) {
    NewPlayer();
    StartSettings();
    for (int day = 1; day <= 8; ++day) {
        SaveWithOrbs(day);
        Wait(24 * 3600);
    }
    const std::filesystem::path copies = folder / "Save/Copies";
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(copies), {}), SaveFolder::DaysKept);
    Board("level_2")->MarkChanged();
    SaveWithOrbs(9);
    std::filesystem::create_directories(copies / "2099-01-01.new"); // the game ended while it was made
    std::string unfinished = Read("player.json");
    unfinished.replace(unfinished.find(R"("OrbCount":9)"), 12, R"("OrbCount":7)");
    Write("Copies/2099-01-01.new/player.json", unfinished);
    for (const char* name : {"player.json", "playerRESERVE.json"})
        Write(name, "{");
    // The copy of the ninth day was made before that day's save took effect, so it holds 8 orbs
    // and no level_2. The board file that save 9 wrote must go as well, or it would stand beside
    // an older player.
    EXPECT_EQ(Load().OrbCount(), 8);
    EXPECT_FALSE(LevelPersistence::IsSaveExists("level_2")) << "it came later";
    EXPECT_EQ(Load().OrbCount(), 8);
}

// Players pass saves on: one may be made to harm.
TEST_F(SaveFileTest, AStrangersSaveTouchesNothingOutsideItsFolder) {
    NewPlayer();
    SaveWithOrbs(1);
    const std::filesystem::path outside = folder / "outside";
    // Four entries are expected at the top: three files and the folder four. Each of the five
    // files must still hold its first text, so overwriting, deleting and adding at the top are all
    // noticed.
    const auto isUntouched = [&] {
        for (const char* file : {"one.json", "two.json", "three.json", "four/a", "four/b"}) {
            std::ifstream in(outside / file);
            if (std::string(std::istreambuf_iterator<char>(in), {}) != "mine") return false;
        }
        return std::distance(std::filesystem::directory_iterator(outside), {}) == 4;
    };
    std::filesystem::create_directories(outside / "four");
    for (const char* file : {"one.json", "two.json", "three.json", "four/a", "four/b"})
        std::ofstream(outside / file) << "mine";
    const auto link = [&](const char* to, const char* name) {
        std::filesystem::create_symlink(outside / to, Save(name));
    };
    Write("last.save", "7\n- ../outside/one.json\n0123 ../outside/two.json\n- " +
                           (outside / "one.json").string() + "\n0123 level_../../outside/two.json\n");
    Write("../outside.json.7.fresh", "theirs");
    Write("stranger.7.fresh", "theirs");
    // Covers the numbers 7 to 19, more than the eight saves below, so a save that counts on from
    // the 7 in last.save meets a link under its temporary name.
    for (int next = 7; next < 20; ++next)
        link("three.json", ("player.json." + std::to_string(next) + ".fresh.new").c_str());
    link("three.json", "last.save.new");
    std::filesystem::remove_all(Save("Copies"));
    link("four", "Copies");
    Load();
    for (int day = 2; day <= 9; ++day) {
        SaveWithOrbs(day);
        Wait(24 * 3600);
    }
    EXPECT_TRUE(isUntouched());
    EXPECT_EQ(Load().OrbCount(), 9);
}

// Three saves on three days with camp Times 1, 2 and 3, then two more on the third day without the
// camp. After that the camp's file and reserve both hold Time 3, the copy of the third day holds 2
// and the earliest one 1, because a day's copy keeps what the day found.
struct SavedDays : SaveFileTest {
    SavedDays() {
        NewPlayer();
        StartSettings();
        for (int day = 1; day <= 3; ++day) {
            SaveCamp(day);
            if (day < 3) Wait(24 * 3600);
        }
        SaveWithOrbs(4); // the camp is left alone: it lies there twice
        SaveWithOrbs(5);
    }
    void SaveCamp(int day) {
        const auto camp = Board("Camp");
        camp->State().Time = day;
        camp->State().EverInitialized = false;
        camp->MarkChanged();
        SaveWithOrbs(day);
    }
    int CampTime() { return Board("Camp")->State().Time; }
    std::string CampOfTheFirstDay() const {
        std::set<std::filesystem::path> days;
        for (const auto& day : std::filesystem::directory_iterator(Save("Copies")))
            days.insert(day.path());
        return Read("Copies/" + days.begin()->filename().string() + "/level_Camp.json");
    }
};

TEST_F(SavedDays, ACampThatIsNowhereElseComesFromTheLatestDay) {
    for (const char* name : {"level_Camp.json", "level_CampRESERVE.json"})
        std::filesystem::remove(Save(name));
    // Later than the test clock, which stands in 2027, so this folder must be passed over; taking
    // it would give Time 1.
    std::filesystem::create_directories(Save("Copies/2099-01-01")); // by a clock that was wrong
    Write("Copies/2099-01-01/level_Camp.json", CampOfTheFirstDay());
    EXPECT_EQ(Load().OrbCount(), 5);
    EXPECT_EQ(CampTime(), 2) << "as the last day found it";
    EXPECT_TRUE(Logged("nothing newer is left")) << errors;
    errors.clear();
    EXPECT_EQ(Load().OrbCount(), 5);
    EXPECT_EQ(errors, "");
}

TEST_F(SavedDays, ABoardOfAnotherDayGivesWayToTheOneThatBelongsToTheSave) {
    const std::string old = CampOfTheFirstDay();
    // A whole and readable board, but with Time 1; the reserve with Time 3 fits the player and
    // must win.
    Write("level_Camp.json", old);
    EXPECT_EQ(Load().OrbCount(), 5);
    EXPECT_EQ(CampTime(), 3);

    errors.clear();
    Write("level_Camp.json", old);
    std::filesystem::remove_all(Save("Copies"));
    std::filesystem::remove(Save("level_CampRESERVE.json"));
    EXPECT_EQ(Load().OrbCount(), 5);
    EXPECT_EQ(CampTime(), 1) << "better than none";
    EXPECT_TRUE(Logged("is it of another day?")) << errors;
}

TEST_F(SaveFileTest, AThreadWritesWhileFramesGoOn) {
    NewPlayer();
    auto& saves = Service<Saves>();
    saves.UseWorker();
    Player().SetOrbCount(1);
    // Two requests in one frame, and the count changes after both; the file must still hold 2,
    // because the state is not captured at the moment of the call.
    auto first = saves.WriteAsync(), same = saves.WriteAsync();
    Player().SetOrbCount(2); // still in this frame
    EXPECT_FALSE(first.IsFinished());
    for (int frame = 0; frame < 5000 && !(first.IsFinished() && same.IsFinished()); ++frame) {
        Service<Scheduler>().RunDue();
        usleep(1000);
    }
    ASSERT_TRUE(first.IsFinished() && same.IsFinished());
    EXPECT_TRUE(first.Result() && same.Result());
    EXPECT_NE(Read("player.json").find(R"("OrbCount":2)"), std::string::npos);
    Player().SetOrbCount(3);
    // No write was asked for after the change to 3; Finish has to save it and wait until it is in
    // the file.
    saves.Finish();
    EXPECT_NE(Read("player.json").find(R"("OrbCount":3)"), std::string::npos);
}

TEST_F(SaveFileTest, NothingWaitsForAClockThatWasOnceAhead) {
    NewPlayer();
    StartSettings();
    const std::int64_t truth = NowSeconds();
    // The times below are stamped a year ahead, then the clock goes back to truth. Loading has to
    // pull them back, or power, chest and items would wait for that year to pass.
    Wait(365 * 24 * 3600);
    Player().SetLastPowerTime(Now().unixMilliseconds);
    Player().TimedChest.AddChest("chest_2");
    Player().TimedChest.OpenChest(0);
    const auto board = Board("level_2");
    auto item = std::make_shared<ItemState>("yarn_1", 1, 0, 0);
    item->NextSpawnTime += 60;
    item->ItemStore = std::make_shared<ItemStoreState>(1, 1, 1);
    StateFactory::RegisterState(item, board->State().Items);
    board->State().EverInitialized = false;
    board->MarkChanged();
    SaveWithOrbs(1);

    clock.now = ServerTime::FromUnixSeconds(truth);
    EXPECT_EQ(Load().LastPowerTime(), truth * 1000);
    EXPECT_LE(Player().TimedChest.GetTimeLeft(), 24 * 3600 * 1000);
    board->LoadAgain();
    const auto& back = **board->State().Items.Find(item->ID);
    // The 60 seconds past the stamp survive the shift: the item keeps its wait but counts it from
    // truth.
    EXPECT_EQ(back.NextSpawnTime, truth + 60);
    EXPECT_EQ(back.InitTime, truth);
    EXPECT_EQ(back.ItemStore->NextSpawnTime, truth);
}

TEST_F(SaveFileTest, AResetBoardLeavesTheOldOneToItsScene) {
    NewPlayer();
    StartSettings();
    const auto board = Board("level_2");
    LevelJState& old = board->State();
    old.Time = 5;
    // old stays readable after the reset, because the board gets a new state object rather than
    // having the old one cleared.
    ASSERT_TRUE(board->ResetAsync().Result());
    EXPECT_NE(&board->State(), &old);
    EXPECT_EQ(old.Time, 5);
    EXPECT_EQ(Board("level_2")->State().Time, 0);
}

TEST_F(SaveFileTest, ABoardHasOneLiveStateAndItsNameIsNoPath) {
    NewPlayer();
    StartSettings();
    const auto get = [](const char* name) { return LevelPersistence::GetInstanceAsync(name).Result(); };
    auto board = get("level_2");
    EXPECT_EQ(get("level_2"), board);
    board->State().Time = 77;
    ASSERT_TRUE(board->SaveAsync().Result());
    // While board was held, a second request returned the same object; letting go makes the next
    // one rely on what was saved.
    board = nullptr;
    EXPECT_EQ(get("level_2")->State().Time, 77);
    for (const char* name : {"../player", "a/b", "a\\b", "", ".."})
        EXPECT_ANY_THROW(get(name)) << name;
    EXPECT_TRUE(LevelPersistence::TryRemove("level_2").Result());
    EXPECT_FALSE(LevelPersistence::IsSaveExists("level_2"));
    EXPECT_EQ(get("level_2")->State().Time, 0);
}

TEST_F(SaveFileTest, ProgressIsThePlayerAndTheBoardInPlay) {
    NewPlayer();
    StartSettings();
    const auto board = LevelPersistence::GetInstanceAsync("level_2").Result();
    Service<Location>().SetLevel("level_2");
    Service<Saves>().Play(board);
    // Not marked as changed: the board given to Play is saved with the player anyway.
    board->State().Time = 5;
    Player().SetOrbCount(3);
    LocalProgressSaver().SaveAsync("test", -1, false).Result();
    EXPECT_NE(Read("player.json").find(R"("OrbCount":3)"), std::string::npos);
    EXPECT_NE(Read("player.json").find(R"("LastLocation":"level_2")"), std::string::npos);
    EXPECT_NE(Read("level_level_2.json").find(R"("Time":5)"), std::string::npos);
}

TEST_F(SaveFileTest, AFirstLevelThatLostItsItemsBeginsAnew) {
    NewPlayer();
    StartSettings();
    // An empty item list alone is no damage: with a field in the matrix the board counts as played
    // to its end. Without the matrix the same list counts as broken, the level starts at Time 0
    // and the file is kept under a new name.
    const std::string usedUp = R"({"Items":{},"FieldMatrix":[[{"Status":1}]],"Time":5})";
    Write("level_level_1.json", usedUp);
    EXPECT_EQ(LevelPersistence::GetInstanceAsync("level_1").Result()->State().Time, 5) << "all was used up";
    Write("level_level_1.json", R"({"Items":{},"Time":5})");
    EXPECT_EQ(LevelPersistence::GetInstanceAsync("level_1").Result()->State().Time, 0);
    EXPECT_TRUE(Logged("corrupted"));
    EXPECT_EQ(Read("level_level_1.broken-1.json"), R"({"Items":{},"Time":5})");
}

} // namespace
