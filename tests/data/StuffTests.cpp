/*
 * Turns lines of text into typed values and checks what each kind keeps, prints, multiplies and
 * merges. A line begins with a type word, which picks the kind; its own fields follow, then
 * chance, weight and condition for the kinds that have them. `StuffParser` makes the values,
 * `ToString` of a list merges like ones before printing, and copies made by `Multiply` or `Fix`
 * leave the original alone. Boosters, goods and items are looked up in tables that the fixture
 * writes first. The remaining tests cover money, hints, seasons and the report on unknown names.
 */
#include "data/DataTest.h"

#include "data/DataReport.h"
#include "data/formats/StuffExt.h"
#include "data/formats/StuffKinds.h"
#include "data/formats/StuffParser.h"
#include "data/rewards/BoostersLoader.h"

using namespace Purrfold;

namespace {

struct Stuff : DataTest {
    // Three boosters for three answers: one without limits, one tied to a season, and one whose
    // last day has long passed.
    Stuff() {
        Table("boosters", "id,name,source,value,duration,expires\n"
                          "swift,cat_speed,none,12.5,3600,-\n"
                          "season_swift,cat_speed,season,20,0,-\n"
                          "old,player_power,none,5,0,5.3.2020\n");
        Table("goods", "name,title,image,stuff\nfeather,-,-,heal:1,-,-,-\n");
        ItemTables({"yarn_1"});
    }
    static StuffList Parse(std::string_view lines) { return StuffParser::ParseArray(lines); }
    // Each value merged, as text.
    static std::string Trimmed(std::string_view lines) { return StuffBase::ToString(Parse(lines)); }
};

TEST_F(Stuff, EveryKindReadsItsTextAndTellsItAgain) {
    struct Case {
        const char *text, *told;
        bool requiresCamp;
    };
    // The printed text is not the input again: chances are left out, a missing count or a dash
    // becomes 1, and a counter's third field turns into a sign, so level_done:1:3 reads as minus
    // 3.
    const Case cases[] = {
        {"money:gems:5-10:50", "money:GEMS:5-10", false},
        {"item:yarn_1:2-4:30", "item:yarn_1:30 x 2-4", true},
        {"cat:tabby_1", "cat:tabby_1 x 1", true},
        {"enemy:slime_1:2", "enemy:slime_1 x 2", false},
        {"event_point:regatta:15", "event_point:regatta x 15", false},
        {"portal:north:1", "portal:north x 1", true},
        {"heal:3", "heal x 3", true},
        {"merge_point:3", "merge_point x 3", false},
        {"point:-", "point x 1", false},
        {"star:", "star x 1", false},
        {"goods:feather :50", "goods:feather x 1", true}, // a blank behind the name is forgiven
        {"booster:swift", "swift : +12.5%", false},
        {"choice:chest_1", "clew choice chest_1", false},
        {"group_offer:new_players", "group_offer", false},
        {"offers_showcase:summer", "offers_showcase:summer", false},
        {"special_offer:first", "special_offer:first", false},
        {"preset:12", "preset:12", false},
        {"counter:level_done:1:3", "level_done - 3", false},
        {"hint:Merge:hint_merge:yarn:Heal:hint_heal", "hint hint_merge hint_heal", false},
        {"subs:7:yarn_1", "subs", false},
    };
    for (const auto& [text, told, requiresCamp] : cases) {
        const StuffPointer stuff = StuffParser::Parse(text);
        ASSERT_TRUE(stuff) << text;
        EXPECT_EQ(stuff->ToString(), told);
        EXPECT_EQ(stuff->RequireCamp(), requiresCamp) << text;
        EXPECT_TRUE(std::string_view(text).starts_with(std::string(stuff->Type) + ":"));
    }
    const auto island = As<StuffIsland>(StuffParser::Parse("island:shore_a:shore_b"));
    EXPECT_EQ(island->StoreIDs, (std::vector<std::string>{"shore_a", "shore_b"}));
    EXPECT_TRUE(island->GetUniqueName().starts_with("island:shore_a shore_b"));
    // The pointer is filled because yarn_1 is in the item table of this fixture.
    EXPECT_NE(As<StuffSubscription>(StuffParser::Parse("subs:7:yarn_1"))->itemData, nullptr);
    // A timed chest can be made in code but not read from text: "chest:gold" gives null in the
    // next test.
    EXPECT_EQ(StuffTimedChest("gold").ToString(), "chest:gold");
}

TEST_F(Stuff, WhatNoKindWritesGivesNoValue) {
    // The type word must match exactly. A capital letter, a blank in front or a missing colon
    // gives null, not an exception.
    for (const char* text : {"item", "Item:yarn_1", " item:yarn_1", "chest:gold", "rubies:5"})
        EXPECT_EQ(StuffParser::Parse(text), nullptr) << text;
    // Of three lines one is left: coins is no type word, and the good named stone is in no table.
    // Values that fail in this way are dropped from a plain list.
    EXPECT_EQ(Parse("coins:100\npoint:5\ngoods:stone").size(), 1u);
    EXPECT_TRUE(Logged("There is no good with Id [stone] found."));
    // Once the kind is known, bad fields throw: here an unknown currency, below a counter and a
    // subscription with too few fields.
    EXPECT_EQ(ErrorOf([] { StuffParser::Parse("money:rubies:5"); }), "Unknown money name rubies");
    EXPECT_TRUE(Logged("Error in parsing rubies:5: Unknown money name rubies"));
    EXPECT_THROW(StuffParser::Parse("counter:done:1"), std::invalid_argument);
    EXPECT_THROW(StuffParser::Parse("subs:7"), std::invalid_argument);
    const auto lists = StuffParser::ParseCompositeArray("point:1,rubies:2,,star:3\nheal:1");
    ASSERT_EQ(lists.size(), 2u);
    ASSERT_EQ(lists[0].size(), 3u);
    // Composite lists keep a null for an unreadable value, so users have to check each entry. The
    // empty place between the two commas is skipped, which makes three entries out of four.
    EXPECT_EQ(lists[0][1], nullptr);
}

TEST_F(Stuff, OddsStandBehindTheOwnFields) {
    struct Case {
        const char* text;
        float chance, weight;
        bool hasCondition;
    };
    // Where the odds begin depends on the kind. The item has count 2 and amount 9 before its
    // chance of 30 and weight of 5. A dash as chance means 100 for a cat but 0 for a choice, and
    // an empty one means 0 for a preset. The booster's 50 is no chance at all.
    const Case cases[] = {
        {"item:yarn_1:2:9:30:5:prep.is_camp", 30, 5, true},
        {"cat:tabby_1:2:-:2,5", 100, 2.5f, false},
        {"star:2::7", 100, 7, false},
        {"choice:x", 100, 0, false},
        {"choice:x:-", 0, 0, false},
        {"preset:3::7:prep.is_camp", 0, 7, true},
        {"booster:swift:50:prep.is_camp", 100, 0, true},
        {"counter:a:0:1:prep.is_camp", 100, 0, true},
    };
    for (const auto& [text, chance, weight, hasCondition] : cases) {
        const auto stuff = StuffParser::Parse(text);
        EXPECT_EQ(stuff->Chance, chance) << text;
        EXPECT_EQ(stuff->Weight, weight) << text;
        // The condition asks for the camp, which is not open here, so exactly the values that
        // carry one fail.
        EXPECT_EQ(stuff->Check(), !hasCondition) << text;
    }
    EXPECT_EQ(As<StuffItem>(StuffParser::Parse(cases[0].text))->Amount, 9);
}

TEST_F(Stuff, LikeValuesBecomeOne) {
    // What counts as alike differs by kind. Items need the same name and amount: 1 + 2 pieces of
    // amount 10 give 3, and amount 1000 stays apart. Two coins values of 5 become 10 but do not
    // join the 10 already given. Hints join in the place of the first, boosters and counters stay
    // separate, and a count of 0 disappears.
    const std::pair<const char*, const char*> cases[] = {
        {"point:3\nitem:a:1\npoint:2\nitem:b:1\nitem:a:4", "point x 5 | item:a x 5 | item:b x 1 | "},
        {"money:coins:5\nmoney:coins:5\nmoney:coins:10", "money:COINS:10 | money:COINS:10 | "},
        {"item:a:1:10\nitem:a:1:1000\nitem:a:2:10", "item:a:10 x 3 | item:a:1000 x 1 | "},
        {"heal:0\nstar:1", "star x 1 | "},
        {"group_offer:a\ngroup_offer:b", "group_offer | "},
        {"choice:a:5\nchoice:b\nchoice:a", "clew choice a | clew choice b | "},
        {"hint:T:one\nstar:1\nhint:T:two", "hint one two | star x 1 | "},
        {"booster:swift\nbooster:swift", "swift : +12.5% | swift : +12.5% | "},
        {"counter:a:0:1\ncounter:a:0:1", "a + 1 | a + 1 | "},
        {"preset:3\npreset:3\nspecial_offer:x\nspecial_offer:x", "preset:3 | special_offer:x | "},
    };
    for (const auto& [lines, merged] : cases)
        EXPECT_EQ(Trimmed(lines), merged);
    // The chance of 5 is gone after trimming even though there was nothing to merge with.
    EXPECT_EQ(TrimStuff(Parse("choice:a:5"))[0]->Chance, 100);
}

TEST_F(Stuff, ChangedAmountsAreNewValues) {
    // Count 2, amount 30, chance 50. Multiplying changes the count to 6 and sets the chance back
    // to 100, and the amount stays.
    const auto item = StuffParser::Parse("item:yarn_1:2:30:50");
    const auto six = As<StuffItem>(item->Multiply(3));
    EXPECT_EQ(six->Count, IntRange(6));
    EXPECT_EQ(six->Amount, 30);
    EXPECT_EQ(six->Chance, 100);
    EXPECT_EQ(As<StuffItem>(item)->Count, IntRange(2));
    // Multiplying by zero still gives a value, with a count of 0; it is merging that removes it.
    EXPECT_EQ(As<StuffItem>(item->Multiply(0))->Count, IntRange(0));

    StuffCat cat("tabby_1", 1);
    cat.CatStateID = 9;
    EXPECT_EQ(As<StuffCat>(cat.Fix())->CatStateID, 9);
    // `Multiply` drops the state that `Fix` keeps, so it has to be set again on a multiplied cat.
    EXPECT_EQ(As<StuffCat>(cat.Multiply(2))->CatStateID, 0);

    // `Fix` draws once from 2 to 4 and stores the number at both ends, so later reads agree. The
    // chance of 50 stays, unlike after `Multiply`.
    const auto drawn = As<StuffItem>(StuffItem("a", {2, 4}, 0, {50}).Fix());
    EXPECT_EQ(drawn->Count.Min, drawn->Count.Max);
    EXPECT_EQ(drawn->Chance, 50);
    EXPECT_THROW(StuffItem("a", {4, 2}).GetCount(), std::invalid_argument);
}

TEST_F(Stuff, CountsAndChancesAreDrawnFromTheirWholeRange) {
    const StuffPoint point({2, 4});
    // Indexed by the count itself, so it needs five places for a highest count of 4. Each of the
    // three counts is expected about 100 times in 300.
    int seen[5] = {};
    for (int i = 0; i < 300; ++i)
        ++seen[point.GetCount()];
    EXPECT_GT(std::min({seen[2], seen[3], seen[4]}), 60);

    const auto passes = [](float chance) {
        return OfThousand([&] { return StuffPoint(1, {chance}).Roll(); });
    };
    // A chance of n passes in n + 1 of 100 rolls: 99 is certain, 0 still passes about once in a
    // hundred, and -1 is needed for "not at all".
    EXPECT_EQ(passes(99), 1000);
    EXPECT_EQ(passes(-1), 0);
    EXPECT_NEAR(passes(0), 10, 9);
    EXPECT_NEAR(passes(49), 500, 60);
}

TEST_F(Stuff, MoneyIsPriceAndText) {
    // Here the currency comes first, without the word `money` that a general stuff line needs.
    const MoneyList price = StuffParser::ParseMoney("coins:100\ngems:7");
    ASSERT_EQ(price.size(), 2u);
    EXPECT_EQ(GetGemsCost(price), 7);
    // 100 coins and 7 gems give 100 + 7 * 100 = 800, a gem weighing as much as a hundred coins.
    EXPECT_EQ(GetOrderValue(price), 800);
    EXPECT_EQ(PrintAsRichText(price), "<sprite=0>100<sprite=1>7");
    // 5 * 0.5 = 2.5 becomes 3: broken amounts are rounded up.
    EXPECT_EQ(StuffMoney(MoneyName::COINS, 5).MultiplyByFloat(0.5f).Count, IntRange(3));
    EXPECT_TRUE(StuffParser::ParseMoney("-").empty());
}

// The fields are taken in groups of three, and the last group may lack its third. T:a:s:T leaves a
// single field over, which is logged, and the page before it is kept.
TEST_F(Stuff, HintsComeInThrees) {
    const auto pages = [](const char* text) { return As<StuffHint>(StuffParser::Parse(text))->Hints.size(); };
    EXPECT_EQ(pages("hint:T:a"), 1u);
    EXPECT_EQ(pages("hint:T:a:s:T:b"), 2u);
    EXPECT_EQ(errors, "");
    EXPECT_EQ(pages("hint:T:a:s:T"), 1u);
    EXPECT_TRUE(Logged("Error in hint format: T:a:s:T"));
    EXPECT_EQ(pages("hint:T"), 0u);
}

// Overrides the season alone, so the other figures come from the base class.
struct Summer : PlayerFigures {
    std::optional<SeasonFigures> season;
    std::optional<SeasonFigures> CurrentSeason() const override { return season; }
};

TEST_F(Stuff, ASeasonsBoosterEndsWithIt) {
    Summer player;
    // Lent, so the changes to `player.season` below are seen by boosters that already exist.
    context.Lend<PlayerFigures>(&player);
    const StuffBooster plain("swift"), seasonal("season_swift"), old("old"), unknown("none");
    EXPECT_TRUE(plain.CanAdd());
    EXPECT_FALSE(old.CanAdd());
    EXPECT_FALSE(unknown.CanAdd());
    EXPECT_FALSE(seasonal.CanAdd());
    player.season = SeasonFigures{true, ServerTime::Never()};
    EXPECT_TRUE(seasonal.CanAdd());
    // The season is still marked as running, but its end lies in the past, and that is enough to
    // refuse the booster.
    player.season = SeasonFigures{true, ServerTime::FromUnixSeconds(0)};
    EXPECT_FALSE(seasonal.CanAdd());
}

TEST_F(Stuff, ACheckNotesTheNamesThatValuesMention) {
    auto& report = Service<DataReport>();
    // Has to come before the parsing, since the names are noted while values are read and compared
    // with the known ones later, in `Resolve`.
    report.StartChecking();
    Parse("item:yarn_9:1\ncat:ghost:1\nitm:yarn_1:1");
    report.Resolve(NameKind::Item, [](const std::string&) { return false; });
    // This answer accepts any cat, so `ghost` is missing from the faults although no table has it.
    report.Resolve(NameKind::Cat, [](const std::string&) { return true; });
    EXPECT_EQ(report.Faults(), (std::vector<std::string>{"\"itm:yarn_1:1\" begins with no type word",
                                                         "item \"yarn_9\" does not exist"}));
}

TEST_F(Stuff, ListsAreAskedAndMultipliedAsAWhole) {
    const StuffList stuffs = Parse("money:stars:3\nmoney:coins:5\nheal:1\ngoods:feather\nitem:yarn_1");
    // Stars and heal are left out, while coins, goods and items remain in their order.
    EXPECT_EQ(StuffBase::ToString(StuffExt::GetPrintable(stuffs)),
              StuffBase::ToString(Parse("money:coins:5\ngoods:feather\nitem:yarn_1")));
    const MoneyList price{StuffMoney(MoneyName::COINS, 5), StuffMoney(MoneyName::GEMS, 2)};
    EXPECT_EQ(FindCurrency(Multiply(price, 3), MoneyName::COINS)->GetCount(), 15);
    // 2 * 1.2 = 2.4 gems become 3, rounded up like a single price.
    EXPECT_EQ(FindCurrency(MultiplyByFloat(price, 1.2f), MoneyName::GEMS)->GetCount(), 3);
    // A currency that the price lacks gives null, so the result has to be checked before use.
    EXPECT_EQ(FindCurrency(price, MoneyName::STARS), nullptr);
}

} // namespace
