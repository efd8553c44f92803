// Which components templates can name, and which settings each of them has.
//
//     registry.Add<Image>("Image", {{"sprite", &Image::SetSprite}, {"fill", &Image::SetFill}});
//
// A setting is a field or a setter; its type tells how the text is read. A `Ref` to an object or component is
// given as a path, from the object itself or from the template's root.
#pragma once

#include "engine/scene/Object.h"
#include "engine/templates/SettingValue.h"

#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

namespace Purrfold {

// A setting whose text has been read: it only needs the component.
struct PreparedSetting {
    std::function<void(Component&, Object& root)> apply;
    bool needsWholeTree = false;
};

// The object at a path, from here or else from the root.
Object& FindForSetting(const Component& component, Object& root, std::string_view path);

template <class T> struct SettingValue<Ref<T>> {
    static std::string Read(std::string_view text) { return std::string(text); }
    static Ref<T> Resolve(const Component& component, Object& root, const std::string& path) {
        Object& object = FindForSetting(component, root, path);
        if constexpr (std::is_same_v<T, Object>)
            return object;
        else
            return object.Need<T>();
    }
};

struct Setting {
    std::string name;
    std::function<PreparedSetting(std::string_view)> prepare;

    template <class C, class V>
    Setting(const char* settingName, V C::*field)
        : name(settingName) {
        Prepare<C, V>([field](C& c, const V& value) { c.*field = value; });
    }
    template <class C, class R, class V>
    Setting(const char* settingName, R (C::*setter)(V))
        : name(settingName) {
        Prepare<C, Held<V>>([setter](C& c, const Held<V>& value) { (c.*setter)(value); });
    }
    // For what a component offers in another form: a function of the component and the value.
    template <class C, class V>
    Setting(const char* settingName, void (*setter)(C&, V))
        : name(settingName) {
        Prepare<C, Held<V>>([setter](C& c, const Held<V>& value) { setter(c, value); });
    }

private:
    template <class V>
    using Held = std::conditional_t<std::is_same_v<V, std::string_view>, std::string, std::remove_cvref_t<V>>;
    template <class V> static constexpr bool IsRef = requires(Component& c, Object& o) {
        SettingValue<V>::Resolve(c, o, std::string());
    };

    template <class C, class V, class Set> void Prepare(Set set) {
        prepare = [set](std::string_view text) -> PreparedSetting {
            auto value = SettingValue<V>::Read(text);
            if constexpr (IsRef<V>) {
                return {[=](Component& c, Object& root) {
                            set(static_cast<C&>(c), SettingValue<V>::Resolve(c, root, value));
                        },
                        true};
            } else {
                return {[=](Component& c, Object&) { set(static_cast<C&>(c), value); }, false};
            }
        };
    }
};

// For setters of one name with several types: the one that takes a V.
template <class V, class C, class R> Setting SettingOf(const char* name, R (C::*setter)(V)) {
    return {name, setter};
}

class ComponentRegistry {
public:
    struct Kind {
        std::string name;
        std::function<Component&(Object&)> add;
        std::vector<Setting> settings; // applied in this order, whatever the layout's
    };

    ComponentRegistry(); // knows those of the engine

    template <class T> void Add(std::string name, std::vector<Setting> settings = {}) {
        const std::string key = name;
        _kinds[key] = {std::move(name), [](Object& o) -> Component& { return o.Add<T>(); },
                       std::move(settings)};
    }
    const Kind* Find(const std::string& name) const {
        const auto found = _kinds.find(name);
        return found == _kinds.end() ? nullptr : &found->second;
    }

private:
    std::unordered_map<std::string, Kind> _kinds;
};

} // namespace Purrfold
