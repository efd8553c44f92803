/*
 * Keeps the camera's centre (_place) and half its visible height (_size) over a board and applies
 * both in Place. OnCreated finds the camera and must come before Init, which measures the board
 * and frames it. After that pans, gestures, flights, zooms and followed objects change the two
 * values, and OnUpdate advances what is under way. _opening stands until the view is moved and
 * lets the first framing be repeated when the screen or its covered edges change; _home marks an
 * excursion that still has to return. OnDestroyed keeps the look by level for LookAsBefore.
 */
#include "board/view/WorldZoomDrag.h"

#include "board/World.h"
#include "board/view/BoardSpace.h"
#include "data/catalogue/LevelData.h"
#include "engine/input/HandRest.h"
#include "engine/motion/Ease.h"
#include "engine/platform/Screen.h"
#include "engine/time/Clocks.h"
#include "engine/time/Scheduler.h"
#include "framework/motion/MathExtension.h"
#include "framework/windows/WindowManager.h"

namespace Purrfold {

namespace {

constexpr GameSeconds lookAround{1}; // before an excursion
constexpr RealSeconds thinking{10};  // over his next move: an excursion waits for longer

// Around the middles of cells.
class LandBox {
public:
    void Add(CellCoords cell) {
        const Vec2 place = PlaceOf(cell);
        _min = {std::min(_min.x, place.x), std::min(_min.y, place.y)};
        _max = {std::max(_max.x, place.x), std::max(_max.y, place.y)};
    }
    bool IsEmpty() const { return _min.x > _max.x; }
    Rect Area() const {
        // With no cells the corners are still inverted, so a unit square around the origin stands
        // in and later sizes stay sensible.
        if (IsEmpty()) return {-0.5f, -0.5f, 1, 1};
        return {_min.x - 0.5f, _min.y - 0.5f, _max.x - _min.x + 1, _max.y - _min.y + 1};
    }

private:
    // Inverted from the start: the first cell added sets both corners, and until then IsEmpty
    // holds.
    Vec2 _min{1e6f, 1e6f}, _max{-1e6f, -1e6f};
};

// The open land that hangs together around the one nearest to the middle.
Rect PlayableLand(const Board& board, CellCoords middle) {
    // A flood fill: reached is both the queue and the result, and grows while the loop walks it.
    // Cells that touch only at a corner don't count as connected.
    std::vector<CellCoords> open;
    for (const CellCoords cell : board.Cells())
        if (board.IsActive(cell)) open.push_back(cell);
    LandBox land;
    if (open.empty()) return land.Area();
    std::vector<CellCoords> reached{*std::ranges::min_element(
        open, {}, [&](CellCoords cell) { return Distance(PlaceOf(cell), PlaceOf(middle)); })};
    std::vector<bool> isReached(std::size_t(board.ColumnCount()) * std::size_t(board.RowCount()));
    for (std::size_t next = 0; next < reached.size(); ++next) {
        const CellCoords cell = reached[next];
        land.Add(cell);
        for (const CellCoords near : {CellCoords{cell.X + 1, cell.Y}, CellCoords{cell.X - 1, cell.Y},
                                      CellCoords{cell.X, cell.Y + 1}, CellCoords{cell.X, cell.Y - 1}}) {
            if (!board.IsCell(near) || !board.IsActive(near)) continue;
            // This is a proxy into vector<bool>, not a copy, so setting it below marks the cell.
            // The first cell is not marked and may be queued once more, which leaves the box
            // unchanged.
            auto known = isReached[std::size_t(near.X * board.RowCount() + near.Y)];
            if (!known) reached.push_back(near);
            known = true;
        }
    }
    return land.Area();
}

} // namespace

namespace {
struct LastLooks {
    struct Look {
        Vec2 place;
        float size;
        CoveredEdges covered; // decide how far it may go
    };
    std::map<const LevelData*, Look> byLevel;
};
} // namespace

void WorldZoomDrag::LookAsBefore() {
    const auto& looks = Service<LastLooks>().byLevel;
    const auto found = looks.find(_level);
    if (found == looks.end() || !_isEnabled) return;
    // Otherwise the next change of the screen or of the covered edges would frame the opening
    // again over the restored look.
    _opening.reset();
    const auto& [place, size, covered] = found->second;
    // Must come before the size and the place, because WidestSize and Inside both reckon with the
    // covered edges.
    _covered = covered; // as it will be again
    _size = _wantedSize = std::clamp(size, MAX_ZOOM, WidestSize());
    _place = Inside(place);
    Place();
}

void WorldZoomDrag::OnDestroyed() {
    // While _opening stands nobody has moved the view, so nothing is stored and the next visit is
    // framed anew.
    if (!_level || !_isEnabled || _opening) return;
    // Not halfway to somewhere else.
    const Vec2 place = _home ? *_home : _movement ? _movement->to : _place;
    Service<LastLooks>().byLevel[_level] = {place, _wantedSize, _covered};
}

void WorldZoomDrag::OnCreated() {
    Service<HandRest>(); // it watches from now on
    _arrival = Service<Clocks>().Real();
    _camera = &Need<WorldCamera>();
    Life() += Service<Pointers>().gesture.Connect([this](const Gesture& gesture) { OnGesture(gesture); });
    Life() += Service<Screen>().changed.Connect([this] {
        // A draggable board keeps its zoom unless the new screen allows less; any other is fitted
        // to the screen again.
        _size = _wantedSize = _isEnabled ? std::min(_wantedSize, WidestSize()) : WidestSize();
        _place = Inside(_place);
        FrameOpening();
    });
}

void WorldZoomDrag::Init(const Board& board, const LevelData& level) {
    _level = &level;
    // Around the land that there is: a table may be larger.
    LandBox land;
    for (const CellCoords cell : board.Cells())
        land.Add(cell);
    constexpr float wall = 0.45f; // is seen below the front row
    _board = land.Area();
    _board.y -= wall;
    _board.height += wall;
    _isEnabled = level.Draggable;
    // The order matters: WidestSize needs _board, and Inside needs both _board and the size.
    _size = _wantedSize = WidestSize();
    _place = Inside(PlaceOf(level.Center));
    if (_isEnabled) _opening = {PlayableLand(board, level.Center), PlaceOf(level.Center)};
    FrameOpening();
    Place();
}

// The land to play on, between what covers the edges of the screen.
void WorldZoomDrag::FrameOpening() {
    if (!_opening) return;
    // A small island is seen whole.
    constexpr float wholeIsland = 5.6f;
    if (WidestSize() <= wholeIsland) {
        _size = _wantedSize = WidestSize();
        _place = Inside(_opening->middle);
        return;
    }
    const Vec2 screen = Service<Screen>().size;
    // So is one that fits below the counters; at the lower edge only the corners are covered by now.
    constexpr float smallest = 7.3f;
    const float lower = _covered.bottom / 4, room = std::max(1.f, screen.y - _covered.top - lower);
    const float width = std::max(1.f, screen.x - _covered.left - _covered.right);
    // Board units per free screen point, by the tighter side, times half the screen. A board 10
    // high with 800 of 1000 points free needs 10 / 800 * 500 = 6.25, and is shown whole.
    const float whole = std::max(_board.height / room, _board.width / width) * screen.y / 2;
    if (whole <= smallest) {
        _size = _wantedSize = whole;
        // The size must be set by now, as PointsPerUnit depends on it. If more is covered above
        // than below, the camera moves up and the board sinks into the free part.
        _place = Inside(_board.Center() + Vec2{0, (_covered.top - lower) / 2 / PointsPerUnit()});
        return;
    }
    const float bottom = _covered.bottom / 2; // the panel there is folded away by now
    const Vec2 free{std::max(1.f, screen.x - _covered.left - _covered.right),
                    std::max(1.f, screen.y - bottom - _covered.top)};
    // With some of what is still asleep around it: there the next moves lead.
    constexpr float around = 2.6f, closest = 4.2f, widest = 5.4f;
    const auto& [land, middle] = *_opening;
    // Land 6 high with 800 of 1000 points free gives (6 + 2.6) / 800 * 500 = 5.375, just inside
    // the bounds; larger land is cut off at 5.4 and seen in part.
    const float needed = std::max((land.height + around) / free.y, (land.width + around) / free.x);
    _size = _wantedSize = std::min(WidestSize(), std::clamp(needed * screen.y / 2, closest, widest));

    const float units = 1 / PointsPerUnit();
    // Too long a land is seen around the middle.
    const auto axis = [](float start, float length, float seen, float wanted) {
        // Land of length 10 with 6 in sight lets the centre move 2 either way; if it fits, the
        // wanted middle is ignored and the land is centred.
        const float room = (length - seen) / 2, centre = start + length / 2;
        return room <= 0 ? centre : std::clamp(wanted, centre - room, centre + room);
    };
    _place = Inside(Vec2{axis(land.x, land.width, free.x * units, middle.x),
                         axis(land.y, land.height, free.y * units, middle.y)} +
                    Vec2{_covered.right - _covered.left, _covered.top - bottom} * (units / 2));
}

float WorldZoomDrag::PointsPerUnit() const {
    return Service<Screen>().size.y / (2 * _size);
}

// The whole board and its surroundings are in view.
float WorldZoomDrag::WidestSize() const {
    const Vec2 screen = Service<Screen>().size;
    // Covered edges take away from the height: 200 of 1000 points leave 0.8, so the size grows by
    // a quarter. The lower bound of 0.3 keeps large panels from pushing it without limit.
    const float free = std::max(0.3f, 1 - (_covered.top + _covered.bottom) / std::max(1.f, screen.y));
    return std::max(MAX_ZOOM, std::max((_board.height / 2 + INDENT) / free,
                                       (_board.width / 2 + INDENT) / std::max(0.1f, _camera->Aspect())));
}

// The range in which the camera's centre may lie at this size. Covered edges widen it, so that
// land at the board's rim can be moved out from under them; where the board fits, the range
// shrinks to a single point.
Rect WorldZoomDrag::LimitsFor(float size) const {
    const float units = 2 * size / std::max(1.f, Service<Screen>().size.y);
    const float halfWidth = size * _camera->Aspect();
    const auto axis = [](float min, float max, float lowHalf, float highHalf, float& start, float& length) {
        const float low = min - INDENT + lowHalf, high = max + INDENT - highHalf;
        // Where everything fits it stays in the middle.
        start = low < high ? low : (low + high) / 2;
        length = std::max(0.f, high - low);
    };
    Rect limits;
    axis(_board.x, _board.Right(), halfWidth - _covered.left * units, halfWidth - _covered.right * units,
         limits.x, limits.width);
    axis(_board.y, _board.Top(), size - _covered.bottom * units, size - _covered.top * units, limits.y,
         limits.height);
    return limits;
}
Vec2 WorldZoomDrag::Inside(Vec2 place) const {
    const Rect limits = LimitsFor(_size);
    return {std::clamp(place.x, limits.x, limits.Right()), std::clamp(place.y, limits.y, limits.Top())};
}

void WorldZoomDrag::SetCoveredEdges(float left, float bottom, float right, float top) {
    // Stored first, since the sizes and limits below are worked out from it.
    _covered = {left, bottom, right, top};
    // Nobody can move such a board out from below it.
    if (!_isEnabled && !_zoom) _size = _wantedSize = WidestSize();
    _place = Inside(_place);
    FrameOpening();
    Place();
}

// ---- The player

void WorldZoomDrag::BeginPan() {
    if (_movement) return; // it can't be held, and still comes home from an excursion
    Halt();
    _opening.reset();
    EndExcursion();
    StopFollowingObject();
    _isHeld = _isEnabled;
}
void WorldZoomDrag::Pan(Vec2 moved) {
    if (!_isHeld) return;
    // The camera goes against the hand, so that the land stays under the finger.
    const Vec2 way = moved * (-1 / PointsPerUnit()), outside = _place - Inside(_place);
    // Beyond the limits it follows ever more slowly.
    const auto resisted = [](float step, float out) {
        // One unit outside, a further step outward shrinks to a quarter; a step back towards the
        // board keeps its full length.
        return step * out > 0 ? step / (1 + 3 * std::abs(out)) : step;
    };
    const Vec2 step{resisted(way.x, outside.x), resisted(way.y, outside.y)};
    _place += step;
    // Summed up here and turned into a speed once a frame by OnUpdate.
    _panned += step;
}
void WorldZoomDrag::EndPan() {
    _isHeld = false;
}
bool WorldZoomDrag::StopGliding() {
    constexpr float hardlyMoves = 60; // frame points a second: what passes this slowly can be tapped
    // Measured before Halt, because the answer is about the motion that the touch has stopped. In
    // points, so that it means the same at every zoom.
    const float speed = _speed.Length() * PointsPerUnit();
    Halt();
    return speed > hardlyMoves;
}

void WorldZoomDrag::OnGesture(const Gesture& gesture) {
    if (!IsActive() || !_isEnabled || _movement || _zoom) return;
    Halt();
    _opening.reset();
    EndExcursion();
    StopFollowingObject();
    _place -= gesture.moved / PointsPerUnit();
    _anchorOnScreen = gesture.center;
    // The spot of the board between the fingers, taken after the shift above. OnUpdate holds it at
    // the same point of the screen while the size approaches _wantedSize.
    _anchor = _place + (gesture.center - Service<Screen>().size / 2) / PointsPerUnit();
    // Spreading the fingers to a zoom of 2 halves the size. MAX_ZOOM is the smallest size, not the
    // largest.
    _wantedSize = std::clamp(_wantedSize / gesture.zoom, MAX_ZOOM, WidestSize());
}

void WorldZoomDrag::DriftAt(Vec2 point) {
    if (!_isEnabled) return;
    _opening.reset();
    const Vec2 screen = Service<Screen>().size;
    const auto share = [](float at, float size) {
        // The share grows from 0 at the inner border of the edge zone to 1 at the screen's edge,
        // negative on the low side; halfway into the zone it is 0.5.
        const float edge = size * EDGE_DRAG_BOUNDARY;
        return at < edge          ? -std::min(1.f, (edge - at) / edge)
               : at > size - edge ? std::min(1.f, (at - size + edge) / edge)
                                  : 0.f;
    };
    // Scaled by the visible height, so it crosses the screen equally fast at every zoom. OnUpdate
    // uses it up in one frame, so the caller has to repeat the call while the drift should last.
    _drift = Vec2{share(point.x, screen.x), share(point.y, screen.y)} * (EDGE_DRAG_SPEED * 2 * _size);
    if (_drift != Vec2{}) EndExcursion();
}

// ---- Others

void WorldZoomDrag::EndMovement() {
    if (!_movement) return;
    // The callback is taken out and the movement cleared before it runs, so that it can start a
    // new movement without losing it to the reset.
    const auto onComplete = std::move(_movement->onComplete);
    _movement.reset();
    if (onComplete) onComplete();
}
bool WorldZoomDrag::MoveCamera(Vec2 place, std::function<void()> onComplete, OnTheWay others) {
    if (_movement && others == OnTheWay::GiveWay) return false;
    // An earlier movement is ended where it is, and its callback runs before the new one is set
    // up.
    EndMovement();
    StopFollowingObject();
    _opening.reset();
    // This also forgets _home, so excursions have to set it again after calling here.
    EndExcursion();
    _isHeld = false;
    Halt();
    _movement = Movement{_place, Inside(place), 0, std::move(onComplete)};
    return true;
}
bool WorldZoomDrag::MoveCamera(CellCoords cell, std::function<void()> onComplete, OnTheWay others) {
    return MoveCamera(PlaceOf(cell), std::move(onComplete), others);
}
Rect WorldZoomDrag::FreeView() const {
    const Rect seen = _camera->VisibleArea();
    const float units = 1 / PointsPerUnit();
    return {seen.x + _covered.left * units, seen.y + _covered.bottom * units,
            seen.width - (_covered.left + _covered.right) * units,
            seen.height - (_covered.bottom + _covered.top) * units};
}
std::optional<Vec2> WorldZoomDrag::WaitingInView() const {
    const Rect view = FreeView();
    if (waiting)
        for (const Vec2 place : waiting())
            if (view.Contains(place)) return place;
    return std::nullopt;
}
bool WorldZoomDrag::MayFlyOff(RealSeconds rest) const {
    const World* world = World::Find();
    if (world && !world->IsStarted()) return false; // he reads what the board is about
    const auto* windows = GameContext::Current().Find<IWindowManager>();
    if (windows && !windows->GetWindows().empty()) return false; // which may tell of what he sees
    // Who has just come takes his first look.
    constexpr RealSeconds firstLook{12};
    const RealSeconds here = Service<Clocks>().Real() - _arrival;
    // Both the time since arrival and the rest of the hand must be long enough. While the opening
    // view stands, 12 seconds count instead of what the caller asks. Something waiting in view
    // forbids a flight in any case.
    return std::min(here, Service<HandRest>().Lasts()) >= (_opening ? firstLook : rest) && !WaitingInView();
}
bool WorldZoomDrag::MakeExcursion(Vec2 place) {
    const Vec2 home = _home.value_or(_place); // several places one after the other are one excursion
    if (!MoveCamera(place, [this] { GoHome(); })) return false;
    // Set after the call, which clears it. The callback comes when the movement ends, so GoHome
    // finds it.
    _home = home;
    return true;
}
void WorldZoomDrag::Glance(Vec2 place, std::function<bool()> isThere, std::function<void()> onSeen) {
    _look = Service<Scheduler>().After(lookAround, [=, this] {
        // Asked before each look; once it says no, the glance ends without onSeen.
        if (isThere && !isThere()) return;
        const Rect seen = FreeView();
        constexpr float margin = 0.5f;
        const bool isInView = place.x > seen.x + margin && place.x < seen.Right() - margin &&
                              place.y > seen.y + margin && place.y < seen.Top() - margin;
        // A place counts as seen when it lies half a unit within the free view while no movement
        // is running, so merely flying past it isn't enough.
        if (isInView && !_movement) {
            if (onSeen) onSeen();
            return;
        }
        if (!isInView && !_isHeld && MayFlyOff(thinking)) MakeExcursion(place);
        Glance(place, isThere, onSeen); // until it was seen: he may have stopped the flight
    });
}
void WorldZoomDrag::EndExcursion() {
    // Both go together, because the scheduled return reads _home without checking it.
    _return = {};
    _home.reset();
}
void WorldZoomDrag::GoHome(GameSeconds wait) {
    if (!_home) return;
    _return = Service<Scheduler>().After(wait, [this] {
        constexpr GameSeconds often{0.25};
        // Tries again every quarter second until the player has rested long enough.
        if (!MayFlyOff(RealSeconds{timeToTap.value})) return GoHome(often);
        const Vec2 home = *_home;
        const auto arrive = [this, home] {
            // A movement's callback also runs when it is cut short. Then the camera is still away
            // from home and the return is scheduled anew.
            if (Distance(_place, Inside(home)) > 0.01f) return GoHome(); // he has stopped it on its way
            _home.reset();
        };
        MoveCamera(home, arrive, OnTheWay::TakeOver);
        // MoveCamera has just cleared it; without this a stopped return could not be resumed.
        _home = home;
    });
}
void WorldZoomDrag::StandStill() {
    // Runs the callback of a movement under way, so a stopped excursion still plans its return.
    EndMovement();
    StopFollowingObject();
}
void WorldZoomDrag::ZoomInCamera(float part, std::function<void()> onComplete) {
    // Part 0 keeps the present size, 1 goes to MAX_ZOOM and 0.5 halfway there.
    const float to = MAX_ZOOM + (_size - MAX_ZOOM) * (1 - std::clamp(part, 0.f, 1.f));
    _zoom = Zoom{_size, to, 0, std::move(onComplete)};
}
void WorldZoomDrag::ShowAll() {
    const float widest = WidestSize();
    if (_size >= widest) return;
    // Its target is replaced just below: MoveCamera limits it for the present size, while the
    // flight must end in the middle of the limits for the widest one. TakeOver guarantees that a
    // movement exists to be changed.
    MoveCamera(_place, {}, OnTheWay::TakeOver);
    const Rect middle = LimitsFor(widest);
    _movement->to = middle.Center();
    _zoom = Zoom{_size, widest, 0, {}};
}
void WorldZoomDrag::ShakeCamera(float seconds, float strength) {
    if (_movement || !_isEnabled) return;
    _shaking = _shakeSeconds = seconds;
    _shakeStrength = strength;
}
void WorldZoomDrag::FollowObject(Object& object) {
    EndMovement();
    EndExcursion();
    _followed = object;
}
void WorldZoomDrag::StopFollowingObject() {
    _followed = nullptr;
}

// The size comes first, since limits and points per unit depend on it. Then one thing moves the
// place: a movement goes before a followed object, that before the hand, and gliding comes last.
// Drift is added afterwards, and Place applies the result.
void WorldZoomDrag::OnUpdate() {
    const float delta = Service<Clocks>().GameDelta();
    if (_zoom) {
        _zoom->time += delta;
        const float time = std::min(1.f, _zoom->time / ZOOM_SECONDS);
        // _wantedSize goes along, or the branch below would pull the size back once the zoom is
        // over.
        _size = _wantedSize = Lerp(_zoom->from, _zoom->to, Eased(Ease::SmoothStep, time));
        if (time >= 1) {
            const auto onComplete = std::move(_zoom->onComplete);
            _zoom.reset();
            if (onComplete) onComplete();
        }
    } else if (_size != _wantedSize) {
        // The exponential makes the pace independent of the frame rate: at 60 frames a second
        // about 23 percent of what is left is covered in each.
        _size = FastApproximately(_size, _wantedSize, 0.002f)
                    ? _wantedSize
                    : Lerp(_size, _wantedSize, 1 - std::exp(-delta * 16));
        _place = _anchor - (_anchorOnScreen - Service<Screen>().size / 2) / PointsPerUnit();
    }

    // A quick mouse tells of many steps in one frame: together they are the hand's speed.
    const Vec2 panned = std::exchange(_panned, {});
    // Blending in 40 percent evens out jerky input, and counting a frame as at least 1/120 second
    // keeps a very short one from giving a huge speed.
    if (panned != Vec2{}) _speed = Lerp(_speed, panned / std::max(1 / 120.f, delta), 0.4f);
    if (_movement) {
        _movement->time += delta;
        const float time = std::min(1.f, _movement->time / MOVE_SECONDS);
        _place = Lerp(_movement->from, _movement->to, Eased(Ease::SmoothStep, time));
        if (time >= 1) EndMovement();
    } else if (_followed) {
        _place = Lerp(_place, _followed->WorldPosition(), 1 - std::exp(-delta * 5));
    } else if (_isHeld) {
        // A hand at rest throws nothing.
        if (panned == Vec2{}) _speed *= std::exp(-delta * 15);
    } else {
        // The speed fades by a factor of e every fifth of a second, so a throw at 10 units a
        // second glides about 2 units.
        _place += _speed * delta;
        _speed *= std::exp(-delta * 5);
        if (_speed.LengthSquared() < 1e-4f) _speed = {};
        // Back from where the finger had pulled it.
        const Vec2 inside = Inside(_place);
        if (inside != _place) {
            // Outside the limits the throw is braked much harder, so that it doesn't work against
            // the pull back.
            _speed *= std::exp(-delta * 18);
            _place =
                Distance(inside, _place) < 0.002f ? inside : Lerp(_place, inside, 1 - std::exp(-delta * 12));
        }
    }
    if (_drift != Vec2{}) _place = Inside(_place + std::exchange(_drift, {}) * delta);
    _shaking = std::max(0.f, _shaking - delta);
    Place();
}

void WorldZoomDrag::Place() {
    Vec2 shake;
    if (_shaking > 0) {
        // Fades evenly to nothing as the time runs out. The shake is added to the camera's
        // position below and never to _place, so it leaves no shift behind.
        const float power = _shakeStrength * _shaking / _shakeSeconds;
        shake = {power * std::sin(_shaking * 71), power * std::sin(_shaking * 93 + 1)};
    }
    if (_camera->OrthographicSize() != _size) _camera->SetOrthographicSize(_size);
    if (const Vec2 place = _place + shake; Owner().Position() != place) Owner().SetPosition(place);
}

} // namespace Purrfold
