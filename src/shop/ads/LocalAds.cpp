/*
 * Plays a pretend video in place of an ads service and reports it through the same signals. Show
 * makes the picture and passes its signals on with the showing number; PretendVideo counts the
 * seconds, gives the reward once and closes itself. The count for each placement and day is kept
 * in Preferences.
 */
#include "shop/ads/LocalAds.h"

#include "data/texts/TranslateManager.h"
#include "engine/files/Preferences.h"
#include "engine/scene/Stage.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "state/Clock.h"
#include "state/player/PlayerJState.h"

namespace Purrfold {

namespace {

std::string KeyOf(std::string_view placement) {
    return "pretend_videos_" + std::string(placement);
}

// "3.7.2024 2": so many on that day.
int ShownToday(std::string_view placement) {
    const std::string text = Service<Preferences>().GetText(KeyOf(placement));
    const std::string today = DayKey(Now()) + " ";
    // An entry of another day does not match and counts as 0, so nothing has to be reset at
    // midnight.
    return text.starts_with(today) ? std::atoi(text.c_str() + today.size()) : 0;
}

} // namespace

bool LocalAds::IsCapped(std::string_view placement) const {
    return ShownToday(placement) >= ShowingsADay;
}

int LocalAds::Show(const std::string& placement) {
    const int showing = ++_showings;
    // The error is used up by reading it, so just one showing fails.
    if (const int error = std::exchange(errorOfNext, 0)) {
        // It fails a frame later because the caller learns the number only from the return value,
        // and needs it to know its own showing.
        _life += Service<Scheduler>().NextFrame(
            [this, showing, error] { showFailed(showing, error, "the film has torn"); });
        return showing;
    }
    auto& video = Service<Templates>().Make<PretendVideo>("Overlays/PretendVideo");
    Service<Stage>().KeepAcrossScenes(video.Owner());
    video.Life() += video.rewarded.Connect([this, showing, placement] {
        // Counted at the reward and not at the opening: a video closed early takes nothing from
        // the day's number.
        Service<Preferences>().Set(KeyOf(placement),
                                   DayKey(Now()) + " " + std::to_string(ShownToday(placement) + 1));
        rewarded(showing, placement);
    });
    video.Life() += video.closed.Connect([this, showing] { closed(showing); });
    opened();
    return showing;
}

void PretendVideo::OnCreated() {
    auto& texts = Service<ITranslateManager>();
    SetText("Title", texts.Get("pretend_video_title"));
    SetText("Note", texts.Get("pretend_video_note"));
    Life() += Owner().NeedChild("Close").Need<Button>().clicked.Connect([this] { Close(); });
}

void PretendVideo::Close() {
    // The signal goes out while the object still exists, as its listeners are kept in the object's
    // own Life.
    closed();
    Owner().Destroy();
}

void PretendVideo::OnUpdate() {
    _shown += Service<Clocks>().RealDelta();
    Owner().NeedChild("Bar").Need<ProgressBar>().SetValue(std::min(1.f, _shown / Length));
    constexpr float farewell = 2;
    // With a length of 6 the film closes by itself after 8 seconds. Nothing may be touched after
    // Close, which destroys the owner.
    if (_isRewarded && _shown > Length + farewell) return Close();
    if (_isRewarded || _shown < Length) return;
    // Set before the signal, so that the reward is given once however many frames follow.
    _isRewarded = true;
    SetText("Note", Service<ITranslateManager>().Get("pretend_video_rewarded"));
    rewarded();
}

void AddAdsComponents(ComponentRegistry& registry) {
    registry.Add<PretendVideo>("PretendVideo");
}

} // namespace Purrfold
