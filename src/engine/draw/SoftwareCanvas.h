// Fills a frame's triangles into a picture, without any graphics device: for tests, saved pictures and
// machines that have none.
#pragma once

#include "engine/draw/FramePainter.h"
#include "engine/draw/Pages.h"

namespace Purrfold {

// Paints over what the picture shows already. A frame begins with its background, or with the picture `below`
// where one is given.
void FillPicture(const FrameGeometry& frame, Pages& pages, Picture& picture, const Picture* below = nullptr);

} // namespace Purrfold
