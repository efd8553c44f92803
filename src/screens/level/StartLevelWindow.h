// Before a speed level: what to do, and in what time. Its clock then flies to the edge of the board.
#pragma once

#include "framework/windows/Popup.h"

namespace Purrfold {

struct LevelData;
struct SpeedLevelData;

class StartLevelWindow final : public Popup<StartLevelWindow> {
public:
    static constexpr const char* Id = "StartLevelWindow";
    struct Args {
        const LevelData* level = nullptr;
        const SpeedLevelData* play = nullptr;
    };
    void SetArgs(const Args& args);

private:
    Task<> HoldTimerBack();
    void ShowErrand(const LevelData& level);
    void BeforeCloseWindow();

    bool _isClosing = false;
};

// "1 M 30 S"
std::string TimeLimitText(int seconds);

} // namespace Purrfold
