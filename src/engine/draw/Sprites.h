// Sprites by name, out of the packed atlases.
#pragma once

#include "engine/base/Math.h"
#include "engine/base/NameHash.h"

#include <filesystem>
#include <optional>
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

    // Reads `atlas.json`, and begins to read its pages.
    bool Load();
    // Why things can't be shown as they are: the list or one of its pages is missing or damaged. Waits for
    // pages that are being read.
    std::optional<std::string> FindFault() const;

    // Sprites live as long as this catalogue. A missing one is logged once and is a visible placeholder.
    // "white" is always there: a plain area to tint.
    const Sprite& Get(std::string_view name) const;
    const Sprite* Find(std::string_view name) const;

    const std::vector<std::string>& PageFiles() const { return _pageFiles; }

private:
    void Read(const std::string& text, const std::filesystem::path& folder);

    std::unordered_map<std::string, Sprite, NameHash, std::equal_to<>> _sprites;
    std::vector<std::string> _pageFiles;
    std::optional<std::string> _fault;
    mutable std::unordered_map<std::string, Sprite, NameHash, std::equal_to<>> _missing;
};

} // namespace Purrfold
