/*
 * Draws one shop card from its slot and sells what the slot holds. UpdateView reads the slot and
 * ends in one of four footers: too few stars, waiting for other goods, to be opened by a tap, or
 * for sale. ShowAvailable stores the price in _price, and the button, the gem question and Buy
 * then work from that value. During a sale HandOver gives the goods and moves the slot's counters;
 * the reports and the bought signal follow only once the sale has succeeded.
 */
#include "shop/window/ShopItem.h"

#include "board/rewards/StuffGivers.h"
#include "board/rewards/WorldRewards.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffKinds.h"
#include "data/formats/TextTemplate.h"
#include "data/settings/ShopItemSettings.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "framework/Signals.h"
#include "framework/observe/SignalBus.h"
#include "shop/window/ShopSlots.h"
#include "state/board/LevelJState.h"
#include "state/events/EventStateList.h"
#include "state/outside/Location.h"
#include "state/outside/QuestReports.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/stuff/StuffInfo.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/time/CountDown.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

std::string Counted(int number, std::string_view pluralKey) {
    return std::to_string(number) + " " + TextTemplate::Plural(number, Translate(pluralKey));
}

// Takes the price that was paid as an argument, because the slot already counts this purchase and
// PriceOf would give the next one.
void Report(const ShopSlotState& slot, const MoneyList& price) {
    const IShopItemData& good = *slot.GetItem()->GetShopItemData();
    auto& quests = Service<QuestReports>();
    quests.ProgressAim("buy", {good.Name});
    quests.ProgressAim("buy_tag", {good.Tags});
    auto& reports = Service<IGameLogging>();
    reports.OnShopItemBought(good.GetTypeName(), good.Name, price);
    if (const auto event =
            Service<Location>().IsEvent() ? Player().EventStates->GetCurrentLevelEvent() : nullptr)
        reports.OnEventShopItemBought(event->Name, good.GetTypeName(), good.Name, price);
}

// Goods have pictures of their own in the shop; cats show themselves once they are for sale.
StuffDisplay LookInShop(const ShopItemSettings& item, StuffDisplay look, bool isLocked) {
    const SpriteHolder& picture = isLocked ? item.UnavailableImage : item.Image;
    // A locked card shows the unavailable picture even over a cat's figure; an open one takes the
    // shop picture only if there is no figure. Without a shop picture the look stays as it came.
    if (picture && (isLocked || look.figure.empty())) {
        look.picture = picture.GetSprite();
        look.figure.clear();
    }
    return look;
}

// The board gives it at once, or not at all.
bool HandOver(ShopSlotState& slot) {
    const StuffPointer stuff = slot.GetItem()->GetShopItemData()->AsStuff;
    // Both refusals leave before the counters change, so a failed purchase neither uses up stock
    // nor raises the next price.
    if (slot.IsSoldOut() ||
        WorldRewards::Instance().GiveStuffsNoBubble({stuff}, RewardSource::SHOP, nullptr, {},
                                                    Camera::Follows) != RewardCheckResult::SUCCESS)
        return false;
    if (slot.Countable) --slot.Count;
    // Bought rises for uncounted goods too, since PriceOf takes the cost step from it.
    slot.SetBought(slot.Bought() + 1);
    // The board is told last, so that it finds the new counts in the slot.
    if (LevelJState* board = Service<Location>().LevelState) board->ShopState.ItemBought(slot);
    return true;
}

} // namespace

// Meant to be called once for a card: each call adds its own subscriptions. UpdateView comes last
// because it needs _slot.
void ShopItem::SetSlot(std::shared_ptr<ShopSlotState> slot) {
    _slot = std::move(slot);
    const auto update = [this](ISubscription&) { UpdateView(); };
    Subscribe(Player(), *this, PlayerJState::StarCountProperty, update);
    Subscribe(*_slot, *this, ShopSlotState::IsRequiresSlotsProperty, update);
    Life() += Service<SignalBus>().Subscribe<PurchasesSettingChanged>(
        [this](const PurchasesSettingChanged&) { UpdateView(); });
    // The tap is asked about first: UpdateView stops before ShowAvailable for such a slot, so that
    // drawing has set no price to judge by.
    Life() += Owner().NeedChild("Foot/Button").Need<Button>().clicked.Connect([this] {
        if (_slot->NeedTap())
            OpenByTap();
        else if (TakesGems())
            Run(AskAndBuy());
        else
            Buy();
    });
    UpdateView();
}

