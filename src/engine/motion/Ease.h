// How a movement gathers and loses speed.
#pragma once

#include "engine/base/Math.h"

#include <functional>
#include <string_view>
#include <utility>
#include <vector>

namespace Purrfold {

enum class Ease {
    Linear,
    SmoothStep,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InBack,
    OutBack,
    InOutBack,
    InElastic,
    OutElastic,
    InOutElastic,
    InBounce,
    OutBounce,
    InOutBounce
};

// From 0 to 1 over the time from 0 to 1; back and elastic eases leave that range on the way.
float Eased(Ease ease, float time);

// A curve of one's own: time to progress.
using Curve = std::function<float(float)>;
// Runs smoothly through points of (time, value), given in order of time.
Curve CurveThrough(std::vector<Vec2> points);

// The words for layouts.
const std::vector<std::pair<std::string_view, Ease>>& WordsOf(Ease);

} // namespace Purrfold
