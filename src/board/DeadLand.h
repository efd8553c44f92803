// Dead land: takes healing until it lives.
#pragma once

#include "board/BoardEvents.h"
#include "state/outside/Rewards.h"

#include <optional>

namespace Purrfold {

class FieldState;
class World;

class DeadLand {
public:
    explicit DeadLand(World& world)
        : _world(world) {}

    // Gives up to so many points to one cell; returns how many it took. They come flying from a cell, if any.
    int Heal(CellCoords cell, int points, RewardSource source, std::optional<CellCoords> from = {});
    void HealFull(CellCoords cell, RewardSource source);
    bool CanHealAround() const; // there is grey land in the open that isn't thorny
    // Heals the land at the border of life, nearest first; returns how many points were used.
    int HealAround(CellCoords center, int points, RewardSource source);
    // What a healing item does when it is tapped: all land along its edges lives, and it is used up.
    Refusal SpendHealingItem(ItemId item);
    void Kill(CellCoords cell, int deadCount); // enemies do

    // The name of its record among the dead lands: how it looks and what healing it pays.
    static std::string GradeOf(const FieldState& ground);

private:
    int HealByDistance(CellCoords center, int points, RewardSource source);

    World& _world;
};

} // namespace Purrfold
