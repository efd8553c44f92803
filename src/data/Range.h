// A range with both ends included, as tables write it: "3-5", or "4" for 4 to 4.
#pragma once

#include <cstdint>

namespace Purrfold {

template <class Number> struct Range {
    Number Min = 0, Max = 0;

    constexpr Range() = default;
    constexpr Range(Number both)
        : Min(both)
        , Max(both) {}
    constexpr Range(Number min, Number max)
        : Min(min)
        , Max(max) {}
    constexpr bool operator==(const Range&) const = default;
};

using IntRange = Range<int>;
using LongRange = Range<std::int64_t>;
using FloatRange = Range<float>;
using DoubleRange = Range<double>;

} // namespace Purrfold
