// What a won level gives, from the win until the player has it.
#pragma once

#include "data/formats/StuffKinds.h"
#include "state/save/JsonForms.h"
#include "state/save/StuffForm.h"

#include <string>
#include <vector>

namespace Purrfold {

struct ResultCard {
    StuffPointer Stuff;
    std::string Reward;        // the finish reward that it belongs to, if any: that one has the price
    bool IsFree = false;       // no price is looked up for it
    bool Selected = false;     // the player wants it
    bool Recieved = false;     // bought, and given at once
    bool IsTimedChest = false; // waits in its slot when it was received
    bool IsSelectable() const { return !IsTimedChest && Stuff && Stuff->Type != StuffMoney::TYPE; }

    template <class Archive> void Fields(Archive& a) {
        a("Stuff", Stuff);
        a("Reward", Reward);
        a("IsFree", IsFree);
        a("Selected", Selected);
        a("Recieved", Recieved);
        a("IsTimedChest", IsTimedChest);
    }
};

struct LevelResultState {
    std::string Level;      // empty: nothing waits
    int Count = 0;          // how often it had been finished before this win
    StuffList Chosen;       // of the main quest's rewards
    bool IsCounted = false; // stars are counted and rewards are drawn
    int Stars = 0, Points = 0, PreviousMaxPoints = 0;
    bool IsScoreShown = false;
    std::vector<ResultCard> Cards;
    int RewardCount = 0;    // as many are offered
    bool IsDoubled = false; // a speed level's reward, for gems

    bool IsWaiting() const { return !Level.empty(); }

    template <class Archive> void Fields(Archive& a) {
        a("Level", Level);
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
};

} // namespace Purrfold
