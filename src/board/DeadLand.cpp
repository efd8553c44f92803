/*
 * Spends healing points on dead land and wakes the cells whose need is met. Single cells, the
 * border of life and tapped items all go through Heal, which answers how many points a cell took,
 * so that a caller can carry the rest on to the next cell. Counts, flags and the index of border
 * land belong to the board and change while healing runs; cells are therefore gathered into a list
 * beforehand, or asked for anew after a heal.
 */
#include "board/DeadLand.h"

#include "board/CellSearch.h"
#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/LevelData.h"
#include "data/catalogue/TerrainLoader.h"
#include "data/formats/StuffKinds.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

#include <limits>
#include <tuple>

namespace Purrfold {

// DeadMax decides, not the DeadCount that is left: a need of 3 gives "d3", a need of 0 gives "s".
std::string DeadLand::GradeOf(const FieldState& ground) {
    return ground.DeadMax > 0 ? "d" + std::to_string(ground.DeadMax) : "s";
}

int DeadLand::Heal(CellCoords cell, int points, RewardSource source, std::optional<CellCoords> from) {
    Board& board = _world.board;
    const FieldState* ground = board.Find(cell);
    if (!ground || !ground->IsDead()) return 0;
    // Super dead land wakes only for a merge on it, or when it is healed as a whole.
    const bool isStrong = source == RewardSource::MERGE_HARD || source == RewardSource::COMPLETE_HEAL;
    if (ground->CheckFlag(FieldStatus::SUPER_DEAD) && !isStrong) return 0;

    const Board::Act act(board);
    // What the cell doesn't need stays with the caller: 5 points on a cell that lacks 3 give taken
    // 3 and left 0, and 2 remain to spend elsewhere.
    const int taken = std::clamp(points, 0, ground->DeadCount()), left = ground->DeadCount() - taken;
    // Copied before the cell changes, as ground points at the board's own state and the reward is
    // looked up only after the waking.
    const std::string grade = GradeOf(*ground);
    board.Tell(LandHealed{cell, taken, left, from, left == 0});
    board.SetDeadCount(cell, left);
    // A cell whose count is already 0 gets past this, too: it wakes, though the answer is 0
    // points.
    if (left > 0) return taken;

    board.SetAlive(cell);
    // On the grey land itself, or by what a merge gives.
    const bool isMerge = source == RewardSource::MERGE || source == RewardSource::MERGE_HARD;
    if (isMerge) board.ProgressAim("heal_field_by_merge");
    board.ProgressAim("heal_field");
    if (Service<Location>().IsCamp()) Player().Counters.Increment("camp_healed_fields");
    if (const DiedLandData* data = DiedLandLoader::Instance().Get(grade); data && data->DeadRewardPoints > 0)
        WorldRewards::Instance().GiveStuff(std::make_shared<StuffPoint>(data->DeadRewardPoints),
                                           RewardSource::COMPLETE_HEAL, nullptr, NearCell(cell));
    return taken;
}

void DeadLand::HealFull(CellCoords cell, RewardSource source) {
    // Heal cuts the huge number down to what the cell still lacks.
    Heal(cell, std::numeric_limits<int>::max(), source);
}

// On the largest levels land far from all life is healed, too, as it comes.
int DeadLand::HealByDistance(CellCoords center, int points, RewardSource source) {
    const Board& board = _world.board;
    std::vector<CellCoords> dead;
    std::ranges::copy_if(board.Cells(), std::back_inserter(dead), [&](CellCoords cell) {
        return board.At(cell).CheckFlag(FieldStatus::DEAD) && board.At(cell).IsRevealed();
    });
    // Squared distance orders as the true one does: from (5,5), the cell (6,7) counts 5 and comes
    // before (8,5) with 9. Equal distances go by X, then Y, so the order is fixed.
    std::ranges::stable_sort(dead, {}, [&](CellCoords cell) {
        const int x = cell.X - center.X, y = cell.Y - center.Y;
        return std::tuple(x * x + y * y, cell.X, cell.Y);
    });
    int left = points;
    // A cell that refuses takes 0, and the walk goes on to the next with the same points.
    for (auto cell = dead.begin(); cell != dead.end() && left > 0; ++cell)
        left -= Heal(*cell, left, source, center);
    return points - left;
}

bool DeadLand::CanHealAround() const {
    return std::ranges::any_of(_world.board.Indexes.DeadFields.Cells(), [&](CellCoords cell) {
        return _world.board.IsUsable(cell) && !_world.board.At(cell).CheckFlag(FieldStatus::SUPER_DEAD);
    });
}

int DeadLand::HealAround(CellCoords center, int points, RewardSource source) {
    const Board& board = _world.board;
    const Board::Act act(_world.board);
    int left = points;
    if (_world.levelData.LowPerformanceSearch) left -= HealByDistance(center, points, source);
    // Land that touches no life yet is reached only when nothing else is left that suns can wake.
    if (left > 0 && !board.Indexes.GetNearestBoundaryField(center)) {
        // One cell at most is healed here; the loop below then asks the index again, with whatever
        // points remain.
        const auto nearest = CollectNearestCells(board, center, 1, SEARCH_RANGE, [&](CellCoords cell) {
            return board.At(cell).CheckFlag(FieldStatus::DEAD);
        });
        if (!nearest.empty()) left -= Heal(nearest[0], left, source, center);
    }
    // The nearest border cell is looked up again for each pass, because a cell that wakes can
    // change where the border runs.
    while (left > 0) {
        const CellCoords* nearest = board.Indexes.GetNearestBoundaryField(center);
        if (!nearest) break;
        left -= Heal(CellCoords(*nearest), left, source, center);
    }
    const int used = points - left;
    if (used > 0) _world.board.ProgressAim("heal", {used});
    return used;
}

Refusal DeadLand::SpendHealingItem(ItemId id) {
    if (const Refusal why = _world.items.CanTap(id); why != Refusal::None) return why;
    const BoardItem& item = *_world.board.Find(id);
    const Board::Act act(_world.board);
    // Listed first and healed afterwards, so that the board doesn't change under the walk around
    // the item.
    std::vector<CellCoords> grey;
    ForNearestCells(_world.board, item.Cell, {item.Width(), item.Height()}, [&](CellCoords cell) {
        if (_world.board.At(cell).IsRevealed() && _world.board.At(cell).IsDead()) grey.push_back(cell);
    });
    if (grey.empty()) return Refusal::NothingToGive; // it waits for a better place
    for (const CellCoords cell : grey)
        HealFull(cell, RewardSource::COMPLETE_HEAL);
    _world.board.Remove(id, ItemRemoveSource::REWARDGIVEN);
    return Refusal::None;
}

void DeadLand::Kill(CellCoords cell, int deadCount) {
    _world.board.SetDead(cell, deadCount);
}

} // namespace Purrfold
