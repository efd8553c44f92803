// Measures the frame rate and says whether effects should be simplified.
#pragma once

#include "engine/time/Clocks.h"
#include "framework/observe/Property.h"

namespace Purrfold {

// Offers the frame rate, its rating and the state that effects should follow, all as observable
// properties. The rating changes with the measurement; the state takes it over after a delay,
// unless an explicit choice holds it. One handler called every frame drives the measuring.
enum class Performance { High = 0, Lo = 1 };

class IPerformanceManager {
public:
    virtual ~IPerformanceManager() = default;
    virtual int PerformanceThresholdValue() const = 0;
    virtual void SetPerformanceThresholdValue(int framesPerSecond) = 0;
    virtual const Property<int>& FPS() const = 0;
    virtual const Property<Performance>& MeasuredPerformance() const = 0;
    virtual const Property<Performance>& PerformanceState() const = 0; // the one to follow
    // The player's own choice, or back to what is measured.
    virtual void SetExplicitPerformanceState(Performance state) = 0;
    virtual void SetAutoPerformanceState() = 0;
};

class PerformanceManager final : public IPerformanceManager {
public:
    PerformanceManager();

    int PerformanceThresholdValue() const override { return _performanceThresholdValue; }
    // Nothing is rated anew here; the new threshold counts from the next measurement.
    void SetPerformanceThresholdValue(int framesPerSecond) override {
        _performanceThresholdValue = framesPerSecond;
    }
    const Property<int>& FPS() const override { return _fps; }
    const Property<Performance>& MeasuredPerformance() const override { return _performance; }
    const Property<Performance>& PerformanceState() const override { return _state; }
    void SetExplicitPerformanceState(Performance state) override;
    void SetAutoPerformanceState() override;

private:
    void Measure();
    void AdoptWhenItHolds(Performance measured);

    // Frames per second below which the rating is Lo: 24 gives Lo, 25 gives High.
    int _performanceThresholdValue = 25;
    // How long a new rating must wait before the state adopts it.
    RealSeconds _autoPerformanceDelay{3};
    double _timestamp = 0; // real time of the next measurement
    // Frames since the last measurement, which sets it back to zero.
    int _frames = 0;
    // While true, a rating that has waited out its delay doesn't touch _state.
    bool _showExplicitPerformanceState = false;
    Property<int> _fps;
    Property<Performance> _performance, _state;
    Connection _everyFrame, _holding;
};

} // namespace Purrfold
