// What of a frame looks different from the frame before. Land, fog and things at rest are painted once and
// stay.
#pragma once

#include "engine/draw/FramePainter.h"

#include <cmath>

namespace Purrfold {

// What moves slowly everywhere, as waves and clouds do, takes its steps together: between them only the quick
// things are painted.
inline float CalmTime(double time) {
    constexpr double stepsPerSecond = 12;
    return float(std::floor(time * stepsPerSecond) / stepsPerSecond);
}

class FrameChanges {
public:
    // The frame again, with only those areas and triangles that have to be painted onto the last picture.
    const FrameGeometry& Since(const FrameGeometry& frame, const Pages& pages);
    void Forget() { _tiles.clear(); } // the last picture is gone: the next frame is painted whole

private:
    void Compare(const FrameGeometry& frame, const Pages& pages);
    void AddArea(const FrameGeometry::Clip& area);
    void KeepTouched(const FrameGeometry& frame);

    // A sum of all that is painted over each square of the window, in its order.
    std::vector<std::uint64_t> _tiles, _sums;
    std::vector<FrameGeometry::Clip> _bounds; // of each triangle, within its batch's clip
    int _columns = 0, _rows = 0;
    Color _background;
    std::vector<FrameGeometry::Clip> _areas; // to be painted anew, each whole before the next
    FrameGeometry _changed;
};

} // namespace Purrfold
