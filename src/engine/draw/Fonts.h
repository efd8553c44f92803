// Letters of the game's fonts: their measures, and their pictures on glyph pages, drawn when first needed.
#pragma once

#include "engine/base/Math.h"

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

typedef struct _TTF_Font TTF_Font;

namespace Purrfold {

class Pages;

class Fonts {
public:
    struct Letter {
        int page = 0;
        Rect pixels;    // on the page
        Vec2 fromPen{}; // from the pen on the line to the picture's top left; pixels, up is positive
    };

    explicit Fonts(Pages& pages);
    ~Fonts();

    // For a size of 1. They don't depend on the window, so lines break alike everywhere.
    float Advance(char32_t letter, bool bold);
    float Kerning(char32_t left, char32_t right, bool bold);
    float Ascent() const { return _ascent; }
    float Descent() const { return _descent; }

    // Null for what has no picture, such as a space. With an outline: the letter's thickened shape.
    const Letter* Draw(char32_t letter, bool bold, int pixelSize, int outline);

    // Grows when all letters drawn so far were dropped to make room.
    unsigned Version() const { return _version; }

private:
    using FontHandle = std::unique_ptr<TTF_Font, void (*)(TTF_Font*)>;
    struct Face {
        std::string file;
        FontHandle ruler;
    };
    std::vector<Face>& Family(bool bold) { return _families[bold ? 1 : 0]; }
    Face* FaceWith(char32_t letter, bool bold);
    TTF_Font* Sized(const Face& face, int pixelSize, int outline);
    Letter Store(const std::uint32_t* coverage, int pitch, int width, int height);

    Pages& _pages;
    std::vector<Face> _families[2];
    float _ascent = 0.8f, _descent = 0.2f;
    std::map<std::tuple<const Face*, int, int>, FontHandle> _sized;
    std::unordered_map<std::uint64_t, float> _advances, _kernings;
    std::map<std::tuple<char32_t, bool, int, int>, Letter> _letters;
    // The shelf of the glyph page that is being filled.
    int _page = -1, _glyphPages = 0;
    int _shelfX = 0, _shelfY = 0, _shelfHeight = 0;
    unsigned _version = 1;
};

} // namespace Purrfold
