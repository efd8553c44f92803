// All servers of the game in one: accounts, the backend with its store, the cloud that keeps progress, and
// those who take reports. They refuse what real ones refuse. Any thread may use them.
//
//     StandInServers servers;                                            // for a test
//     const auto serving = servers.ServeInside("https://cats.test");
#pragma once

#include "engine/net/HttpClient.h"

#include <filesystem>
#include <mutex>

namespace Purrfold {

class StandInServers {
public:
    StandInServers();                                      // forget everything when they go
    explicit StandInServers(std::filesystem::path folder); // keep it there
    ~StandInServers();

    HttpAnswer Answer(const HttpRequest& request);
    // Sets the game's addresses, too.
    Connection ServeInside(const std::string& host);

    // For tests: what is answered in place of everything below a path, such as 500 for "/collector". 0 hangs
    // up.
    void Fail(const std::string& path, int status);
    void Mend();
    void ExpireTokens(); // all that were given out
    // What has arrived, a line each: "collector", "analytics", "tracker", "events", "reports".
    std::vector<std::string> Received(const std::string& what) const;
    int CountRequests(const std::string& path) const; // below it

private:
    struct State;
    struct Visit;
    void Keep();

    mutable std::mutex _lock;
    std::unique_ptr<State> _state;
    std::filesystem::path _folder;
};

} // namespace Purrfold
