/*
 * Paints the world and then the interface on a black frame, turns that frame into a picture, and
 * writes pictures as JPEG files through SDL_image.
 */
#include "engine/platform/Screenshot.h"

#include "engine/draw/SoftwareCanvas.h"
#include "engine/draw/WorldView.h"
#include "engine/platform/Screen.h"
#include "engine/ui/Interface.h"

#include <SDL_image.h>

namespace Purrfold {

Picture TakeScreenshot() {
    const Screen& screen = Service<Screen>();
    Pages& pages = Service<Pages>();
    FramePainter painter(pages);
    painter.Begin(screen.size, screen.pixelsPerPoint, Color::FromBytes(0, 0, 0));
    Service<WorldView>().Paint(painter);
    Service<Interface>().Paint(painter);
    Picture picture;
    FillPicture(painter.Frame(), pages, picture);
    return picture;
}

bool SaveJpeg(const Picture& picture, const std::string& file, int quality) {
    auto* pixels = const_cast<std::uint32_t*>(picture.pixels.data()); // only read
    // The surface borrows the picture's pixels instead of copying them, so the picture must
    // outlive it. Rows follow each other without padding: 4 bytes per pixel, so 100 pixels make a
    // pitch of 400.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(pixels, picture.width, picture.height, 32,
                                                              picture.width * 4, SDL_PIXELFORMAT_ARGB8888);
    const bool isSaved = surface && IMG_SaveJPG(surface, file.c_str(), quality) == 0;
    if (!isSaved) LogError("[Screenshot] " + file + " cannot be written: " + SDL_GetError());
    SDL_FreeSurface(surface);
    return isSaved;
}

} // namespace Purrfold
