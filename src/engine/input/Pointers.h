// Brings touches to the components that they are meant for: the interface first, then the world.
#pragma once

#include "engine/base/Signal.h"
#include "engine/input/Touch.h"
#include "engine/platform/Input.h"
#include "engine/time/Clocks.h"

#include <vector>

namespace Purrfold {

// Two fingers on the world, or the wheel above it.
struct Gesture {
    Vec2 center;
    Vec2 moved;     // of the centre, frame points
    float zoom = 1; // above 1: things shall grow
};

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };

struct TouchRecord {
    int id;
    TouchPhase phase;
    Vec2 position, moved; // over the whole frame
};

class Pointers {
public:
    Pointers();

    // Of the pickers the highest order is asked first.
    Connection AddPicker(WorldPicker& picker, int order = 0);
    // What a press at this frame point would meet.
    Object* At(Vec2 framePoint, const Object* butNotBelow = nullptr);
    bool IsOverInterface(Vec2 framePoint) const;

    // Locked: presses that are under way are cancelled, new ones are not heard.
    void SetLocked(bool locked) { _isLocked = locked; }
    bool IsLocked() const { return _isLocked; }

    // The last tap has spent something: a second one at its place is a slip.
    void EndTap() { _lastTap.hasSpent = true; }

    // All touches of this frame, for those who look for themselves.
    const std::vector<TouchRecord>& Touches() const { return _records; }

    Signal<const Touch&> pressed; // wherever it is; before the object hears of it
    Signal<const Gesture&> gesture;

    static constexpr float DragStartsAfter = 12; // frame points
    // What a first tap brings answers no second one before. What it only uncovers is older: a double tap
    // passes.
    static constexpr RealSeconds SlipPause{0.75}, DoubleTap{0.25};

private:
    struct Press {
        Touch touch;
        Ref<Object> up, click, drag;
        bool isDragging = false, isOnWorld = false, isPinching = false;
    };
    struct Tap {
        Vec2 place;
        RealSeconds moment{-1000};
        Ref<Object> target, behind; // what hears of it; and what would, were the target's canvas not there
        bool isOnWorld = false, hasSpent = false;
    };
    struct Picker final : Link {
        Picker(WorldPicker& p, int o)
            : picker(&p)
            , order(o) {}
        WorldPicker* picker;
        int order;
    };

    void Run();
    void Record(const PointerEvent& event);
    void Down(const PointerEvent& event);
    void Move(Press& press, Vec2 position);
    void Up(const PointerEvent& event);
    void Cancel(Press& press);
    void BeginDrag(Press& press, Vec2 position);
    void LeavePressed(Press& press);
    bool IsSlip(const Press& press) const;
    static bool StopsGliding(Object* target);
    void Wheel(const WheelEvent& event);
    bool StartsPinch(const Press& a, const Press& b) const;
    std::ptrdiff_t CountPinching() const;
    void Pinch(Press& moving, Vec2 position);
    Press* Find(int id);

    std::vector<std::shared_ptr<Press>> _presses;
    std::vector<std::shared_ptr<Picker>> _pickers;
    std::vector<TouchRecord> _records;
    Tap _lastTap;
    bool _isLocked = false;
    Connection _frames;
};

} // namespace Purrfold
