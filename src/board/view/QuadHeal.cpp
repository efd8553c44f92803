/*
 * Spends the item when it is tapped, and on dead land listens to the board's events until a cell
 * next to it is healed alive, then heals its own cell. Until Init has run a tap does nothing.
 */
#include "board/view/QuadHeal.h"

#include "board/CellSearch.h"
#include "board/World.h"

namespace Purrfold {

void QuadHeal::Init(World& world, const BoardItem& item) {
    _world = &world;
    _item = item.Id;
    if (world.board.At(item.Cell).IsDead())
        _waiting =
            world.board.Happened.Connect([this](const BoardEvents& events) { WakeWithNeighbours(events); });
}

void QuadHeal::OnPointerClick(const Touch&) {
    if (_world) _world->deadLand.SpendHealingItem(_item);
}

void QuadHeal::WakeWithNeighbours(const BoardEvents& events) {
    const BoardItem* item = _world->board.Find(_item);
    if (!item) return _waiting.Disconnect();
    bool isNeighbourAlive = false;
    ForNearestCells(_world->board, item->Cell, {item->Width(), item->Height()}, [&](CellCoords cell) {
        for (const BoardEvent& event : events)
            if (const auto* healed = std::get_if<LandHealed>(&event))
                isNeighbourAlive |= healed->isAlive && healed->cell == cell;
    });
    if (!isNeighbourAlive) return;
    // The cell is copied and the connection cut before HealFull, so that the events of this
    // healing can't start it again.
    const CellCoords cell = item->Cell;
    _waiting.Disconnect();
    _world->deadLand.HealFull(cell, RewardSource::MERGE_HARD);
}

} // namespace Purrfold
