// The camera over a board: the player drags and zooms it, and others send it somewhere. It never loses the
// board.
#pragma once

#include "data/RewardOptions.h"
#include "engine/base/Signal.h"
#include "engine/draw/WorldCamera.h"
#include "engine/input/Pointers.h"
#include "engine/time/Task.h"

#include <functional>

namespace Purrfold {

class Board;
struct LevelData;

// By the interface, in frame points.
struct CoveredEdges {
    float left = 0, bottom = 0, right = 0, top = 0;
};

class WorldZoomDrag final : public Component {
public:
    void Init(const Board& board, const LevelData& level);
    void LookAsBefore(); // where the player left this board in this run; else as it opens

    // The player's finger on the ground; places and ways are frame points.
    void BeginPan();
    void Pan(Vec2 moved);
    void EndPan();
    bool StopGliding(); // whether it still went on after a pan
    // While something is held near the edge of the screen, the board drifts on below it.
    void DriftAt(Vec2 framePoint);

    // Smoothly onto a place. Refused while another movement runs, unless that one shall end; then its
    // `onComplete` is called at once.
    enum class OnTheWay { GiveWay, TakeOver };
    bool MoveCamera(Vec2 place, std::function<void()> onComplete = {}, OnTheWay others = OnTheWay::GiveWay);
    bool MoveCamera(CellCoords cell, std::function<void()> onComplete = {},
                    OnTheWay others = OnTheWay::GiveWay);
    // Whoever plays on, or looks around, wants to see his own place. So the view flies off by itself only
    // while he rests, and never from what is in view and waits for his tap.
    bool MayFlyOff(RealSeconds rest = RealSeconds{4.5}) const;
    std::optional<Vec2> WaitingInView() const;
    bool IsOnExcursion() const { return _home.has_value(); }
    std::function<std::vector<Vec2>()> waiting; // the places of all that does, such as clouds that can open
    // There, and home again once nothing waits there for a tap. Refused while another movement runs.
    bool MakeExcursion(Vec2 place);
    // Shows the player a place that is out of view, and comes back. It waits until it may; by then there may
    // be nothing to see any more.
    void Glance(Vec2 place, std::function<bool()> isThere = {}, std::function<void()> onSeen = {});
    void StandStill(); // where it is now: the ground stays below the thing in his hand
    // By a part of the way to the closest look, 0 to 1.
    void ZoomInCamera(float part, std::function<void()> onComplete = {});
    void ShowAll(); // steps back until the whole board is in view
    void ShakeCamera(float seconds, float strength);
    void FollowObject(Object& object);
    void StopFollowingObject();
    bool IsFollowing(const Object& object) const { return _followed.Get() == &object; }

    float Size() const { return _size; }
    Rect BoardArea() const { return _board; }
    Rect FreeView() const; // what can be seen of the board between all that covers it
    // What the interface covers at the edges, in frame points: the board can be moved out from below it.
    void SetCoveredEdges(float left, float bottom, float right, float top);

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

    static constexpr float MAX_ZOOM = 1.9f; // the smallest orthographic size
    static constexpr float INDENT = 0.7f;   // around the board
    static constexpr float MOVE_SECONDS = 2;
    static constexpr float ZOOM_SECONDS = 2;
    static constexpr float EDGE_DRAG_SPEED = 1.1f; // screen heights a second, at the very edge
    static constexpr float EDGE_DRAG_BOUNDARY = 0.08f;

private:
    struct Movement {
        Vec2 from, to;
        float time = 0;
        std::function<void()> onComplete;
    };
    struct Zoom {
        float from, to, time = 0;
        std::function<void()> onComplete;
    };

    void OnGesture(const Gesture& gesture);
    void FrameOpening();
    Rect LimitsFor(float size) const; // of the camera's own place
    Vec2 Inside(Vec2 place) const;
    float WidestSize() const;
    float PointsPerUnit() const;
    void Halt() { _speed = _panned = {}; }
    void EndMovement();
    void EndExcursion();
    static constexpr GameSeconds timeToTap{4}; // at the end of an excursion
    void GoHome(GameSeconds wait = timeToTap);
    void Place();

    WorldCamera* _camera = nullptr;
    const LevelData* _level = nullptr;
    Rect _board;
    CoveredEdges _covered;
    bool _isEnabled = false;
    // Until somebody moves it: the land that can be played on, and the middle of the level.
    struct Opening {
        Rect land;
        Vec2 middle;
    };
    std::optional<Opening> _opening;
    Connection _look;          // that waits for the next rest
    Connection _return;        // from an excursion
    std::optional<Vec2> _home; // where it began
    RealSeconds _arrival{0};

    Vec2 _place, _speed; // without the shaking
    float _size = 4, _wantedSize = 4;
    Vec2 _anchor, _anchorOnScreen; // this place of the world stays below this point while it zooms
    bool _isHeld = false;
    Vec2 _panned; // by the hand, since the last frame
    Vec2 _drift;
    std::optional<Movement> _movement;
    std::optional<Zoom> _zoom;
    Ref<Object> _followed;
    float _shaking = 0, _shakeSeconds = 1, _shakeStrength = 0;
};

} // namespace Purrfold
