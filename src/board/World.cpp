/*
 * Builds a board with its parts, brings it into play and takes it down again. The constructor
 * lends the world to the context only when every part stands, prepares the progress, connects its
 * signals, begins the board and then announces it; StartLevel follows at once or when it is called
 * later. From StartLevel on, the board belongs to the save. The destructor announces the end while
 * the parts still stand, then takes the world out of the context.
 */
#include "board/World.h"

#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/LevelLoader.h"
#include "state/outside/Location.h"
#include "state/outside/ProgressSaver.h"
#include "state/player/PlayerJState.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"
#include "state/save/Saves.h"

#include <algorithm>

namespace Purrfold {

namespace {
LevelJState& StateOnScreen() {
    if (LevelJState* state = Service<Location>().LevelState) return *state;
    throw std::logic_error("[World] the location has no board");
}
} // namespace

World* World::Find() {
    return GameContext::Current().Find<World>();
}

// Runs after all other members are gone, and also when the constructor throws after lending, where
// ~World does not run. Another world may have been lent meanwhile; that one stays.
World::Known::~Known() {
    if (Find() == &world) GameContext::Current().Lend<World>(nullptr);
}

// isFirstLoad is asked before Board gets the same state; the order of members in the header
// decides this, not this list.
World::World()
    : levelName(Service<Location>().Level())
    , levelState(StateOnScreen())
    , levelData(*LevelLoader::Instance().Get(levelName))
    , isFirstLoad(levelState.FieldMatrix.IsEmpty())
    , board(levelName, levelState)
    , timers(board)
    , player(*this)
    , clouds(*this)
    , bubbles(*this)
    , items(*this)
    , collecting(*this)
    , stores(*this)
    , aging(*this)
    , gifts(*this)
    , deadLand(*this)
    , merging(*this)
    , hand(*this) {
    // Until here Find gives no world or another one, so the parts' constructors must use the
    // reference they are given.
    GameContext::Current().Lend<World>(this);
    LogInfo("Loaded level " + levelName);
    levelState.ShopState.Update();
    levelState.SetInitialized(true);
    levelState.EverInitialized = true;
    if (Service<Location>().IsLevel()) PrepareProgress();
    if (isFirstLoad) {
        levelState.SetMergePoints(levelData.MergePoints);
        levelState.AwaitsStart = true;
    }
    _removing = board.OnItemRemoved.Connect(
        [this](const BoardItem& item, ItemRemoveSource) { selection.Clear(item.Id); });
    // What waited for a moment that is far away now works it out anew.
    _turningBack = timers.TurnedBack.Connect([this] {
        // Cancelled first: the awakening below may set new timers, and they must survive.
        timers.CancelAll();
        for (const BoardItem* item : board.Items())
            if (board.IsAwake(*item)) board.OnItemAwake(BoardItem(*item), Awakening::AsItWas);
    });
    clouds.OpenBought();
    board.Begin();
    Service<WorldSignals>().opened(*this);
    // A first load has just set AwaitsStart, so it waits; so does a saved board whose start never
    // came.
    if (!levelState.AwaitsStart) StartLevel();
}

World::~World() {
    if (Find() == this) Service<WorldSignals>().closing(*this);
    if (Service<Location>().IsCamp() && PlayerPersistence::Instance().IsLoaded())
        SetUserProperty("camp_land_covered_with_items", GetCoveredLandCount());
    if (Find() == this) GameContext::Current().Lend<World>(nullptr); // before its parts go
}

int World::GetCoveredLandCount() const {
    return Player().GetHealedFieldsCount() - board.Indexes.EmptyFields.Count();
}

void World::PrepareProgress() {
    auto progress = Player().GetLevelByName(levelName);
    if (!progress) {
        progress = std::make_shared<LevelProgressState>(levelName);
        Player().Levels.Add(progress);
    }
    if (!levelState.IsFinished) progress->Status = LevelProgressStatus::ACTIVE;
}

void World::JoinTheSave() const {
    Service<Saves>().Play(LevelPersistence::Find(levelName));
}

void World::StartLevel() {
    if (std::exchange(_isStarted, true)) return;
    levelState.AwaitsStart = false;
    JoinTheSave();
    if (Service<Location>().IsCamp()) {
        const Board::Act act(board);
        // Emptied as they are read, so that each finished level counts for the quests once.
        for (const std::string& level : std::exchange(Player().PendingFinishedLevels, {}))
            board.ProgressAim("level", {level});
    }
    if (const auto progress = Player().CurrentLevel()) {
        progress->Run.AllStepsCount = progress->Run.MergeStepsCount = 0;
        Service<IGameLogging>().OnLevelStarted(levelName, progress.get(), Player().Power(), levelData.Power);
    }
}

Task<> World::SaveAsync(bool toCloud) {
    // A resting chain is closed first, so that the save holds its end.
    merging.FinishAll();
    LogInfo("Saving level " + levelName);
    levelState.Log();
    co_await Service<ProgressSaver>().SaveAsync("Application unfocus", -1, toCloud);
}

Refusal World::Refuse(Refusal why, ItemId item, std::optional<CellCoords> cell) {
    if (why == Refusal::NoRoom)
        if (const auto progress = Player().CurrentLevel()) ++progress->Run.NoSpaseErrorNum;
    if (why != Refusal::None) board.Tell(Refused{why, item, cell});
    return why;
}

void World::Report(std::string act, LogValues values) {
    const auto& location = Service<Location>();
    // Whatever is neither camp nor nursery counts as a level; a special one goes without its
    // level_id.
    act += location.IsCamp() ? "_CAMP" : location.IsNursery() ? "_NURSERY" : "_LEVEL";
    if (!location.IsSpecialLevel()) values["level_id"] = levelName;
    Service<IGameLogging>().OnAnyEvent(act, values);
}
void World::Report(std::string act, const ItemData& item) {
    Report(std::move(act), {{"item_type", item.GetTypeName()}, {"item_id", item.Name}});
}

} // namespace Purrfold
