/*
 * Moves the player from one place of the game to another, one move at a time. A request passes
 * MayBegin, which raises _isMoving, and spawns a task: Move leaves the old place and enters the
 * new one, while Reload leaves, saves, lets the data be replaced and starts the game again. Leave
 * saves the board and covers the screen; Enter finds the place that is really open to the player
 * and shows it. What fails on the way is thrown up to Move or Reload, which log it and lead the
 * player on.
 */
#include "app/Navigator.h"

#include "app/GameStart.h"
#include "app/LoadingScreen.h"
#include "board/World.h"
#include "data/catalogue/EventData.h"
#include "data/catalogue/LevelLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/scene/Stage.h"
#include "engine/templates/Templates.h"
#include "framework/windows/ScreenLocker.h"
#include "framework/windows/WindowManager.h"
#include "level/BoardInPlay.h"
#include "level/LevelFinish.h"
#include "level/view/BoardScene.h"
#include "screens/map/WorldMap.h"
#include "state/events/EventStateList.h"
#include "state/money/BoughtCloudRegions.h"
#include "state/money/MaxMoney.h"
#include "state/outside/ProgressSaver.h"
#include "state/player/PlayerJState.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"
#include "ui/hud/Hud.h"
#include "ui/windows/StartFailedWindow.h"

