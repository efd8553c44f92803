#include "board/Neighbours.h"

#include "data/catalogue/CatData.h"
#include "state/board/LevelJState.h"
#include "state/outside/Location.h"

namespace Purrfold {

void CatsOnBoard::AddCatAtCell(const CatData& cat, CellCoords cell) {
    LevelJState* board = Service<Location>().LevelState;
    if (!board) return;
    const BoardPosition middle{float(cell.X) + 0.5f, float(cell.Y) + 0.5f, 0};
    StateFactory::RegisterState(
        std::make_shared<CatState>(cat.Name, std::string(), CatStatus::ACTIVE, cat.MaxStamina, middle),
        board->Cats);
}

} // namespace Purrfold
