// Things that fly past the board instead of lying on it. Caught in time they leave something behind; they are
// not saved.
#pragma once

#include "board/BoardEvents.h"
#include "board/rewards/WorldRewards.h"

#include <map>

namespace Purrfold {

class World;

class FlyingGifts {
public:
    struct Gift {
        const ItemData* Item; // how it looks
        DropReward Drop;      // drawn when it takes off
        int Speed = 60;       // hundredths of a cell each second
        bool Wiggles = true;
        std::optional<CellCoords> From = {}; // else it comes from beyond the edge of the screen
    };

    explicit FlyingGifts(World& world)
        : _world(world) {}

    void Launch(const ItemData& item, const RewardOptions& options);
    const Gift* Find(GiftId gift) const;
    // What it carries lands near the cell below it. Without room it flies on.
    Refusal Catch(GiftId gift, CellCoords below);
    void FlyAway(GiftId gift) { _gifts.erase(gift); } // nobody caught it

private:
    Refusal GiveStuff(const Gift& gift, CellCoords below);

    World& _world;
    std::map<GiftId, Gift> _gifts;
    std::uint32_t _lastGift = 0;
};

} // namespace Purrfold
