// Sprites by name, out of the packed atlases.
#pragma once

#include "engine/base/Math.h"
#include "engine/base/NameHash.h"

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Purrfold {

// One unit of the world is as long as this many units of the interface.
constexpr float InterfaceUnitsPerWorldUnit = 100;

// A picture on an atlas page. Sizes are world units, but for the border.
struct Sprite {
    std::string name;
    int page = 0;
    Rect pixels;  // on the page, from its top left
    Vec2 size;    // of the whole picture, with the empty edge that packing trimmed
    Rect trimmed; // what is left after trimming, counted from the pivot
    Vec2 pivot{0.5f, 0.5f};
    struct Border {
        float left = 0, bottom = 0, right = 0, top = 0;
    } border; // interface units that a nine-slice never stretches

    Vec2 InterfaceSize() const { return size * InterfaceUnitsPerWorldUnit; }
};

class Sprites {
public:
    Sprites();

    // Reads `atlas.json`. False, with a log line, when there is none: every sprite is the placeholder then.
    // Read again it may be another one: its pictures stand beside those that are known, or in their place.
    bool Load();

    // Sprites live as long as this catalogue. A missing one is logged once and is a visible placeholder.
    // "white" is always there: a plain area to tint.
    const Sprite& Get(std::string_view name) const;
    const Sprite* Find(std::string_view name) const;

    const std::vector<std::string>& PageFiles() const { return _pageFiles; }

private:
    int NumberOf(const std::string& pageFile);
    void ForgetUnusedPages();

    std::unordered_map<std::string, Sprite, NameHash, std::equal_to<>> _sprites;
    std::vector<std::string> _pageFiles;
    mutable std::unordered_map<std::string, Sprite, NameHash, std::equal_to<>> _missing;
};

} // namespace Purrfold
