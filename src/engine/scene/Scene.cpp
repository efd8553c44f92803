/*
 * Owns a scene's objects and calls the hooks of their components. A component that becomes active
 * passes through Enlist into _starting; RunStarted calls its started hook and enlists it again,
 * now for the update hooks that its type overrides. _updating tells that it is enlisted, and
 * _started which of the two stages it is in. Destroyed objects wait in _destroyed until
 * FreeDestroyed, so pointers held by a running loop stay valid meanwhile.
 */
#include "engine/scene/Scene.h"

#include "engine/base/Log.h"
#include "engine/base/TypeName.h"

namespace Purrfold {

namespace {
// A standard exception ends only the hook that threw it; the other components still get their
// turn.
template <class Call> void GuardHook(Component& component, Call call) {
    try {
        call(component);
    } catch (const std::exception& error) {
        LogException(ShortTypeName(typeid(component)), error);
    }
}
} // namespace

Scene::~Scene() {
    // _roots holds plain pointers, so the objects have to pass through _destroyed to be told and
    // freed.
    DestroyAll();
}

void Scene::DestroyAll() {
    // Until nothing is left: what ends may make something new.
    while (!_roots.empty() || !_destroyed.empty()) {
        while (!_roots.empty())
            _roots.back()->Destroy();
        FreeDestroyed();
    }
}

Object& Scene::AddObject(std::string objectName) {
    auto* object = new Object(*this); // owned by its place among the roots, or among its parent's children
    object->name = std::move(objectName);
    // Set directly: there are no components to tell yet, and a living root is active by itself.
    object->_active = true;
    _roots.push_back(object);
    return *object;
}

Object* Scene::FindByPath(std::string_view path) const {
    const auto slash = path.find('/');
    for (Object* root : _roots) {
        if (root->name != path.substr(0, slash)) continue;
        if (slash == std::string_view::npos) return root;
        if (Object* found = root->Child(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

namespace {
// Depth first, a parent before its children; the first match wins. Destroyed objects have left
// these lists and aren't found.
template <class Test> Object* FindWhere(const std::vector<Object*>& objects, const Test& test) {
    for (Object* object : objects) {
        if (test(*object)) return object;
        if (Object* found = FindWhere(object->Children(), test)) return found;
    }
    return nullptr;
}
} // namespace

Object* Scene::FindByName(std::string_view objectName) const {
    return FindWhere(_roots, [&](const Object& o) { return o.name == objectName; });
}

void Scene::RunStarted() {
    // A started hook may make further objects: they start in the same frame.
    while (!_starting.empty()) {
        std::vector<Component*> starting;
        // Hooks that enlist more components fill the emptied list, not the one being walked; the
        // outer loop takes them next.
        starting.swap(_starting);
        for (std::size_t i = 0; i < starting.size(); ++i) {
            Component* component = starting[i];
            if (!component->IsAlive()) continue; // freed only at the end of the frame
            // A hook before this one may have moved it to another scene, which starts it then.
            if (&component->OwnScene() != this || component->_started) continue;
            // Cleared in any case, because Enlist turns away a component that is still marked. One
            // that is inactive now can so get in line again later.
            component->_updating = false;
            if (!component->_active) continue; // it comes again when it is active
            component->_started = true;
            if (component->_hooks & Component::Started)
                GuardHook(*component, [](Component& c) { c.OnStarted(); });
            // The hook may have destroyed the component or switched it off. If it was switched off
            // and on again, it is enlisted already and this call does nothing.
            if (component->IsAlive() && component->_active) Enlist(*component);
        }
    }
}

template <class Call> void Scene::HookList::Run(Call call) {
    if (hasHoles) {
        std::erase(components, nullptr);
        hasHoles = false;
    }
    const std::size_t count = components.size(); // those who come meanwhile wait for the next frame
    for (std::size_t i = 0; i < count; ++i)
        if (Component* component = components[i]) GuardHook(*component, call);
}

// Leaves a hole instead of closing the gap, so that a running loop skips nobody. When A switches
// off B in A, B, C, the list becomes A, null, C, and C still runs in this frame; the next Run
// closes the gap.
void Scene::HookList::Remove(Component* component) {
    const auto place = std::find(components.begin(), components.end(), component);
    if (place == components.end()) return;
    *place = nullptr;
    hasHoles = true;
}

void Scene::RunUpdates() {
    _updates.Run([](Component& c) { c.OnUpdate(); });
}
void Scene::RunLateUpdates() {
    _lateUpdates.Run([](Component& c) { c.OnLateUpdate(); });
}

void Scene::Enlist(Component& component) {
    if (component._updating) return;
    // Also true for a component without update hooks, though it stands in neither list once
    // started.
    component._updating = true;
    if (!component._started) {
        _starting.push_back(&component);
        return;
    }
    if (component._hooks & Component::Update) _updates.components.push_back(&component);
    if (component._hooks & Component::LateUpdate) _lateUpdates.components.push_back(&component);
}

void Scene::Delist(Component& component) {
    if (!component._updating) return;
    if (!component._started) {
        if (component.IsAlive()) return; // stays in line; skipped while inactive
        // A dead one must go, since its object will be freed and the pointer would outlive it.
        std::erase(_starting, &component);
        component._updating = false;
        return;
    }
    component._updating = false;
    if (component._hooks & Component::Update) _updates.Remove(&component);
    if (component._hooks & Component::LateUpdate) _lateUpdates.Remove(&component);
}

void Scene::FreeDestroyed() {
    while (!_destroyed.empty()) {
        std::vector<std::unique_ptr<Object>> destroyed;
        // A hook that destroys further objects adds them to the emptied list. This batch is freed
        // only after its last hook, so its objects can still be reached until then.
        destroyed.swap(_destroyed);
        for (const auto& object : destroyed) {
            for (std::size_t i = 0; i < object->_components.size(); ++i) {
                Component& component = *object->_components[i];
                GuardHook(component, [](Component& c) { c.OnDestroyed(); });
                component._life.Clear(); // what was begun after its end
            }
        }
    }
}

void Scene::TellFocus(bool hasFocus) {
    // Walks a copy, inactive components included: those added by a hook aren't told, and those
    // destroyed by one are skipped.
    for (Component* component : AllComponents<Component>())
        if (component->IsAlive()) GuardHook(*component, [=](Component& c) { c.OnFocus(hasFocus); });
}
void Scene::TellQuit() {
    for (Component* component : AllComponents<Component>())
        if (component->IsAlive()) GuardHook(*component, [](Component& c) { c.OnQuit(); });
}

// Component

Scene& Component::OwnScene() const {
    return Owner().OwnScene();
}

void Component::SetEnabled(bool enabled) {
    // Kept even while the object is inactive; RefreshActive reads it when the object becomes
    // active.
    _enabled = enabled;
    SetActiveState(enabled && Owner().IsActive());
}

void Component::SetActiveState(bool active) {
    if (active == _active) return;
    // Set before the hook, so that a hook which switches the component again starts from the new
    // state. What hangs on _activeLife has ended by the time OnDisabled runs.
    _active = active;
    if (active) {
        OwnScene().Enlist(*this);
        GuardHook(*this, [](Component& c) { c.OnEnabled(); });
    } else {
        OwnScene().Delist(*this);
        _activeLife.Clear();
        GuardHook(*this, [](Component& c) { c.OnDisabled(); });
    }
}

} // namespace Purrfold
