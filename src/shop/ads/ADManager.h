// One rewarded video at a time, and what its placement pays. See `IADManager` for how to ask for one.
#pragma once

#include "shop/ads/AdsService.h"
#include "state/outside/Ads.h"

#include <memory>
#include <optional>

namespace Purrfold {

class ADManager final : public IADManager {
public:
    static constexpr std::int64_t MaxTimeWaiting = 60; // server seconds
    // A reward may still come when the video is closed already.
    static constexpr RealSeconds RewardAfterClosing{1};

    explicit ADManager(std::unique_ptr<AdsService> service);

    void Initialize() override;
    bool ContentHasAvailable(std::string_view placementName) const override;
    Task<ADSettings> Show(std::string placementName) override;

private:
    struct Request {
        Request() {} // optional::emplace needs it before the class is complete
        int showing = 0;
        bool isClosed = false;     // its reward could still come
        std::int64_t deadline = 0; // server seconds
        TaskSource<ADSettings> answer;
    };

    void Refuse(VideoRewardsErrorCode code);
    void OnOpened();
    void OnClosed(int showing);
    void RestoreVolume();
    void OnRewarded(int showing, const std::string& placement);
    void OnShowFailed(int showing, int code, const std::string& description);
    // False when this showing is no longer waited for.
    bool Fail(int showing, const VideoRewardsException& reason);

    std::unique_ptr<AdsService> _service;
    std::optional<Request> _request;
    std::optional<float> _volume; // before the video
    WallTime _askedAt;            // the last time that anybody asked for one
    Lifetime _life;
    Connection _closing;
};

} // namespace Purrfold
