// What the player sees of buying: the button, the window after each result, a video closed early.
#include "ScreenPlay.h"
#include "board/Board.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/LevelRewards.h"
#include "data/texts/TranslateManager.h"
#include "framework/windows/WindowManager.h"
#include "shop/ads/LocalAds.h"
#include "shop/chests/TimedChestsStorage.h"
#include "shop/purchases/PretendPaymentWindow.h"
#include "shop/purchases/SuggestBuyBigWindow.h"
#include "shop/subscriptions/SubscriptionWindows.h"
#include "state/money/MaxMoney.h"
#include "state/outside/Ads.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/Doors.h"
#include "ui/InFrame.h"
#include "ui/purchases/PurchaseButton.h"
#include "ui/purchases/PurchaseCanceledWindow.h"
#include "ui/windows/ReceivedWindow.h"

using namespace Purrfold;

namespace {

struct PurchaseScreenTest : testing::Test {
    // `play` is built from `data.path`, so the folder has to be declared first. Members are
    // destroyed in reverse order, so the folder also outlasts the services that use it.
    TestFolder data;
    ScreenPlay play{data.path};

    // The store does what it is told.
    struct ToldPurchases final : Purchases {
        PurchaseStatus status = PurchaseStatus::Success;
        bool isUnderWay = false;
        // The product and the number are ignored. `status` is read only after the wait, so what
        // counts is its value when the half second ends, not at the tap.
        Task<PurchaseStatus> Buy(std::string, int) override {
            isUnderWay = true;
            // The flag changes before the signal both times, so a listener that asks `IsUnderWay`
            // in answer gets the new value.
            underWayChanged();
            co_await Wait(RealSeconds{0.5});
            isUnderWay = false;
            underWayChanged();
            co_return status;
        }
        // The answer is the same for every product, so a test with one offer needs no ids here.
        bool IsUnderWay(std::string_view) const override { return isUnderWay; }
        int CountUnderWay() const override { return 1; }
    };

