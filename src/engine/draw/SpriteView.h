// Shows a sprite at its object's place.
#pragma once

#include "engine/draw/Painter.h"
#include "engine/draw/WorldView.h"

namespace Purrfold {

class SpriteView : public Drawable {
public:
    SpriteView() = default;
    explicit SpriteView(std::string_view sprite) { SetSprite(sprite); }

    void SetSprite(std::string_view name);
    void SetSprite(const Sprite* sprite) { _sprite = sprite; } // nullptr shows nothing
    const Sprite* Shown() const { return _sprite; }

    void SetTint(Color tint) { _tint = tint; }
    Color Tint() const { return _tint; }
    void SetAlpha(float alpha) { _tint.a = alpha; }
    void SetFlip(bool x, bool y = false) { _flip = {x ? -1.f : 1.f, y ? -1.f : 1.f}; }

    // Without colours of its own: grey, in the given colour at the given brightness.
    void SetDeadLook(Color color, float brightness = 1);
    void SetLivingLook() { _isDead = false; }
    bool IsDead() const { return _isDead; }

    // The visible part, in world units; for finding what lies under a finger.
    Rect WorldBounds() const;

protected:
    void Paint(Painter& painter, const Transform& toFrame, float alpha) override;

private:
    const Sprite* _sprite = nullptr;
    Color _tint, _deadTint;
    Vec2 _flip{1, 1};
    bool _isDead = false;
};

} // namespace Purrfold
