#include "data/catalogue/SpeedLevelLoader.h"
#include "engine/base/Log.h"
#include "state/outside/GameLogging.h"
#include "state/outside/Location.h"
#include "state/outside/ProgressSaver.h"
#include "state/outside/Rewards.h"
#include "state/player/PlayerJState.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

void Location::SetLevel(std::string name) {
    _level = std::move(name);
    if (auto* player = PlayerPersistence::Instance().Find()) player->LastLocation = _level;
}

bool Location::IsSpeedLevel() const {
    if (!IsLevel()) return false;
    const auto* player = PlayerPersistence::Instance().Find();
    const auto progress = player ? player->GetLevelByName(_level) : nullptr;
    return SpeedLevelLoader::Instance().Get(_level, progress ? progress->Count() : 0) != nullptr;
}

void SetUserProperty(std::string_view name, LogValue value) {
    Service<IGameLogging>().SetUserProperties({{std::string(name), std::move(value)}});
}

Task<RewardCheckResult> Rewards::SendToCampAsync(StuffList stuff, RewardSource, RewardOptions) {
    LogWarning("[Rewards] nobody can give " + StuffBase::ToString(stuff));
    co_return RewardCheckResult::ERROR;
}
Task<RewardCheckResult> Rewards::GiveStuffs(StuffList stuff, RewardSource source, RewardOptions options) {
    return SendToCampAsync(std::move(stuff), source, std::move(options));
}

namespace {
// The camp may be saved with the goods already: a crash before the next save would make the player owed them
// again. At the end of the frame, because whatever led here may still be half done.
Task<> SaveReceipt() {
    co_await EndOfFrame();
    co_await Service<ProgressSaver>().SaveAsync("Sent to the camp");
}
} // namespace

Task<bool> DeliverToCamp(StuffList stuff, RewardSource source, RewardOptions options) {
    const std::string goods = StuffBase::ToString(stuff);
    try {
        const auto result =
            co_await Service<Rewards>().SendToCampAsync(std::move(stuff), source, std::move(options));
        if (result == RewardCheckResult::SUCCESS || result == RewardCheckResult::IMPOSSIBLE) {
            Spawn(SaveReceipt()).Release();
            co_return true;
        }
    } catch (const std::exception& error) {
        LogException("Rewards", error);
    }
    LogError("[Rewards] still owed: " + goods);
    co_return false;
}

Task<> ProgressSaver::SaveAsync(std::string, int, bool) {
    co_return;
}

Task<> LocalProgressSaver::SaveAsync(std::string reason, int, bool) {
    LogInfo("[LocalProgressSaver] " + reason);
    co_await PlayerPersistence::Instance().SaveAsync();
    if (const auto board = LevelPersistence::Find(Service<Location>().Level())) co_await board->SaveAsync();
}

} // namespace Purrfold
