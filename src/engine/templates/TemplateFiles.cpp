/*
 * Turns XML template files into Blueprint trees in two stages. Reading a folder parses its files
 * and notes each template's node in _unread. Find then builds the tree for one name and moves it
 * to _known, and ReadInclude calls Find again for whatever that template includes. ReadContent
 * applies a node's children to a blueprint in document order, so settings and fills written in an
 * include change a copy of the included tree and leave the one in _known as it was.
 */
#include "engine/templates/TemplateFiles.h"

#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/files/Resources.h"

#include <pugixml.hpp>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace Purrfold {

namespace fs = std::filesystem;

// Blueprint

void Blueprint::Part::Set(const Value& value) {
    // Names stay unique: a later value replaces the earlier one where it stands, together with its
    // source place, so a bad override is reported at the override and not at the line it replaced.
    for (Value& known : values)
        if (known.name == value.name) {
            known = value;
            return;
        }
    values.push_back(value);
}

void Blueprint::Set(const Value& attribute) {
    // The name has a field of its own. Among the attributes, Templates::Prepare would refuse it as
    // an unknown setting.
    if (attribute.name == "name") {
        name = attribute.text;
        return;
    }
    for (Value& known : attributes)
        if (known.name == attribute.name) {
            known = attribute;
            return;
        }
    attributes.push_back(attribute);
}

Blueprint::Part& Blueprint::PartOf(const std::string& kind, const SourcePlace& where) {
    for (Part& part : parts)
        if (part.kind == kind) return part;
    // Everything else stands on the area.
    const auto position = kind == "Area" ? parts.begin() : parts.end();
    // Templates::Assemble adds components in this order. The reference holds until parts grows
    // again, so finish with it before asking for another part.
    return *parts.insert(position, Part{kind, where, {}});
}

