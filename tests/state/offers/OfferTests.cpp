/*
 * Checks how long special offers last and which bonus they leave behind, on small tables of its
 * own. An offer leaves one bonus for being bought and another for being missed, paid after a
 * delay. Offers of one chain share a single place for it, so a later bonus can push out one that
 * is still waiting. The tests move the clock, remove or buy offers, and read what was given.
 */
#include "../events/LiveTest.h"
#include "data/catalogue/OfferLoaders.h"

using namespace Purrfold;

namespace {

struct OfferTest : LiveTest {
    OfferTest() {
        Table("presets",
              "id,store,description,view,price,currency,money,bonus,ribbon,sticker,type,days,in_shop,active\n"
              "1,cheap,-,-,1,USD,-,-,-,-,cons,0,false,true\n"
              "2,dear,-,-,9,USD,-,-,-,-,cons,0,false,true\n");
        // A bought "cheap" pays 3 gems after 600 seconds, a missed one 100 coins 100 seconds after
        // its end. A length of 0 means no end, and "festive" follows the festival instead of its
        // 60 seconds.
        Table("special_offers",
              "name,title,text,picture,preset,seconds,start,event,buy_cd,buy,end_cd,end,chain\n"
              "cheap,t,t,-,1,3600,,false,600,gems_3,100,coins_100,yarn\n"
              "dear,t,t,-,2,3600,,false,600,gems_10,100,coins_300,yarn\n"
              "for_ever,t,t,-,1,0,,false,0,,0,,\n"
              "festive,t,t,-,1,60,,true,0,,0,,\n"
              "dated,t,t,-,1,86400,9.5.2026,false,0,,0,,\n");
        // Counts as bought after two purchases.
        Table("offers_showcase", "id,title,text,offers,card,background,purchases,seconds,picture,start\n"
                                 "fair,t,t,\"cheap\ndear\",-,-,2,3600,-,9.5.2026\n");
        Table("events", "name,level,start,end,announce,stars,cat_power,a,b,colour,c,d,preset,free,premium,"
                        "doubled,cost,respin,progress,max,bring\n"
                        "may,event_festival,3.5.2026,1.6.2026,1.5.2026,5,0,-,-,#FFFFFF,-,-,0,,,3,,,,,\n");
        MoveTo(Date(5, 5));
        NewPlayer().SetStarCount(20);
        Player().Init();
    }
    static std::shared_ptr<SpecialOfferState> Offer(const char* name) {
        const auto* found =
            Player().SpecialOffers->Find([&](const auto& offer) { return offer->Name == name; });
        return found ? *found : nullptr;
    }
    static std::shared_ptr<SpecialOfferState> Get(const char* name) {
        Player().SpecialOffers->Add(name);
        return Offer(name);
    }
    static void Buy(const char* name) {
        // Without the name in this list the removal would count as a miss and leave the other
        // bonus.
        Player().AlreadyGivenSpecialOfferNames.push_back(name);
        Offer(name)->ProceedRemove();
    }
};

TEST_F(OfferTest, AnOfferLastsItsTime) {
    const auto cheap = Get("cheap"), forEver = Get("for_ever"), festive = Get("festive");
    Pass(3599);
    EXPECT_FALSE(cheap->IsExpired());
    Pass(1);
    EXPECT_TRUE(cheap->IsExpired());
    MoveTo({Date(1, 6).unixMilliseconds - 1000});
    EXPECT_FALSE(festive->IsExpired()); // as long as the festival
    MoveTo(Date(1, 6));
    EXPECT_TRUE(festive->IsExpired());
    EXPECT_FALSE(forEver->IsExpired());

    festive->ProceedRemove();
    // Taken in the last millisecond of the festival, the offer must still end with it and not stay
    // for ever.
    MoveTo({Date(1, 6).unixMilliseconds - 1}); // the festival's last moment
    const auto late = Get("festive");
    MoveTo(Date(1, 6, 1));
    EXPECT_TRUE(late->IsExpired());
}

TEST_F(OfferTest, ABoughtOfferLeavesOneBonus) {
    const auto offer = Get("cheap");
    Buy("cheap");
    // The offer is already out of the list, but the pointer held here still works. A second
    // removal must not leave a second bonus.
    offer->ProceedRemove(); // the tray's icon closes it too
    EXPECT_TRUE(Player().SpecialOffers->IsEmpty());
    Pass(599);
    Reload().SpecialOfferChainGiveReward();
    EXPECT_EQ(rewards.given, "");
    // Sets the clock without running frames, so the first request comes before any frame has seen
    // the new time. Five requests in a row must pay once.
    Service<Clocks>().SetWall({Now().unixMilliseconds + 1000});
    for (int i = 0; i < 5; ++i) { // a countdown in each frame
        Player().SpecialOfferChainGiveReward();
        Service<Stage>().Frame({0});
    }
    Reload().SpecialOfferChainGiveReward();
    Frames();
    EXPECT_EQ(std::exchange(rewards.given, ""), "money:GEMS:3 | ");

    // The purchase is dated a day ahead. Once the clock is right again, the bonus must come after
    // its normal 600 seconds, not a day later.
    Pass(Day); // the clock is ahead
    Get("cheap");
    Buy("cheap");
    Pass(-Day);
    Reload().SpecialOfferChainGiveReward();
    Pass(600);
    EXPECT_EQ(rewards.given, "money:GEMS:3 | ");
}

TEST_F(OfferTest, ALaterBonusTakesTheEarlierOnesPlace) {
    Get("cheap");
    Get("dear");
    Buy("cheap");
    Pass(3601);
    EXPECT_EQ(std::exchange(rewards.given, ""), "money:GEMS:3 | ");
    Get("cheap");
    Buy("cheap");
    // "dear" ended at 3600 seconds, so its bonus is due at 3700, and 101 more seconds reach 3702.
    // It replaces the second bonus of "cheap", which would have been due at 4201 and never comes.
    Offer("dear")->ProceedRemove(); // ended an hour after its start, due since then
    Pass(101);
    Pass(Day);
    EXPECT_EQ(rewards.given, "money:COINS:300 | ");
}

TEST_F(OfferTest, WhatStartedByItsDateStaysForTheTrayAndComesOnce) {
    MoveTo(Date(9, 5, 12));
    Reload();
    ASSERT_TRUE(Offer("dated"));
    EXPECT_TRUE(Offer("dated")->IsInActivePeriod());
    EXPECT_TRUE(Player().AlreadyGivenSpecialOfferNames.empty());
    // Its day is not over yet, so only the noted purchase keeps the reload from bringing it again.
    Buy("dated");
    EXPECT_FALSE(Reload().SpecialOffers->Contains("dated"));
}

TEST_F(OfferTest, ADatedOfferEndsForEverybodyAtOnce) {
    // The day counts from the date in the table and not from the player's arrival, so whoever
    // comes at 23:00 has one hour left.
    MoveTo(Date(9, 5, 23));
    Reload();
    EXPECT_FALSE(Offer("dated")->IsExpired());
    MoveTo(Date(10, 5));
    EXPECT_TRUE(Offer("dated")->IsExpired());
}

TEST_F(OfferTest, BoughtAfterItsEndItWasNotMissed) {
    const auto offer = Get("cheap");
    Pass(3600);
    offer->ProceedRemove();
    // The removal had left the 100 coins for a missed offer waiting. The late purchase puts the 3
    // gems in their place, and reporting it twice changes nothing.
    Player().SpecialOffers->TakeBought(*SpecialOfferLoader::Instance().Get("cheap"));
    Player().SpecialOffers->TakeBought(*SpecialOfferLoader::Instance().Get("cheap"));
    Pass(Day);
    EXPECT_EQ(rewards.given, "money:GEMS:3 | ");
}

TEST_F(OfferTest, AShowcaseRemembersItsPurchasesAndClosesOnce) {
    MoveTo({Date(9, 5).unixMilliseconds + 1000});
    // Looked up anew at each use, because a reload replaces the states.
    const auto fair = [] { return *Player().OffersShowcaseStates->Find([](const auto&) { return true; }); };
    const auto& offers = SpecialOfferLoader::Instance();
    Reload();
    fair()->ProceedRemove(*offers.Get("dear"));
    EXPECT_EQ(fair()->IncrementOfferPurchasesCount("dear"), 1);
    // Both purchases belong to one chain. The cheaper one comes later but must not displace the 10
    // gems already waiting.
    fair()->ProceedRemove(*offers.Get("cheap")); // the dearer bonus stays
    Reload();
    EXPECT_FALSE(fair()->IsBought());
    EXPECT_EQ(fair()->IncrementOfferPurchasesCount("cheap"), 1);
    EXPECT_TRUE(fair()->IsBought());

    Player().SpecialOfferChainGiveReward();
    Pass(Hour);
    EXPECT_EQ(std::exchange(rewards.given, ""), "money:GEMS:10 | ");
    EXPECT_TRUE(fair()->IsExpired());
    // The showcase stays in the list after closing, so each start could close it again. Only the
    // first may leave the bonus.
    for (int start = 0; start < 3; ++start) {
        Reload().SpecialOfferChainGiveReward();
        fair()->ProceedRemove();
        Pass(Hour);
    }
    EXPECT_EQ(rewards.given, "money:COINS:300 | "); // for letting it end
    EXPECT_EQ(Player().OffersShowcaseStates->Count(), 1u);
}

} // namespace
