// Tells whoever listens that its object was tapped.
#pragma once

#include "engine/base/Signal.h"
#include "engine/input/Touch.h"

namespace Purrfold {

class Clickable final : public Component, public IPointerClick {
public:
    Signal<Clickable&> OnClick;

    void OnPointerClick(const Touch&) override { OnClick(*this); }
};

} // namespace Purrfold
