// A thing in a scene: a place, a name, components and children.
#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

#include <memory>
#include <string>
#include <vector>

namespace Purrfold {

class Object final : public Mortal {
public:
    std::string name;
    std::string templateName; // which template it was made from; empty when none
    std::string tag;

    ~Object();
    Scene& OwnScene() const { return *_scene; }

    // Components
    template <class T, class... Args> T& Add(Args&&... args) {
        auto component = std::make_unique<T>(std::forward<Args>(args)...);
        T& reference = *component;
        Attach(std::move(component), HooksOf<T>());
        return reference;
    }
    template <class T> T* Find() const {
        for (const auto& component : _components)
            if (auto* found = dynamic_cast<T*>(component.get())) return found;
        return nullptr;
    }
    template <class T> T& Need() const {
        if (T* found = Find<T>()) return *found;
        FailMissing(typeid(T));
    }
    template <class T> T* FindInParents() const {
        for (const Object* object = this; object; object = object->_parent)
            if (T* found = object->Find<T>()) return found;
        return nullptr;
    }
    template <class T> T* FindInChildren() const {
        if (T* found = Find<T>()) return found;
        for (const Object* child : _children)
            if (T* found = child->FindInChildren<T>()) return found;
        return nullptr;
    }
    // All of a type, parents before children; hidden ones included.
    template <class T> void CollectInChildren(std::vector<T*>& found) const {
        for (const auto& component : _components)
            if (auto* match = dynamic_cast<T*>(component.get())) found.push_back(match);
        for (const Object* child : _children)
            child->CollectInChildren(found);
    }
    const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }
    // To every component of this object; true when one of them knew the message.
    bool Send(std::string_view message, const void* value = nullptr);

    // Family
    Object* Parent() const { return _parent; }
    const std::vector<Object*>& Children() const { return _children; }
    void SetParent(Object* parent, KeepPlace keep = KeepPlace::World); // nullptr: a root of the scene
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    // A child by name, or by a path such as "Panel/Title"; nullptr when there is none.
    Object* Child(std::string_view path) const;
    Object& NeedChild(std::string_view path) const; // the same, but it must be there
    Object& AddChild(std::string childName);
    void DestroyChildren();

    // Activity: an object acts and shows only when all its parents are active too.
    void SetActive(bool active);
    bool IsSelfActive() const { return _selfActive; }
    bool IsActive() const { return _active; }

    // Gone at once for everybody else; freed at the end of the frame.
    void Destroy();
    // What ends at that moment.
    Lifetime& Life() { return _life; }

    // On an inactive object: between these two calls components are put in place without their created hook,
    // which then runs for the whole tree, parents first. So it finds every setting and every child.
    void BeginAssembly() { _assembling = true; }
    void EndAssembly();

    // Place, relative to the parent
    Vec2 Position() const { return _position; }
    float Rotation() const { return _rotation; } // degrees, counter-clockwise
    Vec2 Scale() const { return _scale; }
    void SetPosition(Vec2 position);
    void SetRotation(float degrees);
    void SetScale(Vec2 scale);
    void SetScale(float scale) { SetScale({scale, scale}); }
    // Place in the world
    const Transform& WorldTransform() const;
    Vec2 WorldPosition() const { return WorldTransform().offset; }
    void SetWorldPosition(Vec2 position);
    // Grows whenever the place in the world changed: for those who keep something computed from it.
    unsigned PlaceVersion() const { return _placeVersion; }

private:
    friend class Scene;
    friend class Stage;
    friend class Component;
    explicit Object(Scene& scene)
        : _scene(&scene) {}

    // Which hooks a type overrides, so that the others are never called.
    template <class T> static constexpr unsigned char HooksOf() {
        unsigned char hooks = 0;
        if constexpr (!std::is_same_v<decltype(&T::OnStarted), decltype(&Component::OnStarted)>)
            hooks |= Component::Started;
        if constexpr (!std::is_same_v<decltype(&T::OnUpdate), decltype(&Component::OnUpdate)>)
            hooks |= Component::Update;
        if constexpr (!std::is_same_v<decltype(&T::OnLateUpdate), decltype(&Component::OnLateUpdate)>)
            hooks |= Component::LateUpdate;
        return hooks;
    }
    void Attach(std::unique_ptr<Component> component, unsigned char hooks);
    void TellCreated(std::size_t component);
    void TellPlacedInTree(KeepPlace kept);
    void RefreshActive();
    void MoveToScene(Scene& scene);
    void MarkMoved();
    std::vector<Object*>& Siblings() const;
    void Leave();
    void MarkDead();
    [[noreturn]] void FailMissing(const std::type_info& type) const;

    Scene* _scene;
    Object* _parent = nullptr;
    std::vector<Object*> _children; // owned; freed by the scene
    std::vector<std::unique_ptr<Component>> _components;
    Vec2 _position;
    Vec2 _scale{1, 1};
    float _rotation = 0;
    mutable Transform _world;
    mutable bool _worldIsStale = true;
    unsigned _placeVersion = 0;
    bool _selfActive = true;
    bool _active = false;
    bool _assembling = false;
    Lifetime _life;
};

template <class T> T* Component::Find() const {
    return Owner().Find<T>();
}
template <class T> T& Component::Need() const {
    return Owner().Need<T>();
}
template <class T> T* Component::FindInParents() const {
    return Owner().FindInParents<T>();
}
template <class T> T* Component::FindInChildren() const {
    return Owner().FindInChildren<T>();
}

} // namespace Purrfold
