// Paying with the wallet: the till of state/money/Sale.h, and a window that says why nothing was sold.
//
//     const MoneyList price = FixPrice(item.UpgradeCost); // drawn once: shown, and taken as shown
//     if (Buy({price, "item_upgrade", [&] { return Upgrade(item); }}) == SaleAnswer::Sold) Close();
#pragma once

#include "engine/time/ServerTime.h"
#include "engine/time/Task.h"
#include "state/money/Sale.h"

#include <optional>

namespace Purrfold {

struct Message;
struct Sprite;
class Window;

// Sells; what stands in the way is told. Only why the goods could not be handed over is the caller's to say.
SaleAnswer Buy(const Sale& sale);
void TellNoRoomFor(const StuffBase& goods); // on the board, or in the purse
// The same question before something that somebody else will sell.
bool MayBuy(const MoneyList& price);
// What one stray tap could spend asks first. `yes` leads the price, and a "No" comes by itself. The
// question closes when the goods are no longer for sale: at `until`, with the window of their `seller`, or
// with the task that asks.
Task<bool> AgreesToPay(MoneyList price, Message question, ServerTime until = ServerTime::Never(),
                       Window* seller = nullptr);
// The same for what a window or a card sells beside other things: a price without gems needs no question.
// `figure` shows a cat in place of a picture.
Task<bool> AgreesToGems(MoneyList price, std::string goods, const Sprite* picture = nullptr,
                        std::string figure = {}, Window* seller = nullptr);
void ShowRefusal(SaleAnswer why, const MoneyList& price);

// Real money: the switch in the settings locks it, too.
bool ArePurchasesOn();
bool MayPurchase(); // else a window says so

// What the wallet lacks first; none when it has everything. Says nothing.
std::optional<MoneyName> FindMissing(const MoneyList& price);
// Leads to where it can be had: the levels, or the shop.
void ShowNoMoney(MoneyName missing);
bool AreGemsLocked(const MoneyList& price);
bool HasCap(MoneyName money); // one that a player can reach

} // namespace Purrfold
