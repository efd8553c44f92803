/*
 * Runs each movement as a step function that turns the present place and the frame's duration into
 * a new place. The public calls build such a step and hand it to Begin, which takes the first step
 * at once and the others frame by frame. TakeStep writes the place and tells the callback at the
 * end. The shuttler keeps a movement's number, so that it stops no other.
 */
#include "framework/motion/Moveable.h"

#include "engine/scene/Stage.h"
#include "engine/ui/Area.h"

namespace Purrfold {

namespace {

Vec2 Between(Vec2 from, Vec2 to, float t) {
    return Lerp(from, to, std::clamp(t, 0.f, 1.f));
}

// How far into its present round something is, from 0 to 1.
float Round(float elapsed, float seconds) {
    // Elapsed 5 with 2 seconds a round gives 0.5. Zero seconds stay at the round's start without
    // dividing.
    return seconds > 0 ? std::fmod(elapsed / seconds, 1.f) : 0;
}

} // namespace

MoveHandle Moveable::Begin(MoveOptions options, Step step) {
    ++_latest;
    _movement = std::make_shared<Movement>(Movement{std::move(options), std::move(step), {}});
    const auto begun = _movement;
    TakeStep();
    // The first step may have ended this movement, or its callback may have started another; then
    // there are no frames to connect.
    if (_movement == begun) begun->frames = Service<Stage>().everyFrame.Connect([this] { TakeStep(); });
    return _latest;
}

void Moveable::TakeStep() {
    // Held here: what it calls may start another movement, or destroy this component.
    const auto movement = _movement;
    const MoveOptions& options = movement->options;
    Vec2 place = Place(options.what);
    bool goesOn = movement->step(place, Service<Clocks>().GameDelta());
    if (goesOn && options.condition) {
        goesOn = options.condition();
        // The condition itself stopped this movement or started another, which must not be
        // disturbed by an outdated place or callback.
        if (_movement != movement) return;
        // Discards the step already worked out, so that the object stays where it is.
        if (!goesOn) place = Place(options.what);
    }
    SetPlace(options.what, place);
    if (goesOn) return;
    // Cleared before the callback, or a movement started there would be wiped out.
    _movement = nullptr;
    movement->frames.Disconnect();
    if (options.callback) options.callback();
}

MoveHandle Moveable::MoveOverSpeed(Vec2 end, float speed, float range, MoveOptions options) {
    return Begin(std::move(options), [=](Vec2& place, float frameTime) {
        const float left = Distance(place, end), step = speed * frameTime;
        if (left <= range) return false;
        // With 10 left and a step of 2 it goes a fifth of the way. A step of 10 or more lands on
        // the end instead of passing it, and the step after that ends the movement.
        place = left <= step ? end : place + (end - place) * (step / left);
        return true;
    });
}

MoveHandle Moveable::MoveInTime(Vec2 end, float seconds, MoveOptions options, float (*curve)(float)) {
    const Vec2 start = Place(options.what);
    return Begin(std::move(options), [=, elapsed = 0.f](Vec2& place, float frameTime) mutable {
        // With 0.5 seconds and frames of 0.2, steps use 0, 0.2 and 0.4, then 0.6 sets the exact
        // end. Zero seconds land there in the first step, without dividing.
        const bool goesOn = elapsed < seconds;
        place = goesOn ? Lerp(start, end, curve(elapsed / seconds)) : end;
        elapsed += frameTime;
        return goesOn;
    });
}
MoveHandle Moveable::MoveOverSeconds(Vec2 end, float seconds, MoveOptions options) {
    return MoveInTime(end, seconds, std::move(options), [](float t) { return t; });
}
MoveHandle Moveable::SmoothMoveOverSeconds(Vec2 end, float seconds, MoveOptions options) {
    return MoveInTime(end, seconds, std::move(options), [](float t) { return t * t * (3 - 2 * t); });
}

MoveHandle Moveable::Follow(MoveOptions options, std::function<Vec2(float)> path) {
    return Begin(std::move(options),
                 [path = std::move(path), elapsed = 0.f](Vec2& place, float frameTime) mutable {
                     place = path(elapsed);
                     elapsed += frameTime;
                     return true;
                 });
}
MoveHandle Moveable::SmoothShuttle(Vec2 start, Vec2 end, float seconds, Moves what) {
    return Follow({.what = what}, [=](float elapsed) {
        const float t = Round(elapsed, seconds);
        return Lerp(start, end, t < 0.5f ? t : 1 - t);
    });
}
MoveHandle Moveable::SmoothDoubleShuttle(Vec2 start, Vec2 end, float seconds, Moves what) {
    return Follow({.what = what}, [=, middle = (start + end) / 2](float elapsed) {
        // In a round of 1 second it is at the end at 0.1, in the middle at 0.2, at the end again
        // at 0.3, then takes 0.7 to return.
        const float t = Round(elapsed, seconds);
        if (t <= 0.1f) return Between(start, end, t / 0.1f);
        if (t <= 0.2f) return Between(end, middle, (t - 0.1f) / 0.1f);
        if (t <= 0.3f) return Between(middle, end, (t - 0.2f) / 0.1f);
        return Between(end, start, (t - 0.3f) / 0.7f);
    });
}
MoveHandle Moveable::OneSideShuttle(Vec2 start, Vec2 end, float seconds, float wait, Moves what) {
    return Follow({.what = what}, [=](float elapsed) {
        // With 2 seconds and a wait of 1, elapsed 4 is 1 second into the second round, so halfway.
        // From 2 to 3 it rests at the start.
        const float inRound = Round(elapsed, seconds + wait) * (seconds + wait);
        return inRound < seconds ? Lerp(start, end, inRound / seconds) : start;
    });
}

void Moveable::Stop(MoveHandle movement) {
    // The number of a movement that was replaced is no longer the latest and stops nothing.
    if (movement == _latest) StopMovingRoutine();
}

bool Moveable::OnMessage(std::string_view name, const void*) {
    if (name != "OnDragBeginMessage") return false;
    StopMovingRoutine();
    ActiveLife().Clear();
    return true;
}

Vec2 Moveable::Place(Moves what) const {
    switch (what) {
    case Moves::World:
        return Owner().WorldPosition();
    case Moves::Local:
        return Owner().Position();
    case Moves::Anchored:
        return Need<Area>().AnchoredPosition();
    case Moves::Scale:
        return Owner().Scale();
    }
    return {};
}

void Moveable::SetPlace(Moves what, Vec2 place) {
    switch (what) {
    case Moves::World:
        return Owner().SetWorldPosition(place);
    case Moves::Local:
        return Owner().SetPosition(place);
    case Moves::Anchored:
        return Need<Area>().SetAnchoredPosition(place);
    case Moves::Scale:
        return Owner().SetScale(place);
    }
}

Moveable::SmoothShuttler& Moveable::GetSmoothShuttler() {
    if (!_shuttler) _shuttler.reset(new SmoothShuttler(*this));
    return *_shuttler;
}

void Moveable::SmoothShuttler::StartAtPosition(Vec2 position, Vec2 end, float prepareSeconds, float seconds) {
    if (!Check()) return;
    // With zero prepareSeconds the callback runs Start inside this call. The number returned is
    // then already the shuttle's, so this assignment does not overwrite it with an older one.
    _shuttle = _moveable->SmoothMoveOverSeconds(position, prepareSeconds,
                                                {.callback = [this, end, seconds] { Start(end, seconds); }});
}

void Moveable::SmoothShuttler::Start(Vec2 end, float seconds) {
    if (!Check()) return;
    _startPosition = _moveable->Owner().WorldPosition();
    StartShuttle(end, seconds);
}

void Moveable::SmoothShuttler::StartShuttle(Vec2 end, float seconds) {
    _shuttle = _moveable->SmoothShuttle(_moveable->Owner().WorldPosition(), end, seconds);
}

void Moveable::SmoothShuttler::Continue(Vec2 end, float seconds) {
    if (!Check()) return;
    Stop();
    StartShuttle(end, seconds);
}

void Moveable::SmoothShuttler::Stop() {
    if (!Check() || !_shuttle) return;
    _moveable->Stop(*_shuttle);
    _shuttle.reset();
}

void Moveable::SmoothShuttler::Return() {
    if (!Check()) return;
    // Stopped first, or the shuttle's next frame would carry the object off from home again.
    Stop();
    _moveable->Owner().SetWorldPosition(_startPosition);
}

} // namespace Purrfold
