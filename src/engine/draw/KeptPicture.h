// What a window shows on a machine without a graphics device: from frame to frame only what changed is
// painted.
#pragma once

#include "engine/draw/FrameChanges.h"
#include "engine/draw/Pages.h"

struct SDL_Rect;
struct SDL_Window;

namespace Purrfold {

class KeptPicture {
public:
    // The place is the frame's in the window's pixels; what is left free around it gets the background's
    // colour.
    void Show(SDL_Window& window, const SDL_Rect& place, const FrameGeometry& frame, Pages& pages);
    void Forget() { _changes.Forget(); } // the window lost it

    // Makes it this frame; tells which areas differ from the one before.
    std::span<const FrameGeometry::Clip> Paint(const FrameGeometry& frame, Pages& pages);
    const Picture& Pixels() const { return _all; }

private:
    // Most of what is seen is land, which stands still below things that move: it is painted by itself, and
    // copied from there.
    Picture _land, _all;
    FrameChanges _landChanges, _changes;
    bool _isUnseenTold = false;
};

} // namespace Purrfold
