// What can be pressed.
#pragma once

#include "engine/base/Signal.h"
#include "engine/input/Touch.h"
#include "engine/ui/Image.h"

#include <string>

namespace Purrfold {

// Gives way under the finger, turns grey when it can't be used, names its sound.
class Pressable : public UiPart, public IPointerDown, public IPointerUp, public IPointerClick {
public:
    void SetInteractable(bool interactable) { _interactable = interactable; }
    bool IsInteractable() const { return _interactable; }
    // By itself and by all groups around it.
    bool CanBeUsed() const;
    void SetSound(std::string name) { _sound = std::move(name); }
    void SetPressedScale(float scale) { _pressedScale = scale; }

    void OnPointerDown(const Touch& touch) final;
    void OnPointerUp(const Touch& touch) final;
    void OnPointerClick(const Touch& touch) final;
    void OnDisabled() override;
    void Enter(Brush& brush) override;

protected:
    virtual void OnPressed(const Touch& touch) = 0;

private:
    void ScaleTo(float part, float seconds);

    std::string _sound = "button";
    float _pressedScale = 0.93f;
    float _scaled = 1; // what the press made of the object's own scale
    Vec2 _home{1, 1};  // which is this
    bool _interactable = true;
};

class Button final : public Pressable {
public:
    Signal<> clicked;

protected:
    void OnPressed(const Touch&) override { clicked(); }
};

// On or off. Below its object, a child "On" shows only while it is on and a child "Off" while it is off.
class Toggle final : public Pressable {
public:
    Signal<bool> changed;

    bool IsOn() const { return _isOn; }
    void SetOn(bool on); // tells only a change
    void OnCreated() override { Show(); }

protected:
    void OnPressed(const Touch&) override { SetOn(!_isOn); }

private:
    void Show();
    bool _isOn = false;
};

// Tells which link of the label beside it was clicked.
class TextLinks final : public UiPart, public IPointerClick {
public:
    Signal<const std::string&> clicked;
    bool CatchesTouch() const override { return true; }
    void OnPointerClick(const Touch& touch) override;
};

} // namespace Purrfold
