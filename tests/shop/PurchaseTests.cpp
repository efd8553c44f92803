/*
 * Buys from the store inside the game and compares what the player holds with how often he paid
 * and how many payments were confirmed. A test usually bends one condition, such as the store's
 * answer, its delay, the connection or the clock, and lets frames run. A purchase moves on only
 * while frames run, so their number decides how far it has come when something goes wrong. Where a
 * second ShopGame is made on the same folder, it stands for the next start, which has to make good
 * what the first one left open.
 */
#include "data/catalogue/PresetsLoader.h"
#include "data/formats/StuffKinds.h"
#include "engine/files/Preferences.h"
#include "shop/ShopGame.h"
#include "shop/purchases/Receipts.h"

#include <fstream>

using namespace Purrfold;

namespace {

struct PurchaseTest : testing::Test {
    TestFolder data;
};

TEST_F(PurchaseTest, APresetIsPaidDeliveredAndConfirmedOnce) {
    ShopGame game(data.path);
    game.Begin();
    const int before = game.Gems();
    EXPECT_EQ(game.Buy("purrfold.gems.1"), PurchaseStatus::Success);
    EXPECT_EQ(game.Gems(), before + 50);
    EXPECT_EQ(game.Paid(), 1);
    EXPECT_EQ(game.Confirmed(), 1);
    EXPECT_EQ(Player().PresetCounters.GetCounterValue("purrfold.gems.1"), 1);
    EXPECT_EQ(Service<Purchases>().CountUnderWay(), 0);
}

TEST_F(PurchaseTest, AnIslandPaidForTwiceIsMadeUpFor) {
    ShopGame game(data.path);
    game.Begin();
    EXPECT_EQ(game.Buy("isle_orchard"), PurchaseStatus::Success);
    EXPECT_TRUE(game.world->board.At({5, 2}).IsRevealed());
    // Read after the first purchase, so the 270 gems below are what the second one brought in
    // place of an island that is already open.
    const int before = Player().Money->GetMoneyValue(MoneyName::GEMS);
    EXPECT_EQ(game.Buy("isle_orchard"), PurchaseStatus::Success);
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::GEMS), before + 270);
    EXPECT_EQ(game.Confirmed(), 2);
}

TEST_F(PurchaseTest, TheGiftIsTheOneThatWasShown) {
    ShopGame game(data.path);
    game.Begin();
    const PresetData& preset = *PresetsLoader::Instance().Get("purrfold.gems.2");
    for (const int shown : {0, 1, 2}) {
        const auto gift = As<StuffItem>(preset.Gift(shown).front());
        const int before = game.CountItems()[gift->Name];
        // Keeps the purchase open while the shop changes its gift: four frames are 0.2 seconds,
        // less than this delay, so the clock jumps before the store has answered. The gift must
        // follow the index given at the start, not the one on show at delivery.
        game.store->delay = {0.3};
        game.StartBuying("purrfold.gems.2", shown);
        game.Frames(4);
        game.Wait(4 * 3600); // the shop shows another one by now
        game.Frames(30);
        EXPECT_EQ(game.CountItems()[gift->Name], before + gift->GetCount()) << gift->Name;
    }
}

TEST_F(PurchaseTest, EachAnswerOfTheStoreHasItsResult) {
    ShopGame game(data.path);
    game.Begin();
    const int before = game.Gems();
    for (const auto& [answer, status] : {std::pair(PretendAnswer::Cancel, PurchaseStatus::Canceled),
                                         std::pair(PretendAnswer::Decline, PurchaseStatus::Failed)}) {
        game.answer = answer;
        EXPECT_EQ(game.Buy("purrfold.gems.1"), status);
    }
    EXPECT_EQ(game.Gems(), before);
    EXPECT_EQ(game.Paid(), 0);
}

TEST_F(PurchaseTest, AReceiptThatDoesNotHoldBringsNothing) {
    // Refuses every receipt, whatever the store says. The refusal has to stop all that follows: no
    // gems, no entry among the granted purchases, and no confirmation.
    struct Strict final : ReceiptVerifier {
        Task<Result<Done>> Verify(StoreTransaction) override { co_return Failure{"forged"}; }
    };
    ShopGame game(data.path);
    game.context.Bind<ReceiptVerifier>(std::make_unique<Strict>());
    game.Begin();
    const int before = game.Gems();
    EXPECT_EQ(game.Buy("purrfold.gems.1"), PurchaseStatus::Failed);
    EXPECT_EQ(game.Gems(), before);
    EXPECT_TRUE(Player().GrantedPurchases.empty());
    EXPECT_EQ(game.Confirmed(), 0);
}

