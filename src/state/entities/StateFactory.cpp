/*
 * Connects the generic state templates to the game: identifiers come from the player's counter,
 * and each kind of state is mapped to its collection on the current board. Registration, removal
 * and saved links all find their board through these OnScreen functions.
 */
#include "state/entities/StateFactory.h"

#include "engine/base/Log.h"
#include "state/board/LevelJState.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

std::int64_t StateFactory::DrawId() {
    return Player().DrawId();
}

void StateFactory::ReportClash(std::int64_t id) {
    LogError("Collection already contains item with ID " + std::to_string(id) + "! Player is outdated!");
}

namespace {
// The member pointer picks the collection. The result belongs to the board in play at this moment,
// so ask again rather than keep it across a change of board.
template <class T> StateFactoryCollection<T>* OfBoard(StateFactoryCollection<T> LevelJState::*collection) {
    LevelJState* board = Service<Location>().LevelState;
    return board ? &(board->*collection) : nullptr;
}
} // namespace

template <> StateFactoryCollection<ItemState>* OnScreen() {
    return OfBoard(&LevelJState::Items);
}
template <> StateFactoryCollection<CatState>* OnScreen() {
    return OfBoard(&LevelJState::Cats);
}
template <> StateFactoryCollection<EnemyState>* OnScreen() {
    return OfBoard(&LevelJState::Enemies);
}
template <> StateFactoryCollection<AutomergerState>* OnScreen() {
    return OfBoard(&LevelJState::Automergers);
}
template <> StateFactoryCollection<CatHouseState>* OnScreen() {
    return OfBoard(&LevelJState::CatHouses);
}

} // namespace Purrfold
