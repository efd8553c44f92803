// Sums up everything that a change of place waits for, from 0 to 1.
#pragma once

#include "data/LoadProgress.h"

#include <map>

namespace Purrfold {

class ProgressManager final : public IProgressManager {
public:
    // Nothing for one that is over already, or known.
    void AddProgressive(std::shared_ptr<const IProgressive> progressive) override;
    const Property<float>& Progress() const override { return _progress; }
    void Reset() override;

private:
    void Follow(const IProgressive& progressive, float percent);
    void Recompute();

    struct Open {
        std::shared_ptr<const IProgressive> progressive;
        Connection listening;
    };
    Property<float> _progress;
    std::map<const IProgressive*, Open> _open;
    float _weight = 0, _reach = 0; // of all since the last reset, and of those that are over
};

// One load that is reported by hand.
class ReportedProgress final : public IProgressive {
public:
    explicit ReportedProgress(float weight)
        : _weight(weight) {}
    float Weight() const override { return _weight; }
    const Property<float>& Percent() const override { return _percent; }
    void Set(float percent) { _percent.Set(percent); }

private:
    float _weight;
    Property<float> _percent;
};

} // namespace Purrfold
