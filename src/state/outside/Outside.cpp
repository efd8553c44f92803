/*
 * Ties the player's place to his saved state, and gives saving an idle default and a local form.
 * The local one writes through `Saves`, and each `SaveAsync` sets the timer that will call it
 * again.
 */
#include "data/catalogue/SpeedLevelLoader.h"
#include "engine/base/Log.h"
#include "state/outside/Location.h"
#include "state/outside/ProgressSaver.h"
#include "state/outside/Reporting.h"
#include "state/outside/Rewards.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "state/save/Saves.h"

namespace Purrfold {

void Location::SetLevel(std::string name) {
    _level = std::move(name);
    // Read from `_level`, since `name` has been moved from. While no player is found, only the
    // location itself changes.
    if (auto* player = PlayerPersistence::Instance().Find()) player->LastLocation = _level;
}

bool Location::IsSpeedLevel() const {
    if (!IsLevel()) return false;
    const auto* player = PlayerPersistence::Instance().Find();
    const auto progress = player ? player->GetLevelByName(_level) : nullptr;
    // Without a player or progress the count is 0, as for a level not yet begun.
    return SpeedLevelLoader::Instance().Get(_level, progress ? progress->Count() : 0) != nullptr;
}

void SetUserProperty(std::string_view name, LogValue value) {
    Service<IGameLogging>().SetUserProperties({{std::string(name), std::move(value)}});
}

Task<bool> ProgressSaver::SaveToDisk(std::string) {
    co_return false;
}
Task<> ProgressSaver::SaveAsync(std::string, int, bool) {
    co_return;
}

void LocalProgressSaver::Ask() {
    Service<Saves>().Ask();
}

Task<bool> LocalProgressSaver::SaveToDisk(std::string reason) {
    LogInfo("[LocalProgressSaver] " + reason);
    co_return co_await Service<Saves>().WriteAsync();
}

Task<> LocalProgressSaver::SaveAsync(std::string reason, int, bool) {
    // Set before the write, so that a failed one still gets another try 300 seconds later.
    StartTimer();
    co_await SaveToDisk(std::move(reason));
}

void LocalProgressSaver::StartTimer() {
    constexpr RealSeconds interval{300};
    _timer = Service<Scheduler>().After(interval,
                                        [this] { Spawn(SaveAsync("Save interval", -1, true)).Release(); });
}

} // namespace Purrfold
