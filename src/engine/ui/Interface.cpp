/*
 * Settles layouts, then paints the canvases from the lowest up or searches them from the topmost
 * down. Changed areas wait in a queue until Paint, At or a world canvas calls ArrangeChanged.
 * PaintTree and TouchedIn walk the same tree in opposite directions, so what is painted last is
 * touched first. Both step over children with a Canvas, which get their turn from the sorted list
 * instead.
 */
#include "engine/ui/Interface.h"

#include "engine/base/Log.h"
#include "engine/base/TypeName.h"
#include "engine/draw/WorldView.h"
#include "engine/ui/Canvas.h"

namespace Purrfold {

namespace {

void ArrangeTree(Object& object, Axis axis) {
    if (!object.IsSelfActive()) return;
    // Loops over a copy, as Arrange may add or remove parts of the same area.
    if (Area* area = object.Find<Area>())
        for (UiPart* part : std::vector(area->Parts()))
            if (part->IsEnabled()) Guard(ShortTypeName(typeid(*part)), [&] { part->Arrange(axis); });
    for (std::size_t i = 0; i < object.Children().size(); ++i)
        ArrangeTree(*object.Children()[i], axis);
}

// Parts of the interface always have an area, also when nobody thought of it.
Area* AreaOf(Object& object) {
    Area* area = object.Find<Area>();
    return !area && object.Find<UiPart>() ? &Area::Of(object) : area;
}

} // namespace

void Interface::Arrange(Area& area) {
    // Put back rather than cleared, so an Arrange called inside another doesn't end the outer
    // one's state.
    const bool wasArranging = std::exchange(_isArranging, true);
    // Widths first: the height of a text depends on them.
    ArrangeTree(area.Owner(), Axis::X);
    ArrangeTree(area.Owner(), Axis::Y);
    _isArranging = wasArranging;
}

void Interface::ArrangeLater(Area& area) {
    // The flag keeps an area in the queue once, however often it changes.
    if (std::exchange(area._waitsForLayout, true)) return;
    _changed.emplace_back(area);
}

void Interface::ArrangeChanged() {
    // Arranging may queue more areas. Each pass takes the list away whole, so additions go to a
    // fresh one and get the next pass.
    while (!_changed.empty()) {
        for (const auto& area : std::exchange(_changed, {}))
            if (area) {
                // Cleared before arranging, so a change made meanwhile can queue the area again.
                area->_waitsForLayout = false;
                if (area->Owner().IsActive()) Arrange(*area);
            }
    }
}

void Interface::SortCanvases() {
    if (std::exchange(_isSorted, true)) return;
    std::stable_sort(_canvases.begin(), _canvases.end(),
                     [](const Canvas* a, const Canvas* b) { return a->SortingOrder() < b->SortingOrder(); });
}

void Interface::Paint(Painter& painter) {
    ArrangeChanged();
    SortCanvases();
    // By index, since a canvas enabled during painting is added to this list and would invalidate
    // iterators.
    for (std::size_t i = 0; i < _canvases.size(); ++i)
        _canvases[i]->PaintOn(painter);
}

Object* Interface::At(Vec2 framePoint, const Object* butNotBelow) {
    ArrangeChanged();
    SortCanvases();
    for (std::size_t i = _canvases.size(); i-- > 0;)
        if (Object* touched = _canvases[i]->TouchedAt(framePoint, butNotBelow)) return touched;
    WorldCanvas* highest = nullptr;
    Object* touched = nullptr;
    for (WorldCanvas* canvas : _worldCanvases) {
        // With (1, 5) found, a canvas at (1, 4) is skipped, while (1, 5) and (2, 0) are still
        // asked: among equals the later one wins.
        if (highest &&
            std::pair(canvas->Layer(), canvas->Order()) < std::pair(highest->Layer(), highest->Order()))
            continue;
        if (Object* found = canvas->TouchedAt(framePoint, butNotBelow)) {
            highest = canvas;
            touched = found;
        }
    }
    return touched;
}

void Interface::PaintTree(Object& object, Brush& brush) {
    if (!object.IsSelfActive()) return;
    Area* area = AreaOf(object);
    const auto& children = object.Children();
    const auto paintChildren = [&] {
        for (Object* child : children)
            if (!child->Find<Canvas>()) PaintTree(*child, brush);
    };
    if (!area) return paintChildren();

    const auto& parts = area->Parts();
    if (parts.empty()) return paintChildren();
    // Enter may change tint, clip and ink for this tree; they are put back after Leave, so
    // siblings start from the same brush.
    const Brush before = brush;
    const Transform toFrame = brush.toFrame * object.WorldTransform();
    for (UiPart* part : parts)
        if (part->IsActive()) part->Enter(brush);
    // Skips the whole tree when it is faded out or cut away. Leave still runs below, which keeps
    // pushed clips paired.
    if (brush.tint.a > 0 && brush.clip.width > 0 && brush.clip.height > 0) {
        for (UiPart* part : parts) {
            if (!part->IsActive()) continue;
            // A part that fails is logged, and the others are still painted and left.
            try {
                part->Paint(brush, toFrame);
            } catch (const std::exception& error) {
                LogException(ShortTypeName(typeid(*part)), error);
            }
        }
        paintChildren();
    }
    for (UiPart* part : parts)
        if (part->IsActive()) part->Leave(brush);
    brush.clip = before.clip;
    brush.tint = before.tint;
    brush.ink = before.ink;
}

Object* Interface::TouchedIn(Object& object, Vec2 framePoint, const Transform& toFrame,
                             const Object* butNotBelow) {
    if (!object.IsSelfActive() || &object == butNotBelow) return nullptr;
    const Area* area = AreaOf(object);
    const Transform own = toFrame * object.WorldTransform();
    if (area)
        for (const UiPart* part : area->Parts())
            if (part->IsActive() && !part->LetsTouchIn(framePoint, own)) return nullptr;
    const auto& children = object.Children();
    // Later children are painted over earlier ones and over this object, so they are asked first,
    // even for a point outside this object's area.
    for (std::size_t i = children.size(); i-- > 0;) {
        if (children[i]->Find<Canvas>()) continue;
        if (Object* touched = TouchedIn(*children[i], framePoint, toFrame, butNotBelow)) return touched;
    }
    // A transform with determinant 0, such as scale 0, has no inverse and nothing to hit.
    if (!area || (own.a * own.d - own.b * own.c) == 0 ||
        !area->Local().Contains(own.Inverse().Apply(framePoint)))
        return nullptr;
    for (const UiPart* part : area->Parts())
        if (part->IsActive() && part->CatchesTouch()) return &object;
    return nullptr;
}

} // namespace Purrfold
