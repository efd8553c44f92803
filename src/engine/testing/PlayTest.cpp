/*
 * Runs the game frame by frame under a test's control, with a hidden window to paint in. Input is
 * queued in Input::events, handled by the next Frame and then cleared, so an event lasts for one
 * frame. Touch just queues, while the other gestures run the frames they need. Object places are
 * turned into frame points by PlaceOf, and pictures are painted on request from the present state.
 */
#include "engine/testing/PlayTest.h"

#include "engine/draw/Drawing.h"
#include "engine/draw/WorldCamera.h"
#include "engine/draw/WorldView.h"
#include "engine/input/Pointers.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"

#include <stdexcept>

namespace Purrfold {

PlayTest::PlayTest(Vec2 frameSize, float pixelsPerPoint)
    : stage(Service<Stage>()) {
    // A fixed start keeps results from depending on the day a test runs.
    Service<Clocks>().SetWall({1'700'000'000'000});
    Service<Pages>().SetReadsAhead(false);
    StartDrawing();
    _window = std::make_unique<AppWindow>(
        AppWindow::Options{.size = frameSize, .pixelsPerPoint = pixelsPerPoint, .isHidden = true});
    Service<Pointers>();
}
PlayTest::~PlayTest() = default;

Object& PlayTest::OpenCanvas(int sortingOrder) {
    Object& canvas = CurrentScene().AddObject("Canvas");
    canvas.Add<Canvas>().SetSortingOrder(sortingOrder);
    return canvas;
}
Object& PlayTest::OpenCamera() {
    Object& camera = CurrentScene().AddObject("Camera");
    camera.Add<WorldCamera>();
    return camera;
}

void PlayTest::Frame(double seconds) {
    stage.Frame({seconds});
    Service<Input>().events.clear();
}
void PlayTest::Frames(int count, double seconds) {
    for (; count > 0; --count)
        Frame(seconds);
}
void PlayTest::Play(double seconds) {
    constexpr double step = 1.0 / 60;
    // The last frame is shortened to fit: 0.04 seconds gives two full steps and one of about
    // 0.0067. The small tolerance keeps rounding left over from the subtractions from adding
    // another frame.
    for (; seconds > 1e-9; seconds -= step)
        Frame(std::min(step, seconds));
}
void PlayTest::MoveWallClock(double seconds) {
    Clocks& clocks = Service<Clocks>();
    // Rounded to whole milliseconds; negative seconds move the clock back.
    clocks.SetWall({clocks.Wall().unixMilliseconds + std::int64_t(std::llround(seconds * 1000))});
}

void PlayTest::Touch(PointerPhase phase, Vec2 framePoint, int id) {
    Input& input = Service<Input>();
    input.pointer = framePoint;
    input.events.emplace_back(PointerEvent{phase, id, framePoint});
}
void PlayTest::Wheel(Vec2 framePoint, Vec2 steps) {
    Service<Input>().events.emplace_back(WheelEvent{framePoint, steps});
    Frame();
}
void PlayTest::Type(std::string text) {
    Service<Input>().events.emplace_back(TextEvent{std::move(text)});
    Frame();
}
void PlayTest::Press(Key key, bool control) {
    Service<Input>().events.emplace_back(KeyEvent{.key = key, .control = control});
    Frame();
}

void PlayTest::Tap(Vec2 framePoint) {
    // Down and Up get a frame each, so the press is handled before the release arrives.
    Touch(PointerPhase::Down, framePoint);
    Frame();
    Touch(PointerPhase::Up, framePoint);
    Frame();
}
void PlayTest::Drag(Vec2 from, Vec2 to, int frames) {
    Touch(PointerPhase::Down, from);
    Frame();
    for (int i = 1; i <= frames; ++i) {
        // Counting from 1 lets the last move land exactly on the target: from 0 to 60 in 6 frames
        // gives 10, 20 and so on to 60. With 0 frames there is no move and no division.
        Touch(PointerPhase::Move, Lerp(from, to, float(i) / float(frames)));
        Frame();
    }
    Touch(PointerPhase::Up, to);
    Frame();
}

Object* PlayTest::Find(std::string_view nameOrPath) {
    // The current scene goes first, so its object wins over one of the same name in the lasting
    // scene.
    for (Scene* scene : {&stage.Current(), &stage.Lasting()}) {
        if (Object* found = scene->FindByPath(nameOrPath)) return found;
        const auto slash = nameOrPath.find('/');
        // If the full path fails, the first part is looked up by name and the rest below it, so a
        // path needn't start at a root.
        Object* found = scene->FindByName(nameOrPath.substr(0, slash));
        if (found && slash != std::string_view::npos) found = found->Child(nameOrPath.substr(slash + 1));
        if (found) return found;
    }
    return nullptr;
}
Object& PlayTest::Need(std::string_view nameOrPath) {
    if (Object* found = Find(nameOrPath)) return *found;
    throw std::runtime_error("[PlayTest] there is no object \"" + std::string(nameOrPath) + "\"");
}

Vec2 PlayTest::PlaceOf(const Object& object) const {
    // Layout changes may still be waiting for a frame, and the place would then be out of date.
    Service<Interface>().ArrangeChanged();
    const Area* area = object.Find<Area>();
    const Vec2 place = object.WorldTransform().Apply(area ? area->Local().Center() : Vec2{});
    // Areas under a canvas are already in frame coordinates. Everything else is in the world and
    // needs a camera, or ToFrame throws.
    return area && object.FindInParents<Canvas>() ? place : ToFrame(place);
}
Vec2 PlayTest::ToFrame(Vec2 world) const {
    const WorldCamera* camera = Service<WorldView>().MainCamera();
    if (!camera) throw std::runtime_error("[PlayTest] the world has no camera");
    return camera->WorldToScreen(world);
}

Picture PlayTest::TakePicture(Color background) {
    Painter& painter = _window->Begin(background);
    // The world is painted first so that the interface lies over it. No frame is run, so no time
    // passes.
    Service<WorldView>().Paint(painter);
    Service<Interface>().Paint(painter);
    return _window->Capture();
}
std::filesystem::path PlayTest::SavePicture(const std::string& name) {
    const std::filesystem::path file = std::filesystem::current_path() / "pictures" / (name + ".png");
    std::filesystem::create_directories(file.parent_path());
    if (!TakePicture().Save(file.string()))
        throw std::runtime_error("[PlayTest] cannot write " + file.string());
    return file;
}

} // namespace Purrfold
