/*
 * Measures letters and draws them into pictures on shared glyph pages. Measures come from each
 * font opened at one large size and are divided by that size, so they hold for a size of 1;
 * pictures come from copies opened at the wanted pixel size. Both pick a face in the same way, the
 * first in the family that has the letter, and both keep their results. Pictures are packed in
 * rows, and when the last allowed page is full all of them are dropped together and the version
 * grows, so places kept from before then are no longer good.
 */
#include "engine/draw/Fonts.h"

#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/base/Utf8.h"
#include "engine/draw/Pages.h"
#include "engine/files/Resources.h"

#include <SDL_ttf.h>

namespace Purrfold {

namespace {

constexpr int rulerSize = 512;
constexpr int pageSide = 1024;
constexpr int mostPages = 8;

// Width in units of the font size: 256 pixels at the ruler's 512 give 0.5.
float WidthOf(TTF_Font* font, std::u32string_view letters) {
    int width = 0;
    TTF_SizeUTF8(font, ToUtf8(letters).c_str(), &width, nullptr);
    return float(width) / rulerSize;
}

} // namespace

Fonts::Fonts(Pages& pages)
    : _pages(pages) {
    if (TTF_Init() != 0) {
        LogError(std::string("[Fonts] ") + TTF_GetError());
        return;
    }
    // The ruler stays open beside the file name, because Sized opens the same file again for each
    // size that is drawn. Hinting is off so that widths aren't bent to the ruler's pixel grid.
    const auto open = [&](bool bold, const std::string& file) {
        FontHandle ruler(TTF_OpenFont(file.c_str(), rulerSize), TTF_CloseFont);
        if (!ruler) return LogError("[Fonts] " + file + ": " + TTF_GetError());
        TTF_SetFontHinting(ruler.get(), TTF_HINTING_NONE);
        Family(bold).push_back({file, std::move(ruler)});
    };
    const auto& resources = Service<Resources>();
    // The order of opening is the order of preference, as FaceWith takes the first face that has a
    // letter: the game's own fonts come before the system's.
    for (const bool bold : {false, true}) {
        for (const char* name : {"regular", "korean"}) {
            const std::string wanted = !bold                                ? name
                                       : std::string_view(name) == "korean" ? "korean-bold"
                                                                            : "bold";
            if (const auto file = resources.Find("art/fonts/" + wanted, "ttf")) open(bold, file->string());
        }
        // For rare signs, and when the art isn't built: what the system has.
        for (const char* file : {"/usr/share/fonts/truetype/dejavu/DejaVuSans",
                                 "/usr/share/fonts/truetype/droid/DroidSansFallbackFull"}) {
            const std::string regular = std::string(file) + ".ttf", heavy = std::string(file) + "-Bold.ttf";
            // Where no heavy file exists, the regular one joins the bold family, so a rare sign is
            // still found, only thinner.
            if (bold && std::filesystem::exists(heavy))
                open(bold, heavy);
            else if (std::filesystem::exists(regular))
                open(bold, regular);
        }
    }
    // Only the regular family decides. Leaving here keeps the default ascent and descent, so lines
    // still have a height.
    if (Family(false).empty()) {
        LogError("[Fonts] no font was found: texts stay invisible");
        return;
    }
    TTF_Font* first = Family(false).front().ruler.get();
    _ascent = float(TTF_FontAscent(first)) / rulerSize;
    // SDL_ttf gives the descent as a negative number below the line; here it is kept as a positive
    // distance.
    _descent = -float(TTF_FontDescent(first)) / rulerSize;
}

// Fonts have to be closed before TTF_Quit. The members themselves would be destroyed only after
// this body, so the handles are emptied by hand first.
Fonts::~Fonts() {
    _sized.clear();
    for (auto& family : _families)
        family.clear();
    if (TTF_WasInit()) TTF_Quit();
}

// Falls back to the family's first face when none has the letter, and to null only for an empty
// family. Families are filled in the constructor and not changed until the end, so the addresses
// of faces can serve as keys in Sized and be compared in Kerning.
Fonts::Face* Fonts::FaceWith(char32_t letter, bool bold) {
    auto& family = Family(bold);
    for (Face& face : family)
        if (TTF_GlyphIsProvided32(face.ruler.get(), letter)) return &face;
    return family.empty() ? nullptr : &family.front();
}

float Fonts::Advance(char32_t letter, bool bold) {
    // The lowest bit of the key tells bold from regular: 'A' is 65, so its keys are 130 and 131.
    // Without a face the stored 0 remains and is the answer from then on.
    const auto [place, isNew] = _advances.try_emplace(std::uint64_t(letter) << 1 | std::uint64_t(bold), 0.f);
    if (isNew)
        if (const Face* face = FaceWith(letter, bold)) {
            int advance = 0;
            TTF_GlyphMetrics32(face->ruler.get(), letter, nullptr, nullptr, nullptr, nullptr, &advance);
            place->second = float(advance) / rulerSize;
        }
    return place->second;
}

float Fonts::Kerning(char32_t left, char32_t right, bool bold) {
    // Only alphabets have pairs that move together.
    if (left <= ' ' || right <= ' ' || left >= 0x530 || right >= 0x530) return 0;
    // Left letter in the upper half, right letter from bit 1, bold in bit 0. The limit above keeps
    // the right letter far below bit 32, so the parts can't overlap.
    const std::uint64_t key = std::uint64_t(left) << 32 | std::uint64_t(right) << 1 | std::uint64_t(bold);
    const auto [place, isNew] = _kernings.try_emplace(key, 0.f);
    if (!isNew) return place->second;
    const Face* face = FaceWith(left, bold);
    // Letters from different faces have no common kerning. The 0 that was just stored stays, so
    // the faces aren't searched again for this pair.
    if (!face || face != FaceWith(right, bold)) return 0;
    // Between bars, so that no letter's overhang is measured as well.
    TTF_Font* ruler = face->ruler.get();
    const char32_t pair[] = {'|', left, right, '|'};
    const char32_t one[] = {'|', left, '|'}, other[] = {'|', right, '|'};
    // Bars and letters cancel out, and what remains is how far the pair moves. With "|AV|" 760
    // wide, "|A|" and "|V|" 500 each and "||" 200, it is 760 - 500 - 500 + 200 = -40 ruler pixels,
    // about -0.078 of the size.
    return place->second = WidthOf(ruler, {pair, 4}) - WidthOf(ruler, {one, 3}) - WidthOf(ruler, {other, 3}) +
                           WidthOf(ruler, U"||");
}

// The outline belongs to the key because it is set on the opened font itself. A file that fails to
// open is stored as null, so it isn't tried again for every letter.
TTF_Font* Fonts::Sized(const Face& face, int pixelSize, int outline) {
    const auto key = std::make_tuple(&face, pixelSize, outline);
    const auto known = _sized.find(key);
    if (known != _sized.end()) return known->second.get();
    FontHandle font(TTF_OpenFont(face.file.c_str(), pixelSize), TTF_CloseFont);
    if (font) {
        TTF_SetFontHinting(font.get(), TTF_HINTING_LIGHT);
        TTF_SetFontOutline(font.get(), outline);
    }
    return _sized.emplace(key, std::move(font)).first->second.get();
}

// The result points into _letters and holds until Store drops all letters, which a changed Version
// tells. Letters without a picture are stored too, with a width of 0, so failures aren't repeated.
const Fonts::Letter* Fonts::Draw(char32_t letter, bool bold, int pixelSize, int outline) {
    const auto key = std::make_tuple(letter, bold, pixelSize, outline);
    const auto known = _letters.find(key);
    if (known != _letters.end()) return known->second.pixels.width > 0 ? &known->second : nullptr;

    Letter drawn;
    const Face* face = letter > ' ' ? FaceWith(letter, bold) : nullptr;
    TTF_Font* font = face ? Sized(*face, pixelSize, outline) : nullptr;
    SDL_Surface* surface = font ? TTF_RenderGlyph32_Blended(font, letter, {255, 255, 255, 255}) : nullptr;
    if (surface) {
        // The picture has the height of a line; only the letter itself is kept.
        const auto* pixels = static_cast<const std::uint32_t*>(surface->pixels);
        // SDL counts the pitch in bytes, and a blended surface has four to a pixel.
        const int pitch = surface->pitch / 4;
        // The bounds start inside out. If no pixel has any alpha, left stays at the full width and
        // right at 0, and the test below sees that nothing was drawn. Right and bottom lie one
        // past the last pixel.
        int left = surface->w, right = 0, top = surface->h, bottom = 0;
        for (int y = 0; y < surface->h; ++y)
            for (int x = 0; x < surface->w; ++x)
                if (pixels[y * pitch + x] >> 24) {
                    left = std::min(left, x);
                    right = std::max(right, x + 1);
                    top = std::min(top, y);
                    bottom = y + 1;
                }
        if (left < right) {
            // Store may empty _letters, so the new letter goes into the map only afterwards; put
            // there earlier, it would be lost with the others.
            drawn = Store(pixels + top * pitch + left, pitch, right - left, bottom - top);
            int overhang = 0;
            TTF_GlyphMetrics32(font, letter, &overhang, nullptr, nullptr, nullptr, nullptr);
            // The cut-off margins are added back. A letter that reaches 2 pixels left of the pen,
            // with no margin and no outline, gets x = -2. With an ascent of 30 and 8 clear rows on
            // top, its upper edge is 22 above the line.
            drawn.fromPen = {float(left + std::min(overhang, 0) - outline),
                             float(TTF_FontAscent(font) - outline - top)};
        }
        SDL_FreeSurface(surface);
    }
    const Letter& stored = _letters.emplace(key, drawn).first->second;
    return stored.pixels.width > 0 ? &stored : nullptr;
}

// Fills pages in shelves: pictures stand side by side, and a new shelf begins below the tallest of
// the last. The returned place leaves out the rim, and fromPen is left for Draw to set.
Fonts::Letter Fonts::Store(const std::uint32_t* coverage, int pitch, int width, int height) {
    // A clear rim keeps neighbours out when the text is scaled.
    Picture picture{width + 2, height + 2, {}};
    picture.pixels.resize(std::size_t(picture.width) * std::size_t(picture.height));
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            picture.pixels[std::size_t((y + 1) * picture.width + x + 1)] =
                (coverage[y * pitch + x] >> 24) * 0x01010101u;
    // Larger than a whole page: the empty letter counts as one without a picture.
    if (picture.width > pageSide || picture.height > pageSide) return {};

    // At 1000 a picture 30 wide would end at 1030, past 1024, so it opens the next shelf. This
    // comes before the test for height, which needs the new shelf's place.
    if (_page >= 0 && _shelfX + picture.width > pageSide) {
        _shelfY += _shelfHeight;
        _shelfX = _shelfHeight = 0;
    }
    if (_page < 0 || _shelfY + picture.height > pageSide) {
        // Known letters go together with their pages, since their places would point at pictures
        // that no longer exist. The version tells those who keep such places to ask for them
        // again.
        if (_glyphPages == mostPages) {
            _pages.ClearGlyphPages();
            _letters.clear();
            _glyphPages = 0;
            ++_version;
        }
        _page = _pages.AddGlyphPage(pageSide, pageSide);
        ++_glyphPages;
        _shelfX = _shelfY = _shelfHeight = 0;
    }
    _pages.Write(_page, _shelfX, _shelfY, picture);
    const Rect place{float(_shelfX + 1), float(_shelfY + 1), float(width), float(height)};
    _shelfX += picture.width;
    _shelfHeight = std::max(_shelfHeight, picture.height);
    return {_page, place, {}};
}

} // namespace Purrfold
