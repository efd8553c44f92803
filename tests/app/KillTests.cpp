// The whole game, played at random on a slow disk and killed at any moment. What lies on the disk afterwards
// must be one of the states that the game was in: no coin without the item that it was paid for.
//
// PURRFOLD_KILLS says how often; a few times by default.
#include "../engine/files/TestFolder.h"
#include "app/Bindings.h"
#include "app/DiskSteps.h"
#include "app/GameStart.h"
#include "app/StartUp.h"
#include "board/World.h"
#include "board/view/BoardSpace.h"
#include "data/formats/StuffKinds.h"
#include "engine/base/Random.h"
#include "engine/files/JsonValue.h"
#include "engine/files/Preferences.h"
#include "engine/files/SafeFile.h"
#include "engine/testing/PlayTest.h"
#include "state/board/LevelJState.h"
#include "state/debts/Debts.h"
#include "state/outside/GameScene.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/Json.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"
#include "state/save/Saves.h"

#include <array>
#include <random>
#include <set>
#include <signal.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace Purrfold;

std::function<void()> Purrfold::beforeDiskStep;

namespace {
// Set in the child alone, so the parent checks the files without these pauses: fork gives the two
// processes separate copies.
bool isDiskSlow = false;
void WaitForDisk() {
    if (beforeDiskStep) beforeDiskStep();
    // Disk steps may come from several threads, and a generator must not be shared between them
    // unguarded, so each thread has its own. The pause, below 8 ms, widens the gap in which a kill
    // falls between two disk steps.
    thread_local std::mt19937 random{std::random_device()()};
    if (isDiskSlow) ::usleep(random() % 8000);
}
} // namespace

// These stand before the system's own ones.
extern "C" int fsync(int file) {
    WaitForDisk();
    // The kernel is asked directly, since calling fsync by name would lead back into this
    // function.
    return int(::syscall(SYS_fsync, file));
}
extern "C" int rename(const char* from, const char* to) noexcept {
    WaitForDisk();
    return int(::syscall(SYS_rename, from, to));
}

