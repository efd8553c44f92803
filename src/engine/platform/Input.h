// What the player did since the last frame, as plain data. The window fills it before the frame runs; tests
// write into it as they like. Places are frame points, counted from the bottom left.
#pragma once

#include "engine/base/Math.h"

#include <algorithm>
#include <string>
#include <variant>
#include <vector>

namespace Purrfold {

enum class PointerPhase { Down, Move, Up, Cancelled };

struct PointerEvent {
    static constexpr int Mouse = 0; // fingers count from 1
    PointerPhase phase;
    int id = Mouse;
    Vec2 position;
};

struct WheelEvent {
    Vec2 position;
    Vec2 steps; // up and to the right are positive
};

enum class Key {
    Other,
    Escape,
    Enter,
    Space,
    Tab,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    PageUp,
    PageDown,
    A,
    C,
    D,
    F,
    M,
    S,
    V,
    X,
    Y,
    Z,
    F1,
    F2,
    F3,
    F12
};

struct KeyEvent {
    Key key = Key::Other;
    bool isDown = true;
    bool isRepeat = false;
    bool control = false; // or the command key
    bool shift = false;
};

struct TextEvent {
    std::string text;         // UTF-8
    bool isComposing = false; // still being put together, as Korean syllables are
};

struct FocusEvent {
    bool hasFocus;
};

struct QuitEvent {};

using InputEvent = std::variant<PointerEvent, WheelEvent, KeyEvent, TextEvent, FocusEvent, QuitEvent>;

struct Input {
    std::vector<InputEvent> events; // of this frame, in order
    Vec2 pointer;                   // where the mouse, or the last finger, is
    bool hasTouch = false;          // the device has a touch screen

    // In this frame. Whoever hears of a key first may take it, so that nobody else does.
    bool WasPressed(Key key) const {
        return std::any_of(events.begin(), events.end(), [&](const InputEvent& event) {
            const auto* one = std::get_if<KeyEvent>(&event);
            return one && one->key == key && one->isDown && !one->isRepeat;
        });
    }
    void Take(Key key) {
        std::erase_if(events, [&](const InputEvent& event) {
            const auto* one = std::get_if<KeyEvent>(&event);
            return one && one->key == key;
        });
    }
};

} // namespace Purrfold
