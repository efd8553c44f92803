#include "online/ServiceEndpoints.h"

#include "engine/base/GameContext.h"
#include "engine/device/Device.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>

namespace Purrfold::ServiceEndpoints {

std::string GetCDN(std::string version) {
    std::ranges::transform(version, version.begin(),
                           [](unsigned char letter) { return char(std::tolower(letter)); });
    const bool isTriedOut = version.find("rc") != version.npos;
    const char* address = std::getenv(isTriedOut ? "PURRFOLD_CDN_RC" : "PURRFOLD_CDN");
    return address ? address : "";
}

std::string GetCDN() {
    return GetCDN(Service<Device>().Info().appVersion);
}

} // namespace Purrfold::ServiceEndpoints
