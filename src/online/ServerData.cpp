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

ServerData::ServerData() {
    if (const std::string host = Setting("PURRFOLD_HOST"); !host.empty()) UseHost(host);
    constexpr std::pair<const char*, std::string ServerData::*> settings[] = {
        {"PURRFOLD_SERVER", &ServerData::Url},
        {"PURRFOLD_PING", &ServerData::AlterPingAddr},
        {"PURRFOLD_ACCOUNTS", &ServerData::AccountsUrl},
        {"PURRFOLD_CLOUD", &ServerData::CloudUrl},
        {"PURRFOLD_COLLECTOR", &ServerData::CollectorUrl},
        {"PURRFOLD_ANALYTICS", &ServerData::ProductAnalyticsUrl},
        {"PURRFOLD_TRACKER", &ServerData::TrackerUrl},
        {"PURRFOLD_VERSION", &ServerData::VersionUrl},
        {"PURRFOLD_SUPPORT", &ServerData::SupportUrl}};
    for (const auto& [name, address] : settings)
        if (std::string value = Setting(name); !value.empty()) this->*address = std::move(value);
    if (Url.empty()) Url = Service<LocalBackend>().Url;
}

void ServerData::UseHost(const std::string& host) {
    Url = host + "/connect";
    AccountsUrl = host + "/accounts";
    CloudUrl = host;
    CollectorUrl = host + "/collector/";
    ProductAnalyticsUrl = host + "/analytics";
    TrackerUrl = host + "/tracker";
    VersionUrl = host + "/version.json";
    SupportUrl = host + "/report/";
}

} // namespace Purrfold
