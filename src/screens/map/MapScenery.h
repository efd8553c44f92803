// What makes the map's sea: water, stepping stones from island to island, clouds in front, and how they move.
#pragma once

#include "engine/input/Touch.h"
#include "engine/ui/UiPart.h"

namespace Purrfold {

// Waves over its whole area.
class MapWater final : public UiPart {
public:
    void Paint(Brush& brush, const Transform& toFrame) override;
};

// From each level to the next, laid out where the way is open.
class MapPath final : public UiPart {
public:
    void Paint(Brush& brush, const Transform& toFrame) override;
};

// Clouds drift over the map, nearer to the player than the islands.
class MapClouds final : public Component {
public:
    void OnStarted() override;
};

// Moves along with another object, faster or slower.
class CameraParallax final : public Component {
public:
    Ref<Object> movingObject;
    Vec2 speed{1, 1};
    void OnLateUpdate() override;
};

// While the player drags the map it does not follow the cat.
class MapDrag final : public Component, public IBeginDrag, public IEndDrag, public IPointerClick {
public:
    void OnPointerClick(const Touch& touch) override; // on the sea: what is open closes
    void OnBeginDrag(const Touch& touch) override;
    void OnEndDrag(const Touch& touch) override;
};

} // namespace Purrfold
