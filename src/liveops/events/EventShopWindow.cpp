/*
 * Runs the shop of an event's island: the window, its items and the menu button that opens it. The
 * window makes one EventShopItem for each catalogue entry, and each item decides by itself between
 * free, a video and a price. A click goes to Buy, by way of a question when gems are to be spent;
 * Buy hands over the goods within the sale and then tells quests and reports. The button stays
 * hidden until the level's condition holds, and then opens the shop once by itself.
 */
#include "liveops/events/EventShopWindow.h"

#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/EventShopLoader.h"
#include "data/catalogue/LevelData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/Conditions.h"
#include "data/formats/TextTemplate.h"
#include "engine/templates/ComponentRegistry.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "framework/windows/WindowManager.h"
#include "state/events/EventStateList.h"
#include "state/outside/Ads.h"
#include "state/outside/Location.h"
#include "state/outside/QuestReports.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/hud/HudButtons.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/time/CountDown.h"
#include "ui/widgets/CommonButton.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

// ---- The window

void EventShopWindow::SetArgs(const Args& args) {
    if (!args.event || !args.event->Proto())
        throw std::invalid_argument("EventShopWindow was opened without an event");
    SetText("Window/Title/Text", Translate(args.event->Name + "_shop_title"));
    Object& purse = Owner().NeedChild("Window/Purse");
    purse.NeedChild("Icon").Need<Image>().SetSprite(args.event->Proto()->ResourceImage.GetSprite());
    SetText("Window/Purse/Text", std::to_string(args.event->Purse()));
    Object& list = *Owner().NeedChild("Window/Body/List").Child("Content");
    // Clears whatever the list holds, so that the entries are not added to older ones.
    list.DestroyChildren();
    for (const EventShopItemData* item : EventShopLoader::Instance().GetEventShopItems())
        Service<Templates>().Make<EventShopItem>("EventShop/Item", &list).Init(args.event, *item);
}

void OpenEventShop() {
    const auto event = Player().EventStates->GetCurrentLevelEvent();
    auto& windows = Service<IWindowManager>();
    // Does nothing without a current event, or while the shop is already open.
    if (event && !windows.GetWindow(EventShopWindow::Id)) windows.Show<EventShopWindow>({event});
}

// ---- One thing

void EventShopItem::Init(std::shared_ptr<EventState> event, const EventShopItemData& item) {
    // The event, the item and the price must be set before Draw and UpdateTimer, which read them.
    // The item is kept as a pointer into the catalogue.
    _event = std::move(event);
    _item = &item;
    _price = FixPrice(item.Cost);
    Life() += Owner().NeedChild("Foot/Buy").Need<Button>().clicked.Connect([this] {
        // Decided at the click, since an item can become free while the shop is open. Only gems
        // call for a question; free things and those without a gem price are bought at once.
        const bool takesGems = !_event->IsFree(*_item) && GetGemsCost(_price) > 0;
        if (takesGems)
            Run(AskAndBuy());
        else
            Buy();
    });
    Life() += Owner().NeedChild("Foot/Watch").Need<Button>().clicked.Connect([this] { WatchForFree(); });
    if (item.FreeInterval > 0) Life() += _event->ShopFreeItemEvent.Connect([this] { UpdateTimer(); });
    Draw();
    UpdateTimer();
}

void EventShopItem::Draw() {
    // The catalogue may write "-" for "nothing", so it is treated like an empty text.
    const auto hasText = [](const std::string& text) { return !text.empty() && text != "-"; };
    Need<Image>().SetSprite(_item->BackgroundImage.GetSprite());
    SetText("Name", Translate(_item->Item->Label));
    SetText("Value", hasText(_item->CurrencyValue) ? _item->CurrencyValue : "");
    StuffViewer::PrintStuffLarge(_item->StuffToShow, Owner().NeedChild("Goods"));
    for (const auto& [name, key] : {std::pair("Sticker", _item->StickerMultiplier), {"Tape", _item->Tape}}) {
        Object& tape = Owner().NeedChild(name);
        tape.SetActive(hasText(key));
        if (hasText(key)) SetText(tape, "Text", Translate(key));
    }
}

void EventShopItem::UpdateTimer() {
    const bool isFree = _event->IsFree(*_item);
    // An item that is never given for free has no time left, which hides both the timer and the
    // video.
    const double left = _item->FreeInterval > 0 ? double(_event->GetFreeItemTimeLeft(*_item)) : 0;
    auto& timer = Owner().NeedChild("Timer/Text").Need<CountDown>();
    Owner().NeedChild("Timer").SetActive(left > 0);
    if (left > 0)
        timer.StartCount(left);
    else
        timer.StopCount();
    // The video takes the place of the Buy button only while the item is not free, time is left
    // and a film is available. With 3600 left and no film, the timer runs and Buy shows the price.
    const bool canWatch = !isFree && left > 0 && Service<IADManager>().ContentHasAvailable(videoPlacement);
    Owner().NeedChild("Foot/Watch").SetActive(canWatch);
    auto& buy = Owner().NeedChild("Foot/Buy").Need<CommonButton>();
    buy.Owner().SetActive(!canWatch);
    buy.SetMoneyName(isFree || _item->Points > 0 ? MoneyName::COINS : MoneyName::GEMS);
    buy.SetText(isFree ? Translate("free") : PriceText());
}

std::string EventShopItem::PriceText() const {
    // An item costs either money or points as far as the text goes: with any points set, only
    // those are shown, with the picture of the event's own resource as sprite 0.
    if (_item->Points == 0) return StuffViewer::PrintMoney(_price);
    Owner().NeedChild("Foot/Buy/Text").Need<Label>().SetSprites(_event->Proto()->ResourceImage.Name());
    return "<sprite=0>" + std::to_string(_item->Points);
}

