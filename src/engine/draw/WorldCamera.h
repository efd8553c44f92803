// The camera that looks at the world from where its object stands. The one switched on last is the main
// camera.
#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace Purrfold {

class WorldCamera : public Component {
public:
    // Half of the height that is seen, in world units.
    void SetOrthographicSize(float size) { _size = size; }
    float OrthographicSize() const { return _size; }

    // Screen places are frame points from the bottom left; a viewport place runs from 0 to 1.
    Vec2 WorldToScreen(Vec2 world) const { return ToFrame().Apply(world); }
    Vec2 ScreenToWorld(Vec2 screen) const { return ToFrame().Inverse().Apply(screen); }
    Vec2 WorldToViewport(Vec2 world) const;
    Vec2 ScreenToViewport(Vec2 screen) const;
    float Aspect() const;
    Rect VisibleArea() const;
    Transform ToFrame() const;

    void OnEnabled() override;

private:
    float _size = 3.6f; // 100 pixels a unit in a window of the usual height
};

} // namespace Purrfold
