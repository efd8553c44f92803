// Tells the components of its object when that comes onto the screen and when it leaves: the message
// "OnVisibleInScreen" with a bool.
#pragma once

#include "engine/platform/Screen.h"
#include "engine/ui/Canvas.h"

namespace Purrfold {

class UIVisibilityChecker final : public Component {
public:
    void OnLateUpdate() override { ValidateVisibility(); }

    void ValidateVisibility() {
        if (!_canvas) _canvas = FindInParents<Canvas>();
        if (!_canvas) return;
        const Vec2 screen = Service<Screen>().size;
        const bool isVisible = Need<Area>().Outer().Overlaps({0, 0, screen.x, screen.y});
        if (isVisible == _isVisible) return;
        _isVisible = isVisible;
        Owner().Send("OnVisibleInScreen", &isVisible);
    }

private:
    Ref<Canvas> _canvas;
    bool _isVisible = false;
};

} // namespace Purrfold
