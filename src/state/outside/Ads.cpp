/*
 * Builds the error that explains a missing video reward, and supplies the manager that has no
 * videos to show. WatchVideo awaits Show of whichever manager is bound and turns that error into a
 * log line and false, so its callers need only a yes or no.
 */
#include "state/outside/Ads.h"

namespace Purrfold {

namespace {

const char* NameOf(VideoRewardsErrorCode code) {
    switch (code) {
    case VideoRewardsErrorCode::NOT_ENABLED:
        return "NOT_ENABLED";
    case VideoRewardsErrorCode::BUSY:
        return "BUSY";
    case VideoRewardsErrorCode::PLACEMENT_CONTENT_CAPPED_OR_SERVICE_NOT_AVALIABLE:
        return "PLACEMENT_CONTENT_CAPPED_OR_SERVICE_NOT_AVALIABLE";
    case VideoRewardsErrorCode::EXPIRED:
        return "EXPIRED";
    }
    // Reached only by a value outside the enum.
    return "";
}

} // namespace

// The base class is initialised first, so the message still has the provider's code when it is
// moved into the member afterwards.
VideoRewardsException::VideoRewardsException(VideoRewardsErrorCode code, const std::string& description,
                                             std::string providerErrorCode)
    : std::runtime_error(std::string("VideoRewardsError [Code: ") + NameOf(code) +
                         ", ProviderErrorCode: " + providerErrorCode + ", Description:" + description + "]")
    , Code(code)
    , ProviderErrorCode(std::move(providerErrorCode)) {}

Task<ADSettings> IADManager::Show(std::string) {
    throw VideoRewardsException(VideoRewardsErrorCode::PLACEMENT_CONTENT_CAPPED_OR_SERVICE_NOT_AVALIABLE);
    // Never reached, but it makes this function a coroutine, so the throw happens inside the task
    // and not as a plain call's exception.
    co_return ADSettings();
}

Task<bool> WatchVideo(std::string placementName) {
    try {
        co_await Service<IADManager>().Show(std::move(placementName));
        co_return true;
    } catch (const VideoRewardsException& error) {
        LogInfo(std::string("[WatchVideo] ") + error.what());
        co_return false;
    }
}

} // namespace Purrfold
