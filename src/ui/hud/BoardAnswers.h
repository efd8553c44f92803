// What the interface says to the board: it explains thorny land and celebrates a new wonder.
#pragma once

#include "board/BoardItem.h"
#include "engine/scene/Component.h"

#include <set>

namespace Purrfold {

class BoardView;

class BoardAnswers final : public Component {
public:
    void OnStarted() override;

private:
    void LookForWonders(CellCoords cell);
    void Celebrate(const BoardItem& wonder);

    BoardView* _view = nullptr;
    std::set<ItemId> _wonders; // those that the player knows
};

} // namespace Purrfold
