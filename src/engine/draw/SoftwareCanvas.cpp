/*
 * Draws a frame's triangles on the processor. FillPicture fetches the pages and cuts the picture
 * into bands, one per thread; FillBand goes through the batches in order, and TriangleFiller finds
 * the pixels of each row, samples the page and blends them in pairs. Bands share only what they
 * read and write separate rows, so they need no locks. Colours must be premultiplied by their
 * alpha, because blending adds them as they are.
 */
#include "engine/draw/SoftwareCanvas.h"

#include <array>
#include <bit>
#include <cstring>
#include <thread>
#include <utility>

namespace Purrfold {

namespace {

using Corner = FrameGeometry::Corner;
using Pixel = std::uint32_t;

// Two pixels are worked on at once, each channel in a lane of 16 bits.
using TwoPixels = std::uint64_t;
using Bytes = std::uint8_t __attribute__((vector_size(8)));
using Lanes = std::uint16_t __attribute__((vector_size(16)));

// The wider lanes leave room for products: 255 * 256 = 65280 still fits. In memory order a pixel's
// lanes are blue, green, red, alpha.
Lanes Spread(TwoPixels pixels) {
    return __builtin_convertvector(std::bit_cast<Bytes>(pixels), Lanes);
}
// Keeps just the low byte of a lane, so values must be at most 255 by now.
TwoPixels Join(Lanes lanes) {
    return std::bit_cast<TwoPixels>(__builtin_convertvector(lanes, Bytes));
}
Lanes Each(unsigned first, unsigned second) {
    const auto a = std::uint16_t(first), b = std::uint16_t(second);
    return Lanes{a, a, a, a, b, b, b, b};
}
// Makes a byte a factor for `>> 8`: 255 * 256 >> 8 stays 255, while 255 * 255 >> 8 would darken it
// to 254.
Lanes Widen(Lanes bytes) {
    return bytes + (bytes >> 7);
} // 255 becomes 256

// Four pixels of a page around the place that is wanted, and how near it is to the right and the lower ones,
// in 1/256.
struct Sample {
    // Each holds two neighbours of one line, the left one in the lower half.
    TwoPixels upper, lower;
    unsigned partX;
    Lanes partY;

    // Premultiplied zeros leave what is below unchanged, so such a sample can be skipped.
    bool IsClear() const { return (upper | lower) == 0; }
    Lanes Column() const { return (Spread(upper) * (256 - partY) + Spread(lower) * partY) >> 8; }
};
// Finishes two samples together: Column has mixed each vertically, the shuffles gather both left
// and both right pixels, and these are mixed horizontally.
Lanes Between(const Sample& first, const Sample& second) {
    const Lanes a = first.Column(), b = second.Column();
    const Lanes left = __builtin_shufflevector(a, b, 0, 1, 2, 3, 8, 9, 10, 11);
    const Lanes right = __builtin_shufflevector(a, b, 4, 5, 6, 7, 12, 13, 14, 15);
    const Lanes parts = Each(first.partX, second.partX);
    return (left * (256 - parts) + right * parts) >> 8;
}

// With alpha 128, widened to 129, a channel of 200 below adds 200 * 127 >> 8 = 99. The minimum
// keeps a sum above 255 from wrapping to dark in Join.
TwoPixels Over(TwoPixels below, Lanes pixels) {
    const Lanes opacity = __builtin_shufflevector(pixels, pixels, 3, 3, 3, 3, 7, 7, 7, 7);
    const Lanes sum = pixels + ((Spread(below) * (256 - Widen(opacity))) >> 8);
    return Join(__builtin_elementwise_min(sum, Lanes{} + 255));
}

// A value that changes evenly over the triangle.
struct Slope {
    // `start` is the value at the picture's origin, not at a corner.
    float start, perX, perY;
    float At(float x, float y) const { return start + perX * x + perY * y; }
};

// Limits are half open, [left, right) and [top, bottom), and must lie inside the target: rows are
// written without a further check.
class TriangleFiller {
public:
    TriangleFiller(const Picture& page, Picture& target, int left, int right, int top, int bottom)
        : _page(page)
        , _target(target)
        , _left(left)
        , _right(right)
        , _top(top)
        , _bottom(bottom) {}

