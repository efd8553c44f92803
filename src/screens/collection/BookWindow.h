// A window that fills the screen and fades in and out: the player's books.
#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Groups.h"
#include "framework/windows/Popup.h"

namespace Purrfold {

// Input is off from the start of either fade and comes back only when the opening one has ended,
// together with the Active state. A derived window needs an AlphaGroup on its object and a cross
// at Book/Close.
template <class Derived> class BookWindow : public Popup<Derived> {
public:
    void OnStarted() override {} // it fades instead of growing
    void Activate(Immediately) override {
        constexpr float appearing = 0.5f;
        this->SetState(ActivatableState::ToActive);
        Panel().SetAlpha(0);
        Panel().SetInteractable(false);
        Fade(1, appearing, [this] {
            Panel().SetInteractable(true);
            this->SetState(ActivatableState::Active);
        });
    }
    void Deactivate(Immediately) override {
        constexpr float disappearing = 0.3f;
        this->SetState(ActivatableState::ToInactive);
        Panel().SetInteractable(false);
        Fade(0, disappearing, [this] { this->SetState(ActivatableState::Inactive); });
    }
    void TurnAway() override { this->PressCross("Book/Close"); }

private:
    AlphaGroup& Panel() const { return this->template Need<AlphaGroup>(); }
    // Two fades would pull the alpha both ways, so the old one is ended first. The new one starts
    // from the alpha reached: closing at 0.4 goes from 0.4 to 0 in 0.3 seconds.
    void Fade(float alpha, float seconds, std::function<void()> done) {
        Service<Tweens>().Kill(*this);
        Tween::Value<float>(*this, Panel().Alpha(), alpha, seconds, [this](float a) { Panel().SetAlpha(a); })
            .Unscaled()
            .With(Ease::Linear)
            .OnComplete(std::move(done));
    }
};

} // namespace Purrfold
