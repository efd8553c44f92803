// A scene owns its objects and calls their components' hooks.
#pragma once

#include "engine/scene/Object.h"

#include <string>
#include <vector>

namespace Purrfold {

class Scene {
public:
    explicit Scene(std::string sceneName)
        : name(std::move(sceneName)) {}
    ~Scene();
    Scene(const Scene&) = delete;
    Scene& operator=(const Scene&) = delete;

    const std::string name;

    Object& AddObject(std::string objectName);
    const std::vector<Object*>& Roots() const { return _roots; }

    Object* FindByName(std::string_view objectName) const; // anywhere, hidden ones included
    Object* FindByPath(std::string_view path) const;       // from a root: "Board/Cats"
    template <class T> T* FindComponent() const {
        for (const Object* root : _roots)
            if (T* found = root->FindInChildren<T>()) return found;
        return nullptr;
    }
    template <class T> std::vector<T*> AllComponents() const {
        std::vector<T*> found;
        for (const Object* root : _roots)
            root->CollectInChildren(found);
        return found;
    }

    // The steps of a frame, in this order; called by the stage.
    void RunStarted();
    void RunUpdates();
    void RunLateUpdates();
    void FreeDestroyed();
    void DestroyAll();
    void TellFocus(bool hasFocus);
    void TellQuit();

private:
    friend class Object;
    friend class Stage;
    friend class Component;

    // Components with a hook, in the order of their coming. Those that leave during a run make a hole.
    struct HookList {
        std::vector<Component*> components;
        bool hasHoles = false;
        void Remove(Component* component);
        template <class Call> void Run(Call call);
    };
    void Enlist(Component& component);
    void Delist(Component& component);

    std::vector<Object*> _roots;
    std::vector<std::unique_ptr<Object>> _destroyed;
    std::vector<Component*> _starting;
    HookList _updates, _lateUpdates;
};

} // namespace Purrfold
