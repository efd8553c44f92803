#include "engine/draw/SoftwareCanvas.h"

#include <array>
#include <thread>

namespace Purrfold {

namespace {

using Corner = FrameGeometry::Corner;
using Pixel = std::uint32_t;

// Two colour channels are worked on at once, each in a lane of 16 bits.
constexpr Pixel lanes = 0x00ff00ff;

Pixel Scale(Pixel pixel, Pixel by256) {
    return (((pixel & lanes) * by256 >> 8) & lanes) | (((pixel >> 8 & lanes) * by256) & ~lanes);
}
Pixel Widen(Pixel byte) {
    return byte + (byte >> 7);
} // 255 becomes 256

Pixel AddClamped(Pixel a, Pixel b) {
    const auto add = [](Pixel x, Pixel y) {
        const Pixel sum = x + y, over = sum >> 8 & 0x00010001;
        return (sum | over * 255) & lanes;
    };
    return add(a & lanes, b & lanes) | add(a >> 8 & lanes, b >> 8 & lanes) << 8;
}

Pixel Mix(Pixel from, Pixel to, Pixel by256) {
    const Pixel low = ((from & lanes) * (256 - by256) + (to & lanes) * by256) >> 8 & lanes;
    const Pixel high = ((from >> 8 & lanes) * (256 - by256) + (to >> 8 & lanes) * by256) & ~lanes;
    return low | high;
}

Pixel Tint(Pixel pixel, Pixel tint) {
    const auto channel = [&](int shift) {
        return ((pixel >> shift & 255) * Widen(tint >> shift & 255) >> 8) << shift;
    };
    return channel(24) | channel(16) | channel(8) | channel(0);
}

// A value that changes evenly over the triangle.
struct Slope {
    float start, perX, perY;
    float At(float x, float y) const { return start + perX * x + perY * y; }
};

class TriangleFiller {
public:
    TriangleFiller(const Picture& page, Picture& target, int left, int right, int top, int bottom)
        : _page(page)
        , _target(target)
        , _left(left)
        , _right(right)
        , _top(top)
        , _bottom(bottom) {}

