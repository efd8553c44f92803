// The shared source of chance. Tests seed it.
#pragma once

#include <random>

namespace Purrfold {

class Random {
public:
    Random()
        : _engine(std::random_device{}()) {}
    explicit Random(unsigned seed)
        : _engine(seed) {}

    void Seed(unsigned seed) { _engine.seed(seed); }
    // From min up to, but without, max; min itself when there is nothing between.
    int Range(int min, int max) {
        return max <= min ? min : std::uniform_int_distribution<int>(min, max - 1)(_engine);
    }
    // From min to max, both included.
    float Range(float min, float max) {
        return min + (max - min) * std::uniform_real_distribution<float>(0, 1)(_engine);
    }

private:
    std::mt19937 _engine;
};

} // namespace Purrfold