void EventShopItem::TellThatPointsLack() const {
    const EventData& event = *_event->Proto();
    const MessageWindow::Args message{
        .title = Translate(_event->Name + "_shop_title"),
        .text = TextTemplate::Tpl(Translate("festival_points_missing"),
                                  {{"name", Translate(_event->Name + "_currency_3000_title")}}),
        .yes = Translate("got_it"),
        .no = {},
        .picture = event.ResourceImage.GetSprite()};
    Service<IWindowManager>().Show<MessageWindow>(message);
}

Task<> EventShopItem::AskAndBuy() {
    const StuffDisplay look = Describe(_item->Item->AsStuff).value_or(StuffDisplay());
    // Buy works out the price again, so if the item becomes free during the question, nothing is
    // charged.
    if (co_await AgreesToGems(_price, Translate(_item->Item->Label), look.picture, look.figure)) Buy();
}

void EventShopItem::Buy() {
    const bool isFree = _event->IsFree(*_item);
    // One look at IsFree settles both prices, so money and points can't disagree within a
    // purchase.
    const MoneyList price = isFree ? MoneyList{} : _price;
    const int points = isFree ? 0 : _item->Points;
    // Points are checked before the sale begins: with 20 in the purse and a price of 30, the
    // player gets a message and nothing is paid.
    if (_event->Purse() < points) return TellThatPointsLack();
    // Runs within the sale. The points are spent and the purchase is noted only after the goods
    // were really given; a refusal returns false and leaves both as they were. The captures by
    // reference hold because the sale answers before this method ends.
    const auto handOver = [&] {
        const auto given = WorldRewards::Instance().GiveStuffsNoBubble(
            {_item->Item->AsStuff}, RewardSource::SHOP, nullptr, {}, Camera::Follows);
        if (given != RewardCheckResult::SUCCESS) return false;
        _event->PointsSpent += points;
        _event->GetShopItemState(_item->Item->Name).Purchase();
        return true;
    };
    // The full name is needed, since a plain Buy would find this class's own method.
    const SaleAnswer answer = ::Purrfold::Buy({price, "event_jewel_shop", handOver});
    // Only a failed handover is explained here; any other answer but Sold ends quietly.
    if (answer == SaleAnswer::NotHandedOver) TellNoRoomFor(*_item->Item->AsStuff);
    if (answer != SaleAnswer::Sold) return;
    auto& quests = Service<QuestReports>();
    quests.ProgressAim("buy", {_item->Item->Name});
    quests.ProgressAim("buy_tag", {_item->Item->Tags});
    Service<IGameLogging>().OnEventPremiumItemPurchase(_event->Name, _item->Item->Name, GetGemsCost(price),
                                                       isFree);
    Service<IWindowManager>().CloseAll({EventShopWindow::Id});
}

void EventShopItem::WatchForFree() {
    // The film counts when the window is gone, too.
    const auto watch = [](std::shared_ptr<EventState> event, std::string item,
                          std::string placement) -> Task<> {
        const bool wasWatched = co_await WatchVideo(placement);
        if (wasWatched) event->GetShopItemState(item).WatchAds();
    };
    // The lambda captures nothing, because it is gone when this method returns while the task goes
    // on. The event and the names are passed as parameters by value, so the task keeps its own
    // copies and doesn't need the item.
    Spawn(watch(_event, _item->Item->Name, videoPlacement)).Release();
}

// ---- The button

void EventShopMenuButton::OnStarted() {
    _event = Player().EventStates->GetCurrentLevelEvent();
    World* world = World::Find();
    auto& button = Need<HudButton>();
    // Three things are needed: a current event, a world and the level's condition.
    button.SetShown(_event && world && Holds(world->levelData.EventShopCondition));
    if (!_event || !world) return;
    const auto showBadge = [this, &button] { button.SetBadge(_event->IsFreeItemAvailable() ? "!" : ""); };
    Life() += _event->ShopFreeItemEvent.Connect(showBadge);
    // The signal tells only of later changes, so the badge is set once by hand.
    showBadge();
    // Only a hidden button waits for changes on the board; one that is shown from the start never
    // opens the shop by itself.
    if (!Owner().IsSelfActive())
        _land = world->board.Indexes.DeadUpdate.Connect([this](CellCoords) { CheckVisibility(); });
}

void EventShopMenuButton::CheckVisibility() {
    const World* world = World::Find();
    if (!world || !Holds(world->levelData.EventShopCondition)) return;
    // Disconnected before the shop opens, so that further changes on the board don't open it
    // again.
    _land.Disconnect();
    Need<HudButton>().SetShown(true);
    OpenEventShop();
}

void BindEventShop(GameContext& context) {
    // The cast throws std::bad_cast if the window manager in the context is of another class.
    dynamic_cast<WindowManager&>(context.Get<IWindowManager>()).Register<EventShopWindow>("EventShop/Window");
    context.Get<ComponentRegistry>().Add<EventShopItem>("EventShopItem",
                                                        {{"video", &EventShopItem::videoPlacement}});
    // isShown asks just for the location; the component added in follow then applies the level's
    // condition and keeps the badge.
    AddHudButton({.name = "EventShop",
                  .place = HudPlace::Menu,
                  .order = 12,
                  .picture = "market_3",
                  .text = "festival_shop_button",
                  .open = &OpenEventShop,
                  .isShown = [] { return Service<Location>().IsEvent(); },
                  .follow = [](HudButton& button) { button.Owner().Add<EventShopMenuButton>(); }});
}

} // namespace Purrfold
