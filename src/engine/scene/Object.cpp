/*
 * Keeps the tree of a scene's objects: who hangs below whom, who is active and where each one
 * stands. Activity and world place depend on the parent, so a change runs down the subtree:
 * RefreshActive passes activity on at once, while MarkMoved only marks stored transforms as stale
 * until WorldTransform is asked. Hooks called on the way may change the tree or the components
 * again, which is why many loops go by index. Destroy marks a whole subtree dead and hands it to
 * the scene, which frees it later.
 */
#include "engine/scene/Object.h"

#include "engine/base/Log.h"
#include "engine/base/TypeName.h"
#include "engine/scene/Scene.h"

#include <stdexcept>

namespace Purrfold {

Object::~Object() = default;

void Object::Attach(std::unique_ptr<Component> component, unsigned char hooks) {
    Component& added = *_components.emplace_back(std::move(component));
    added._owner = this;
    added._hooks = hooks;
    if (!IsAlive()) added.Die();
    if (_assembling) return;
    TellCreated(_components.size() - 1);
    // Asked only after the created hook, which may have switched the component off or destroyed
    // the object.
    if (_active && added._enabled && added.IsAlive()) added.SetActiveState(true);
}

void Object::TellCreated(std::size_t component) {
    Component& created = *_components[component];
    Guard(ShortTypeName(typeid(created)), [&] { created.OnCreated(); });
}

void Object::EndAssembly() {
    // The flag falls before the hooks run, so that Attach tells a component added by one of them
    // at once. A child that isn't being assembled returns here too, and its own children aren't
    // visited.
    if (!std::exchange(_assembling, false)) return;
    // Those that a created hook adds have been told already.
    const std::size_t count = _components.size();
    for (std::size_t i = 0; i < count; ++i)
        TellCreated(i);
    for (std::size_t i = 0; i < _children.size(); ++i)
        _children[i]->EndAssembly();
}

void Object::TellPlacedInTree(KeepPlace kept) {
    for (std::size_t i = 0; i < _components.size(); ++i) {
        Component& component = *_components[i];
        Guard(ShortTypeName(typeid(component)), [&] { component.OnPlacedInTree(kept); });
    }
}

void Object::FailMissing(const std::type_info& type) const {
    throw std::logic_error("[Object] \"" + name + "\" has no " + ShortTypeName(type));
}

bool Object::Send(std::string_view message, const void* value) {
    bool known = false;
    // By index: a receiver may add components.
    for (std::size_t i = 0; i < _components.size(); ++i) {
        Component& component = *_components[i];
        // No short circuit: the components after one that knew the message still hear it.
        Guard(ShortTypeName(typeid(component)), [&] { known |= component.OnMessage(message, value); });
    }
    return known;
}

std::vector<Object*>& Object::Siblings() const {
    return _parent ? _parent->_children : _scene->_roots;
}

void Object::Leave() {
    std::erase(Siblings(), this);
}

void Object::SetParent(Object* parent, KeepPlace keep) {
    if (parent == _parent || !IsAlive()) return;
    if (parent && !parent->IsAlive()) return Destroy(); // it falls with the parent that it was meant for
    for (const Object* above = parent; above; above = above->_parent)
        if (above == this) throw std::logic_error("[Object] \"" + name + "\" cannot hang below itself");
    const Transform before = WorldTransform();
    // Siblings() looks at _parent and _scene, so the object must leave its old list before either
    // changes.
    Leave();
    _parent = parent;
    if (parent && parent->_scene != _scene) MoveToScene(*parent->_scene);
    Siblings().push_back(this);
    if (keep == KeepPlace::World) {
        // The x axis (a, b) gives the rotation and the x scale; the determinant divided by that
        // width gives the y scale, negative when mirrored. With a = 0, b = 2, c = -3, d = 0 the
        // width is 2, the rotation 90 degrees and the determinant 6, so the scale is (2, 3). A
        // width of 0 gives a y scale of 0 instead of a division by zero.
        const Transform local = parent ? parent->WorldTransform().Inverse() * before : before;
        const float width = std::hypot(local.a, local.b);
        _position = local.offset;
        _rotation = std::atan2(local.b, local.a) * 180 / Pi;
        _scale = {width, width == 0 ? 0 : (local.a * local.d - local.b * local.c) / width};
    }
    MarkMoved();
    TellPlacedInTree(keep);
    RefreshActive();
}

// Switches the subtree off in the old scene; the caller takes care of the list of roots or
// children and calls RefreshActive afterwards, which switches it on in the new one. _scene changes
// last, because SetActiveState takes components off the lists of the scene that the object still
// names.
void Object::MoveToScene(Scene& scene) {
    // By index here and below: a hook may add components.
    for (std::size_t i = 0; i < _components.size(); ++i)
        _components[i]->SetActiveState(false);
    _active = false;
    for (const auto& component : _components)
        if (component->_updating) { // still waits for its start in the old scene
            std::erase(_scene->_starting, component.get());
            component->_updating = false;
        }
    for (Object* child : _children)
        child->MoveToScene(scene);
    _scene = &scene;
}

int Object::SiblingIndex() const {
    const auto& siblings = Siblings();
    return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Object::SetSiblingIndex(int index) {
    if (!IsAlive()) return;
    auto& siblings = Siblings();
    std::erase(siblings, this);
    // The index counts among the others, since the object is out of the list already. In A, B, C,
    // moving A to 1 gives B, A, C; an index of 9 is clamped to 2, the end.
    siblings.insert(siblings.begin() + std::clamp(index, 0, int(siblings.size())), this);
    TellPlacedInTree(KeepPlace::World);
}

Object* Object::Child(std::string_view path) const {
    const auto slash = path.find('/');
    for (Object* child : _children) {
        if (child->name != path.substr(0, slash)) continue;
        if (slash == std::string_view::npos) return child;
        // Names need not be unique: when the first "Panel" has no "Title", the search goes on with
        // the next "Panel".
        if (Object* found = child->Child(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

Object& Object::NeedChild(std::string_view path) const {
    if (Object* found = Child(path)) return *found;
    throw std::logic_error("[Object] \"" + name + "\" has no child \"" + std::string(path) + "\"");
}

Object& Object::AddChild(std::string childName) {
    Object& child = _scene->AddObject(std::move(childName));
    // The new object starts as a root and moves here with its local place untouched. If this
    // object is dead, SetParent destroys the child at once.
    child.SetParent(this, KeepPlace::Local);
    return child;
}

void Object::DestroyChildren() {
    while (!_children.empty())
        _children.back()->Destroy();
}

void Object::SetActive(bool active) {
    _selfActive = active;
    RefreshActive();
}

void Object::RefreshActive() {
    const bool active = IsAlive() && _selfActive && (!_parent || _parent->_active);
    // Children look only at this object's _active, so nothing below can change when it stays the
    // same.
    if (active == _active) return;
    _active = active;
    // By index, and asking again each time: a hook may add, remove or switch things.
    for (std::size_t i = 0; i < _components.size() && _active == active; ++i)
        _components[i]->SetActiveState(active && _components[i]->_enabled);
    for (std::size_t i = 0; i < _children.size() && _active == active; ++i)
        _children[i]->RefreshActive();
}

void Object::Destroy() {
    if (!IsAlive()) return;
    Leave();
    MarkDead();
}

void Object::MarkDead() {
    // All handles to the object and its components turn false before the first hook runs, so no
    // hook can reach a half-destroyed object through a Ref.
    Die();
    _selfActive = false;
    _active = false;
    _scene->_destroyed.emplace_back(this);
    for (const auto& component : _components)
        component->Die();
    for (std::size_t i = 0; i < _components.size(); ++i) {
        Component& component = *_components[i];
        component.SetActiveState(false);
        // A component that was switched off while waiting for its start is inactive already, so
        // SetActiveState did nothing and it still stands in line.
        if (component._updating) _scene->Delist(component);
        component._life.Clear();
    }
    _life.Clear();
    // Children leave with their parent, which keeps them from being found.
    // One that was just told may have destroyed another already.
    for (Object* child : std::exchange(_children, {}))
        if (child->IsAlive()) child->MarkDead();
}

void Object::SetPosition(Vec2 position) {
    if (position == _position) return;
    _position = position;
    MarkMoved();
}
void Object::SetRotation(float degrees) {
    if (degrees == _rotation) return;
    _rotation = degrees;
    MarkMoved();
}
void Object::SetScale(Vec2 scale) {
    if (scale == _scale) return;
    _scale = scale;
    MarkMoved();
}

void Object::SetWorldPosition(Vec2 position) {
    // Below a parent at (10, 0) with scale 2 and no rotation, the world position (14, 0) becomes
    // the local (2, 0).
    SetPosition(_parent ? _parent->WorldTransform().Inverse().Apply(position) : position);
}

void Object::MarkMoved() {
    ++_placeVersion;
    _worldIsStale = true;
    for (Object* child : _children)
        child->MarkMoved();
}

const Transform& Object::WorldTransform() const {
    if (_worldIsStale) {
        const Transform local = Transform::Make(_position, _rotation, _scale);
        _world = _parent ? _parent->WorldTransform() * local : local;
        _worldIsStale = false;
    }
    return _world;
}

} // namespace Purrfold
