// One ICMP echo request ("ping"). A system that forbids it is like an address that never answers.
#pragma once

#include <string>

namespace Purrfold {

class Echo {
public:
    explicit Echo(const std::string& ipv4Address); // sends at once; an empty address sends nothing
    ~Echo();
    Echo(const Echo&) = delete;
    Echo& operator=(const Echo&) = delete;

    // Never waits: ask once a frame.
    bool IsAnswered();

private:
    int _socket = -1;
    bool _answered = false;
};

} // namespace Purrfold
