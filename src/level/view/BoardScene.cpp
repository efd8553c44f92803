/*
 * Loads a level's saved state, makes it the board in play and builds the scene on it. The hub with
 * the world comes first, because the camera, the background and the view take their data from it,
 * directly or through one another. Once started, the hub begins the level, updates the world's
 * timers, and saves when focus is lost or the application quits.
 */
#include "level/view/BoardScene.h"

#include "board/World.h"
#include "board/view/BoardView.h"
#include "board/view/Glints.h"
#include "board/view/QuadHeal.h"
#include "board/view/WorldZoomDrag.h"
#include "data/catalogue/LevelData.h"
#include "engine/scene/Stage.h"
#include "engine/templates/Templates.h"
#include "level/BoardInPlay.h"
#include "level/LevelBegin.h"
#include "level/PowerReplenishment.h"
#include "level/WorldAutoAdd.h"
#include "level/view/WorldBackground.h"
#include "state/save/LevelPersistence.h"

namespace Purrfold {

namespace {

// Owns the board while its scene lives, and saves it whenever the player looks away.
class WorldHub final : public Component {
    // Declared ahead of the world because members are built from top to bottom and destroyed the
    // other way round.
    std::shared_ptr<LevelPersistence> _saved = Service<BoardInPlay>().Saved(); // outlives its world

public:
    World world;

    void OnStarted() override {
        world.levelState.Log();
        _power.Start();
        Owner().Add<WorldAutoAdd>().StartAutoAdd(world.levelData.AutoAdds);
        BeginLevel(world, Owner());
    }
    void OnFocus(bool hasFocus) override {
        if (hasFocus) return _power.Start(); // with what came meanwhile
        _power.Stop();
        Spawn(world.SaveAsync(true)).Release();
    }
    void OnUpdate() override { world.timers.Update(); }
    void OnQuit() override { Spawn(world.SaveAsync(false)).Release(); }

private:
    PowerReplenishment _power;
};

World& BuildWorld(Object& hub) {
    try {
        return hub.Add<WorldHub>().world;
    } catch (...) {
        // Half built, its state must not be saved, nor be found by the next try.
        Service<BoardInPlay>().Saved()->LoadAgain();
        // Passed on, so that BuildBoardScene does not continue without a world.
        throw;
    }
}

} // namespace

void KnowBoardComponents() {
    auto& registry = Service<ComponentRegistry>();
    // One name stands for the whole group, as they are registered together; building a further
    // scene stops here.
    if (registry.Find("ItemView")) return;
    registry.Add<ItemView>("ItemView", {{"picture", &ItemView::SetPicture}});
    registry.Add<ItemMotion>("ItemMotion");
    registry.Add<ItemTouch>("ItemTouch");
    registry.Add<QuadHeal>("QuadHeal");
    registry.Add<DurabilityScale>("DurabilityScale", {{"least", &DurabilityScale::MinScaleValue},
                                                      {"most", &DurabilityScale::MaxScaleValue}});
}

Object& BuildBoardScene(Scene& scene) {
    KnowBoardComponents();
    World& world = BuildWorld(scene.AddObject("World"));

    Object& eye = scene.AddObject("Camera");
    eye.Add<WorldCamera>();
    auto& camera = eye.Add<WorldZoomDrag>();
    camera.Init(world.board, world.levelData);
    if (!world.isFirstLoad) camera.LookAsBefore();

    scene.AddObject("Background").Add<WorldBackground>().Show(camera.BoardArea());
    Object& board = scene.AddObject("Board");
    auto& view = board.Add<BoardView>(world, camera);
    board.Add<Glints>(world.board, view.Effects());
    // Listeners add their parts when camera and view are complete, but before the world joins the
    // save.
    Service<BoardSceneBuilt>()(scene, view);
    world.JoinTheSave();
    return board;
}

Task<> OpenBoardScene(std::string levelName) {
    const auto saved = co_await LevelPersistence::GetInstanceAsync(levelName);
    // The lambda shares ownership of the state, which thus lives until the scene is built.
    Service<Stage>().ChangeScene(levelName, [saved](Scene& scene) {
        // Must come before the build: WorldHub asks BoardInPlay for the saved state as soon as it
        // is created.
        Service<BoardInPlay>().Enter(saved, SceneKindOf(saved->Name()));
        BuildBoardScene(scene);
    });
}

} // namespace Purrfold
