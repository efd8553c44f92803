// Moves its own object: to a place at some speed or in some time, or to and fro without end. One movement at
// a time; the next one takes the place of the last, wherever that has come to.
//
//     moveable.SmoothMoveOverSeconds(bed, 0.5f, {.callback = [this] { Sleep(); }});
//     moveable.SmoothShuttle(low, high, 2, Moves::Anchored);
#pragma once

#include "engine/scene/Object.h"

#include <functional>
#include <memory>
#include <optional>

namespace Purrfold {

// What of the object moves. Anchored is the place of an interface object.
enum class Moves { World, Local, Anchored, Scale };

// Names one movement of a Moveable.
using MoveHandle = unsigned;

struct MoveOptions {
    Moves what = Moves::World;
    std::function<void()> callback{};  // told when the movement ends by itself
    std::function<bool()> condition{}; // asked before each step; false ends the movement where it is
};

class Moveable final : public Component {
public:
    // These take their first step inside the call, and may end there. Each gives the movement that runs when
    // it returns: one that its callback started, if that was so. The first one stops within range of its end.
    MoveHandle MoveOverSpeed(Vec2 end, float speed, float range = 0, MoveOptions options = {});
    MoveHandle MoveOverSeconds(Vec2 end, float seconds, MoveOptions options = {});
    MoveHandle SmoothMoveOverSeconds(Vec2 end, float seconds, MoveOptions options = {});

    // Without end, a round in so many seconds: half the way and back; the gesture of a double tap; one way
    // only, with a rest before it starts again.
    MoveHandle SmoothShuttle(Vec2 start, Vec2 end, float seconds, Moves what = Moves::World);
    MoveHandle SmoothDoubleShuttle(Vec2 start, Vec2 end, float seconds, Moves what = Moves::World);
    MoveHandle OneSideShuttle(Vec2 start, Vec2 end, float seconds, float wait, Moves what = Moves::World);

    void StopMovingRoutine() { _movement = nullptr; }
    void Stop(MoveHandle movement); // unless another one runs by now
    bool IsMoving() const { return bool(_movement); }

    // Remembers a home and moves to and fro from there. Does nothing while its object is hidden or gone.
    class SmoothShuttler {
    public:
        bool Check() const { return _moveable && _moveable->Owner().IsActive(); }
        void StartAtPosition(Vec2 position, Vec2 end, float prepareSeconds, float seconds);
        void Start(Vec2 end, float seconds);    // home is where it is now
        void Continue(Vec2 end, float seconds); // home stays
        void Stop();
        void Return(); // home, at once

    private:
        friend class Moveable;
        explicit SmoothShuttler(Moveable& moveable)
            : _moveable(moveable)
            , _startPosition(moveable.Owner().WorldPosition()) {}
        SmoothShuttler(const SmoothShuttler&) = delete;
        void StartShuttle(Vec2 end, float seconds);

        Ref<Moveable> _moveable;
        Vec2 _startPosition;
        std::optional<MoveHandle> _shuttle;
    };
    SmoothShuttler& GetSmoothShuttler();

    void OnDisabled() override { StopMovingRoutine(); }
    // "OnDragBeginMessage": the player takes it in hand. Ends whatever runs while this component is active.
    bool OnMessage(std::string_view name, const void* value) override;

private:
    // Moves a place on by one frame; false when this was the last step.
    using Step = std::function<bool(Vec2& place, float frameTime)>;
    struct Movement {
        MoveOptions options;
        Step step;
        Connection frames;
    };
    MoveHandle Begin(MoveOptions options, Step step);
    // Along a path that depends on the time alone.
    MoveHandle Follow(MoveOptions options, std::function<Vec2(float elapsed)> path);
    MoveHandle MoveInTime(Vec2 end, float seconds, MoveOptions options, float (*curve)(float));
    void TakeStep();
    Vec2 Place(Moves what) const;
    void SetPlace(Moves what, Vec2 place);

    std::shared_ptr<Movement> _movement;
    MoveHandle _latest = 0;
    std::unique_ptr<SmoothShuttler> _shuttler;
};

} // namespace Purrfold
