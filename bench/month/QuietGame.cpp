/*
 * Runs the game by hand: time passes when Wait moves the clock, and the scene moves when Frame is
 * called; Play does both in small steps. BindAll fills a context of its own, with substitutes for
 * whatever would need a screen or a person: the ways out of a board, films, the result window and
 * the choice from a chest. Enter closes the board before, builds a Stay in a new scene and keeps a
 * pointer to its cats, which holds until Close. All files lie in a folder that goes away with the
 * game.
 */
#include "month/QuietGame.h"

#include "board/rewards/WorldRewards.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/LevelData.h"
#include "data/rewards/RewardCompiler.h"
#include "data/settings/AllSettings.h"
#include "data/settings/Settings.h"
#include "engine/base/Log.h"
#include "engine/files/DataFolder.h"
#include "engine/files/Packing.h"
#include "engine/files/Preferences.h"
#include "engine/scene/Object.h"
#include "engine/scene/Stage.h"
#include "framework/Signals.h"
#include "framework/observe/SignalBus.h"
#include "framework/observe/Subscriptions.h"
#include "level/BoardInPlay.h"
#include "level/LevelBegin.h"
#include "level/LevelFinish.h"
#include "level/LevelScreens.h"
#include "level/PowerReplenishment.h"
#include "level/WorldAutoAdd.h"
#include "quests/CalendarRewardManager.h"
#include "quests/WorldQuests.h"
#include "state/debts/Debts.h"
#include "state/events/EventStateList.h"
#include "state/events/SeasonStateList.h"
#include "state/money/MaxMoney.h"
#include "state/player/PlayerJState.h"
#include "state/player/SavedPlayerFigures.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"
#include "state/settings/SettingsPreset.h"

#include <unistd.h>

namespace Purrfold {

// Stands still between calls: `now` is set by the constructor and by TakeOver, and moved on by
// Wait.
struct QuietGame::Clock final : ServerClock {
    ServerTime now;
    ServerTime Now() const override { return now; }
};

// Whatever leads away from a board ends the stay there.
class QuietGame::Places final : public GameScene {
public:
    explicit Places(QuietGame& game)
        : _game(game) {}
    // Only notes that he has left, and reports success. The board stays in place until the next
    // Enter or Close, so whoever plays has to look at HasLeft.
    bool LoadMap() override { return _game._hasLeft = true; }
    bool LoadCamp() override { return LoadMap(); }

private:
    QuietGame& _game;
};

class QuietGame::Cinema final : public IADManager {
public:
    explicit Cinema(QuietGame& game)
        : _game(game) {}
    // Films are on offer as long as the player is one who watches them; each one shown is counted
    // in `films`.
    bool ContentHasAvailable(std::string_view) const override { return _game.watchesFilms; }
    Task<ADSettings> Show(std::string placement) override {
        ++_game.films;
        co_return ADSettings{placement, {}, 0};
    }

private:
    QuietGame& _game;
};

// Everybody takes what costs nothing.
class QuietGame::Screens final : public LevelScreens {
    void ShowResult() override {
        // No window waits for a tap here: the free cards are marked first, and then the result is
        // taken at once, in the same call.
        for (ResultCard& card : Player().LevelResult.Cards)
            if (card.IsFree && card.IsSelectable()) card.Selected = true;
        TakeLevelResult();
    }
};

// Owns a board and all who live there while the player is on it.
class QuietGame::Stay final : public Component {
    // Members end in the reverse order of their declaration: the agents first, then the world they
    // refer to, and this last. It comes from BoardInPlay, so Enter has to put the board there
    // before the scene makes a Stay.
    std::shared_ptr<LevelPersistence> _saved = Service<BoardInPlay>().Saved(); // outlives its world

public:
    World world;
    WorldAgents agents{world};

