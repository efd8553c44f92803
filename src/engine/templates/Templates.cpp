/*
 * Makes scene objects from blueprints in two steps. Prepare resolves component kinds and parses
 * settings once per template name, and _prepared keeps the result. Assemble then replays that
 * result into a new object tree for each Instantiate call. Faults met in Prepare are logged there
 * and remembered as isBroken, so each copy shows the mark. Settings that need the whole tree are
 * gathered in a list of Late and applied after the last object exists, but before EndAssembly.
 */
#include "engine/templates/Templates.h"

#include "engine/base/Log.h"
#include "engine/draw/SpriteView.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"

namespace Purrfold {

namespace {

std::string Plain(std::string_view name) {
    std::string plain(name);
    std::replace(plain.begin(), plain.end(), '\\', '/');
    // Runs after the slashes are turned, so "Prefabs\Common\Button" matches as well and gives
    // "Common/Button".
    if (plain.starts_with("Prefabs/")) plain.erase(0, 8);
    return plain;
}

// What a player sees of a fault: a loud square.
void ShowFault(Object& object) {
    constexpr Color loud = Color::FromBytes(255, 0, 170, 200);
    Object& mark = object.AddChild("Fault");
    const Object* parent = object.Parent();
    // The parent is asked too, because an object whose template was not found got no Area from
    // one.
    if (object.Find<Area>() || (parent && parent->Find<Area>())) {
        Area::Of(mark).SetSizeDelta({40, 40});
        Image& image = mark.Add<Image>();
        image.SetSprite("white");
        image.SetTint(loud);
    } else {
        mark.Add<SpriteView>("white").SetTint(loud);
    }
}

} // namespace

// What lies below the component's owner goes before what lies below the root, so a path that fits
// both means the nearer object.
Object& FindForSetting(const Component& component, Object& root, std::string_view path) {
    if (path == ".") return component.Owner();
    if (Object* found = component.Owner().Child(path)) return *found;
    if (Object* found = root.Child(path)) return *found;
    throw std::runtime_error("there is no object \"" + std::string(path) + "\"");
}

const Templates::Prepared* Templates::Find(const std::string& name) {
    if (const auto known = _prepared.find(name); known != _prepared.end()) return &known->second;
    const Blueprint* blueprint = _files.Find(name);
    if (!blueprint) return nullptr;
    // Assemble and Late keep pointers into this entry. They hold while other templates are
    // prepared, since the map doesn't move its elements.
    return &_prepared.emplace(name, Prepare(*blueprint, blueprint->name)).first->second;
}

bool Templates::Exists(std::string_view name) {
    // This prepares the template, so its faults are logged now. A broken one still counts as
    // existing.
    return Find(Plain(name)) != nullptr;
}

std::vector<std::string> Templates::NamesIn(std::string_view folder) {
    return _files.NamesIn(Plain(folder));
}

Templates::Prepared Templates::Prepare(const Blueprint& blueprint, const std::string& path) {
    Prepared prepared;
    prepared.name = blueprint.name;
    prepared.place = blueprint.place;
    prepared.isBroken = blueprint.isBroken;
    const auto report = [&](const SourcePlace& place, const std::string& fault) {
        LogError("[Templates] " + place.Text() + ": \"" + path + "\": " + fault);
        prepared.isBroken = true;
    };
    // Each value is caught on its own, so one that can't be read is left out and the rest still
    // apply.
    const auto guarded = [&](const Blueprint::Value& value, const std::string& of, auto&& read) {
        try {
            read();
        } catch (const std::exception& error) {
            report(value.place, of + value.name + ": " + error.what());
        }
    };

    for (const auto& value : blueprint.attributes)
        guarded(value, "", [&] {
            if (value.name == "active")
                prepared.isActive = SettingValue<bool>::Read(value.text);
            else if (value.name == "tag")
                prepared.tag = value.text;
            else if (value.name == "position")
                prepared.position = SettingValue<Vec2>::Read(value.text);
            else if (value.name == "rotation")
                prepared.rotation = SettingValue<float>::Read(value.text);
            else if (value.name == "scale")
                prepared.scale = SettingValue<Vec2>::Read(value.text);
            else
                throw std::runtime_error("objects have no such setting");
        });

    const auto& registry = Service<ComponentRegistry>();
    for (const auto& part : blueprint.parts) {
        const auto* kind = registry.Find(part.kind);
        if (!kind) {
            report(part.place, "there is no component \"" + part.kind + "\"");
            continue;
        }
        auto& made = prepared.parts.emplace_back(Prepared::Part{kind, {}, part.place});
        for (const auto& value : part.values)
            if (std::none_of(kind->settings.begin(), kind->settings.end(),
                             [&](const Setting& s) { return s.name == value.name; }))
                report(value.place, part.kind + " has no setting \"" + value.name + "\"");
        // Goes by the order in which the kind lists its settings, not by that of the file, so the
        // order of attributes in a template has no effect.
        for (const Setting& setting : kind->settings)
            for (const auto& value : part.values)
                if (value.name == setting.name)
                    guarded(value, part.kind + " ",
                            [&] { made.settings.push_back(setting.prepare(value.text)); });
    }
    for (const Blueprint& child : blueprint.children)
        if (!child.isSlot) prepared.children.push_back(Prepare(child, path + "/" + child.name));
    return prepared;
}

void Templates::Assemble(const Prepared& prepared, Object& object, Object& root, std::vector<Late>& late) {
    object.name = prepared.name;
    object.tag = prepared.tag;
    object.SetPosition(prepared.position);
    object.SetRotation(prepared.rotation);
    object.SetScale(prepared.scale);
    for (const auto& part : prepared.parts) {
        Component& component = part.kind->add(object);
        for (const PreparedSetting& setting : part.settings) {
            // Such a setting may refer to objects that this recursion has not made yet, so it
            // waits in the list until Instantiate has the full tree.
            if (setting.needsWholeTree)
                late.push_back({&component, &setting, &part.place});
            else
                Guard(part.kind->name, [&] { setting.apply(component, root); });
        }
    }
    // An object's own components come before its children, so a parent is furnished before
    // anything below it.
    for (const Prepared& inner : prepared.children) {
        Object& child = object.AddChild(inner.name);
        if (!inner.isActive) child.SetActive(false);
        child.BeginAssembly();
        Assemble(inner, child, root, late);
    }
    // Comes last, so the mark follows the template's own children.
    if (prepared.isBroken) ShowFault(object);
}

Object& Templates::Instantiate(std::string_view name, Object* parent, Active active) {
    const std::string plain = Plain(name);
    // Without a slash, rfind gives npos, and adding 1 wraps it to 0, so the whole name is kept.
    const std::string own = plain.substr(plain.rfind('/') + 1);
    Object& object = parent ? parent->AddChild(own) : Service<Stage>().Current().AddObject(own);
    object.templateName = own;
    // Inactive until all is set. The wanted state is given at the end, on both ways out.
    object.SetActive(false);
    const Prepared* prepared = Find(plain);
    if (!prepared) {
        LogError("[Templates] there is no template \"" + plain + "\"");
        ShowFault(object);
        object.SetActive(active == Active::Yes);
        return object;
    }
    object.BeginAssembly();
    std::vector<Late> late;
    Assemble(*prepared, object, object, late);
    bool isBroken = false;
    for (const Late& setting : late) {
        // Late faults depend on the tree at hand, so they mark this copy and are not stored in the
        // prepared template.
        try {
            setting.setting->apply(*setting.component, object);
        } catch (const std::exception& error) {
            LogError("[Templates] " + setting.place->Text() + ": \"" + setting.component->Owner().name +
                     "\": " + error.what());
            isBroken = true;
        }
    }
    object.EndAssembly();
    if (isBroken) ShowFault(object);
    // Both must agree: a template with active="no" stays inactive even when the caller asks for
    // Active::Yes.
    object.SetActive(active == Active::Yes && prepared->isActive);
    return object;
}

} // namespace Purrfold
