#include "framework/windows/Window.h"

#include "engine/base/Log.h"

namespace Purrfold {

bool Window::Close(Immediately immediately) {
    if (_isClosed) return false;
    if (State() == ActivatableState::ToActive) {
        LogWarning("Trying to close window " + _windowId + " before it was activated.");
        _closingLater += ActivatableStateChangesStream().Subscribe([=, this](ActivatableState state) {
            if (state == ActivatableState::Active) Close(immediately);
        });
        return true;
    }
    _isClosed = true;
    const Ref<Window> self = this; // whoever hears of it may destroy the window
    // Guarded: the window goes whatever its opener makes of the result.
    Guard(_windowId, [this] {
        _closeWindowStream.OnNext({this, _result});
        _closeWindowStream.OnCompleted();
    });
    // A window that is gone already still puts its things in order; it is freed only at the end of the frame.
    Deactivate(IsHidden() || !self ? Immediately::Yes : immediately);
    return true;
}

void Window::OnDestroyed() {
    _destroyWindowStream.OnNext({this, _result});
    _destroyWindowStream.OnCompleted();
}

} // namespace Purrfold