TEST_F(PurchaseTest, OnePurchaseAtATimeAndAskingAgainJoinsIt) {
    ShopGame game(data.path);
    game.Begin();
    game.store->delay = {0.5};
    game.StartBuying("purrfold.gems.1");
    game.StartBuying("purrfold.gems.1");
    // The second request for the same product joins the first instead of opening another.
    EXPECT_EQ(Service<Purchases>().CountUnderWay(), 1);
    game.StartBuying("purrfold.coins.1");
    game.Frames(3);
    // A different product is turned away while one is under way, and at once: three frames are
    // 0.15 seconds, and the store takes 0.5.
    EXPECT_EQ(game.ended, std::vector{PurchaseStatus::Busy});
    game.Frames(40);
    // Both callers that asked for the gems hear of success, though there was one payment.
    EXPECT_EQ(game.ended,
              (std::vector{PurchaseStatus::Busy, PurchaseStatus::Success, PurchaseStatus::Success}));
    EXPECT_EQ(game.Paid(), 1);
}

TEST_F(PurchaseTest, WithoutAConnectionThePlayerHearsSoAtOnce) {
    ShopGame game(data.path);
    game.Begin();
    // Only the network is gone here, and IsOnline still says true, so the purchase finds out by
    // checking the connection. After SetOnline(false) below, the service knows it as well.
    Service<HttpClient>().PretendReach(NetworkReach::None);
    EXPECT_EQ(game.Buy("purrfold.gems.1"), PurchaseStatus::NotConnected) << "nobody has noticed it yet";
    game.online.SetOnline(false);
    EXPECT_EQ(game.Buy("purrfold.gems.1"), PurchaseStatus::NotConnected);
}

TEST_F(PurchaseTest, APaymentThatIsLateEndsAsPendingAndStillArrives) {
    ShopGame game(data.path);
    game.Begin();
    Service<Clocks>().SetWall({1'800'000'000'000});
    const int before = game.Gems();
    game.answer = PretendAnswer::PayLater;
    game.StartBuying("purrfold.gems.1");
    game.Frames(10);
    EXPECT_TRUE(Service<Purchases>().IsUnderWay("purrfold.gems.1"));
    // Thirty frames of a second each, with the clock moved along by hand. The money is still to
    // come after them, and the purchase must neither deliver nor give up.
    for (int i = 0; i < 30; ++i)
        Service<Clocks>().Advance({0.1}), Service<Stage>().Frame({1});
    game.Frames(10);
    EXPECT_EQ(game.Gems(), before) << "nothing was paid yet";
    for (int i = 0; i < 60; ++i)
        Service<Stage>().Frame({1});
    EXPECT_EQ(game.Gems(), before + 50);
    // About 91 seconds of frames have passed in all, and the first request was waiting the whole
    // time, so it ends once, with the real outcome.
    EXPECT_EQ(game.ended, std::vector{PurchaseStatus::Success});
}

TEST_F(PurchaseTest, ALostAnswerIsMadeGoodAtTheNextStart) {
    int before = 0;
    {
        ShopGame game(data.path);
        game.Begin();
        before = game.Gems();
        game.answer = PretendAnswer::PayAndLoseContact;
        // Undefined is what ShopGame::Buy returns when nothing has ended after its 20 frames: the
        // player paid, but the game hasn't heard of it.
        EXPECT_EQ(game.Buy("purrfold.gems.1"), PurchaseStatus::Undefined);
        // 190 seconds, enough for the purchase to stop waiting and end as pending.
        for (int i = 0; i < 1900; ++i)
            Service<Stage>().Frame({0.1});
        EXPECT_EQ(game.ended, std::vector{PurchaseStatus::Pending});
        ASSERT_TRUE(PlayerPersistence::Instance().SaveAsync().Result());
    }
    // An unreadable journal loses nothing, nor does a damaged key.
    Preferences(data / "preferences.json").Set(IAPManager::PurchaseInProcessKey, std::string("{nonsense"));
    for (const char* key : {"Store/private.pem", "Store/public.pem"})
        std::ofstream(data / key) << "nonsense";
    ShopGame game(data.path);
    game.Begin();
    game.Frames(10);
    EXPECT_EQ(game.Gems(), before + 50);
    EXPECT_EQ(game.Confirmed(), 1);
}