namespace Purrfold {

namespace {

// On whatever covers the screen; it goes with it.
void ShowLoading() {
    for (const LockerType type : {LockerType::GameLoader, LockerType::SceneLoader})
        if (Object* cover = Service<Stage>().Lasting().FindByName(NameOf(type));
            cover && !cover->Child("Loading"))
            Service<Templates>().Instantiate("Lockers/Loading", cover).Add<LoadingScreen>();
}

Task<> CoverScreen() {
    auto& lockers = Service<IScreenLockerManager>();
    if (!lockers.IsLocked()) { // else the game has just been started
        // The callback holds a copy that shares its state with this one. Waiting for it keeps the
        // change of scene out of sight.
        const TaskSource<> covered;
        lockers.Lock(LockerType::SceneLoader, [covered] { covered.Complete(); });
        DecorateLoading();
        co_await covered;
    }
    ShowLoading();
}

// What the new scene began to load; a picture that never comes does not hold the player up.
Task<> WaitForLoads() {
    constexpr int mostFrames = 600;
    const auto& progress = Service<IProgressManager>().Progress();
    // At 60 frames a second the limit is about ten seconds; then the player goes on with what is
    // there.
    for (int frame = 0; frame < mostFrames && progress.Value() < 1; ++frame)
        co_await NextFrame();
}

// Waits until the new scene stands; what failed while it was built is thrown here.
Task<> ChangeScene(std::string name, Stage::Build build) {
    const TaskSource<> built;
    Service<Stage>().ChangeScene(std::move(name), [build, built](Scene& scene) {
        try {
            build(scene);
            built.Complete();
        } catch (...) {
            // Thrown on from here, the exception would end up in the stage. Kept in the source, it
            // comes out of the co_await below, at whoever waits for the scene.
            built.Fail(std::current_exception());
        }
    });
    co_await built;
}

// The screen is unlocked first, so that the player can answer the window. When none is shown, the
// task ends at once.
Task<> TellFailure(StartFailedWindow::Args args) {
    Service<IScreenLockerManager>().Unlock();
    auto* window = Service<IWindowManager>().Show<StartFailedWindow>(std::move(args));
    if (window) co_await window->Closed();
}

// The name comes by value: a reference could be gone by the time the task goes on.
Task<> ResetBoard(std::string name) {
    const auto board = co_await LevelPersistence::GetInstanceAsync(name);
    co_await board->ResetAsync();
}

Task<> ResetAllProgress() {
    // The old camp raised what the purse holds, and had its islands.
    MaxMoney::Instance().InitBaseValues();
    BoughtCloudRegions::Instance() = {};
    // Begun together they are one save: nobody finds half a new game.
    std::vector<Task<bool>> resets;
    resets.push_back(PlayerPersistence::Instance().ResetAsync());
    Player().Init();
    std::vector<std::string> boards = LevelLoader::Instance().GetAllLevels();
    boards.insert(boards.begin(), {"Camp", "Nursery"});
    for (const std::string& name : boards)
        resets.push_back((co_await LevelPersistence::GetInstanceAsync(name))->ResetAsync());
    for (auto& reset : resets)
        co_await reset;
}

// One that is over is played anew, unless its player has yet to take what it gave.
bool IsOver(const LevelPersistence& board) {
    const LevelJState& state = board.State();
    return (state.IsFinished || state.IsFailed) && Player().LevelResult.Level != board.Name();
}

// For reports; the game's start is no place.
std::string NameOfPlaceOnScreen() {
    const auto& location = Service<Location>();
    if (location.Scene == SceneKind::None || location.IsNursery()) return {};
    return location.IsMap() ? "Map" : location.Level();
}

bool IsEventOver(const std::string& levelName) {
    const auto event = Player().EventStates->FindByLevelName(levelName);
    return !event || !event->Proto() || !event->Proto()->WithinLifeTime();
}

} // namespace

// Whoever gets true must spawn a task that lowers _isMoving again, else no further move can begin.
// A refused move is dropped, not queued.
bool Navigator::MayBegin(const std::string& where) {
    if (_isMoving) {
        LogWarning("[SceneManager] " + where + " has to wait: a move is under way");
        return false;
    }
    LogInfo("[SceneManager] Loading " + where);
    return _isMoving = true;
}

bool Navigator::Begin(Place place) {
    if (!MayBegin(place.scene == SceneKind::Map ? "Map" : place.level)) return false;
    _life += Spawn(Move(std::move(place)));
    return true;
}

bool Navigator::ReloadGame(std::function<void()> replace) {
    if (!MayBegin("the whole game")) return false;
    _life += Spawn(Reload(std::move(replace)));
    return true;
}

bool Navigator::RefreshCurrentScene() {
    const auto& location = Service<Location>();
    Player().UpdateLastLevel();
    return Begin({location.Scene, location.Level(), 0, Place::Saves::InTheCloudToo});
}

// The board is reset on entering, after the old one was saved and left. The power goes along
// unpaid; Show takes it once the scene is built.
bool Navigator::ReplayLevel(const std::string& name, int power) {
    return Begin({SceneKind::Level, name, power, Place::Saves::Here, [name] { return ResetBoard(name); }});
}

// The old board isn't saved, as everything is reset on the way.
bool Navigator::ResetCamp() {
    return Begin({SceneKind::Camp, "Camp", 0, Place::Saves::Nothing, ResetAllProgress});
}

Task<> Navigator::Move(Place place) {
    // Kept for the message below, since place is moved away before it.
    const bool isMap = place.scene == SceneKind::Map;
    std::string failure;
    auto& progress = Service<IProgressManager>();
    progress.Reset();
    constexpr float weightOfScene = 100;
    progress.AddProgressive(_loading = std::make_shared<ReportedProgress>(weightOfScene));
    try {
        const std::string from = NameOfPlaceOnScreen();
        const double begun = Service<Clocks>().Real().value;
        co_await Leave(place.leaving);
        co_await Enter(std::move(place));
        const int seconds = int(Service<Clocks>().Real().value - begun);
        if (const std::string to = NameOfPlaceOnScreen(); !to.empty())
            Service<IGameLogging>().LoadingScene(from, to, seconds);
    } catch (const std::exception& error) {
        // C++ allows no co_await in a handler, so the reason is kept here and told to the player
        // after it.
        failure = error.what();
        LogError("[SceneManager] the move failed: " + failure);
    }
    // Lowered before the listeners are called and before LoadMap: a move begun there would else be
    // refused.
    _isMoving = false;
    if (failure.empty()) {
        arrived();
        Service<IScreenLockerManager>().Unlock();
    } else {
        // Both cases go on to the map. After a failed move to the map itself that is another try,
        // and the button says so.
        StartFailedWindow::Args told{failure, Translate("place_failed"),
                                     Translate(isMap ? "try_again" : "ui_map")};
        co_await TellFailure(std::move(told));
        LoadMap();
    }
}

Task<> Navigator::Reload(std::function<void()> replace) {
    try {
        co_await Leave(Place::Saves::Here);
        // What the player has here stays in the copies, whatever takes its place.
        if (!co_await Service<ProgressSaver>().SaveToDisk("Reload")) {
            // Nothing has been replaced yet, so the player keeps what he has and goes to the map.
            LogError("[SceneManager] what the player has can't be saved: the game goes on with it");
            _isMoving = false;
            LoadMap();
            co_return;
        }
        if (replace) replace();
    } catch (const std::exception& error) {
        LogException("SceneManager", error);
    }
    // Reached also when the replacing failed. It goes round until a start succeeds, and a failed
    // one is told before the next try.
    for (bool isBegun = false; !isBegun;)
        isBegun = co_await BeginAgain();
}

Task<bool> Navigator::BeginAgain() {
    _isMoving = false; // the start itself moves to the first place
    StartFailedWindow::Args told;
    try {
        co_await StartGame({});
        co_return true;
    } catch (const std::exception& error) {
        told.reason = error.what();
        LogError("[SceneManager] the game can't begin again: " + told.reason);
    }
    co_await TellFailure(std::move(told));
    co_return false;
}

// The order counts: the level's result is counted before the board is saved, the screen is covered
// before the scene changes, and the board in play is left when the empty scene has taken the place
// of the old one, whose objects may need it to the end.
Task<> Navigator::Leave(Place::Saves saves) {
    CountLevelResult();
    World* world = World::Find();
    if (world && saves != Place::Saves::Nothing)
        co_await world->SaveAsync(saves == Place::Saves::InTheCloudToo);
    co_await CoverScreen();
    co_await ChangeScene("LoadingScreen", [](Scene&) {});
    Service<BoardInPlay>().Leave();
}

Task<> Navigator::Enter(Place place) {
    _loading->Set(0.3f);
    // Runs between the old board and the new one: a reset must be done before Prepare looks at the
    // board.
    if (place.before) co_await place.before();
    place = co_await Prepare(std::move(place));
    _loading->Set(0.7f);
    co_await Show(std::move(place));
}

// Where the player really gets: not everything is open to him.
Task<Navigator::Place> Navigator::Prepare(Place place) {
    PlayerJState& player = Player();
    player.Log();
    player.UpdateLastLevel();
    // The checks build on each other: an event that is over becomes the camp, and for a player
    // with levels but no camp yet, that becomes the last of his levels. The steps for map and camp
    // then see the final place.
    if (place.scene == SceneKind::Event && IsEventOver(place.level)) place = {SceneKind::Camp, "Camp"};
    if (place.scene == SceneKind::Camp && !player.IsCampEnabled && !player.Levels.IsEmpty())
        place = {SceneKind::Level, player.Levels[player.Levels.Count() - 1]->Name};
    if (place.scene == SceneKind::Map) player.UpdateAllLevels();
    if (place.scene == SceneKind::Camp) player.SetOrbCount(0);

    const auto board = co_await LevelPersistence::GetInstanceAsync(place.level);
    const bool isLevel = place.scene == SceneKind::Level || place.scene == SceneKind::Event;
    if (isLevel && IsOver(*board)) co_await board->ResetAsync();
    // What the shop has learnt to sell since this camp was begun.
    if (place.scene == SceneKind::Camp)
        board->State().ShopState.Update(LevelLoader::Instance().Get(place.level)->ShopSlots);
    Service<BoardInPlay>().Enter(board, place.scene);
    co_return place;
}

Task<> Navigator::Show(Place place) {
    if (place.scene == SceneKind::Map) {
        co_await ChangeScene("Map", BuildMapScene);
    } else {
        // The power is captured by value, as the stage may build the scene later. With 3 left and
        // a price of 5 the player ends at 0.
        co_await ChangeScene(place.level, [power = place.power](Scene& scene) {
            BuildBoardScene(scene);
            // Paid and entered in one step: whatever ends the game now, the save has both or neither.
            if (power > 0) Player().SetPower(std::max(0, Player().Power() - power));
        });
    }
    // Stays open over the new scene's first frame, so that the progress waits for the HUD too.
    const auto started = std::make_shared<ReportedProgress>(1);
    _loading->Set(1);
    Service<IProgressManager>().AddProgressive(started);
    co_await NextFrame();
    OpenHud();
    started->Set(1);
    co_await WaitForLoads();
}

} // namespace Purrfold