    // The player's state is reached through a singleton, so a fresh one is set before each test.
    // Without it, gems, chests or subscriptions of an earlier test could still be there.
    PurchaseScreenTest() {
        MaxMoney::Instance().InitBaseValues();
        PlayerPersistence::Instance().SetState(
            std::make_unique<PlayerJState>(PlayerLoader::Instance().Get()));
    }
    // Gives the id of the last window in the manager's list, or an empty string when none is open.
    // That is how the success case can expect "" as its window.
    std::string Shown() const {
        const auto windows = Service<IWindowManager>().GetWindows();
        return windows.empty() ? "" : windows.back()->WindowId();
    }
};

TEST_F(PurchaseScreenTest, EachResultHasItsWindow) {
    ToldPurchases told;
    // The service is only lent: `told` is a local of the test, while the context belongs to the
    // fixture and lives longer. It is therefore taken back at the end, and the checks between are
    // EXPECTs, since a failed ASSERT would return before that.
    play.context.Lend<Purchases>(&told);
    const PresetData* preset = PresetsLoader::Instance().Get("purrfold.gems.2");
    for (const auto& [status, window] :
         {std::pair(PurchaseStatus::Success, ""), std::pair(PurchaseStatus::Failed, "PurchaseCanceledWindow"),
          std::pair(PurchaseStatus::Canceled, "PurchaseCanceledWindow"),
          std::pair(PurchaseStatus::NotConnected, "ErrorWindow"),
          std::pair(PurchaseStatus::Pending, "PurchaseInProcessWindow"),
          std::pair(PurchaseStatus::Busy, "PurchaseInProcessWindow")}) {
        told.status = status;
        SuggestBuyBigWindow::Args args;
        args.preset = preset;
        Service<IWindowManager>().Show<SuggestBuyBigWindow>(std::move(args));
        play.Play(1);
        auto& button = play.Need("SuggestBuyBigWindow/Window/Buttons/Buy").Need<PurchaseButton>();
        EXPECT_EQ(button.GetState(), PurchaseButton::State::Ready);
        play.Tap(button.Owner());
        // No time has been played since the tap, so the purchase is still inside its half second
        // and the button must show it.
        EXPECT_EQ(button.GetState(), PurchaseButton::State::UnderWay);
        if (status == PurchaseStatus::Success) play.SavePicture("suggest_buy");
        // Long enough for the half second of the purchase, and for the offer to close and the next
        // window to come.
        play.Play(2.5);
        EXPECT_EQ(Shown(), window) << int(status);
        // While the outcome is open, the offer stays beneath the message. Success, failure,
        // cancelling and a missing connection all close it.
        const bool staysOpen = status == PurchaseStatus::Pending || status == PurchaseStatus::Busy;
        EXPECT_EQ(bool(play.Find("SuggestBuyBigWindow")), staysOpen) << int(status);
        for (Window* open : Service<IWindowManager>().GetWindows())
            open->Close();
        // The closed windows need time to go. Otherwise `Shown` or the search for the offer could
        // find one from the round before.
        play.Play(1.5);
    }
    play.context.Lend<Purchases>(nullptr);
}

TEST_F(PurchaseScreenTest, AChestThatIsPaidForIsSoldThoughItsWindowIsGone) {
    ToldPurchases told;
    play.context.Lend<Purchases>(&told);
    RewardData reward;
    reward.PresetId = PresetsLoader::Instance().Get("purrfold.gems.2")->NumID;
    // Runs one sale from the offer to its result. `meanwhile` is called between the tap on the
    // button and the closing of the window, which is where the three cases differ.
    const auto sell = [&](PurchaseStatus status, const auto& meanwhile) {
        told.status = status;
        auto selling = SellChest(reward, Board::NewItem(*ItemLoader::Instance().Get("chest_captain")));
        play.Play(1);
        // The title names the chest, although the price comes from the gem preset in the reward.
        EXPECT_EQ(play.TextOf("SuggestBuyBigWindow/Window/Title/Text"), "Captain's chest");
        play.Tap("SuggestBuyBigWindow/Window/Buttons/Buy");
        meanwhile();
        // With an empty `meanwhile` no time has passed since the tap, so the window goes while the
        // purchase is still waiting. The sale must get its result without it.
        Service<IWindowManager>().CloseAll({SuggestBuyBigWindow::Id});
        play.Play(2.5);
        for (Window* open : Service<IWindowManager>().GetWindows())
            open->Close();
        play.Play(1.5);
        // The task is asked only now: the 2.5 and 1.5 seconds played before give it time to
        // finish.
        return selling.Result();
    };
    EXPECT_TRUE(sell(PurchaseStatus::Success, [] {})) << "the store was still thinking";
    EXPECT_FALSE(sell(PurchaseStatus::Canceled, [] {}));
    // One second outlasts the half second of `Buy`, so the sale has already heard Pending when the
    // delivery of the same product is announced. That late delivery must still turn it into a
    // sale.
    EXPECT_TRUE(sell(PurchaseStatus::Pending, [&] {
        play.Play(1);
        told.delivered("purrfold.gems.2");
    }));
    play.context.Lend<Purchases>(nullptr);
}

TEST_F(PurchaseScreenTest, AFailedPurchaseLeadsToAReport) {
    int reports = 0;
    // The way out to a bug report is replaced by a counter, so the test sees that it was used
    // without anything being opened.
    Service<Doors>().bugReport = [&](const std::string&) { ++reports; };
    // Both variants are shown by id, so the iOS one is tested on whatever platform the tests run.
    for (const char* id : {PurchaseCanceledWindow::Id, PurchaseCanceledWindow::IosId}) {
        Service<IWindowManager>().ShowWindow(id, NoArgs{}, {});
        play.Play(1);
        play.SavePicture(id);
        play.Tap(std::string(id) + "/Window/Buttons/Report");
        play.Play(1.5);
        EXPECT_FALSE(play.Find(id));
    }
    EXPECT_EQ(reports, 2);
}

TEST_F(PurchaseScreenTest, ThePlayerSeesWhatHasCome) {
    // Fills the window by hand, without a purchase, so the layout can be tried with goods of
    // different number. Each round closes its window and plays on, so the next picture shows one
    // window only.
    const auto show = [&](StuffList goods, const std::string& text, const std::string& picture) {
        ReceivedWindow::Args args;
        args.title = Service<ITranslateManager>().Get("purchase_thanks");
        args.text = Service<ITranslateManager>().Get(text);
        args.goods = std::move(goods);
        args.picture = Service<Sprites>().Find(PresetsLoader::Instance().Get("purrfold.gems.2")->View);
        auto* window = Service<IWindowManager>().Show<ReceivedWindow>(args);
        play.Play(1.2);
        play.SavePicture(picture);
        window->Close();
        play.Play(1);
    };
    const auto gems = std::make_shared<StuffMoney>(MoneyName::GEMS, 270);
    const auto cat = std::make_shared<StuffItem>("yarn_3", 2);
    show({gems}, "purchase_arrived", "received_1");
    show({gems, cat}, "purchase_arrived", "received_2");
    // Five entries from two shared objects: the same pointer may stand in the list several times.
    show({gems, cat, cat, cat, gems}, "purchase_arrived", "received_5");
    // The list of goods may be empty; then the window has just its title, text and picture.
    show({}, "purchase_waits_at_home", "received_none");
}

TEST_F(PurchaseScreenTest, EachOfferFitsItsWindow) {
    for (const char* product : {"purrfold.welcome.1", "purrfold.welcome.3", "purrfold.isles.both"}) {
        SuggestBuyBigWindow::Args args;
        args.preset = PresetsLoader::Instance().Get(product);
        auto* window = Service<IWindowManager>().Show<SuggestBuyBigWindow>(std::move(args));
        play.Play(1);
        // An offer whose goods could not be built would still open, only empty, so the children
        // are checked as well as the picture.
        EXPECT_FALSE(play.Need("SuggestBuyBigWindow/Window/Body/Goods").Children().empty()) << product;
        play.SavePicture("offer_" + std::string(product));
        window->Close();
        play.Play(1);
    }
}

TEST_F(PurchaseScreenTest, AVideoClosedEarlyPaysNothingAndLetsThePlayerGoOn) {
    Service<IADManager>().Initialize();
    std::vector<bool> rewarded;
    const auto watch = [&] {
        // The vector comes in as a parameter, not a capture. A coroutine keeps its parameters, but
        // captures live in the lambda object, which is gone at the end of this statement while the
        // video still runs.
        Spawn([](std::vector<bool>& to) -> Task<> {
            to.push_back(co_await WatchVideo("video_chest"));
        }(rewarded))
            .Release();
        play.Play(1);
    };
    watch();
    play.SavePicture("pretend_video");
    play.Tap("PretendVideo/Close");
    play.Play(2);
    // Closing early must give an answer, false, and not leave the waiting code hanging: an empty
    // vector would fail here.
    EXPECT_EQ(rewarded, std::vector{false});
    EXPECT_FALSE(play.Find("PretendVideo"));
    watch();
    // `watch` has already played one second, so this goes past the full length and the picture
    // shows the video once its reward is earned.
    play.Play(PretendVideo::Length);
    play.SavePicture("pretend_video_rewarded");
    play.Play(4); // it closes by itself
    EXPECT_FALSE(play.Find("PretendVideo"));
    EXPECT_EQ(rewarded, (std::vector{false, true}));
}

// Nobody can open one before that, and a fourth would only be offered for gems.
TEST_F(PurchaseScreenTest, TheChestsOfTheFirstSevenLevelsFindRoom) {
    int chests = 0;
    for (int level = 1; level <= 7; ++level)
        chests += !LevelRewardLoader::Instance().Get("level_" + std::to_string(level))->TimedChest.empty();
    // Without this check the next one would pass even if no level gave a chest at all.
    EXPECT_GT(chests, 0);
    EXPECT_LE(chests, TimedChest::SlotCount);
}

TEST_F(PurchaseScreenTest, AChestOpensInItsTimeOrForGems) {
    TimedChest& chests = Player().TimedChest;
    // Place 0 gets chest_2 and place 1 gets chest_3, which is why the price below is looked up for
    // chest_2. The rest needs both chests, hence the ASSERT.
    for (int place = 0; place < 2; ++place)
        ASSERT_TRUE(chests.AddChest("chest_" + std::to_string(place + 2)));
    Service<IWindowManager>().Show<TimedChestsStorage>();
    play.Play(1);
    const std::string slot = "TimedChestsStorage/Window/Body/Slot";
    play.Tap(slot + "1/Chest/Open");
    play.Play(0.3);
    play.SavePicture("timed_chests");
    EXPECT_EQ(chests.GetChestState(1), ChestState::Opening);
    EXPECT_TRUE(play.Need(slot + "0/Chest/Skip").IsActive()) << "the other can be had now, for gems";
    const int price = TimedChestLoader::Instance().Get("chest_2")->BasicCost;
    Player().Money->AddMoneyValue(MoneyName::GEMS, 1000);
    // Taken after the gift of 1000 gems, so the differences below come from the skip alone.
    const int before = Player().Money->GetMoneyValue(MoneyName::GEMS);
    play.Tap(slot + "0/Chest/Skip");
    play.Play(1);
    play.SavePicture("timed_chests_question");
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::GEMS), before) << "a stray tap costs nothing";
    play.Tap("MessageWindow/Window/Buttons/Yes");
    play.Play(1);
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::GEMS), before - price);
    // Only the paid chest leaves its slot. The one in slot 1 goes on opening.
    EXPECT_FALSE(chests.ContainChest(0));
    EXPECT_TRUE(chests.IsOpening());

    TimedChestData chest;
    chest.TimeToUnlock = 3600;
    chest.BasicCost = 30;
    // 601 of 3600 seconds at 30 gems would be 5.008, and a part of a gem counts as a whole one: 6.
    // Half a second still costs 1, and a chest in state GetNow costs the full 30 whatever time is
    // given.
    EXPECT_EQ(SkipPrice(chest, ChestState::Opening, 601), 6);
    EXPECT_EQ(SkipPrice(chest, ChestState::Opening, 0.5), 1);
    EXPECT_EQ(SkipPrice(chest, ChestState::GetNow, 0.5), 30);
    // 90061 seconds are 86400 + 3600 + 60 + 1. From a day on the seconds are left out; below that
    // all three parts are shown.
    EXPECT_EQ(ChestTimeText(90061), "1 day 01:01");
    EXPECT_EQ(ChestTimeText(3661), "01:01:01");
    EXPECT_EQ(ChestTimeText(59), "00:00:59");
}

