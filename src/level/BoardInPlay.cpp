/*
 * Switches which saved board the game runs on. Enter first takes leave of the old board, then
 * points Location at the state inside the new one and tells the scene. Location holds a plain
 * pointer into that state, so _saved has to keep the board alive as long: Leave clears the pointer
 * before it lets go.
 */
#include "level/BoardInPlay.h"

#include "state/money/MaxMoney.h"
#include "state/outside/GameScene.h"
#include "state/save/LevelPersistence.h"
#include "state/save/Saves.h"

namespace Purrfold {

SceneKind SceneKindOf(std::string_view level) {
    if (level == "Camp") return SceneKind::Camp;
    if (level == "Nursery") return SceneKind::Nursery;
    return level.starts_with("event_") ? SceneKind::Event : SceneKind::Level;
}

void BoardInPlay::Leave() {
    // No board, nobody to tell: a second Leave in a row does nothing.
    if (!_saved) return;
    MaxMoney::Instance().StopListening();
    auto& location = Service<Location>();
    Service<GameScene>().boardLeft(*location.LevelState); // which a reset may have replaced meanwhile
    location.LevelState = nullptr;
    _saved = nullptr;
}

void BoardInPlay::Enter(std::shared_ptr<LevelPersistence> board, SceneKind scene) {
    Leave();
    Service<Saves>().Play(nullptr);
    _saved = std::move(board);
    auto& location = Service<Location>();
    location.SetLevel(_saved->Name());
    location.Scene = scene;
    location.LevelState = &_saved->State();
    if (location.IsCamp()) MaxMoney::Instance().Listen(_saved->State());
    Service<GameScene>().boardEntered(_saved->State());
    if (scene == SceneKind::Map) Service<Saves>().Play(_saved); // elsewhere the world still has to be built
}

} // namespace Purrfold
