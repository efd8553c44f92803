// A speed level gives a cat. The player can have a second one for gems before it goes home.
#pragma once

#include "data/formats/StuffMoney.h"
#include "engine/input/Touch.h"
#include "framework/windows/Popup.h"

namespace Purrfold {

struct CatData;

class LevelResultDuplicateEffectWindow final : public Popup<LevelResultDuplicateEffectWindow>,
                                               public IPointerClick {
public:
    static constexpr const char* Id = "LevelResultDuplicateEffectWindow";
    using Args = NoArgs;
    LevelResultDuplicateEffectWindow() {
        SetTiming({.appear = 0.75f, .disappear = 0.35f});
        SetVanishes();
    }
    void SetArgs(const Args& args);
    void OnPointerClick(const Touch& touch) override;

private:
    void ShowReward(Object& block);
    void PlayOpening();
    void OnClickContinue();
    Task<> OnClickBuy();
    void Settle(bool isDoubled); // nothing more to decide: a tap leaves

    Tween _opening;
    MoneyList _price; // of the second one, drawn
    bool _isSettled = false, _canLeave = false;
};

} // namespace Purrfold
