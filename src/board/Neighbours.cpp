/*
 * Creates cats and enemies as state alone, centred on the given cell; a cat is registered with the
 * board of the current location.
 */
#include "board/Neighbours.h"

#include "data/catalogue/CatData.h"
#include "state/board/LevelJState.h"
#include "state/outside/Location.h"

namespace Purrfold {

namespace {
// Cell (2, 5) gives (2.5, 5.5).
BoardPosition MiddleOf(CellCoords cell) {
    return {float(cell.X) + 0.5f, float(cell.Y) + 0.5f, 0};
}
} // namespace

void CatsOnBoard::AddCatAtCell(const CatData& cat, CellCoords cell, const std::string& nick) {
    LevelJState* board = Service<Location>().LevelState;
    // Without a board there is nowhere to register the cat, and none is made.
    if (!board) return;
    auto state =
        std::make_shared<CatState>(cat.Name, nick, CatStatus::ACTIVE, cat.MaxStamina, MiddleOf(cell));
    state->IsGuest = !nick.empty();
    StateFactory::RegisterState(std::move(state), board->Cats);
}

void CatsOnBoard::RemoveCat(CatState& cat) {
    cat.ProceedRemove();
}

void CatsOnBoard::AddEnemyAtCell(const EnemyData& enemy, CellCoords cell) {
    EnemyState::Create(enemy.Name, EnemyStatus::SEARCH_TARGET, MiddleOf(cell), enemy.HealthPower);
}

} // namespace Purrfold
