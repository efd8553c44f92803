// Fills a frame's triangles on the graphics device of a window.
#pragma once

#include "engine/draw/FrameChanges.h"
#include "engine/draw/Pages.h"

#include <memory>
#include <unordered_map>

struct SDL_Renderer;
struct SDL_Texture;
struct SDL_Window;

namespace Purrfold {

class DeviceCanvas {
public:
    // Nothing when the machine has no device that can do it.
    static std::unique_ptr<DeviceCanvas> Make(SDL_Window& window);
    explicit DeviceCanvas(SDL_Renderer* renderer) // is taken over
        : _renderer(renderer) {}
    ~DeviceCanvas();

    void Fill(const FrameGeometry& frame, Pages& pages);
    Picture Read(const FrameGeometry& frame) const; // of what was filled last
    void Show(const FrameGeometry& frame);          // the same
    void ForgetTextures();                          // the device lost them

private:
    struct Texture {
        SDL_Texture* handle = nullptr;
        unsigned version = 0;
    };
    SDL_Texture* TextureOf(int page, Pages& pages);
    void KeepPicture(const FrameGeometry& frame);
    void FillNow(const FrameGeometry& frame, Pages& pages);

    SDL_Renderer* _renderer;
    SDL_Texture* _picture = nullptr; // the last frame, where the device can keep it
    int _pictureWidth = 0, _pictureHeight = 0;
    unsigned _fills = 0;
    FrameChanges _changes;
    std::unordered_map<int, Texture> _textures;
};

} // namespace Purrfold
