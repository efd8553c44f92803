// Plays a few pictures round and round, ten a second.
#pragma once

#include "engine/time/Clocks.h"
#include "engine/ui/Image.h"

#include <vector>

namespace Purrfold {

// Adds up game time and goes on by one picture for each full step, so a slow frame skips pictures
// instead of slowing the round.
class SpinnerController final : public Component {
public:
    std::vector<const Sprite*> frames;

    void OnUpdate() override {
        // Also keeps the remainder below from dividing by zero.
        if (frames.size() < 2) return;
        _timePassed += Service<Clocks>().GameDelta();
        if (_timePassed < FrameSeconds) return;
        // After 0.25 s it moves on two pictures and keeps about 0.05 s.
        for (; _timePassed >= FrameSeconds; _timePassed -= FrameSeconds)
            _frame = (_frame + 1) % frames.size();
        Need<Image>().SetSprite(frames[_frame]);
    }

private:
    static constexpr float FrameSeconds = 0.1f;
    float _timePassed = 0;
    std::size_t _frame = 0;
};

} // namespace Purrfold