    void Fill(Corner a, Corner b, Corner c) {
        // As graphics cards do: corners that differ in their last digits alone leave no gap.
        for (Corner* corner : {&a, &b, &c}) {
            corner->x = std::round(corner->x * 256) / 256;
            corner->y = std::round(corner->y * 256) / 256;
        }
        const float twiceArea = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
        // Written as a negation so that NaN is turned away along with flat triangles. The sign
        // doesn't matter, so both windings are filled.
        if (!(std::abs(twiceArea) > 1e-6f)) return;
        std::array<const Corner*, 3> order{&a, &b, &c};
        std::sort(order.begin(), order.end(),
                  [](auto* p, auto* q) { return p->y < q->y || (p->y == q->y && p->x < q->x); });
        const auto& [high, middle, low] = order;
        // Rows count by their middles: from 1.5 to 3.5 these are 1 and 2, and row 3 is left to the
        // triangle beneath.
        const int first = std::max(_top, RoundUp(high->y)), last = std::min(_bottom, RoundUp(low->y));
        if (first >= last) return;

        // Lays a plane through the values at the three corners; dividing by the signed area makes
        // it right for either winding.
        const auto slope = [&](float atA, float atB, float atC) {
            const float perX = ((atB - atA) * (c.y - a.y) - (atC - atA) * (b.y - a.y)) / twiceArea;
            const float perY = ((atC - atA) * (b.x - a.x) - (atB - atA) * (c.x - a.x)) / twiceArea;
            return Slope{atA - perX * a.x - perY * a.y, perX, perY};
        };
        const auto width = float(_page.width), height = float(_page.height);
        const Slope u = slope(a.u * width, b.u * width, c.u * width);
        const Slope v = slope(a.v * height, b.v * height, c.v * height);
        const auto pack = [](const Corner& p) {
            return Pixel(p.a) << 24 | Pixel(p.r) << 16 | Pixel(p.g) << 8 | p.b;
        };
        // One colour at all corners lets the tint be computed once instead of for every pair of
        // pixels.
        const bool isEven = pack(a) == pack(b) && pack(a) == pack(c);
        std::array<Slope, 4> colors{};
        if (!isEven)
            colors = {slope(a.a, b.a, c.a), slope(a.r, b.r, c.r), slope(a.g, b.g, c.g), slope(a.b, b.b, c.b)};

        const Lanes tint = Widen(Spread(pack(a) | TwoPixels(pack(a)) << 32));

        for (int y = first; y < last; ++y) {
            const float centre = float(y) + 0.5f;
            const float longSide = Crossing(*high, *low, centre);
            // The long side runs from top to bottom; the other border changes edges at the middle
            // corner.
            const float shortSide =
                centre < middle->y ? Crossing(*high, *middle, centre) : Crossing(*middle, *low, centre);
            const int begin = RoundUp(std::min(longSide, shortSide));
            const int from = std::max(_left, begin);
            const int to = std::min(_right, RoundUp(std::max(longSide, shortSide)));
            if (from >= to) continue;
            Pixel* row = &_target.pixels[std::size_t(y) * std::size_t(_target.width)];
            // In 1/65536 of a page pixel, from the middle of the first one. Counted from the row's own begin,
            // a pixel is the same wherever it is cut off.
            const auto fixed = [](float value) { return std::int64_t(value * 65536.f); };
            const auto start = [&](const Slope& slope) {
                // Half a pixel is taken off because page pixels are centred on halves: 3.75
                // becomes 3.25, which is column 3 and a quarter of the way to column 4. The step
                // is rounded before it is multiplied, just as FillRow adds it up.
                return fixed(slope.At(float(begin) + 0.5f, centre) - 0.5f) +
                       fixed(slope.perX) * (from - begin);
            };
            const Steps steps{start(u), start(v), fixed(u.perX), fixed(v.perX)};
            if (!isEven)
                FillRow<Paint::Slopes>(row + from, to - from, steps, [&](int at) {
                    const float x = float(from + at) + 0.5f;
                    const auto part = [&](const Slope& slope, float shift) {
                        // Clamped because rounding can carry a value a little beyond those at the
                        // corners, and a negative one wouldn't fit the lane.
                        return std::uint16_t(std::clamp(slope.At(x + shift, centre), 0.f, 255.f));
                    };
                    const auto& [alpha, red, green, blue] = colors;
                    return Widen(Lanes{part(blue, 0), part(green, 0), part(red, 0), part(alpha, 0), //
                                       part(blue, 1), part(green, 1), part(red, 1), part(alpha, 1)});
                });
            else if (pack(a) != 0xffffffff)
                FillRow<Paint::Tint>(row + from, to - from, steps, [&](int) { return tint; });
            else
                FillRow<Paint::Plain>(row + from, to - from, steps, [&](int) { return tint; });
        }
    }

private:
    // The first pixel whose middle lies at or behind the value.
    static int RoundUp(float value) { return int(std::ceil(std::clamp(value, -1e6f, 1e6f) - 0.5f)); }
    // The same for both triangles that share the edge: no pixel between them is missed or filled twice.
    static float Crossing(const Corner& high, const Corner& low, float y) {
        const float height = low.y - high.y;
        return height > 0 ? high.x + (low.x - high.x) * ((y - high.y) / height) : high.x;
    }

