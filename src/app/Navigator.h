// Carries out the moves between places. One move runs like this, always in this order:
//
//     the board that is left is saved, the loading screen covers everything
//     the old scene is destroyed, property subscriptions are cleared
//     the new place's saved state is prepared and becomes the board in play
//     the new objects are created, the way is paid, "loaded" is told, the started hooks run
//     the loading screen goes
//
// An error on the way is told, and leads to the map: never to a loading screen that stays.
#pragma once

#include "app/ProgressManager.h"
#include "engine/time/Task.h"
#include "state/outside/GameScene.h"
#include "state/outside/Location.h"

#include <functional>

namespace Purrfold {

class Navigator final : public GameScene {
public:
    bool LoadCamp() override { return Begin({SceneKind::Camp, "Camp"}); }
    bool LoadNursery(int power = 0) override { return Begin({SceneKind::Nursery, "Nursery", power}); }
    bool LoadMap() override { return Begin({SceneKind::Map, "Camp"}); }
    bool LoadLevel(const std::string& name, int power = 0) override {
        return Begin({SceneKind::Level, name, power});
    }
    bool ReplayLevel(const std::string& name, int power = 0) override;
    bool LoadEvent(const std::string& levelName) override { return Begin({SceneKind::Event, levelName}); }
    bool RefreshCurrentScene() override;
    bool ResetCamp() override;
    bool ReloadGame(std::function<void()> replace) override;
    bool IsMoving() const override { return _isMoving; }

private:
    struct Place {
        SceneKind scene = SceneKind::None;
        std::string level;
        int power = 0; // what it costs to get there
        enum class Saves { Here, InTheCloudToo, Nothing } leaving = Saves::Here;
        std::function<Task<>()> before = {}; // while nothing is on screen
    };

    bool Begin(Place place);
    bool MayBegin(const std::string& where);
    Task<> Move(Place place);
    Task<> Reload(std::function<void()> replace);
    Task<bool> BeginAgain();
    Task<> Leave(Place::Saves saves);
    Task<> Enter(Place place);
    Task<Place> Prepare(Place place);
    Task<> Show(Place place);

    bool _isMoving = false;
    std::shared_ptr<ReportedProgress> _loading; // of this move
    Lifetime _life;
};

} // namespace Purrfold
