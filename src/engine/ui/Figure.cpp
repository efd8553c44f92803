/*
 * Advances a skeleton by game time and paints it at world size or fitted into the area.
 */
#include "engine/ui/Figure.h"

#include "engine/base/GameContext.h"

namespace Purrfold {

void Figure::SetSkeleton(const std::string& name) {
    player.SetData(Service<Skeletons>().Get(name));
    if (player.Playing().empty()) player.Play("idle"); // a layout names the clip before there is a skeleton
    _rest = {};
}

void Figure::OnUpdate() {
    player.Advance(Service<Clocks>().GameDelta());
}

void Figure::Paint(Brush& brush, const Transform& toFrame) {
    if (!player.Data()) return;
    // Measured at the first paint after SetSkeleton clears it, so the scale stays the same while
    // the clip moves.
    if (_rest.width <= 0) _rest = player.Bounds();
    const Rect area = OwnArea().Local();
    float scale = InterfaceUnitsPerWorldUnit;
    Vec2 place{area.Center().x, area.y};
    if (_fits && _rest.width > 0 && _rest.height > 0) {
        scale = std::min(area.width / _rest.width, area.height / _rest.height);
        const float side = _looksLeft ? -1.f : 1.f;
        // With a rest centre of 0.5, a lower edge of -1 and scale 10, the origin moves by (-5,
        // 10); mirrored, by (5, 10).
        place = place - Vec2{_rest.Center().x * side, _rest.y} * scale;
    }
    player.Paint(brush.painter, toFrame * Transform{_looksLeft ? -scale : scale, 0, 0, scale, place},
                 _tint * brush.tint, brush.ink);
}

} // namespace Purrfold
