/*
 * Turns sprites, texts and triangles, placed in points with y going up, into corners in window
 * pixels with y going down. Begin sets size, scale and the outermost clip, and has to come before
 * any drawing. Each drawing call then appends corners and indices to the current batch, and a new
 * batch starts only when the page or the clip changes or the land ends. Painting order is the
 * order of the calls. Whatever covers the whole frame with plain colour throws away all that was
 * collected before it and becomes the background.
 */
#include "engine/draw/FramePainter.h"

#include "engine/draw/Pages.h"
#include "engine/draw/Text.h"

#include <array>

namespace Purrfold {

namespace {

// How often a page is halved so that about one of its pixels meets one of the window's. As each change of
// pages is a draw call, the one `before` goes on while it looks as good.
int HalvingsFor(float pagePixels, float windowPixels, int page, int before) {
    if ((page & 0xffff) >= BuiltInPage) return 0;
    // Halving divides the area by 4. A picture of 64 by 64 on 32 by 32 window pixels has a ratio
    // of 4, which asks for one halving; if the batch before uses the full page, that goes on, as 4
    // is below 4.5.
    const float ratio = pagePixels / std::max(windowPixels, 1e-6f); // of areas
    // The ranges overlap, 2 to 4.5 and 8 to 18, and there the page in use wins. Outside of them,
    // or after another page, the fixed limits below decide.
    constexpr float least[]{0, 2, 8}, most[]{4.5f, 18, 1e9f};
    for (int halvings = 0; halvings < 3; ++halvings)
        if (before == HalvedPage(page, halvings) && ratio > least[halvings] && ratio < most[halvings])
            return halvings;
    return ratio < 2.9f ? 0 : ratio < 11 ? 1 : 2;
}

// Adding a half rounds to the nearest byte: 0.5 becomes 128.
std::uint8_t ToByte(float value) {
    return std::uint8_t(std::clamp(value, 0.f, 1.f) * 255 + 0.5f);
}

// Where the picture's visible part lies when the whole picture fills the area.
Rect VisibleIn(const Sprite& sprite, const Rect& area) {
    // A sprite without size can't be scaled; dividing by it would give no usable place.
    if (sprite.size.x <= 0 || sprite.size.y <= 0) return area;
    const Vec2 scale{area.width / sprite.size.x, area.height / sprite.size.y};
    // The trimmed part is measured from the pivot, so the pivot's distance from the lower left
    // corner is added first. With a width of 4, a pivot of 0.5 and a part starting at -1, it
    // starts 1 from the left, or 2 in an area 8 wide.
    const Vec2 corner = area.Min() + (sprite.trimmed.Min() + sprite.size * sprite.pivot) * scale;
    return {corner.x, corner.y, sprite.trimmed.width * scale.x, sprite.trimmed.height * scale.y};
}

} // namespace

// Also drops clips left over from the last frame. The clip of the whole frame stays at the bottom
// of the stack, so there is one to read at any time.
void FramePainter::Begin(Vec2 points, float pixelsPerPoint, Color background) {
    _points = points;
    _density = pixelsPerPoint;
    _frame.width = int(std::lround(points.x * pixelsPerPoint));
    _frame.height = int(std::lround(points.y * pixelsPerPoint));
    _clips.assign(1, {0, 0, _frame.width, _frame.height});
    BeginAnew(background);
}

// Keeps the size and the clips, so it can be used in the middle of a frame as well. What was
// marked as land is dropped too, and the count goes back to the background batch alone.
void FramePainter::BeginAnew(Color background) {
    _frame.background = background;
    _frame.corners.clear();
    _frame.indices.clear();
    _frame.batches = {{FrameGeometry::Background, {0, 0, _frame.width, _frame.height}, 0, 0, 0, 0}};
    _frame.landBatches = 1;
    // Forces the next BatchFor to ask for the page's size again.
    _knownPage = -1;
}

// A plain, opaque area over the whole frame.
bool FramePainter::HidesAll(const Sprite& sprite, const Rect& area, const Transform& toPixels,
                            Paint paint) const {
    if (paint.a < 255 || sprite.name != "white") return false;
    // A clip that leaves part of the frame open would let what lies below show through.
    const FrameGeometry::Clip& clip = _clips.back();
    if (clip.x > 0 || clip.y > 0 || clip.width < _frame.width || clip.height < _frame.height) return false;
    // Turned or skewed areas are left out, since the two corners compared below describe only an
    // upright one.
    if (toPixels.b != 0 || toPixels.c != 0) return false;
    const Vec2 a = toPixels.Apply(area.Min()), b = toPixels.Apply(area.Min() + area.Size());
    return std::min(a.x, b.x) <= 0 && std::max(a.x, b.x) >= float(_frame.width) && std::min(a.y, b.y) <= 0 &&
           std::max(a.y, b.y) >= float(_frame.height);
}

// Flips y, as points count from the bottom and pixels from the top: with a density of 2 and a
// frame 600 high, y = 100 lands at 600 - 200 = 400.
Transform FramePainter::ToPixels(const Transform& t) const {
    return {t.a * _density,
            -t.b * _density,
            t.c * _density,
            -t.d * _density,
            {t.offset.x * _density, float(_frame.height) - t.offset.y * _density}};
}

// Colours are multiplied by their alpha: red 1, green 0.5 and alpha 0.5 give 128, 64 and 128. With
// Light the alpha is 0, so premultiplied blending adds the colour without darkening what lies
// below.
FramePainter::Paint FramePainter::Mix(Color tint, Ink ink) {
    return {ToByte(tint.r * tint.a), ToByte(tint.g * tint.a), ToByte(tint.b * tint.a),
            ink == Ink::Light ? std::uint8_t(0) : ToByte(tint.a)};
}

// Has to be called before the corners are appended, because a new batch starts at the present end
// of both lists. It also sets _perPixel for this page, which callers need for picture coordinates.
// They raise the batch's counts themselves, and the reference holds only until the next batch is
// added.
FrameGeometry::Batch& FramePainter::BatchFor(int page) {
    if (page != _knownPage) {
        const Vec2 size = _pages.SizeOf(page);
        _perPixel = {1 / size.x, 1 / size.y};
        _knownPage = page;
    }
    auto& batches = _frame.batches;
    // Being as long as the land means that nothing has followed it yet. Then a new batch is needed
    // even for the same page and clip, so that land and the rest don't mix; the same test keeps
    // drawings out of the background batch.
    if (batches.size() == _frame.landBatches || batches.back().page != page ||
        batches.back().clip != _clips.back())
        batches.push_back(
            {page, _clips.back(), int(_frame.corners.size()), 0, int(_frame.indices.size()), 0});
    return batches.back();
}

// Puts one rectangle into the frame, unless its bounds miss the current clip.
void FramePainter::AddQuad(int page, const Rect& area, const Rect& pixels, const Transform& t, Paint paint) {
    const Vec2 start = t.Apply(area.Min());
    const Vec2 across{t.a * area.width, t.b * area.width}, up{t.c * area.height, t.d * area.height};
    const FrameGeometry::Clip& clip = _clips.back();
    // Each side adds only where it points outward, which gives the right bounds for turned and
    // mirrored rectangles too.
    const float left = start.x + std::min(across.x, 0.f) + std::min(up.x, 0.f);
    const float right = start.x + std::max(across.x, 0.f) + std::max(up.x, 0.f);
    const float top = start.y + std::min(across.y, 0.f) + std::min(up.y, 0.f);
    const float bottom = start.y + std::max(across.y, 0.f) + std::max(up.y, 0.f);
    // Said so that a place that is no number counts as outside.
    if (!(right > float(clip.x) && left < float(clip.x + clip.width) && bottom > float(clip.y) &&
          top < float(clip.y + clip.height)))
        return;

    // The cross product is the area in window pixels, also when the rectangle is turned or skewed.
    const float covered = std::abs(across.x * up.y - across.y * up.x);
    // The page of the last batch is already the halved one, as HalvingsFor expects.
    const int before = _frame.batches.empty() ? -1 : _frame.batches.back().page;
    page = HalvedPage(page, HalvingsFor(pixels.width * pixels.height, covered, page, before));
    FrameGeometry::Batch& batch = BatchFor(page);
    const float u0 = pixels.x * _perPixel.x, u1 = pixels.Right() * _perPixel.x;
    const float v0 = pixels.y * _perPixel.y,
                v1 = pixels.Top() * _perPixel.y; // v0 is the picture's upper edge
    const auto [r, g, b, a] = paint;
    const Vec2 end = start + across + up;
    _frame.corners.insert(_frame.corners.end(), {{start.x, start.y, r, g, b, a, u0, v1},
                                                 {start.x + across.x, start.y + across.y, r, g, b, a, u1, v1},
                                                 {end.x, end.y, r, g, b, a, u1, v0},
                                                 {start.x + up.x, start.y + up.y, r, g, b, a, u0, v0}});
    // Indices count from the batch's first corner, so this has to be read before the four new ones
    // are added.
    const int first = batch.corners;
    _frame.indices.insert(_frame.indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    batch.corners += 4;
    batch.indices += 6;
}

void FramePainter::Draw(const Sprite& sprite, const Transform& toFrame, Color tint, Ink ink) {
    if (tint.a <= 0) return;
    AddQuad(ink == Ink::Grey ? GreyPage(sprite.page) : sprite.page, sprite.trimmed, sprite.pixels,
            ToPixels(toFrame), Mix(tint, ink));
}

void FramePainter::DrawIn(const Sprite& sprite, const Rect& area, const Transform& toFrame, Color tint,
                          Ink ink) {
    if (tint.a <= 0) return;
    const Transform toPixels = ToPixels(toFrame);
    const Paint paint = Mix(tint, ink);
    // What lies below is not seen: a board behind a full page may move as it likes.
    if (ink == Ink::Plain && HidesAll(sprite, area, toPixels, paint)) return BeginAnew(tint);
    AddStretched(sprite, area, area, toPixels, paint, ink);
}

// Without a border the picture is stretched as one piece. With one it is cut into nine: the
// corners keep their size while the edges and the middle stretch. Only what lies in `shown` is
// added, with the picture cut to match, not squeezed.
void FramePainter::AddStretched(const Sprite& sprite, const Rect& area, const Rect& shown,
                                const Transform& toPixels, Paint paint, Ink ink) {
    const int page = ink == Ink::Grey ? GreyPage(sprite.page) : sprite.page;
    const auto addPart = [&](Rect part, Rect pixels) {
        if (part.width <= 0 || part.height <= 0) return;
        if (shown != area) {
            const Rect seen = part.Intersection(shown);
            if (seen.width <= 0 || seen.height <= 0) return;
            // A part 10 wide with 20 pixels of picture has 2 per unit; if only the left 5 are
            // seen, 10 pixels remain. Vertically the cut is measured from the top, where the
            // picture's rows begin.
            const float perX = pixels.width / part.width, perY = pixels.height / part.height;
            pixels = {pixels.x + (seen.x - part.x) * perX, pixels.y + (part.Top() - seen.Top()) * perY,
                      seen.width * perX, seen.height * perY};
            part = seen;
        }
        AddQuad(page, part, pixels, toPixels, paint);
    };

    const Sprite::Border& border = sprite.border;
    if (border.left + border.right + border.bottom + border.top <= 0) {
        addPart(VisibleIn(sprite, area), sprite.pixels);
        return;
    }
    // An area smaller than its corners squeezes them evenly.
    const float squeeze = std::min({1.f, area.width / std::max(border.left + border.right, 1e-6f),
                                    area.height / std::max(border.bottom + border.top, 1e-6f)});
    const Vec2 size = sprite.InterfaceSize();
    // Borders are given in interface units, so this turns them into pixels of the page.
    const Vec2 pixelsPerUnit{sprite.pixels.width / size.x, sprite.pixels.height / size.y};
    const Rect& all = sprite.pixels;
    // With borders of 10 and 10 in a width of 15, the squeeze is 0.75 and the edges lie at 0, 7.5,
    // 7.5 and 15. The middle column is then empty, and addPart leaves it out.
    const std::array<float, 4> x{area.x, area.x + border.left * squeeze,
                                 area.Right() - border.right * squeeze, area.Right()};
    const std::array<float, 4> y{area.y, area.y + border.bottom * squeeze, area.Top() - border.top * squeeze,
                                 area.Top()};
    // Not squeezed: a smaller corner still shows its whole picture.
    const std::array<float, 4> u{all.x, all.x + border.left * pixelsPerUnit.x,
                                 all.Right() - border.right * pixelsPerUnit.x, all.Right()};
    // Runs from the picture's lower edge to its upper one, to go with y above. On the page the
    // lower edge has the greater number, hence v[row + 1] is the start of each part and the
    // difference is taken the other way round.
    const std::array<float, 4> v{all.Top(), all.Top() - border.bottom * pixelsPerUnit.y,
                                 all.y + border.top * pixelsPerUnit.y, all.y};
    for (std::size_t row = 0; row < 3; ++row)
        for (std::size_t column = 0; column < 3; ++column)
            addPart({x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]},
                    {u[column], v[row + 1], u[column + 1] - u[column], v[row] - v[row + 1]});
}

void FramePainter::DrawFilled(const Sprite& sprite, const Rect& area, const Transform& toFrame, Color tint,
                              FillMethod method, float amount) {
    // Written this way, an amount that is no number draws nothing.
    if (tint.a <= 0 || !(amount > 0)) return;
    if (amount >= 1) return DrawIn(sprite, area, toFrame, tint, Ink::Plain);
    const Transform toPixels = ToPixels(toFrame);
    const Paint paint = Mix(tint, Ink::Plain);
    // The origin stays and only the extent shrinks, so a picture fills from the left or from the
    // bottom.
    Rect shown = area;
    if (method == FillMethod::Radial) return AddRadial(sprite, area, toPixels, paint, amount);
    (method == FillMethod::Horizontal ? shown.width : shown.height) *= amount;
    AddStretched(sprite, area, shown, toPixels, paint, Ink::Plain);
}

void FramePainter::AddRadial(const Sprite& sprite, const Rect& area, const Transform& toPixels, Paint paint,
                             float amount) {
    // A fan around the centre, from the top clockwise, with a point at each corner that it passes.
    std::array<float, 6> turns{0, 0.125f, 0.375f, 0.625f, 0.875f, amount};
    // The top is in from the start. An amount of 0.5 passes the corners at 0.125 and 0.375, which
    // makes count 3; with the end itself there are four points on the rim and three triangles.
    // Stopping at 5 leaves the last slot for the end.
    std::size_t count = 1;
    while (count < 5 && turns[count] < amount)
        ++count;
    turns[count++] = amount;

    const Rect part = VisibleIn(sprite, area);
    // Goes to the page directly, so a radial fill uses it unhalved. The call comes before `add`,
    // which needs _perPixel.
    FrameGeometry::Batch& batch = BatchFor(sprite.page);
    const auto add = [&](Vec2 place) { // from 0 to 1 over the part
        const Vec2 at = toPixels.Apply(part.Min() + part.Size() * place);
        _frame.corners.push_back({at.x, at.y, paint.r, paint.g, paint.b, paint.a,
                                  (sprite.pixels.x + sprite.pixels.width * place.x) * _perPixel.x,
                                  (sprite.pixels.Top() - sprite.pixels.height * place.y) * _perPixel.y});
    };
    const int centre = batch.corners;
    add({0.5f, 0.5f});
    for (std::size_t i = 0; i < count; ++i) {
        // Sine for x and cosine for y: 0 points up and a quarter turn to the right, hence
        // clockwise.
        const Vec2 way{std::sin(turns[i] * 2 * Pi), std::cos(turns[i] * 2 * Pi)};
        // Dividing by the longer side pushes the point from the circle out to the edge of the
        // square. At 0.125 both are about 0.707, which gives 0.5 each and so the corner (1, 1).
        add(Vec2{0.5f, 0.5f} + way / (2 * std::max(std::abs(way.x), std::abs(way.y))));
        if (i == 0) continue;
        // The centre takes the first place, so rim point i - 1 is at centre + i and the new one
        // right after it.
        const int rim = centre + int(i);
        _frame.indices.insert(_frame.indices.end(), {centre, rim, rim + 1});
        batch.indices += 3;
    }
    // All rim points and the centre. It is raised only now, because `centre` and the indices count
    // from the old value.
    batch.corners += int(count) + 1;
}

// Indices count from the first of the given vertices, and picture places are in pixels of the
// page. Nothing is tested against the clip or halved here.
void FramePainter::DrawTriangles(int page, std::span<const Vertex> vertices, std::span<const int> indices,
                                 const Transform& toFrame) {
    const Transform toPixels = ToPixels(toFrame);
    FrameGeometry::Batch& batch = BatchFor(page);
    for (const Vertex& vertex : vertices) {
        const Vec2 at = toPixels.Apply(vertex.position);
        const auto [r, g, b, a] = Mix(vertex.color, Ink::Plain);
        _frame.corners.push_back(
            {at.x, at.y, r, g, b, a, vertex.page.x * _perPixel.x, vertex.page.y * _perPixel.y});
    }
    // Shifted past the corners already in the batch, so this must come before the count is raised.
    for (const int index : indices)
        _frame.indices.push_back(batch.corners + index);
    batch.corners += int(vertices.size());
    batch.indices += int(indices.size());
}

void FramePainter::DrawText(const TextBlock& text, const Transform& toFrame, Color tint) {
    if (tint.a <= 0) return;
    Transform toPixels = ToPixels(toFrame);
    // Letters were drawn for whole pixels: unless the text is turned or growing, it stands on them.
    const bool isUpright = toPixels.b == 0 && toPixels.c == 0 && toPixels.a == -toPixels.d;
    // Up to one percent off counts as the same size: text made for 20 pixels per unit and shown at
    // 20.1 is drawn at exactly 20 and moved to whole pixels, while at 20.5 it is scaled as asked.
    // The check for upright text expects d to be negative, as ToPixels flips y.
    if (isUpright && std::abs(toPixels.a / text.pixelsPerUnit - 1) < 0.01f) {
        toPixels.a = text.pixelsPerUnit;
        toPixels.d = -text.pixelsPerUnit;
        toPixels.offset = {std::round(toPixels.offset.x), std::round(toPixels.offset.y)};
    }
    for (const TextBlock::Glyph& glyph : text.glyphs)
        AddQuad(glyph.page, glyph.area, glyph.pixels, toPixels, Mix(glyph.color * tint, Ink::Plain));
}

// Pushes the part of the area that lies within the present clip, so an inner clip can't reach
// beyond an outer one. An area outside still pushes an empty clip, which keeps each PopClip
// matched to its push.
void FramePainter::PushClip(const Rect& area) {
    const FrameGeometry::Clip& outer = _clips.back();
    // Whole pixels whose centre lies inside; kept near the frame so that no whole number overflows.
    const auto edge = [&](float points, int limit) {
        // An edge at 10.3 points with a density of 2 lies at 20.6 and rounds to 21: pixel 20 has
        // its centre at 20.5, just outside.
        return int(std::lround(std::clamp(points * _density, -1.f, float(limit) + 1)));
    };
    const int left = std::max(outer.x, edge(area.x, _frame.width));
    const int right = std::min(outer.x + outer.width, edge(area.Right(), _frame.width));
    // The upper edge in points becomes the smaller number in pixels, so Top gives the top and y
    // the bottom.
    const int top = std::max(outer.y, _frame.height - edge(area.Top(), _frame.height));
    const int bottom = std::min(outer.y + outer.height, _frame.height - edge(area.y, _frame.height));
    _clips.push_back({left, top, std::max(0, right - left), std::max(0, bottom - top)});
}

// The last clip, that of the whole frame, stays even if there are more pops than pushes, since
// drawing reads the back of the stack without asking.
void FramePainter::PopClip() {
    if (_clips.size() > 1) _clips.pop_back();
}

void FramePainter::EndLand() {
    // The background batch is counted too. From here on BatchFor opens a new batch for the next
    // drawing, whatever its page.
    _frame.landBatches = _frame.batches.size();
}

} // namespace Purrfold