TEST_F(PurchaseTest, TheShownGiftOutlivesALostAnswer) {
    std::string shown;
    int before = 0;
    {
        ShopGame game(data.path);
        game.Begin();
        const PresetData& preset = *PresetsLoader::Instance().Get("purrfold.gems.2");
        // The current index can be negative, which counts as 0 here. The other gift is then 1 if 0
        // is on show, and otherwise 0, so the right gift can't arrive just by being the current
        // one.
        const int now = std::max(0, FindIAPSettings(preset.NumID)->GetCurrentRewardIndex());
        const int other = now == 0 ? 1 : 0;
        shown = As<StuffItem>(preset.Gift(other).front())->Name;
        before = game.CountItems()[shown];
        game.answer = PretendAnswer::PayAndLoseContact;
        game.Buy("purrfold.gems.2", other);
        ASSERT_TRUE(PlayerPersistence::Instance().SaveAsync().Result());
    }
    ShopGame game(data.path);
    game.Begin();
    game.Frames(10);
    EXPECT_EQ(game.Confirmed(), 1);
    EXPECT_GT(game.CountItems()[shown], before);
}

TEST_F(PurchaseTest, ASubscriptionBoughtAfterItsEndLastsAsLongAsANewOne) {
    ShopGame game(data.path);
    game.Begin();
    ASSERT_EQ(game.Buy("purrfold.daily.gems"), PurchaseStatus::Success);
    const int days = Player().GetSubscription("purrfold.daily.gems")->DaysLeft();
    // A hundred days on, the subscription has run out. If the new one were counted from the old
    // end, fewer days would be left than after the first purchase.
    game.Wait(100 * 86400);
    ASSERT_EQ(game.Buy("purrfold.daily.gems"), PurchaseStatus::Success);
    EXPECT_EQ(Player().GetSubscription("purrfold.daily.gems")->DaysLeft(), days);
}

TEST_F(PurchaseTest, OfflineTheGoodsComeAndTheConfirmationFollows) {
    ShopGame game(data.path);
    game.Begin();
    game.store->delay = {0.3};
    const int before = game.Gems();
    game.StartBuying("purrfold.gems.1");
    // Half a second, longer than the 0.3 of the delay, so the payment is made before the
    // connection goes.
    game.Frames(10);
    game.online.SetOnline(false);
    game.Frames(20);
    EXPECT_EQ(game.Gems(), before + 50);
    EXPECT_EQ(game.Confirmed(), 0);
    // This also tells those who watch the connection, and the confirmation follows without another
    // purchase or a restart. The gems are checked again, because confirming must not deliver a
    // second time.
    game.online.SetOnline(true);
    game.Frames(10);
    EXPECT_EQ(game.Confirmed(), 1);
    EXPECT_EQ(game.Gems(), before + 50);
}

TEST_F(PurchaseTest, AnotherOneIsPaidForWhenTheLastIsNotConfirmedYet) {
    ShopGame game(data.path);
    game.Begin();
    game.store->delay = {0.3};
    const int before = game.Gems();
    game.StartBuying("purrfold.gems.1");
    game.Frames(10);
    game.online.SetOnline(false);
    game.Frames(20);
    // Sets the field alone, so no change is announced and the first payment stays unconfirmed. The
    // reach has to be restored too, since the connection check wants both.
    game.online.isOnline = true; // nobody has been told yet
    Service<HttpClient>().PretendReach(NetworkReach::LocalNetwork);
    EXPECT_EQ(game.Confirmed(), 0);
    game.StartBuying("purrfold.gems.1");
    game.Frames(40);
    // The second request must not be mistaken for the unconfirmed first one: it takes a payment of
    // its own, and both get confirmed.
    EXPECT_EQ(game.Paid(), 2);
    EXPECT_EQ(game.Confirmed(), 2);
    EXPECT_EQ(game.Gems(), before + 100);
}

TEST_F(PurchaseTest, APaymentThatIsStillAskedForIsNotAskedForTwice) {
    ShopGame game(data.path);
    game.Begin();
    // Longer than the 190 seconds of frames below, so the purchase ends as pending while the
    // player is still being asked.
    game.thinking = {200};
    game.StartBuying("purrfold.gems.1");
    for (int i = 0; i < 1900; ++i)
        Service<Stage>().Frame({0.1});
    game.Wait(190);
    EXPECT_EQ(game.ended, std::vector{PurchaseStatus::Pending});
    game.StartBuying("purrfold.gems.1");
    // 300 more seconds, time enough for the first question to be answered. Had the second request
    // asked again, there would be two payments.
    for (int i = 0; i < 3000; ++i)
        Service<Stage>().Frame({0.1});
    EXPECT_EQ(game.Paid(), 1);
}

TEST_F(PurchaseTest, AClockThatWasSetBackBlocksNothing) {
    ShopGame game(data.path);
    game.Begin();
    game.answer = PretendAnswer::PayAndLoseContact;
    game.Buy("purrfold.gems.1");
    // The lost purchase now began a day in the future, so its age by the clock is negative. That
    // must not keep it in the way of another product.
    game.Wait(-86400);
    game.answer = PretendAnswer::Pay;
    EXPECT_EQ(game.Buy("purrfold.coins.1"), PurchaseStatus::Success);
}

