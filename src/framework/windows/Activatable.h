// What is shown and hidden, possibly with a movement between.
#pragma once

#include "framework/observe/Observable.h"

namespace Purrfold {

// Describes showing and hiding by two resting states and two passing ones, with a stream that
// tells of changes. The yes-or-no questions are all derived from State, so an implementer supplies
// just the state, its stream and the two movements.
enum class ActivatableState { Inactive = 0, Active = 1, ToActive = 2, ToInactive = 3 };
enum class Immediately { No, Yes };

class IActivatable {
public:
    virtual ~IActivatable() = default;
    virtual ActivatableState State() const = 0;
    virtual IObservable<ActivatableState>& ActivatableStateChangesStream() = 0;
    virtual void Activate(Immediately immediately) = 0;
    virtual void Deactivate(Immediately immediately) = 0;

    bool IsShown() const { return State() == ActivatableState::Active; }
    bool IsHidden() const { return State() == ActivatableState::Inactive; }
    bool IsShownOrAppearing() const { return IsShown() || State() == ActivatableState::ToActive; }
    // The exact opposite of the question above, so ToInactive counts as hidden although the
    // movement is still going on.
    bool IsHiddenOrDisappearing() const { return !IsShownOrAppearing(); }
};

// The state and its stream, for those who are shown and hidden.
class ActivatableBase : public IActivatable {
public:
    ActivatableState State() const final { return _state; }
    IObservable<ActivatableState>& ActivatableStateChangesStream() final { return _changes; }

protected:
    void SetState(ActivatableState state) {
        // Setting the same state again tells nobody.
        if (state == _state) return;
        // Stored before the telling, so a listener that reads State finds the new value.
        _state = state;
        _changes.OnNext(state);
    }

private:
    ActivatableState _state = ActivatableState::Inactive;
    ObservableImpl<ActivatableState> _changes;
};

} // namespace Purrfold
