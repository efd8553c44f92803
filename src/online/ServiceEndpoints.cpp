/*
 * Picks the address of the game's documents by version: one that contains "rc" in any case, such
 * as "1.4.0-RC2", reads its own variable. An unset variable gives an empty text.
 */
#include "online/ServiceEndpoints.h"

#include "engine/base/GameContext.h"
#include "engine/device/Device.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>

namespace Purrfold {

std::string ServiceEndpoints::GetCDN() {
    std::string version = Service<Device>().Info().appVersion;
    std::ranges::transform(version, version.begin(), [](unsigned char c) { return std::tolower(c); });
    const bool isCandidate = version.find("rc") != version.npos;
    const char* address = std::getenv(isCandidate ? "PURRFOLD_CDN_RC" : "PURRFOLD_CDN");
    return address ? address : "";
}

} // namespace Purrfold