    void OnStarted() override {
        _power.Start();
        Owner().Add<WorldAutoAdd>().StartAutoAdd(world.levelData.AutoAdds);
        BeginLevel(world, Owner());
    }
    // Runs with each frame of the scene. The cats are not moved here; Play does that after the
    // frame.
    void OnUpdate() override { world.timers.Update(); }

private:
    PowerReplenishment _power;
};

namespace {
// Each save waits until the disk has it; on a busy machine a month would stand still for minutes.
std::filesystem::path FastFolder() {
    // On Linux this folder lies in memory. The error code keeps a system without it from throwing;
    // the usual folder for temporary files is taken then.
    const std::filesystem::path inMemory = "/dev/shm";
    std::error_code missing;
    return std::filesystem::is_directory(inMemory, missing) ? inMemory
                                                            : std::filesystem::temp_directory_path();
}
} // namespace

// The order counts: the folder must be there before BindAll binds it, and the clock is made in
// BindAll, so it can be set only afterwards. The process number keeps runs side by side apart, but
// within one process only one game may live at a time.
QuietGame::QuietGame(unsigned seed, ServerTime start)
    : _folder(FastFolder() / ("purrfold-month-" + std::to_string(::getpid()))) {
    std::filesystem::create_directories(_folder);
    Service<LogHub>().SetConsole(false);
    BindAll();
    _clock->now = start;
    Service<Random>().Seed(seed);
    MaxMoney::Instance().InitBaseValues();
    PlayerPersistence::Instance().SetState(std::make_unique<PlayerJState>(PlayerLoader::Instance().Get()));
    Player().UpdateLastLevel();
    Player().Init();
}

QuietGame::~QuietGame() {
    Close();
    Service<Preferences>().Flush(); // else their end makes the folder anew
    std::error_code ignored;
    std::filesystem::remove_all(_folder, ignored);
}

// The signals are declared before the parts of the game are bound, and the settings are
// initialized when all are in place.
void QuietGame::BindAll() {
    _context.Bind(std::make_unique<DataFolder>(_folder));
    DeclareSignals(_context.Get<SignalBus>());
    auto clock = std::make_unique<Clock>();
    // The context becomes the owner; this pointer stays behind so that Wait and TakeOver can move
    // the time.
    _clock = clock.get();
    _context.Bind<ServerClock>(std::move(clock));
    BindSettings(_context);
    BindSavedState(_context);
    BindWorld(_context);
    BindAgents(_context);
    BindQuests(_context);
    _context.Bind<GameScene>(std::make_unique<Places>(*this));
    _context.Bind<IADManager>(std::make_unique<Cinema>(*this));
    _context.Bind<LevelScreens>(std::make_unique<Screens>());
    for (ISettings* settings : AllSettings(_context))
        settings->Initialize();
    Service<RewardWindows>().chooseFromChest = [](const RewardData& reward, ItemStatePointer,
                                                  const MoneyList&) -> Task<StuffList> {
        auto choice = RewardCompiler::CompileChoiceStuff(reward).value_or(RewardCompiler::Choice());
        // Takes the first `Count` items on offer: of 3 with a count of 2, the first two. The
        // smaller number is used because resize would otherwise fill up with empty items if fewer
        // are there than may be chosen.
        choice.Items.resize(std::min(choice.Items.size(), std::size_t(choice.Count)));
        co_return choice.Items;
    };
    // Drops the subscriptions made on a board when its scene is left, so a board that is gone is
    // not called by later signals.
    _life += Service<Stage>().sceneLeft.Connect([] { Service<Subscriptions>().Reset(); });
}

void QuietGame::Open() {
    Player().EventStates->UpdateStates();
    Player().SeasonStates->UpdateStates();
    SettleDebts();
    WorldQuests::Instance().OpenPlayerQuests();
}

// The clock is set back to the moment the camp was left, so no time away has to be made up for.
// This must come before Init and before a board is entered.
void QuietGame::TakeOver(const std::filesystem::path& backup) {
    if (const auto unpacked = UnzipInto(backup, _folder); !unpacked)
        throw std::runtime_error(unpacked.Reason());
    PlayerPersistence::Instance().LoadAsync().Result();
    _clock->now = ServerTime::FromUnixSeconds(Player().OfflineTimeStamp);
    Player().Init();
}

void QuietGame::Close() {
    Player().OfflineTimeStamp = NowSeconds();
    // The empty scene takes the place of the board's, and the frame of no length lets that happen
    // without time passing. Only then is BoardInPlay left, as Stay uses what it holds. Enter and
    // the destructor call this too, also when no board is open.
    Service<Stage>().ChangeScene("nowhere", [](Scene&) {});
    Frame(0);
    _agents = nullptr;
    Service<BoardInPlay>().Leave();
}

void QuietGame::Enter(const std::string& name, int power) {
    // The result of the board before is counted while that board is still in play, so this has to
    // come ahead of Close.
    CountLevelResult();
    Close();
    _hasLeft = false;
    PlayerJState& player = Player();
    player.UpdateLastLevel();
    const auto board = LevelPersistence::GetInstanceAsync(name).Result();
    // A board that was won or lost begins anew; one that was left halfway goes on as it was saved.
    if (board->State().IsFinished || board->State().IsFailed) board->ResetAsync().Result();
    const SceneKind scene = SceneKindOf(name);
    if (scene == SceneKind::Camp) {
        player.SetOrbCount(0);
        MaxMoney::Instance().InitLevelValues(board->State());
    }
    Service<BoardInPlay>().Enter(board, scene);
    Service<Stage>().ChangeScene(
        name, [this](Scene& stage) { _agents = &stage.AddObject("World").Add<Stay>().agents; });
    // The price of entering never takes the power below zero: with 3 left and a price of 5 it
    // becomes 0.
    player.SetPower(std::max(0, player.Power() - power));
    Frame(0);
    Service<GameScene>().arrived();
    Service<CalendarRewardManager>().Init();
}

void QuietGame::Frame(double seconds) {
    Service<Stage>().Frame({seconds});
}

// Goes in whole steps, so a remainder is rounded up: 0.25 seconds take three steps and last 0.3.
// The clock moves before the frame, which thus sees the new time. Without a board, time and frames
// still pass, but no cats move.
void QuietGame::Play(double seconds) {
    constexpr double step = 0.1; // the game's clock counts no more of a frame
    for (; seconds > 0; seconds -= step) {
        Wait(step);
        Frame(step);
        if (!_agents) continue;
        Board().merging.FinishAll(); // no view goes on with a chain
        _agents->Update(float(step));
    }
}

// Moves both counts of time, the game's own seconds and the clock's milliseconds, and nothing
// else: what the pause has done shows when the game next looks at the clock.
void QuietGame::Wait(double seconds) {
    _now += seconds;
    _clock->now.unixMilliseconds += std::int64_t(seconds * 1000);
}

} // namespace Purrfold
