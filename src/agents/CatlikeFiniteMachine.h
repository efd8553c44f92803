// A unit that decides by itself, walks to a cell and works there for a while: enemies live this way.
#pragma once

#include "agents/FiniteMachine.h"
#include "agents/Unit.h"
#include "board/BoardItem.h"

#include <optional>

namespace Purrfold {

class ActionTarget;
class WorldAgents;

class CatlikeFiniteMachine : public Unit, public FiniteMachine {
public:
    using CellTest = std::function<bool(CellCoords)>;
    using Then = std::function<void()>;

    CatlikeFiniteMachine(WorldAgents& agents, BoardPosition& saved)
        : Unit(saved)
        , _agents(agents) {}
    ~CatlikeFiniteMachine() override;

    virtual float HarvestMultiplier() const { return 1; }

    // False when it is there already. When the cell changes meanwhile, the walk ends, unless the test says
    // that it is still worth it.
    bool MoveToField(CellCoords cell, CellTest isStillWorthIt = {}, Then then = {});
    bool MoveToTarget(ActionTarget& target, CellTest isStillWorthIt = {});
    void SetTarget(ActionTarget* target); // leaves the one before
    void StopMove();
    bool IsMoving() const { return _way.has_value(); }

    enum class Bar { Shown, Hidden };
    void StartWork(float seconds, Then done, Bar bar = Bar::Shown);
    void StopWork(); // it stays undone
    bool IsWorking() const { return _work.has_value(); }
    void StopProgressTask(); // the same, and it decides anew

protected:
    virtual float GetSpeed() const = 0; // units a second
    void Act(float seconds);            // walks, works or decides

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
    void Work(float seconds);

    struct Way {
        CellCoords cell;
        Look look; // when it set out
        CellTest isStillWorthIt;
        Then then;
    };
    struct Job {
        float seconds, elapsed;
        Then done;
        Bar bar;
    };
    std::optional<Way> _way;
    std::optional<Job> _work;
    ActionTarget* _target = nullptr;
};

} // namespace Purrfold
