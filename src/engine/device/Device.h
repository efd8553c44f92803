// What the game may know about the machine it runs on, and the few things it asks of it.
#pragma once

#include "engine/base/Result.h"

#include <atomic>
#include <filesystem>
#include <memory>
#include <string>

namespace Purrfold {

struct DeviceInfo {
    std::string id;     // of the data folder where it lies: the same at each start, and of no use to others
    std::string userId; // the player's number, as others are told it; doesn't lead back to the device
    std::string model;
    std::string system;   // "Debian GNU/Linux 12 (bookworm)"
    std::string language; // its English name: "Korean"
    std::string appVersion;
    int screenWidth = 0, screenHeight = 0;
    float dotsPerInch = 0;
};

class Device {
public:
    Device();

    const DeviceInfo& Info() const { return _info; }

    // In the player's browser or mail program. Takes http, https and mailto only. Whether there is such a
    // program may turn out a moment later: then the flag is set.
    using HasFailed = std::shared_ptr<const std::atomic<bool>>;
    Result<HasFailed> OpenUrl(const std::string& url) const;
    Result<HasFailed> OpenFolder(const std::filesystem::path& folder) const; // in his file manager

private:
    static Result<HasFailed> OpenOutside(std::string address);

    DeviceInfo _info;
};

// Starts the program afresh with the same arguments. Comes back only if that fails; whatever has to be saved
// must be saved before, so `main` calls it once the game context is gone.
void RestartProgram();

// "ko_KR.UTF-8" is "Korean"; "Unknown" for what no language is known by.
std::string LanguageOfLocale(const std::string& locale);

} // namespace Purrfold
