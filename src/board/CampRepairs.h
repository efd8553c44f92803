// The camp is kept for the whole game, so it outlives changes of its table. Before it is built, this puts
// right what its save lacks.
#pragma once

#include "data/catalogue/LevelTables.h"
#include "data/tables/CsvLoader.h"
#include "state/board/LevelJState.h"

namespace Purrfold {

class CampRepairs {
public:
    // Works on the saved cells. Whatever loses its place there comes back in a bubble.
    CampRepairs(LevelJState& camp, Matrix<FieldState>& saved, std::vector<std::shared_ptr<ItemState>>& strays)
        : _camp(camp)
        , _saved(saved)
        , _strays(strays) {}
    void Run(const TextGrid& table);

private:
    void ConvertOldSave(const TextGrid& table);
    void PutSpecialItemsInPlace(const std::vector<CampItem>& items);
    void ResetCounters(const std::vector<CampItem>& items) const;
    void FindLostCatHouses();

    bool IsPlayed(CellCoords cell) const; // a cell is saved there
    bool Contains(std::string_view item) const;
    void Displace(CellCoords cell);

    LevelJState& _camp;
    Matrix<FieldState>& _saved;
    std::vector<std::shared_ptr<ItemState>>& _strays;
};

} // namespace Purrfold
