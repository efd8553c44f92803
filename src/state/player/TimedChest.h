// Three slots for chests that take time to open, one at a time.
#pragma once

#include "state/outside/Rewards.h"
#include "state/save/Json.h"

#include <array>

namespace Purrfold {

enum class ChestState { None = 0, Locked = 1, Opening = 2, Ready = 3, GetNow = 4 };

class TimedChest {
public:
    static constexpr int SlotCount = 3;

    TimedChest();

    static Signal<>& OnChestsUpdate(); // a chest was put into a slot

    const std::string& Chest(int place) const { return _chests.at(std::size_t(place)); } // empty: free
    int OpeningChest() const { return _openingChest; }                                   // -1: none
    UtcDate OpeningStartTime() const { return _openingStartTime; }
    bool IsOpening() const { return _openingChest != -1; }
    bool ContainChest(int place) const;
    ChestState GetChestState(int place) const;
    std::int64_t GetTimeLeft() const; // milliseconds; below 0 when it is ready, 0 when none opens

    bool AddChest(const std::string& reward); // into the first free slot
    bool AddChest(const std::string& reward, int place);
    bool OpenChest(int place);
    void BuyChest(int place); // at once; the price is paid already
    void GetChest();          // the one that is ready
    static void BuyChest(const std::string& reward, RewardSource source);

    template <class Archive> void Fields(Archive& a);

private:
    void RepairAfterReading(std::vector<std::string> chests);

    std::array<std::string, SlotCount> _chests;
    int _openingChest = -1;
    UtcDate _openingStartTime;
};

} // namespace Purrfold
