/*
 * Puts overlays over the screen, fades them and keeps touches locked while one is registered. Lock
 * makes the overlay from its template, enters it in _activeLockers under a new number and
 * activates it; Unlock deactivates it, and Vanish removes it once it is Inactive. The manager's
 * callbacks hang on the state changes that FadingLocker reports. Such a callback may call Lock or
 * Unlock again, so entries are looked up anew afterwards and compared by number.
 */
#include "framework/windows/ScreenLocker.h"

#include "engine/scene/Stage.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Groups.h"
#include "framework/windows/TouchHelper.h"

namespace Purrfold {

const char* NameOf(LockerType type) {
    switch (type) {
    case LockerType::GameLoader:
        return "GameLoader";
    case LockerType::SceneLoader:
        return "SceneLoader";
    case LockerType::BusyWait:
        return "BusyWait";
    }
    return "";
}

AlphaGroup& FadingLocker::Group() const {
    return Need<AlphaGroup>();
}

// The tween is killed first, or it would go on changing the alpha. The state comes last, so that
// whoever hears of it finds the alpha already set.
void FadingLocker::Finish(float alpha, ActivatableState state) {
    _tween.Kill();
    Group().SetAlpha(alpha);
    SetState(state);
}

void FadingLocker::FadeTo(float alpha, ActivatableState after) {
    _tween.Kill();
    _tween = Tween::Fade(Group(), alpha, FadeSeconds).Unscaled().With(Ease::Linear).OnComplete([=, this] {
        SetState(after);
    });
}

void FadingLocker::Activate(Immediately immediately) {
    // The GameLoader is Active when this returns, so Lock sees IsShown and calls its callback
    // directly instead of waiting for a change.
    if (immediately == Immediately::Yes || _type == LockerType::GameLoader)
        return Finish(1, ActivatableState::Active);
    Group().SetAlpha(0);
    SetState(ActivatableState::ToActive);
    FadeTo(1, ActivatableState::Active);
}

void FadingLocker::Deactivate(Immediately immediately) {
    if (immediately == Immediately::Yes) return Finish(0, ActivatableState::Inactive);
    SetState(ActivatableState::ToInactive);
    FadeTo(0, ActivatableState::Inactive);
}

// Finish goes through SetState, so those who wait for the end of the fade are told before this
// returns.
bool FadingLocker::Force() {
    if (State() == ActivatableState::ToActive)
        Finish(1, ActivatableState::Active);
    else if (State() == ActivatableState::ToInactive)
        Finish(0, ActivatableState::Inactive);
    else
        return false;
    return true;
}

std::map<LockerType, ScreenLockerManager::Template> ScreenLockerManager::TemplatesOfTheGame() {
    std::map<LockerType, Template> templates;
    for (const LockerType type : {LockerType::GameLoader, LockerType::SceneLoader, LockerType::BusyWait})
        templates[type] = [type]() -> ScreenLocker& {
            Object& overlay = Service<Templates>().Instantiate(std::string("Lockers/") + NameOf(type));
            if (ScreenLocker* locker = overlay.Find<ScreenLocker>()) return *locker;
            // The broken overlay must not stay in the scene. Guard in Lock takes the exception,
            // and made stays null there.
            overlay.Destroy();
            throw std::logic_error("Screen locker must implements IScreenLocker.");
        };
    return templates;
}

ScreenLockerManager::~ScreenLockerManager() {
    // Remove erases the entry whether or not its locker still exists, so the loop comes to an end.
    while (!_activeLockers.empty())
        Remove(_activeLockers.begin()->first);
}

void ScreenLockerManager::HoldTouches(bool hold) {
    // One lock of TouchHelper serves all overlays: while an id is held, a further overlay takes no
    // new one.
    if (hold == IsLocked()) return;
    auto& touches = Service<TouchHelper>();
    if (hold)
        _lockId = touches.Lock();
    else
        touches.Unlock(std::exchange(_lockId, 0));
}

void ScreenLockerManager::Remove(LockerType type) {
    const auto found = _activeLockers.find(type);
    if (found == _activeLockers.end()) return;
    const Active active = std::move(found->second);
    _activeLockers.erase(found);
    if (active.locker) active.locker->Owner().Destroy();
}

void ScreenLockerManager::Lock(LockerType type, std::function<void()> shown) {
    // A locker of this type that is still on its way ends it first, so that whoever waits for it hears.
    if (const auto old = _activeLockers.find(type); old != _activeLockers.end()) {
        if (const Ref<ScreenLocker> locker = old->second.locker) locker->Force();
        Remove(type);
    }
    ScreenLocker* made = nullptr;
    // Whoever waits for the overlay must go on without it, too, when its template is broken.
    if (const auto found = _templates.find(type); found != _templates.end())
        Guard("ScreenLockerManager", [&] { made = &found->second(); });
    if (!made) {
        LogWarning(std::string("There is no screen prefab for the ") + NameOf(type) + " lock type.");
        // The overlay removed above may have been the last one, so what is left decides whether
        // touches stay locked.
        HoldTouches(!_activeLockers.empty());
        if (shown) shown();
        return;
    }
    ScreenLocker& locker = *made;
    Service<Stage>().KeepAcrossScenes(locker.Owner());
    Active& active = _activeLockers[type] = Active{locker, ++_counter, {}};
    HoldTouches(true);
    locker.Activate(Immediately::No);
    if (!shown) return;
    if (locker.IsShown()) return shown();
    active.waiting = locker.ActivatableStateChangesStream().Subscribe([shown](ActivatableState state) {
        if (state == ActivatableState::Active) shown();
    });
}

void ScreenLockerManager::Unlock(std::function<void(LockerType)> gone, std::optional<LockerType> type) {
    // The numbers are noted first, because callbacks may change the map during the loop.
    std::vector<std::pair<LockerType, std::int64_t>> leaving;
    for (const auto& [lockerType, active] : _activeLockers)
        if (!type || *type == lockerType) leaving.emplace_back(lockerType, active.number);
    for (const auto& [lockerType, number] : leaving) {
        // Ends what was under way, with its callbacks; one of them may have put up another locker.
        if (const auto found = _activeLockers.find(lockerType); found != _activeLockers.end())
            if (const Ref<ScreenLocker> locker = found->second.locker) locker->Force();
        // Say number 1 is forced and its shown callback locks the same type again as number 2. The
        // entry found now has number 2, so it stays, and gone is called for the one that left.
        const auto found = _activeLockers.find(lockerType);
        if (found == _activeLockers.end() || found->second.number != number) {
            if (gone) gone(lockerType);
            continue;
        }
        found->second.waiting.Disconnect();
        ScreenLocker& locker = *found->second.locker;
        const auto vanish = [this, lockerType, number, gone] { Vanish(lockerType, number, gone); };
        // A locker that is hidden already has no change to Inactive ahead that could call vanish.
        if (locker.IsHidden()) {
            vanish();
            continue;
        }
        // Subscribed before Deactivate, so that a locker which turns Inactive at once is heard
        // too.
        found->second.waiting =
            locker.ActivatableStateChangesStream().Subscribe([vanish](ActivatableState state) {
                if (state == ActivatableState::Inactive) vanish();
            });
        locker.Deactivate(Immediately::No);
    }
}

void ScreenLockerManager::Vanish(LockerType type, std::int64_t number,
                                 const std::function<void(LockerType)>& gone) {
    const auto callback = gone; // its connection ends with the locker
    const auto found = _activeLockers.find(type);
    if (found != _activeLockers.end() && found->second.number == number) Remove(type);
    // Touches are free again before the callback runs, unless another overlay remains.
    HoldTouches(!_activeLockers.empty());
    if (callback) callback(type);
}

} // namespace Purrfold
