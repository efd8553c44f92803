// A month with the offers on the real tables: bought, missed, bought at the last second, and the game killed
// in between. Each chain pays one bonus for each offer, and the right one.
#include "KilledGame.h"
#include "data/formats/StuffKinds.h"
#include "shop/purchases/PretendPaymentWindow.h"
#include "state/Clock.h"
#include "state/debts/Debts.h"
#include "state/offers/OffersShowcaseStateList.h"
#include "state/offers/SpecialOfferChainState.h"
#include "state/offers/SpecialOfferStateList.h"

namespace Purrfold {
namespace {

struct OfferMonth : KilledGame {
    void StartBuying(const std::string& offer, const std::string& answer = "Buttons/Pay") const {
        CloseWindows();
        Service<PretendTroubles>().areOffered = true;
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