void ShopItem::UpdateView() {
    const ShopItemSettings* item = _slot->GetItem();
    const IShopItemData* good = item ? item->GetShopItemData() : nullptr;
    const auto display = good ? Describe(good->AsStuff) : std::nullopt;
    // An empty slot, or goods that cannot be described, hide the whole card.
    if (!display) return Owner().SetActive(false);
    SetText("Name", Translate(good->Label));
    Owner().Need<Image>().SetSprite(FrameOf(good->Rarity));
    // Of a booster only the good's own words tell how long it lasts.
    const bool hasOwnWords = display->description.empty() || As<StuffBooster>(good->AsStuff);
    SetText("Description", hasOwnWords ? Translate(good->Description) : display->description);
    SetText("Count", display->isSingle ? "" : display->count);
    Object& power = Owner().NeedChild("CatPower");
    power.SetActive(good->CatPower > 0);
    power.Need<Label>().SetText("<sprite=0>" + std::to_string(good->CatPower));
    Object& picture = Owner().NeedChild("Picture");
    const bool isLocked = !_slot->IsVisible();
    ShowPicture(picture, LookInShop(*item, *display, isLocked));
    picture.Need<StuffInfo>().Init(good->AsStuff);
    // Clears what an earlier drawing left; only ShowAvailable writes a note again.
    ShowNote("");

    // Waiting for other goods greys the frame but leaves the picture in colour; missing stars grey
    // both.
    Owner().Need<Image>().SetGrey(isLocked || _slot->IsRequiresSlots());
    picture.Need<Image>().SetGrey(isLocked);
    // The order decides which obstacle is named: stars come before required goods, and those
    // before the tap. Each branch writes its own button.
    if (isLocked) return ShowStarLock();
    if (_slot->IsRequiresSlots()) return ShowWaiting();
    if (_slot->NeedTap()) return ShowButton(Translate("win_open"), true);
    ShowAvailable();
}

void ShopItem::ShowAvailable() {
    // Has to come first: WhatComesNext compares with _price, and ShowButton picks its colour by
    // it.
    _price = PriceOf(*_slot);
    ShowNote(_slot->IsSoldOut() ? Translate("ui_sold_out") : WhatComesNext());
    ShowButton(StuffViewer::IsPrintable(_price) ? StuffViewer::PrintMoney(_price) : Translate("free"),
               !_slot->IsSoldOut());
    // Without an expiry time there is nothing to count down to, so the dead button with the price
    // stays.
    if (_slot->IsSoldOut() && _slot->GetExpireTimestamp() > 0) ShowReturn();
    if (AreGemsLocked(_price)) Owner().Need<Image>().SetGrey(true);
}

// Instead of a price: when there is a new stock.
void ShopItem::ShowReturn() {
    Owner().NeedChild("Foot/Button").SetActive(false);
    Object& plate = Owner().NeedChild("Foot/Return");
    plate.SetActive(true);
    plate.NeedChild("Text").Need<CountDown>().StartCount(
        ServerTime::FromUnixSeconds(_slot->GetExpireTimestamp()));
}

// How many are left, and what the next one will cost if that is more.
std::string ShopItem::WhatComesNext() const {
    std::string text;
    if (_slot->Countable)
        text = TextTemplate::Tpl(Translate("shop_items_left"), {{"count", std::to_string(_slot->Count)}});
    // Goods without a count are never the last, so they can still announce a next price. The last
    // of a counted stock has no next one.
    const bool isLast = _slot->Countable && _slot->Count == 1;
    if (isLast || _slot->GetItem()->CostProgress.empty()) return text;
    const std::string next = StuffViewer::PrintMoney(PriceOf(*_slot, 1));
    // Compared as printed, so a step that rounds to the same text is not announced either.
    if (next == StuffViewer::PrintMoney(_price)) return text; // it has reached its limit
    return text + (text.empty() ? "" : " · ") +
           TextTemplate::Tpl(Translate("shop_next_price"), {{"price", next}});
}

