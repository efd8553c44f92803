// A month with the offers on the real tables: bought, missed, bought at the last second, and the game killed
// in between. Each chain pays one bonus for each offer, and the right one.
#include "RoadGame.h"
#include "data/formats/StuffKinds.h"
#include "engine/net/HttpClient.h"
#include "framework/windows/WindowManager.h"
#include "online/IOnlineService.h"
#include "state/Clock.h"
#include "state/debts/Debts.h"
#include "state/offers/OffersShowcaseStateList.h"
#include "state/offers/SpecialOfferChainState.h"
#include "state/offers/SpecialOfferStateList.h"
#include "state/save/Saves.h"

#include <chrono>

namespace Purrfold {
namespace {

std::int64_t May(int day, int hour, int minute = 0, int second = 0) {
    using namespace std::chrono;
    const sys_days midnight = year_month_day(year(2026), month(5), std::chrono::day(unsigned(day)));
    return duration_cast<milliseconds>(midnight.time_since_epoch()).count() +
           ((hour * 60LL + minute) * 60 + second) * 1000;
}

struct OfferMonth : testing::Test {
    std::unique_ptr<TestFolder> left; // by the last kill
    std::unique_ptr<RoadGame> game;

    // The game ends right now, and is opened again at that time.
    void KillAndOpen(std::int64_t when) {
        if (game) {
            Service<Saves>().WaitForDisk(); // what was asked for more than two seconds ago is there
            auto killed = std::make_unique<TestFolder>();
            std::filesystem::copy(game->folder.path, killed->path, std::filesystem::copy_options::recursive);
            game.reset();
            left = std::move(killed);
        }
        game = left ? std::make_unique<RoadGame>(left->path) : std::make_unique<RoadGame>();
        Service<Clocks>().SetWall({when});
        Service<HttpClient>().PretendReach(NetworkReach::LocalNetwork);
        Service<IOnlineService>().Initialize();
        game->Play(1);
        game->Start("Camp");
        game->Play(3);
    }
    // Some wait for others, or for a while.
    void CloseWindows() const {
        for (int quiet = 0; quiet < 4; ++quiet) {
            for (Window* window : Service<IWindowManager>().GetWindows()) {
                window->Close();
                quiet = 0;
            }
            game->Play(1);
        }
    }
    void StartBuying(const std::string& offer, const std::string& answer = "Buttons/Pay") const {
        CloseWindows();
        game->Tap(offer);
        game->Play(0.8);
        game->Tap("SpecialOfferWindow/Window/Buttons/Buy");
        game->Play(0.8);
        game->Tap("PretendPaymentWindow/Window/" + answer);
    }
    static std::string Held() {
        std::string names;
        for (const auto& offer : *Player().SpecialOffers)
            names += offer->Name + " ";
        return names;
    }
    static int Coins() { return Player().Money->GetMoneyValue(MoneyName::COINS); }
    static int Bought(const char* product) { return Player().PresetCounters.GetCounterValue(product); }
};

TEST_F(OfferMonth, EachBonusComesOnceAndIsTheRightOne) {
    KillAndOpen(May(1, 9));
    const int atFirst = Coins();
    Owe({std::make_shared<StuffSpecialOffer>("offer_starter")}, RewardSource::QUEST);
    game->Play(1);
    StartBuying("offer_starter");
    game->Play(0.1);
    KillAndOpen(May(1, 10)); // the store has the payment, the player perhaps not yet the goods
    EXPECT_EQ(Bought("purrfold.welcome.1"), 1);
    EXPECT_EQ(Held(), "");
    EXPECT_EQ(Coins() - atFirst, 300);
    KillAndOpen(May(1, 11));
    EXPECT_EQ(Bought("purrfold.welcome.1"), 1);

    KillAndOpen(May(2, 11)); // the next of the chain comes a day after the purchase
    EXPECT_EQ(Held(), "offer_fish ");
    KillAndOpen(May(2, 12));
    EXPECT_EQ(Held(), "offer_fish ");
    KillAndOpen(May(5, 9)); // missed
    EXPECT_EQ(Held(), "");
    KillAndOpen(May(7, 12)); // three days after its end
    EXPECT_EQ(Held(), "offer_cats ");
    const std::int64_t end = (*Player().SpecialOffers)[0]->EndTimestamp() * 1000;

    KillAndOpen(end - 20'000);
    EXPECT_EQ(Held(), "offer_cats sunrise_2026_5 "); // the weekend's
    const int before = Coins();
    StartBuying("offer_cats", "Body/Others/Later"); // the store decides a minute later
    game->Play(20);
    EXPECT_GT(NowSeconds() * 1000, end);
    EXPECT_TRUE(Player().SpecialOffers->Contains("offer_cats")) << "not missed as long as it may be bought";
    EXPECT_EQ(Coins(), before);
    KillAndOpen(end + 120'000);
    constexpr int given = 500 + 50; // for buying it, not for missing it; and for the power of its cats
    EXPECT_EQ(Coins() - before, given);
    EXPECT_FALSE(Player().SpecialOffers->Contains("offer_cats"));
    KillAndOpen(end + 180'000);
    EXPECT_EQ(Coins() - before, given);
    EXPECT_EQ(Bought("purrfold.welcome.3"), 1);

    KillAndOpen(May(12, 9)); // the weekend is over for all
    EXPECT_EQ(Held(), "");
    KillAndOpen(May(20, 9));
    CloseWindows();
    game->Tap("fair_2026_5");
    game->Play(1);
    game->SavePicture("offer_fair_month");
    const std::string basket = "OffersShowcaseWindow/Window/Body/Content/fair_basket_2026_5/Foot/Buy";
    for (int i = 1; i <= 3; ++i) {
        EXPECT_TRUE(game->Find(basket)) << i;
        game->Tap(basket);
        game->WaitFor("PretendPaymentWindow"); // the one before is confirmed first
        game->Tap("PretendPaymentWindow/Window/Buttons/Pay");
        game->Play(2);
        game->Tap("ReceivedWindow/Window/Buttons/Ok");
        game->Play(1);
    }
    EXPECT_FALSE(game->Find(basket)) << "three of them, and no more";
    KillAndOpen(May(22, 9));
    EXPECT_EQ(Player().OffersShowcaseStates->Items()[0]->TotalPurchasesCountInShowcase, 3);
    const std::string weekend = (*Player().SpecialOffers)[0]->Name;
    StartBuying(weekend);
    game->Play(3);
    EXPECT_EQ(Held(), "");
    KillAndOpen(May(23, 9));
    EXPECT_EQ(Held(), "");
    EXPECT_TRUE(game->Find("fair_2026_5"));
    KillAndOpen(May(28, 9));
    EXPECT_FALSE(game->Find("fair_2026_5"));
}

} // namespace
} // namespace Purrfold
