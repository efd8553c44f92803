/*
 * Holds the pixel pages and makes smaller or grey variants of them on demand. LoadAtlas starts a
 * task for each file, and Plain collects its result when the page is first needed, so most other
 * methods go through Plain. Variants are made from the plain page and kept under their own number.
 * Version numbers come from one rising counter, which tells holders of copies when to renew them.
 */
#include "engine/draw/Pages.h"

#include "engine/base/Log.h"

#include <SDL_image.h>

#include <algorithm>
#include <chrono>
#include <stdexcept>

namespace Purrfold {

namespace {

// A page number carries its variant: the lower 16 bits are the plain page, bit 16 means grey, and
// the bits from 17 on count the halvings. Page 3, halved once and grey, is 0x30003.
constexpr int plainBits = 0xffff;
constexpr int greyBit = 0x10000;
constexpr std::uint32_t blank = 0xfffbf1dd; // texts can be read on it

using SurfaceHandle = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

Picture MakePicture(int width, int height) {
    // The vector starts with zeros, so pixels that nobody writes are fully transparent.
    return {width, height, std::vector<std::uint32_t>(std::size_t(width) * std::size_t(height))};
}

std::uint32_t Premultiply(std::uint32_t pixel) {
    const std::uint32_t alpha = pixel >> 24;
    if (alpha == 255) return pixel;
    // Adding 127 rounds to the nearest value: 0x80FF8000 becomes 0x80804000.
    const auto times = [&](int shift) { return (((pixel >> shift & 255) * alpha + 127) / 255) << shift; };
    return alpha << 24 | times(16) | times(8) | times(0);
}

// Each pixel the mean of four.
Picture Halved(const Picture& from) {
    Picture half = MakePicture(from.width / 2, from.height / 2);
    const auto width = std::size_t(from.width);
    for (std::size_t y = 0; y < std::size_t(half.height); ++y) {
        const std::uint32_t* row = &from.pixels[y * 2 * width];
        std::uint32_t* to = &half.pixels[y * std::size_t(half.width)];
        for (std::size_t x = 0; x < std::size_t(half.width); ++x, row += 2) {
            constexpr std::uint32_t lanes = 0x00ff00ff;
            // Sums two channels at once, each in a 16-bit lane. Four times 255 plus 2 is 1022, so
            // no lane spills into the next. The 2 rounds: 10, 11, 11 and 11 give 45, and 45 / 4 is
            // 11. The mask afterwards drops the bits that the shift moved over from the upper
            // lane.
            const auto sum = [&](int shift) {
                return (row[0] >> shift & lanes) + (row[1] >> shift & lanes) + (row[width] >> shift & lanes) +
                       (row[width + 1] >> shift & lanes) + 0x00020002;
            };
            to[x] = (sum(0) >> 2 & lanes) | (sum(8) >> 2 & lanes) << 8;
        }
    }
    return half;
}

Picture Greyed(const Picture& from) {
    Picture grey = from;
    for (std::uint32_t& pixel : grey.pixels) {
        // The weights add up to 256, so white stays 255. As a weighted mean, the light can't
        // exceed the opacity when the three colours don't, and the pixel stays validly
        // premultiplied.
        const std::uint32_t light =
            ((pixel >> 16 & 255) * 77 + (pixel >> 8 & 255) * 150 + (pixel & 255) * 29) >> 8;
        pixel = (pixel & 0xff000000) | light * 0x010101;
    }
    return grey;
}

// A chequered square of 36 pixels and a white one of 16, on a transparent page. WhitePixels lies 4
// pixels inside the white square, so even after two halvings there is a white pixel around it.
Picture MakeBuiltIn() {
    Picture page = MakePicture(64, 64);
    for (int y = 0; y < 36; ++y) {
        for (int x = 0; x < 64; ++x) {
            std::uint32_t& pixel = page.pixels[std::size_t(y * 64 + x)];
            if (x < 36)
                pixel = (x / 9 + y / 9) % 2 ? 0xff3c143c : 0xffff40c8;
            else if (x >= 40 && x < 56 && y >= 8 && y < 24)
                pixel = 0xffffffff;
        }
    }
    return page;
}

} // namespace

Picture Picture::Load(const std::string& file) {
    const SurfaceHandle loaded(IMG_Load(file.c_str()), SDL_FreeSurface);
    if (!loaded) throw std::runtime_error(file + ": " + IMG_GetError());
    const SurfaceHandle surface(SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_ARGB8888, 0),
                                SDL_FreeSurface);
    if (!surface) throw std::runtime_error(file + ": " + SDL_GetError());
    // Sides that halve evenly twice.
    Picture picture = MakePicture((surface->w + 3) & ~3, (surface->h + 3) & ~3);
    // Goes row by row, because the surface's pitch may be larger than its width. What the rounding
    // added at the right and the bottom, such as 2 columns for a width of 510, stays transparent.
    for (int y = 0; y < surface->h; ++y) {
        const auto* from = reinterpret_cast<const std::uint32_t*>(static_cast<const char*>(surface->pixels) +
                                                                  std::ptrdiff_t(y) * surface->pitch);
        std::transform(from, from + surface->w, &picture.pixels[std::size_t(y) * std::size_t(picture.width)],
                       Premultiply);
    }
    return picture;
}

