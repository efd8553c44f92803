// The painter: turns what is painted into batches of triangles in window pixels, ready for a canvas to fill.
#pragma once

#include "engine/draw/Painter.h"

#include <cstdint>

namespace Purrfold {

class Pages;

// Pixels count from the window's top left here, and only here and below.
struct FrameGeometry {
    struct Corner {
        float x, y;
        std::uint8_t r, g, b, a; // multiplied with the opacity
        float u, v;              // 0 to 1 over the page
    };
    struct Clip {
        int x, y, width, height;
        bool operator==(const Clip&) const = default;
    };
    static constexpr int Background = -1; // in place of a page: the batch's clip gets the background's colour
    struct Batch {
        int page;
        Clip clip;
        int firstCorner, corners, firstIndex, indices; // indices count from the batch's first corner
    };
    int width = 0, height = 0;
    Color background;
    std::vector<Corner> corners;
    std::vector<int> indices;
    std::vector<Batch> batches;
    std::size_t landBatches = 0; // the first so many: the background, and the land where no cover hides it
};

class FramePainter final : public Painter {
public:
    explicit FramePainter(Pages& pages)
        : _pages(pages) {}

    void Begin(Vec2 points, float pixelsPerPoint, Color background);
    const FrameGeometry& Frame() const { return _frame; }

    Vec2 FrameSize() const override { return _points; }
    void Draw(const Sprite& sprite, const Transform& toFrame, Color tint, Ink ink) override;
    void DrawIn(const Sprite& sprite, const Rect& area, const Transform& toFrame, Color tint,
                Ink ink) override;
    void DrawFilled(const Sprite& sprite, const Rect& area, const Transform& toFrame, Color tint,
                    FillMethod method, float amount) override;
    void DrawTriangles(int page, std::span<const Vertex> vertices, std::span<const int> indices,
                       const Transform& toFrame) override;
    void DrawText(const TextBlock& text, const Transform& toFrame, Color tint) override;
    void PushClip(const Rect& areaInFrame) override;
    void PopClip() override;
    void EndLand() override;

private:
    struct Paint {
        std::uint8_t r, g, b, a;
    };
    static Paint Mix(Color tint, Ink ink);
    Transform ToPixels(const Transform& toFrame) const;
    void AddQuad(int page, const Rect& area, const Rect& pixels, const Transform& toPixels, Paint paint);
    void AddStretched(const Sprite& sprite, const Rect& area, const Rect& shown, const Transform& toPixels,
                      Paint paint, Ink ink);
    void AddRadial(const Sprite& sprite, const Rect& area, const Transform& toPixels, Paint paint,
                   float amount);
    FrameGeometry::Batch& BatchFor(int page);
    bool HidesAll(const Sprite& sprite, const Rect& area, const Transform& toPixels, Paint paint) const;
    void BeginAnew(Color background);

    Pages& _pages;
    Vec2 _points;
    float _density = 1;
    FrameGeometry _frame;
    std::vector<FrameGeometry::Clip> _clips;
    int _knownPage = -1; // whose size is remembered
    Vec2 _perPixel;
};

} // namespace Purrfold