// Walks down one name per step and skips slots. If a child matches but lacks the rest of the path,
// the search goes on with its siblings: with two children "Row" of which the second has "Icon",
// "Row/Icon" finds the one in the second. The pointer goes stale when the children around it are
// inserted or moved.
Blueprint* Blueprint::Child(std::string_view path) {
    const auto slash = path.find('/');
    for (Blueprint& child : children) {
        if (child.isSlot || child.name != path.substr(0, slash)) continue;
        if (slash == std::string_view::npos) return &child;
        if (Blueprint* found = child.Child(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

// Searches depth first and gives the slot's holder and index instead of the slot itself, because
// AddChild inserts into the holder's list. The index is good until that list changes.
std::pair<Blueprint*, std::size_t> Blueprint::FindSlot(std::string_view slot) {
    for (std::size_t i = 0; i < children.size(); ++i) {
        if (children[i].isSlot && children[i].name == slot) return {this, i};
        if (const auto found = children[i].FindSlot(slot); found.first) return found;
    }
    return {nullptr, 0};
}

// TemplateFiles

SourcePlace TemplateFiles::File::PlaceOf(const pugi::xml_node& node) const {
    // pugixml gives -1 when it knows no offset; that becomes 0 and so the first line.
    const auto offset = std::size_t(std::max<std::ptrdiff_t>(0, node.offset_debug()));
    const auto line = std::lower_bound(lineEnds.begin(), lineEnds.end(), offset) - lineEnds.begin();
    return {name, int(line) + 1};
}

void TemplateFiles::ReadFolder(const std::string& folder) {
    // Marked before reading, so each folder is read once, even if it turns out to be absent. Files
    // added later are not noticed.
    if (!_folders.insert(folder).second) return;
    for (const auto& root : Service<Resources>().Roots()) {
        // With an error code, a root that lacks this folder gives an empty iteration instead of an
        // exception.
        std::error_code missing;
        std::vector<fs::path> files;
        for (const auto& entry : fs::directory_iterator(root / "Prefabs" / folder, missing))
            if (entry.path().extension() == ".xml") files.push_back(entry.path());
        // Directory order is unspecified. Since the first entry for a name stands, sorting makes
        // the winner among duplicates the same on every machine.
        std::sort(files.begin(), files.end());
        for (const auto& file : files) {
            const std::string shown = (fs::path("Prefabs") / folder / file.filename()).generic_string();
            ReadFile(file.string(), shown, folder, file.stem().string());
        }
    }
}

void TemplateFiles::ReadFile(const std::string& path, const std::string& shownAs, const std::string& folder,
                             const std::string& stem) {
    // Binary mode keeps the bytes as they are, so the offsets in lineEnds and those that pugixml
    // reports count the same text.
    std::ifstream stream(path, std::ios::binary);
    std::ostringstream content;
    content << stream.rdbuf();
    const std::string text = content.str();

    File file{std::make_shared<std::string>(shownAs), {}};
    for (std::size_t i = 0; i < text.size(); ++i)
        if (text[i] == '\n') file.lineEnds.push_back(i);
    const auto document = std::make_shared<pugi::xml_document>();
    const auto result = document->load_buffer(text.data(), text.size());
    // A syntax error costs every template in the file, as none has been added yet.
    if (!result) {
        const auto line =
            std::lower_bound(file.lineEnds.begin(), file.lineEnds.end(), std::size_t(result.offset));
        LogError("[Templates] " + shownAs + ":" + std::to_string(line - file.lineEnds.begin() + 1) + ": " +
                 result.description());
        return;
    }
    // Keys carry the folder, so "Button" in "Common" becomes "Common/Button". Each entry shares
    // the document, because its node pointer is valid only while the document lives.
    const auto add = [&](const std::string& name, const pugi::xml_node& node) {
        // What an earlier root has stands.
        _unread.try_emplace(folder.empty() ? name : folder + "/" + name,
                            Waiting{document, file, node.internal_object()});
    };
    const pugi::xml_node root = document->document_element();
    // A file without <templates> is keyed by its stem, even if its root has a name attribute.
    if (std::string_view(root.name()) != "templates") return add(stem, root);
    for (const pugi::xml_node& node : root.children())
        add(node.attribute("name").value(), node);
}

std::vector<std::string> TemplateFiles::NamesIn(const std::string& folder) {
    ReadFolder(folder);
    std::vector<std::string> names;
    const auto add = [&](const std::string& name) {
        // Compares the whole folder part: "UI/Common/Button" belongs to "UI/Common" and not to
        // "UI".
        const auto slash = name.rfind('/');
        if ((slash == std::string::npos ? "" : name.substr(0, slash)) == folder) names.push_back(name);
    };
    // Find moves a name from one map to the other, so both are needed for the full list and no
    // name comes twice.
    for (const auto& [name, _] : _unread)
        add(name);
    for (const auto& [name, _] : _known)
        add(name);
    std::sort(names.begin(), names.end());
    return names;
}

const Blueprint* TemplateFiles::Find(const std::string& name) {
    if (const auto known = _known.find(name); known != _known.end()) return &known->second;
    const auto slash = name.rfind('/');
    ReadFolder(slash == std::string::npos ? "" : name.substr(0, slash));
    const auto found = _unread.find(name);
    // A name that is still being built gives nullptr here, which ends the recursion of templates
    // that include each other.
    if (found == _unread.end() || !_beingRead.insert(name).second) return nullptr;
    // A copy, because building may call Find for included templates, and that changes _unread. It
    // also keeps the document alive meanwhile.
    const Waiting waiting = found->second;
    const pugi::xml_node node(static_cast<pugi::xml_node_struct*>(const_cast<void*>(waiting.node)));
    Blueprint blueprint = ReadObject(waiting.file, node);
    // Without a name attribute the object takes the last part of the key: "Common/Button" gives
    // "Button".
    if (!node.attribute("name")) blueprint.name = name.substr(slash == std::string::npos ? 0 : slash + 1);
    _beingRead.erase(name);
    _unread.erase(name);
    // An unordered_map leaves its elements in place when it grows, so pointers given out earlier
    // stay valid.
    return &_known.emplace(name, std::move(blueprint)).first->second;
}

Blueprint TemplateFiles::ReadObject(const File& file, const pugi::xml_node& node) {
    const std::string_view element = node.name();
    if (element == "include") return ReadInclude(file, node);
    Blueprint blueprint;
    blueprint.place = file.PlaceOf(node);
    if (element != "object" && element != "slot") {
        LogError("[Templates] " + blueprint.place.Text() + ": <" + std::string(element) +
                 "> stands where an object should");
        // Reading goes on regardless, so faults further inside are logged in the same run.
        blueprint.isBroken = true;
    }
    blueprint.isSlot = element == "slot";
    for (const auto& attribute : node.attributes())
        blueprint.Set({attribute.name(), attribute.value(), blueprint.place});
    // A slot without a name becomes the one that ReadInclude fills by default.
    if (blueprint.isSlot && blueprint.name.empty()) blueprint.name = "Content";
    ReadContent(file, node, blueprint, {});
    return blueprint;
}

Blueprint TemplateFiles::ReadInclude(const File& file, const pugi::xml_node& node) {
    const SourcePlace place = file.PlaceOf(node);
    const std::string name = node.attribute("template").value();
    Blueprint blueprint;
    // Asked before Find, which gives nullptr both for a cycle and for an unknown name. If A
    // includes B and B includes A, the inner include finds A in _beingRead.
    if (_beingRead.contains(name)) {
        LogError("[Templates] " + place.Text() + ": \"" + name + "\" includes itself");
        blueprint.isBroken = true;
    } else if (const Blueprint* included = Find(name)) {
        blueprint = *included;
    } else {
        LogError("[Templates] " + place.Text() + ": there is no template \"" + name + "\"");
        blueprint.isBroken = true;
    }
    if (blueprint.isBroken) blueprint.name = name;
    // The root now counts as standing at the include, while the values it took over keep the
    // places where they were written.
    blueprint.place = place;
    for (const auto& attribute : node.attributes())
        if (std::string_view(attribute.name()) != "template")
            blueprint.Set({attribute.name(), attribute.value(), place});
    ReadContent(file, node, blueprint, "Content");
    return blueprint;
}

// Inserting at the slot's index puts the child before the slot, which stays for later fills: with
// the slot at index 2, the child takes 2 and the slot moves to 3. Without a matching slot the
// child goes to the end.
void TemplateFiles::AddChild(Blueprint child, Blueprint& into, std::string_view slot) {
    const auto [holder, index] = slot.empty() ? std::pair<Blueprint*, std::size_t>{} : into.FindSlot(slot);
    if (holder)
        holder->children.insert(holder->children.begin() + std::ptrdiff_t(index), std::move(child));
    else
        into.children.push_back(std::move(child));
}

void TemplateFiles::ReadContent(const File& file, const pugi::xml_node& node, Blueprint& into,
                                std::string_view slot) {
    for (const pugi::xml_node& inner : node.children()) {
        if (inner.type() != pugi::node_element) continue;
        const std::string_view element = inner.name();
        const SourcePlace place = file.PlaceOf(inner);
        if (element == "object" || element == "include" || element == "slot") {
            AddChild(ReadObject(file, inner), into, slot);
        } else if (element == "at") {
            const std::string path = inner.attribute("path").value();
            // The path can reach included objects and also those that earlier siblings of this
            // element have just added, but not later ones.
            if (Blueprint* target = into.Child(path)) {
                for (const auto& attribute : inner.attributes())
                    if (std::string_view(attribute.name()) != "path")
                        target->Set({attribute.name(), attribute.value(), place});
                ReadContent(file, inner, *target, {});
            } else {
                LogError("[Templates] " + place.Text() + ": \"" + into.name + "\" has nothing at \"" + path +
                         "\"");
            }
        } else if (element == "fill") {
            const std::string name = inner.attribute("slot").value();
            // The content is not lost when the slot is missing: AddChild then appends it to the
            // root.
            if (!into.FindSlot(name).first)
                LogError("[Templates] " + place.Text() + ": \"" + into.name + "\" has no slot \"" + name +
                         "\"");
            for (const pugi::xml_node& content : inner.children())
                if (content.type() == pugi::node_element) AddChild(ReadObject(file, content), into, name);
        } else {
            // Any other element counts as a component, and Templates::Prepare checks whether its
            // kind exists. An existing part is extended: an included Label keeps its other
            // settings when an include gives just the text.
            Blueprint::Part& part = into.PartOf(std::string(element), place);
            for (const auto& attribute : inner.attributes())
                part.Set({attribute.name(), attribute.value(), place});
        }
    }
}

} // namespace Purrfold
