// Where the game's servers are: settings, empty in the program as it is built. What has no address is not
// there, and nothing is sent to it; nor is anything to an address without encryption, but on this machine.
#pragma once

#include <string>

namespace Purrfold {

struct ServerData {
    ServerData(); // from the environment
    explicit ServerData(std::string url, std::string alterPingAddr = {})
        : Url(std::move(url))
        , AlterPingAddr(std::move(alterPingAddr)) {}

    // $PURRFOLD_SERVER, such as "https://cats.example/connect"; without it a clock inside the program. Each
    // endpoint is this and a path.
    std::string Url;
    // $PURRFOLD_PING: the IPv4 address of a machine that answers pings, to tell a dead backend from a dead
    // network. Without it the backend alone decides.
    std::string AlterPingAddr;

    std::string AccountsUrl;         // $PURRFOLD_ACCOUNTS: who the player is
    std::string CloudUrl;            // $PURRFOLD_CLOUD: keeps his progress, below "/apps/"
    std::string CollectorUrl;        // $PURRFOLD_COLLECTOR: the game's own reports; ends with "/"
    std::string ProductAnalyticsUrl; // $PURRFOLD_ANALYTICS
    std::string TrackerUrl;          // $PURRFOLD_TRACKER
    std::string VersionUrl; // $PURRFOLD_VERSION: a document that names the newest version of the game
    std::string SupportUrl; // $PURRFOLD_SUPPORT: takes what players write to us

    // $PURRFOLD_HOST: one machine that is all of them, as the stand-in is: "https://localhost:8443".
    void UseHost(const std::string& host);
};

} // namespace Purrfold
