/*
 * Paints frames with SDL's renderer, with a texture for each page that is uploaded again when the
 * page's version changes. Fill normally paints into a kept picture, and there only what
 * FrameChanges gives back for the new frame; where the device cannot keep one, it paints the whole
 * frame straight into the window. Read and Show work on what Fill left, so Fill has to come first.
 * Whatever makes the kept picture unreliable must also reset FrameChanges, or parts that are not
 * painted again would be wrong.
 */
#include "engine/draw/DeviceCanvas.h"

#include "engine/base/Log.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <string_view>

namespace Purrfold {

namespace {

// Colours come multiplied with their opacity; one without opacity adds light.
SDL_BlendMode Blending() {
    return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA,
                                      SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
                                      SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
}

// Whether the "device" is a driver that has the processor draw: we do that with less work, and keep no second
// copy of all pages for it.
bool IsOnlyPretended(SDL_Renderer& renderer) {
    SDL_RendererInfo info{};
    if (SDL_GetRendererInfo(&renderer, &info) != 0 || !std::string_view(info.name).starts_with("opengl"))
        return false;
    using GetString = const unsigned char* (*)(unsigned);
    // Needs the OpenGL context that making the renderer has set up, so this is asked only
    // afterwards. Without an answer the device counts as a real one.
    const auto getString = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
    constexpr unsigned rendererName = 0x1f01;
    const unsigned char* told = getString ? getString(rendererName) : nullptr;
    const std::string name = told ? reinterpret_cast<const char*>(told) : "";
    return std::ranges::any_of(std::array{"llvmpipe", "softpipe", "swrast", "Software Rasterizer"},
                               [&](const char* known) { return name.find(known) != std::string::npos; });
}

} // namespace

std::unique_ptr<DeviceCanvas> DeviceCanvas::Make(SDL_Window& window) {
    SDL_Renderer* renderer =
        SDL_CreateRenderer(&window, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC);
    if (!renderer) return nullptr;
    // The canvas owns the renderer from here on, so each return below destroys it too.
    auto canvas = std::make_unique<DeviceCanvas>(renderer);
    if (IsOnlyPretended(*renderer)) return nullptr;
    // Tries out the two things that painting relies on: a texture as large as the largest page,
    // and the blending of our own, which not every SDL driver supports.
    SDL_Texture* probe = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC,
                                           Pages::LargestSide, Pages::LargestSide);
    const bool canBlend = probe && SDL_SetTextureBlendMode(probe, Blending()) == 0;
    if (probe) SDL_DestroyTexture(probe);
    return canBlend ? std::move(canvas) : nullptr;
}

// The textures go first: destroying the renderer frees those that are left, and their handles
// would then be stale.
DeviceCanvas::~DeviceCanvas() {
    ForgetTextures();
    SDL_DestroyRenderer(_renderer);
}

void DeviceCanvas::ForgetTextures() {
    for (const auto& [_, texture] : _textures)
        SDL_DestroyTexture(texture.handle);
    _textures.clear();
    if (_picture) SDL_DestroyTexture(_picture);
    _picture = nullptr;
    // A size of zero makes the next KeepPicture create a new picture, which also resets the
    // changes.
    _pictureWidth = _pictureHeight = 0;
}

SDL_Texture* DeviceCanvas::TextureOf(int page, Pages& pages) {
    // A page seen for the first time gets an empty entry here; its null handle leads on to the
    // upload.
    Texture& texture = _textures[page];
    const unsigned version = pages.Version(page);
    if (texture.handle && texture.version == version) return texture.handle;
    const Picture& picture = pages.Get(page);
    int width = 0, height = 0;
    // Without a handle the size stays 0 by 0 and differs from the page's, so a texture is made.
    // One of the right size is used again and only gets new pixels.
    if (texture.handle) SDL_QueryTexture(texture.handle, nullptr, nullptr, &width, &height);
    if (width != picture.width || height != picture.height) {
        if (texture.handle) SDL_DestroyTexture(texture.handle);
        texture.handle = SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC,
                                           picture.width, picture.height);
        // The handle is now null, so the next frame that needs this page tries again.
        if (!texture.handle) {
            LogError(std::string("[DeviceCanvas] no room for a page: ") + SDL_GetError());
            return nullptr;
        }
        SDL_SetTextureBlendMode(texture.handle, Blending());
        SDL_SetTextureScaleMode(texture.handle, SDL_ScaleModeLinear);
    }
    // The last argument is the length of a row in bytes, at four for each pixel.
    SDL_UpdateTexture(texture.handle, nullptr, picture.pixels.data(), picture.width * 4);
    texture.version = version;
    return texture.handle;
}

