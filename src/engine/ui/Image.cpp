/*
 * Paints a sprite over its area, stretched, in its own shape or partly filled, and asks the layout
 * for the sprite's size.
 */
#include "engine/ui/Image.h"

#include "engine/base/GameContext.h"
#include "engine/draw/WorldView.h"

namespace Purrfold {

void Image::SetSprite(std::string_view name) {
    SetSprite(name.empty() ? nullptr : &Service<Sprites>().Get(name));
}
void Image::SetSprite(const Sprite* sprite) {
    // The same sprite again causes no new layout.
    if (sprite == _sprite) return;
    _sprite = sprite;
    OwnArea().LayoutChanged();
}

void Image::Wish(Axis axis, SizeWish& wish) const {
    if (_sprite) wish.preferred = std::max(wish.preferred, Along(_sprite->InterfaceSize(), axis));
}

void Image::Paint(Brush& brush, const Transform& toFrame) {
    if (!_sprite) return;
    Rect area = OwnArea().Local();
    if (!BoundsOf(area, toFrame).Overlaps(brush.clip)) return;
    if (_keepsAspect) {
        const Vec2 size = _sprite->InterfaceSize();
        // A 200 x 100 sprite in a 300 x 300 area gets min(1.5, 3) = 1.5 and is centred at 300 x
        // 150. The 1e-3 guards against a sprite without width or height.
        const float scale =
            std::min(area.width / std::max(size.x, 1e-3f), area.height / std::max(size.y, 1e-3f));
        const Vec2 kept = size * scale, corner = area.Center() - kept / 2;
        area = {corner.x, corner.y, kept.x, kept.y};
    }
    Transform place = toFrame;
    // Mirrors about the middle of the area: with x 10 and width 50, 10 goes to 60 and 60 to 10. It
    // follows the fitting, so the narrowed area is the one mirrored.
    if (_isFlipped) place = toFrame * Transform{-1, 0, 0, 1, {area.x * 2 + area.width, 0}};
    const Color tint = _tint * brush.tint;
    if (_fill < 1)
        brush.painter.DrawFilled(*_sprite, area, place, tint, _fillMethod, _fill);
    else
        brush.painter.DrawIn(*_sprite, area, place, tint, _isGrey ? Ink::Grey : brush.ink);
}

// The argument only selects the overload; its value isn't read.
const std::vector<std::pair<std::string_view, FillMethod>>& WordsOf(FillMethod) {
    static const std::vector<std::pair<std::string_view, FillMethod>> words{
        {"horizontal", FillMethod::Horizontal},
        {"vertical", FillMethod::Vertical},
        {"radial", FillMethod::Radial}};
    return words;
}

} // namespace Purrfold
