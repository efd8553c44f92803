// Base of the components that make up the interface: what is painted, touched and laid out.
#pragma once

#include "engine/draw/Painter.h"
#include "engine/ui/Area.h"

namespace Purrfold {

// What a part of the tree is painted with. Groups change it for all that is below them.
struct Brush {
    Painter& painter;
    Transform toFrame; // from the canvas's outer space
    Rect clip;         // nothing shows outside, in frame points
    Color tint{};
    Ink ink = Ink::Plain;
};

class UiPart : public Component {
public:
    Area& OwnArea() const {
        if (!_area) _area = &Area::Of(Owner());
        return *_area;
    }
    // Layouts place what they hold after sizes are known; fitters size themselves before that.
    enum class Role { Content, Fitter, Layout, SizeOverride };
    virtual Role LayoutRole() const { return Role::Content; }

    // Before the object's pictures and children; Leave comes after them.
    virtual void Enter(Brush& /*brush*/) {}
    virtual void Leave(Brush& /*brush*/) {}
    virtual void Paint(Brush& /*brush*/, const Transform& /*toFrame*/) {}

    // False: nothing here or below can be touched at this frame point.
    virtual bool LetsTouchIn(Vec2 /*framePoint*/, const Transform& /*toFrame*/) const { return true; }
    // Catches touches on its object's area.
    virtual bool CatchesTouch() const { return false; }

    virtual void Wish(Axis /*axis*/, SizeWish& /*wish*/) const {}
    virtual void Arrange(Axis /*axis*/) {}

private:
    mutable Area* _area = nullptr;
};

} // namespace Purrfold