bool Picture::Save(const std::string& pngFile) const {
    auto* memory = const_cast<std::uint32_t*>(pixels.data()); // only read
    const SurfaceHandle surface(
        SDL_CreateRGBSurfaceWithFormatFrom(memory, width, height, 32, width * 4, SDL_PIXELFORMAT_ARGB8888),
        SDL_FreeSurface);
    if (surface && IMG_SavePNG(surface.get(), pngFile.c_str()) == 0) return true;
    LogError("[Picture] " + pngFile + " cannot be written: " + SDL_GetError());
    return false;
}

Pages::Pages() {
    IMG_Init(IMG_INIT_PNG); // before any thread reads pictures
    // The built-in page stays at index 0 of _others; Plain falls back to it for an index out of
    // range.
    _others.push_back(std::make_unique<Page>());
    _others.back()->picture = MakeBuiltIn();
}

void Pages::LoadAtlas(const std::vector<std::string>& files) {
    // Variants of atlas pages were made from the old pictures; those of the other pages stay.
    std::erase_if(_variants, [](const auto& entry) { return (entry.first & plainBits) < BuiltInPage; });
    // Dropping a page whose file is still being read waits for that task, as futures from
    // std::async do.
    _atlas.clear();
    for (const std::string& file : files) {
        _atlas.push_back(std::make_unique<Page>());
        _atlas.back()->version = ++_versions;
        const auto how = _readsAhead ? std::launch::async : std::launch::deferred;
        // The file name is captured by copy, since the task may run long after this loop.
        _atlas.back()->coming = std::async(how, [file] {
            struct Ending {
                ~Ending() { SDL_TLSCleanup(); } // what SDL keeps for each thread
            } ending;
            return Picture::Load(file);
        });
    }
}

// Finds the page behind a number without variant bits, and waits for its picture if need be. A
// deferred task runs right here.
Pages::Page& Pages::Plain(int page) {
    auto& pages = page < BuiltInPage ? _atlas : _others;
    const std::size_t index = std::size_t(page < BuiltInPage ? page : page - BuiltInPage);
    if (index >= pages.size()) return *_others.front(); // a text laid out before its glyph pages were renewed
    Page& found = *pages[index];
    if (!found.coming.valid()) return found;
    try {
        // This empties the future, so later calls return above. An exception from Load comes out
        // here too; it is kept as the fault, with a small blank picture, and the file isn't tried
        // again.
        found.picture = found.coming.get();
    } catch (const std::exception& error) {
        LogException("Pages", error);
        found.fault = error.what();
        found.picture = MakePicture(4, 4);
        std::ranges::fill(found.picture.pixels, blank);
    }
    return found;
}

bool Pages::IsReadingAhead() const {
    // Asks without waiting. Deferred tasks report another status and don't count as being read.
    return std::ranges::any_of(_atlas, [](const auto& page) {
        return page->coming.valid() &&
               page->coming.wait_for(std::chrono::seconds(0)) == std::future_status::timeout;
    });
}

std::optional<std::string> Pages::FindFault() {
    // Plain must come first, as it sets the fault. Without reading ahead nothing is asked, since
    // Plain would then load every page.
    for (std::size_t i = 0; i < _atlas.size(); ++i)
        if (_readsAhead && Plain(int(i)).fault) return _atlas[i]->fault;
    return std::nullopt;
}

const Picture& Pages::Get(int page) {
    if (page == (page & plainBits)) return Plain(page).picture;
    const auto known = _variants.find(page);
    if (known != _variants.end()) return known->second;
    // Grey comes last: a whole grey page is large, and hardly ever needed.
    const int halvings = page >> 17;
    Picture made = page & greyBit ? Greyed(Get(page & ~greyBit))
                                  : Halved(Get(HalvedPage(page & plainBits, halvings - 1)));
    // Inserting into an unordered_map leaves references to its other entries valid, so pictures
    // handed out earlier survive this.
    return _variants.emplace(page, std::move(made)).first->second;
}

Vec2 Pages::SizeOf(int page) {
    const Picture& plain = Plain(page & plainBits).picture;
    return {float(plain.width), float(plain.height)};
}

unsigned Pages::Version(int page) const {
    // Variants share the plain page's version. This doesn't wait for the picture, and an unknown
    // page gives 0, which no page has at first.
    page &= plainBits;
    const auto& pages = page < BuiltInPage ? _atlas : _others;
    const std::size_t index = std::size_t(page < BuiltInPage ? page : page - BuiltInPage);
    return index < pages.size() ? pages[index]->version : 0;
}

int Pages::AddGlyphPage(int width, int height) {
    _others.push_back(std::make_unique<Page>());
    _others.back()->picture = MakePicture(width, height);
    _others.back()->version = ++_versions;
    // Index 0 is the built-in page, so the first glyph page gets BuiltInPage + 1.
    return BuiltInPage + int(_others.size()) - 1;
}

void Pages::ClearGlyphPages() {
    // Keeps the built-in page. New glyph pages get the same numbers again, but higher versions.
    _others.resize(1);
}

// The part must fit into the page at x and y, as its rows are copied unclipped.
void Pages::Write(int page, int x, int y, const Picture& part) {
    Page& target = Plain(page);
    for (int row = 0; row < part.height; ++row)
        std::copy_n(&part.pixels[std::size_t(row) * std::size_t(part.width)], part.width,
                    &target.picture
                         .pixels[std::size_t(y + row) * std::size_t(target.picture.width) + std::size_t(x)]);
    target.version = ++_versions;
}

} // namespace Purrfold
