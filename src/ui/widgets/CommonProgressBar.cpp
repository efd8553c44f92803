/*
 * Draws a value as part of a total, with numbers beside it. Setters store the values and call the
 * virtual UpdateProgress, so AgileProgressBar can fill its second bar before the base draws the
 * first one and the text. Its Init sets the total and the division lines, after which UpdateValues
 * moves both fills.
 */
#include "ui/widgets/CommonProgressBar.h"

#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "data/texts/Culture.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "state/events/EventState.h"

namespace Purrfold {

void CommonProgressBar::SetTotalValue(int total) {
    _totalValue = float(std::max(0, total));
    _currentValue = std::min(_currentValue, _totalValue);
    UpdateProgress();
}

void CommonProgressBar::SetCurrentValue(int current) {
    // Without a total, a first value of 5 makes it 5 of 5, a full bar; a later 3 then reads 3 of
    // 5. Set the total first to avoid this.
    if (_totalValue <= 0) _totalValue = float(std::max(0, current));
    _currentValue = std::clamp(float(current), 0.f, _totalValue);
    UpdateProgress();
}

void CommonProgressBar::SetText(const std::string& text) {
    Component::SetText("Text", text);
}

void CommonProgressBar::ShowNumbers() {
    // At most two decimals are written: 1.666 becomes 1.67.
    const auto write = [](float value) { return DeviceCulture().Write(std::round(value * 100) / 100); };
    const bool isComplete = _currentValue >= _totalValue;
    if (const std::string& look = isComplete && !completeImage.empty() ? completeImage : progressImage;
        !look.empty())
        Owner().NeedChild("Current/Fill").Need<Image>().SetSprite(look);
    // Replaces whatever was given to SetText before, so a text of one's own must be set after the
    // values.
    SetText(TextTemplate::Tpl(Translate(isComplete ? completeTemplate : progressTemplate),
                              {{"current", write(_currentValue)}, {"total", write(_totalValue)}}));
}

void CommonProgressBar::UpdateProgress() {
    Owner().NeedChild("Current").Need<ProgressBar>().SetValue(PartOf(_currentValue));
    ShowNumbers();
}

void AgileProgressBar::Init(int maxValue, float currentValue, float potentialValue, DivLinesMode mode) {
    Service<Tweens>().Kill(*this);
    // With a maxValue of 5, DEFAULT has a total of 5 and lines at 1/5 to 4/5, while END has a
    // total of 4 and lines at 1/4 to 4/4. Either way a line marks a whole step.
    _totalValue = float(std::max(0, mode == DivLinesMode::END ? maxValue - 1 : maxValue));
    DrawLines(maxValue - 1, mode);
    _isInitialized = true;
    UpdateValues(currentValue, potentialValue);
}

void AgileProgressBar::Init(const EventState& event) {
    int received = 0, place = 0;
    for (const auto& [threshold, reward] : event.Rewards) {
        ++place;
        if (reward.Recieved) received = place;
    }
    // With 2 of 5 rewards received and 0.4 of the way to the next, the current value is 2.4 and
    // the potential one 3. Without rewards the total is 0, which PartOf shows as full.
    const float current = float(received) + event.GetRewardIntervalValues().Part();
    Init(place, std::min(current, float(place)), std::ceil(current));
}

void AgileProgressBar::DrawLines(int count, DivLinesMode mode) {
    Object& lines = Owner().NeedChild("Lines");
    lines.DestroyChildren();
    for (int i = 1; i <= count; ++i) {
        const float place = float(i) / float(mode == DivLinesMode::END ? count : count + 1);
        Object& line = lines.AddChild("Line");
        auto& image = line.Add<Image>();
        image.SetSprite("white");
        image.SetTint(Color::FromBytes(255, 250, 235, 150));
        image.SetCatchesTouch(false);
        image.OwnArea().SetAnchors({place, 0.15f}, {place, 0.85f});
        image.OwnArea().SetSizeDelta({3, 0});
    }
}

void AgileProgressBar::SetActiveDivLines(bool active) {
    Owner().NeedChild("Lines").SetActive(active);
}

void AgileProgressBar::UpdateProgress() {
    Owner().NeedChild("Potential").Need<ProgressBar>().SetValue(PartOf(_potentialValue));
    CommonProgressBar::UpdateProgress();
}

Tween AgileProgressBar::UpdateValues(float currentValue, float potentialValue, float duration, float delay) {
    _currentValue = currentValue;
    _potentialValue = potentialValue;
    // Ends an earlier movement first, also when the new values show at once, so it can't go on
    // changing the fills.
    Service<Tweens>().Kill(*this);
    if (duration <= 0) {
        UpdateProgress();
        return {};
    }
    const auto move = [&](std::string_view child, float value) {
        auto& bar = Owner().NeedChild(child).Need<ProgressBar>();
        const Tween filling = Tween::Fill(bar, PartOf(value), duration);
        filling.Delay(delay).AlsoEndsWith(*this);
        return filling;
    };
    move("Potential", potentialValue);
    const Tween filling = move("Current", currentValue);
    // The numbers wait for the fill to arrive, though CurrentValue already gives the new value
    // during the movement.
    filling.OnComplete([this] { ShowNumbers(); });
    return filling;
}

} // namespace Purrfold
