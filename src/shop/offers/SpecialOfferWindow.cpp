/*
 * Opens the window of one special offer, sells its preset and reports how the visit ended.
 * ShowSpecialOfferChest decides whether a window may open and which of the two IDs it gets;
 * SetArgs then fills it. The buy button must be set up before the goods, which read its gift.
 * Whatever ends the visit leaves its name in _exit, and Report sends that with the time spent once
 * the window closes.
 */
#include "shop/offers/SpecialOfferWindow.h"

#include "data/catalogue/OfferData.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/scene/Stage.h"
#include "engine/templates/Templates.h"
#include "framework/windows/WindowManager.h"
#include "shop/purchases/SuggestBuyBigWindow.h"
#include "state/offers/SpecialOfferState.h"
#include "state/outside/Reporting.h"
#include "ui/money/Paying.h"
#include "ui/purchases/PurchaseButton.h"
#include "ui/stuff/Good.h"
#include "ui/time/CountDown.h"
#include "ui/widgets/CardShelf.h"

namespace Purrfold {

void SpecialOfferWindow::SetArgs(const Args& args) {
    _stay.Begin();
    const SpecialOfferData* offer = args.state->Proto();
    const PresetData* preset = offer ? offer->Preset() : nullptr;
    // ShowSpecialOfferChest has already turned such offers away; this covers a window opened by
    // another route.
    if (!preset) throw std::invalid_argument("[SpecialOfferWindow] nothing is sold as " + args.state->Name);
    SetText("Window/Title/Text", Translate(offer->Label));
    SetText("Window/Body/Description", Translate(offer->Description));
    Object& time = Owner().NeedChild("Window/Time");
    const std::int64_t end = args.state->EndTimestamp();
    // An offer without an end has no time panel and no countdown.
    time.SetActive(end > 0);
    if (end > 0) time.NeedChild("Text").Need<CountDown>().StartCount(ServerTime::FromUnixSeconds(end));
    auto& buy = Owner().NeedChild("Window/Buttons/Buy").Need<PurchaseButton>();
    buy.Sell(preset->StoreID); // before the goods: it says which gift they come with
    ShowGoods(*preset);
    Life() += buy.ended.Connect([this](PurchaseStatus status) {
        // A pending or busy purchase leaves the window open. With any other status _exit is set
        // before CloseWith, because Report reads it when the window closes.
        if (status == PurchaseStatus::Pending || status == PurchaseStatus::Busy) return;
        _exit = "button";
        CloseWith(status);
    });
    OnClick("Window/Close", [this] { _exit = "close"; });
    Life() += Service<Stage>().focusChanged.Connect([this](bool hasFocus) {
        if (hasFocus) _stay.Begin();
    });
    // The arguments are captured by value: the report comes at closing, when the reference passed
    // to SetArgs may no longer be valid.
    Life() += CloseWindowStream().Subscribe([this, args](const WindowResult&) { Report(args); });
}

// Islands are shown together in one view that takes a single place on the shelf. Other goods go to
// the free function, which needs the Purrfold:: prefix because this method hides its name.
void SpecialOfferWindow::ShowGoods(const PresetData& preset) {
    auto& shelf = Owner().NeedChild("Window/Body/Goods").Need<CardShelf>();
    if (const auto islands = preset.Islands(); !islands.empty())
        Service<Templates>().Make<GoodIsland>("Stuff/GoodIsland", &shelf.PlaceFor(1)).UpdateView(islands);
    else
        Purrfold::ShowGoods(preset, Owner().NeedChild("Window/Buttons/Buy").Need<PurchaseButton>().Gift(),
                            nullptr, shelf);
}

void SpecialOfferWindow::Report(const Args& args) const {
    const SpecialOfferData* offer = args.state->Proto();
    // Looked up afresh at closing. If the preset is gone by then, the report carries an empty
    // store ID.
    const PresetData* preset = offer ? offer->Preset() : nullptr;
    Service<IGameLogging>().DlgOffer(args.state->Name, preset ? preset->StoreID : "", _exit, _stay.Seconds(),
                                     args.opening == Opening::Automatic);
}

Window* ShowSpecialOfferChest(const std::shared_ptr<SpecialOfferState>& state, Opening how) {
    const SpecialOfferData* offer = state->Proto();
    const PresetData* preset = offer ? offer->Preset() : nullptr;
    // A tap asks MayPurchase, an automatic opening ArePurchasesOn. If the answer is no, or there
    // is no preset, the caller gets null and nothing opens.
    if (!preset || !(how == Opening::ByTap ? MayPurchase() : ArePurchasesOn())) return nullptr;
    const char* id = preset->Islands().empty() ? SpecialOfferWindow::Id : SpecialOfferWindow::IslandId;
    auto& windows = Service<IWindowManager>();
    // A window already open under this ID is returned as it is, without new arguments. Offers with
    // islands have their own ID, so they don't meet the plain ones here.
    if (Window* open = windows.GetWindow(id)) return open;
    ShowOptions options;
    options.isUnique = how == Opening::Automatic;
    return windows.ShowWindow(id, SpecialOfferWindow::Args{state, how}, options);
}

} // namespace Purrfold
