#include "ui/UiPlay.h"

#include "data/settings/ShopItemSettings.h"
#include "framework/Signals.h"
#include "framework/observe/SignalBus.h"
#include "shop/window/BindShopWindow.h"
#include "shop/window/ShopItem.h"
#include "shop/window/ShopSlots.h"
#include "shop/window/ShopWindow.h"
#include "state/board/LevelJState.h"
#include "state/outside/Location.h"
#include "ui/purchases/PurchaseButton.h"
#include "ui/widgets/TabBar.h"

namespace Purrfold {

namespace {

struct ShopPlay : UiPlay {
    ShopPlay()
        : UiPlay("Camp") {
        context.Get<SignalBus>().Declare<PurchasesSettingChanged>();
        BindShopWindow(context);
        AddPurchaseComponents(context.Get<ComponentRegistry>());
        Player().SetCatPower(100);
        Wallet().SetMoneyValue(MoneyName::COINS, 2000);
    }
    std::vector<Object*> Cards() { return Need("ShopWindow/Window/Body/List/Content").Children(); }
};

} // namespace

TEST(ShopWindowTest, SellsWhatItShowsForThePriceThatItShows) {
    ShopPlay play;
    OpenShop(ShopTabType::None);
    play.Play(1);
    const auto slot = FindSlots(ShopTabType::Timed).front();
    const int price = PriceOf(*slot).front().GetCount();
    const std::string name = slot->GetItem()->GetShopItemData()->Name;
    const int before = play.GetWorld().board.Indexes.ItemsByName.GetCount(name);
    play.Tap(play.Cards().front()->NeedChild("Foot/Button"));
    play.Frames(5);
    EXPECT_EQ(play.Wallet().GetMoneyValue(MoneyName::COINS), 2000 - price);
    EXPECT_EQ(slot->Bought(), 1);
    play.Play(2);
    EXPECT_EQ(play.GetWorld().board.Indexes.ItemsByName.GetCount(name), before + 1);
    EXPECT_FALSE(play.Open(ShopWindow::Id)) << "the goods wait on the board";
    EXPECT_GT(PriceOf(*slot).front().GetCount(), price) << "the next one costs more";
}

TEST(ShopWindowTest, OpensAgainWhereSomethingWasBought) {
    ShopPlay play;
    OpenShop(ShopTabType::None);
    play.Play(1);
    ASSERT_TRUE(dynamic_cast<ShopWindow&>(*play.Open(ShopWindow::Id)).SelectTab(ShopTabType::Regular));
    play.Frames(2);
    play.Tap(play.Cards().front()->NeedChild("Foot/Button"));
    play.Play(2);
    ASSERT_FALSE(play.Open(ShopWindow::Id));
    OpenShop(ShopTabType::None);
    play.Play(1);
    const auto chosenTab = [&] {
        return shopTabs[play.Need("ShopWindow/Window/Tabs").Need<TabBar>().Chosen()].type;
    };
    EXPECT_EQ(chosenTab(), ShopTabType::Regular);
    play.Open(ShopWindow::Id)->Close();
    play.Play(1);
    OpenShop(ShopTabType::Carrots | ShopTabType::Real);
    play.Play(1);
    EXPECT_EQ(chosenTab(), ShopTabType::Carrots);
}

TEST(ShopWindowTest, TabsShowWhatTheyAreAskedFor) {
    ShopPlay play;
    OpenShop(ShopTabType::Carrots | ShopTabType::Real);
    play.Play(1);
    auto& shop = dynamic_cast<ShopWindow&>(*play.Open(ShopWindow::Id));
    EXPECT_FALSE(shop.SelectTab(ShopTabType::Timed));
    EXPECT_TRUE(shop.SelectTab(ShopTabType::Real));
    play.Play(0.5);
    play.SavePicture("shop-real");
    EXPECT_TRUE(std::ranges::any_of(play.Cards(), [](Object* card) {
        const Object* promise = card->Child("Promise");
        return promise && promise->FindInChildren<Label>()->Text() == "<sprite=3>60";
    })) << "the player sees how many carrots a pack holds";
    OpenShop(ShopTabType::Carrots);
    play.Play(0.5);
    EXPECT_EQ(Service<IWindowManager>().GetWindows(ShopWindow::Id).size(), 1u);
    play.SavePicture("shop-carrots");
}

TEST(ShopWindowTest, Gallery) {
    ShopPlay play;
    for (const char* language : {"English", "German"}) {
        play.Speak(language);
        OpenShop(ShopTabType::None);
        play.Play(1);
        auto& shop = dynamic_cast<ShopWindow&>(*play.Open(ShopWindow::Id));
        for (const ShopTab& tab : shopTabs) {
            if (!shop.SelectTab(tab.type)) continue;
            play.Play(0.3);
            play.SavePicture("shop-" + std::string(tab.slotType) + "-" + language);
        }
        shop.Close();
        play.Play(1);
    }
}

} // namespace Purrfold
