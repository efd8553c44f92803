/*
 * Drives the shop window inside a simulated game screen: a test opens the shop, taps buttons,
 * plays some time and then compares wallet, slots, cards and news counts. A fake store stands in
 * for the purchase service, so the test decides when products are ready. The fixture puts store
 * and preferences into the context, binds the shop and fills the wallet before a test opens
 * anything. Slots are reached through FindSlots or the LevelState of the location, cards through
 * the object tree, so a test can change the state and look at what the window makes of it.
 */
#include "ui/UiPlay.h"

#include "board/rewards/RewardWindows.h"
#include "data/catalogue/LevelData.h"
#include "data/formats/ConditionParser.h"
#include "data/settings/LinkSettings.h"
#include "data/settings/ShopItemSettings.h"
#include "engine/files/Preferences.h"
#include "engine/files/TestFolder.h"
#include "engine/ui/Button.h"
#include "framework/Signals.h"
#include "framework/observe/SignalBus.h"
#include "shop/purchases/IAPManager.h"
#include "shop/social/SocialNetworks.h"
#include "shop/window/BindShopWindow.h"
#include "shop/window/ShopItem.h"
#include "shop/window/ShopSlots.h"
#include "shop/window/ShopWindow.h"
#include "state/board/LevelJState.h"
#include "state/events/EventStateList.h"
#include "state/outside/Location.h"
#include "state/outside/Reporting.h"
#include "ui/purchases/PurchaseButton.h"
#include "ui/widgets/TabBar.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

// Sells all of it.
struct TestStore final : IIAPManager, StoreProducts {
    // Every identifier leads to the same product, so no pack is missing for want of one.
    const StoreProduct* Find(std::string_view) const override { return &anything; }
    StoreProduct anything;
    // Only counts the request. The answer comes from Answer, which lets a test look at the window
    // while it still waits.
    void Initialize() override { ++asked; }
    bool IsInitialized() const override { return isReady; }
    bool IsBusy() const override { return false; }
    const std::vector<Product>& ValidConsumables() const override { return products; }
    const std::vector<Product>& ValidSubscriptions() const override { return products; }
    bool BuyProduct(const std::string&, const std::string&) override { return false; }
    PurchaseStatus GetPurchaseStatus(std::string_view) const override { return PurchaseStatus::Undefined; }
    bool IsOpen(std::string_view) const override { return false; }
    bool Consume(const std::string&) override { return false; }
    const Product* GetSubscription(std::string_view) const override { return nullptr; }
    bool RestorePurchases() override { return false; }
    const EntityList<PurchaseResult>& PendingPurchases() const override { return pending; }
    IObservable<bool>& IsInitializedChangesStream() override { return readiness; }
    IObservable<PurchaseResult>& PurchasesResultStream() override { return results; }
    // Shares its stream with the readiness, so Answer also reaches whoever listens for restored
    // purchases.
    IObservable<bool>& PurchasesRestoreResultStream() override { return readiness; }

    // The flag is set before the stream speaks, so a listener that asks IsInitialized in its
    // callback gets the same answer.
    void Answer(bool ready) {
        isReady = ready;
        readiness.OnNext(ready);
    }
    // Ready from the start; a test of the waiting must clear it before it opens the shop.
    bool isReady = true;
    int asked = 0;
    std::vector<Product> products;
    EntityList<PurchaseResult> pending;
    ObservableImpl<bool> readiness;
    ObservableImpl<PurchaseResult> results;
};

struct ShopPlay : UiPlay {
    TestStore store;

    // The default folder is made anew at each call, so plays share nothing unless a test hands the
    // same folder to both.
    explicit ShopPlay(const std::string& board = "Camp",
                      std::shared_ptr<TestFolder> data = std::make_shared<TestFolder>())
        : UiPlay(board) {
        context.Bind(std::make_unique<std::shared_ptr<TestFolder>>(data)); // outlives the preferences
        context.Bind(std::make_unique<Preferences>(data->path / "preferences.json"));
        // One object is lent under both interfaces. It stays a member of the fixture, the context
        // gets no ownership.
        context.Lend<IIAPManager>(&store);
        context.Lend<StoreProducts>(&store);
        BindShopWindow(context);
        AddPurchaseComponents(context.Get<ComponentRegistry>());
        Player().SetCatPower(100);
        Wallet().SetMoneyValue(MoneyName::COINS, 2000);
    }
    // The bar knows only a position, which is used as an index into shopTabs. Both must keep the
    // same order.
    ShopTabType Chosen() { return shopTabs[Need("ShopWindow/Window/Tabs").Need<TabBar>().Chosen()].type; }
    // Looked up anew at each call, because the list may change between two looks.
    std::vector<Object*> Cards() { return Need("ShopWindow/Window/Body/List/Content").Children(); }
};

} // namespace