TEST_F(PurchaseTest, WhatFailsOnTheWayLosesAndDoublesNothing) {
    // Throws in the middle of a purchase, when it is reported. The goods and the confirmation must
    // come all the same, and the second purchase must work like the first.
    struct BrokenReports final : IGameLogging {
        void OnAnyEvent(std::string_view name, const LogValues&) override {
            if (name == "[user]purchase") throw std::runtime_error("no report");
        }
    };
    ShopGame game(data.path);
    game.Begin();
    game.context.Bind<IGameLogging>(std::make_unique<BrokenReports>());
    const int before = game.Gems();
    EXPECT_EQ(game.Buy("purrfold.gems.1"), PurchaseStatus::Success);
    EXPECT_EQ(game.Buy("purrfold.gems.1"), PurchaseStatus::Success);
    EXPECT_EQ(game.Gems(), before + 100);
    EXPECT_EQ(game.Confirmed(), 2);
}

TEST_F(PurchaseTest, AStateLoadedWhileItIsSavedGetsTheGoodsToo) {
    // Takes half a second to save, which leaves a gap between handing out the goods and having
    // them on disk.
    struct SlowSaver final : ProgressSaver {
        Task<bool> SaveToDisk(std::string) override {
            co_await Wait(RealSeconds{0.5});
            co_return true;
        }
    };
    ShopGame game(data.path);
    game.Begin();
    game.context.Bind<ProgressSaver>(std::make_unique<SlowSaver>());
    game.StartBuying("purrfold.gems.1");
    // 0.4 seconds: the goods are granted, but the save can't be done yet. The player is replaced
    // in this gap, so what is saved is no longer what is being played.
    game.Frames(8);
    ASSERT_EQ(Player().GrantedPurchases.size(), 1u);
    game.NewPlayer();
    const int before = game.Gems();
    game.Frames(20);
    EXPECT_EQ(game.Confirmed(), 0) << "this player has nothing of it";
    // The payment is still unconfirmed, and that is why it can be delivered to the new player.
    Service<PurchaseDelivery>().DeliverPending();
    game.Frames(20);
    EXPECT_EQ(game.Gems(), before + 50);
    EXPECT_EQ(game.Confirmed(), 1);
}

TEST_F(PurchaseTest, OnlyAReceiptOfTheStoreIsWorthGoods) {
    ShopGame game(data.path);
    game.Begin();
    // The first pair belongs to the store, the second is made up on the spot and signs just as
    // well, but with a key the check doesn't accept.
    const auto keys = LocalStore::Keys(), strangers = MakeSigningKeys();
    PurchaseData bought;
    bought.OrderId = "T1";
    bought.ProductId = "purrfold.gems.1";
    bought.PackageName = PackageName;
    const auto receipt = [&](const PurchaseData& purchase, const SigningKeys& signer) {
        SignedPurchase text;
        text.json = ToJson(purchase);
        text.signature = *Sign(text.json, signer.privateKey);
        return text.ToReceipt();
    };
    const auto check = [&](const std::string& product, const std::string& text) {
        // The transaction is always T1, and the key always the store's. Each refusal below differs
        // from the good case in one thing: the signer, the product, the text or the order.
        return bool(CheckReceipt({product, "T1", text}, keys.publicKey));
    };
    EXPECT_TRUE(check("purrfold.gems.1", receipt(bought, keys)));
    EXPECT_FALSE(check("purrfold.gems.1", receipt(bought, strangers)));
    EXPECT_FALSE(check("purrfold.gems.5", receipt(bought, keys))) << "a cheap receipt buys nothing dear";
    EXPECT_FALSE(check("purrfold.gems.1", "{}"));
    PurchaseData other = bought;
    other.OrderId = "T2";
    // Signed by the store and for the right product, but for order T2, so one receipt can't serve
    // for another payment.
    EXPECT_FALSE(check("purrfold.gems.1", receipt(other, keys)));
}

TEST_F(PurchaseTest, PricesLookLikeThoseOfThePlayersShops) {
    // Only the base price is given; the language decides the amount, the sign and its place. The
    // same 4.99 becomes 449 in Russian and 6500 in Korean.
    IAPSettings preset;
    preset.PresetPrice = 4.99;
    const auto price = [&](std::string_view language) {
        return PriceForPlayer(preset, language).LocalizedPrice;
    };
    EXPECT_EQ(price("en"), "$4.99");
    EXPECT_EQ(price("de"), "4,99 €");
    EXPECT_EQ(price("ru"), "449 ₽");
    EXPECT_EQ(price("ko"), "₩6500");
    EXPECT_EQ(price("pt"), "R$ 24,90");
}

} // namespace
