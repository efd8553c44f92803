// A game without a window for tests to play: they step frames, move the clocks, tap and drag, and look at
// pictures.
//
//     PlayTest play;
//     Object& button = Service<Templates>().Instantiate("Common/Button", &play.OpenCanvas());
//     play.Tap(button);
#pragma once

#include "engine/base/GameContext.h"
#include "engine/draw/Pages.h"
#include "engine/platform/AppWindow.h"
#include "engine/platform/Input.h"
#include "engine/scene/Stage.h"

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

namespace Purrfold {

class PlayTest {
public:
    explicit PlayTest(Vec2 frameSize = {1280, 720}, float pixelsPerPoint = 1);
    ~PlayTest();

    GameContext context;
    Stage& stage;
    Scene& CurrentScene() { return stage.Current(); }
    // A canvas over the whole frame.
    Object& OpenCanvas(int sortingOrder = 0);
    // A camera that sees the usual part of the world.
    Object& OpenCamera();

    void Frame(double seconds = 1.0 / 60);
    void Frames(int count, double seconds = 1.0 / 60);
    // As many frames as fill this time. All clocks of the machine move along.
    void Play(double seconds);
    // Moves the device's clock alone.
    void MoveWallClock(double seconds);

    // By frame point, by object, or by an object's name or path. Each takes the frames that it needs.
    void Tap(Vec2 framePoint);
    void Tap(const Object& object) { Tap(PlaceOf(object)); }
    void Tap(std::string_view nameOrPath) { Tap(Need(nameOrPath)); }
    void TapWorld(Vec2 world) { Tap(ToFrame(world)); }
    void Drag(Vec2 from, Vec2 to, int frames = 6);
    void Drag(const Object& object, const Object& to) { Drag(PlaceOf(object), PlaceOf(to)); }
    void DragWorld(Vec2 from, Vec2 to, int frames = 6) { Drag(ToFrame(from), ToFrame(to), frames); }
    // Single steps, for what the above don't do. They are heard in the next frame.
    void Touch(PointerPhase phase, Vec2 framePoint, int id = 0);
    void Wheel(Vec2 framePoint, Vec2 steps);
    void Type(std::string text);
    void Press(Key key, bool control = false);

    Object* Find(std::string_view nameOrPath);
    Object& Need(std::string_view nameOrPath); // fails the test by an exception
    Vec2 PlaceOf(const Object& object) const;  // in the frame, of its middle
    Vec2 ToFrame(Vec2 world) const;

    // World and interface, as they are now.
    Picture TakePicture(Color background = Color::FromBytes(150, 205, 225));
    // Saved in "pictures" below the working folder; gives the path.
    std::filesystem::path SavePicture(const std::string& name);

private:
    std::unique_ptr<AppWindow> _window;
};

} // namespace Purrfold
