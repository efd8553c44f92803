/*
 * Fits canvases to the frame, paints their trees and finds what a touch hits in them. Both kinds
 * enter themselves in a list of the Interface while enabled; screen canvases are painted from
 * there in sorting order, world canvases as Drawables. The walk through the objects is left to
 * Interface::PaintTree and Interface::TouchedIn, which get a transform from world to frame.
 */
#include "engine/ui/Canvas.h"

#include "engine/draw/Text.h"
#include "engine/draw/WorldCamera.h"
#include "engine/input/Pointers.h"
#include "engine/platform/Screen.h"
#include "engine/ui/Interface.h"

namespace Purrfold {

// Canvas

bool Canvas::IsNested() const {
    return Owner().Parent() && Owner().Parent()->FindInParents<Canvas>();
}

namespace {
// The tighter side decides: an 860 x 1720 frame gives 0.67 for a width of 1280 and 1 for 860. The
// lower bound keeps Fit from dividing by zero on an empty frame.
float ScaleFor(float width) {
    const Vec2 frame = Service<Screen>().size;
    return std::max(0.01f, std::min(frame.x / width, frame.y / Canvas::Reference.y));
}
} // namespace

float Canvas::ScaleFactor() const {
    return ScaleFor(_neededWidth);
}

void Canvas::SetNeededWidth(float units) {
    _neededWidth = std::max(units, LeastWidth);
    Fit();
}

void Canvas::Fit() {
    if (IsNested()) return;
    const Screen& screen = Service<Screen>();
    const float scale = ScaleFactor();
    Area& area = OwnArea();
    area.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    // A 1600 x 720 frame at scale 1 makes the area 1600 units wide; 1280 x 960 makes it 960 high.
    area.SetSizeDelta(screen.size / scale);
    Owner().SetPosition(screen.size * area.Pivot());
    Owner().SetScale(scale);
    // No canvas scales larger than at LeastWidth, as SetNeededWidth stops there, and one
    // TextLayout serves canvases of different widths.
    if (auto* texts = GameContext::Current().Find<TextLayout>())
        texts->SetPixelsPerUnit(ScaleFor(LeastWidth) * screen.pixelsPerPoint); // sharp on every canvas
}

void Canvas::SetSortingOrder(int order) {
    _sortingOrder = order;
    Service<Interface>()._isSorted = false;
}

void Canvas::OnCreated() {
    Service<Pointers>(); // from now on touches are heard
    Fit();
    _screen = Service<Screen>().changed.Connect([this] { Fit(); });
}
void Canvas::OnEnabled() {
    Interface& interface = Service<Interface>();
    // Goes to the end: the sort is stable, so among equal orders the canvas enabled last lies on
    // top.
    interface._canvases.push_back(this);
    interface._isSorted = false;
}
void Canvas::OnDisabled() {
    if (auto* interface = GameContext::Current().Find<Interface>()) std::erase(interface->_canvases, this);
}

void Canvas::PaintOn(Painter& painter) {
    const Vec2 frame = painter.FrameSize();
    Brush brush{painter, {}, {0, 0, frame.x, frame.y}};
    // A canvas below another one fades and is cut with what it stands in.
    std::vector<UiPart*> around;
    // PaintTree steps over nested canvases, so the parts above are entered here, from the
    // outermost object inward, and left in reverse to keep the painter's clips paired.
    if (IsNested())
        for (const Object* above = Owner().Parent(); above; above = above->Parent())
            if (const Area* area = above->Find<Area>())
                around.insert(around.begin(), area->Parts().begin(), area->Parts().end());
    for (UiPart* part : around)
        if (part->IsActive()) part->Enter(brush);
    Interface::PaintTree(Owner(), brush);
    for (auto part = around.rbegin(); part != around.rend(); ++part)
        if ((*part)->IsActive()) (*part)->Leave(brush);
}

Object* Canvas::TouchedAt(Vec2 framePoint, const Object* butNotBelow) const {
    // One part above that refuses the point refuses it for the whole canvas, and so does standing
    // below butNotBelow.
    for (const Object* above = Owner().Parent(); above; above = above->Parent()) {
        if (above == butNotBelow) return nullptr;
        if (const Area* area = above->Find<Area>())
            for (const UiPart* part : area->Parts())
                if (part->IsActive() && !part->LetsTouchIn(framePoint, above->WorldTransform()))
                    return nullptr;
    }
    return Interface::TouchedIn(Owner(), framePoint, {}, butNotBelow);
}

// WorldCanvas

void WorldCanvas::OnCreated() {
    Area::Of(Owner());
    Owner().SetScale(Owner().Scale() / InterfaceUnitsPerWorldUnit);
}
void WorldCanvas::OnEnabled() {
    Drawable::OnEnabled();
    Service<Interface>()._worldCanvases.push_back(this);
}
void WorldCanvas::OnDisabled() {
    Drawable::OnDisabled();
    if (auto* interface = GameContext::Current().Find<Interface>())
        std::erase(interface->_worldCanvases, this);
}

void WorldCanvas::Paint(Painter& painter, const Transform& toFrame, float alpha) {
    Service<Interface>().ArrangeChanged();
    const Vec2 frame = painter.FrameSize();
    // PaintTree multiplies by the world transform of each object, and toFrame already holds the
    // owner's; the inverse takes it out once.
    const Transform worldToFrame = toFrame * Owner().WorldTransform().Inverse();
    Brush brush{painter, worldToFrame, {0, 0, frame.x, frame.y}, Color{}.WithAlpha(alpha)};
    Interface::PaintTree(Owner(), brush);
}

Object* WorldCanvas::TouchedAt(Vec2 framePoint, const Object* butNotBelow) const {
    const WorldCamera* camera = Service<WorldView>().MainCamera();
    return camera ? Interface::TouchedIn(Owner(), framePoint, camera->ToFrame(), butNotBelow) : nullptr;
}

} // namespace Purrfold
