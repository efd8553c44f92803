// A month of a player's life on the real tables: events, a season, offers, boosters and chests come and go
// while the game is closed and opened again.
#include "LiveTest.h"
#include "data/formats/StuffKinds.h"

using namespace Purrfold;

namespace {

// Keeps the receipts.
struct CampRewards final : Rewards {
    std::map<RewardSource, std::vector<std::string>> receipts;

    // Records all goods but applies only money and special offers. The offers must really be
    // added, because a bonus offer has to show up in the diary and be bought later. The empty
    // result is the same for any goods.
    StuffList Pay(const StuffList& goods, PaidTo, RewardSource source, const RewardOptions&) override {
        for (const StuffPointer& one : goods) {
            receipts[source].push_back(one->ToString());
            if (const auto money = As<StuffMoney>(one))
                Player().Money->AddMoneyValue(money->Name, money->GetCount());
            if (const auto offer = As<StuffSpecialOffer>(one)) Player().SpecialOffers->Add(offer->Name);
        }
        return {};
    }
    // A source that never paid gives an empty text. Each entry keeps its trailing comma and space,
    // which is why the expected texts end with them.
    std::string From(RewardSource source) {
        std::string all;
        for (const std::string& line : receipts[source])
            all += line + ", ";
        return all;
    }
};

struct MonthTest : LiveTest {
    CampRewards camp;
    std::map<int, std::function<void()>> plans; // by day of May; 32 is the first of June
    std::string diary;                          // a line whenever the player's holdings have changed

    MonthTest() {
        // Lent rather than bound: the fixture goes on owning the object and reads its receipts at
        // the end.
        context.Lend<Rewards>(&camp);
        MoveTo(Date(30, 4, 12));
        NewPlayer().SetStarCount(10);
        Player().SetCatPower(30);
        Player().Init();
    }

    // What the player holds besides the camp itself.
    static std::string Holdings() {
        std::string all;
        const PlayerJState& player = Player();
        // The part of the name before its first underscore is replaced by "festival", so a name
        // ending in "_2026_9" reads "festival_2026_9". A name without an underscore would make
        // substr throw.
        for (const auto& event : player.EventStates->Items())
            all += "festival" + event->Name.substr(event->Name.find('_')) + (event->Subscribed() ? "+" : "") +
                   (event->IsSpinTime() ? " (spins)" : "") + ", ";
        for (const auto& season : player.SeasonStates->Items())
            if (!season->IsOver) all += season->Name + (season->Subscribed() ? "+" : "") + ", ";
        for (const auto& offer : player.SpecialOffers->Items())
            all += offer->Name + ", ";
        for (const auto& showcase : player.OffersShowcaseStates->Items())
            if (!showcase->IsExpired()) all += showcase->Name + ", ";
        for (const BoosterState& booster : player.BoosterStates.Items())
            if (!booster.IsExpired()) all += booster.BoosterID + ", ";
        for (int place = 0; place < TimedChest::SlotCount; ++place)
            if (player.TimedChest.ContainChest(place)) all += player.TimedChest.Chest(place) + ", ";
        // Cuts the last separator. With nothing held, the size minus 2 wraps to a huge count and
        // substr returns the empty text.
        return all.substr(0, all.size() - 2);
    }
    void WriteDiary(int day) {
        const std::string today = Holdings();
        // The exchange stores today's text and returns the previous one, so a line is written only
        // on a change. A day has two visits and can therefore have two lines.
        if (std::exchange(_lastHoldings, today) != today) diary += std::to_string(day) + ": " + today + "\n";
    }

