// The rectangle of an interface object. Anchors are points of the parent's area, from 0 to 1: the area's
// edges keep their distance to them. Its object's place is its pivot, so moving, turning and scaling the
// object do what one expects.
#pragma once

#include "engine/scene/Object.h"

#include <vector>

namespace Purrfold {

class UiPart;
enum class Axis { X, Y };

inline float& Along(Vec2& v, Axis axis) {
    return axis == Axis::X ? v.x : v.y;
}
inline float Along(const Vec2& v, Axis axis) {
    return axis == Axis::X ? v.x : v.y;
}

// How large something would like to be on one axis; negative: no opinion.
struct SizeWish {
    float preferred = -1;
    float flexible = -1; // its share of room that is left over
};

class Area : public Component {
public:
    // The object's area; one is made if it has none.
    static Area& Of(Object& object);

    void SetAnchors(Vec2 min, Vec2 max);
    void SetAnchor(Vec2 point) { SetAnchors(point, point); }
    void SetPivot(Vec2 pivot);
    // From the anchors to the pivot.
    void SetAnchoredPosition(Vec2 position);
    // Added to the distance of the anchors; with one anchor point it is the size.
    void SetSizeDelta(Vec2 delta);
    // Makes it this large, whatever the anchors say.
    void SetSize(Vec2 size);
    void SetSize(Axis axis, float size);
    // Distances inwards from the anchors: left, bottom, right, top.
    void SetMargins(float left, float bottom, float right, float top);

    Vec2 AnchorMin() const { return _anchorMin; }
    Vec2 AnchorMax() const { return _anchorMax; }
    Vec2 Pivot() const { return _pivot; }
    Vec2 AnchoredPosition() const { return Owner().Position() - _reference; }
    Vec2 SizeDelta() const { return _sizeDelta; }
    Vec2 Size() const { return _size; }
    // Around the object's own place.
    Rect Local() const { return {-_pivot.x * _size.x, -_pivot.y * _size.y, _size.x, _size.y}; }
    // The upright rectangle around it in its canvas's outer space: the frame, or the world.
    Rect Outer() const;

    // Layout
    SizeWish WishOf(Axis axis) const;
    // Brings the layouts in and below this object up to date now instead of before the next painting.
    void ArrangeNow();
    // Something that a layout looks at has changed.
    void LayoutChanged();
    // Puts the edge at a distance from the parent's left or lower edge.
    void PlaceInParent(Axis axis, float start, float size);

    // The object's parts of the interface, in the order that they work.
    const std::vector<UiPart*>& Parts() const;

    void OnCreated() override;
    void OnEnabled() override { LayoutChanged(); }
    void OnDisabled() override { LayoutChanged(); }
    void OnPlacedInTree(KeepPlace kept) override;

private:
    friend class Interface;
    Area* ParentArea() const;
    bool Arranges() const;
    void Refresh(KeepPlace kept = KeepPlace::Local);

    Vec2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f}, _sizeDelta{100, 100};
    Vec2 _size;
    Vec2 _reference; // the point that the anchored position counts from
    bool _waitsForLayout = false;
    mutable std::vector<UiPart*> _parts;
    mutable std::size_t _partsSeen = 0;
};

} // namespace Purrfold
