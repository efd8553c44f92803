// Small arithmetic of scales and percentages.
#pragma once

#include <cmath>

namespace Purrfold {

// 25 percent more is 1.25 times as much.
constexpr float PercentToFactor(float percent) {
    return percent / 100 + 1;
}
// From one scale to another; not clamped.
constexpr float Remap(float value, float from1, float to1, float from2, float to2) {
    return (value - from1) / (to1 - from1) * (to2 - from2) + from2;
}
inline bool FastApproximately(float a, float b, float threshold) {
    return std::abs(a - b) <= threshold;
}

} // namespace Purrfold
