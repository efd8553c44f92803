/*
 * Turns the wishes of buttons into moves between scenes. The methods check whether the place is
 * open to the player or his power is enough, work out the price, and leave the move to GameScene.
 * HasPower only compares; the price is handed on with the move. LoadCamp and ExitToMap report
 * before they leave, because the report reads the board in Location.
 */
#include "screens/level/SceneInterface.h"

#include "board/World.h"
#include "data/catalogue/LevelLoader.h"
#include "data/catalogue/SpeedLevelLoader.h"
#include "level/LevelScreens.h"
#include "state/outside/GameScene.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"
#include "ui/Doors.h"
#include "ui/windows/InfoWindows.h"

namespace Purrfold {

namespace {

void ReportFinish() {
    const auto progress = Player().CurrentLevel();
    const LevelJState* board = Service<Location>().LevelState;
    // LoadCamp is also called from the map, where there may be nothing to report.
    if (!progress || !board) return;
    const bool isSpeedLevel = SpeedLevelLoader::Instance().Get(progress->Name, progress->Count()) != nullptr;
    Service<IGameLogging>().LevelFinish(*progress, isSpeedLevel, board->Time, board->Points());
}

// A price of 0 passes whatever the player has. When power is lacking this opens the power window
// itself, so callers just stop.
bool HasPower(int power) {
    const bool isEnough = power <= 0 || Player().Power() >= power;
    if (!isEnough) Service<Doors>().power();
    return isEnough;
}

} // namespace

int SceneInterface::ContinuePrice(const LevelData& level) {
    // Whole numbers: a power of 10 gives 3, and 2 gives 0, which is raised to 1. Going on is never
    // free by this price.
    return std::max(1, level.Power / 3);
}

void SceneInterface::LoadCamp() const {
    if (!Player().IsCampEnabled) {
        ShowInfo("NoCampHintWindow");
        return;
    }
    ReportFinish();
    Service<GameScene>().LoadCamp();
}

void SceneInterface::LoadNursery() const {
    if (!Player().IsNurseryEnabled) {
        ShowInfo("NoCampHintWindow");
        return;
    }
    Service<GameScene>().LoadNursery();
}

void SceneInterface::FailAndLoadNursery() const {
    // Leads to the hint there; the level is not given up and no power is asked.
    if (!Player().IsNurseryEnabled) return LoadNursery();
    Service<GameScene>().LoadNursery(LevelLoader::Instance().Get(Service<Location>().Level())->Power);
}

void SceneInterface::LoadMap() const {
    Player().UpdateLastLevel();
    Service<GameScene>().LoadMap();
}
void SceneInterface::ExitToMap() const {
    ReportFinish();
    LoadMap();
}

void SceneInterface::LoadLevel(Continuing continuing) const {
    const std::string name = LevelName.empty() ? Player().GetNextLevel().value_or("") : LevelName;
    if (name.empty()) return Service<LevelScreens>().ShowAlert("no_levels");
    const LevelData& level = *LevelLoader::Instance().Get(name);
    const bool isPaused = LevelPersistence::IsPaused(Player().GetLevelByName(name).get());
    // For a power of 10: a fresh level costs 10, a paused one 3, and a paused one with IsFree 0.
    // IsFree changes nothing for a level that is not paused.
    const int price = !isPaused ? level.Power : continuing == Continuing::IsFree ? 0 : ContinuePrice(level);
    if (HasPower(price)) Service<GameScene>().LoadLevel(name, price);
}

void SceneInterface::ResetLevel() const {
    const std::string name = LevelName.empty() ? Service<Location>().Level() : LevelName;
    const int price = LevelLoader::Instance().Get(name)->Power;
    // Nothing is marked or reported unless the replay really starts.
    if (!HasPower(price) || !Service<GameScene>().ReplayLevel(name, price)) return;
    // Only for the level in play: one named by LevelName is not being left here.
    if (const auto progress = Player().GetLevelByName(name); progress && LevelName.empty()) {
        progress->Status = LevelProgressStatus::RESTART;
        ReportFinish();
    }
}

void SceneInterface::TryContinueFailed() const {
    World* world = World::Find();
    if (!world || !world->levelState.IsFailed) return;
    LevelJState& board = world->levelState;
    // The purchase comes last in the condition, so nothing is bought for a board that is finished
    // or out of time.
    if (!board.IsFinished && board.Timeout() > 0 && world->player.BuyMergePoints()) return;
    board.IsFinished = true; // this board is over, the level is not won
    LoadMap();
}

} // namespace Purrfold
