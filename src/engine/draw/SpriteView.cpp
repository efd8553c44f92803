/*
 * Draws one sprite under the transform it is handed, mirrored by the flip and tinted, and reports
 * the area it covers in the world. Without a sprite, painting does nothing and the bounds are an
 * empty rectangle at the object's position.
 */
#include "engine/draw/SpriteView.h"

#include "engine/base/GameContext.h"
#include "engine/scene/Object.h"

namespace Purrfold {

void SpriteView::SetSprite(std::string_view name) {
    _sprite = name.empty() ? nullptr : &Service<Sprites>().Get(name);
}

void SpriteView::SetDeadLook(Color color, float brightness) {
    _isDead = true;
    _deadTint = {color.r * brightness, color.g * brightness, color.b * brightness, color.a};
}

void SpriteView::Paint(Painter& painter, const Transform& toFrame, float alpha) {
    if (!_sprite) return;
    Transform place = toFrame;
    // Scaling a and b by x, c and d by y mirrors about the pivot, as the product in WorldBounds
    // does.
    place.a *= _flip.x;
    place.b *= _flip.x;
    place.c *= _flip.y;
    place.d *= _flip.y;
    Color tint = _isDead ? _tint * _deadTint : _tint;
    tint.a *= alpha;
    painter.Draw(*_sprite, place, tint, _isDead ? Ink::Grey : Ink::Plain);
}

Rect SpriteView::WorldBounds() const {
    if (!_sprite) return {Owner().WorldPosition().x, Owner().WorldPosition().y, 0, 0};
    return BoundsOf(_sprite->trimmed, Owner().WorldTransform() * Transform{_flip.x, 0, 0, _flip.y, {}});
}

} // namespace Purrfold
