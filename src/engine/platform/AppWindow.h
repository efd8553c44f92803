// The window that the game is seen in and played through. Without a display it draws into memory instead.
//
//     while (!window->IsClosing()) {
//         stage.Frame(window->NextFrame());
//         Painter& painter = window->Begin(sky);
//         ...
//         window->Show();
//     }
#pragma once

#include "engine/base/Math.h"
#include "engine/draw/KeptPicture.h"
#include "engine/platform/Input.h"
#include "engine/time/Clocks.h"

#include <chrono>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct SDL_Rect;
struct SDL_Window;
union SDL_Event;

namespace Purrfold {

class DeviceCanvas;

class AppWindow {
public:
    struct Options {
        std::string title = "Purrfold";
        std::optional<Vec2> size; // points; without one a visible window grows with its display
        float pixelsPerPoint = 1; // of a hidden one; a visible window asks the system
        bool isHidden = false;    // draws into memory only; each frame is due at once and lasts 1/60 s
    };
    // Always gives a window: a hidden one, with a line in the log, when there is no display.
    explicit AppWindow(const Options& options);
    ~AppWindow();
    AppWindow(const AppWindow&) = delete;
    AppWindow& operator=(const AppWindow&) = delete;

    // Waits until the next frame is due, reads what the player did since the last one, tells how long it
    // took.
    RealSeconds NextFrame();

    Painter& Begin(Color background);
    void Show();
    // What was painted since the last Begin, as it is seen.
    Picture Capture();

    bool IsClosing() const { return _isClosing; }
    bool IsHidden() const { return !_window; }
    bool IsMinimised() const; // by the player: he sees nothing of it

private:
    void OpenOnScreen(const Options& options);
    void MeasureScreen();
    void ReadInput();
    void Translate(const SDL_Event& event, std::vector<InputEvent>& events);
    void TranslateFinger(const SDL_Event& event, std::vector<InputEvent>& events);
    Vec2 ToFrame(float x, float y) const;
    SDL_Rect PlaceOfFrame() const;

    SDL_Window* _window = nullptr;
    float _border = 0; // above and below the frame, in points
    std::unique_ptr<DeviceCanvas> _device;
    FramePainter _painter;
    KeptPicture _picture;               // without a device
    std::vector<std::int64_t> _fingers; // those that touch; the place is the pointer's number
    std::chrono::steady_clock::time_point _lastFrame;
    bool _keepsPace;
    bool _isShortcut = false; // the last key event
    bool _isClosing = false;
};

// Text that the player copies and pastes.
std::string ClipboardText();
void SetClipboardText(const std::string& text);

} // namespace Purrfold
