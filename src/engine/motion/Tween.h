// Tweens move a value over time. They play from the moment they are made, and end with what they move.
//
//     Tween::Scale(card, {1, 1}, 0.3f).With(Ease::OutBack).Delay(0.1f).OnComplete([&] { ShowTitle(); });
//     co_await Tween::Move(cat, bed, 2);
//
// Several in a row, or side by side:
//
//     Sequence(card).Append(Tween::Move(...)).Join(Tween::Rotate(...)).Interval(0.5f).Call([&] { ... });
#pragma once

#include "engine/motion/Ease.h"
#include "engine/scene/Object.h"
#include "engine/time/Task.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Purrfold {

enum class TweenEnd { Completed, Killed };
enum class Loop { Restart, Yoyo };
enum class Completing { No, Yes };
constexpr int Endless = -1;

struct TweenState;

// Whose end is the tween's end too, and by whom it can be found.
struct TweenOwner {
    TweenOwner(Object& object)
        : life(&object.Life())
        , names{&object, nullptr} {}
    TweenOwner(Component& component)
        : life(&component.Life())
        , names{&component, &component.Owner()} {}
    TweenOwner(Lifetime& lifetime)
        : life(&lifetime)
        , names{&lifetime, nullptr} {}
    Lifetime* life;
    const void* names[2];
};

class Tween {
public:
    Tween() = default; // moves nothing; every call on it does nothing

    // Any value: the start is read when the movement begins, after its delay.
    template <class T>
    static Tween To(TweenOwner owner, std::function<T()> get, std::function<void(T)> set, T to,
                    float seconds) {
        return Make(
            owner, seconds,
            [get = std::move(get), set = std::move(set), to, from = std::optional<T>()](float t) mutable {
                if (!from) from = get();
                set(t == 1 ? to : Lerp(*from, to, t));
            });
    }
    template <class T>
    static Tween Value(TweenOwner owner, T from, T to, float seconds, std::function<void(T)> set) {
        return Make(owner, seconds, [=](float t) { set(t == 1 ? to : Lerp(from, to, t)); });
    }
    // The bare movement: `show` gets the eased progress, 0 to 1.
    static Tween Make(TweenOwner owner, float seconds, std::function<void(float)> show);

    // Objects
    static Tween Move(Object& object, Vec2 to, float seconds);
    static Tween MoveWorld(Object& object, Vec2 to, float seconds);
    static Tween Scale(Object& object, Vec2 to, float seconds);
    static Tween Scale(Object& object, float to, float seconds) {
        return Scale(object, Vec2{to, to}, seconds);
    }
    static Tween Rotate(Object& object, float toDegrees, float seconds);
    // Hops to a place, in as many leaps as asked for.
    static Tween Jump(Object& object, Vec2 to, float height, int leaps, float seconds);
    // Through cubic curves: each takes two handles and the place where it ends.
    static Tween Path(Object& object, std::vector<Vec2> handlesAndEnds, float seconds);
    // Swings out and settles where it was. Elasticity 0 swings to one side only, 1 to both alike.
    static Tween PunchPosition(Object& object, Vec2 by, float seconds, int vibrato = 10,
                               float elasticity = 1);
    static Tween PunchScale(Object& object, Vec2 by, float seconds, int vibrato = 10, float elasticity = 1);
    static Tween PunchRotation(Object& object, float degrees, float seconds, int vibrato = 10,
                               float elasticity = 1);
    static Tween ShakePosition(Object& object, Vec2 strength, float seconds, int vibrato = 10);

    // Components that have such a setting: a tint, an opacity, a fill, an anchored position.
    template <class T> static Tween Color(T& component, Purrfold::Color to, float seconds) {
        return To<Purrfold::Color>(
            component, [&component] { return component.Tint(); },
            [&component](Purrfold::Color c) { component.SetTint(c); }, to, seconds);
    }
    template <class T> static Tween Fade(T& component, float to, float seconds) {
        const auto alpha = [&component]() -> float {
            if constexpr (requires { component.Alpha(); })
                return component.Alpha();
            else
                return component.Tint().a;
        };
        return To<float>(
            component, alpha, [&component](float a) { component.SetAlpha(a); }, to, seconds);
    }
    template <class T> static Tween Fill(T& component, float to, float seconds) {
        return To<float>(
            component, [&component] { return component.Fill(); },
            [&component](float f) { component.SetFill(f); }, to, seconds);
    }
    template <class T> static Tween MoveAnchored(T& area, Vec2 to, float seconds) {
        return To<Vec2>(
            area, [&area] { return area.AnchoredPosition(); },
            [&area](Vec2 p) { area.SetAnchoredPosition(p); }, to, seconds);
    }

    // How it plays; told before its first frame
    const Tween& With(Ease ease) const;
    const Tween& With(Curve curve) const;
    const Tween& Delay(float seconds) const;
    const Tween& Loops(int count, Loop kind = Loop::Restart) const;
    const Tween& Unscaled() const; // on real time: also while the game is paused
    const Tween& Id(std::string id) const;
    const Tween& AlsoEndsWith(TweenOwner owner) const;

    // Completed tweens are told so and then end; killed ones only end. Every end tells OnKill, last.
    const Tween& OnStart(std::function<void()> callback) const;
    const Tween& OnUpdate(std::function<void()> callback) const;
    const Tween& OnComplete(std::function<void()> callback) const;
    const Tween& OnKill(std::function<void()> callback) const;

    const Tween& Pause() const;
    const Tween& Play() const;
    void Kill(Completing completing = Completing::No) const;
    bool IsPlaying() const; // not ended; also while it waits or pauses
    float Duration() const; // with delay and loops

    // In a task: tells how it ended. A kill resumes the task too.
    auto operator co_await() const { return Ending().operator co_await(); }

protected:
    explicit Tween(std::shared_ptr<TweenState> state)
        : _state(std::move(state)) {}
    TaskSource<TweenEnd> Ending() const;

    std::shared_ptr<TweenState> _state;
};

// Tweens and callbacks on one line of time; played as one.
class Sequence : public Tween {
public:
    explicit Sequence(TweenOwner owner);

    const Sequence& Append(const Tween& tween) const; // after everything so far
    const Sequence& Join(const Tween& tween) const;   // together with what was appended last
    const Sequence& Insert(float atSeconds, const Tween& tween) const;
    const Sequence& Interval(float seconds) const;
    const Sequence& Call(std::function<void()> callback) const;
    const Sequence& CallAt(float atSeconds, std::function<void()> callback) const;
};

// Plays them all, once a frame.
class Tweens {
public:
    Tweens();
    ~Tweens(); // the game is over: nobody is told any more

    // All of an object (its components' too), of one component, or with an id.
    void Kill(const Object& owner, Completing completing = Completing::No) { KillOf(&owner, completing); }
    void Kill(const Component& owner, Completing completing = Completing::No) { KillOf(&owner, completing); }
    void Kill(std::string_view id, Completing completing = Completing::No);
    std::size_t Count() const { return _playing.size(); }

private:
    friend class Tween;
    void KillOf(const void* owner, Completing completing);
    void Run();

    std::vector<std::shared_ptr<TweenState>> _playing;
    Connection _frames;
};

// Whatever still moves it has ended: what swings next does so around its own place and size, however often it
// is asked to.
Object& Settled(Object& object);

} // namespace Purrfold