    void Fill(const Corner& a, const Corner& b, const Corner& c) {
        const float twiceArea = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
        if (!(std::abs(twiceArea) > 1e-6f)) return;
        std::array<const Corner*, 3> order{&a, &b, &c};
        std::sort(order.begin(), order.end(),
                  [](auto* p, auto* q) { return p->y < q->y || (p->y == q->y && p->x < q->x); });
        const auto& [high, middle, low] = order;
        const int first = std::max(_top, RoundUp(high->y)), last = std::min(_bottom, RoundUp(low->y));
        if (first >= last) return;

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
        const bool isEven = pack(a) == pack(b) && pack(a) == pack(c);
        std::array<Slope, 4> colors{};
        if (!isEven)
            colors = {slope(a.a, b.a, c.a), slope(a.r, b.r, c.r), slope(a.g, b.g, c.g), slope(a.b, b.b, c.b)};

        for (int y = first; y < last; ++y) {
            const float centre = float(y) + 0.5f;
            const float longSide = Crossing(*high, *low, centre);
            const float shortSide =
                centre < middle->y ? Crossing(*high, *middle, centre) : Crossing(*middle, *low, centre);
            const int from = std::max(_left, RoundUp(std::min(longSide, shortSide)));
            const int to = std::min(_right, RoundUp(std::max(longSide, shortSide)));
            if (from >= to) continue;
            Pixel* row = &_target.pixels[std::size_t(y) * std::size_t(_target.width)];
            // In 1/65536 of a page pixel, from the middle of the first one.
            const auto fixed = [](float value) { return std::int64_t((value)*65536.f); };
            std::int64_t pageX = fixed(u.At(float(from) + 0.5f, centre) - 0.5f);
            std::int64_t pageY = fixed(v.At(float(from) + 0.5f, centre) - 0.5f);
            const std::int64_t stepX = fixed(u.perX), stepY = fixed(v.perX);
            for (int x = from; x < to; ++x, pageX += stepX, pageY += stepY) {
                Pixel pixel = Sample(pageX, pageY);
                if (pixel == 0) continue;
                Pixel tint = pack(a);
                if (!isEven) {
                    tint = 0;
                    for (const Slope& color : colors)
                        tint = tint << 8 | Pixel(std::clamp(color.At(float(x) + 0.5f, centre), 0.f, 255.f));
                }
                if (tint != 0xffffffff) pixel = Tint(pixel, tint);
                row[x] = AddClamped(pixel, Scale(row[x], 256 - Widen(pixel >> 24)));
            }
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
    Pixel Sample(std::int64_t pageX, std::int64_t pageY) const {
        const auto at = [&](std::int64_t x, std::int64_t y) {
            return _page.At(int(std::clamp<std::int64_t>(x, 0, _page.width - 1)),
                            int(std::clamp<std::int64_t>(y, 0, _page.height - 1)));
        };
        const std::int64_t x = pageX >> 16, y = pageY >> 16;
        const Pixel partX = Pixel(pageX >> 8 & 255), partY = Pixel(pageY >> 8 & 255);
        if (x >= 0 && y >= 0 && x + 1 < _page.width && y + 1 < _page.height) {
            const Pixel* pixel = &_page.pixels[std::size_t(y) * std::size_t(_page.width) + std::size_t(x)];
            const Pixel* below = pixel + _page.width;
            if ((pixel[0] | pixel[1] | below[0] | below[1]) == 0) return 0;
            return Mix(Mix(pixel[0], pixel[1], partX), Mix(below[0], below[1], partX), partY);
        }
        return Mix(Mix(at(x, y), at(x + 1, y), partX), Mix(at(x, y + 1), at(x + 1, y + 1), partX), partY);
    }

    const Picture& _page;
    Picture& _target;
    int _left, _right, _top, _bottom;
};

void FillBand(const FrameGeometry& frame, const std::vector<const Picture*>& pages, Picture& picture, int top,
              int bottom) {
    const auto byte = [](float value) { return Pixel(std::clamp(value, 0.f, 1.f) * 255 + 0.5f); };
    const Color& back = frame.background;
    const Pixel background = 0xff000000 | byte(back.r) << 16 | byte(back.g) << 8 | byte(back.b);
    for (std::size_t i = 0; i < frame.batches.size(); ++i) {
        const FrameGeometry::Batch& batch = frame.batches[i];
        if (batch.page == FrameGeometry::Background) {
            const int last = std::min(bottom, batch.clip.y + batch.clip.height);
            for (int y = std::max(top, batch.clip.y); y < last; ++y) {
                const auto row = picture.pixels.begin() + std::ptrdiff_t(y) * picture.width + batch.clip.x;
                std::fill(row, row + batch.clip.width, background);
            }
            continue;
        }
        TriangleFiller filler(*pages[i], picture, batch.clip.x, batch.clip.x + batch.clip.width,
                              std::max(top, batch.clip.y),
                              std::min(bottom, batch.clip.y + batch.clip.height));
        const Corner* corners = &frame.corners[std::size_t(batch.firstCorner)];
        const int* index = &frame.indices[std::size_t(batch.firstIndex)];
        for (int triangle = 0; triangle < batch.indices / 3; ++triangle, index += 3)
            filler.Fill(corners[index[0]], corners[index[1]], corners[index[2]]);
    }
}

} // namespace

void FillPicture(const FrameGeometry& frame, Pages& pages, Picture& picture) {
    picture.width = frame.width;
    picture.height = frame.height;
    picture.pixels.resize(std::size_t(frame.width) * std::size_t(frame.height));
    std::vector<const Picture*> sources;
    for (const auto& batch : frame.batches)
        sources.push_back(batch.page == FrameGeometry::Background ? nullptr : &pages.Get(batch.page));

    std::int64_t pixels = 0;
    for (const auto& batch : frame.batches)
        if (batch.page == FrameGeometry::Background) pixels += batch.clip.width * batch.clip.height;
    constexpr std::int64_t worthAThread = 1 << 16;
    const int bands = int(std::clamp<std::int64_t>(pixels / worthAThread, 1,
                                                   std::clamp(std::thread::hardware_concurrency(), 1u, 8u)));
    const auto edge = [&](int band) { return frame.height * band / bands; };
    std::vector<std::jthread> helpers; // ends before what it reads
    for (int band = 1; band < bands; ++band)
        helpers.emplace_back([&, band] { FillBand(frame, sources, picture, edge(band), edge(band + 1)); });
    FillBand(frame, sources, picture, 0, edge(1));
}

} // namespace Purrfold
