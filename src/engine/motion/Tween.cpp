/*
 * Makes tweens, strings them into sequences and plays them once a frame. A Tween is a light
 * handle: its copies share one TweenState, so the settings are const and yet reach the playing
 * movement. Make enters the state in the Tweens service, whose Run moves it by the clock until it
 * completes or is killed. A tween put into a Sequence leaves that list and is held by the
 * sequence's state instead.
 */
#include "engine/motion/Tween.h"

#include "engine/motion/TweenState.h"
#include "engine/scene/Stage.h"

namespace Purrfold {

namespace {

// The names let KillOf find the tween; the connection ends it with the owner's life. Calls add up,
// so a tween can have several owners and ends with the first that goes.
void Own(TweenState& state, const std::shared_ptr<TweenState>& link, TweenOwner owner) {
    for (const void* name : owner.names)
        if (name) state.owners.push_back(name);
    *owner.life += Connection(link);
}

} // namespace

Tween Tween::Make(TweenOwner owner, float seconds, std::function<void(float)> show) {
    const auto state = std::make_shared<TweenState>();
    state->show = std::move(show);
    state->duration = std::max(0.f, seconds);
    state->startedAt = state->Now();
    Own(*state, state, owner);
    // The list holds the state as well, so a tween plays on when nobody keeps the returned handle.
    Service<Tweens>()._playing.push_back(state);
    return Tween(state);
}

const Tween& Tween::With(Purrfold::Ease ease) const {
    if (_state) _state->ease = ease;
    return *this;
}
const Tween& Tween::With(Curve curve) const {
    if (_state) _state->curve = std::move(curve);
    return *this;
}
const Tween& Tween::Delay(float seconds) const {
    if (_state) _state->delay = seconds; // below 0 it begins so far into its way
    return *this;
}
const Tween& Tween::Loops(int count, Loop kind) const {
    if (!_state) return *this;
    _state->loops = count < 0 ? Endless : std::max(1, count);
    _state->loopKind = kind;
    return *this;
}
const Tween& Tween::Unscaled() const {
    if (!_state) return *this;
    // The flag decides which clock Now() reads, so the start must be taken again after it;
    // otherwise times of two clocks would be subtracted.
    _state->unscaled = true;
    _state->startedAt = _state->Now();
    return *this;
}
const Tween& Tween::Id(std::string id) const {
    if (_state) _state->id = std::move(id);
    return *this;
}
const Tween& Tween::AlsoEndsWith(TweenOwner owner) const {
    if (_state) Own(*_state, _state, owner);
    return *this;
}
const Tween& Tween::OnStart(std::function<void()> callback) const {
    if (_state) _state->onStart = std::move(callback);
    return *this;
}
const Tween& Tween::OnUpdate(std::function<void()> callback) const {
    if (_state) _state->onUpdate = std::move(callback);
    return *this;
}
const Tween& Tween::OnComplete(std::function<void()> callback) const {
    if (_state) _state->onComplete = std::move(callback);
    return *this;
}
const Tween& Tween::OnKill(std::function<void()> callback) const {
    if (_state) _state->onKill = std::move(callback);
    return *this;
}

const Tween& Tween::Pause() const {
    if (_state) _state->paused = true;
    return *this;
}
const Tween& Tween::Play() const {
    // Moves the start so that the pause does not count: stopped at 0.4 and resumed at clock 10, it
    // began at 9.6. A tween that is not paused keeps its start.
    if (_state && std::exchange(_state->paused, false)) _state->startedAt = _state->Now() - _state->time;
    return *this;
}
void Tween::Kill(Completing completing) const {
    // The copy keeps the state alive even if a callback of this end destroys the handle.
    if (const auto state = _state) state->Kill(completing);
}
bool Tween::IsPlaying() const {
    return _state && !_state->ended;
}
float Tween::Duration() const {
    return _state ? float(_state->Total()) : 0;
}

TaskSource<TweenEnd> Tween::Ending() const {
    // Nothing is left to wait for, so the source is complete already; it says Killed whichever way
    // the tween ended.
    if (!_state || _state->ended) {
        TaskSource<TweenEnd> over;
        over.Complete(TweenEnd::Killed);
        return over;
    }
    if (!_state->ending) _state->ending.emplace();
    return *_state->ending;
}

// Starts with no length and nothing to show; the parts stretch it, and they have to be added
// before its first frame.
Sequence::Sequence(TweenOwner owner)
    : Tween(Make(owner, 0, nullptr)) {}

const Sequence& Sequence::Insert(float atSeconds, const Tween& tween) const {
    // Sequence may not reach the protected state of a plain Tween, so a copy of a derived type
    // hands it out.
    struct Inside : Tween {
        explicit Inside(const Tween& t)
            : Tween(t) {}
        const std::shared_ptr<TweenState>& State() const { return _state; }
    };
    const auto part = Inside(tween).State();
    if (!part || part->ended) return *this;
    // From here Run no longer moves it by its own clock, and killing by owner or id passes it
    // over: the sequence alone drives it.
    part->nested = true;
    _state->parts.push_back({atSeconds, part, nullptr});
    // A plain Insert sets this too, so a Join after it starts with the inserted tween. Appending
    // 0.3 seconds and joining 0.5 starts both at 0; the next Append starts at 0.5.
    _state->lastAppended = atSeconds;
    _state->duration = std::max(_state->duration, _state->parts.back().End());
    return *this;
}
const Sequence& Sequence::Append(const Tween& tween) const {
    return Insert(float(_state->duration), tween);
}
const Sequence& Sequence::Join(const Tween& tween) const {
    return Insert(float(_state->lastAppended), tween);
}
const Sequence& Sequence::Interval(float seconds) const {
    // A Join after an interval starts with the pause, not behind it.
    _state->lastAppended = _state->duration;
    _state->duration += seconds;
    return *this;
}
const Sequence& Sequence::CallAt(float atSeconds, std::function<void()> callback) const {
    // `lastAppended` stays, so a Join after a callback still goes with the tween before it.
    _state->parts.push_back({atSeconds, nullptr, std::move(callback)});
    _state->duration = std::max(_state->duration, double(atSeconds));
    return *this;
}
const Sequence& Sequence::Call(std::function<void()> callback) const {
    return CallAt(float(_state->duration), std::move(callback));
}

Tweens::Tweens()
    : _frames(Service<Stage>().tweens.Connect([this] { Run(); })) {}

Tweens::~Tweens() {
    for (const auto& state : _playing) {
        state->ended = true;
        state->Forget();
    }
}

void Tweens::Run() {
    const std::size_t count = _playing.size(); // those made meanwhile begin with the next frame
    for (std::size_t i = 0; i < count; ++i) {
        // A copy, not a reference: callbacks may make tweens, and the growing list would move its
        // elements.
        const auto state = _playing[i];
        if (state->ended || state->nested || state->paused) continue;
        // Ten frames of a tenth add up to a little less than a second.
        constexpr double rounding = 1e-6;
        state->GoTo(state->Now() - state->startedAt + rounding);
        // A callback within GoTo may have killed it already, and it must not end twice.
        if (!state->ended && state->time >= state->Total()) state->End(TweenEnd::Completed);
    }
    // Forget waits until the list is whole again, so what it sets off can use the list. Nested
    // tweens are dropped without it, as their sequence still needs them.
    std::vector<std::shared_ptr<TweenState>> over;
    std::erase_if(_playing, [&](const auto& state) {
        if (state->ended) over.push_back(state);
        return state->ended || state->nested;
    });
    for (const auto& state : over)
        state->Forget();
}

void Tweens::KillOf(const void* owner, Completing completing) {
    // Goes through a copy because Kill runs callbacks that may add tweens; those added this way
    // are spared.
    for (const auto& state : std::vector(_playing))
        if (!state->nested &&
            std::find(state->owners.begin(), state->owners.end(), owner) != state->owners.end())
            state->Kill(completing);
}

void Tweens::Kill(std::string_view id, Completing completing) {
    for (const auto& state : std::vector(_playing))
        if (!state->nested && !state->ended && state->id == id) state->Kill(completing);
}

Object& Settled(Object& object) {
    // Completing puts each value at its goal, where a bare kill would leave it halfway and the
    // next swing would take that for home. It reaches other tweens of the object too: a running
    // Move jumps to its end.
    Service<Tweens>().Kill(object, Completing::Yes);
    return object;
}

} // namespace Purrfold
