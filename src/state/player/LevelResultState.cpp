/*
 * Lists, for reading and writing alike, what is saved of a won level and its reward cards, so that
 * an unclaimed result outlasts the run.
 */
#include "state/player/LevelResultState.h"

#include "state/save/Json.h"
#include "state/save/StuffForm.h"

namespace Purrfold {

template <class Archive> void ResultCard::Fields(Archive& a) {
    a("Stuff", Stuff);
    a("IsFree", IsFree);
    a("Selected", Selected);
    // The spelling belongs to the saved form: under another key, the value in existing saves would
    // not be found.
    a("Recieved", Recieved);
    a("IsTimedChest", IsTimedChest);
}
template void ResultCard::Fields(JsonWriter&);
template void ResultCard::Fields(JsonReader&);

template <class Archive> void LevelResultState::Fields(Archive& a) {
    a("Level", Level);
    a("IsSpeedLevel", IsSpeedLevel);
    a("Count", Count);
    a("Chosen", Chosen);
    a("IsCounted", IsCounted);
    a("Stars", Stars);
    a("Points", Points);
    a("PreviousMaxPoints", PreviousMaxPoints);
    a("IsScoreShown", IsScoreShown);
    a("Cards", Cards);
    a("RewardCount", RewardCount);
    a("IsDoubled", IsDoubled);
}
// Fields is defined here and not in the header, so each archive type needs its own line or linking
// fails.
template void LevelResultState::Fields(JsonWriter&);
template void LevelResultState::Fields(JsonReader&);

} // namespace Purrfold
