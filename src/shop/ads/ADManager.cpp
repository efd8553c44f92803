/*
 * Runs rewarded videos one at a time and turns the signals of an AdsService into the answer of the
 * coroutine that asked. Show leaves a Request in _request and waits; OnRewarded completes it, Fail
 * ends it with an exception, and both take it out first, so it is answered once. The showing
 * number ties a signal to its request, so a late one cannot touch the next. Initialize has to come
 * first: until then each Show is refused.
 */
#include "shop/ads/ADManager.h"

#include "engine/device/Device.h"
#include "engine/scene/Stage.h"
#include "engine/sound/Sounds.h"
#include "state/Clock.h"
#include "state/debts/Debts.h"
#include "state/outside/ProgressSaver.h"
#include "state/outside/Reporting.h"
#include "state/outside/Rewards.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/UIManager.h"
#include "ui/windows/ErrorWindow.h"

#include <cstdlib>

namespace Purrfold {

namespace {

constexpr const char* mediator = "unknown";

// A setting of the build that talks to a real service.
std::string AppKey() {
    // getenv gives null for a variable that is not set, and a std::string must not be built from
    // null.
    const char* key = std::getenv("PURRFOLD_ADS_KEY");
    return key ? key : "00000000";
}

// A placement without settings still gets its name, so the reports can tell which one was asked
// for.
ADSettings PlacementOf(std::string_view name) {
    if (const ADSettings* found = Service<IADSettingsProvider>().Settings().Find(name)) return *found;
    ADSettings unknown;
    unknown.Name = name;
    return unknown;
}

} // namespace

ADManager::ADManager(std::unique_ptr<AdsService> service)
    : _service(std::move(service)) {}

void ADManager::Initialize() {
    // A second call would connect each signal twice, and a reward would then be paid twice.
    if (IsReady()) return;
    _life += Service<Stage>().focusChanged.Connect([this](bool hasFocus) { _service->SetPaused(!hasFocus); });
    _service->Initialize(AppKey(), Service<Device>().Info().userId);
    // Read after the service has started, because a change during its start came before the signal
    // below was connected.
    _isRewardedVideoAvailable.Set(_service->IsAvailable());
    _life += _service->opened.Connect([this] { OnOpened(); });
    _life += _service->closed.Connect([this](int showing) { OnClosed(showing); });
    _life += _service->availabilityChanged.Connect([this](bool isAvailable) {
        LogInfo(std::string("[VideoRewards] Available: ") + (isAvailable ? "True" : "False"));
        _isRewardedVideoAvailable.Set(isAvailable);
    });
    _life += _service->rewarded.Connect(
        [this](int showing, const std::string& placement) { OnRewarded(showing, placement); });
    _life += _service->showFailed.Connect([this](int showing, int code, const std::string& description) {
        OnShowFailed(showing, code, description);
    });
    // Last, since readiness is what lets Show through to the service.
    SetReady();
}

bool ADManager::ContentHasAvailable(std::string_view placementName) const {
    return IsReady() && _service->IsAvailable() && !_service->IsCapped(placementName);
}

// The name is taken by value because the coroutine can outlive the caller's string.
Task<ADSettings> ADManager::Show(std::string placementName) {
    const ADSettings placement = PlacementOf(placementName);
    _askedAt = Service<Clocks>().Wall();
    Service<IGameLogging>().DlgADStart(placement, mediator);
    // Only a video that is neither closed nor overdue blocks the next. With a deadline of 160,
    // asking at 160 is refused; at 161 the old request fails as expired and the new one goes on.
    // Refuse throws, so nothing below runs after it.
    if (_request && !_request->isClosed && _request->deadline >= NowSeconds())
        Refuse(VideoRewardsErrorCode::BUSY);
    if (_request) Fail(_request->showing, VideoRewardsException(VideoRewardsErrorCode::EXPIRED));
    if (!ContentHasAvailable(placementName))
        Refuse(VideoRewardsErrorCode::PLACEMENT_CONTENT_CAPPED_OR_SERVICE_NOT_AVALIABLE);

    Request& request = _request.emplace();
    request.deadline = NowSeconds() + MaxTimeWaiting;
    // Copied out because OnRewarded and Fail empty _request while this coroutine is still waiting.
    const auto answer = request.answer;
    request.showing = _service->Show(placementName);
    co_return co_await answer;
}

void ADManager::Refuse(VideoRewardsErrorCode code) {
    LogWarning(code == VideoRewardsErrorCode::BUSY ? "[VideoRewards] Busy"
               : _service->IsAvailable()           ? "[VideoRewards] Video capped."
                                                   : "[VideoRewards] Video service unavailable.");
    if (UIManager* ui = UIManager::Find()) ui->ShowAlert("video_rewards_content_not_available");
    throw VideoRewardsException(code);
}

// ---- The service's events

void ADManager::OnOpened() {
    LogInfo("ADManager: onRewardedVideoAdOpenedEvent");
    Mixer& volumes = Service<Sounds>().Volumes();
    // Kept only if nothing is kept yet: a second opening before a close would otherwise remember
    // the silence as the player's volume.
    if (!_volume) _volume = volumes.MasterVolume();
    volumes.SetMasterVolume(0);
}

void ADManager::RestoreVolume() {
    // The kept value is emptied as it is used, so a further call leaves the volume alone.
    if (_volume) Service<Sounds>().Volumes().SetMasterVolume(*std::exchange(_volume, {}));
}

void ADManager::OnClosed(int showing) {
    LogInfo("ADManager: onRewardedVideoAdClosedEvent");
    RestoreVolume();
    // From here a new Show may take over, without waiting for the timer below.
    if (_request && _request->showing == showing) _request->isClosed = true;
    // The reward may follow the closing, so the failure waits one second. If the reward came in
    // time, Fail finds no such request and does nothing.
    _closing = Service<Scheduler>().After(RewardAfterClosing, [this, showing] {
        Fail(showing, VideoRewardsException(VideoRewardsErrorCode::EXPIRED, "closed before its reward"));
    });
}

// The reward is paid before the request is looked at. A video whose request has expired still
// pays, and only the answer is dropped.
void ADManager::OnRewarded(int showing, const std::string& placementName) {
    LogInfo("[VideoRewards] Succeed: " + placementName);
    const ADSettings placement = PlacementOf(placementName);
    auto& reports = Service<IGameLogging>();
    reports.ADView(placementName);
    Service<ProgressSaver>().CountAsPlay();
    if (auto* player = PlayerPersistence::Instance().Find()) player->IncreasePower(placement.PowerReward);
    if (!placement.MoneyReward.empty()) Owe(ToStuffList(placement.MoneyReward), RewardSource::PRESET);
    // Counted from the asking, in whole seconds: 6500 milliseconds are reported as 6.
    const std::int64_t watched = Service<Clocks>().Wall().unixMilliseconds - _askedAt.unixMilliseconds;
    reports.DlgADFinish(placement, mediator, watched / 1000);
    if (!_request || _request->showing != showing) return; // too late for whoever asked
    // Taken out before it is answered, because whoever wakes up may ask for the next video
    // straight away.
    const Request request = *std::exchange(_request, {});
    request.answer.Complete(placement);
}

void ADManager::OnShowFailed(int showing, int code, const std::string& description) {
    const VideoRewardsException reason(
        VideoRewardsErrorCode::PLACEMENT_CONTENT_CAPPED_OR_SERVICE_NOT_AVALIABLE, description,
        std::to_string(code));
    LogWarning("[VideoRewards] Fail: " + std::to_string(code) + " " + description);
    // The failure can come after the opening has muted the game; if it did not, this changes
    // nothing.
    RestoreVolume();
    Fail(showing, reason);
    ShowError(reason.what());
}

bool ADManager::Fail(int showing, const VideoRewardsException& reason) {
    if (!_request || _request->showing != showing) return false;
    const Request request = *std::exchange(_request, {});
    request.answer.Fail(std::make_exception_ptr(reason));
    return true;
}

} // namespace Purrfold
