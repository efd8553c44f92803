/*
 * Turns skeleton files into bones, slots and clips, and keeps the results by name. Skeletons::Get
 * loads the text and passes it to SkeletonData::Read, which lets a Reader fill the data. Names in
 * the file become indices or sprite pointers on the way, so later parts can only refer to what was
 * read before them. Errors are thrown inside the Reader, become a Failure in Read, and are logged
 * in Get.
 */
#include "engine/draw/Skeleton.h"

#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/draw/JsonValues.h"
#include "engine/draw/Sprites.h"
#include "engine/files/Resources.h"

#include <nlohmann/json.hpp>

namespace Purrfold {

using nlohmann::json;

namespace {

// Fills one SkeletonData from parsed JSON. A throw leaves the data half filled, so the caller has
// to discard it.
class Reader {
public:
    // Splits the skin at its first slash: "red/big" gives the skin "red" and the form "big", and
    // "red" alone leaves the form empty.
    Reader(SkeletonData& data, const std::string& skin)
        : _data(data)
        , _skin(skin.substr(0, skin.find('/')))
        , _form(skin.find('/') == skin.npos ? std::string() : skin.substr(skin.find('/') + 1)) {}

    // The order matters: forms and slots look up bones, and clips look up both bones and slots.
    void Read(const json& file) {
        _data.mixTime = file.value("mixTime", _data.mixTime);
        for (const json& bone : file.at("bones"))
            ReadBone(bone);
        // A form replaces the scales of the bones it lists. A form the file doesn't have changes
        // nothing, but an unknown bone in a known form fails. The checks come first because
        // operator[] on a const object needs an existing key.
        if (file.contains("forms") && file["forms"].contains(_form))
            for (const auto& [bone, scale] : file["forms"][_form].items())
                _data.bones[std::size_t(BoneNamed(bone))].scale = ReadVec2(scale);
        for (const json& slot : file.at("slots"))
            ReadSlot(slot);
        for (const auto& [name, clip] : file.at("clips").items())
            ReadClip(name, clip);
    }

private:
    // Being noreturn lets SlotNamed end with a call to this instead of a return.
    [[noreturn]] static void Fail(const std::string& reason) { throw std::invalid_argument(reason); }

    void ReadBone(const json& from) {
        SkeletonData::Bone bone;
        bone.name = from.at("name").get<std::string>();
        // Only bones already read can be found, so a parent stands before its children in the
        // file. Its index is therefore always smaller than the child's, and no bone can be its own
        // ancestor.
        if (from.contains("parent")) bone.parent = BoneNamed(from.at("parent").get<std::string>());
        if (from.contains("at")) bone.position = ReadVec2(from.at("at"));
        bone.turn = from.value("turn", 0.f);
        if (from.contains("scale")) bone.scale = ReadVec2(from.at("scale"));
        _data.bones.push_back(std::move(bone));
    }

    void ReadSlot(const json& from) {
        SkeletonData::Slot slot;
        slot.name = from.at("name").get<std::string>();
        // Without a "bone" the slot hangs on the bone of its own name, which must then exist.
        slot.bone = BoneNamed(from.value("bone", slot.name));
        if (from.contains("sprite")) slot.sprite = SpriteNamed(from.at("sprite").get<std::string>());
        if (from.contains("tint")) slot.tint = ReadColor(from.at("tint"));
        _data.slots.push_back(std::move(slot));
    }

    void ReadClip(const std::string& name, const json& from) {
        SkeletonData::Clip clip;
        clip.name = name;
        clip.length = from.at("length").get<float>();
        // Zero and negative lengths are refused.
        if (!(clip.length > 0)) Fail("clip \"" + name + "\" has no length");
        // Walks a group from target to part to keys. For a bone "tail" with keys for "turn" and
        // "move" it adds two timelines with the same target; find turns the target's name into its
        // index.
        const auto read = [&](const char* group, const auto& find) {
            if (!from.contains(group)) return;
            for (const auto& [target, parts] : from.at(group).items())
                for (const auto& [part, keys] : parts.items())
                    clip.timelines.push_back(ReadTimeline(name, part, find(target), keys));
        };
        read("bones", [&](const std::string& bone) { return BoneNamed(bone); });
        read("slots", [&](const std::string& slot) { return SlotNamed(slot); });
        if (from.contains("events"))
            for (const json& event : from.at("events"))
                clip.events.push_back({event.at(0).get<float>(), event.at(1).get<std::string>()});
        _data.clips.push_back(std::move(clip));
    }

