// What somebody who knows his way about does with his next turn at home. Each turn is one touch: a tap, a
// drag, a purchase.
#pragma once

#include "agents/WorldAgents.h"
#include "board/World.h"

#include <map>
#include <set>

namespace Purrfold {

class HomeTurns {
public:
    // He hurries a cat that would have gone there by itself: no work of his own.
    static constexpr const char* waits = "send cat";
    // The name of what he did; empty: he sees nothing to do.
    std::string Act(World& world, WorldAgents& agents);
    void Reset() { _boughtAt.clear(); } // a new visit

private:
    static constexpr int tight = 6; // free cells, below which nothing more is brought out

    bool Claim(const World& world) const;
    bool OpenCloud(World& world) const;
    bool UseKey(World& world) const;
    bool Merge(World& world) const;
    bool MergeCats(World& world, WorldAgents& agents) const;
    bool Unpack(World& world) const; // bubbles and chests
    bool TakeMoney(World& world) const;
    bool Brighten(World& world) const; // suns on grey land
    bool TakeFromStore(World& world) const;
    bool TakeTimedChest() const;
    bool SendACat(World& world) const;
    bool Improve(World& world) const; // ruins, lighthouse, market
    // The money that alone he lacks for a landmark: he saves it.
    static std::set<MoneyName> SavedFor(const World& world);
    bool WakeAHelper(WorldAgents& agents) const;
    bool Shop(World& world, const WorldAgents& agents);
    bool MakeRoom(World& world) const;

    static bool Drop(World& world, ItemId item, CellCoords to);
    static bool Bring(World& world, const std::vector<const BoardItem*>& alike);
    static bool IsWorthIt(const std::string& good, const World& world, const WorldAgents& agents);
    template <class Test> static const BoardItem* FindItem(const World& world, Test test);
    static bool Tap(World& world, const BoardItem& item);

    std::map<std::string, int> _boughtAt; // in this visit
};

} // namespace Purrfold
