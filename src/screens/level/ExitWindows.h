// Leaving a level: on purpose, or because it was lost.
#pragma once

#include "framework/windows/Popup.h"

namespace Purrfold {

class ExitLevelWindow final : public Popup<ExitLevelWindow> {
public:
    static constexpr const char* Id = "ExitLevelWindow";
    using Args = NoArgs;
    void SetArgs(const Args& args);
};

// Against the clock the player may rather want more time.
class ExitSpeedLevelWindow final : public Popup<ExitSpeedLevelWindow> {
public:
    static constexpr const char* Id = "ExitSpeedLevelWindow";
    using Args = NoArgs;
    void SetArgs(const Args& args);
};

class LevelFailedWindow final : public Popup<LevelFailedWindow> {
public:
    static constexpr const char* Id = "LevelFailedWindow";
    using Args = NoArgs;
    void SetArgs(const Args& args);

private:
    Task<> BuyMoves();
};

// The one that fits the level in play.
void ShowExitLevelWindow();

} // namespace Purrfold
