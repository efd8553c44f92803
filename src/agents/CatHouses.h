// Where cats sleep, and where rested ones wait while there are enough of them outside.
//
// The cats of a house sleep one after another, in the order in which they came, on the server's clock: what
// passed while the game was closed counts. Which cats are in a house is saved with the cats.
#pragma once

#include "board/BoardItem.h"
#include "engine/base/Signal.h"
#include "state/entities/CatState.h"

#include <set>
#include <vector>

namespace Purrfold {

class WorldAgents;
struct CatHouseSettings;

struct CatHouse {
    ItemId item;
    std::shared_ptr<CatHouseState> state;
    const CatHouseSettings* settings;
    std::set<std::int64_t> reserves; // cats for whom a bed is kept; until the board is left

    std::int64_t StateID() const { return state->ID; }
    int GetCount() const { return int(reserves.size() + state->CatIDs.Count() + state->IdleCatIDs.Count()); }
    int GetFreeSpots() const;
    bool HasIdleCat() const { return !state->IdleCatIDs.IsEmpty(); }
};

class CatHouses {
public:
    explicit CatHouses(WorldAgents& agents)
        : _agents(agents) {}

    void Init(); // brings the cats home that were there when the game was saved
    void Update();

    const std::vector<CatHouse>& All() const { return _houses; }
    const CatHouse* Find(std::int64_t stateId) const;
    const CatHouse* FindByItem(ItemId item) const;
    const CatHouse* FindAt(CellCoords cell) const;
    const CatHouse* GetCatHouse() const; // the emptiest one that has room
    const CatHouse* GetCatHouseWithIdleCat() const;
    int GetFreeSpots() const;                                  // in all of them
    std::int64_t SecondsToWakeUp(const CatHouse& house) const; // of the one who sleeps now; 0: nobody

    std::int64_t WakeupTimeOfAll() const; // server seconds, when the last sleeper wakes by himself; 0: nobody

    // Keeps a bed for a cat. Whoever reserved it cancels that when the cat goes to bed or elsewhere.
    bool Reserve(const CatHouse& house, const CatState& cat); // false when it is full
    void CancelReserve(const CatHouse& house, const CatState& cat);
    void CancelReserves(const CatState& cat); // in all houses
    bool CanPutCat(const CatHouse& house, const CatState& cat) const;

    // False when it is full: then nothing has changed.
    bool AddCat(const CatHouse& house, CatState& cat); // to sleep
    bool IdleCat(const CatHouse& house, CatState& cat);
    void RemoveCat(CatState& cat); // it comes out, rested when it had slept
    void ConvertAllCatsFromSleepToIdle(const CatHouse& house);
    void RemoveBestSleepingCat(const CatHouse& house);

private:
    std::set<std::int64_t>& ReservesOf(const CatHouse& house);
    void Register(const BoardItem& item);
    void Unregister(const BoardItem& item, ItemRemoveSource source);
    bool HasRoom(const CatHouse& house) const; // and is open
    void WakeSleepers(const CatHouse& house);
    double GetFullSleep(const CatState& cat, const CatHouse& house) const;
    std::shared_ptr<CatState> FindSleeper(const CatHouse& house) const;
    void ConvertCatFromSleepToIdle(const CatHouse& house, CatState& cat);
    std::vector<std::shared_ptr<CatState>> CatsOf(const UniqueEntityList<std::int64_t>& ids) const;

    WorldAgents& _agents;
    std::vector<CatHouse> _houses;
    Lifetime _life;
};

} // namespace Purrfold
