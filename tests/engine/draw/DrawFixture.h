// A game with a tiny atlas of known colours, drawn into memory.
#pragma once

#include "engine/draw/Drawing.h"
#include "engine/draw/Pages.h"
#include "engine/draw/Sprites.h"
#include "engine/draw/WorldCamera.h"
#include "engine/draw/WorldView.h"
#include "engine/files/Resources.h"
#include "engine/platform/AppWindow.h"
#include "engine/scene/Stage.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <unistd.h>

namespace Purrfold {

// Written as alpha, red, green, blue, one byte each, with alpha ff for opaque.
constexpr std::uint32_t Red = 0xffff0000, Blue = 0xff0000ff, Green = 0xff00ff00, Black = 0xff000000;

// Gives each test a context, an art folder on disk and a hidden window of 200 x 100 points. The
// destructor removes the folder again.
struct DrawTest : testing::Test {
    GameContext context;
    // The process number keeps test programs that run side by side out of each other's folders.
    std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("purrfold-draw-" + std::to_string(getpid()));
    std::unique_ptr<AppWindow> window;

    DrawTest() {
        // "flag": 20 x 20 pixels, red above blue, cut out of a picture of 40 x 20. "frame": a green rim of 4
        // pixels around red.
        std::filesystem::create_directories(folder / "art");
        Picture page{64, 32, std::vector<std::uint32_t>(64 * 32)};
        for (int y = 0; y < 20; ++y)
            for (int x = 0; x < 20; ++x) {
                // The distance to the nearest edge is 0 to 3 in the rim, so x = 3 is green and x =
                // 4 is red when y is in the middle.
                const bool isRim = std::min({x, y, 19 - x, 19 - y}) < 4;
                // Both sprites begin at row 4 of a page 64 pixels wide, the flag at column 4 and
                // the frame at column 36, just as the atlas below says.
                page.pixels[std::size_t((y + 4) * 64 + x + 4)] = y < 10 ? Red : Blue;
                page.pixels[std::size_t((y + 4) * 64 + x + 36)] = isRim ? Green : Red;
            }
        page.Save((folder / "art/page.png").string());
        std::ofstream(folder / "art/atlas.json") << R"({"pages": ["page.png"], "sprites": {
            "flag": {"page": 0, "x": 4, "y": 4, "w": 20, "h": 20, "sourceW": 40, "sourceH": 20, "offsetX": 20, "offsetY": 0,
                     "pivotX": 0.5, "pivotY": 0, "border": [0, 0, 0, 0], "pixelsPerUnit": 20},
            "frame": {"page": 0, "x": 36, "y": 4, "w": 20, "h": 20, "sourceW": 20, "sourceH": 20, "offsetX": 0, "offsetY": 0,
                      "pivotX": 0.5, "pivotY": 0.5, "border": [6, 6, 6, 6], "pixelsPerUnit": 100}}})";
        Service<LogHub>().SetConsole(false);
        // The folder goes in front before drawing starts, so that art/atlas.json is found here
        // first.
        Service<Resources>().AddFirst(folder);
        StartDrawing();
        window = std::make_unique<AppWindow>(AppWindow::Options{.size = Vec2{200, 100}, .isHidden = true});
    }
    ~DrawTest() override { std::filesystem::remove_all(folder); }

    static Transform At(Vec2 place, float scale = 1) { return Transform::Make(place, 0, {scale, scale}); }
    // By frame points: from the bottom left.
    static std::uint32_t ColorAt(const Picture& picture, int x, int y) {
        // Rows of a picture count from the top: in one of height 100, y = 0 is row 99.
        return picture.At(x, picture.height - 1 - y);
    }
};

} // namespace Purrfold
