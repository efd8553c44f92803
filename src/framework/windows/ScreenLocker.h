// Overlays that cover the whole screen while something runs: the game's start, a change of scene, a short
// wait.
#pragma once

#include "engine/motion/Tween.h"
#include "framework/windows/Activatable.h"

#include <functional>
#include <map>
#include <optional>

namespace Purrfold {

class AlphaGroup;

enum class LockerType { GameLoader = 0, SceneLoader = 1, BusyWait = 2 };
const char* NameOf(LockerType type);

class ScreenLocker : public Component, public ActivatableBase {
public:
    virtual LockerType Type() const = 0;
    // Ends a running transition at once; false when there was none.
    virtual bool Force() = 0;
};

// Fades in and out. The start-up overlay is there at once: nothing is behind it yet.
class FadingLocker final : public ScreenLocker {
public:
    static constexpr float FadeSeconds = 1;

    void SetType(int type) { _type = static_cast<LockerType>(type); }
    LockerType Type() const override { return _type; }
    void Activate(Immediately immediately) override;
    void Deactivate(Immediately immediately) override;
    bool Force() override;

private:
    void FadeTo(float alpha, ActivatableState after);
    void Finish(float alpha, ActivatableState state);
    AlphaGroup& Group() const;

    LockerType _type = LockerType::BusyWait;
    Tween _tween;
};

class IScreenLockerManager {
public:
    virtual ~IScreenLockerManager() = default;
    virtual bool IsLocked() const = 0;
    virtual void Lock(LockerType type, std::function<void()> shown) = 0;
    // Without a type: all. Told once for each that went away.
    virtual void Unlock(std::function<void(LockerType)> gone, std::optional<LockerType> type) = 0;

    void Lock(LockerType type) { Lock(type, nullptr); }
    void Unlock(std::optional<LockerType> type = {}) { Unlock(nullptr, type); }
};

// At most one overlay of each type. Touches are locked while any is there.
class ScreenLockerManager final : public IScreenLockerManager {
public:
    using Template = std::function<ScreenLocker&()>;

    ScreenLockerManager()
        : ScreenLockerManager(TemplatesOfTheGame()) {}
    explicit ScreenLockerManager(std::map<LockerType, Template> templates)
        : _templates(std::move(templates)) {}
    ~ScreenLockerManager() override;
    static std::map<LockerType, Template> TemplatesOfTheGame();

    bool IsLocked() const override { return _lockId > 0; }
    void Lock(LockerType type, std::function<void()> shown) override;
    void Unlock(std::function<void(LockerType)> gone, std::optional<LockerType> type) override;
    using IScreenLockerManager::Lock;
    using IScreenLockerManager::Unlock;

private:
    struct Active {
        Ref<ScreenLocker> locker;
        std::int64_t number; // tells a locker from the one that replaced it
        Connection waiting;
    };

    void Remove(LockerType type);
    void Vanish(LockerType type, std::int64_t number, const std::function<void(LockerType)>& gone);
    void HoldTouches(bool hold);

    std::map<LockerType, Template> _templates;
    std::map<LockerType, Active> _activeLockers;
    std::int64_t _counter = 0;
    int _lockId = 0;
};

} // namespace Purrfold
