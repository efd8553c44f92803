// Rich text, laid out into lines ready to paint.
//
// Marks: <color=#RRGGBB>..</color>, <size=30>..</size>, <b>..</b>, <sprite=2>, <sprite="name">,
// <link="id">..</link>. Everything else stands as written.
#pragma once

#include "engine/base/Math.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Purrfold {

class Pages;
struct Sprite;

enum class TextAlign { Left, Center, Right };
enum class TextVertical { Top, Middle, Bottom };

struct TextStyle {
    float size = 24; // units
    Color color{};
    bool bold = false;
    TextAlign align = TextAlign::Left;
    TextVertical vertical = TextVertical::Middle;
    float lineSpacing = 1;
    Color outline{0, 0, 0, 0}; // invisible: none
    // What <sprite=n> means here.
    const std::vector<const Sprite*>* sprites = nullptr;
    // The smallest size that the text may shrink to when it does not fit; 0: it never shrinks.
    float smallestSize = 0;
    bool wraps = true; // else it stays on its lines, however wide they are
};

struct TextBlock {
    struct Glyph {
        int page; // an atlas page, or a glyph page
        Rect pixels;
        Rect area; // relative to the block's origin, its bottom left
        Color color;
    };
    struct Link {
        std::string id;
        Rect area;
    };
    std::vector<Glyph> glyphs;
    std::vector<Link> links;
    Vec2 size; // what the text takes
    int lines = 0;
    float pixelsPerUnit = 1; // that its letters were drawn for
};

// Lays text out in an area; width 0: never wraps.
class TextLayout {
public:
    static std::unique_ptr<TextLayout> Make(Pages& pages);
    virtual ~TextLayout() = default;
    virtual TextBlock Lay(std::string_view text, const TextStyle& style, Vec2 area) = 0;

    // How many window pixels one unit takes: letters are drawn for exactly that, and stay crisp.
    virtual void SetPixelsPerUnit(float pixels) = 0;
    // Grows when blocks laid out before have to be laid out anew.
    virtual unsigned Version() const = 0;
};

} // namespace Purrfold
