/*
 * Draws a picture standing on a ground line with its shadow under it, and skips both when hidden,
 * transparent or far outside the frame. SetItem stores the footprint before it calls SetPicture,
 * because the rise worked out there depends on the footprint's height; Paint then joins that rise
 * with the pose on each drawing.
 */
#include "board/view/ItemView.h"

#include "data/catalogue/ItemData.h"
#include "engine/draw/Painter.h"

namespace Purrfold {

namespace {
constexpr float foot = 0.46f; // below the middle
}

float ScaleToFit(const Sprite& sprite, float size) {
    const float larger = std::max(sprite.trimmed.width, sprite.trimmed.height);
    return larger > 0 ? size / larger : 1;
}

void ItemView::SetItem(const ItemData& data) {
    _footprint = {float(data.Width), float(data.Height)};
    SetPicture(data.Image ? data.Image.Name() : data.Name);
}

void ItemView::SetPicture(std::string_view sprite) {
    _sprite = &Service<Sprites>().Get(sprite);
    // Drawings are as large as their thing is beside others; all stand on the same line.
    _rise = -foot * _footprint.y - _sprite->trimmed.y;
}

void ItemView::SetDeadLook(Color tint) {
    _isDead = true;
    _deadTint = tint;
}

void ItemView::Paint(Painter& painter, const Transform& toFrame, float alpha) {
    if (!_sprite || _isHidden || pose.alpha <= 0) return;
    const Vec2 frame = painter.FrameSize(), place = toFrame.offset;
    // The margin is the longer side plus 1.5 cells, to leave room for jumps and stretching: a 1x1
    // item at 100 pixels a cell is still drawn up to 250 pixels outside.
    const float reach = (std::max(_footprint.x, _footprint.y) + 1.5f) * toFrame.a;
    if (place.x < -reach || place.y < -reach || place.x > frame.x + reach || place.y > frame.y + reach)
        return;

    static constexpr std::string_view shadowName = "shadow";
    const Sprite& shadow = Service<Sprites>().Get(shadowName);
    const float low = -foot * _footprint.y, opacity = alpha * pose.alpha;
    const float wide = _footprint.x * pose.size * fullness * (1 - std::min(0.35f, pose.height * 0.5f));
    painter.Draw(shadow,
                 toFrame * Transform::Make(pose.shift + Vec2{0, low + 0.04f}, 0, {wide * 0.92f, wide * 0.8f}),
                 Color{1, 1, 1, opacity * (1 - std::min(0.5f, pose.height * 0.8f))});

    // It stretches from its foot.
    const Vec2 scale = pose.stretch * pose.size * fullness;
    // Scaling works around the sprite's middle, so the distance from foot to middle is scaled too.
    // With height 1 and trimmed.y -0.5 the rise is 0.04; at scale 0.5 the middle is -0.46 + 0.25 =
    // -0.21, and the lowest point stays at -0.46.
    const float middle = low + (foot * _footprint.y + _rise) * scale.y;
    const Transform at =
        toFrame * Transform::Make(pose.shift + Vec2{0, middle + pose.height + 0.03f}, pose.turn, scale);
    const Color tint = _isDead ? _deadTint : Color{};
    painter.Draw(*_sprite, at, tint.WithAlpha(opacity), _isDead ? Ink::Grey : Ink::Plain);
    if (pose.shine > 0) painter.Draw(*_sprite, at, Color{1, 1, 1, opacity * pose.shine}, Ink::Light);
}

} // namespace Purrfold
