// An item to which units walk and on which they work: one at most is on its way, and one is there.
//
// It is for units that decide by a `FiniteMachine`. Cats and helpers follow graphs; they lay claim to an item
// by `BoardItem::Workers`.
#pragma once

#include "board/BoardItem.h"
#include "data/catalogue/CatData.h"

#include <functional>

namespace Purrfold {

class CatlikeFiniteMachine;
class MovingFiniteMachine;
class WorldAgents;

class ActionTarget {
public:
    using Walker = MovingFiniteMachine;
    using Worker = CatlikeFiniteMachine;
    using Done = std::function<void()>;

    // What a worker does on the way, and then. The seconds are those of a usual one.
    ActionTarget(WorldAgents& agents, ItemId target, CatAction moving, CatAction acting, float seconds)
        : item(target)
        , _agents(agents)
        , _moving(moving)
        , _acting(acting)
        , _seconds(seconds) {}
    virtual ~ActionTarget();

    const ItemId item;

    virtual bool CanMoveTo(const Walker& walker); // one that has turned to other things is forgotten
    virtual bool CanAct() const { return !_worker; }
    bool MoveTo(Walker& walker);
    bool Act(Worker& worker, Done done); // false: somebody is at work already
    void StopAnyActing();                // the player takes the item away
    void Forget(const Walker& walker);   // it went by itself

protected:
    WorldAgents& _agents;

private:
    const CatAction _moving, _acting;
    const float _seconds;
    Walker* _walker = nullptr;
    Worker* _worker = nullptr;
};

// Something to collect. A quick second tap sends a cat, whichever item that one chooses.
class ItemCollect final : public ActionTarget {
public:
    ItemCollect(WorldAgents& agents, ItemId target, float seconds)
        : ActionTarget(agents, target, CatAction::MOVE_NEAREST, CatAction::COLLECT, seconds) {}

    std::int64_t nextCollectTimestamp = 0; // server seconds; nobody comes before

    bool CanMoveTo(const Walker& walker) override;
    bool CanAct() const override;
    void Tap();

private:
    double _lastClick = -1; // game seconds
};

} // namespace Purrfold
