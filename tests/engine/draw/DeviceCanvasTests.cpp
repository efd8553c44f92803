// What a graphics device shows, seen with a renderer that paints into memory.
#include "DrawFixture.h"
#include "engine/base/Random.h"
#include "engine/draw/DeviceCanvas.h"
#include "engine/draw/SoftwareCanvas.h"

#include <SDL.h>

namespace Purrfold {

namespace {

struct DevicePicture : DrawTest {
    static constexpr int width = 1500, height = 1200;
    SDL_Surface* display = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
    SDL_Renderer* renderer = SDL_CreateSoftwareRenderer(display);
    DeviceCanvas canvas{renderer};
    Pages& pages = Service<Pages>();
    FramePainter painter{pages};

    ~DevicePicture() override { SDL_FreeSurface(display); }

    // As a window does that is taller than its frame.
    void Show(int border) {
        const SDL_Rect place{0, border, painter.Frame().width, painter.Frame().height};
        SDL_RenderSetViewport(renderer, &place);
        canvas.Fill(painter.Frame(), pages);
        canvas.Show(painter.Frame());
    }
    std::uint32_t Shown(int x, int y) const {
        return static_cast<const std::uint32_t*>(display->pixels)[y * display->pitch / 4 + x];
    }
};

} // namespace

TEST_F(DevicePicture, IsTheSameAsWithoutADevice) {
    Random random(7);
    // A plain one: renderers differ a little in how they enlarge pictures.
    const Sprite& white = Service<Sprites>().Get("white");
    std::vector<Vec2> things(30);
    // The window grows and shrinks by little and by much; every other frame leaves strips free.
    for (const Vec2 size : {Vec2{400, 300}, {410, 290}, {1100, 600}, {1099, 1030}, {400, 300}})
        for (int step = 0; step < 4; ++step) {
            for (int moved = 0; moved < 5; ++moved)
                things[std::size_t(random.Range(0, int(things.size())))] =
                    Vec2{float(random.Range(10, int(size.x))), float(random.Range(10, int(size.y)))};
            painter.Begin(size, 1, {0, 0, 1, 1});
            for (std::size_t i = 0; i < things.size(); ++i)
                painter.Draw(white, At(things[i], 40), {1, i % 2 ? 1.f : 0.f, 0, 1}, Ink::Plain);
            const int border = step % 2 * 60;
            Show(border);
            Picture whole;
            FillPicture(painter.Frame(), pages, whole);
            ASSERT_EQ(canvas.Read(painter.Frame()).pixels, whole.pixels) << size.x << " step " << step;
            for (int y = 0; y < whole.height; y += 7)
                for (int x = 0; x < whole.width; x += 7)
                    ASSERT_EQ(Shown(x, y + border), whole.At(x, y)) << size.x << " " << x << " " << y;
            for (const int strip : {0, border - 1, border + whole.height, border * 2 + whole.height - 1})
                if (border > 0) ASSERT_EQ(Shown(whole.width / 2, strip), Blue) << size.x << " " << strip;
        }
}

} // namespace Purrfold
