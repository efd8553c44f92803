/*
 * Starts play on a board whose scene stands. BeginLevel either hands over to a win that still
 * waits for its result, or adds the clock and spawns Begin, which shows the windows, starts the
 * world, settles debts and lets the clock run. The task is tied to the hub's life.
 */
#include "level/LevelBegin.h"

#include "board/World.h"
#include "data/catalogue/LevelData.h"
#include "data/catalogue/SpeedLevelLoader.h"
#include "engine/scene/Object.h"
#include "level/LevelFinish.h"
#include "level/LevelScreens.h"
#include "level/WorldTimeout.h"
#include "state/debts/Debts.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {

const SpeedLevelData* FindSpeedPlay(const World& world) {
    if (!Service<Location>().IsLevel()) return nullptr;
    // The count goes up with a win, so a replay may find other speed data than the first play, or
    // null for a play without any.
    return SpeedLevelLoader::Instance().Get(world.levelName,
                                            Player().GetLevelByName(world.levelName)->Count());
}

bool AreHintsEnabled() {
    const auto progress = Player().CurrentLevel();
    return !Service<Location>().IsLevel() || (progress && progress->LevelHintsEnabled);
}

// The game may have ended between the last quest and the win.
bool WasWon(const World& world) {
    const LevelJState& board = world.levelState;
    if (!Service<Location>().IsLevel() || board.IsFinished || board.IsFailed) return false;
    bool hasMain = false;
    for (const QuestData* quest : world.levelData.Quests.InOrder()) {
        if (!quest->IsMain) continue;
        hasMain = true;
        if (!board.FinishedQuests.Find(quest->Name)) return false;
    }
    // Without a main quest the loop finds nothing unfinished; hasMain keeps such a level from
    // being won as soon as it opens.
    return hasMain;
}

Task<> ShowBeforeFirstPlay(World& world, const SpeedLevelData* play) {
    auto& screens = Service<LevelScreens>();
    if (play) co_await screens.ShowSpeedLevelStart(world, *play);
    if (AreHintsEnabled()) co_await screens.ShowHint(world.levelData.StartHint);
    if (world.levelData.ShowMainQuest) co_await screens.ShowMainQuest(world);
}

Task<> Begin(World& world, const SpeedLevelData* play) {
    // The windows are awaited first, so the world starts, and the clock resumes, only after the
    // player has closed them.
    if (world.levelState.AwaitsStart) co_await ShowBeforeFirstPlay(world, play);
    world.StartLevel();
    SettleDebts(); // before the player's eyes: islands open, gifts float in
    if (auto* timeout = WorldTimeout::Find()) timeout->Resume();
    if (WasWon(world)) co_return FinishLevel();
    co_await Service<LevelScreens>().ShowPlaceName(world.levelName);
}

} // namespace

void BeginLevel(World& world, Object& hub) {
    // A board that is won already needs neither clock nor windows.
    if (ResumeLevelResult(world)) return SettleDebts();
    const SpeedLevelData* play = FindSpeedPlay(world);
    if (Service<Location>().IsLevel())
        hub.Add<WorldTimeout>(world.levelState, Player().GetLevelByName(world.levelName), play);
    hub.Life() += Spawn(Begin(world, play));
}

} // namespace Purrfold
