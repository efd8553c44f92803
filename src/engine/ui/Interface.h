// Everything of the interface: its canvases, painted in order, touched from the topmost down, with layouts
// brought up to date before either.
//
// Start with `Area` (places), `Canvas` (what holds a tree of areas) and `UiPart` (what lives in it).
#pragma once

#include "engine/base/Signal.h"
#include "engine/ui/Area.h"
#include "engine/ui/UiPart.h"

#include <string>
#include <vector>

namespace Purrfold {

class Canvas;
class WorldCanvas;

class Interface {
public:
    // All canvases of the screen, the lowest sorting order first.
    void Paint(Painter& painter);
    // The topmost object at a frame point that catches touches; nullptr when only the world is there.
    Object* At(Vec2 framePoint, const Object* butNotBelow = nullptr);

    // Sizes and places of everything that changed.
    void ArrangeChanged();
    void Arrange(Area& area);
    void ArrangeLater(Area& area);
    bool IsArranging() const { return _isArranging; }

    // A button, toggle or the like was used that names a sound.
    Signal<const std::string&> sound;

    // One tree of areas; for canvases.
    static void PaintTree(Object& object, Brush& brush);
    static Object* TouchedIn(Object& object, Vec2 framePoint, const Transform& toFrame,
                             const Object* butNotBelow);

private:
    friend class Canvas;
    friend class WorldCanvas;
    void SortCanvases();

    std::vector<Canvas*> _canvases;
    std::vector<WorldCanvas*> _worldCanvases;
    std::vector<Ref<Area>> _changed;
    bool _isSorted = true;
    bool _isArranging = false;
};

} // namespace Purrfold
