/*
 * Fills a large window that sells one preset and tells the caller how the purchase ended.
 * SellChest shows the window and waits until it closes. SetArgs, run with the window's arguments,
 * binds the buy button to the preset's store product and has ShowGoods fill the shelf. The status
 * with which the button ends becomes the window's result. SellChest joins that result with
 * deliveries it hears itself and with the answer to a purchase that is still under way.
 */
#include "shop/purchases/SuggestBuyBigWindow.h"

#include "data/catalogue/ItemData.h"
#include "data/catalogue/ShopData.h"
#include "data/formats/StuffKinds.h"
#include "data/texts/Localization.h"
#include "data/texts/TranslateManager.h"
#include "engine/templates/Templates.h"
#include "framework/windows/WindowManager.h"
#include "state/Clock.h"
#include "state/entities/ItemState.h"
#include "ui/money/Paying.h"
#include "ui/purchases/PurchaseButton.h"
#include "ui/stuff/Good.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/time/CountDown.h"
#include "ui/widgets/CardShelf.h"

#include <cmath>

namespace Purrfold {

namespace {

// Stuff that fails both tests gets no place in the row and no plus sign, and doesn't count for the
// row's width.
bool IsShown(const StuffPointer& stuff) {
    return StuffViewer::IsPrintable(stuff) || As<StuffGood>(stuff);
}

} // namespace

void ShowGoods(const PresetData& preset, int gift, const RewardData* reward, CardShelf& shelf) {
    StuffList goods;
    const auto add = [&](const StuffList& list) {
        std::ranges::copy_if(list, std::back_inserter(goods), IsShown);
    };
    add(ToStuffList(preset.Money));
    add(preset.Gift(gift));
    if (reward) add(reward->Stuff);
    // An island says itself what comes with it.
    const auto island =
        std::ranges::find(goods, StuffIsland::TYPE, [](const auto& one) { return one->Type; });
    // The island itself and the goods before it stay: money, island, item, item becomes money,
    // island. An island at the end leaves an empty range, and nothing is erased.
    if (island != goods.end()) goods.erase(island + 1, goods.end());
    auto& templates = Service<Templates>();
    constexpr std::size_t standStill = 5;
    Object& row = shelf.PlaceFor(goods.size(), standStill);
    for (const StuffPointer& stuff : goods) {
        // The plus goes in front of a good, so the first has none: three goods get two. A shelf
        // that scrolls shows no plus at all.
        if (stuff != goods.front() && !shelf.Scrolls()) templates.Instantiate("Windows/GoodsPlus", &row);
        templates.Make<Good>("Stuff/Good", &row).UpdateView(stuff, {}, &preset);
    }
    if (shelf.Scrolls()) return;
    constexpr float widthOfOne = 238; // with its plus
    // The row shrinks but never grows. Five goods need 1190, so a row 952 wide is scaled to 0.8;
    // two need 476, and the cap keeps them at 1.
    row.SetScale(std::min(1.f, Area::Of(row).Size().x / (widthOfOne * float(goods.size()))));
}

void SuggestBuyBigWindow::SetArgs(const Args& args) {
    // Hidden before TellAbout, which starts the count only for an item that fades.
    Owner().NeedChild("Window/Body/Time").SetActive(false);
    if (args.sourceItem) TellAbout(*args.sourceItem);
    if (!args.preset) return;
    auto& buy = Owner().NeedChild("Window/Buttons/Buy").Need<PurchaseButton>();
    buy.Sell(args.preset->StoreID);
    ShowGoods(*args.preset, buy.Gift(), args.reward,
              Owner().NeedChild("Window/Body/Goods").Need<CardShelf>());
    Life() += buy.ended.Connect([this](PurchaseStatus status) {
        // One that is not decided yet goes on without this window, which stays for another try.
        if (status != PurchaseStatus::Pending && status != PurchaseStatus::Busy) CloseWith(status);
    });
}

void SuggestBuyBigWindow::TellAbout(const ItemState& item) {
    const ItemData* data = item.GetProto();
    if (!data) return;
    auto& texts = Service<ITranslateManager>();
    Owner().NeedChild("Window/Title/Text").Need<Localization>().SetKey(data->Label);
    SetText("Window/Body/Description", texts.Get(data->Description));
    const float fade = data->GetFadeTime(item.InitTime);
    if (fade <= 0) return;
    // The fade time runs from InitTime, so the age is taken off: a fade of 3600 seconds on an item
    // 600 seconds old ends 3000 seconds from now.
    const double age = double(NowSeconds() - item.InitTime);
    Owner()
        .NeedChild("Window/Body/Time")
        .Need<CountDown>()
        .StartCount(Now().PlusSeconds(std::llrint(fade - age)));
}

// The window gets the address of the reward, and the preset is read again after the wait, so both
// must outlive the task.
Task<bool> SellChest(const RewardData& reward, std::shared_ptr<ItemState> chest) {
    const PresetData* preset = reward.Preset();
    if (!preset) {
        LogError("Trying to give IAP chest reward with no preset in reward " + reward.Name);
        co_return false;
    }
    if (!MayPurchase()) co_return false;
    SuggestBuyBigWindow::Args args;
    args.preset = preset;
    args.reward = &reward;
    args.sourceItem = std::move(chest);
    auto* window = Service<IWindowManager>().Show<SuggestBuyBigWindow>(std::move(args));
    if (!window) co_return false;
    // The goods may come in the very moment in which the player closes the window.
    auto& purchases = Service<Purchases>();
    // The handler writes into this local. The connection is declared after it and so is destroyed
    // first. The |= keeps a delivery that was seen when another product's id follows.
    bool isDelivered = false;
    const Connection delivery = purchases.delivered.Connect(
        [&isDelivered, preset](const std::string& id) { isDelivered |= id == preset->StoreID; });
    PurchaseStatus status = co_await window->Closed();
    // Closed while the store still thinks: its answer counts.
    if (purchases.IsUnderWay(preset->StoreID)) status = co_await purchases.Buy(preset->StoreID, 0);
    co_return isDelivered || status == PurchaseStatus::Success;
}

} // namespace Purrfold
