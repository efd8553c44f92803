/*
 * Leads a window through its states and connects the buttons that close it. Opening and closing
 * set the passing state first, and the end of the movement sets the resting one. A tap on the
 * shade is passed on as a press of the cross, so both run the same handlers.
 */
#include "framework/windows/Popup.h"

#include "engine/ui/Button.h"
#include "engine/ui/Interface.h"

namespace Purrfold {

void AnimatedWindow::Activate(Immediately) {
    SetState(ActivatableState::ToActive);
    _motion.Appear(*this, [this] { SetState(ActivatableState::Active); });
}

void AnimatedWindow::Deactivate(Immediately immediately) {
    // Immediately alone isn't enough: a window that is alive, not hidden and not marked as
    // vanishing still plays its movement.
    if (immediately == Immediately::Yes && (_vanishes || IsHidden() || !IsAlive())) {
        _motion.Stop();
        return SetState(ActivatableState::Inactive);
    }
    SetState(ActivatableState::ToInactive);
    _motion.Disappear(*this, [this] { SetState(ActivatableState::Inactive); });
}

void AnimatedWindow::ConnectClosing() {
    // The cross is optional, so it is looked for first; OnClick would log a missing one.
    if (Owner().Child("Window/Close")) OnClick("Window/Close", [this] { Close(); });
    const Object* shade = Owner().Child("Shade");
    if (shade && shade->Find<Button>()) OnClick("Shade", [this] { TurnAway(); });
}

void AnimatedWindow::TurnAway() {
    PressCross("Window/Close");
}

void AnimatedWindow::PressCross(std::string_view path) {
    const Object* corner = Owner().Child(path);
    Button* cross = corner ? corner->Find<Button>() : nullptr;
    // With its cross missing or unusable, the window stays open.
    if (!cross || !cross->CanBeUsed()) return;
    Service<Interface>().sound("popup_close");
    cross->clicked();
}

void AnimatedWindow::OnClick(std::string_view path, std::function<void()> action) {
    Object* object = Owner().Child(path);
    if (Button* button = object ? object->Find<Button>() : nullptr)
        Life() += button->clicked.Connect(std::move(action));
    else
        LogError("[" + WindowId() + "] has no button \"" + std::string(path) + "\"");
}

} // namespace Purrfold
