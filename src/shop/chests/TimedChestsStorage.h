// The chests that take their time, in three slots. One opens at a time; gems skip the wait.
#pragma once

#include "data/formats/StuffMoney.h"
#include "framework/windows/Popup.h"
#include "state/player/TimedChest.h"

namespace Purrfold {

struct TimedChestData;

class TimedChestsStorage final : public Popup<TimedChestsStorage> {
public:
    static constexpr const char* Id = "TimedChestsStorage";
    using Args = NoArgs;
    void SetArgs(const Args&);
    void OnUpdate() override; // the time left

private:
    void ShowSlot(int place);
    void ShowTime(int place);
    void ShowAll();
    Task<> AskToSkip(int place);
    void Skip(int place, const StuffMoney& price);
    void Punch(int place, float delay = 0) const; // the picture
    Object& Slot(int place) const;

    std::array<ChestState, TimedChest::SlotCount> _shown{};
};

// In gems: what is left of the wait, at least one; the whole wait for a chest that isn't opening.
int SkipPrice(const TimedChestData& chest, ChestState state, double secondsLeft);
// "00:29:59": the hours always, too. From a day on as everywhere: "1 day 01:01".
std::string ChestTimeText(double seconds);

// Its button beside the board; from the seventh completed level on.
void AddTimedChestsButton();

} // namespace Purrfold
