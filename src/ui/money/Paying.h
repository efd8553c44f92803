// Paying with the wallet.
//
//     const MoneyList price = StuffViewer::FixMoney(item.UpgradeCost); // drawn once, shown, taken as shown
//     if (!CanPay(price)) return;                                      // a window says why not
//     Spawn(PayFor(price, [=] { return GiveOnBoard(goods); })).Release();
#pragma once

#include "data/formats/StuffKinds.h"
#include "engine/time/Task.h"

namespace Purrfold {

// Gems can be locked away in the settings. Which of the two is told when both stand in the way?
enum class AskFirst { Money, Lock };

// Whether the player can and may pay; else a window says what is missing or locked.
bool CanPay(const MoneyList& price, AskFirst first = AskFirst::Money);
bool ArePurchasesOn(); // the switch in the settings
// The same for real money. It can be locked, too.
bool MayPurchase();

// What the wallet lacks first; none when it has everything. Says nothing.
std::optional<MoneyName> FindMissing(const MoneyList& price);
// Leads to where it can be had: the levels, or the shop.
void ShowNoMoney(MoneyName missing);
bool AreGemsLocked(const MoneyList& price);
bool HasCap(MoneyName money); // one that a player can reach

// Takes the price and hands the goods over; when that fails the money comes back. False: nothing changed
// hands. Never let a window own this: let it run with Release.
Task<bool> PayFor(MoneyList price, std::function<Task<bool>()> deliver);

} // namespace Purrfold
