/*
 * Joins the game to SDL: opens the window, paces frames, turns SDL events into Input and puts the
 * painted frame on screen. A turn is NextFrame, which waits and then reads input, then Begin,
 * painting and Show. Sizes pass through the Screen service: MeasureScreen writes them, while
 * Begin, ToFrame and PlaceOfFrame read them, so a resize heard in ReadInput holds for the frame
 * painted next. Show and Capture draw with _device when there is one and by the processor
 * otherwise. A null _window means an unseen run, in which Show does nothing and Capture still
 * works.
 */
#include "engine/platform/AppWindow.h"

#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/draw/DeviceCanvas.h"
#include "engine/draw/SoftwareCanvas.h"
#include "engine/platform/Screen.h"
#include "engine/platform/Wishes.h"

#include <SDL.h>

#include <array>
#include <cmath>
#include <thread>
#include <utility>

namespace Purrfold {

namespace {

constexpr Vec2 usualSize{1280, 720};
// Marks a free place in _fingers.
constexpr std::int64_t noFinger = -1;

bool IsPressNext() {
    SDL_Event next;
    return SDL_PeepEvents(&next, 1, SDL_PEEKEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) == 1 &&
           (next.type == SDL_MOUSEBUTTONDOWN || next.type == SDL_FINGERDOWN);
}

// Shortcuts lie where other keyboards have them when a keyboard's own letters aren't Latin.
SDL_Keycode CodeOf(const SDL_Keysym& key) {
    // A Russian keyboard gives 1089 for the key in the place of C; that is above 127 and no
    // scancode, so the result is SDLK_a + 2, which is SDLK_c. A Latin layout keeps its own letter,
    // wherever it lies.
    const bool isOtherLetter = key.sym > 127 && !(key.sym & SDLK_SCANCODE_MASK);
    const bool hasLatinPlace = key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z;
    return isOtherLetter && hasLatinPlace ? SDLK_a + (key.scancode - SDL_SCANCODE_A) : key.sym;
}

Key KeyOf(SDL_Keycode code) {
    static constexpr std::array<std::pair<SDL_Keycode, Key>, 32> keys{{
        {SDLK_ESCAPE, Key::Escape}, {SDLK_RETURN, Key::Enter},  {SDLK_KP_ENTER, Key::Enter},
        {SDLK_SPACE, Key::Space},   {SDLK_TAB, Key::Tab},       {SDLK_BACKSPACE, Key::Backspace},
        {SDLK_DELETE, Key::Delete}, {SDLK_LEFT, Key::Left},     {SDLK_RIGHT, Key::Right},
        {SDLK_UP, Key::Up},         {SDLK_DOWN, Key::Down},     {SDLK_HOME, Key::Home},
        {SDLK_END, Key::End},       {SDLK_PAGEUP, Key::PageUp}, {SDLK_PAGEDOWN, Key::PageDown},
        {SDLK_a, Key::A},           {SDLK_c, Key::C},           {SDLK_d, Key::D},
        {SDLK_f, Key::F},           {SDLK_m, Key::M},           {SDLK_s, Key::S},
        {SDLK_v, Key::V},           {SDLK_x, Key::X},           {SDLK_y, Key::Y},
        {SDLK_z, Key::Z},           {SDLK_F1, Key::F1},         {SDLK_F2, Key::F2},
        {SDLK_F3, Key::F3},         {SDLK_F12, Key::F12},       {SDLK_AC_BACK, Key::Escape},
        {SDLK_KP_4, Key::Left},     {SDLK_KP_6, Key::Right},
    }};
    for (const auto& [known, key] : keys)
        if (known == code) return key;
    return Key::Other;
}

// Fits into what the display has free, below the window's own title bar.
Vec2 SizeOnDisplay(const std::optional<Vec2>& wanted) {
    constexpr int titleBar = 36;
    constexpr float share = 2.f / 3; // of the display's width
    Vec2 size = wanted.value_or(usualSize);
    SDL_Rect free;
    if (SDL_GetDisplayUsableBounds(0, &free) != 0 || free.w <= 0 || free.h <= titleBar) return size;
    const Vec2 room{float(free.w), float(free.h - titleBar)};
    // Only the usual size grows; a wanted one is merely cut to fit. With 2560 x 1440 free, room is
    // 2560 x 1404 and the factor min(1.33, 1.95), giving about 1707 x 960. With 1024 x 600 the
    // factor stays 1, and the cut below gives 1024 x 564.
    if (!wanted) size = size * std::max(1.f, std::min(room.x * share / size.x, room.y / size.y));
    return {std::min(size.x, room.x), std::min(size.y, room.y)};
}

} // namespace

// _keepsPace follows the option, not the outcome: a window that was wanted but couldn't be opened
// still runs at real speed. MeasureScreen isn't called then, so Screen gets its size from the
// options.
AppWindow::AppWindow(const Options& options)
    : _painter(Service<Pages>())
    , _lastFrame(std::chrono::steady_clock::now())
    , _keepsPace(!options.isHidden) {
    if (!options.isHidden) OpenOnScreen(options);
    if (_window)
        MeasureScreen();
    else
        Service<Screen>().Set(options.size.value_or(usualSize), options.pixelsPerPoint);
}

void AppWindow::OpenOnScreen(const Options& options) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); // a finger comes as a finger only
    SDL_SetHint(SDL_HINT_VIDEO_HIGHDPI_DISABLED, "0");
    const bool hasVideo = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    // Drivers that take a window but show it to nobody.
    const std::string_view driver = hasVideo ? SDL_GetCurrentVideoDriver() : "";
    if (!hasVideo || driver == "offscreen" || driver == "dummy" || driver == "evdev") {
        LogWarning("[AppWindow] there is no display: the game runs unseen");
        if (hasVideo) SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return;
    }
    const Vec2 size = SizeOnDisplay(options.size);
    _window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                               int(size.x), int(size.y), SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!_window) {
        LogWarning(std::string("[AppWindow] no window can be opened (") + SDL_GetError() +
                   "): the game runs unseen");
        // Balances the SDL_InitSubSystem above, because the destructor returns early without a
        // _window.
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return;
    }
    SDL_SetWindowMinimumSize(_window, 480, 270);
    _device = DeviceCanvas::Make(*_window);
    if (!_device) {
        // X11 takes the picture as it is, which is quicker. Wayland shows it only by way of a renderer.
        if (driver == "x11") SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
        LogInfo("[AppWindow] no graphics device: the processor draws");
    }
    Service<Input>().hasTouch = SDL_GetNumTouchDevices() > 0;
}

