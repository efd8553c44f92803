/*
 * Maps world places to frame points and viewport fractions, with the owner's position at the
 * centre of the view, and reads the screen size afresh in each conversion.
 */
#include "engine/draw/WorldCamera.h"

#include "engine/base/GameContext.h"
#include "engine/draw/WorldView.h"
#include "engine/platform/Screen.h"
#include "engine/scene/Object.h"

namespace Purrfold {

void WorldCamera::OnEnabled() {
    Service<WorldView>()._camera = this;
}

Transform WorldCamera::ToFrame() const {
    const Vec2 screen = Service<Screen>().size;
    // A screen 720 high with `_size` 3.6 gives 720 / 7.2 = 100 frame points a unit, the same
    // across and up.
    const float scale = screen.y / (2 * _size);
    return {scale, 0, 0, scale, screen / 2 - Owner().WorldPosition() * scale};
}

float WorldCamera::Aspect() const {
    return Service<Screen>().Aspect();
}

Vec2 WorldCamera::ScreenToViewport(Vec2 screen) const {
    const Vec2 size = Service<Screen>().size;
    return {screen.x / size.x, screen.y / size.y};
}
Vec2 WorldCamera::WorldToViewport(Vec2 world) const {
    return ScreenToViewport(WorldToScreen(world));
}

Rect WorldCamera::VisibleArea() const {
    const Vec2 half{_size * Aspect(), _size};
    const Vec2 corner = Owner().WorldPosition() - half;
    return {corner.x, corner.y, half.x * 2, half.y * 2};
}

} // namespace Purrfold