TEST(ShopWindowTest, SellsWhatItShowsForThePriceThatItShows) {
    ShopPlay play;
    OpenShop(ShopTabType::None);
    play.Play(1);
    // The test takes the first slot and the first card for the same goods, so the cards must
    // follow the order of FindSlots.
    const auto slot = FindSlots(ShopTabType::Timed).front();
    // Read before the tap: afterwards PriceOf already gives the price of the next piece.
    const int price = PriceOf(*slot).front().GetCount();
    const std::string name = slot->GetItem()->GetShopItemData()->Name;
    // The board may hold some of these already, so only the difference counts.
    const int before = play.GetWorld().board.Indexes.ItemsByName.GetCount(name);
    play.Tap(play.Cards().front()->NeedChild("Foot/Button"));
    // Payment and the count of the slot must show within a few frames. The goods get a longer play
    // to reach the board.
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
    // Nobody closes the window here: the purchase itself has to do it, which the next check
    // demands.
    play.Play(2);
    ASSERT_FALSE(play.Open(ShopWindow::Id));
    // None asks for no tab in particular, so the shop chooses, and it must choose the one of the
    // last purchase.
    OpenShop(ShopTabType::None);
    play.Play(1);
    EXPECT_EQ(play.Chosen(), ShopTabType::Regular);
    play.Open(ShopWindow::Id)->Close();
    play.Play(1);
    // Tabs that are asked for win over the remembered one. Regular is not among them, so Carrots
    // is shown.
    OpenShop(ShopTabType::Carrots | ShopTabType::Real);
    play.Play(1);
    EXPECT_EQ(play.Chosen(), ShopTabType::Carrots);
}

TEST(ShopWindowTest, MayWaitUntilEnoughLandIsAwakeAndThenShowsItself) {
    ShopPlay play("level_5");
    World& world = play.GetWorld();
    const std::vector<CellCoords> grey = world.board.Indexes.DeadFields.Cells();
    // The limit is one less than the number of dead cells. With 10 of them the condition is
    // stat.dead<9: it fails at 10, fails at 9 after the first healing and holds at 8 after the
    // second. The level data is const to the game, hence the cast.
    const_cast<LevelData&>(world.levelData).ShopCondition =
        ConditionParser::Parse("stat.dead<" + std::to_string(grey.size() - 1));
    // The menu is built anew so that it starts out under the condition just set.
    play.Need("Hud").Destroy();
    OpenHud();
    play.Play(0.5);
    // The reference is kept through both healings, so this very button has to appear, without
    // another menu being built.
    Object& button = play.Need("Hud/Menu/Shop");
    const auto wake = [&](CellCoords cell) {
        world.deadLand.HealFull(cell, RewardSource::COMPLETE_HEAL);
        play.Play(1.5);
        return button.IsActive();
    };
    EXPECT_FALSE(button.IsActive());
    EXPECT_FALSE(wake(grey[0]));
    EXPECT_TRUE(wake(grey[1]));
    // Nothing in this test calls OpenShop; the window has to come by itself.
    EXPECT_TRUE(play.Open(ShopWindow::Id));
}

TEST(ShopWindowTest, TabsShowWhatTheyAreAskedFor) {
    ShopPlay play;
    OpenShop(ShopTabType::Carrots | ShopTabType::Real);
    play.Play(1);
    auto& shop = dynamic_cast<ShopWindow&>(*play.Open(ShopWindow::Id));
    // The window refuses a tab that was left out when it was opened, and says so by its result.
    EXPECT_FALSE(shop.SelectTab(ShopTabType::Timed));
    EXPECT_TRUE(shop.SelectTab(ShopTabType::Real));
    play.Play(0.5);
    play.SavePicture("shop-real");
    // Not every card has a promise, so Child may give null here. One card that promises 60 is
    // enough, wherever it stands.
    EXPECT_TRUE(std::ranges::any_of(play.Cards(), [](Object* card) {
        const Object* promise = card->Child("Promise");
        return promise && promise->FindInChildren<Label>()->Text() == "<sprite=4>60";
    })) << "the player sees how many carrots a pack holds";
    // Asked for again while open, the shop must reuse its window; the count below would otherwise
    // be 2.
    OpenShop(ShopTabType::Carrots);
    play.Play(0.5);
    EXPECT_EQ(Service<IWindowManager>().GetWindows(ShopWindow::Id).size(), 1u);
    play.SavePicture("shop-carrots");
}

