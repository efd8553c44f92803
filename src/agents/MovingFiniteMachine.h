// A unit that decides by itself and finds its way over the board: to a cell, to a point, or where it is
// pushed.
#pragma once

#include "agents/FiniteMachine.h"
#include "agents/Unit.h"
#include "board/BoardItem.h"

#include <optional>

namespace Purrfold {

class ActionTarget;
class WorldAgents;

class MovingFiniteMachine : public Unit, public FiniteMachine {
public:
    using CellTest = std::function<bool(CellCoords)>;
    using Then = std::function<void()>;

    MovingFiniteMachine(WorldAgents& agents, BoardPosition& saved)
        : Unit(saved)
        , _agents(agents) {}
    ~MovingFiniteMachine() override;

    // False when it is there already. When the cell changes meanwhile, the walk ends, unless the test says
    // that it is still worth it.
    bool MoveToField(CellCoords cell, CellTest isStillWorthIt = {}, Then then = {});
    bool MoveToTarget(ActionTarget& target, CellTest isStillWorthIt = {});
    void SetTarget(ActionTarget* target); // leaves the one before

    // Ranges count in half cells. Who is within the first has arrived; who comes from farther off walks on
    // until the second.
    struct ArrivalRanges {
        float near, walked;
    };
    void MoveToPoint(Vec2 point, ArrivalRanges ranges, Then then = {});
    bool PointInRange(Vec2 point, float range) const; // in units
    void MoveToPointInstant(Vec2 point) { SetPlace(point); }
    void MoveToFieldInstant(CellCoords cell) { MoveToPointInstant(MiddleOf(cell)); }
    // Slides there, up to the indent (in units) beside the point; a walk goes on from there.
    void PushToPoint(Vec2 point, float indent, Then then = {});
    void StopMove();
    bool IsMoving() const { return _way || _push; }
    std::optional<CellCoords> GetFieldUnder() const; // none below clouds and off the land

    // For the present action, in those whose `GetSpeed` heeds it.
    void BoostSpeed(float boost) { SpeedBoost = boost; }
    float SpeedBoost = 1;
    void CompleteAction() override;

protected:
    virtual float GetSpeed() const = 0; // units a second, asked when a walk begins
    void Move(float seconds);

    WorldAgents& _agents;

private:
    // What a change of a cell is seen by.
    struct Look {
        ItemId item;
        bool isUsable, isActive;
        bool operator==(const Look&) const = default;
    };
    Look LookAt(CellCoords cell) const;
    void Walk(float seconds);
    void Slide(float seconds);

    struct Goal {
        CellCoords cell;
        Look look; // when it set out
        CellTest isStillWorthIt;
    };
    struct Way {
        Vec2 target;
        float range, speed;
        Then then;
        std::optional<Goal> goal; // none: just a point
    };
    struct Push {
        Vec2 from, to;
        Then then;
        float elapsed = 0;
    };
    std::optional<Way> _way;
    std::optional<Push> _push;
    ActionTarget* _target = nullptr;
};

} // namespace Purrfold
