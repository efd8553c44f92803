/*
 * Keeps one level's record and adds up over the list of them. SetCount changes the count and tells
 * listeners; Fields reads or writes the same count directly, so a load tells nobody. The list
 * keeps no totals: its sums walk the records at each call.
 */
#include "state/player/LevelProgressState.h"

#include "state/save/Json.h"

#include <limits>

namespace Purrfold {

void LevelProgressState::SetCount(int count) {
    _count = count;
    CountEvent(*this);
}

double LevelProgressState::GetTimeOnLevel(int attempt) const {
    const auto found = TimeOnLevelByAttempts.find(attempt);
    // NaN compares false with everything, itself included, so a caller has to test with isnan. A
    // stored time of 0 stays distinct from no record.
    return found == TimeOnLevelByAttempts.end() ? std::numeric_limits<double>::quiet_NaN() : found->second;
}

template <class Archive> void LevelProgressState::Fields(Archive& a) {
    a("Name", Name);
    a("Status", Status);
    a("Count", _count);
    a("MaxPoints", MaxPoints);
    a("MaxStarCount", MaxStarCount);
    a("MinTime", MinTime);
    a("CycleWinCount", CycleWinCount);
    a("CyclesCount", CyclesCount);
    a("CycleStep", CycleStep);
    a("LevelHintsEnabled", LevelHintsEnabled);
    a("TimeOnLevelByAttempts", TimeOnLevelByAttempts);
    a("OvertimePurchasesTotalCount", OvertimePurchasesTotalCount);
    a("OvertimeFreeGettingTotalCount", OvertimeFreeGettingTotalCount);
    // On reading, a finished level with count 0 becomes 1, or CompletedLevels would leave it out.
    if constexpr (Archive::IsReading)
        if (Status == LevelProgressStatus::FINISHED && _count == 0) _count = 1;
}
template void LevelProgressState::Fields(JsonWriter&);
template void LevelProgressState::Fields(JsonReader&);

// A few dozen levels: counted at each asking, so that nothing can fall out of step.
int LevelProgressStateList::UniqueCompletedLevels() const {
    return int(std::count_if(begin(), end(), [](const auto& level) { return level->Count() > 0; }));
}

int LevelProgressStateList::CompletedLevels() const {
    int sum = 0;
    // A negative count adds nothing: 3, 0 and -1 give 3.
    for (const auto& level : *this)
        sum += std::max(level->Count(), 0);
    return sum;
}

std::shared_ptr<LevelProgressState> LevelProgressStateList::GetLevelByName(std::string_view name) const {
    const auto* found = Find([&](const auto& level) { return level->Name == name; });
    return found ? *found : nullptr;
}

} // namespace Purrfold
