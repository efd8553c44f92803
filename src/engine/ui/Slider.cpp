/*
 * Turns a value into widths and places. A slider's amount is rounded to a step, clamped and scaled
 * to a part from 0 to 1, which SetValue stores and hands to the virtual Show. That sizes the fill
 * and, for a slider, moves the knob; touches take the same path through MoveTo.
 */
#include "engine/ui/Slider.h"

#include "engine/ui/Groups.h"

namespace Purrfold {

// ProgressBar

void ProgressBar::OnCreated() {
    Show(_value);
}

void ProgressBar::SetValue(float value) {
    _value = std::isfinite(value) ? std::clamp(value, 0.f, 1.f) : 0;
    Show(_value);
}

void ProgressBar::Arrange(Axis axis) {
    if (axis == Axis::X) Show(_value);
}

void ProgressBar::Show(float part) {
    Object* fill = Owner().Child("Fill");
    if (!fill) return;
    Area& area = Area::Of(*fill);
    const float width = OwnArea().Size().x;
    // Measured once, before the first PlaceInParent below alters the fill, and then used for both
    // sides.
    if (_edge < 0) _edge = std::max(0.f, area.Local().x + fill->Position().x - OwnArea().Local().x);
    const float whole = std::max(0.f, width - _edge * 2);
    fill->SetActive(part > 0);
    // Rounded ends need their own height at least.
    area.PlaceInParent(Axis::X, _edge, std::max(whole * part, std::min(whole, area.Size().y)));
}

// Slider

void Slider::SetRange(float min, float max) {
    _min = min;
    _max = std::max(min, max);
    SetAmount(_amount);
}

void Slider::SetAmount(float amount) {
    // Steps count from _min and the clamp comes afterwards: from 0 to 10 in steps of 4, 10 rounds
    // to 12 and ends at 10.
    if (_step > 0) amount = _min + std::round((amount - _min) / _step) * _step;
    amount = std::clamp(amount, _min, _max);
    const bool isNew = amount != _amount;
    _amount = amount;
    SetValue(_max > _min ? (amount - _min) / (_max - _min) : 0);
    if (isNew) changed(amount);
}

void Slider::Show(float part) {
    ProgressBar::Show(part);
    Object* knob = Owner().Child("Knob");
    if (!knob) return;
    const Rect area = OwnArea().Local();
    knob->SetPosition({area.x + area.width * part, knob->Position().y});
}

void Slider::MoveTo(const Touch& touch) {
    if (!AlphaGroup::AllowsUse(Owner())) return;
    const Rect area = OwnArea().Local();
    const float place = Owner().WorldTransform().Inverse().Apply(touch.position).x;
    SetAmount(_min + (_max - _min) * std::clamp((place - area.x) / std::max(1.f, area.width), 0.f, 1.f));
}

} // namespace Purrfold
