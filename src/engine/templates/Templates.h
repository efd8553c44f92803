// Makes objects from the templates in `content/Prefabs`. See TemplateFiles.h for how those are written and
// ComponentRegistry.h for what they can name.
//
// Each is read and checked once. A fault is logged with file, line and object; a placeholder shows in its
// place.
#pragma once

#include "engine/templates/ComponentRegistry.h"
#include "engine/templates/TemplateFiles.h"

namespace Purrfold {

enum class Active { No, Yes };

class Templates {
public:
    // "Common/Button", or "Prefabs\Common\Button". Every created hook has run when it returns, on an inactive
    // object too. Without a parent it becomes a root of the current scene.
    Object& Instantiate(std::string_view name, Object* parent = nullptr, Active active = Active::Yes);
    // The same, for those who want one of its components.
    template <class T> T& Make(std::string_view name, Object* parent = nullptr, Active active = Active::Yes) {
        return Instantiate(name, parent, active).template Need<T>();
    }

    bool Exists(std::string_view name);
    std::vector<std::string> NamesIn(std::string_view folder); // "Common/Button" and its like, sorted

private:
    struct Prepared {
        struct Part {
            const ComponentRegistry::Kind* kind;
            std::vector<PreparedSetting> settings;
            SourcePlace place;
        };
        std::string name, tag;
        SourcePlace place;
        Vec2 position, scale{1, 1};
        float rotation = 0;
        bool isActive = true, isBroken = false;
        std::vector<Part> parts;
        std::vector<Prepared> children;
    };
    struct Late {
        Component* component;
        const PreparedSetting* setting;
        const SourcePlace* place;
    };

    const Prepared* Find(const std::string& name);
    Prepared Prepare(const Blueprint& blueprint, const std::string& path);
    void Assemble(const Prepared& prepared, Object& object, Object& root, std::vector<Late>& late);

    TemplateFiles _files;
    std::unordered_map<std::string, Prepared> _prepared;
};

} // namespace Purrfold
