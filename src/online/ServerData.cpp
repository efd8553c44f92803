/*
 * Collects the servers' addresses from environment variables. The common host fills in the
 * endpoints first, then a setting of its own replaces each one it names. If no Url has come of
 * that, the backend inside the program takes its place.
 */
#include "online/ServerData.h"

#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/net/Http.h"
#include "online/LocalBackend.h"

#include <cstdlib>

namespace Purrfold {

namespace {

std::string Setting(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

// Passwords, tokens and saves go there.
std::string Address(const char* name) {
    std::string address = Setting(name);
    // An unset variable passes in silence, as it is an ordinary case. A refused address is logged
    // and then treated like an unset one.
    if (address.empty() || IsSafeFromOthers(address)) return address;
    LogError("[ServerData] " + std::string(name) + " is not used: nothing is sent in the clear");
    return {};
}

} // namespace

ServerData::ServerData() {
    if (const std::string host = Address("PURRFOLD_HOST"); !host.empty()) UseHost(host);
    constexpr std::pair<const char*, std::string ServerData::*> settings[] = {
        {"PURRFOLD_SERVER", &ServerData::Url},
        {"PURRFOLD_ACCOUNTS", &ServerData::AccountsUrl},
        {"PURRFOLD_CLOUD", &ServerData::CloudUrl},
        {"PURRFOLD_COLLECTOR", &ServerData::CollectorUrl},
        {"PURRFOLD_ANALYTICS", &ServerData::ProductAnalyticsUrl},
        {"PURRFOLD_TRACKER", &ServerData::TrackerUrl},
        {"PURRFOLD_VERSION", &ServerData::VersionUrl},
        {"PURRFOLD_SUPPORT", &ServerData::SupportUrl}};
    for (const auto& [name, address] : settings)
        if (std::string value = Address(name); !value.empty()) this->*address = std::move(value);
    // Read without the check for encryption: this is a bare IPv4 address to ping, not one that
    // requests go to.
    AlterPingAddr = Setting("PURRFOLD_PING");
    if (Url.empty()) Url = Service<LocalBackend>().Url;
}

// Expects a host without a slash at its end, since each path brings its own.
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
