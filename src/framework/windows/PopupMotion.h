// How popups come and go: the panel grows and fades in while what lies behind darkens.
#pragma once

#include "engine/motion/Tween.h"

namespace Purrfold {

class AlphaGroup;
class Image;

struct PopupTiming {
    float appear = 0.75f, disappear = 0.5f; // seconds of growing and shrinking; the rest follows from them
    Ease shrinking = Ease::OutQuad;
};

class PopupMotion {
public:
    PopupTiming timing;

    // Hides the window: its child "Window", or all of it without one, and its child "Shade". Once.
    void Prepare(Object& window);
    // Both begin where the other one stopped.
    void Appear(Component& owner, std::function<void()> shown);
    void Disappear(Component& owner, std::function<void()> gone);
    void Stop(); // not to be touched any more

    AlphaGroup* Panel() const { return _panel; }

private:
    AlphaGroup* _panel = nullptr;
    Image* _shade = nullptr;
    Color _initialColor;
    Tween _tween;
};

} // namespace Purrfold
