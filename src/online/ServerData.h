// Where the game's servers are: settings, empty in the program as it is built.
#pragma once

#include <string>

namespace Purrfold {

struct ServerData {
    // $PURRFOLD_SERVER, such as "https://cats.example/connect"; without it the backend inside the program.
    ServerData();
    explicit ServerData(std::string url, std::string alterPingAddr = {})
        : Url(std::move(url))
        , AlterPingAddr(std::move(alterPingAddr)) {}

    std::string Url; // each endpoint is this and a path
    // $PURRFOLD_PING: the IPv4 address of a machine that answers pings, to tell a dead backend from a dead
    // network. Without it the backend alone decides.
    std::string AlterPingAddr;
};

} // namespace Purrfold