    // A template argument, so that plain rows carry no multiplication by a tint.
    enum class Paint { Plain, Tint, Slopes };
    struct Steps {
        std::int64_t x, y, perX, perY;
    };
    // Chooses how to fetch samples: directly along one page line, directly along a slanted line,
    // or with clamping where the row touches the page's edge.
    template <Paint paint, class TintAt>
    void FillRow(Pixel* row, int length, const Steps& steps, const TintAt& tintAt) const {
        const auto isInside = [&](std::int64_t x, std::int64_t y) {
            // Stops one short of the last column and line, since a sample also reads the right and
            // lower neighbours.
            return x >= 0 && y >= 0 && x >> 16 < _page.width - 1 && y >> 16 < _page.height - 1;
        };
        // Along a straight line all lies between its ends.
        const bool isWithin = isInside(steps.x, steps.y) && isInside(steps.x + steps.perX * (length - 1),
                                                                     steps.y + steps.perY * (length - 1));
        std::int64_t x = steps.x, y = steps.y;
        const auto parts = [](std::int64_t place) { return Each(place >> 8 & 255, place >> 8 & 255); };
        const auto within = [&](const Pixel* pixel, Lanes partY) {
            Sample sample{0, 0, unsigned(x >> 8 & 255), partY};
            // Eight bytes take a pixel and its right neighbour at once; memcpy allows any
            // alignment.
            std::memcpy(&sample.upper, pixel, sizeof sample.upper);
            std::memcpy(&sample.lower, pixel + _page.width, sizeof sample.lower);
            x += steps.perX;
            return sample;
        };
        if (isWithin && steps.perY == 0) { // an upright picture: its row lies between two lines of the page
            const Pixel* line = &_page.pixels[std::size_t(y >> 16) * std::size_t(_page.width)];
            const Lanes partY = parts(y);
            return Blend<paint>(row, length, tintAt, [&] { return within(line + (x >> 16), partY); });
        }
        Blend<paint>(row, length, tintAt, [&] {
            const Lanes partY = parts(y);
            // Only y moves on here: `within` advances x itself, and the way along the edge does so
            // below.
            const std::int64_t line = std::exchange(y, y + steps.perY) >> 16;
            if (isWithin) return within(&_page.pixels[std::size_t(line * _page.width + (x >> 16))], partY);
            const std::int64_t column = std::exchange(x, x + steps.perX);
            // The shift rounds down, also below zero: -0.25 gives column -1 and part 192, and
            // AtEdge then reads the first column for both.
            return Sample{AtEdge(column >> 16, line), AtEdge(column >> 16, line + 1),
                          unsigned(column >> 8 & 255), partY};
        });
    }
    // `next` steps along the page, so it must be called exactly once for each pixel, from left to
    // right, even for those that are skipped.
    template <Paint paint, class TintAt, class Next>
    static void Blend(Pixel* row, int length, const TintAt& tintAt, const Next& next) {
        const auto paintOver = [&](TwoPixels below, const Sample& first, const Sample& second, int at) {
            Lanes pixels = Between(first, second);
            if constexpr (paint != Paint::Plain) pixels = (pixels * tintAt(at)) >> 8;
            return Over(below, pixels);
        };
        int at = 0;
        for (; at + 1 < length; at += 2) {
            const Sample first = next(), second = next();
            if (first.IsClear() && second.IsClear()) continue;
            TwoPixels both;
            std::memcpy(&both, row + at, sizeof both);
            both = paintOver(both, first, second, at);
            std::memcpy(row + at, &both, sizeof both);
        }
        // An odd pixel at the end goes through as a pair with itself, and only the lower half is
        // kept. Writing two would touch a pixel beyond the row's part.
        if (at < length) {
            const Sample last = next();
            if (!last.IsClear()) row[at] = Pixel(paintOver(row[at], last, last, at));
        }
    }
    // Beyond its edges a page goes on as it ends.
    TwoPixels AtEdge(std::int64_t x, std::int64_t y) const {
        const auto at = [&](std::int64_t column) {
            return TwoPixels(_page.At(int(std::clamp<std::int64_t>(column, 0, _page.width - 1)),
                                      int(std::clamp<std::int64_t>(y, 0, _page.height - 1))));
        };
        return at(x) | at(x + 1) << 32;
    }