TEST(ShopWindowTest, TellsOfASubscriptionBeforeItIsPaid) {
    ShopPlay play;
    std::vector<int> offered;
    // Takes the place of the handler that would show the offer, so the presets are only written
    // down.
    play.context.Get<RewardWindows>().offerSubscription = [&](int preset, const ItemData*) {
        offered.push_back(preset);
    };
    OpenShop(ShopTabType::Real);
    play.Play(1);
    // Taken once before the clicks, so the loop walks a fixed list whatever the handlers do.
    const auto cards = play.Cards();
    const int coins = play.Wallet().GetMoneyValue(MoneyName::COINS);
    for (Object* card : cards) {
        const Object* more = card->Child("Foot/More");
        // The signal is raised directly, without a tap on the screen. Cards with no active button
        // of this kind are passed over.
        if (more && more->IsActive()) more->Need<Button>().clicked();
    }
    play.Play(1);
    // Compares order and number as well: each subscription is offered once, in the order of the
    // cards.
    EXPECT_EQ(offered, (std::vector<int>{201, 202}));
    EXPECT_EQ(play.Wallet().GetMoneyValue(MoneyName::COINS), coins);
}

TEST(ShopWindowTest, GoodsBehindStarsHaveAPictureOfTheirOwn) {
    ShopPlay play;
    // The settings are changed in place and before the shop opens, so the cards are built from
    // them. A thousand stars keep all goods locked.
    for (ShopItemSettings* item : Service<IShopItemSettingsProvider>().Settings().InOrder()) {
        item->StarCount = 1000;
        item->UnavailableImage = SpriteHolder("chest_cat");
    }
    OpenShop(ShopTabType::Timed);
    play.Play(1);
    ASSERT_FALSE(play.Cards().empty());
    for (Object* card : play.Cards())
        EXPECT_EQ(card->NeedChild("Picture").Need<Image>().Shown(), Service<Sprites>().Find("chest_cat"));
}

TEST(ShopWindowTest, WaitsForTheStoreAndSaysWhenItDoesNotCome) {
    ShopPlay play;
    play.store.isReady = false;
    // The wanted money leads to the Real tab although no tab was named. It stays empty until the
    // store answers.
    OpenShop(ShopTabType::None, MoneyName::GEMS);
    play.Play(1);
    EXPECT_EQ(play.Chosen(), ShopTabType::Real);
    EXPECT_TRUE(play.Cards().empty());
    EXPECT_EQ(play.store.asked, 1);
    // A refusal must take the player off the empty tab and open a window that tells of the
    // problem.
    play.store.Answer(false);
    play.Play(1);
    EXPECT_EQ(play.Chosen(), ShopTabType::Timed);
    EXPECT_TRUE(play.Open("ProductsReceiveProblemWindow"));
    Service<IWindowManager>().CloseAll({"ProductsReceiveProblemWindow"});
    OpenShop(ShopTabType::Real, MoneyName::COINS);
    // This time the answer comes after opening, so the cards have to be filled into a window that
    // is already there.
    play.store.Answer(true);
    play.Play(1);
    ASSERT_FALSE(play.Cards().empty());
    // The shop was opened for want of coins, so a pack of coins has to lead the list.
    const Object* first = play.Cards().front()->Child("Promise");
    ASSERT_TRUE(first) << "the packs that the player asked for come before the film";
    EXPECT_EQ(first->FindInChildren<Label>()->Text(), "<sprite=0>1500");
}

TEST(ShopWindowTest, RedNumbersGoWhenThePlayerHasLooked) {
    ShopPlay play;
    // Counted over all slots and over those of one tab. With 7 in all and 3 of today, opening that
    // tab must leave 4, so the other tabs keep theirs.
    const int before = CountNews(), ofToday = CountNews(FindSlots(ShopTabType::Timed));
    ASSERT_GT(ofToday, 0);
    OpenShop(ShopTabType::Timed);
    play.Play(1);
    EXPECT_EQ(CountNews(), before - ofToday);
    play.Open(ShopWindow::Id)->Close();
    play.Play(1);
    // A shifted creation time makes one slot pass for renewed. It alone is news again, the others
    // stay looked at.
    FindSlots(ShopTabType::Timed).front()->CreateTimestamp += 14400; // other goods
    EXPECT_EQ(CountNews(FindSlots(ShopTabType::Timed)), 1);
}

