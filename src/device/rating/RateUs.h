// Asks once in a run how the player likes the game, when he has opened enough land and has not told yet.
#pragma once

#include "engine/time/Clocks.h"
#include "framework/windows/Popup.h"

namespace Purrfold {

class WindowManager;

class RateUsWindow final : public Popup<RateUsWindow> {
public:
    static constexpr const char* Id = "RateUsWindow";
    using Args = NoArgs;
    void SetArgs(const Args& args);

private:
    void Choose(int rating);
    void Rate();
    void Report(std::string_view exit) const;

    int _rating = 0; // none yet
    RealSeconds _start;
};

void ShowRateUsWindow(int openedClouds);
void RegisterRateUs(WindowManager& windows);

} // namespace Purrfold
