#include "screens/quests/DissolvingPicture.h"

#include <algorithm>
#include <cstdint>

namespace Purrfold {

namespace {

constexpr int specks = 14; // along each side

// How long each corner of a speck stays; always the same, so that nothing flickers.
float StayOf(int x, int y) {
    std::uint32_t mixed = std::uint32_t(x) * 374761393u + std::uint32_t(y) * 668265263u;
    mixed = (mixed ^ (mixed >> 13)) * 1274126177u;
    return float((mixed ^ (mixed >> 16)) % 1000) / 1000;
}

float AlphaAt(int x, int y, float amount) {
    constexpr float fading = 0.15f; // each speck takes this much of the way to go
    return std::clamp((StayOf(x, y) * (DissolvingPicture::Gone - fading) + fading - amount) / fading, 0.f,
                      1.f);
}

// Where the sprite's pixels lie when it is fitted into an area in its own shape.
Rect Fit(const Sprite& sprite, const Rect& area) {
    const float scale =
        std::min(area.width / std::max(sprite.size.x, 1e-3f), area.height / std::max(sprite.size.y, 1e-3f));
    const Vec2 corner =
        area.Center() + (sprite.trimmed.Min() + sprite.size * (sprite.pivot - Vec2{0.5f, 0.5f})) * scale;
    return {corner.x, corner.y, sprite.trimmed.width * scale, sprite.trimmed.height * scale};
}

} // namespace

DissolvingPicture::DissolvingPicture() {
    SetKeepsAspect(true);
    SetCatchesTouch(false);
}

void DissolvingPicture::Paint(Brush& brush, const Transform& toFrame) {
    const Sprite* sprite = Shown();
    if (!sprite || _amount <= 0) return Image::Paint(brush, toFrame);
    const Rect place = Fit(*sprite, OwnArea().Local());
    std::vector<Vertex> corners;
    std::vector<int> triangles;
    for (int y = 0; y <= specks; ++y)
        for (int x = 0; x <= specks; ++x) {
            const Vec2 part{float(x) / specks, float(y) / specks};
            Color color = Tint() * brush.tint;
            color.a *= AlphaAt(x, y, _amount);
            corners.push_back({place.Min() + place.Size() * part,
                               {sprite->pixels.x + sprite->pixels.width * part.x,
                                sprite->pixels.Top() - sprite->pixels.height * part.y},
                               color});
            if (x == specks || y == specks) continue;
            const int here = y * (specks + 1) + x, above = here + specks + 1;
            triangles.insert(triangles.end(), {here, here + 1, above + 1, here, above + 1, above});
        }
    brush.painter.DrawTriangles(sprite->page, corners, triangles, toFrame);
}

} // namespace Purrfold
