// Offers a newer version of the game, or the gift for having it.
#pragma once

#include "framework/windows/Popup.h"

namespace Purrfold {

class AppVersionUpdateWindow final : public Popup<AppVersionUpdateWindow> {
public:
    static constexpr const char* Id = "AppVersionUpdateWindow";
    enum class Mode { Undefined = 0, Update = 1, Reward = 2 };
    struct Args {
        Mode mode{};
    };
    void SetArgs(const Args& args);
};

// Asks in the camp, a moment after the player has come home.
void WatchForUpdates();

} // namespace Purrfold
