/*
 * Runs the shop window: tabs above, one list of cards below. SetArgs decides which tabs are shown
 * and chooses the first; the tab bar then calls Show, which puts the old cards away, fills the
 * list, and sets the timer, the purse and the badge. Cards of board goods are kept for each tab
 * and used again while its slots stay the same, whereas packs are made anew. Show comes again by
 * itself when stock runs out or the store becomes ready. OpenShop is the way in and uses a window
 * that is already open.
 */
#include "shop/window/ShopWindow.h"

#include "data/catalogue/ItemLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffExt.h"
#include "data/formats/TextTemplate.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/ScrollView.h"
#include "framework/windows/WindowManager.h"
#include "shop/purchases/IAPManager.h"
#include "shop/window/ShopItem.h"
#include "shop/window/ShopPresets.h"
#include "shop/window/ShopSlots.h"
#include "state/Clock.h"
#include "state/board/LevelJState.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/time/CountDown.h"
#include "ui/widgets/TabBar.h"
#include "ui/windows/InfoWindows.h"

namespace Purrfold {

namespace {

bool MayShow(const ShopTab& tab) {
    // A tab without data of its own has no condition and may be shown.
    const ShopItemTypeData* type = ItemLoader::Instance().GetShopSlotData(tab.slotType);
    return !type || Holds(type->Condition);
}

// A few cards stand in the middle, many begin at the left.
void PlaceCards(Object& list) {
    Object& cards = list.NeedChild("Content");
    // The old padding goes first, so that the width is measured without it. A list 1000 wide with
    // cards of 600 leaves 400 and gets 200 on the left; with cards of 1200 nothing is added.
    cards.Need<RowLayout>().SetPadding({});
    Service<Interface>().ArrangeChanged();
    const float spare = Area::Of(list).Size().x - Area::Of(cards).Size().x;
    if (spare > 0) cards.Need<RowLayout>().SetPadding({.left = spare / 2});
    list.Need<ScrollView>().SetNormalizedPosition({0, 0});
}

// Where the player bought last in this run. A purchase closes the shop, and he may want more of the same.
struct LastBoughtFrom {
    ShopTabType tab = ShopTabType::None;
};

} // namespace

void ShopWindow::SetArgs(const Args& args) {
    // Set before a tab is chosen, because Show hands it on to the packs.
    _wanted = args.wanted;
    // What has run out while nobody looked makes room for new goods.
    if (LevelJState* board = Service<Location>().LevelState) board->ShopState.Update();
    Object& tabs = Owner().NeedChild("Window/Tabs");
    int first = -1;
    for (int i = 0; i < int(std::size(shopTabs)); ++i) {
        const ShopTab& tab = shopTabs[i];
        // The tab views lie in the same order as shopTabs; the index stands for both here, in
        // SelectTab and in Show.
        Object& view = *tabs.Children()[std::size_t(i)];
        const bool hasGoods = tab.type == ShopTabType::Real || !FindSlots(tab.type).empty();
        const bool isShown = hasGoods && Has(args.visible, tab.type) && MayShow(tab);
        view.SetActive(isShown);
        if (isShown && first < 0) first = i;
        SetText(view, "Text", Translate(tab.slotType));
        const int news = CountNews(FindSlots(tab.type));
        view.NeedChild("Badge").SetActive(news > 0);
        SetText(view, "Badge/Text", std::to_string(news));
    }
    auto& bar = tabs.Need<TabBar>();
    // Connected before the first choice below, or that choice would not reach Show.
    Life() += bar.chosen.Connect([this](int tab) { Show(tab); });
    if (_wanted && SelectTab(ShopTabType::Real)) return;
    // Who asked for certain tabs gets the first of them.
    const bool isWholeShop = Has(args.visible, ShopTabType::Timed);
    // Before the first purchase the remembered tab is None, which SelectTab refuses, so the first
    // shown tab is taken.
    if (isWholeShop && SelectTab(Service<LastBoughtFrom>().tab)) return;
    if (first >= 0) bar.Choose(first);
}

void ShopWindow::OnStarted() {
    _slide.Prepare(Owner());
    PlaceCards(Owner().NeedChild("Window/Body/List")); // it has its size only now
}

void ShopWindow::Activate(Immediately immediately) {
    // Set before the slide starts: without motion the callback runs inside Appear, and a later
    // ToActive would overwrite Active.
    SetState(ActivatableState::ToActive);
    _slide.Appear(*this, immediately, [this] { SetState(ActivatableState::Active); });
}

void ShopWindow::Deactivate(Immediately immediately) {
    SetState(ActivatableState::ToInactive);
    _slide.Disappear(*this, immediately, [this] { SetState(ActivatableState::Inactive); });
}

// Returns false for a tab that is not in the table or is hidden, and leaves the choice as it was;
// callers then try something else.
bool ShopWindow::SelectTab(ShopTabType tab) {
    const auto* found = std::ranges::find(shopTabs, tab, &ShopTab::type);
    if (found == std::end(shopTabs)) return false;
    const int place = int(found - std::begin(shopTabs));
    Object& tabs = Owner().NeedChild("Window/Tabs");
    if (!tabs.Children()[std::size_t(place)]->IsSelfActive()) return false;
    tabs.Need<TabBar>().Choose(place);
    return true;
}

bool ShopWindow::ShowPacks(std::optional<MoneyName> wanted) {
    _wanted = wanted;
    const int chosen = Owner().NeedChild("Window/Tabs").Need<TabBar>().Chosen();
    if (chosen < 0 || shopTabs[chosen].type != ShopTabType::Real) return SelectTab(ShopTabType::Real);
    // The packs are already open, but their order depends on _wanted, so the list is filled again.
    Show(chosen);
    return true;
}

// Prices are the store's.
void ShopWindow::AwaitStore() {
    auto& store = Service<IIAPManager>();
    // Subscribed before Initialize is called, so that its answer is not missed. Show drops this
    // connection, so a player who changes the tab is not called back.
    _store = store.IsInitializedChangesStream().Subscribe([this](bool isReady) {
        // One answer is enough; a later change of the store must not redraw the window.
        _store.Disconnect();
        if (isReady) return Show(Owner().NeedChild("Window/Tabs").Need<TabBar>().Chosen());
        ShowInfo("ProductsReceiveProblemWindow");
        // Without a store the packs stay empty, so the window moves to the timed goods, or closes
        // if that tab is hidden.
        if (!SelectTab(ShopTabType::Timed)) Close();
    });
    if (!store.IsBusy()) store.Initialize();
}

void ShopWindow::Show(int place) {
    Object& list = Owner().NeedChild("Window/Body/List");
    // Has to come before ShowSlots, while _shown still names the tab whose cards lie in the list.
    PutAway();
    const ShopTabType tab = shopTabs[place].type;
    SetText("Window/Title/Text", Translate(shopTabs[place].slotType));
    Owner().NeedChild("Window/Timer").SetActive(false);
    // The waits of the tab before end here; otherwise its renewal would still redraw the window.
    _renewal.Disconnect();
    _store.Disconnect();
    const bool isStoreReady = tab != ShopTabType::Real || Service<IIAPManager>().IsInitialized();
    if (tab != ShopTabType::Real)
        ShowSlots(tab);
    else if (isStoreReady)
        FillWithPresets(list.NeedChild("Content"), _wanted);
    PlaceCards(list);
    Owner().NeedChild("Window/Body/Loading").SetActive(!isStoreReady);
    Owner()
        .NeedChild("Window/Body/Empty")
        .SetActive(isStoreReady && list.NeedChild("Content").Children().empty());
    if (tab != ShopTabType::Real) AwaitNewGoods(tab);
    ShowPurse(tab);
    // The player has looked: no number calls him here again.
    NoteSeen(FindSlots(tab));
    Owner().NeedChild("Window/Tabs").Children()[std::size_t(place)]->NeedChild("Badge").SetActive(false);
    // Comes last, because Show itself cuts the store connection further up.
    if (!isStoreReady) AwaitStore();
}

// Board cards move to the hidden stack of their tab. Packs have no stack and are destroyed.
void ShopWindow::PutAway() {
    Object& content = Owner().NeedChild("Window/Body/List/Content");
    const auto seen = _seen.find(std::exchange(_shown, ShopTabType::None));
    if (seen == _seen.end()) return content.DestroyChildren();
    // Goes through a copy, since a new parent changes the list of children.
    for (Object* card : std::vector(content.Children()))
        card->SetParent(seen->second.stack.Get(), KeepPlace::Local);
}

void ShopWindow::ShowSlots(ShopTabType tab) {
    Object& content = Owner().NeedChild("Window/Body/List/Content");
    Cards& cards = _seen[tab];
    _shown = tab;
    const ShopSlots slots = FindSlots(tab);
    if (!cards.stack) {
        cards.stack = Owner().AddChild("Stack");
        cards.stack->SetActive(false);
    }
    // Equal means the same slot objects in the same order, so a new rank also leads to new cards.
    // The new list is remembered in either case.
    if (std::exchange(cards.slots, slots) == slots) {
        for (Object* card : std::vector(cards.stack->Children()))
            card->SetParent(&content, KeepPlace::Local);
        return;
    }
    // PutAway has laid the outdated cards here, so they go before new ones are made.
    cards.stack->DestroyChildren();
    for (const auto& slot : slots) {
        auto& card = Service<Templates>().Make<ShopItem>("Shop/Item", &content);
        card.SetSlot(slot);
        // The goods wait on the board.
        card.Life() += card.bought.Connect([this, tab] {
            // Noted before the window closes, for SetArgs at the next opening.
            Service<LastBoughtFrom>().tab = tab;
            Service<IWindowManager>().CloseAll({"AutomergerWindow"}); // whoever came from there, for a carrot
            Close();
        });
    }
}

// What the player has of each currency that the tab takes: the counters lie in the shade.
void ShopWindow::ShowPurse(ShopTabType tab) {
    // A currency is listed if at least one slot of the tab costs it. A tab with nothing but
    // presents leaves the list empty, and the purse is hidden.
    MoneyList owned;
    for (const MoneyName name : {MoneyName::COINS, MoneyName::GEMS, MoneyName::STONES}) {
        const auto takesIt = [name](const auto& slot) {
            return FindCurrency(PriceOf(*slot), name) != nullptr;
        };
        if (std::ranges::any_of(FindSlots(tab), takesIt))
            owned.push_back(StuffMoney(name, Player().Money->GetMoneyValue(name)));
    }
    Object& purse = Owner().NeedChild("Window/Purse");
    purse.SetActive(!owned.empty());
    purse.Need<Label>().SetText(
        TextTemplate::Tpl(Translate("shop_purse"), {{"money", StuffViewer::PrintMoney(owned)}}));
}

// They come when the first of these is over.
void ShopWindow::AwaitNewGoods(ShopTabType tab) {
    const ServerTime end = NextNewGoods(FindSlots(tab));
    // Without a board there are no slots and so no end, which is why the callback below can count
    // on a board.
    if (end.IsNever()) return;
    if (tab == ShopTabType::Timed) { // on other tabs each card that is sold out tells its own time
        Object& timer = Owner().NeedChild("Window/Timer");
        timer.SetActive(true);
        timer.NeedChild("Text").Need<CountDown>().StartCount(end);
    }
    // Update comes before Show, so that the cards are made from the new stock. Show then waits for
    // the next end in turn.
    _renewal = CallAt(end, [this] {
        Service<Location>().LevelState->ShopState.Update();
        Show(Owner().NeedChild("Window/Tabs").Need<TabBar>().Chosen());
    });
}

void OpenShop(ShopTabType tabs, std::optional<MoneyName> wanted) {
    // What lies on an island that is won is not brought home.
    const LevelJState* board = Service<Location>().LevelState;
    // Overrides what was asked for: on a finished board just the packs are offered.
    if (board && board->IsFinished) tabs = ShopTabType::Real;
    auto& windows = Service<IWindowManager>();
    if (auto* open = dynamic_cast<ShopWindow*>(windows.GetWindow(ShopWindow::Id));
        open && !open->IsClosed()) {
        // Packs come first if they are among the wanted tabs; otherwise the first wanted tab that
        // is shown, in the order of shopTabs.
        if (Has(tabs, ShopTabType::Real) && open->ShowPacks(wanted)) return;
        for (const ShopTab& tab : shopTabs)
            if (Has(tabs, tab.type) && open->SelectTab(tab.type)) return;
        // If no wanted tab is shown, the open window stays as it is and no second one is opened.
        return;
    }
    ShopWindow::Args args;
    // None means no wish, so the default of Args stays.
    if (tabs != ShopTabType::None) args.visible = tabs;
    args.wanted = wanted;
    ShowOptions above;
    above.overlap = true;
    // It never waits behind a window that sent the player here.
    if (!windows.GetCurrentUnique("").empty()) above.group = "shop_additional";
    windows.Show<ShopWindow>(args, above);
}

} // namespace Purrfold
