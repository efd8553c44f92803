// Uses the objects of one template again instead of making and destroying them. It keeps them for as long as
// their parent lives.
#pragma once

#include "engine/templates/Templates.h"

#include <deque>

namespace Purrfold {

class SceneObjectPool {
public:
    SceneObjectPool(std::string templateName, Object& parent)
        : _template(std::move(templateName))
        , _parent(parent) {}

    // The one that has been free the longest, or else a new one.
    Object& Obtain(Active active = Active::Yes) {
        while (!_freeObjects.empty()) {
            const Ref<Object> next = _freeObjects.front();
            _freeObjects.pop_front();
            if (!next) continue; // destroyed with whatever it was lent to
            next->SetActive(active == Active::Yes);
            return *next;
        }
        Object& created = Service<Templates>().Instantiate(_template, &*_parent, active);
        _createdObjects.emplace_back(created);
        return created;
    }
    template <class T> T& Obtain(Active active = Active::Yes) { return Obtain(active).template Need<T>(); }

    // Once for each time that it was obtained.
    void Free(Object& instance) {
        instance.SetActive(false);
        _freeObjects.emplace_back(instance);
        if (_parent) instance.SetParent(&*_parent);
    }
    void FreeAllCreated() {
        _freeObjects.clear();
        std::erase_if(_createdObjects, [](const auto& created) { return !created; });
        for (const auto& created : _createdObjects)
            Free(*created);
    }

private:
    const std::string _template;
    Ref<Object> _parent;
    std::deque<Ref<Object>> _freeObjects;
    std::vector<Ref<Object>> _createdObjects;
};

} // namespace Purrfold
