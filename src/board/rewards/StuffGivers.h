// What giving one piece of stuff does, by its kind.
#pragma once

#include "board/BoardEvents.h"
#include "data/formats/StuffMoney.h"
#include "state/money/MoneyState.h"
#include "state/outside/Rewards.h"

namespace Purrfold {

class World;
struct ItemState;

struct Gift {
    StuffPointer stuff;
    RewardSource source;
    const ItemState* sourceItem; // may be none
    const RewardOptions& options;
    World* world; // the board in play; may be none
};

template <class Kind> const Kind& Stuff(const Gift& gift) {
    return static_cast<const Kind&>(*gift.stuff);
}

// Where somebody who is given comes in: at the gift's cell, else anywhere in the open.
CellCoords ArrivalOf(const Gift& gift);
RewardCheckResult GiveByKind(const Gift& gift);
// One that lies in the camp already takes more: many small ones would pave it. Not the one that is being
// emptied, nor one whose worth stands in the tables.
bool FillBag(const Gift& gift, const std::string& name, int amount);
// Whether it can only be given while a board is in play.
bool NeedsBoard(const StuffBase& stuff);
// Whether today's tables know what it names. Those of a later version may know it again.
bool IsKnown(const StuffBase& stuff);
int CountGems(const MoneyList& money); // of its first gems
// Whether money would find room in the wallet, or in an item that holds it.
RewardCheckResult CheckByKind(const StuffPointer& stuff, const ItemState* sourceItem);

} // namespace Purrfold
