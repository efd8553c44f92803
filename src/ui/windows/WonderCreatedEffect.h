// A few words across the screen when a wonder was made. They go by themselves.
#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Label.h"
#include "ui/windows/InstantPopup.h"

namespace Purrfold {

// Lets a text grow in, stand and fade out while it grows further, then closes its own popup. As an
// InstantPopup it has no opening or closing motion besides this one, so the closing has to wait
// until the text is gone.
class WonderCreatedEffect final : public InstantPopup<WonderCreatedEffect> {
public:
    static constexpr const char* Id = "WonderCreatedEffect";
    using Args = NoArgs;
    void SetArgs(const Args&) {}

    void OnStarted() override {
        constexpr float growing = 0.5f, leavesAfter = 3, leaving = 0.7f;
        Object& text = Owner().NeedChild("Text");
        auto& label = text.Need<Label>();
        text.SetScale(0.3f);
        label.SetAlpha(0);
        // Growing ends at 0.5 s, the wait of 2.5 s ends at 3 s and the fading at 3.7 s. The close
        // at 4 s must stay behind that sum when a duration changes.
        Sequence(*this)
            .Append(Tween::Scale(text, 1, growing).With(Ease::OutBack))
            .Join(Tween::Fade(label, 1, growing))
            .Interval(leavesAfter - growing)
            .Append(Tween::Scale(text, 2, leaving))
            .Join(Tween::Fade(label, 0, leaving));
        Life() += Service<Scheduler>().After(GameSeconds{4}, [this] { Close(); });
    }
};

} // namespace Purrfold
