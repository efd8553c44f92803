// The player has too little power for a level: buy it, watch a video, or wait for the next piece.
#pragma once

#include "framework/windows/Popup.h"

namespace Purrfold {

class SuggestIncreasePowerToMaxWindow final : public Popup<SuggestIncreasePowerToMaxWindow> {
public:
    static constexpr const char* Id = "SuggestIncreasePowerToMaxWindow";
    using Args = NoArgs;
    void SetArgs(const Args& args);
    void OnStarted() override;

private:
    void UpdateView();
    void InvalidateBackTimer();
    Task<> BuyBtnClick();
    void OnShopClosed();
    void CloseMe();

    Connection _backTimer, _shop;
    std::int64_t _secondsLeft = 0;
    bool _hasPowerCome = false; // while it was open
    bool _isAsking = false;     // whether he really wants to buy
};

} // namespace Purrfold
