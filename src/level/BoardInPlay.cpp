#include "level/BoardInPlay.h"

#include "state/money/MaxMoney.h"
#include "state/outside/GameScene.h"
#include "state/save/LevelPersistence.h"

namespace Purrfold {

SceneKind SceneKindOf(std::string_view level) {
    if (level == "Camp") return SceneKind::Camp;
    if (level == "Nursery") return SceneKind::Nursery;
    return level.starts_with("event_") ? SceneKind::Event : SceneKind::Level;
}

void BoardInPlay::Leave() {
    if (!_saved) return;
    MaxMoney::Instance().StopListening();
    Service<GameScene>().boardLeft(_saved->State());
    Service<Location>().LevelState = nullptr;
    _saved = nullptr;
}

void BoardInPlay::Enter(std::shared_ptr<LevelPersistence> board, SceneKind scene) {
    Leave();
    _saved = std::move(board);
    auto& location = Service<Location>();
    location.SetLevel(_saved->Name());
    location.Scene = scene;
    location.LevelState = &_saved->State();
    if (location.IsCamp()) MaxMoney::Instance().Listen(_saved->State());
    Service<GameScene>().boardEntered(_saved->State());
}

} // namespace Purrfold
