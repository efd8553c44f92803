/*
 * Runs one reward card from its first look to the handing over. The flags in `_state` steer it:
 * until Bought is set, a click asks and buys; after that it only picks or puts back; Recieved ends
 * both. Init must come first, since it makes the state and the hint that the other methods use. A
 * purchase goes from OnClick through AskAndBuy to Buy, and the sale calls back to record the debt.
 * Level rewards and timed chests share this path but differ in price, marks and reports.
 */
#include "ui/stuff/StuffCard.h"

#include "board/rewards/StuffGivers.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/catalogue/SpeedLevelLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/RewardData.h"
#include "data/formats/StuffKinds.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "framework/Signals.h"
#include "framework/observe/SignalBus.h"
#include "state/debts/Debts.h"
#include "state/outside/Location.h"
#include "state/outside/Reporting.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffInfo.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/widgets/CommonButton.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

void StuffCard::Init(InitialData data, const PrintStuffOptions& options) {
    _data = std::move(data);
    _state = std::make_shared<StuffState>(_data.Stuff);
    const StuffDisplay& display = _data.Display;
    SetText("Name", display.title);
    SetText("Description", display.description);
    SetText("Count", display.count);
    Owner().NeedChild("Count").SetActive(display.count != "1");
    Owner().Need<Image>().SetSprite(FrameOf(display.rarity));
    Object& picture = Owner().NeedChild("Picture");
    ShowPicture(picture, display);
    picture.Need<StuffInfo>().Init(_data.Stuff, options);

    Object& button = Owner().NeedChild("Foot/Button");
    // Must exist before Select and ShowPrice, as both reach PointOut, which switches it.
    _hint = button.Add<QuestHelper>();
    _hint->name = "free_gift";
    Life() += button.Need<Button>().clicked.Connect([this] { OnClick(); });
    Life() += Service<SignalBus>().Subscribe<PurchasesSettingChanged>(
        [this](const PurchasesSettingChanged&) { ShowLock(); });
    button.SetActive(_data.Selectable || (_data.IsTimedChest && !_data.IsTimedChestCollected));
    if (_data.Selectable) {
        Select(options.isSelected);
        FindPrice(options);
        ShowPrice();
    } else if (_data.IsTimedChestCollected) {
        // A card that is only looked at comes here too, because IsTimedChestCollected is true by
        // default. Bought without Selectable makes a click do nothing.
        _state->Bought = true;
    }
    if (!_data.IsTimedChest) return;
    Owner().NeedChild("Collected").SetActive(_data.IsTimedChestCollected);
    if (_data.IsTimedChestCollected) return;
    // Only a chest still to be collected gets this far. One without a catalogue entry loses its
    // button, so it can't be taken for nothing.
    const TimedChestData* chest = TimedChestLoader::Instance().Get(GetName());
    if (!chest) {
        LogError("[StuffCard] " + GetName() + " has no price to be opened for");
        return button.SetActive(false);
    }
    _cost = {StuffMoney(MoneyName::GEMS, chest->BasicCost)};
    ShowPrice();
}

// `_cost` stays empty for a free card and for a name without a level item, and ShowPrice then
// treats the card as free.
void StuffCard::FindPrice(const PrintStuffOptions& options) {
    const LevelItemData* item = options.isFree ? nullptr : LevelItemLoader::Instance().Get(GetName());
    if (item) _cost = FixPrice(item->Cost);
}

// A price that can't be printed makes the card free: it counts as bought from the start, and a
// click merely toggles the choice. PointOut runs last, since it may replace "free" by the text for
// a picked gift.
void StuffCard::ShowPrice() {
    std::string text = Translate("free");
    if (StuffViewer::IsPrintable(_cost))
        text = StuffViewer::PrintMoney(_cost);
    else
        _state->Bought = _state->CanBeDeselect = true;
    auto& button = Owner().NeedChild("Foot/Button").Need<CommonButton>();
    button.SetText(text);
    if (!_cost.empty()) button.SetMoneyName(_cost.front().Name);
    ShowLock();
    PointOut();
}

// Runs again when the purchases setting changes. A received card is never greyed, whatever it
// cost.
void StuffCard::ShowLock() {
    const bool isLocked = !_state->Recieved && AreGemsLocked(_cost);
    Owner().Need<Image>().SetGrey(isLocked);
    Owner().NeedChild("Foot/Button").Need<CommonButton>().SetDisabled(isLocked);
}

