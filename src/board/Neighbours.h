// What the board asks of the cats and enemies, which live a floor above it. Until they move in, a new cat is
// only saved: it shows up with them.
#pragma once

#include "data/RewardOptions.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Purrfold {

struct CatData;
struct CatState;
struct EnemyData;

class CatsOnBoard {
public:
    virtual ~CatsOnBoard() = default;
    // Who has a name already is a guest, and lives elsewhere.
    virtual void AddCatAtCell(const CatData& cat, CellCoords cell, const std::string& nick = {});
    virtual void RemoveCat(CatState& cat);
    virtual void SellCat(CatState&) {}
    virtual void AddEnemyAtCell(const EnemyData& enemy, CellCoords cell);

    // The player's double tap on an item that waits for a cat.
    virtual void RequestCollect(CellCoords) {}
    virtual void RequestBuild(CellCoords) {}
    virtual void RequestGoFaster(std::int64_t /*cat*/) {}

    // Cats that were given a moment ago come out of a portal.
    virtual void AddCatNamesToShowPortalEffect(const std::vector<std::string>&) {}
};

} // namespace Purrfold
