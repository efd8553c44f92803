// The saved state of the board in play: the one on screen, or the camp's while the map is shown.
#pragma once

#include "state/outside/Location.h"

#include <memory>

namespace Purrfold {

class LevelPersistence;

class BoardInPlay {
public:
    // The player is there now. Whoever follows the old board is told before it goes.
    void Leave(); // nobody plays on it any more
    void Enter(std::shared_ptr<LevelPersistence> board, SceneKind scene);
    const std::shared_ptr<LevelPersistence>& Saved() const { return _saved; }

private:
    std::shared_ptr<LevelPersistence> _saved;
};

// By its name: "Camp", "event_festival", "level_1".
SceneKind SceneKindOf(std::string_view level);

} // namespace Purrfold
