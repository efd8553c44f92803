// On a machine without a graphics device only what changed is painted anew, over land that is kept.
#include "StoredCamp.h"
#include "board/view/WorldZoomDrag.h"
#include "engine/draw/FramePainter.h"
#include "engine/draw/KeptPicture.h"
#include "engine/draw/SoftwareCanvas.h"
#include "engine/draw/WorldView.h"
#include "engine/input/Pointers.h"
#include "engine/platform/Screen.h"
#include "engine/ui/Interface.h"
#include "ui/Doors.h"

namespace Purrfold {

namespace {

// Holds two ways to the same picture: kept carries its pixels from frame to frame, while Watch
// paints the last frame afresh to compare.
struct PaintedGame : StoredCamp {
    FramePainter painter{Service<Pages>()};
    KeptPicture kept;

    explicit PaintedGame(const std::string& board)
        : StoredCamp("07") {
        Start(board);
        CloseWindows();
    }
    // The interface goes over the world, so the order matters. Screen size and density are read
    // each time because the test changes them on the way.
    void Paint() {
        const Screen& screen = Service<Screen>();
        painter.Begin(screen.size, screen.pixelsPerPoint, {0.3f, 0.8f, 0.9f, 1});
        Service<WorldView>().Paint(painter);
        Service<Interface>().Paint(painter);
        kept.Paint(painter.Frame(), Service<Pages>());
    }
    // As it is seen: some frames after each other, of which each is painted onto the last.
    void Watch(const std::string& what, int frames = 8) {
        for (int i = 0; i < frames; ++i) {
            Frame(1.0 / 30);
            Paint();
        }
        // Compared once, after the last frame: a mistake that a later frame paints over goes
        // unseen, which is why the panning steps are watched one at a time.
        Picture whole;
        FillPicture(painter.Frame(), Service<Pages>(), whole);
        EXPECT_TRUE(kept.Pixels().pixels == whole.pixels) << what;
    }
};

} // namespace

TEST(Painting, StepByStepTheGameLooksAsIfPaintedWhole) {
    for (const char* board : {"Camp", "Map", "event_snow"}) {
        SCOPED_TRACE(board);
        PaintedGame game(board);
        game.Watch("at rest", 30);
        // Null in a scene without this camera; there a finger drags instead.
        auto* camera = game.CurrentScene().FindComponent<WorldZoomDrag>();
        const Vec2 middle = Service<Screen>().size / 2;
        camera ? camera->BeginPan() : game.Touch(PointerPhase::Down, middle);
        // Pan takes the distance of one step, Touch the place reached so far, hence the factor:
        // the fifth move is at 156.5 points left of the middle. The broken step also lands between
        // whole pixels.
        for (int i = 1; i < 6; ++i) {
            camera ? camera->Pan({-31.3f, 7})
                   : game.Touch(PointerPhase::Move, middle + Vec2{-31.3f, 7} * float(i));
            game.Watch("being moved", 1);
        }
        camera ? camera->EndPan() : game.Touch(PointerPhase::Up, middle);
        game.Watch("it glides on");
        for (const float step : {1.1f, 0.8f}) {
            Service<Pointers>().gesture(Gesture{middle, {}, step});
            game.Watch("zoomed");
        }
        for (const auto* door : {&Service<Doors>().settings, &Service<Doors>().collection}) {
            (*door)();
            game.Watch("a window opens", 30);
            // Without an open window the pictures would agree and prove nothing.
            ASSERT_FALSE(Service<IWindowManager>().GetWindows().empty());
            game.CloseWindows();
            game.Watch("it has closed");
        }
        Service<Screen>().Set({1000, 640}, 1);
        game.Watch("smaller");
        // The size in points stays and only the density changes: 1000 by 640 becomes 1500 by 960
        // pixels.
        Service<Screen>().Set({1000, 640}, 1.5f);
        game.Watch("on a denser display");
        game.kept.Forget();
        // With nothing kept, a single frame has to fill the whole picture.
        game.Watch("uncovered", 1);
    }
}

} // namespace Purrfold
