/*
 * Turns the atlas description into sprites measured in world units from their pivot, and hands
 * them out by name. Loading first gives each listed page file a number in one shared list, then
 * points the sprites at those numbers, drops the pages that no sprite uses and passes the list on
 * to be loaded. A lookup that fails is answered with a built-in sprite, so callers of Get always
 * have something to draw.
 */
#include "engine/draw/Sprites.h"

#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/draw/Pages.h"
#include "engine/files/Resources.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace Purrfold {

using nlohmann::json;

namespace {

// A missing or mistyped field throws, which ends the whole reading in Load.
Sprite ReadSprite(const std::string& name, const json& from) {
    const auto number = [&](const char* field) { return from.at(field).get<float>(); };
    Sprite sprite;
    sprite.name = name;
    sprite.page = from.at("page").get<int>();
    sprite.pixels = {number("x"), number("y"), number("w"), number("h")};
    sprite.pivot = {number("pivotX"), number("pivotY")};
    const float unit = 1 / number("pixelsPerUnit");
    const Vec2 source{number("sourceW"), number("sourceH")};
    sprite.size = source * unit;
    const auto& border = from.at("border");
    const auto side = [&](std::size_t index) {
        // Pixels become interface units: 10 pixels at 50 per world unit are 0.2 world units, so 20
        // here.
        return border.at(index).get<float>() * unit * InterfaceUnitsPerWorldUnit;
    };
    sprite.border = {side(0), side(1), side(2), side(3)};

    Vec2 corner{number("offsetX"), number("offsetY")};
    // A trimmed picture has clear pixels around it on the page: one of them, taken along, keeps a turned or
    // enlarged sprite's rim smooth.
    if (sprite.pixels.Size() != source) {
        // The corner moves out with the rectangle, so the picture itself stays where it was
        // relative to the pivot.
        corner = corner - Vec2{1, 1};
        sprite.pixels = {sprite.pixels.x - 1, sprite.pixels.y - 1, sprite.pixels.width + 2,
                         sprite.pixels.height + 2};
    }
    // With a source of 100 by 80, its pivot in the middle, 50 pixels per unit and a widened corner
    // at (9, 19), this is (9 - 50, 19 - 40) / 50 = (-0.82, -0.42).
    const Vec2 fromPivot = (corner - source * sprite.pivot) * unit;
    sprite.trimmed = {fromPivot.x, fromPivot.y, sprite.pixels.width * unit, sprite.pixels.height * unit};
    return sprite;
}

// An atlas that came later has only those pages beside it that changed.
std::string FindPage(const std::filesystem::path& atlas, const std::string& name) {
    const auto found = Service<Resources>().Find("art/" + name, "");
    return (found ? *found : atlas.parent_path() / name).string();
}

// One world unit square however many pixels it takes, centred on its pivot and without a border.
Sprite BuiltIn(std::string name, const Rect& pixels) {
    return {std::move(name), BuiltInPage, pixels, {1, 1}, {-0.5f, -0.5f, 1, 1}, {0.5f, 0.5f}, {}};
}

} // namespace

Sprites::Sprites() {
    _sprites.emplace("white", BuiltIn("white", Pages::WhitePixels));
}

bool Sprites::Load() {
    const auto& resources = Service<Resources>();
    const auto text = resources.LoadText("art/atlas", "json");
    if (!text) {
        LogError("[Sprites] " + text.Reason());
        Service<Pages>().LoadAtlas({"art/atlas.json"}); // a page that can't be shown: the start tells of it
        return false;
    }
    const auto file = resources.Find("art/atlas", "json");
    const bool isRead = Guard("Sprites " + file->string(), [&] {
        const json atlas = json::parse(*text);
        // Maps the page numbers of this atlas to those of the shared list. If that list holds A
        // and B and the atlas names B and C, this becomes {1, 2}, and a sprite on the atlas's page
        // 0 ends up on page 1.
        std::vector<int> pages;
        for (const auto& page : atlas.at("pages"))
            pages.push_back(NumberOf(FindPage(*file, page.get<std::string>())));
        for (const auto& [name, about] : atlas.at("sprites").items()) {
            Sprite sprite = ReadSprite(name, about);
            if (sprite.page < 0 || sprite.page >= int(pages.size()))
                throw std::out_of_range("\"" + name + "\" lies on a page that isn't listed");
            sprite.page = pages[std::size_t(sprite.page)];
            // In place: others may hold the sprite already.
            _sprites[name] = std::move(sprite);
        }
        // Has to wait until the sprites have their new pages, and has to come before the loading,
        // because a sprite's page is an index into the very list that is handed over.
        ForgetUnusedPages();
        Service<Pages>().LoadAtlas(_pageFiles);
    });
    if (!isRead) Service<Pages>().LoadAtlas({file->string()});
    return isRead;
}

int Sprites::NumberOf(const std::string& pageFile) {
    const auto known = std::ranges::find(_pageFiles, pageFile);
    // Taken before push_back, which may invalidate the iterator. For a new file it is already the
    // position that the file is about to get.
    const auto number = int(known - _pageFiles.begin());
    if (known == _pageFiles.end()) _pageFiles.push_back(pageFile);
    return number;
}

// An atlas that has all pictures anew takes the place of the one before.
void Sprites::ForgetUnusedPages() {
    // Pages close up in ascending order: if only A and C of {A, B, C} are used, C's sprites go
    // from 2 to 1. A new number is never above the old one, so a sprite that was just renumbered
    // can't match again later in the loop.
    std::vector<std::string> used;
    for (std::size_t number = 0; number < _pageFiles.size(); ++number) {
        bool isUsed = false;
        for (auto& [_, sprite] : _sprites)
            if (sprite.page == int(number)) {
                sprite.page = int(used.size());
                isUsed = true;
            }
        if (isUsed) used.push_back(_pageFiles[number]);
    }
    _pageFiles = std::move(used);
}

const Sprite* Sprites::Find(std::string_view name) const {
    const auto found = _sprites.find(name);
    return found == _sprites.end() ? nullptr : &found->second;
}

const Sprite& Sprites::Get(std::string_view name) const {
    if (const Sprite* found = Find(name)) return *found;
    if (_sprites.size() == 1) return _sprites.begin()->second; // no atlas at all: texts can be read on white
    // Placeholders are remembered apart from the real sprites, so a name that a later Load brings
    // is found first. Growing the map doesn't move its entries, so references handed out before
    // stay valid.
    const auto known = _missing.find(name);
    if (known != _missing.end()) return known->second;
    LogWarning("[Sprites] no sprite is called \"" + std::string(name) + "\"");
    return _missing.emplace(name, BuiltIn(std::string(name), Pages::PlaceholderPixels)).first->second;
}

} // namespace Purrfold
