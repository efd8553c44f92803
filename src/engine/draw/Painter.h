// Paints one frame: collects triangles, batched by atlas page, and hands them to the window or to a picture.
// Everything painted later lies on top.
#pragma once

#include "engine/base/Math.h"
#include "engine/draw/Sprites.h"

#include <memory>
#include <span>
#include <vector>

namespace Purrfold {

struct TextBlock; // engine/draw/Text.h

struct Vertex {
    Vec2 position; // in the space of the given transform
    Vec2 page;     // pixels on the atlas page, from its top left
    Color color;
};

enum class FillMethod { Horizontal, Vertical, Radial };

// How a sprite's own colours are taken: as they are, without colour, or as light added to what lies below.
enum class Ink { Plain, Grey, Light };

class Painter {
public:
    virtual ~Painter() = default;

    // Size of the frame in points, origin bottom left. On a high-density window a point is several pixels.
    virtual Vec2 FrameSize() const = 0;

    // The sprite at its own size, its pivot at the transform's origin.
    virtual void Draw(const Sprite& sprite, const Transform& toFrame, Color tint = {},
                      Ink ink = Ink::Plain) = 0;
    // Stretched over an area; a sprite with a border keeps its corners.
    virtual void DrawIn(const Sprite& sprite, const Rect& area, const Transform& toFrame, Color tint = {},
                        Ink ink = Ink::Plain) = 0;
    // A part of the stretched sprite: amount 0 is nothing, 1 is all, from the left, the bottom, or clockwise.
    virtual void DrawFilled(const Sprite& sprite, const Rect& area, const Transform& toFrame, Color tint,
                            FillMethod method, float amount) = 0;
    virtual void DrawTriangles(int page, std::span<const Vertex> vertices, std::span<const int> indices,
                               const Transform& toFrame) = 0;
    virtual void DrawText(const TextBlock& text, const Transform& toFrame, Color tint = {}) = 0;

    // Until the matching PopClip nothing shows outside the area (frame points); clips narrow each other.
    virtual void PushClip(const Rect& areaInFrame) = 0;
    virtual void PopClip() = 0;

    // All that was painted up to here is land: it seldom changes, and the rest stands on it.
    virtual void EndLand() = 0;
};

} // namespace Purrfold
