#include "shop/BindShop.h"

#include "engine/scene/Stage.h"
#include "framework/windows/WindowManager.h"
#include "shop/ads/ADManager.h"
#include "shop/ads/LocalAds.h"
#include "shop/purchases/LocalStore.h"
#include "shop/purchases/PretendPaymentWindow.h"
#include "shop/purchases/PurchaseController.h"
#include "shop/purchases/SuggestBuyBigWindow.h"
#include "shop/subscriptions/SubscriptionWindows.h"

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

} // namespace

void AddShopComponents(ComponentRegistry& registry) {
    AddAdsComponents(registry);
}

void RegisterShopWindows(WindowManager& windows) {
    windows.Register<PretendPaymentWindow>("Windows/PretendPayment");
    windows.Register<SuggestBuyBigWindow>("Windows/SuggestBuyBig");
    windows.Register<SubscriptionWindow>("Windows/Subscription");
    windows.Register<SubscriptionRewardsWindow>("Windows/SubscriptionRewards");
}

void BindShop(GameContext& context) {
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