// A picture to paint on, so that the next frame can go on from it. Until the game ends SDL keeps one for each
// size there ever was: in large steps they stay few, however often the window changes its own.
void DeviceCanvas::KeepPicture(const FrameGeometry& frame) {
    // Up to the next multiple of 1024: 1280 becomes 2048, while 1024 stays.
    const auto rounded = [](int side) { return (side + 1023) / 1024 * 1024; };
    const int width = rounded(frame.width), height = rounded(frame.height);
    if (_pictureWidth == width && _pictureHeight == height) return;
    if (_picture) SDL_DestroyTexture(_picture);
    _picture =
        SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET, width, height);
    // Show should replace what is in the window, not blend with it.
    if (_picture) SDL_SetTextureBlendMode(_picture, SDL_BLENDMODE_NONE);
    // Kept even if no picture could be made, so that it isn't tried at each frame but only once
    // the rounded size changes or the textures are forgotten.
    _pictureWidth = width;
    _pictureHeight = height;
    // The new picture holds nothing yet, so the next frame has to be painted whole.
    _changes.Forget();
}

void DeviceCanvas::Fill(const FrameGeometry& frame, Pages& pages) {
    KeepPicture(frame);
    // The half rounds to the nearest: 0.5 becomes 128.
    const auto byte = [](float value) { return Uint8(std::clamp(value, 0.f, 1.f) * 255 + 0.5f); };
    // This colour stays set while FillNow runs, which fills its background batches with it.
    SDL_SetRenderDrawColor(_renderer, byte(frame.background.r), byte(frame.background.g),
                           byte(frame.background.b), 255);
    SDL_SetRenderDrawBlendMode(_renderer, SDL_BLENDMODE_NONE);
    SDL_RenderClear(_renderer); // a window may be taller than its frame
    if (!_picture) return FillNow(frame, pages);
    // Some drivers lose the picture while the computer sleeps, and don't tell.
    constexpr int aboutASecond = 60;
    // Each 60th fill paints the whole frame, so a lost picture mends itself.
    if (++_fills % aboutASecond == 0) _changes.Forget();
    SDL_SetRenderTarget(_renderer, _picture);
    FillNow(_changes.Since(frame, pages), pages);
    // Back to the window, where the next Fill clears and Show presents.
    SDL_SetRenderTarget(_renderer, nullptr);
}

void DeviceCanvas::FillNow(const FrameGeometry& frame, Pages& pages) {
    const FrameGeometry::Clip whole{0, 0, frame.width, frame.height};
    for (const FrameGeometry::Batch& batch : frame.batches) {
        const SDL_Rect clip{batch.clip.x, batch.clip.y, batch.clip.width, batch.clip.height};
        if (batch.page == FrameGeometry::Background) {
            // The clip of the batch before would otherwise cut this rectangle.
            SDL_RenderSetClipRect(_renderer, nullptr);
            SDL_RenderFillRect(_renderer, &clip);
            continue;
        }
        // Before TextureOf, so that a batch which shows nothing causes no upload.
        if (batch.indices == 0 || batch.clip.width <= 0 || batch.clip.height <= 0) continue;
        SDL_Texture* texture = TextureOf(batch.page, pages);
        if (!texture) continue;
        SDL_RenderSetClipRect(_renderer, batch.clip == whole ? nullptr : &clip);
        const FrameGeometry::Corner& first = frame.corners[std::size_t(batch.firstCorner)];
        constexpr int stride = sizeof(FrameGeometry::Corner);
        // Position, colour and texture place lie together in each corner, so all three share one
        // stride. The corners are passed from the batch's first one on, so its indices count from
        // there and not from the start of the frame.
        SDL_RenderGeometryRaw(_renderer, texture, &first.x, stride,
                              reinterpret_cast<const SDL_Color*>(&first.r), stride, &first.u, stride,
                              batch.corners, &frame.indices[std::size_t(batch.firstIndex)], batch.indices,
                              sizeof(int));
    }
}

// Without a kept picture this reads the window's own buffer, which SDL doesn't preserve once it is
// presented: then it must come before Show.
Picture DeviceCanvas::Read(const FrameGeometry& frame) const {
    Picture picture{frame.width, frame.height, {}};
    picture.pixels.resize(std::size_t(frame.width) * std::size_t(frame.height));
    if (_picture) SDL_SetRenderTarget(_renderer, _picture);
    SDL_RenderSetClipRect(_renderer, nullptr);
    const SDL_Rect seen{0, 0, frame.width, frame.height};
    if (SDL_RenderReadPixels(_renderer, _picture ? &seen : nullptr, SDL_PIXELFORMAT_ARGB8888,
                             picture.pixels.data(), frame.width * 4) != 0)
        LogError(std::string("[DeviceCanvas] the frame cannot be read: ") + SDL_GetError());
    SDL_SetRenderTarget(_renderer, nullptr);
    // Makes each pixel opaque, whatever opacity the blending left in the target.
    for (auto& pixel : picture.pixels)
        pixel |= 0xff000000;
    return picture;
}

void DeviceCanvas::Show(const FrameGeometry& frame) {
    SDL_RenderSetClipRect(_renderer, nullptr);
    const SDL_Rect seen{0, 0, frame.width, frame.height};
    // Only the frame's part of the larger picture is copied, stretched over the whole window.
    // Without a picture the frame is in the window already.
    if (_picture) SDL_RenderCopy(_renderer, _picture, &seen, nullptr);
    SDL_RenderPresent(_renderer);
}

} // namespace Purrfold