std::string StuffCard::GetName() const {
    const auto* named = dynamic_cast<const StuffNameCount*>(_data.Stuff.get());
    const bool hasName = named && (named->Type == StuffItem::TYPE || named->Type == StuffCat::TYPE);
    return hasName ? named->Name : std::string();
}

// The chooser hears only of real changes: selecting a chosen card again adds nothing, while
// putting it back counts -1. The check mark and the hint are brought up to date either way.
void StuffCard::Select(bool selected) {
    const bool isNew = std::exchange(_state->Selected, selected) != selected;
    if (!_data.IsTimedChest) Owner().NeedChild("Check").SetActive(selected);
    PointOut();
    if (!isNew) return;
    if (auto* chooser = FindInParents<CardChooser>()) chooser->AddRewardCount(selected ? 1 : -1);
}

// A hand may point at gifts that the player has not picked.
void StuffCard::PointOut() {
    const bool isFree = _data.Selectable && !_data.IsTimedChest && _state->CanBeDeselect;
    _hint->SetEnabled(isFree && !_state->Selected);
    if (isFree)
        Owner()
            .NeedChild("Foot/Button")
            .Need<CommonButton>()
            .SetText(Translate(_state->Selected ? "gift_picked" : "free"));
    Owner().NeedChild("ForSale").SetActive(!_cost.empty() && !_state->Bought);
}

void StuffCard::OnClick() {
    // Comes first, so that what was handed over can neither be bought again nor put back.
    if (_state->Recieved) return;
    if (!_state->Bought)
        Run(AskAndBuy());
    else if (_data.Selectable)
        Select(!_state->Selected);
}

Task<> StuffCard::AskAndBuy() {
    Message question{.title = _data.Display.title,
                     .text = Translate("card_buy_text"),
                     .yes = Translate("ui_buy") + " ",
                     .no = {},
                     .picture = _data.Display.picture,
                     .figure = _data.Display.figure};
    // The card may have been marked as received while the question was open, so the flag is tested
    // again after the wait.
    if (co_await AgreesToPay(_cost, std::move(question)) && !_state->Recieved) Buy();
}

void StuffCard::Buy() {
    // Called by the sale to deliver the goods; false tells it that they weren't handed over. The
    // flag is set before Owe, so the same card can't owe its reward twice.
    const auto handOver = [this] {
        if (std::exchange(_state->Recieved, true)) return false;
        Owe({_data.Stuff}, _data.IsTimedChest ? RewardSource::SHOP : RewardSource::LEVEL_RESULT);
        return true;
    };
    // The leading scope is needed: inside the class, plain Buy would find the member without
    // arguments.
    if (::Purrfold::Buy({_cost, _data.IsTimedChest ? "storage_skip" : "level_end", handOver}) !=
        SaleAnswer::Sold)
        return;
    ShowReceived();
    // Chests stop here; the reports below are about rewards at the end of a level.
    if (_data.IsTimedChest) return Owner().NeedChild("Collected").SetActive(true);
    auto& reports = Service<IGameLogging>();
    reports.OnLevelRewardTaken(GetName(), _cost);
    reports.OnAnyEvent("LEVEL_FINISH_REWARD",
                       {{"level_id", Service<Location>().Level()}, {"reward_id", GetName()}});
}

// The flags are set before Select, whose call to PointOut then hides the sale mark.
void StuffCard::ShowReceived() {
    _state->Bought = _state->Recieved = true;
    Select(true);
    Owner().NeedChild("Foot/Button").SetActive(false);
}

StuffCard& PrintTimedChestCard(const std::shared_ptr<const StuffItem>& chest, bool isCollected,
                               Object& grid) {
    const auto display = Describe(chest);
    // The function returns a reference and has no empty card to give back, so an unknown chest
    // throws before anything is made.
    if (!display) throw std::runtime_error("Missing chest: " + chest->Name);
    auto& card = Service<Templates>().Make<StuffCard>("Stuff/Card", &grid);
    PrintStuffOptions options;
    options.isSelected = isCollected;
    card.Init(
        {.Stuff = chest, .Display = *display, .IsTimedChest = true, .IsTimedChestCollected = isCollected},
        options);
    // Written after Init, which puts the item's own description in the same place.
    const std::string text = Translate(isCollected ? "chest_in_slot" : "chest_without_slot");
    Component::SetText(card.Owner(), "Description", text);
    return card;
}

} // namespace Purrfold
