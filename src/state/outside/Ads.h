// Rewarded videos, asked for by the name of their placement in "Data\ads\ads_placements". There are none
// until the shop binds its own.
//
//     button.SetInteractable(Service<IADManager>().ContentHasAvailable("video_chest"));
//     ...
//     if (co_await WatchVideo("video_chest")) GiveTheReward();
#pragma once

#include "data/settings/LinkSettings.h"
#include "engine/time/Task.h"
#include "framework/observe/Property.h"

#include <stdexcept>

namespace Purrfold {

enum class VideoRewardsErrorCode {
    NOT_ENABLED = 0,
    BUSY = 1,
    PLACEMENT_CONTENT_CAPPED_OR_SERVICE_NOT_AVALIABLE = 2,
    EXPIRED = 3, // closed before its reward, or never answered
};

// Why a video gave no reward. Its text is for the log and for reports.
class VideoRewardsException final : public std::runtime_error {
public:
    explicit VideoRewardsException(VideoRewardsErrorCode code, const std::string& description = {},
                                   std::string providerErrorCode = {});
    VideoRewardsErrorCode Code;
    std::string ProviderErrorCode; // the ads service's own number
};

class IADManager : public GameService<> {
public:
    void Initialize() override { SetReady(); }

    // Whether there is any video at all. Buttons follow it and then ask for their placement.
    const Property<bool>& IsRewardedVideoAvailable() const { return _isRewardedVideoAvailable; }
    virtual bool ContentHasAvailable(std::string_view /*placementName*/) const { return false; }
    // Ends when the video was watched to its reward; the placement's own money and power are given by then.
    // Otherwise fails with a VideoRewardsException, of which the player has heard already.
    virtual Task<ADSettings> Show(std::string placementName);

protected:
    Property<bool> _isRewardedVideoAvailable;
};

// Show that never throws: whether the player has earned the reward.
Task<bool> WatchVideo(std::string placementName);

} // namespace Purrfold
