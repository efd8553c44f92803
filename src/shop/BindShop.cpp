#include "shop/BindShop.h"

#include "board/rewards/RewardWindows.h"
#include "engine/scene/Stage.h"
#include "engine/templates/ComponentRegistry.h"
#include "framework/windows/WindowManager.h"
#include "shop/ads/ADManager.h"
#include "shop/ads/LocalAds.h"
#include "shop/chests/TimedChestsStorage.h"
#include "shop/purchases/LocalStore.h"
#include "shop/purchases/PretendPaymentWindow.h"
#include "shop/purchases/PurchaseController.h"
#include "shop/purchases/SuggestBuyBigWindow.h"
#include "shop/subscriptions/SubscriptionWindows.h"
#include "state/outside/GameWindows.h"
#include "ui/purchases/PurchaseButton.h"

namespace Purrfold {

namespace {

// Keeps trying to reach the store.
struct ShopStart {
    Lifetime life;

    static void Connect() {
        auto& store = Service<IIAPManager>();
        if (!store.IsInitialized() && !store.IsBusy()) store.Initialize();
    }
    ShopStart() {
        Service<PurchaseDelivery>();
        life += Service<IIAPManager>().IsInitializedChangesStream().Subscribe([](bool isInitialized) {
            if (isInitialized) static_cast<PurchaseControllers&>(Service<Purchases>()).RestoreAll();
        });
        life += Service<Stage>().focusChanged.Connect([](bool hasFocus) {
            if (hasFocus) Connect();
        });
        Connect();
    }
};

// What a change of the player's state opens.
struct ShopNews final : GameWindows {
    void ShowSubscriptionRewards(const SubscriptionState& subscription) override {
        ShowOptions options;
        options.isUnique = true;
        Service<IWindowManager>().Show<SubscriptionRewardsWindow>(
            SubscriptionRewardsWindow::ArgsOf(subscription), options);
    }
};

void RegisterShopWindows(WindowManager& windows) {
    RegisterPurchaseWindows(windows);
    windows.Register<PretendPaymentWindow>("Windows/PretendPayment");
    windows.Register<SuggestBuyBigWindow>("Windows/SuggestBuyBig");
    windows.Register<SubscriptionWindow>("Windows/Subscription");
    windows.Register<SubscriptionRewardsWindow>("Windows/SubscriptionRewards");
    windows.Register<TimedChestsStorage>("Windows/TimedChests");
}

} // namespace

void BindShop(GameContext& context) {
    AddPurchaseComponents(context.Get<ComponentRegistry>());
    AddAdsComponents(context.Get<ComponentRegistry>());
    RegisterShopWindows(dynamic_cast<WindowManager&>(context.Get<IWindowManager>()));
    AddTimedChestsButton();
    context.Bind<GameWindows>(std::make_unique<ShopNews>());
    context.Get<RewardWindows>().buyChest = &SellChest;
    context.Get<RewardWindows>().offerSubscription = &OpenSubscription;
    auto store = std::make_unique<IAPManager>(std::make_unique<LocalStore>(&AskForPretendPayment));
    context.Lend<StoreProducts>(store.get());
    context.Bind<IIAPManager>(std::move(store));
    context.Bind<Purchases>(std::make_unique<PurchaseControllers>());
    context.Bind<IADManager>(std::make_unique<ADManager>(std::make_unique<LocalAds>()));
}

void StartShop() {
    Service<ShopStart>();
}

} // namespace Purrfold
