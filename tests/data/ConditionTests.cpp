/*
 * Parses condition texts and asks whether they hold for a made-up player, place, board and clock.
 * The fixture puts these sources into the game context, and `Check` parses a text and evaluates it
 * against them at once. A text can name a row of the conditions table, which is evaluated in turn
 * and may lead to further rows. Faulty texts differ in outcome: some throw, some are logged, and
 * some are simply false or even true. Counter names, which use a similar dotted form, are covered
 * at the end.
 */
#include "data/DataTest.h"

#include "data/formats/ConditionParser.h"
#include "data/formats/CounterParser.h"

using namespace Purrfold;

namespace {

struct TestPlayer : PlayerFigures {
    int CatPower() const override { return 100; }
    // Just above a whole number on purpose: the case user.total_usd_spent=5 holds because 4.01 is
    // rounded up before it is compared.
    double SpentUSD() const override { return 4.01; }
    int Counter(std::string_view name) const override { return name == "merges" ? 7 : 0; }
    bool IsQuestFinished(std::string_view quest) const override { return quest == "first_yarn"; }
    bool IsCampEnabled() const override { return true; }
    std::optional<LevelFigures> Level(std::string_view name) const override {
        if (name == "level_1") return LevelFigures{2, 300, 3, 40};
        return std::nullopt;
    }
};
struct TestLocation : CurrentLocation {
    std::string_view Name() const override { return "level_1"; }
    bool IsCamp() const override { return false; }
    bool IsLevel() const override { return true; }
};
struct TestBoard : BoardStatistics {
    // Empty until a test sets it, which stands for having no board to count.
    std::optional<BoardFigures> figures;
    std::optional<BoardFigures> Get() const override { return figures; }
};
struct TestClock : ServerClock {
    ServerTime Now() const override {
        return ServerTime::FromUnixSeconds(1717200001);
    } // 1 June 2024, a second in
};

struct Conditions : DataTest {
    TestBoard board;
    Conditions() {
        // Lent, not handed over like the sources below, so that a test can still change
        // `board.figures` after the context has it.
        context.Lend<BoardStatistics>(&board);
        context.Bind<PlayerFigures>(std::make_unique<TestPlayer>());
        context.Bind<CurrentLocation>(std::make_unique<TestLocation>());
        context.Bind<ServerClock>(std::make_unique<TestClock>());
    }
    static bool Check(std::string_view text, const RewardOptions* options = nullptr) {
        return Holds(ConditionParser::Parse(text), options);
    }
};

TEST_F(Conditions, ReadTheGameAtTheMomentOfAsking) {
    Table("conditions",
          "name,condition\nstrong,user.cat_power>50\nstrong_here,strong&&prep.is_level\nalways,-\n");
    // An exclamation mark turns the whole comparison round, not just the name: 100>100 is false,
    // so !user.cat_power>100 holds. The clock stands one second into 1 June, so any>1-6-2024 holds
    // while any=1-6-2024 does not. An unknown plain name is false, and its inversion true.
    const std::pair<const char*, bool> cases[] = {
        {"", true},
        {"-", true},
        {"&&", true},
        {"prep.is_level", true},
        {"prep.is_camp", false},
        {"!prep.is_camp", true},
        {"user.cat_power>99", true},
        {"user.cat_power>100", false},
        {"!user.cat_power>100", true},
        {"user.cat_power=100\r\n&&merges<8", true},
        {"user.cat_power<100||usercounter.merges=7", true},
        {"user.cat_power<100||merges=8", false},
        {"user.total_usd_spent=5", true},
        {"user.quest_completed=first_yarn", true},
        {"user.quest_completed=second_yarn", false},
        {"any>1-6-2024", true},
        {"any<2-6-2024", true},
        {"any=1-6-2024", false},
        {"strong", true},
        {"!strong", false},
        {"strong_here", true},
        {"always", true},
        {"missing", false},
        {"!missing", true},
        // A flag holds when it is set, whatever it is compared with.
        {"user.camp_enabled=false", true},
        // Greater-or-equal is no sign; a name with blanks is another name.
        {"user.cat_power>=100", false},
        {"user.cat_power >99", false},
        {"usercounter.merges.extra=7", true},
    };
    for (const auto& [text, holds] : cases)
        EXPECT_EQ(Check(text), holds) << text;
}

TEST_F(Conditions, WhatCannotBeReadIsFalseBeforeItsInversion) {
    // Comparing with -1 tells "unreadable" from "zero": a figure read as 0 would be greater than
    // -1 and the term would hold. Here the term is false, and the inversion is applied after that.
    for (const char* term :
         {"stat.dead>-1", "user.luck>-1", "level.luck>-1", "level.camp=true", "user.luck=x"}) {
        EXPECT_FALSE(Check(term)) << term;
        EXPECT_TRUE(Check("!" + std::string(term))) << term;
    }
    // An unknown board figure reads as 0 even while there is no board, although stat.dead was
    // false a moment ago.
    EXPECT_TRUE(Check("stat.luck=0"));
    board.figures = BoardFigures{3, 20, 2, 5};
    EXPECT_TRUE(Check("stat.dead=3&&stat.alive=20&&stat.boundary_dead=2&&stat.empty=5"));
}

TEST_F(Conditions, LevelFiguresAreOfTheNamedLevelOrTheOpenOne) {
    EXPECT_TRUE(Check("level.count=2&&level.maxpoints=300&&level.maxstarcount=3&&level.mintime=40"));
    RewardOptions options;
    // Options without a key change nothing: the open level, level_1, is still the one asked about.
    EXPECT_TRUE(Check("level.count=2", &options));
    options.Key = "level_9"; // never played
    // A level without figures gives 0 for both names, even for the unknown `luck`, which is false
    // for the played level in the test above.
    EXPECT_TRUE(Check("level.count=0&&level.luck=0", &options));
}

TEST_F(Conditions, BadTextsAreTold) {
    // Either side of the sign may be missing, and all three texts give the same message, which
    // ends without the value.
    for (const char* text : {"user.cat_power<", ">5", "="})
        EXPECT_EQ(ErrorOf([&] { ConditionParser::Parse(text); }),
                  "[ConditionParser] Can't parse signed condition with value ")
            << text;
    // An unknown prepared condition holds and leaves a line in the log, the opposite of an unknown
    // figure.
    EXPECT_TRUE(Check("prep.is_moon"));
    EXPECT_TRUE(Logged("no prepared condition \"is_moon\""));
}

TEST_F(Conditions, ANamedConditionThatLeadsBackToItselfIsFalse) {
    // Asking a leads to b and from there back to a. The inner a counts as false and prep.is_camp
    // is false too, so the whole is false. The nameless row is the fourth line of the file, the
    // header being the first.
    Table("conditions", "name,condition\na,b\nb,a||prep.is_camp\n,x\na,b&&prep.is_level\n");
    EXPECT_FALSE(Check("a"));
    // The mark that detects the circle must be gone after the first question, or later ones would
    // go wrong.
    EXPECT_FALSE(Check("a")); // and can be asked again
    EXPECT_TRUE(Logged("condition a refers to itself"));
    EXPECT_TRUE(Logged("conditions.csv:4: Empty condition name"));
}

TEST_F(Conditions, CountersNameTheirList) {
    // What follows the second dot is dropped, so event.a.b gives a. An unknown list such as
    // `other` falls back to the user's counters.
    EXPECT_EQ(CounterParser::ParseArray("level.merges\nmerges\nevent.a.b\nother.x"),
              (std::vector<CounterData>{{CounterSource::LEVEL, "merges"},
                                        {CounterSource::USER, "merges"},
                                        {CounterSource::EVENT, "a"},
                                        {CounterSource::USER, "x"}}));
    EXPECT_EQ(CounterParser::Parse("-"), std::nullopt);
}

} // namespace
