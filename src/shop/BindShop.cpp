/*
 * Puts the shop together in two steps. BindShop registers components and windows, fills the hooks
 * through which rewards and subscriptions reach the shop, and binds the store, the purchases and
 * the ads. StartShop then creates ShopStart, which subscribes first and tries the store
 * afterwards, and again whenever the network or the focus returns. Once the store is ready,
 * purchases are restored; what PurchaseDelivery reports is shown by ShowPurchase.
 */
#include "shop/BindShop.h"

#include "board/rewards/RewardWindows.h"
#include "data/catalogue/EventsLoader.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/draw/Sprites.h"
#include "engine/scene/Stage.h"
#include "engine/templates/ComponentRegistry.h"
#include "framework/windows/WindowManager.h"
#include "online/IOnlineService.h"
#include "shop/ads/ADManager.h"
#include "shop/ads/LocalAds.h"
#include "shop/chests/TimedChestsStorage.h"
#include "shop/offers/OffersShowcaseWindow.h"
#include "shop/offers/OffersShowcaseWindowItemView.h"
#include "shop/offers/SpecialOfferGrid.h"
#include "shop/offers/SpecialOfferWindow.h"
#include "shop/purchases/LocalStore.h"
#include "shop/purchases/PretendPaymentWindow.h"
#include "shop/purchases/PurchaseController.h"
#include "shop/purchases/SuggestBuyBigWindow.h"
#include "shop/social/SocialNetworks.h"
#include "shop/subscriptions/SubscriptionWindows.h"
#include "shop/window/BindShopWindow.h"
#include "state/outside/GameWindows.h"
#include "state/shop/SubscriptionState.h"
#include "ui/News.h"
#include "ui/purchases/PurchaseButton.h"
#include "ui/windows/ReceivedWindow.h"

namespace Purrfold {

namespace {

// Its picture is the prize at the end of the way: nobody shall think that he has bought that.
bool IsFestivalPass(const PresetData& preset) {
    // A preset is a pass when an event names its number; the events are searched anew for each
    // purchase shown.
    return std::ranges::any_of(EventsLoader::Instance().GetAll(),
                               [&](const EventData* event) { return event->PresetID == preset.NumID; });
}

void ShowPurchase(const PurchaseNews& news) {
    // The preset can be missing. The goods come with the news itself, so the window still opens,
    // only without a picture.
    const PresetData* preset = PresetsLoader::Instance().Get(news.ProductId);
    ReceivedWindow::Args args;
    args.title = Translate("purchase_thanks");
    args.text = Translate(news.WaitsForCamp ? "purchase_waits_at_home" : "purchase_arrived");
    args.goods = news.Goods;
    if (preset) args.picture = Service<Sprites>().Find(preset->View);
    // This replaces either text chosen above, also the one for goods that wait.
    if (preset && IsFestivalPass(*preset))
        args.text = Translate("festival_pass_owned") + "\n" + Translate("festival_pass_more");
    ShowOptions options;
    options.group = StoreWindows;
    Service<IWindowManager>().Show<ReceivedWindow>(std::move(args), options);
}

// Keeps trying to reach the store.
struct ShopStart {
    Lifetime life;

    // A store that is ready or busy is left alone, so each signal may call this without asking
    // first.
    static void Connect() {
        auto& store = Service<IIAPManager>();
        if (!store.IsInitialized() && !store.IsBusy()) store.Initialize();
    }
    ShopStart() {
        life += Service<PurchaseDelivery>().news.Connect(&ShowPurchase);
        life += Service<IIAPManager>().IsInitializedChangesStream().Subscribe([](bool isInitialized) {
            // The stream carries false as well, and there is nothing to restore then.
            if (!isInitialized) return;
            // The cast is unchecked and relies on BindShop, which binds Purchases to a
            // PurchaseControllers. Another class bound there would break this line without an
            // error from the compiler.
            static_cast<PurchaseControllers&>(Service<Purchases>()).RestoreAll();
            Service<Purchases>().underWayChanged(); // prices on screen are the store's now
        });
        life += Service<IOnlineService>().IsOnlineChangesStream().Subscribe([](bool isOnline) {
            if (isOnline) Connect();
        });
        life += Service<Stage>().focusChanged.Connect([](bool hasFocus) {
            if (hasFocus) Connect();
        });
        // This comes last, so that the subscriptions above already listen if the store becomes
        // ready during the call.
        Connect();
    }
};

void ShowSubscriptionRewards(const SubscriptionState& subscription) {
    // The number makes a key for each subscription: number 7 gives "subscription 7", apart from
    // the news of number 8. The arguments are worked out now and kept in the callback, which
    // therefore needs no reference to the state when it runs.
    Service<News>().Tell("subscription " + std::to_string(subscription.SubscriptionId), News::Rank::Day,
                         [args = SubscriptionRewardsWindow::ArgsOf(subscription)] {
                             return Service<IWindowManager>().Show<SubscriptionRewardsWindow>(
                                 args, {.isUnique = true});
                         });
}

void RegisterShopWindows(WindowManager& windows) {
    windows.SetGroupHierarchy({"shop_additional", StoreWindows});
    windows.Register<PretendPaymentWindow>("Windows/PretendPayment");
    windows.Register<SuggestBuyBigWindow>("Windows/SuggestBuyBig");
    windows.Register<SubscriptionWindow>("Windows/Subscription");
    windows.Register<SubscriptionRewardsWindow>("Windows/SubscriptionRewards");
    windows.Register<TimedChestsStorage>("Windows/TimedChests");
    windows.Register<SpecialOfferWindow>("Offers/SpecialOffer");
    // The same class and template under a second id, so the window manager can tell the two uses
    // apart.
    windows.Register<SpecialOfferWindow>("Offers/SpecialOffer", SpecialOfferWindow::IslandId);
    windows.Register<OffersShowcaseWindow>("Offers/Showcase");
}

} // namespace

// The window manager, the component registry and the windows that receive hooks are taken from the
// context here. StartShop may only follow this call, since ShopStart needs the store and the
// purchases bound below.
void BindShop(GameContext& context) {
    AddPurchaseComponents(context.Get<ComponentRegistry>());
    AddAdsComponents(context.Get<ComponentRegistry>());
    AddOfferComponents(context.Get<ComponentRegistry>());
    // Registering needs the concrete class. A different implementation behind the interface would
    // end here with std::bad_cast.
    RegisterShopWindows(dynamic_cast<WindowManager&>(context.Get<IWindowManager>()));
    BindShopWindow(context);
    BindSocialNetworks(context);
    AddTimedChestsButton();
    AddOfferTray();
    context.Get<GameWindows>().ShowSubscriptionRewards.Connect(&ShowSubscriptionRewards).Release();
    context.Get<RewardWindows>().buyChest = &SellChest;
    context.Get<RewardWindows>().offerSubscription = &OpenSubscription;
    // One object serves two interfaces: it is lent as StoreProducts and owned as IIAPManager. The
    // plain pointer has to be taken before the move, which empties the local one; the object
    // itself stays where it is.
    auto store = std::make_unique<IAPManager>(std::make_unique<LocalStore>(&AskForPretendPayment));
    context.Lend<StoreProducts>(store.get());
    context.Bind<IIAPManager>(std::move(store));
    context.Bind<Purchases>(std::make_unique<PurchaseControllers>());
    context.Bind<IADManager>(std::make_unique<ADManager>(std::make_unique<LocalAds>()));
}

void StartShop() {
    // Asking for the service is the whole work: its constructor subscribes and makes the first
    // try.
    Service<ShopStart>();
}

} // namespace Purrfold