    const Picture& _page;
    Picture& _target;
    int _left, _right, _top, _bottom;
};

// Later batches lie over earlier ones. `pages` runs parallel to the frame's batches, with null for
// a background.
void FillBand(const FrameGeometry& frame, const std::vector<const Picture*>& pages, const Picture* below,
              Picture& picture, int top, int bottom) {
    const auto byte = [](float value) { return Pixel(std::clamp(value, 0.f, 1.f) * 255 + 0.5f); };
    const Color& back = frame.background;
    const Pixel background = 0xff000000 | byte(back.r) << 16 | byte(back.g) << 8 | byte(back.b);
    for (std::size_t i = 0; i < frame.batches.size(); ++i) {
        const FrameGeometry::Batch& batch = frame.batches[i];
        if (batch.page == FrameGeometry::Background) {
            const int last = std::min(bottom, batch.clip.y + batch.clip.height);
            for (int y = std::max(top, batch.clip.y); y < last; ++y) {
                const auto at = std::ptrdiff_t(y) * picture.width + batch.clip.x;
                const auto row = picture.pixels.begin() + at;
                // The same offset serves both pictures, so `below` must have the size of this one.
                if (below)
                    std::copy_n(below->pixels.begin() + at, batch.clip.width, row);
                else
                    std::fill_n(row, batch.clip.width, background);
            }
            continue;
        }
        TriangleFiller filler(*pages[i], picture, batch.clip.x, batch.clip.x + batch.clip.width,
                              std::max(top, batch.clip.y),
                              std::min(bottom, batch.clip.y + batch.clip.height));
        // Indices count from the batch's own first corner.
        const Corner* corners = &frame.corners[std::size_t(batch.firstCorner)];
        const int* index = &frame.indices[std::size_t(batch.firstIndex)];
        for (int triangle = 0; triangle < batch.indices / 3; ++triangle, index += 3)
            filler.Fill(corners[index[0]], corners[index[1]], corners[index[2]]);
    }
}

} // namespace

void FillPicture(const FrameGeometry& frame, Pages& pages, Picture& picture, const Picture* below) {
    picture.width = frame.width;
    picture.height = frame.height;
    // Doesn't clear a reused picture: where no background batch reaches, the triangles blend with
    // what was there.
    picture.pixels.resize(std::size_t(frame.width) * std::size_t(frame.height));
    // Fetched before any thread starts, so Pages is used by this one alone. The pointers must
    // outlast later calls of Get.
    std::vector<const Picture*> sources;
    for (const auto& batch : frame.batches)
        sources.push_back(batch.page == FrameGeometry::Background ? nullptr : &pages.Get(batch.page));

    std::int64_t pixels = 0;
    for (const auto& batch : frame.batches)
        if (batch.page == FrameGeometry::Background) pixels += batch.clip.width * batch.clip.height;
    constexpr std::int64_t worthAThread = 1 << 18;
    // A band for every 262144 background pixels: 1920 by 1080 gives 7 if there are as many cores.
    // A core count of 0, meaning unknown, becomes 1.
    const int bands = int(std::clamp<std::int64_t>(pixels / worthAThread, 1,
                                                   std::clamp(std::thread::hardware_concurrency(), 1u, 8u)));
    // Neighbouring bands share this value, so no row is lost or done twice; for the last band it
    // is exactly the height.
    const auto edge = [&](int band) { return frame.height * band / bands; };
    std::vector<std::jthread> helpers; // ends before what it reads
    for (int band = 1; band < bands; ++band)
        helpers.emplace_back(
            [&, band] { FillBand(frame, sources, below, picture, edge(band), edge(band + 1)); });
    // This thread takes the first band. The helpers are joined when `helpers` goes out of scope,
    // so the picture is complete on return.
    FillBand(frame, sources, below, picture, 0, edge(1));
}

} // namespace Purrfold