    // The offer tray does this whenever it is shown.
    static void OpenTray() {
        PlayerJState& player = Player();
        player.SpecialOfferChainGiveReward();
        const auto& bought = player.AlreadyGivenSpecialOfferNames;
        // A copy of the list, because ProceedRemove takes offers out of the one the player holds
        // while this loop runs.
        const auto offers = player.SpecialOffers->Items();
        for (const auto& offer : offers)
            if (offer->IsExpired() || std::ranges::find(bought, offer->Name) != bought.end())
                offer->ProceedRemove();
        const auto showcases = player.OffersShowcaseStates->Items();
        for (const auto& showcase : showcases)
            if (showcase->IsExpired()) showcase->ProceedRemove();
        Frames();
    }
    static void Buy(const std::string& offerName) {
        const auto* offer =
            Player().SpecialOffers->Find([&](const auto& held) { return held->Name == offerName; });
        ASSERT_TRUE(offer) << offerName;
        // The name is noted before the removal, since an offer that goes without it counts as
        // missed and earns the other bonus.
        Player().AlreadyGivenSpecialOfferNames.push_back(offerName);
        // The found pointer refers to an entry of the list. Copying the shared pointer keeps the
        // offer alive while it removes itself.
        std::shared_ptr(*offer)->ProceedRemove();
    }

