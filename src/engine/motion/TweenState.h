// One tween while it plays: a line of time with a delay and loops, on which either a value moves or parts
// lie.
#pragma once

#include "engine/motion/Tween.h"

#include <limits>

namespace Purrfold {

struct TweenState final : Link {
    struct Part {
        double at;
        std::shared_ptr<TweenState> tween; // or
        std::function<void()> call;
        double End() const { return tween ? at + tween->Total() : at; }
    };

    // What it does
    std::function<void(float)> show; // none: a sequence
    std::vector<Part> parts;
    Curve curve;
    Ease ease = Ease::OutQuad;
    double delay = 0, duration = 0, lastAppended = 0;
    int loops = 1;
    Loop loopKind = Loop::Restart;
    std::function<void()> onStart, onUpdate, onComplete, onKill;

    // Who finds it
    std::vector<const void*> owners;
    std::string id;

    // Where it is
    bool unscaled = false, paused = false, nested = false, begun = false, ended = false;
    double startedAt = 0; // on its clock
    double time = 0;      // since then; runs backwards inside a yoyo
    std::optional<TaskSource<TweenEnd>> ending;

    double Total() const;
    double Now() const;
    void GoTo(double newTime);
    void End(TweenEnd how);
    void Kill(Completing completing);
    void Forget(); // lets go of all callbacks, which may hold the tween itself

protected:
    void OnCut() override { End(TweenEnd::Killed); }

private:
    int _loop = 0;
    double _place = -1; // inside this loop; before its very first moment at -1

    bool IsBackwards() const { return loopKind == Loop::Yoyo && _loop % 2 == 1; }
    void ShowAt(double played);
    void PlayPartsTo(double played);
    void PlayLoopTo(double place);
    void PassStretch(double from, double to);
    void RewindParts();
    void Rewind();
};

} // namespace Purrfold
