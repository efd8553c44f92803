// The pages of pixels that everything drawn is cut from: atlas pages, glyph pages and one built-in page.
#pragma once

#include "engine/base/Math.h"

#include <cstdint>
#include <future>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace Purrfold {

// Atlas pages count from 0, the others from here.
constexpr int BuiltInPage = 0x4000;
constexpr int FirstGlyphPage = BuiltInPage + 1;
// The same page without its colours, and at a half or a quarter of its size for small pictures.
constexpr int GreyPage(int page) {
    return page | 0x10000;
}
constexpr int HalvedPage(int page, int times) {
    return page | (times << 17);
}

// Pixels as 0xAARRGGBB, colours already multiplied with their opacity.
struct Picture {
    int width = 0, height = 0;
    std::vector<std::uint32_t> pixels;

    static Picture Load(const std::string& file); // throws with a reason
    bool Save(const std::string& pngFile) const;
    std::uint32_t At(int x, int y) const {
        return pixels[std::size_t(y) * std::size_t(width) + std::size_t(x)];
    }
};

class Pages {
public:
    static constexpr Rect PlaceholderPixels{2, 2, 32, 32};
    static constexpr Rect WhitePixels{44, 12, 8, 8};
    static constexpr int LargestSide = 4096; // of a page, as the atlas is packed

    Pages();

    // Off: pages are read when they are first needed, if at all. For tests that look at nothing.
    void SetReadsAhead(bool readsAhead) { _readsAhead = readsAhead; }
    // Starts reading the files at once, in the background.
    void LoadAtlas(const std::vector<std::string>& files);
    bool IsReadingAhead() const;
    // Why a page can't be shown; it is blank then. Waits for those that are being read.
    std::optional<std::string> FindFault();

    // Waits when the page is still being read.
    const Picture& Get(int page);
    // Size of a page as the sprites count it, whichever variant.
    Vec2 SizeOf(int page);
    // Grows when a page's pixels change: who keeps a copy renews it.
    unsigned Version(int page) const;

    int AddGlyphPage(int width, int height);
    void ClearGlyphPages();
    void Write(int page, int x, int y, const Picture& part);

private:
    bool _readsAhead = true;
    struct Page {
        Picture picture;
        std::future<Picture> coming;
        unsigned version = 1;
        std::optional<std::string> fault = {};
    };
    Page& Plain(int page);

    std::vector<std::unique_ptr<Page>> _atlas, _others;
    std::unordered_map<int, Picture> _variants;
    unsigned _versions = 1;
};

} // namespace Purrfold
