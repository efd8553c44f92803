// How the shop comes and goes: it slides up from below the screen, and down again.
#pragma once

#include "engine/motion/Tween.h"
#include "framework/windows/Activatable.h"

namespace Purrfold {

class AlphaGroup;
class Area;
class Image;

class ShopSlide {
public:
    void Prepare(Object& window); // lays it below the screen; once
    void Appear(Component& owner, Immediately immediately, std::function<void()> shown);
    void Disappear(Component& owner, Immediately immediately, std::function<void()> gone);

private:
    void Slide(Component& owner, Immediately immediately, bool isAppearing, std::function<void()> ended);

    Area* _panel = nullptr;
    AlphaGroup* _touches = nullptr;
    Image* _shade = nullptr;
    Vec2 _rest; // where the panel stands
    Color _shadeColor;
    Tween _tween;
};

} // namespace Purrfold
