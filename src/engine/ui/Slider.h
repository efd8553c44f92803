// Bars: one that only shows a value, one that the player moves.
#pragma once

#include "engine/base/Signal.h"
#include "engine/input/Touch.h"
#include "engine/ui/UiPart.h"

namespace Purrfold {

// Sizes its child "Fill" to a part of its own width, from 0 to 1; the fill's left and right distance from the
// edges, as the layout has them, stay free.
class ProgressBar : public UiPart {
public:
    void SetValue(float value);
    float Value() const { return _value; }
    // The same under the name that tweens know.
    void SetFill(float value) { SetValue(value); }
    float Fill() const { return _value; }

    void OnCreated() override;
    Role LayoutRole() const override { return Role::Layout; }
    void Arrange(Axis axis) override;

protected:
    virtual void Show(float part);

private:
    float _value = 0;
    float _edge = -1; // unknown until the fill was looked at
};

// Has a child "Knob" as well. Values run from `min` to `max`, in steps if there are any.
class Slider final : public ProgressBar, public IPointerDown, public IBeginDrag, public IDrag {
public:
    Signal<float> changed;

    void SetRange(float min, float max);
    void SetStep(float step) { _step = step; }
    void SetAmount(float amount); // tells only a change
    float Amount() const { return _amount; }

    bool CatchesTouch() const override { return true; }
    void OnPointerDown(const Touch& touch) override { MoveTo(touch); }
    void OnBeginDrag(const Touch& touch) override { MoveTo(touch); }
    void OnDrag(const Touch& touch) override { MoveTo(touch); }

protected:
    void Show(float part) override;

private:
    void MoveTo(const Touch& touch);
    float _min = 0, _max = 1, _step = 0, _amount = 0;
};

} // namespace Purrfold