namespace {

const std::array boardNames{"Camp", "level_1"};

// Money, cat power and how many there are of each thing: on all boards, in bubbles, and still owed.
using TextOfFile = std::function<std::optional<std::string>(const std::string& file)>;
// Boils a whole state down to one number that fits through a pipe. The map sorts the names, so the
// same amounts give the same text and hash wherever they lie: an item that moves from one board to
// another changes nothing, one that is lost or doubled does.
std::size_t SumOf(const TextOfFile& textOf) {
    std::map<std::string, std::int64_t> all;
    const auto count = [&](const JsonValue& thing) {
        const JsonValue *name = thing.Find("Name"), *amount = thing.Find("Amount");
        const bool isMany = amount && !amount->IsList() && !amount->IsObject();
        // A yarn_1 without an amount and another with Amount 3 make 4. An amount that is a list or
        // an object isn't a count, so such a thing is taken as one.
        all[name && name->IsText() ? name->Text() : "other"] += isMany ? amount->Integer<int>() : 1;
    };
    const auto countList = [&](const JsonValue& in, const char* name) {
        if (const JsonValue* list = in.Find(name)) std::ranges::for_each(list->List(), count);
    };
    if (const auto text = textOf("player.json")) {
        const auto player = JsonValue::Parse(*text);
        all["cat power"] = player->Find("CatPower")->Integer<int>();
        for (const auto& [name, amount] : player->Find("Money")->Find("_storage")->Members())
            all[name] = amount.Integer<int>();
        countList(*player, "OwedToCamp");
    }
    for (const std::string name : boardNames) {
        const auto text = textOf("level_" + name + ".json");
        if (!text) continue;
        const auto board = JsonValue::Parse(*text);
        for (const auto& [id, item] : board->Find("Items")->Members())
            count(item);
        for (const JsonValue& bubble : board->Find("Bubbles")->List())
            countList(bubble, "Items");
        countList(*board, "UnknownItems");
        countList(*board, "PendingRewards");
    }
    std::string text;
    for (const auto& [name, amount] : all)
        text += name + " " + std::to_string(amount) + "\n";
    return std::hash<std::string>()(text);
}

// As the game has it now. A board that is still being built counts as it was before, unless it begins anew:
// then it is saved without a cell.
std::optional<std::string> TextInMemory(const std::string& file) {
    if (file == PlayerPersistence::FileName) return ToJson(Player());
    const World* world = World::Find();
    for (const std::string name : boardNames) {
        const auto live = LevelPersistence::Find(name);
        // The board of the current place isn't built while there is no world and the map isn't
        // shown. Unless its cells are empty, it then falls through to the text that was last
        // saved.
        const bool isBuilt = name != Service<Location>().Level() || Service<Location>().IsMap() || world;
        if (live && live->FileName() == file && (isBuilt || live->State().FieldMatrix.IsEmpty()))
            return ToJson(live->State());
    }
    return Service<Saves>().ReadText(file);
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

// A coin of the wallet becomes something that waits in the camp.
void SendHome() {
    MoneyState& wallet = *Player().Money;
    if (!wallet.HasMoney(MoneyName::COINS, 1)) wallet.AddMoneyValue(MoneyName::COINS, 40);
    // No frame runs between taking the coin and owing the yarn. A disk that holds one without the
    // other gives a sum that wasn't told.
    wallet.AddMoneyValue(MoneyName::COINS, -1);
    Owe({std::make_shared<StuffItem>("yarn_1")});
}

void GoSomewhere() {
    auto& scenes = Service<GameScene>();
    switch (Service<Random>().Range(0, 3)) {
    case 0:
        scenes.LoadMap();
        break;
    case 1:
        scenes.LoadCamp();
        break;
    default:
        scenes.LoadLevel("level_1");
    }
}

[[noreturn]] void PlayUntilKilled(const std::filesystem::path& folder, int tell, unsigned seed) {
    PlayTest play;
    play.context.Bind(std::make_unique<DataFolder>(folder));
    Service<LogHub>().SetConsole(false);
    Service<Random>().Seed(seed);
    isDiskSlow = true;
    BindServices(play.context);
    // The sum is told before the write begins. A kill in the middle may leave the old state or the
    // new one, and the parent has to know both; told afterwards, a finished write could be unknown
    // to it. Writes before a player is loaded are passed over, as there is nothing to sum yet.
    const auto hearing = Service<Saves>().beforeWrite.Connect([&] {
        if (!PlayerPersistence::Instance().IsLoaded()) return;
        const std::size_t sum = SumOf(TextInMemory);
        if (::write(tell, &sum, sizeof sum) != sizeof sum) ::_exit(1);
    });
    Service<Preferences>().Set("accept_gdpr", std::int64_t(1));
    const std::string place = boardNames[seed % boardNames.size()];
    StartUp startUp([place] { return StartGame(place); });
    startUp.Run();
    // A step is 5 frames of 0.05 s, so with a world at hand he leaves for another place about
    // every 40 * 0.25 = 10 s of game time.
    for (int step = 1;; ++step) {
        const World* world = World::Find();
        if (world && !world->IsStarted()) play.Press(Key::Escape); // the words that it begins with are read
        if (world && world->IsStarted()) {
            MoveSomething(play, *world);
            if (step % 3 == 0)
                play.Tap(
                    Vec2(float(Service<Random>().Range(0, 1280)), float(Service<Random>().Range(0, 720))));
            if (step % 5 == 0) SendHome();
            if (step % 40 == 0) GoSomewhere();
        }
        play.Frames(5, 0.05);
    }
}

TEST(Killed, TheGameIsAlwaysFoundInAStateThatWasReallyThere) {
    const char* wished = std::getenv("PURRFOLD_KILLS");
    const int kills = wished ? std::atoi(wished) : 8;
    const TestFolder folder;
    std::mt19937 random(std::random_device{}());
    // Kept over all rounds: a child that is killed before its first write leaves what an earlier
    // one saved.
    std::set<std::size_t> states;
    int changes = 0;
    std::size_t last = 0;
    for (int round = 0; round < kills; ++round) {
        int ends[2];
        ASSERT_EQ(::pipe(ends), 0);
        const unsigned seed = random();
        const pid_t child = ::fork();
        // PlayUntilKilled doesn't return, so what follows belongs to the parent. The parent has to
        // close its own writing end, else the last reads below would wait forever once the child
        // is dead.
        if (child == 0) PlayUntilKilled(folder.path, ends[1], seed);
        ::close(ends[1]);
        // Mostly after some saves, however slow the machine is; sometimes while the game starts.
        std::size_t sum = 0;
        // Waits for up to 11 sums. With 0 the child gets just the pause below, which may fall into
        // its start.
        for (unsigned saves = random() % 12; saves > 0 && ::read(ends[0], &sum, sizeof sum) == sizeof sum;
             --saves)
            states.insert(sum);
        ::usleep(random() % 300'000);
        ::kill(child, SIGKILL);
        int status = 0;
        ::waitpid(child, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL)
            << "it ended by itself, seed " << seed;
        // What the child told before it died still lies in the pipe, and the last of it may be the
        // state on the disk.
        while (::read(ends[0], &sum, sizeof sum) == sizeof sum)
            states.insert(sum);
        ::close(ends[0]);

        const SaveFolder repaired(folder / "Save");
        // last is 0 until a state has been found. From then on a missing player.json is no excuse
        // and has to stand the test below.
        if (last == 0 && !std::filesystem::exists(folder / "Save/player.json"))
            continue; // before the first save
        const std::size_t found = SumOf([&](const std::string& name) -> std::optional<std::string> {
            const auto text = SafeFile(folder / "Save" / name).Read();
            return text ? std::optional(*text) : std::nullopt;
        });
        ASSERT_TRUE(states.contains(found)) << "after " << round << " kills";
        // The first find counts as a change too. With 8 kills, 8 / 8 = 1 must be exceeded, so at
        // least two changes are needed.
        changes += std::exchange(last, found) != found;
    }
    EXPECT_GT(changes, kills / 8) << "the game was hardly played";
}

} // namespace