TEST(ShopWindowTest, WhatWasLookedAtIsNoNewsAfterARestart) {
    // Both plays use this folder, so the preferences that the first one writes are there for the
    // second.
    const auto folder = std::make_shared<TestFolder>();
    std::vector<std::string> stock; // the board is saved with it
    {
        ShopPlay play("Camp", folder);
        for (const auto& slot : Service<Location>().LevelState->ShopState.States)
            stock.push_back(slot->ShopItemName);
        ASSERT_GT(CountNews(FindSlots(ShopTabType::Timed)), 0);
        EXPECT_EQ(CountNews(FindSlots(ShopTabType::Buildings)), 0) << "the stock was always there";
        OpenShop(ShopTabType::Timed);
        play.Play(1);
        // Written out while the first play still lives, for the second to read.
        Service<Preferences>().Flush();
    }
    const ShopPlay play("Camp", folder);
    // The second play fills its slots by itself, so the names of the first are put back one by
    // one. This relies on both having the same slots in the same order.
    const auto& slots = Service<Location>().LevelState->ShopState.States;
    for (std::size_t i = 0; i < stock.size(); ++i)
        slots[i]->ShopItemName = stock[i];
    EXPECT_EQ(CountNews(), 0);
}

TEST(ShopWindowTest, IslandsSellWhatGrowsThere) {
    ShopPlay play("level_9");
    OpenShop(ShopTabType::None);
    play.Play(1);
    EXPECT_FALSE(FindSlots(ShopTabType::Regular).empty());
    ASSERT_TRUE(dynamic_cast<ShopWindow&>(*play.Open(ShopWindow::Id)).SelectTab(ShopTabType::Regular));
    play.Play(0.5);
    play.SavePicture("shop-island");
}

TEST(ShopWindowTest, APurchaseOnAFestivalsIslandIsReportedOnce) {
    // Notes only the two reports about a purchase, both in one list, so their order is checked
    // along with their number. A value of another type makes std::get throw, which fails the test.
    struct Reports final : IGameLogging {
        std::vector<std::string> heard;
        void OnAnyEvent(std::string_view name, const LogValues& values) override {
            if (name == "balance_spend") heard.push_back(std::get<std::string>(values.at("type")));
            if (name == "[event] shop_item_bought")
                heard.push_back(std::get<std::string>(values.at("event_name")));
        }
    } reports;
    ShopPlay play("event_lanterns");
    ASSERT_TRUE(Service<Location>().IsEvent());
    // The name of this state is what the report about the item has to carry.
    Player().EventStates->Add(std::make_shared<EventState>("lanterns_2026_26"));
    OpenShop(ShopTabType::Regular);
    play.Play(1);
    play.SavePicture("shop-festival");
    // Lent only now, so nothing that was reported while the shop opened gets into the list.
    play.context.Lend<IGameLogging>(&reports);
    play.Tap(play.Cards().front()->NeedChild("Foot/Button"));
    play.Play(1);
    EXPECT_TRUE(reports.heard.empty()) << "gems are not spent by one tap";
    // The first tap only brought up the question; the purchase happens with this one.
    play.Tap(play.Open(MessageWindow::Id)->Owner().NeedChild("Window/Buttons/Yes"));
    play.Play(1);
    // Spending is reported first, the item second. A report sent twice would make the list longer
    // and fail here.
    EXPECT_EQ(reports.heard, (std::vector<std::string>{"level_shop", "lanterns_2026_26"}));
}

TEST(ShopWindowTest, ItsTimerCountsWholeDaysAndWhatHasRunOutIsRenewed) {
    ShopPlay play;
    // The slot data is changed in place, so the true lifetimes are kept to be put back below.
    // Slots that never expire are left out.
    std::vector<std::pair<ShopSlotData*, std::int64_t>> lifetimes;
    for (const auto& slot : FindSlots(ShopTabType::Timed))
        if (slot->GetExpireTimestamp() > 0) {
            auto* data = const_cast<ShopSlotData*>(slot->GetData());
            lifetimes.emplace_back(data, data->LifeTime);
            // That is 259140 seconds: two whole days and 86340 seconds more, which read as
            // 23:59:00.
            data->LifeTime = 3 * 86400 - 60;
        }
    OpenShop(ShopTabType::None);
    play.Play(1);
    EXPECT_TRUE(play.TextAt("ShopWindow/Window/Timer/Text").starts_with("2 days 23:59"))
        << play.TextAt("ShopWindow/Window/Timer/Text");
    play.SavePicture("shop-timer");
    play.Open(ShopWindow::Id)->Close();
    play.Play(1);
    for (const auto& [data, seconds] : lifetimes)
        data->LifeTime = seconds;
    // With the true lifetimes back, eight hours are enough for all of these slots to run out.
    // Looking for slots does not renew them, opening the shop does.
    play.MoveWallClock(8 * 3600);
    EXPECT_TRUE(FindSlots(ShopTabType::Timed).empty());
    OpenShop(ShopTabType::None);
    play.Play(1);
    EXPECT_EQ(play.Cards().size(), lifetimes.size());
}

