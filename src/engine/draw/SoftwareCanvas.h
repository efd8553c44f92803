// Fills a frame's triangles into a picture, without any graphics device: for tests, saved pictures and
// machines that have none.
#pragma once

#include "engine/draw/FramePainter.h"
#include "engine/draw/Pages.h"

namespace Purrfold {

// Paints over what the picture shows already; a frame begins with its background.
void FillPicture(const FrameGeometry& frame, Pages& pages, Picture& picture);

} // namespace Purrfold
