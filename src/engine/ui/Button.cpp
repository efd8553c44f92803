/*
 * Turns touches on an object into a press: it shrinks while held, grows back on release and, on a
 * click, plays its sound and calls OnPressed. ScaleTo does the scaling and keeps the object's own
 * scale in `_home`, so that a press can be undone. Toggle and TextLinks hand the outcome on as
 * signals.
 */
#include "engine/ui/Button.h"

#include "engine/motion/Tween.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"

namespace Purrfold {

// Pressable

bool Pressable::CanBeUsed() const {
    return _interactable && IsActive() && AlphaGroup::AllowsUse(Owner());
}

void Pressable::ScaleTo(float part, float seconds) {
    if (auto* tweens = GameContext::Current().Find<Tweens>()) tweens->Kill(static_cast<Component&>(*this));
    // With a home of 2 the press sets 1.86. If somebody else has made it 2.79 meanwhile, home
    // becomes 2.79 / 0.93 = 3.
    const auto set = [this](float scaled) {
        // Somebody else may be scaling the same object: theirs stays, only the press is taken away again.
        if (_scaled == 1 || Distance(Owner().Scale(), _home * _scaled) > 1e-3f)
            _home = Owner().Scale() / _scaled;
        _scaled = scaled;
        Owner().SetScale(_home * scaled);
    };
    if (seconds <= 0) return set(part);
    Tween::Value<float>(static_cast<Component&>(*this), _scaled, part, seconds, set)
        .With(part == 1 ? Ease::OutBack : Ease::OutQuad)
        .Unscaled();
}

void Pressable::OnPointerDown(const Touch&) {
    if (CanBeUsed()) ScaleTo(_pressedScale, 0.08f);
}
// Not tied to CanBeUsed: a press must be undone even if use was forbidden meanwhile.
void Pressable::OnPointerUp(const Touch&) {
    ScaleTo(1, 0.2f); // a short press has not been seen yet, but is on its way
}
void Pressable::OnPointerClick(const Touch& touch) {
    if (!CanBeUsed()) return;
    if (!_sound.empty()) Service<Interface>().sound(_sound);
    OnPressed(touch);
}
void Pressable::OnDisabled() {
    if (_scaled != 1) ScaleTo(1, 0);
}

void Pressable::Enter(Brush& brush) {
    if (!_interactable) brush.ink = Ink::Grey;
}

// Toggle

void Toggle::SetOn(bool on) {
    // A listener that sets the same state again ends here instead of going round.
    if (on == _isOn) return;
    _isOn = on;
    Show();
    changed(on);
}
void Toggle::Show() {
    if (Object* shownOn = Owner().Child("On")) shownOn->SetActive(_isOn);
    if (Object* shownOff = Owner().Child("Off")) shownOff->SetActive(!_isOn);
}

// TextLinks

void TextLinks::OnPointerClick(const Touch& touch) {
    const auto* label = Find<Label>();
    const std::string id = label ? label->LinkAt(touch.position) : std::string();
    if (!id.empty()) clicked(id);
}

} // namespace Purrfold
