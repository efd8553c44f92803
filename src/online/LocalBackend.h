// The backend for players without a server: answers the game's requests inside the program. Tests make it
// fail, stall or live in another time.
#pragma once

#include "engine/net/HttpClient.h"

#include <cstdint>

namespace Purrfold {

class LocalBackend {
public:
    LocalBackend();

    // A name that no real server can have.
    const std::string Url = "https://purrfold.invalid/connect";

    // How far the server's clock is ahead of the device's.
    std::int64_t clockAheadMilliseconds = 0;
    // Each answer comes so late.
    RealSeconds delay;
    // Every request fails with this status; 0 is "as it should be".
    int failure = 0;

private:
    HttpAnswer Answer(const HttpRequest& request) const;

    Connection _serving;
};

} // namespace Purrfold