AppWindow::~AppWindow() {
    // The device was made from the window, so it goes before the window does.
    _device.reset();
    if (!_window) return;
    SDL_DestroyWindow(_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void AppWindow::MeasureScreen() {
    int width = 0, height = 0, pixelWidth = 0, pixelHeight = 0;
    SDL_GetWindowSize(_window, &width, &height);
    SDL_GetWindowSizeInPixels(_window, &pixelWidth, &pixelHeight);
    // What the processor draws, the display may enlarge.
    const SDL_Surface* surface = _device ? nullptr : SDL_GetWindowSurface(_window);
    if (surface) pixelWidth = surface->w;
    // Without a usable size the last measurement stands, and nothing is divided by zero.
    if (width <= 0 || height <= 0 || pixelWidth <= 0) return;
    // A window taller than wide shows a landscape picture between two strips of sea.
    constexpr float landscape = 9.f / 16;
    // A window of 720 x 1280 points gives seen = 405 and a border of floor(437.5) = 437; Screen
    // hears of 720 x 405. With 1440 pixels across, pixelsPerPoint is 2.
    const float seen = height > width ? std::round(float(width) * landscape) : float(height);
    _border = std::floor((float(height) - seen) / 2);
    Service<Screen>().Set({float(width), seen}, float(pixelWidth) / float(width));
}

RealSeconds AppWindow::NextFrame() {
    using Clock = std::chrono::steady_clock;
    const std::chrono::duration<double> frameTime{1.0 / Service<Screen>().framesPerSecond};
    // A display that refreshes at our pace does the waiting itself; the margin leaves it the last word.
    const auto due = _lastFrame + std::chrono::duration_cast<Clock::duration>(frameTime);
    const auto margin = std::chrono::milliseconds(_device ? 2 : 0);
    // At 60 frames per second with a device it sleeps until about 14.7 ms after the last frame. A
    // late frame doesn't wait, and the lost time isn't made up, as the next due time counts from
    // the actual one.
    if (_keepsPace && Clock::now() < due - margin) std::this_thread::sleep_until(due - margin);
    ReadInput();
    const auto now = Clock::now();
    // Measuring starts where the last measurement ended, so no time falls between frames. A window
    // hidden by option reports the fixed step instead, whatever the work took.
    const std::chrono::duration<double> passed = now - std::exchange(_lastFrame, now);
    return {_keepsPace ? passed.count() : frameTime.count()};
}

void AppWindow::ReadInput() {
    Input& input = Service<Input>();
    // Happens without a window, too, so events put in by hand last only if they come after
    // NextFrame.
    input.events.clear();
    if (IsWishedToEnd()) {
        _isClosing = true;
        input.events.emplace_back(QuitEvent{});
    }
    if (!_window) return;
    if (TakeWishToBeSeen()) {
        SDL_RestoreWindow(_window);
        SDL_RaiseWindow(_window);
    }
    // What was typed before a press belongs to the field that had the focus then: the press waits a frame.
    bool isTyped = false;
    // Only a press stops the loop early; keys and further text are still read. isTyped starts as
    // false again next frame, so the press that waited is then taken at once.
    for (SDL_Event event; !(isTyped && IsPressNext()) && SDL_PollEvent(&event);) {
        Translate(event, input.events);
        isTyped |= event.type == SDL_TEXTINPUT;
    }
    for (const InputEvent& told : input.events)
        if (const auto* pointer = std::get_if<PointerEvent>(&told)) input.pointer = pointer->position;
}

Vec2 AppWindow::ToFrame(float x, float y) const {
    // SDL counts y downwards from the window's top. With a border of 437 and a frame of 405, y =
    // 437 gives 405 and y = 842 gives 0; places in the strips fall outside 0 to 405.
    return {x, Service<Screen>().size.y - (y - _border)};
}

void AppWindow::Translate(const SDL_Event& event, std::vector<InputEvent>& events) {
    switch (event.type) {
    case SDL_QUIT:
        _isClosing = true;
        events.emplace_back(QuitEvent{});
        break;
    case SDL_WINDOWEVENT:
        switch (event.window.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
        case SDL_WINDOWEVENT_DISPLAY_CHANGED:
            MeasureScreen();
            break;
        case SDL_WINDOWEVENT_EXPOSED: // what lay behind another window is gone
            _picture.Forget();
            break;
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            events.emplace_back(FocusEvent{true});
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            events.emplace_back(FocusEvent{false});
            // Fingers that were down are forgotten: their later moves and lifts find no place and
            // are dropped in TranslateFinger.
            std::fill(_fingers.begin(), _fingers.end(), noFinger);
            break;
        default:
            break;
        }
        break;
    case SDL_RENDER_TARGETS_RESET:
    case SDL_RENDER_DEVICE_RESET:
        if (_device) _device->ForgetTextures();
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
        if (event.button.button != SDL_BUTTON_LEFT) break;
        const bool isDown = event.type == SDL_MOUSEBUTTONDOWN;
        // A drag goes on outside the window, and its end is heard.
        SDL_CaptureMouse(isDown ? SDL_TRUE : SDL_FALSE);
        events.emplace_back(PointerEvent{isDown ? PointerPhase::Down : PointerPhase::Up, PointerEvent::Mouse,
                                         ToFrame(float(event.button.x), float(event.button.y))});
        break;
    }
    case SDL_MOUSEMOTION:
        events.emplace_back(PointerEvent{PointerPhase::Move, PointerEvent::Mouse,
                                         ToFrame(float(event.motion.x), float(event.motion.y))});
        break;
    case SDL_MOUSEWHEEL: {
        // Undoes the system's reversed scrolling, so that up stays positive.
        const float sign = event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -1.f : 1.f;
        events.emplace_back(WheelEvent{ToFrame(float(event.wheel.mouseX), float(event.wheel.mouseY)),
                                       Vec2{event.wheel.preciseX, event.wheel.preciseY} * sign});
        break;
    }
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        TranslateFinger(event, events);
        break;
    case SDL_KEYDOWN:
    case SDL_KEYUP: {
        const SDL_Keysym& key = event.key.keysym;
        const bool isDown = event.type == SDL_KEYDOWN, isCommand = (key.mod & (KMOD_CTRL | KMOD_GUI)) != 0;
        events.emplace_back(KeyEvent{KeyOf(CodeOf(key)), isDown, event.key.repeat != 0, isCommand,
                                     (key.mod & KMOD_SHIFT) != 0});
        // Ctrl by itself may finish what is being composed, and that is text.
        const bool isModifier = key.scancode >= SDL_SCANCODE_LCTRL && key.scancode <= SDL_SCANCODE_RGUI;
        // Set anew by each key event, for the SDL_TEXTINPUT that follows a key press: after Ctrl+C
        // its letter is dropped, and the next plain key lets text through again.
        _isShortcut = isDown && isCommand && !isModifier;
        break;
    }
    case SDL_TEXTINPUT: // a shortcut on a keyboard of other letters brings its letter, too
        if (!_isShortcut) events.emplace_back(TextEvent{event.text.text, false});
        break;
    case SDL_TEXTEDITING:
        events.emplace_back(TextEvent{event.edit.text, true});
        break;
    default:
        break;
    }
}

void AppWindow::TranslateFinger(const SDL_Event& event, std::vector<InputEvent>& events) {
    Service<Input>().hasTouch = true;
    auto place = std::find(_fingers.begin(), _fingers.end(), event.tfinger.fingerId);
    if (place == _fingers.end()) {
        if (event.type != SDL_FINGERDOWN) return;
        // A finger takes the lowest free place and keeps it until it lifts. If 1 and 2 touch and 1
        // lifts, the next finger becomes 1 while the other stays 2.
        place = std::find(_fingers.begin(), _fingers.end(), noFinger);
        if (place == _fingers.end()) place = _fingers.insert(_fingers.end(), noFinger);
        *place = event.tfinger.fingerId;
    }
    const PointerPhase phase = event.type == SDL_FINGERDOWN ? PointerPhase::Down
                               : event.type == SDL_FINGERUP ? PointerPhase::Up
                                                            : PointerPhase::Move;
    const Vec2 size = Service<Screen>().size;
    // SDL gives fingers as 0 to 1 of the whole window, so the strips count towards the height: 0.5
    // of 405 + 2 * 437 is 639.5, which ToFrame turns into 202.5, the middle of the frame.
    events.emplace_back(
        PointerEvent{phase, 1 + int(place - _fingers.begin()),
                     ToFrame(event.tfinger.x * size.x, event.tfinger.y * (size.y + 2 * _border))});
    if (phase == PointerPhase::Up) *place = noFinger;
}

Painter& AppWindow::Begin(Color background) {
    const Screen& screen = Service<Screen>();
    _painter.Begin(screen.size, screen.pixelsPerPoint, background);
    return _painter;
}

// In pixels of the window.
SDL_Rect AppWindow::PlaceOfFrame() const {
    const FrameGeometry& frame = _painter.Frame();
    // A border of 437 points at 2 pixels per point starts the frame at y = 874.
    return {0, int(_border * Service<Screen>().pixelsPerPoint), frame.width, frame.height};
}

bool AppWindow::IsMinimised() const {
    return _window && (SDL_GetWindowFlags(_window) & SDL_WINDOW_MINIMIZED);
}

void AppWindow::Show() {
    if (!_window) return;
    if (_device) {
        const SDL_Rect place = PlaceOfFrame();
        // Set on each call, so that a window that turns from tall to wide gets its whole area
        // back.
        SDL_RenderSetViewport(SDL_GetRenderer(_window), _border > 0 ? &place : nullptr);
        _device->Fill(_painter.Frame(), Service<Pages>());
        _device->Show(_painter.Frame());
    } else {
        _picture.Show(*_window, PlaceOfFrame(), _painter.Frame(), Service<Pages>());
    }
}

Picture AppWindow::Capture() {
    if (_device) {
        _device->Fill(_painter.Frame(), Service<Pages>());
        return _device->Read(_painter.Frame());
    }
    // Needs no window, so an unseen run can be captured as well.
    Picture picture;
    FillPicture(_painter.Frame(), Service<Pages>(), picture);
    return picture;
}

std::string ClipboardText() {
    // SDL hands over memory that must go back through SDL_free, so the text is copied first.
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}
void SetClipboardText(const std::string& text) {
    SDL_SetClipboardText(text.c_str());
}

} // namespace Purrfold
