/*
 * Works out an area's size, and the point its position counts from, out of the parent's rectangle
 * and its own anchors, pivot and size delta. Changes to these go through Refresh, which passes a
 * new size down to the child areas and then reports it through LayoutChanged. That climbs to the
 * highest area in reach that arranges others and queues it with the Interface.
 */
#include "engine/ui/Area.h"

#include "engine/base/GameContext.h"
#include "engine/draw/WorldView.h"
#include "engine/ui/Interface.h"
#include "engine/ui/UiPart.h"

namespace Purrfold {

Area& Area::Of(Object& object) {
    Area* area = object.Find<Area>();
    return area ? *area : object.Add<Area>();
}

Area* Area::ParentArea() const {
    const Object* parent = Owner().Parent();
    return parent ? parent->Find<Area>() : nullptr;
}

void Area::SetAnchors(Vec2 min, Vec2 max) {
    _anchorMin = min;
    _anchorMax = max;
    Refresh();
}
void Area::SetPivot(Vec2 pivot) {
    _pivot = pivot;
    Refresh();
    // The children hang on the area's edges, not on its pivot.
    for (Object* child : Owner().Children())
        if (Area* area = child->Find<Area>()) area->Refresh();
}
void Area::SetAnchoredPosition(Vec2 position) {
    Owner().SetPosition(_reference + position);
}
void Area::SetSizeDelta(Vec2 delta) {
    if (delta == _sizeDelta) return;
    _sizeDelta = delta;
    Refresh();
}
// Solves size = span + delta for the delta. Between anchors 300 apart, a delta of -20 makes 280;
// asking for 200 gives -20 + 200 - 280 = -100, and 300 - 100 is 200.
void Area::SetSize(Vec2 size) {
    SetSizeDelta(_sizeDelta + size - _size);
}
void Area::SetSize(Axis axis, float size) {
    Vec2 whole = _size;
    Along(whole, axis) = size;
    SetSize(whole);
}
// With 10 left and 30 right in a span of 300 and a pivot of 0.5, the width is 260 and the pivot
// lies at 150 - 10 = 140: the edges are at 10 and 270.
void Area::SetMargins(float left, float bottom, float right, float top) {
    SetSizeDelta({-left - right, -bottom - top});
    SetAnchoredPosition({left * (1 - _pivot.x) - right * _pivot.x, bottom * (1 - _pivot.y) - top * _pivot.y});
}

void Area::Refresh(KeepPlace kept) {
    const Area* parent = ParentArea();
    const Rect around = parent ? parent->Local() : Rect{};
    const Vec2 low = around.Min() + around.Size() * _anchorMin,
               span = around.Size() * (_anchorMax - _anchorMin);
    const Vec2 reference = low + span * _pivot;
    // Moves the object along with its reference, so that the anchored position stays the same.
    if (kept == KeepPlace::Local) Owner().SetPosition(Owner().Position() + reference - _reference);
    _reference = reference;

    const Vec2 size = span + _sizeDelta;
    // What children take from this area is its size and pivot, so an unchanged size ends the
    // descent; SetPivot refreshes them itself.
    if (size == _size) return;
    _size = size;
    for (std::size_t i = 0; i < Owner().Children().size(); ++i)
        if (Area* child = Owner().Children()[i]->Find<Area>()) child->Refresh();
    LayoutChanged();
}

void Area::PlaceInParent(Axis axis, float start, float size) {
    SetSize(axis, size);
    const Area* parent = ParentArea();
    if (!parent) return;
    Vec2 position = Owner().Position();
    Along(position, axis) = Along(parent->Local().Min(), axis) + start + Along(_pivot, axis) * size;
    Owner().SetPosition(position);
}

Rect Area::Outer() const {
    return BoundsOf(Local(), Owner().WorldTransform());
}

void Area::OnCreated() {
    Refresh();
}

void Area::OnPlacedInTree(KeepPlace kept) {
    Refresh(kept);
    LayoutChanged();
}

const std::vector<UiPart*>& Area::Parts() const {
    const auto& components = Owner().Components();
    if (_partsSeen != components.size()) {
        _partsSeen = components.size();
        _parts.clear();
        for (const auto& component : components)
            if (auto* part = dynamic_cast<UiPart*>(component.get())) _parts.push_back(part);
        std::stable_sort(_parts.begin(), _parts.end(),
                         [](const UiPart* a, const UiPart* b) { return a->LayoutRole() < b->LayoutRole(); });
    }
    return _parts;
}

SizeWish Area::WishOf(Axis axis) const {
    SizeWish wish;
    for (const UiPart* part : Parts())
        if (part->IsEnabled()) part->Wish(axis, wish);
    return wish;
}

bool Area::Arranges() const {
    return std::any_of(Parts().begin(), Parts().end(), [](const UiPart* part) {
        return part->IsEnabled() &&
               (part->LayoutRole() == UiPart::Role::Fitter || part->LayoutRole() == UiPart::Role::Layout);
    });
}

void Area::LayoutChanged() {
    Interface* interface = GameContext::Current().Find<Interface>();
    // Sizes set during arranging come back here through Refresh; they must not queue another
    // round.
    if (!interface || interface->IsArranging()) return;
    Area* highest = IsAlive() && Arranges() ? this : nullptr;
    // The climb ends at the first ancestor without an enabled layout or fitter; the highest one
    // before it is queued for the whole chain.
    for (Area* above = ParentArea(); above && above->IsAlive() && above->Arranges();
         above = above->ParentArea())
        highest = above;
    if (highest) interface->ArrangeLater(*highest);
}

void Area::ArrangeNow() {
    Service<Interface>().Arrange(*this);
}

} // namespace Purrfold