TEST_F(PurchaseScreenTest, ThePretendStoreAndSubscriptionsAreDrawn) {
    StoreCatalogueEntry product;
    product.Id = "purrfold.gems.2";
    product.LocalizedPrice = "$4.99";
    // The entry is passed by value, so the coroutine has its own copy for as long as the window
    // waits for an answer.
    Spawn([](StoreCatalogueEntry entry) -> Task<> { co_await AskForPretendPayment(entry); }(product))
        .Release();
    play.Play(1);
    play.SavePicture("pretend_payment");
    EXPECT_FALSE(play.Need("PretendPaymentWindow/Window/Body/Others").IsActive()) << "those are for testers";
    play.Tap("PretendPaymentWindow/Window/Buttons/Cancel");
    play.Play(1.5);

    OpenSubscription(201, ItemLoader::Instance().Get("chest_gem"));
    play.Play(1);
    play.SavePicture("subscription");
    EXPECT_TRUE(play.Need("SubscriptionWindow/Window/Buttons/Buy").IsActive());
    // The window is closed before the player's subscription changes, so each picture shows one
    // opened with the new state.
    Service<IWindowManager>().CloseAll({"SubscriptionWindow"});
    play.Play(1.5);
    Player().AddSubscription({"purrfold.daily.gems", 201, 30});
    OpenSubscription(201, ItemLoader::Instance().Get("chest_gem"));
    play.Play(1);
    play.SavePicture("subscription_running");
    ExpectUncovered(play.Need("SubscriptionWindow"));
    Service<IWindowManager>().CloseAll({"SubscriptionWindow"});
    play.Play(1.5);
    Player().AddSubscription({"purrfold.daily.gems", 201, 60});
    OpenSubscription(201, ItemLoader::Instance().Get("chest_gem"));
    play.Play(1);
    play.SavePicture("subscription_full");
    Object& buy = play.Need("SubscriptionWindow/Window/Buttons/Buy");
    EXPECT_FALSE(buy.IsActive());
    // The state is read from the button although its object is inactive: hiding it here is not
    // enough, it must also count as owned.
    EXPECT_EQ(buy.Need<PurchaseButton>().GetState(), PurchaseButton::State::Owned) << "nor in the shop";
    Service<IWindowManager>().CloseAll({"SubscriptionWindow"});
    play.Play(1.5);
    Service<IWindowManager>().Show<SubscriptionRewardsWindow>({201, 2, 2, 26});
    play.Play(1);
    play.SavePicture("subscription_rewards");
}

} // namespace
