// What components hear of fingers and the mouse. A component that wants to hear of something derives from the
// interface for it. An event goes to the nearest object, from what was touched upwards, that has a component
// for it, and there to every such component.
#pragma once

#include "engine/base/Log.h"
#include "engine/scene/Object.h"

namespace Purrfold {

struct Touch {
    int id = 0;    // the mouse is 0, fingers count from 1
    Vec2 position; // frame points, from the bottom left
    Vec2 moved;    // since the last event of this touch; at the begin of a drag the way that began it
    Vec2 pressedAt;
    Ref<Object> target;       // what lies under it now
    Ref<Object> dragged;      // what is dragged
    bool isCancelled = false; // taken away by the system, a lock or a gesture: nothing was decided
};

struct IPointerDown {
    virtual ~IPointerDown() = default;
    virtual void OnPointerDown(const Touch& touch) = 0;
};
// Comes once for each press, also when it turned into a drag of something else.
struct IPointerUp {
    virtual ~IPointerUp() = default;
    virtual void OnPointerUp(const Touch& touch) = 0;
};
// Pressed and released on the same object, without a drag between.
struct IPointerClick {
    virtual ~IPointerClick() = default;
    virtual void OnPointerClick(const Touch& touch) = 0;
};
struct IBeginDrag {
    virtual ~IBeginDrag() = default;
    virtual void OnBeginDrag(const Touch& touch) = 0;
};
struct IDrag {
    virtual ~IDrag() = default;
    virtual void OnDrag(const Touch& touch) = 0;
};
struct IEndDrag {
    virtual ~IEndDrag() = default;
    virtual void OnEndDrag(const Touch& touch) = 0;
};
// Something was let go above this object; before the end of its drag is told.
struct IDrop {
    virtual ~IDrop() = default;
    virtual void OnDrop(const Touch& touch) = 0;
};
// What goes on moving after the finger that threw it. Any finger that comes down on it, or on something in
// it, stops it.
struct IGlide {
    virtual ~IGlide() = default;
    virtual bool StopGliding() = 0; // whether it was moving: then this touch is no tap
};
// Its likes may wait below it and are popped one after the other, as quickly as one can tap.
struct IQuickTaps {};
struct IScroll {
    virtual ~IScroll() = default;
    virtual void OnScroll(Vec2 steps) = 0;
};

// Finds what of the world lies under a frame point; nullptr: nothing that can be touched.
struct WorldPicker {
    virtual ~WorldPicker() = default;
    virtual Object* PickObject(Vec2 framePoint) = 0;
};

// The nearest object, from this one upwards, that hears of this.
template <class Handler> Object* NearestWith(Object* object) {
    while (object && !object->Find<Handler>())
        object = object->Parent();
    return object;
}

// Tells every active component of an object that hears of this; stops when the object ends meanwhile.
template <class Handler, class Call> void TellHandlers(const Ref<Object>& object, Call call) {
    if (!object) return;
    const auto& components = object->Components();
    for (std::size_t i = 0; object && i < components.size(); ++i) {
        Component& component = *components[i];
        auto* handler = component.IsActive() ? dynamic_cast<Handler*>(&component) : nullptr;
        if (handler) Guard("Pointers", [&] { call(*handler); });
    }
}

} // namespace Purrfold
