// A popup that is there and gone at once.
#pragma once

#include "framework/windows/Popup.h"

namespace Purrfold {

template <class Derived> class InstantPopup : public Popup<Derived> {
public:
    void Activate(Immediately) override { this->SetState(ActivatableState::Active); }
    void Deactivate(Immediately) override { this->SetState(ActivatableState::Inactive); }
    void OnStarted() override {}
};

} // namespace Purrfold
