// A window of the interface: opened through the window manager, closed once, with a result.
//
// Most windows are a `Popup`; `ui/windows/MessageWindow.h` shows how little one costs.
#pragma once

#include "engine/ui/Canvas.h"
#include "framework/windows/Activatable.h"

#include <any>
#include <string>

namespace Purrfold {

enum class DialogButtonType { None = 0, Ok = 1, Cancel = 2, Yes = 4, No = 8 };

class Window;

// What a window reports when it ends; empty when it had nothing to say.
struct WindowResult {
    Window* window;
    std::any value;

    template <class T> T ValueOr(T otherwise) const {
        const T* found = std::any_cast<T>(&value);
        return found ? *found : otherwise;
    }
};

class Window : public Component, public ActivatableBase {
public:
    // Settings of the window's template
    void SetWindowGroup(std::string group) { _windowGroup = std::move(group); }
    void SetUnique(bool unique) { _isUnique = unique; }
    void SetOverlap(bool overlap) { _overlap = overlap; }

    const std::string& WindowId() const { return _windowId; }
    const std::string& WindowGroup() const { return _windowGroup; }
    bool IsUnique() const { return _isUnique; } // keeps others of its group waiting
    bool Overlap() const { return _overlap; }   // hides the one below it
    Canvas& OwnCanvas() const { return Need<Canvas>(); }

    // False when it was closed before. One that is still appearing closes as soon as it stands.
    bool Close(Immediately immediately = Immediately::No);
    bool IsClosed() const { return _isClosed; }
    // The player has seen enough: he touched what lies beside it, or pressed Escape. Not every window minds.
    virtual void TurnAway() {}

    // One result, when it closes; one when it is destroyed.
    IObservable<WindowResult>& CloseWindowStream() { return _closeWindowStream; }
    IObservable<WindowResult>& DestroyWindowStream() { return _destroyWindowStream; }

    // Given before the window shows. Throws when they are not the ones that this window takes.
    virtual void AcceptArgs(const std::any& args) = 0;

    void OnDestroyed() override;

protected:
    void SetResult(std::any result) { _result = std::move(result); }
    const std::any& Result() const { return _result; }

private:
    friend class WindowManager;
    std::string _windowId, _windowGroup;
    bool _isUnique = false, _overlap = false;
    bool _isClosed = false;
    std::any _result;
    Lifetime _closingLater;
    ObservableImpl<WindowResult> _closeWindowStream, _destroyWindowStream;
};

} // namespace Purrfold