    // Reads the keys of one part. A key is a time, a value and perhaps an ease; moves and scales
    // have two numbers as their value.
    SkeletonData::Timeline ReadTimeline(const std::string& clip, const std::string& part, int target,
                                        const json& keys) {
        using Part = SkeletonData::Part;
        static const std::unordered_map<std::string, Part> parts{
            {"turn", Part::Turn},   {"move", Part::Move},     {"scale", Part::Scale},
            {"alpha", Part::Alpha}, {"sprite", Part::Sprite}, {"order", Part::Order}};
        const auto found = parts.find(part);
        if (found == parts.end()) Fail("clip \"" + clip + "\" changes \"" + part + "\", which nothing has");
        SkeletonData::Timeline timeline{found->second, target, {}};
        for (const json& from : keys) {
            SkeletonData::Key key;
            key.time = from.at(0).get<float>();
            // Equal times pass, so a value can jump at one moment.
            if (!timeline.keys.empty() && key.time < timeline.keys.back().time)
                Fail("clip \"" + clip + "\": the keys of \"" + part + "\" are out of order");
            // Where the ease would stand. In [0.5, 12, "in"] it is at 2; a move such as [0.5, 1,
            // 2, "in"] pushes it to 3 by the next++ below. A shorter key keeps the default ease.
            std::size_t next = 2;
            if (timeline.part == Part::Sprite)
                key.sprite = SpriteNamed(from.at(1).get<std::string>());
            else if (timeline.part == Part::Move || timeline.part == Part::Scale)
                key.value = {from.at(1).get<float>(), from.at(next++).get<float>()};
            else
                key.value.x = from.at(1).get<float>();
            if (from.size() > next) key.ease = EaseNamed(from.at(next).get<std::string>());
            timeline.keys.push_back(key);
        }
        // So every timeline has a first and a last key, and its users needn't check for that.
        if (timeline.keys.empty()) Fail("clip \"" + clip + "\": \"" + part + "\" has no keys");
        return timeline;
    }

    static SkeletonData::Ease EaseNamed(const std::string& name) {
        using Ease = SkeletonData::Ease;
        static const std::unordered_map<std::string, Ease> eases{{"soft", Ease::Soft},
                                                                 {"linear", Ease::Linear},
                                                                 {"in", Ease::In},
                                                                 {"out", Ease::Out},
                                                                 {"step", Ease::Step}};
        const auto found = eases.find(name);
        if (found == eases.end()) Fail("no ease is called \"" + name + "\"");
        return found->second;
    }

    // Takes the name by value, since the placeholders are replaced in it. An empty name means no
    // sprite, so a key can take a slot's sprite away.
    const Sprite* SpriteNamed(std::string name) const {
        if (name.empty()) return nullptr;
        constexpr std::string_view skin = "{skin}", form = "{form}";
        // Only the first {skin} and the first {form} are replaced. With the skin "red",
        // "cat_{skin}_ear" becomes "cat_red_ear".
        if (const auto place = name.find(skin); place != std::string::npos)
            name.replace(place, skin.size(), _skin);
        if (const auto place = name.find(form); place != std::string::npos)
            return Service<Sprites>().Find(name.replace(place, form.size(), _form)); // not all forms have one
        // Names without a form go through Get, not Find, as they don't depend on which forms were
        // drawn.
        return &Service<Sprites>().Get(name);
    }
    int BoneNamed(const std::string& name) const {
        // FindBone gives -1 for an unknown name; here that becomes an error, so no negative index
        // gets into the data.
        const int bone = _data.FindBone(name);
        if (bone < 0) Fail("no bone is called \"" + name + "\"");
        return bone;
    }
    int SlotNamed(const std::string& name) const {
        // When two slots share a name, the first one is taken.
        for (std::size_t i = 0; i < _data.slots.size(); ++i)
            if (_data.slots[i].name == name) return int(i);
        Fail("no slot is called \"" + name + "\"");
    }

    SkeletonData& _data;
    const std::string _skin, _form;
};

} // namespace

Result<SkeletonData> SkeletonData::Read(const std::string& text, std::string name, const std::string& skin) {
    SkeletonData data;
    data.name = std::move(name);
    try {
        // Comments are allowed in the text. The parser's exceptions derive from std::exception
        // like the Reader's own, so one catch turns both into a Failure with the skeleton's name.
        Reader(data, skin).Read(json::parse(text, nullptr, true, true));
    } catch (const std::exception& error) {
        return Failure{data.name + ": " + error.what()};
    }
    return data;
}

// The pointer leads into clips, so it holds only as long as this data lives and its clips stay
// unchanged.
const SkeletonData::Clip* SkeletonData::FindClip(std::string_view clip) const {
    for (const Clip& known : clips)
        if (known.name == clip) return &known;
    return nullptr;
}
int SkeletonData::FindBone(std::string_view bone) const {
    for (std::size_t i = 0; i < bones.size(); ++i)
        if (bones[i].name == bone) return int(i);
    // Also the answer while reading, for a bone that comes later in the file.
    return -1;
}

std::shared_ptr<const SkeletonData> Skeletons::Get(const std::string& name) {
    // The key is the whole name, so each skin and form of one file has its own entry.
    const auto known = _known.find(name);
    if (known != _known.end()) return known->second;
    // "cat/red/big" reads the file "Skeletons/cat" with the skin "red/big"; the Reader splits that
    // again. Without a slash, substr takes the whole name and the skin is empty.
    const auto slash = name.find('/');
    const std::string file = "Skeletons/" + name.substr(0, slash);
    const auto text = Service<Resources>().LoadText(file, "json");
    std::shared_ptr<const SkeletonData> data;
    if (!text) {
        LogError("[Skeletons] " + text.Reason());
    } else {
        auto read = SkeletonData::Read(*text, name, slash == std::string::npos ? "" : name.substr(slash + 1));
        if (read)
            data = std::make_shared<const SkeletonData>(std::move(*read));
        else
            LogError("[Skeletons] " + read.Reason());
    }
    // A null is kept as well, so a skeleton that failed is neither read nor logged again. Callers
    // must be ready for null.
    return _known[name] = data;
}

} // namespace Purrfold
