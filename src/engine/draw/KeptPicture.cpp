/*
 * Keeps the frame as pixels in memory and brings the window's surface up to date from them. Show
 * has Paint renew the land picture and then the whole one, and copies the areas Paint returns to
 * the frame's place in the window.
 */
#include "engine/draw/KeptPicture.h"

#include "engine/base/Log.h"
#include "engine/draw/SoftwareCanvas.h"

#include <SDL.h>

#include <utility>

namespace Purrfold {

std::span<const FrameGeometry::Clip> KeptPicture::Paint(const FrameGeometry& frame, Pages& pages) {
    const std::span all(frame.batches);
    const std::span land = all.first(frame.landBatches), things = all.subspan(frame.landBatches);
    // The land goes first, as the second fill takes both its picture and its changes.
    FillPicture(_landChanges.Since(frame, land, nullptr, pages), pages, _land);
    FillPicture(_changes.Since(frame, things, &_landChanges, pages), pages, _all, &_land);
    return _changes.Areas();
}

void KeptPicture::Show(SDL_Window& window, const SDL_Rect& place, const FrameGeometry& frame, Pages& pages) {
    std::vector<SDL_Rect> areas;
    for (const FrameGeometry::Clip& area : Paint(frame, pages))
        areas.push_back({area.x, area.y, area.width, area.height});
    if (areas.empty()) return;
    SDL_Surface* target = SDL_GetWindowSurface(&window);
    if (!target && !std::exchange(_isUnseenTold, true))
        LogError(std::string("[KeptPicture] the window can't show its picture: ") + SDL_GetError());
    // The surface borrows the pixels of _all, so freeing it below leaves them alone.
    SDL_Surface* from = SDL_CreateRGBSurfaceWithFormatFrom(_all.pixels.data(), _all.width, _all.height, 32,
                                                           _all.width * 4, SDL_PIXELFORMAT_ARGB8888);
    if (target && from) {
        // Otherwise SDL would blend a format with alpha over the old content.
        SDL_SetSurfaceBlendMode(from, SDL_BLENDMODE_NONE);
        const Color sea = frame.background;
        const auto byte = [](float part) { return Uint8(part * 255); };
        const bool hasBorder = place.y > 0;
        if (hasBorder) {
            SDL_FillRect(target, nullptr, SDL_MapRGB(target->format, byte(sea.r), byte(sea.g), byte(sea.b)));
            // The fill has wiped the whole window, so the whole frame is copied, not just what
            // changed.
            areas = {{0, 0, place.w, place.h}};
        }
        for (SDL_Rect& area : areas) {
            SDL_Rect shown{place.x + area.x, place.y + area.y, area.w, area.h};
            SDL_BlitSurface(from, &area, target, &shown);
            // SDL clipped this rectangle to the target; the update below needs it in window
            // pixels.
            area = shown;
        }
        if (hasBorder)
            SDL_UpdateWindowSurface(&window);
        else
            SDL_UpdateWindowSurfaceRects(&window, areas.data(), int(areas.size()));
    }
    SDL_FreeSurface(from);
}

} // namespace Purrfold
