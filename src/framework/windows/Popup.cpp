#include "framework/windows/Popup.h"

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

namespace Purrfold {

namespace {
constexpr float Smallest = 0.01f; // what is scaled to nothing has no place any more
}

void AnimatedWindow::Prepare() {
    if (_panel) return;
    Object* panel = Owner().Child("Window");
    if (!panel) panel = &Owner();
    _panel = panel->Find<AlphaGroup>();
    if (!_panel) _panel = &panel->Add<AlphaGroup>();
    _panel->Owner().SetScale(Smallest);
    _panel->SetInteractable(false);
    _panel->SetAlpha(0);
    if (const Object* shade = Owner().Child("Shade")) _shade = shade->Find<Image>();
    if (_shade) {
        _initialColor = _shade->Tint();
        _shade->SetTint({0, 0, 0, 0});
    }
}

void AnimatedWindow::Activate(Immediately) {
    SetState(ActivatableState::ToActive);
    Prepare();
    _tween.Kill();
    Object& panel = _panel->Owner();
    const Sequence appear(*this);
    appear.Insert(0, Tween::Scale(panel, 1, AppearDuration).With(Ease::OutBack));
    appear.Insert(0, Tween::Fade(*_panel, 1, AppearDuration / 2).With(Ease::Linear));
    if (_shade)
        appear.Insert(0, Tween::Color(*_shade, _initialColor, AppearDuration * 0.75f).With(Ease::Linear));
    appear.OnComplete([this] {
        _panel->SetInteractable(true);
        SetState(ActivatableState::Active);
    });
    _tween = appear;
}

void AnimatedWindow::Deactivate(Immediately immediately) {
    Prepare();
    _tween.Kill();
    _panel->SetInteractable(false);
    if (immediately == Immediately::Yes) return SetState(ActivatableState::Inactive);
    SetState(ActivatableState::ToInactive);
    Object& panel = _panel->Owner();
    const Sequence disappear(*this);
    disappear.Insert(0, Tween::Scale(panel, Smallest, DisappearDuration).With(Ease::OutQuad));
    disappear.Insert(DisappearDuration / 2,
                     Tween::Fade(*_panel, 0, DisappearDuration / 2).With(Ease::Linear));
    if (_shade)
        disappear.Insert(
            DisappearDuration * 0.75f,
            Tween::Color(*_shade, Color{0, 0, 0, 0}, DisappearDuration * 0.75f).With(Ease::Linear));
    disappear.OnComplete([this] { SetState(ActivatableState::Inactive); });
    _tween = disappear;
}

void AnimatedWindow::OnClick(std::string_view path, std::function<void()> action) {
    Object* object = Owner().Child(path);
    if (Button* button = object ? object->Find<Button>() : nullptr)
        Life() += button->clicked.Connect(std::move(action));
    else
        LogError("[" + WindowId() + "] has no button \"" + std::string(path) + "\"");
}

void AnimatedWindow::SetText(std::string_view path, std::string text) {
    Object* object = Owner().Child(path);
    if (Label* label = object ? object->Find<Label>() : nullptr)
        label->SetText(std::move(text));
    else
        LogError("[" + WindowId() + "] has no text \"" + std::string(path) + "\"");
}

} // namespace Purrfold
