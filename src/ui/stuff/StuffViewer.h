// Prints rewards, prices and contents.
//
//     StuffViewer::PrintStuffImage(reward.Stuff, panel);             // a row of tiles: picture and amount
//     StuffViewer::PrintStuffAsCards(reward.Stuff, panel);           // with name and description
//     label.SetText(StuffViewer::PrintMoney(price));                 // "<sprite=0>100 <sprite=1>5"
//
// The views come below the object that is given. A tap on one tells about its stuff.
#pragma once

#include "data/formats/StuffMoney.h"
#include "ui/stuff/PrintStuffOptions.h"
#include "ui/stuff/StuffRowItem.h"

namespace Purrfold {

class Object;
class StuffCard;

// Money text, for labels whose small pictures are coins, gems and stones: the buttons of Common are such.
struct MoneyView {
    static std::string PrintCurrency(const StuffMoney& money, std::string_view sign = {});
    // The translation key of the currency's name.
    static std::string_view GetMoneyName(MoneyName name);
};

namespace StuffViewer {

// Stars and carrots have no picture in texts and are left out.
std::string PrintMoney(const MoneyList& money, std::string_view sign = {});
std::string PrintMoney(const StuffMoney& money, std::string_view sign = {});
bool IsPrintable(const StuffPointer& stuff);
bool IsPrintable(const StuffList& stuff); // at least one
bool IsPrintable(const MoneyList& money);

// Entries for a StuffRow.
std::vector<StuffRowItem> PrintStuff(const StuffList& stuff, StuffRowItemTypes form);
std::vector<StuffRowItem> PrintStuff(const StuffPointer& stuff, StuffRowItemTypes form);

// Tiles: a picture with its amount; the large ones stand free. A list comes in a grid, which is given back.
// One alone gives nullptr when it can't be shown.
Object& PrintStuffImage(const StuffList& stuff, Object& parent, const PrintStuffOptions& options = {});
Object* PrintStuffImage(const StuffPointer& stuff, Object& parent, const PrintStuffOptions& options = {});
Object& PrintStuffLarge(const StuffList& stuff, Object& parent, const PrintStuffOptions& options = {});
Object* PrintStuffLarge(const StuffPointer& stuff, Object& parent, const PrintStuffOptions& options = {});

// Cards with a name, a description and a button. The grid may be one that exists.
Object& PrintStuffAsCards(const StuffList& stuff, Object& parent, const PrintStuffOptions& options = {});
void AddCards(const StuffList& stuff, Object& grid, const PrintStuffOptions& options = {});
StuffCard* PrintStuffAsCard(const StuffPointer& stuff, Object& grid, const PrintStuffOptions& options = {});

// With the random parts drawn, so that what is shown is what is given.
StuffList Fix(const StuffList& stuff);

} // namespace StuffViewer

} // namespace Purrfold
