// A piece of behaviour on a scene object. Override the hooks that are needed; only those are called.
#pragma once

#include "engine/base/Connection.h"
#include "engine/scene/Ref.h"
#include "engine/time/Task.h"

#include <string_view>

namespace Purrfold {

class Object;
class Scene;

// What stays as it was when an object comes below another parent.
enum class KeepPlace { Local, World };

class Component : public Mortal {
public:
    virtual ~Component() = default;

    Object& Owner() const { return *_owner; }
    Scene& OwnScene() const;

    // At once, inside the call that makes the component, even on an inactive object.
    virtual void OnCreated() {}
    // Each time the object becomes active in its scene, and inactive again.
    virtual void OnEnabled() {}
    virtual void OnDisabled() {}
    // Once, before the first frame in which the object is active.
    virtual void OnStarted() {}
    virtual void OnUpdate() {}
    virtual void OnLateUpdate() {}
    // At the end of the frame in which the object was destroyed; every Ref to it is false already.
    virtual void OnDestroyed() {}
    // The object hangs below another parent now, or elsewhere among its siblings.
    virtual void OnPlacedInTree(KeepPlace /*kept*/) {}
    virtual void OnFocus(bool /*hasFocus*/) {}
    virtual void OnQuit() {}
    // A named message to all components of the object; true when it was meant for this one.
    virtual bool OnMessage(std::string_view /*name*/, const void* /*value*/) { return false; }

    // Switches this component alone on and off.
    void SetEnabled(bool enabled);
    bool IsEnabled() const { return _enabled; }
    // Switched on, on an object that is active with all its parents.
    bool IsActive() const { return _active; }

    // What ends when the object is destroyed, and what ends already when it turns inactive.
    Lifetime& Life() { return _life; }
    Lifetime& ActiveLife() { return _activeLife; }
    // Runs a task of this component's; the first step happens inside the call.
    void Run(Task<void> task) { _life += Spawn(std::move(task)); }

    // Writes into the label below an object, found by its path; a missing one is logged.
    void SetText(std::string_view path, std::string text) const { SetText(Owner(), path, std::move(text)); }
    static void SetText(const Object& above, std::string_view path, std::string text);

    template <class T> T* Find() const;           // on the same object
    template <class T> T& Need() const;           // the same, but it must be there
    template <class T> T* FindInParents() const;  // the nearest, from this object upwards
    template <class T> T* FindInChildren() const; // this object first; hidden ones included

private:
    friend class Object;
    friend class Scene;
    enum Hook : unsigned char { Started = 1, Update = 2, LateUpdate = 4 };

    void SetActiveState(bool active);

    Object* _owner = nullptr;
    Lifetime _life, _activeLife;
    unsigned char _hooks = 0;
    bool _enabled = true;
    bool _active = false;
    bool _started = false;
    bool _updating = false; // stands in the scene's lists
};

} // namespace Purrfold
