// A jointed figure: bones that hang on each other, sprites on the bones, and clips that move them.
//
// Its file, `content/Skeletons/<name>.json`, lists the bones with their resting places, the slots from back
// to front and the clips. A key is [time, value(s), ease]; turns are degrees added to the resting pose, moves
// units added, scales factors. Without an ease a key is left and reached softly.
#pragma once

#include "engine/base/Math.h"
#include "engine/base/Result.h"

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Purrfold {

struct Sprite;

struct SkeletonData {
    enum class Ease : unsigned char { Soft, Linear, In, Out, Step };

    struct Bone {
        std::string name;
        int parent = -1;
        Vec2 position; // on its parent
        float turn = 0;
        Vec2 scale{1, 1};
    };
    struct Slot {
        std::string name;
        int bone = 0;
        const Sprite* sprite = nullptr;
        Color tint;
    };

    // What a clip can change: of a bone the first three, of a slot the others.
    enum class Part : unsigned char { Turn, Move, Scale, Alpha, Sprite, Order };
    struct Key {
        float time = 0;
        Vec2 value;
        Ease ease = Ease::Soft; // on the way to the next key
        const Purrfold::Sprite* sprite = nullptr;
    };
    struct Timeline {
        Part part;
        int target; // bone or slot
        std::vector<Key> keys;
    };
    struct Event {
        float time;
        std::string name;
    };
    struct Clip {
        std::string name;
        float length = 0;
        std::vector<Timeline> timelines;
        std::vector<Event> events;
    };

    std::string name;
    std::vector<Bone> bones; // parents before children
    std::vector<Slot> slots; // back to front
    std::vector<Clip> clips;
    float mixTime = 0.2f; // from one clip to the next, in seconds

    const Clip* FindClip(std::string_view clip) const;
    int FindBone(std::string_view bone) const; // -1: none

    // `skin` stands for {skin} in the sprites' names; behind a slash may come a form, which stands for {form}
    // and may have bones of other sizes.
    static Result<SkeletonData> Read(const std::string& json, std::string name, const std::string& skin);
};

// All skeletons in use, each read once.
class Skeletons {
public:
    // "cat/ginger" is the file cat.json in the skin "ginger", "cat/ginger/kitten" its smaller form;
    // "enemy_mouse" needs neither.
    // A missing or broken one is logged and gives nullptr.
    std::shared_ptr<const SkeletonData> Get(const std::string& name);

private:
    std::unordered_map<std::string, std::shared_ptr<const SkeletonData>> _known;
};

} // namespace Purrfold
