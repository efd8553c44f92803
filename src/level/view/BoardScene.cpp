#include "level/view/BoardScene.h"

#include "board/World.h"
#include "board/view/BoardView.h"
#include "board/view/QuadHeal.h"
#include "board/view/WorldZoomDrag.h"
#include "engine/scene/Stage.h"
#include "engine/templates/Templates.h"
#include "level/PowerReplenishment.h"
#include "level/view/WorldBackground.h"
#include "state/money/MaxMoney.h"
#include "state/outside/Location.h"
#include "state/save/LevelPersistence.h"

namespace Purrfold {

namespace {

// Owns the board while its scene lives, and saves it whenever the player looks away.
class WorldHub final : public Component {
public:
    World world;

    void OnStarted() override {
        _power.Start();
        if (world.isFirstLoad) Service<LevelStart>().OnFirstLoad(world);
    }
    void OnFocus(bool hasFocus) override {
        if (hasFocus) return _power.Start(); // with what came meanwhile
        _power.Stop();
        Spawn(world.SaveAsync(true)).Release();
    }
    void OnQuit() override { Spawn(world.SaveAsync(false)).Release(); }

private:
    PowerReplenishment _power;
};

void KnowBoardComponents() {
    auto& registry = Service<ComponentRegistry>();
    if (registry.Find("ItemView")) return;
    registry.Add<ItemView>("ItemView", {{"picture", &ItemView::SetPicture}});
    registry.Add<ItemMotion>("ItemMotion");
    registry.Add<ItemTouch>("ItemTouch");
    registry.Add<QuadHeal>("QuadHeal");
}

SceneKind KindOf(const std::string& level) {
    if (level == "Camp") return SceneKind::Camp;
    if (level == "Nursery") return SceneKind::Nursery;
    return level.starts_with("event_") ? SceneKind::Event : SceneKind::Level;
}

} // namespace

void LevelStart::OnFirstLoad(World& world) {
    world.StartLevel();
}

Object& BuildBoardScene(Scene& scene) {
    KnowBoardComponents();
    Object& hub = scene.AddObject("World");
    World& world = hub.Add<WorldHub>().world;

    Object& eye = scene.AddObject("Camera");
    eye.Add<WorldCamera>();
    auto& camera = eye.Add<WorldZoomDrag>();
    camera.Init(world.board, world.levelData);

    scene.AddObject("Background").Add<WorldBackground>().Show(camera.BoardArea());
    Object& board = scene.AddObject("Board");
    auto& view = board.Add<BoardView>(world, camera);
    Service<BoardSceneBuilt>()(scene, view);
    return board;
}

Task<> OpenBoardScene(std::string levelName) {
    const auto saved = co_await LevelPersistence::GetInstanceAsync(levelName);
    Service<Stage>().ChangeScene(levelName, [saved, levelName](Scene& scene) {
        auto& location = Service<Location>();
        location.SetLevel(levelName);
        location.Scene = KindOf(levelName);
        location.LevelState = &saved->State();
        if (location.IsCamp())
            MaxMoney::Instance().Listen(saved->State());
        else
            MaxMoney::Instance().StopListening();
        // The board's saved state lives as long as its scene.
        struct Keeper final : Component {
            std::shared_ptr<LevelPersistence> saved;
        };
        scene.AddObject("Saved").Add<Keeper>().saved = saved;
        BuildBoardScene(scene);
    });
}

} // namespace Purrfold
