// What a won level gives, from the win until the player has it.
#pragma once

#include "data/formats/StuffMoney.h"

#include <algorithm>
#include <string>
#include <vector>

namespace Purrfold {

struct ResultCard {
    StuffPointer Stuff;
    bool IsFree = false;       // no price is looked up for it
    bool Selected = false;     // the player wants it
    bool Recieved = false;     // bought, and given at once
    bool IsTimedChest = false; // waits in its slot when it was received
    bool IsSelectable() const { return !IsTimedChest && Stuff && Stuff->Type != StuffMoney::TYPE; }

    template <class Archive> void Fields(Archive& a);
};

struct LevelResultState {
    std::string Level; // empty: nothing waits
    bool IsSpeedLevel = false;
    int Count = 0;          // how often it had been finished before this win
    StuffList Chosen;       // of the main quest's rewards
    bool IsCounted = false; // stars are counted and rewards are drawn
    int Stars = 0, Points = 0, PreviousMaxPoints = 0;
    bool IsScoreShown = false;
    std::vector<ResultCard> Cards;
    int RewardCount = 0;    // as many are offered
    bool IsDoubled = false; // a speed level's reward, for gems

    bool IsWaiting() const { return !Level.empty(); }
    // Of the rewards that the player can choose among.
    int SelectedCount() const {
        return int(std::ranges::count_if(Cards, [](const ResultCard& card) {
            return (card.Selected || card.Recieved) && (card.IsSelectable() || card.IsTimedChest);
        }));
    }

    template <class Archive> void Fields(Archive& a);
};

} // namespace Purrfold
