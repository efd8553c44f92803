// What the player sees now, as a picture.
#pragma once

#include "engine/draw/Pages.h"

namespace Purrfold {

Picture TakeScreenshot();
bool SaveJpeg(const Picture& picture, const std::string& file, int quality);

} // namespace Purrfold
