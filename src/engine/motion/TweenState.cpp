/*
 * Takes a tween to any moment of its time, forwards or backwards. GoTo takes off the delay and
 * hands the rest to ShowAt, which works out one value, or to PlayPartsTo, which goes loop by loop
 * through PlayLoopTo and PassStretch until GoTo is called on the nested tweens. _loop and _place
 * remember how far the parts have come. Callbacks may end the tween on the way, so ended is asked
 * again after them.
 */
#include "engine/motion/TweenState.h"

#include "engine/base/Log.h"

namespace Purrfold {

namespace {
void Call(const std::function<void()>& callback) {
    if (!callback) return;
    const auto kept = callback; // it may replace itself
    Guard("Tween", kept);
}
} // namespace

double TweenState::Total() const {
    // The delay passes once, not in each loop: delay 1, duration 2 and 3 loops make 7. Without a
    // duration even an endless tween has a finite total.
    if (duration <= 0) return delay;
    return loops == Endless ? std::numeric_limits<double>::infinity() : delay + duration * loops;
}

double TweenState::Now() const {
    const auto& clocks = Service<Clocks>();
    return unscaled ? clocks.Real().value : clocks.Game().value;
}

void TweenState::GoTo(double newTime) {
    if (ended) return;
    const double total = Total(), before = time;
    time = std::clamp(newTime, 0.0, total);
    if (time < delay && !begun) return;
    if (!std::exchange(begun, true)) {
        Call(onStart);
        if (ended) return;
    }
    const double played = std::max(0.0, time - delay);
    if (show)
        ShowAt(played);
    else
        PlayPartsTo(played);
    if (!ended) Call(onUpdate);
    // With a length, only the step that reaches the end arrives, so a further call there does not
    // complete it again. A total of 0 has no earlier moment and needs its own case.
    const bool arrived = time >= total && (before < total || total == 0);
    if (ended || !arrived) return;
    Call(onComplete);
    // A part that arrives is not ended, because its sequence may rewind it and play it again.
    if (nested && ending) ending->Complete(TweenEnd::Completed);
}

void TweenState::ShowAt(double played) {
    double progress = 1;
    if (duration > 0) {
        const double loop = std::floor(played / duration);
        const bool isOver = loops != Endless && loop >= loops;
        // Only odd or even matters to IsBackwards, so an endless count never outgrows an int. With
        // duration 2 and 3 loops, 5 seconds are loop 2, kept as 0, at progress 0.5.
        _loop = isOver ? loops - 1 : int(std::fmod(loop, 2));
        progress = isOver ? 1 : (played - loop * duration) / duration;
        if (IsBackwards()) progress = 1 - progress;
    }
    const float t = float(std::clamp(progress, 0.0, 1.0));
    // A setter that fails would fail again in every frame.
    if (!Guard("Tween", [&] { show(curve ? curve(t) : Eased(ease, t)); })) End(TweenEnd::Killed);
}

void TweenState::PlayPartsTo(double played) {
    while (!ended) {
        const double begin = _loop * duration;
        const bool hasNext = duration > 0 && (loops == Endless || _loop + 1 < loops);
        // Each loop is played to its very end before the next begins, so no part is left halfway.
        // A moment right on the border still belongs to the loop that ends there.
        if (hasNext && played > begin + duration) {
            PlayLoopTo(duration);
            ++_loop;
            if (loopKind == Loop::Restart) RewindParts();
        } else if (played < begin && _loop > 0) {
            PlayLoopTo(0);
            --_loop;
            // The earlier loop is entered from its end. A yoyo already stands where the two loops
            // meet.
            if (loopKind == Loop::Restart) _place = duration;
        } else {
            return PlayLoopTo(std::min(played - begin, duration));
        }
    }
}

void TweenState::PlayLoopTo(double place) {
    if (IsBackwards()) place = duration - place;
    // From one beginning or end of a part to the next, so that all happens in order however long the frame
    // was.
    while (!ended && _place != place) {
        // With parts from 0 to 1 and from 1 to 3, the way from -1 to 2 stops at 0, 1 and 2.
        double next = place;
        for (const Part& part : parts)
            for (const double mark : {part.at, part.End()})
                if (place > _place ? mark > _place && mark < next : mark < _place && mark > next) next = mark;
        PassStretch(std::exchange(_place, next), next);
    }
}

void TweenState::PassStretch(double from, double to) {
    const bool forwards = to > from;
    for (std::size_t i = 0; i < parts.size() && !ended; ++i) {
        const Part& part = parts[forwards ? i : parts.size() - 1 - i];
        const double at = part.at, end = part.End();
        if (part.call) {
            if (forwards ? at > from && at <= to : at < from && at >= to) Call(part.call);
        } else if (forwards ? to >= at && from < end : to <= end && from > at) {
            // Adding at to the length and taking it off again may round to a little less than the
            // length, and then the part would not arrive.
            part.tween->GoTo(to == end ? part.tween->Total() : to - at);
        }
    }
}

void TweenState::RewindParts() {
    // Last part first, so that where several move the same value, the earliest has the last word.
    for (auto part = parts.rbegin(); part != parts.rend(); ++part)
        if (part->tween && !part->tween->ended) part->tween->Rewind();
    _place = -1;
}

void TweenState::Rewind() {
    time = 0;
    RewindParts();
    _loop = 0;
    // begun stays true, so onStart is not called again in a later loop. A tween that has not begun
    // has shown nothing to take back.
    if (show && begun) ShowAt(0);
}

void TweenState::End(TweenEnd how) {
    // Set before anything is called, so that an End from within a callback or from OnCut returns
    // at once.
    if (std::exchange(ended, true)) return;
    for (std::size_t i = 0; i < parts.size(); ++i)
        if (const auto tween = parts[i].tween) tween->End(how);
    Call(onKill);
    if (ending) ending->Complete(how);
    Cut();
}

void TweenState::Kill(Completing completing) {
    // An endless tween has no last moment to go to, so it ends as killed even when asked to
    // complete.
    const bool completes = completing == Completing::Yes && std::isfinite(Total());
    if (completes) GoTo(Total());
    End(completes ? TweenEnd::Completed : TweenEnd::Killed);
}

void TweenState::Forget() {
    for (const Part& part : parts)
        if (part.tween) part.tween->Forget();
    parts.clear();
    show = nullptr;
    curve = nullptr;
    onStart = onUpdate = onComplete = onKill = nullptr;
}

} // namespace Purrfold
