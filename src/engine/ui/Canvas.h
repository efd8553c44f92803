// What holds a tree of areas.
#pragma once

#include "engine/draw/WorldView.h"
#include "engine/ui/UiPart.h"

namespace Purrfold {

// On the screen: 1280 x 720 units, scaled to fit; on frames of another shape it is wider or higher. Its outer
// space is the frame, so places of its objects in the world are frame points. One below another canvas
// belongs to that one's layout and is painted at a sorting order of its own.
class Canvas : public UiPart {
public:
    static constexpr Vec2 Reference{1280, 720};
    static constexpr float LeastWidth = 860; // that a canvas may need

    // What needs less width stays larger in narrow frames.
    void SetNeededWidth(float units);
    void SetSortingOrder(int order);
    int SortingOrder() const { return _sortingOrder; }
    float ScaleFactor() const; // frame points per unit

    void PaintOn(Painter& painter);
    Object* TouchedAt(Vec2 framePoint, const Object* butNotBelow) const;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPlacedInTree(KeepPlace) override { Fit(); }

private:
    bool IsNested() const;
    void Fit();

    float _neededWidth = Reference.x;
    int _sortingOrder = 0;
    Connection _screen;
};

// In the world, among the sprites: 100 units are as long as one unit of the world.
class WorldCanvas : public Drawable {
public:
    Object* TouchedAt(Vec2 framePoint, const Object* butNotBelow) const;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

protected:
    void Paint(Painter& painter, const Transform& toFrame, float alpha) override;
};

} // namespace Purrfold
