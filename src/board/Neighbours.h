// The few things that the board asks of the cats. Until they move in, a new cat is only saved: it shows up
// with them.
#pragma once

#include "data/RewardOptions.h"

namespace Purrfold {

struct CatData;

class CatsOnBoard {
public:
    virtual ~CatsOnBoard() = default;
    virtual void AddCatAtCell(const CatData& cat, CellCoords cell);
};

} // namespace Purrfold
