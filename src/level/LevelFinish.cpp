#include "level/LevelFinish.h"

#include "board/World.h"
#include "state/outside/GameScene.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

void FinishLevel(StuffList) {
    World* world = World::Find();
    if (!world || !Service<Location>().IsLevel()) return;
    LevelJState& board = world->levelState;
    if (board.IsFinished || board.IsFailed) return;
    board.SetFinished(*Player().GetLevelByName(world->levelName));
    Player().IncreaseCompleteLevelCount(world->levelName);
    Player().UpdateLastLevel();
    Service<GameScene>().LoadMap();
}

} // namespace Purrfold