// With 10 stars needed and 7 owned, the description asks for 3 more and the button reads 7/10. It
// replaces the description that UpdateView has just written.
void ShopItem::ShowStarLock() {
    const int needed = _slot->GetItem()->StarCount, missing = needed - Player().StarCount();
    SetText("Description",
            TextTemplate::Tpl(Translate("shop_blocked_item"), {{"stars", Counted(missing, "plural_stars")}}));
    ShowButton(std::to_string(Player().StarCount()) + "/" + std::to_string(needed) + "<sprite=3>", false);
}

// A present: it names what has to be bought first.
void ShopItem::ShowWaiting() {
    std::string goods;
    for (const auto& [name, count] : _slot->RequiredSlots) {
        const auto& slots = Service<Location>().LevelState->ShopState.States;
        const auto needed = std::ranges::find(slots, name, [](const auto& slot) { return slot->Name; });
        const ShopItemSettings* item = needed == slots.end() ? nullptr : (*needed)->GetItem();
        const IShopItemData* good = item ? item->GetShopItemData() : nullptr;
        // A required slot that is not on this board, or is empty, is left out of the list. If none
        // can be named, the usual description stays.
        if (!good) continue;
        goods += (goods.empty() ? "" : ", ") + Translate(good->Label);
        // Two pieces of one kind read as its label followed by " x 2"; a single piece has no
        // number.
        if (count > 1) goods += " x " + std::to_string(count);
    }
    if (!goods.empty())
        SetText("Description", TextTemplate::Tpl(Translate("shop_comes_with"), {{"goods", goods}}));
    ShowButton("<sprite=\"ui_icon_lock\">", false);
}

void ShopItem::ShowButton(const std::string& text, bool canBePressed) {
    Object& button = Owner().NeedChild("Foot/Button");
    SetText(button, "Text", text);
    button.Need<Button>().SetInteractable(canBePressed);
    button.Need<Image>().SetSprite(TakesGems() ? "ui_button_blue" : "ui_button_green");
}

void ShopItem::ShowNote(const std::string& text) {
    Object& note = Owner().NeedChild("Note");
    note.SetActive(!text.empty());
    note.Need<Label>().SetText(text);
}

// Buys nothing: it notes the item's ID among the player's taps and draws the card again, so that
// NeedTap is asked anew.
void ShopItem::OpenByTap() {
    Player().ShopTaps.push_back(_slot->GetItem()->ID);
    UpdateView();
}

// Looks at the first entry of the price alone; an empty price, as a present has, takes no gems.
bool ShopItem::TakesGems() const {
    return !_price.empty() && _price.front().Name == MoneyName::GEMS;
}

Task<> ShopItem::AskAndBuy() {
    const IShopItemData& good = *_slot->GetItem()->GetShopItemData();
    const auto display = Describe(good.AsStuff);
    // Drawn as unlocked, because the question is only reached from a button that can be pressed.
    const StuffDisplay look = display ? LookInShop(*_slot->GetItem(), *display, false) : StuffDisplay();
    if (co_await AgreesToGems(_price, Translate(good.Label), look.picture, look.figure)) Buy();
}

void ShopItem::Buy() {
    // Holds a share of the slot, so that it stays alive until Report has read it.
    const auto slot = _slot;
    const MoneyList price = _price; // selling may draw the next one
    const SaleAnswer answer = ::Purrfold::Buy({price, "level_shop", [&] { return HandOver(*slot); }});
    // HandOver returned false. The player gets a message and the card stays, without a report or a
    // signal.
    if (answer == SaleAnswer::NotHandedOver) TellNoRoomFor(*slot->GetItem()->GetShopItemData()->AsStuff);
    if (answer != SaleAnswer::Sold) return;
    Report(*slot, price);
    // Comes after the report, because ShopWindow answers this signal by closing the shop.
    bought();
}

} // namespace Purrfold
