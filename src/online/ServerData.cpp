#include "online/ServerData.h"

#include "engine/base/GameContext.h"
#include "online/LocalBackend.h"

#include <cstdlib>

namespace Purrfold {

namespace {

std::string Setting(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

} // namespace

ServerData::ServerData()
    : ServerData(Setting("PURRFOLD_SERVER"), Setting("PURRFOLD_PING")) {
    if (Url.empty()) Url = Service<LocalBackend>().Url;
}

} // namespace Purrfold
