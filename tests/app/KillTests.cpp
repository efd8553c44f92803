// The whole game, played at random on a slow disk and killed at any moment. What lies on the disk afterwards
// must be one of the states that the game was in: no coin without the item that it was paid for.
//
// PURRFOLD_KILLS says how often; a few times by default.
#include "../engine/files/TestFolder.h"
#include "app/Bindings.h"
#include "app/GameStart.h"
#include "app/StartUp.h"
#include "board/World.h"
#include "board/view/BoardSpace.h"
#include "engine/base/Random.h"
#include "engine/files/JsonValue.h"
#include "engine/files/Preferences.h"
#include "engine/files/SafeFile.h"
#include "engine/testing/PlayTest.h"
#include "state/board/LevelJState.h"
#include "state/player/PlayerJState.h"
#include "state/save/Json.h"
#include "state/save/PlayerPersistence.h"
#include "state/save/Saves.h"

#include <random>
#include <set>
#include <signal.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace Purrfold;

namespace {
bool isDiskSlow = false;
void WaitForDisk() {
    thread_local std::mt19937 random{std::random_device()()};
    if (isDiskSlow) ::usleep(random() % 8000);
}
} // namespace

// These stand before the system's own ones.
extern "C" int fsync(int file) {
    WaitForDisk();
    return int(::syscall(SYS_fsync, file));
}
extern "C" int rename(const char* from, const char* to) noexcept {
    WaitForDisk();
    return int(::syscall(SYS_rename, from, to));
}

namespace {

// Money, cat power and how many there are of each item.
std::size_t SumOf(const std::string& player, const std::string& board) {
    const auto saved = JsonValue::Parse(player), camp = JsonValue::Parse(board);
    std::map<std::string, std::int64_t> all{{"cat power", saved->Find("CatPower")->Integer<int>()}};
    for (const auto& [name, amount] : saved->Find("Money")->Find("_storage")->Members())
        all[name] = amount.Integer<int>();
    const auto count = [&](const JsonValue& item) { ++all[item.Find("Name")->Text()]; };
    for (const auto& [id, item] : camp->Find("Items")->Members())
        count(item);
    std::string text;
    for (const auto& [name, amount] : all)
        text += name + " " + std::to_string(amount) + "\n";
    return std::hash<std::string>()(text);
}

void MoveSomething(PlayTest& play, const World& world) {
    const auto items = world.board.Items();
    auto& random = Service<Random>();
    if (items.empty()) return;
    const BoardItem& item = *items[std::size_t(random.Range(0, int(items.size())))];
    const BoardItem& other = *items[std::size_t(random.Range(0, int(items.size())))];
    const Vec2 from = PlaceOf(item.Cell);
    if (random.Range(0, 4) == 0) return play.TapWorld(from);
    const Vec2 beside{float(random.Range(-1, 2)), float(random.Range(-1, 2))};
    play.DragWorld(from, PlaceOf(other.Cell) + beside, 3);
}

[[noreturn]] void PlayUntilKilled(const std::filesystem::path& folder, int tell, unsigned seed) {
    PlayTest play;
    play.context.Bind(std::make_unique<DataFolder>(folder));
    Service<LogHub>().SetConsole(false);
    Service<Random>().Seed(seed);
    isDiskSlow = true;
    BindServices(play.context);
    const auto hearing = Service<Saves>().beforeWrite.Connect([&] {
        const World* world = World::Find();
        if (!world || !world->IsStarted()) return;
        const std::size_t sum = SumOf(ToJson(Player()), ToJson(world->levelState));
        if (::write(tell, &sum, sizeof sum) != sizeof sum) ::_exit(1);
    });
    Service<Preferences>().Set("accept_gdpr", std::int64_t(1));
    StartUp startUp([] { return StartGame("Camp"); });
    startUp.Run();
    for (;;) {
        if (const World* world = World::Find()) MoveSomething(play, *world);
        play.Frames(5, 0.05);
    }
}

TEST(Killed, TheGameIsAlwaysFoundInAStateThatWasReallyThere) {
    const char* wished = std::getenv("PURRFOLD_KILLS");
    const int kills = wished ? std::atoi(wished) : 8;
    const TestFolder folder;
    std::mt19937 random(std::random_device{}());
    std::set<std::size_t> states;
    int changes = 0;
    std::size_t last = 0;
    for (int round = 0; round < kills; ++round) {
        int ends[2];
        ASSERT_EQ(::pipe(ends), 0);
        const unsigned seed = random();
        const pid_t child = ::fork();
        if (child == 0) PlayUntilKilled(folder.path, ends[1], seed);
        ::close(ends[1]);
        ::usleep(500'000 + random() % 3'000'000);
        ::kill(child, SIGKILL);
        int status = 0;
        ::waitpid(child, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL)
            << "it ended by itself, seed " << seed;
        for (std::size_t sum; ::read(ends[0], &sum, sizeof sum) == sizeof sum;)
            states.insert(sum);
        ::close(ends[0]);

        const SaveFolder repaired(folder / "Save");
        const auto player = SafeFile(folder / "Save/player.json").Read(),
                   camp = SafeFile(folder / "Save/level_Camp.json").Read();
        if (!player && states.empty()) continue; // killed before the first save
        ASSERT_TRUE(player && camp) << player.Reason() << camp.Reason();
        const std::size_t found = SumOf(*player, *camp);
        ASSERT_TRUE(states.contains(found)) << "after " << round << " kills";
        changes += std::exchange(last, found) != found;
    }
    EXPECT_GT(changes, kills / 8) << "the game was hardly played";
}

} // namespace
