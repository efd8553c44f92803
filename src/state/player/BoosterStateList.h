// The player's boosters, each raising one quantity by a percentage for a while.
#pragma once

#include "data/rewards/BoostersLoader.h"
#include "framework/observe/EntityList.h"
#include "state/save/Json.h"

#include <map>

namespace Purrfold {

class StuffBooster;

struct BoosterState {
    std::string BoosterID;
    UtcDate AddTime;     // server time
    bool IsOver = false; // by a clock that may have been wrong

    const BoosterData* Proto() const;
    // A season's booster without a date lasts to the end of the season in which it was given.
    ServerTime GetExpireDate() const;
    bool IsExpired() const;
    bool IsOfSeason() const; // he has paid for it

    bool operator==(const BoosterState&) const = default;
    template <class Archive> void Fields(Archive& a) {
        a("BoosterID", BoosterID);
        // One that lasts for a season belongs to that of its day, whatever the clock shows now.
        if (const BoosterData* proto = Proto(); proto && proto->Duration != 0)
            a.Past("AddTime", AddTime);
        else
            a("AddTime", AddTime);
        a("IsOver", IsOver);
    }
};

class BoosterStateList : public EntityList<BoosterState> {
public:
    // Begins to count, and counts anew with each change and at the end of each booster.
    void Init();
    void Add(const StuffBooster& stuff); // unless its time has passed
    using EntityList::Add;
    void Calc(); // drops what has expired, a season's only by a server's time

    Signal<const BoosterState&> OverEvent; // it counts no more; the others still do

private:
    void EndExpired();

    Connection _onAdd, _onRemove, _nextEnd;
};

// What the boosters come to, for everybody who asks.
class BoosterSums {
public:
    int GetPercent(BoosterName name) const;      // rounded up
    float GetMultiplier(BoosterName name) const; // 1 when there is none
    Signal<> ChangeEvent;                        // after each recount

private:
    friend class BoosterStateList;
    std::map<BoosterName, float> _percents;
};

} // namespace Purrfold
