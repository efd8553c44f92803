/*
 * Turns stuff into something to look at: money text, data for a StuffRow, or tiles and cards
 * placed below a given parent. Views start from Describe, and when it has no answer nothing is
 * created. Tiles of both sizes go through MakeView, which also hands the stuff to StuffInfo for
 * taps, while cards leave that work to StuffCard. The list versions make a grid and call the
 * version for one piece on each element, so pieces that can't be shown simply leave no child.
 */
#include "ui/stuff/StuffViewer.h"

#include "data/formats/StuffExt.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/BoostersLoader.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Label.h"
#include "ui/stuff/StuffCard.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/stuff/StuffInfo.h"

namespace Purrfold {

// The sign goes between the picture and the number, so 100 coins with "+" read "<sprite=0>+100".
// Currencies without a picture give an empty string, which PrintMoney for lists relies on to skip
// them.
std::string MoneyView::PrintCurrency(const StuffMoney& money, std::string_view sign) {
    const auto print = [&](int sprite) {
        return "<sprite=" + std::to_string(sprite) + ">" + std::string(sign) + money.ToValueString();
    };
    switch (money.Name) {
    case MoneyName::COINS:
        return print(0);
    case MoneyName::GEMS:
        return print(1);
    case MoneyName::STONES:
        return print(2);
    default:
        return {};
    }
}

// Names without a case of their own, COINS included, get the key of coins.
std::string_view MoneyView::GetMoneyName(MoneyName name) {
    switch (name) {
    case MoneyName::GEMS:
        return "gems";
    case MoneyName::STARS:
        return "stars";
    case MoneyName::STONES:
        return "stones";
    case MoneyName::CARROTS:
        return "carrots";
    default:
        return "coins";
    }
}

namespace {

using Row = std::vector<StuffRowItem>;

bool IsOneOf(const StuffBase& stuff, std::initializer_list<std::string_view> types) {
    return std::ranges::find(types, stuff.Type) != types.end();
}

// Describe is asked before the template is instantiated, so a failure leaves nothing behind in the
// parent.
Object* MakeView(const char* viewTemplate, const StuffPointer& stuff, Object& parent,
                 const PrintStuffOptions& options, float catScale) {
    auto display = Describe(stuff);
    if (!display) return nullptr;
    if (const auto booster = As<StuffBooster>(stuff)) display->picture = booster->Icon();
    Object& view = Service<Templates>().Instantiate(viewTemplate, &parent);
    // catScaleMult is measured against the usual size of the template: 0.5 gives a factor of 1 in
    // a small tile (usual 0.5) and 2 in a large one (usual 0.25). Zero or less means the usual
    // size.
    ShowPicture(view, *display, options.catScaleMult > 0 ? options.catScaleMult / catScale : 1);
    Object& count = view.NeedChild("Count");
    // The amount disappears only when both hold: there is never more than one of this stuff, and
    // the options ask to hide it.
    count.SetActive(!display->isSingle || !options.hideCountIfSingle);
    count.Need<Label>().SetText(display->count);
    view.Need<StuffInfo>().Init(stuff, options);
    return &view;
}

// Its picture alone says little.
void NameBooster(Object& view, const StuffDisplay& display) {
    // The tile grows in width to make room for the title, which shares the label of the amount.
    // This has to follow MakeView, which writes the bare amount into that label.
    Area& tile = Area::Of(view);
    tile.SetSize(tile.Size() + Vec2{76, 0});
    auto& label = view.NeedChild("Count").Need<Label>();
    label.SetAlign(TextAlign::Center);
    label.SetSize(19);
    label.SetText(display.title + " " + display.count);
}

// The grid is returned even when the list is empty or print adds nothing to it.
template <class Print>
Object& PrintGrid(const char* gridTemplate, const StuffList& stuff, Object& parent, Print print) {
    Object& grid = Service<Templates>().Instantiate(gridTemplate, &parent);
    for (const StuffPointer& one : stuff)
        print(one, grid);
    return grid;
}

} // namespace

namespace StuffViewer {

std::string PrintMoney(const StuffMoney& money, std::string_view sign) {
    return MoneyView::PrintCurrency(money, sign);
}
std::string PrintMoney(const MoneyList& money, std::string_view sign) {
    std::string text;
    // The space depends on what has been written so far, not on the index, so a skipped currency
    // leaves no gap: 100 coins, 7 stars and 5 gems give "<sprite=0>100 <sprite=1>5".
    for (const StuffMoney& one : money)
        if (const std::string printed = PrintMoney(one, sign); !printed.empty())
            text += (text.empty() ? "" : " ") + printed;
    return text;
}

bool IsPrintable(const StuffPointer& stuff) {
    return stuff && StuffExt::HasView(*stuff);
}
bool IsPrintable(const StuffList& stuff) {
    return std::ranges::any_of(stuff, [](const StuffPointer& one) { return IsPrintable(one); });
}
bool IsPrintable(const MoneyList& money) {
    return std::ranges::any_of(money, [](const StuffMoney& one) { return one.Name != MoneyName::STARS; });
}

Row PrintStuff(const StuffList& stuff, StuffRowItemTypes form) {
    Row row;
    for (const StuffPointer& one : stuff)
        for (StuffRowItem& entry : PrintStuff(one, form))
            row.push_back(std::move(entry));
    return row;
}

// One piece becomes no entry, one full entry, or a pair of picture and amount, depending on its
// kind and the form asked for. StuffRow draws the results in the order given here.
Row PrintStuff(const StuffPointer& stuff, StuffRowItemTypes form) {
    if (!IsPrintable(stuff)) return {};
    const auto display = Describe(stuff);
    if (!display) return {};
    StuffRowItem entry{.Stuff = stuff,
                       .ItemType = form,
                       .ItemImage = display->picture,
                       .CatSkeletonData = display->figure,
                       .ItemText = display->title};
    // Boosters leave early with one entry in whatever form was asked for, their amount joined to
    // the title. ItemCount rounds the value up, so 1.5 becomes 2.
    if (const auto booster = As<StuffBooster>(stuff)) {
        entry.ItemImage = booster->Icon();
        entry.ItemText += " " + display->count;
        entry.ItemCount = int(std::ceil(booster->Proto()->Value));
        return {entry};
    }
    const auto* counted = dynamic_cast<const StuffCount*>(stuff.get());
    const bool isMoney = stuff->Type == StuffMoney::TYPE;
    // Money as a quest reward is kept out of this branch and becomes a picture with its amount
    // beside it. As an upgrade bonus it stays one entry but loses its name, and StuffRow then
    // hides the title.
    if (form == StuffRowItemTypes::UpgradeBonus || (form == StuffRowItemTypes::QuestReward && !isMoney)) {
        // Kinds that aren't a StuffCount have no amount of their own and stand for one.
        entry.ItemCount = counted ? counted->GetCount() : 1;
        if (isMoney) entry.ItemText.clear();
        return {entry};
    }
    StuffRowItem text{.ItemType = StuffRowItemTypes::Text, .ItemText = display->count};
    // Starting afresh drops the title: StuffRow also prints the text of an Image item, so the name
    // would otherwise appear between the picture and the amount.
    entry = {.ItemType = StuffRowItemTypes::Image,
             .ItemImage = display->picture,
             .CatSkeletonData = display->figure};
    return {std::move(entry), std::move(text)};
}

Object* PrintStuffImage(const StuffPointer& stuff, Object& parent, const PrintStuffOptions& options) {
    if (!stuff || !IsOneOf(*stuff, {StuffMoney::TYPE, StuffItem::TYPE, StuffCat::TYPE, StuffBooster::TYPE}))
        return nullptr;
    constexpr float usualCat = 0.5f;
    PrintStuffOptions small = options;
    if (stuff->Type == StuffMoney::TYPE) small.hideCountIfSingle = false; // one coin is a number, too
    Object* view = MakeView("Stuff/Image", stuff, parent, small, usualCat);
    // A view exists only if Describe had an answer in MakeView, so the result is dereferenced here
    // without another check.
    if (view && stuff->Type == StuffBooster::TYPE) NameBooster(*view, *Describe(stuff));
    return view;
}
Object& PrintStuffImage(const StuffList& stuff, Object& parent, const PrintStuffOptions& options) {
    return PrintGrid("Stuff/ImageGrid", stuff, parent,
                     [&](const StuffPointer& one, Object& grid) { PrintStuffImage(one, grid, options); });
}

// Unlike the small tiles and the cards, this also takes goods; StuffInfo swaps them for their
// content when tapped.
Object* PrintStuffLarge(const StuffPointer& stuff, Object& parent, const PrintStuffOptions& options) {
    if (!stuff || !IsOneOf(*stuff, {StuffMoney::TYPE, StuffItem::TYPE, StuffCat::TYPE, StuffBooster::TYPE,
                                    StuffGood::TYPE}))
        return nullptr;
    constexpr float usualCat = 0.25f;
    PrintStuffOptions large = options;
    // Overrides the caller's choice: a large tile shows no amount for stuff that is always single.
    large.hideCountIfSingle = true;
    return MakeView("Stuff/Large", stuff, parent, large, usualCat);
}
Object& PrintStuffLarge(const StuffList& stuff, Object& parent, const PrintStuffOptions& options) {
    return PrintGrid("Stuff/LargeGrid", stuff, parent,
                     [&](const StuffPointer& one, Object& grid) { PrintStuffLarge(one, grid, options); });
}

Object& PrintStuffAsCards(const StuffList& stuff, Object& parent, const PrintStuffOptions& options) {
    Object& grid = Service<Templates>().Instantiate("Stuff/CardGrid", &parent);
    AddCards(stuff, grid, options);
    return grid;
}
// Adds to what the grid already holds and clears nothing, so a caller that refills a grid must
// empty it first.
void AddCards(const StuffList& stuff, Object& grid, const PrintStuffOptions& options) {
    for (const StuffPointer& one : stuff)
        PrintStuffAsCard(one, grid, options);
}

StuffCard* PrintStuffAsCard(const StuffPointer& stuff, Object& grid, const PrintStuffOptions& options) {
    if (!stuff || !IsOneOf(*stuff, {StuffMoney::TYPE, StuffItem::TYPE, StuffCat::TYPE, StuffBooster::TYPE}))
        return nullptr;
    const auto display = Describe(stuff);
    if (!display) return nullptr;
    auto& card = Service<Templates>().Make<StuffCard>("Stuff/Card", &grid);
    // Money can be shown on a card but not selected.
    card.Init({.Stuff = stuff, .Display = *display, .Selectable = stuff->Type != StuffMoney::TYPE}, options);
    return &card;
}

// Builds a new list of the same length and order and leaves the given one as it is. Elements must
// not be null, since they are dereferenced unchecked. Show and give the same fixed list, because a
// second call may draw differently.
StuffList Fix(const StuffList& stuff) {
    StuffList fixed;
    for (const StuffPointer& one : stuff)
        fixed.push_back(one->Fix());
    return fixed;
}
} // namespace StuffViewer

} // namespace Purrfold
