/*
 * Grows and fades a window's panel in and out, together with its shade. Both ways first call
 * Prepare, which does its work only once, and both share one tween, so starting one kills the
 * other. Catching touches and being interactable are separate: the panel catches touches from the
 * start of Appear but becomes interactable only when that has finished.
 */
#include "framework/windows/PopupMotion.h"

#include "engine/ui/Groups.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"

namespace Purrfold {

namespace {
constexpr float Smallest = 0.01f; // what is scaled to nothing has no place any more
// A double tap on what closes a window is still meant for it. After that its player is at the board again.
constexpr float HoldsTouches = 0.25f;

void SetCatchesTouch(AlphaGroup& panel, Image* shade, bool catches) {
    panel.SetBlocksTouches(catches);
    if (shade) shade->SetCatchesTouch(catches);
}
} // namespace

void PopupMotion::Prepare(Object& window) {
    // Without this return a second call would hide a panel in use and store the cleared tint as
    // _initialColor.
    if (_panel) return;
    Object* panel = window.Child("Window");
    if (!panel) panel = &window;
    _panel = panel->Find<AlphaGroup>();
    if (!_panel) _panel = &panel->Add<AlphaGroup>();
    _panel->Owner().SetScale(Smallest);
    _panel->SetInteractable(false);
    _panel->SetAlpha(0);
    if (const Object* shade = window.Child("Shade")) _shade = shade->Find<Image>();
    if (_shade) {
        _initialColor = _shade->Tint();
        _shade->SetTint({0, 0, 0, 0});
    }
}

void PopupMotion::Appear(Component& owner, std::function<void()> shown) {
    Prepare(owner.Owner());
    _tween.Kill();
    Service<Interface>().sound("popup_open");
    SetCatchesTouch(*_panel, _shade, true);
    // With 0.75 seconds the panel grows for 0.75 and fades in for 0.375, while the shade takes
    // 0.5625.
    const float seconds = timing.appear;
    const Sequence appear(owner);
    appear.Insert(0, Tween::Scale(_panel->Owner(), 1, seconds).With(Ease::OutBack));
    appear.Insert(0, Tween::Fade(*_panel, 1, seconds / 2).With(Ease::Linear));
    if (_shade) appear.Insert(0, Tween::Color(*_shade, _initialColor, seconds * 0.75f).With(Ease::Linear));
    appear.OnComplete([this, shown = std::move(shown)] {
        _panel->SetInteractable(true);
        shown();
    });
    _tween = appear;
}

void PopupMotion::Disappear(Component& owner, std::function<void()> gone) {
    Prepare(owner.Owner());
    Stop();
    const float seconds = timing.disappear;
    SetCatchesTouch(*_panel, _shade, true);
    const Sequence disappear(owner);
    // Stop let touches through, hence the call above. With 0.5 seconds they are caught until 0.25;
    // a timing below 0.25 catches them until its end.
    disappear.CallAt(std::min(HoldsTouches, seconds), [this] { SetCatchesTouch(*_panel, _shade, false); });
    disappear.Insert(0, Tween::Scale(_panel->Owner(), Smallest, seconds).With(timing.shrinking));
    disappear.Insert(seconds / 2, Tween::Fade(*_panel, 0, seconds / 2).With(Ease::Linear));
    // With 0.5 seconds the shade's tween runs from 0.375 to 0.75, past the panel's end at 0.5.
    if (_shade)
        disappear.Insert(seconds * 0.75f,
                         Tween::Color(*_shade, Color{0, 0, 0, 0}, seconds * 0.75f).With(Ease::Linear));
    disappear.OnComplete(std::move(gone));
    _tween = disappear;
}

void PopupMotion::Stop() {
    _tween.Kill();
    if (!_panel) return;
    _panel->SetInteractable(false);
    SetCatchesTouch(*_panel, _shade, false);
}

} // namespace Purrfold