    // Two visits a day, at nine and at nine; in between the game stays open or is closed.
    void Live(int day) {
        for (const int hour : {9, 21}) {
            // Day 32 becomes the first of June by plain addition. The factor is a 64-bit number
            // because the later days exceed the 32-bit range: 33 days are 2,851,200,000
            // milliseconds.
            MoveTo({Date(1, 5, hour).unixMilliseconds + (day - 1) * Day * 1000LL});
            Reload();
            OpenTray();
            // Plans run at the morning visit only, after the tray has cleared expired offers, so a
            // plan finds the list as the player would.
            if (hour == 9 && plans.contains(day)) plans[day]();
            CollectPoints();
            Frames();
            Reload(); // whatever was given or bought is in the save
            OpenTray();
            WriteDiary(day);
        }
    }
    static void CollectPoints() {
        // Two visits add up to 140 points a day for an available event. One that is waiting for
        // its spins gets no more.
        for (const auto& event : Player().EventStates->Items())
            if (event->Proto()->IsAvailable()) event->SetProgress(event->Progress() + 70);
    }

private:
    std::string _lastHoldings;
};

void Finish(const char* quest) {
    Player().SeasonStates->GetCurrent()->FinishedQuests.Set(quest, true);
}

TEST_F(MonthTest, NothingIsLostAndNothingComesTwice) {
    // The map sorts by day, so the order of the entries here has no effect.
    plans = {
        {2, [] { Player().SpecialOffers->Add("offer_starter"); }}, // three days; it is let go
        {4, [] { Finish("spring_2026_1"); }},
        {5,
         [] {
             // Gold pays the free and the gold side. The free side of the first quest is marked as
             // claimed below without being paid, so the season's end owes only its 10 gems, and
             // both sides of the second quest.
             Player().SeasonStates->GetCurrent()->ChangeSubscription(true, SeasonSubscriptionType::GOLD);
             Player().BoosterStates.Add(StuffBooster("boost_cat_speed"));
             Player().SeasonStates->GetCurrent()->FreeRewardClaimedQuests.push_back("spring_2026_1");
         }},
        {8, [] { Buy("offer_fish"); }}, // the bonus for letting the first one go
        {9, [] { Buy("sunrise_2026_5"); }},
        {10,
         [] {
             // The chest goes into the first slot and its opening starts at once; by the next
             // morning GetChest can collect it.
             Player().TimedChest.AddChest("chest_2");
             Player().TimedChest.OpenChest(0);
         }},
        {11, [] { Player().TimedChest.GetChest(); }},
        {12, [] { Player().IncreaseCatPower(-10); }}, // a big merge
        {13, [] { Player().IncreaseCatPower(10); }},
        {6,
         [] {
             const auto event = Player().EventStates->Items().front();
             event->SetSubscribed(true);
             event->UpdatePremiumRewardsOnSubscription();
         }},
        {16, [] { Finish("spring_2026_2"); }},
        {21,
         [] {
             // The hour-long booster is held at nine and gone by the evening visit, which gives
             // the 21st its two lines in the diary.
             const auto fair = Player().OffersShowcaseStates->Items().front();
             fair->IncrementOfferPurchasesCount("fair_basket_2026_5");
             Player().BoosterStates.Add(StuffBooster("boost_power_1h"));
         }},
        {14, [] { Player().EventStates->Items().front()->SetConfirmedFinish(true); }},
    };
    // Goes on to the third of June, past the change of season on day 32.
    for (int day = 1; day <= 34; ++day)
        Live(day);

    // A missing day means that nothing changed: the drop in cat power on the 12th leaves no line.
    // The starter offer, added on the 2nd, is gone by the 5th and its bonus offer arrives on the
    // 7th. On day 32 the season's pass and its booster end together.
    EXPECT_EQ(diary, R"(1: festival_2026_9, spring_2026
2: festival_2026_9, spring_2026, offer_starter
5: festival_2026_9, spring_2026+, boost_cat_speed
6: festival_2026_9+, spring_2026+, boost_cat_speed
7: festival_2026_9+, spring_2026+, offer_fish, boost_cat_speed
8: festival_2026_9+, spring_2026+, sunrise_2026_5, boost_cat_speed
9: festival_2026_9+, spring_2026+, offer_cats, boost_cat_speed
10: festival_2026_9+, spring_2026+, offer_cats, boost_cat_speed, chest_2
11: festival_2026_9+ (spins), spring_2026+, boost_cat_speed
14: festival_2026_10, spring_2026+, boost_cat_speed
20: festival_2026_10, spring_2026+, fair_2026_5, boost_cat_speed
21: festival_2026_10, spring_2026+, fair_2026_5, boost_cat_speed, boost_power_1h
21: festival_2026_10, spring_2026+, fair_2026_5, boost_cat_speed
22: festival_2026_10, spring_2026+, angler_2026_5, fair_2026_5, boost_cat_speed
25: festival_2026_10 (spins), spring_2026+, fair_2026_5, boost_cat_speed
27: festival_2026_10 (spins), spring_2026+, boost_cat_speed
28: festival_2026_10 (spins), festival_2026_11, spring_2026+, boost_cat_speed
32: festival_2026_10 (spins), festival_2026_11, summer_2026
)");
    // Both sides of the first festival's pass, the premium one caught up on the 6th; then the free side of
    // the next ones.
    EXPECT_EQ(camp.From(RewardSource::EVENTS),
              "money:COINS:100, item:flower_3 x 1, item:sun_3 x 1, item:chest_1 x 1, "
              "money:COINS:300, item:bird_4 x 1, item:chest_1 x 1, money:COINS:300, "
              "item:tea_3 x 1, item:chest_2 x 1, money:GEMS:10, item:fish_5 x 1, "
              "item:chest_2 x 1, item:carrot_3 x 1, item:music_4 x 1, item:chest_3 x 1, "
              "money:COINS:100, item:flower_3 x 1, item:sun_3 x 1, item:chest_1 x 1, "
              "money:COINS:300, item:bird_4 x 1, item:chest_2 x 1, item:music_4 x 1, "
              "money:COINS:100, item:flower_3 x 1, item:sun_3 x 1, item:chest_1 x 1, "
              "money:COINS:300, item:bird_4 x 1, ");
    // What the season's end found unclaimed.
    EXPECT_EQ(camp.From(RewardSource::QUEST), "money:GEMS:10, item:flower_4 x 1, item:chest_2 x 1, ");
    // The first entry rewards the starter offer that was let go; the second follows the purchase
    // made on the 8th or 9th.
    EXPECT_EQ(camp.From(RewardSource::SPECIAL_OFFER),
              "special_offer:offer_fish, special_offer:offer_cats, money:COINS:100, ");
    EXPECT_EQ(camp.From(RewardSource::COLLECT), "item:chest_2 x 1, ");
    // The showcase closed on the 27th but is still in the list, and it remembers its one purchase.
    EXPECT_EQ(Player().OffersShowcaseStates->Items().front()->TotalPurchasesCountInShowcase, 1);
    EXPECT_EQ(errors, "");
}

} // namespace
