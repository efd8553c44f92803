// A bar with its numbers: "3/8", and a word when it is full.
#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

namespace Purrfold {

class EventState;

class CommonProgressBar : public Component {
public:
    // Translation keys, with places for {current} and {total}.
    std::string progressTemplate = "progress_current_total", completeTemplate = "ms_quest_complete";
    // How the bar looks on its way and when it is full; empty: as its layout says.
    std::string progressImage, completeImage;

    void SetTotalValue(int total);
    void SetCurrentValue(int current); // held between 0 and the total; without one it becomes the total
    int TotalValue() const { return int(_totalValue); }
    float CurrentValue() const { return _currentValue; }
    void SetText(const std::string& text);
    virtual void UpdateProgress();

protected:
    void ShowNumbers();
    float PartOf(float value) const {
        return _totalValue > 0 ? std::clamp(value / _totalValue, 0.f, 1.f) : 1;
    }

    float _totalValue = 0, _currentValue = 0;
};

// Two fills over the same segments: what was reached and, paler, what could be.
class AgileProgressBar final : public CommonProgressBar {
public:
    enum class DivLinesMode { DEFAULT, END }; // a line between segments; or one more, at the end
    void Init(int maxValue, float currentValue, float potentialValue,
              DivLinesMode mode = DivLinesMode::DEFAULT);
    // On the way through an event's rewards: those received, and how far the next one is.
    void Init(const EventState& event);
    bool IsInitialized() const { return _isInitialized; }

    // Without a duration it shows at once, and there is no movement to wait for.
    Tween UpdateValues(float currentValue, float potentialValue, float duration = 0, float delay = 0);
    void UpdateProgress() override;
    void SetActiveDivLines(bool active);
    float PotentialValue() const { return _potentialValue; }

private:
    void DrawLines(int count, DivLinesMode mode);

    float _potentialValue = 0;
    bool _isInitialized = false;
};

} // namespace Purrfold