TEST(ShopWindowTest, WhatIsSoldOutStandsLastAndTellsWhenItReturns) {
    ShopPlay play;
    const auto sold = FindSlots(ShopTabType::Regular).front();
    ASSERT_TRUE(sold->Countable);
    // Emptied before the shop opens. The slot was the first of its tab and has to become the last.
    sold->Count = 0;
    OpenShop(ShopTabType::Regular);
    play.Play(1);
    EXPECT_EQ(FindSlots(ShopTabType::Regular).back(), sold);
    const Object& card = *play.Cards().back();
    EXPECT_FALSE(card.NeedChild("Foot/Button").IsActive());
    // The wait is a day, of which 86399 seconds are left, 23:59:59. Moving the clock by 86400
    // therefore goes past its end.
    EXPECT_EQ(card.NeedChild("Foot/Return/Text").Need<Label>().Text(), "23:59:59");
    play.MoveWallClock(86400);
    play.Play(1);
    EXPECT_FALSE(FindSlots(ShopTabType::Regular).front()->IsSoldOut());
    // The cards are fetched again, since the list may have been filled anew.
    EXPECT_TRUE(play.Cards().front()->NeedChild("Foot/Button").IsActive()) << "while the shop is open";
}

TEST(ShopWindowTest, APresentNamesWhatItComesWith) {
    ShopPlay play;
    OpenShop(ShopTabType::Regular);
    play.Play(1);
    const std::string words = "Free for whoever buys: Basket.";
    // Finds the card by its description and gives null when none has it. The cast gives both
    // returns the same type, which a lambda without a declared one needs.
    const auto present = [&] {
        for (const Object* card : play.Cards())
            if (card->NeedChild("Description").Need<Label>().Text() == words) return card;
        return static_cast<const Object*>(nullptr);
    };
    ASSERT_TRUE(present());
    EXPECT_FALSE(present()->NeedChild("Foot/Button").Need<Button>().IsInteractable());
    const auto& slots = Service<Location>().LevelState->ShopState.States;
    const auto basket = std::ranges::find(slots, "camp_chest_1", [](const auto& slot) { return slot->Name; });
    // Tells the state of a purchase without tap or payment. No frame is played before the next
    // look, so the description must change at once.
    Service<Location>().LevelState->ShopState.ItemBought(**basket);
    EXPECT_FALSE(present()) << "it can be taken now";
}

TEST(SocialNetworkTest, EachPageThanksOnce) {
    ShopPlay play;
    BindSocialNetworks(play.context);
    Service<IWindowManager>().Show<SocialNetworkPopup>();
    play.Play(1);
    play.SavePicture("social");
    const int gems = play.Wallet().GetMoneyValue(MoneyName::GEMS);
    auto* gift = Service<IWindowManager>().Show<SocialRewardPopup>(
        {"facebook", Service<ISocialNetworkSettingsProvider>().Settings().Find("facebook")});
    play.Play(1);
    play.SavePicture("social-gift");
    Object& take = gift->Owner().NeedChild("Window/Buttons/Take");
    play.Tap(take);
    // The second tap comes before any time is played, and still the gift may be paid only once.
    play.Tap(take);
    play.Play(1);
    EXPECT_EQ(play.Wallet().GetMoneyValue(MoneyName::GEMS), gems + 10);
    EXPECT_FALSE(ReceiveSocialReward("facebook")) << "another entry of the same network";
    // A network not yet thanked for answers true, but the gems are the same right after the call.
    EXPECT_TRUE(ReceiveSocialReward("discord"));
    EXPECT_EQ(play.Wallet().GetMoneyValue(MoneyName::GEMS), gems + 10);
}

// Compares nothing, it only takes pictures of each tab in three languages for somebody to look at.
TEST(ShopWindowTest, Gallery) {
    ShopPlay play;
    for (const char* language : {"English", "German", "Korean"}) {
        // The language is set before the shop opens, so its texts are made in it.
        play.Speak(language);
        OpenShop(ShopTabType::None);
        play.Play(1);
        auto& shop = dynamic_cast<ShopWindow&>(*play.Open(ShopWindow::Id));
        for (const ShopTab& tab : shopTabs) {
            // A tab that this board does not offer is left out instead of failing the test.
            if (!shop.SelectTab(tab.type)) continue;
            play.Play(0.3);
            play.SavePicture("shop-" + std::string(tab.slotType) + "-" + language);
        }
        shop.Close();
        play.Play(1);
    }
}

} // namespace Purrfold
