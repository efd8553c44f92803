/*
 * Feeds single table cells to the parsers and compares the values they return. What recurs is the
 * treatment of cells with no content: a dash, an empty text and a missing cell can give the
 * caller's default, a zero or an exception, depending on the parser. The parsers are called
 * directly and need no table file, so the cases are independent of each other.
 */
#include "data/DataTest.h"

#include "data/formats/CellParsers.h"
#include "data/formats/EnumParser.h"
#include "data/formats/MergeResultData.h"
#include "data/formats/MoneyName.h"
#include "data/formats/RewardData.h"
#include "data/formats/TextTemplate.h"

using namespace Purrfold;

namespace {

struct Cells : DataTest {};

TEST_F(Cells, Numbers) {
    EXPECT_EQ(IntegerParser::Parse("-", 7), 7);
    EXPECT_EQ(IntegerParser::Parse("", 7), 7);
    // A missing cell gives 0 and not the default of 7, unlike an empty one or a dash.
    EXPECT_EQ(IntegerParser::Parse(std::nullopt, 7), 0);
    EXPECT_EQ(IntegerParser::Parse(" +12 ", 7), 12);
    // The eleven nines do not fit an `int` and are refused rather than cut; the same digits pass
    // as a long below.
    for (const char* wrong : {"1.5", "x", "99999999999", "+-3", "1 2"})
        EXPECT_THROW(IntegerParser::Parse(wrong, 0), std::invalid_argument) << wrong;
    EXPECT_EQ(LongParser::Parse("99999999999", 0), 99999999999);
    EXPECT_EQ(FloatParser::Parse("2,5", 0), 2.5f);
    EXPECT_EQ(DoubleParser::Parse("-1e2", 0), -100);
    EXPECT_THROW(DecimalParser::Parse("1e2", 0), std::invalid_argument);
    EXPECT_THROW(FloatParser::Parse("nan", 0), std::invalid_argument);
    // Floats are stricter than integers here: a missing cell throws instead of giving 0.
    EXPECT_THROW(FloatParser::Parse(std::nullopt, 0), std::invalid_argument);
    // The dash keeps its place as 0 while the blank line vanishes, so four lines give three
    // numbers. The comma belongs to 2,5 and separates nothing.
    EXPECT_EQ(FloatParser::ParseArray("1\r\n-\n\n2,5"), (std::vector<float>{1, 0, 2.5f}));
}

TEST_F(Cells, Ranges) {
    // A reversed range is kept as written, 5 to 3, so whoever uses it has to check the order.
    // Three numbers are no range and give the default at both ends.
    const std::pair<const char*, IntRange> cases[] = {
        {"3-5", {3, 5}}, {"4", {4, 4}}, {"-", {1, 1}}, {"5-3", {5, 3}}, {"1-2-3", {1, 1}}};
    for (const auto& [text, range] : cases)
        EXPECT_EQ(IntegerParser::ParseRange(text, 1), range) << text;
    EXPECT_THROW(IntegerParser::ParseRange("5-", 1), std::invalid_argument);
    // The open end takes the default, 1, where the integer parser throws.
    EXPECT_EQ(FloatParser::ParseRange("5-", 1), FloatRange(5, 1));
}

TEST_F(Cells, WordsAndColours) {
    for (const char* yes : {"ENABLE", "On", "1", " true "})
        EXPECT_TRUE(BoolParser::Parse(yes, false)) << yes;
    // A number other than 1 is false, even though the default here is true.
    for (const char* no : {"False", "no", "2"})
        EXPECT_FALSE(BoolParser::Parse(no, true)) << no;
    EXPECT_TRUE(BoolParser::Parse("", true));
    EXPECT_EQ(EnumParser::Parse("gems", MoneyName::COINS), MoneyName::GEMS);
    EXPECT_EQ(EnumParser::Parse("-", MoneyName::COINS), MoneyName::COINS);
    EXPECT_THROW(EnumParser::Parse("rubies", MoneyName::COINS), std::invalid_argument);
    EXPECT_EQ(StringParser::ParseColor("#F00"), Color(1, 0, 0, 1));
    // Eight digits put the opacity last: 00 red, FF green, 00 blue, 00 opacity. Five digits, as
    // below, give transparent black instead of an exception.
    EXPECT_EQ(StringParser::ParseColor("#00FF0000"), Color(0, 1, 0, 0));
    EXPECT_EQ(StringParser::ParseColor("#12345"), Color(0, 0, 0, 0));
    EXPECT_EQ(VideoPlacementParser::Parse(" Video_Chest_2 ", "none"), "video_chest_2");
    EXPECT_EQ(VideoPlacementParser::Parse("video", "none"), "none");
}

TEST_F(Cells, Lists) {
    // Either order of the two line-break characters counts as one break, and blank lines leave no
    // empty entries.
    EXPECT_EQ(StringParser::ParseArray("a\r\nb\n\rc\n\nd"), (std::vector<std::string>{"a", "b", "c", "d"}));
    EXPECT_TRUE(StringParser::ParseArray("-").empty());
    // Unlike `ParseArray`, this parser takes a dash as an ordinary entry.
    EXPECT_EQ(ListParser::Parse("-"), std::vector<std::string>{"-"});
    EXPECT_EQ(StringParser::ParseStringToInt("a:1\nb", 9), (std::map<std::string, int>{{"a", 1}, {"b", 9}}));
    // A repeated key throws; neither value silently wins.
    EXPECT_THROW(StringParser::ParseStringToInt("a:1\na:2", 9), std::invalid_argument);
    EXPECT_EQ(StringParser::ParseIntToString("5:x\n6"), (std::map<int, std::string>{{5, "x"}, {6, ""}}));
}

TEST_F(Cells, Dates) {
    EXPECT_EQ(DateTimeParser::Parse("5.3.2024").UnixSeconds(), 1709596800);
    // Several layouts may be offered. 18:30:05 adds 64800 + 1800 + 5 = 66605 seconds to the
    // midnight of the first case.
    EXPECT_EQ(DateTimeParser::Parse("18:30:05 05.03.2024", {DateTimeParser::TimeAndDay, DateTimeParser::Day}),
              ServerTime::FromUnixSeconds(1709596800 + 18 * 3600 + 30 * 60 + 5));
    EXPECT_TRUE(DateTimeParser::Parse("").IsNever());
    for (const char* wrong : {"31.2.2024", "5.3.24", "5.3.2024 ", "2024-03-05", "x"})
        EXPECT_THROW(DateTimeParser::Parse(wrong), std::invalid_argument) << wrong;
    // Adding days must not turn "never" into a real, if distant, moment.
    EXPECT_TRUE(ServerTime::Never().PlusDays(30).IsNever());
}

TEST_F(Cells, AnEmptyChanceIsAHundredForMergeResultsAndZeroForPools) {
    const auto table = MergeResultParser::Parse("a\nb:50\nc:-:3");
    EXPECT_EQ(table->List, (std::vector<MergeResultData::Item>{{"a", 100, 0}, {"b", 50, 0}, {"c", 100, 3}}));
    EXPECT_EQ(MergeResultParser::Parse("-"), nullptr);
    // The line with a lone dash is dropped, which leaves two pools. In the last one 5 is the
    // chance, 2 the weight, and the rest a condition that does not hold here.
    const auto pools = MultiStuffParser::ParseArray("x:-\n-\ny:5:2:prep.is_camp");
    ASSERT_EQ(pools.size(), 2u);
    EXPECT_EQ(pools[0].Chance, 0);
    EXPECT_EQ(pools[1].Weight, 2);
    EXPECT_FALSE(Holds(pools[1].Conditions));
}

TEST_F(Cells, TemplatesFillWhatTheyKnow) {
    EXPECT_EQ(TextTemplate::Tpl("{a} of {b}, {a}! {} {c d}", {{"a", "3"}}), "3 of {b}, 3! {} {c d}");
    // Filled in one pass: the {inner} that came with the value of {outer} is left as it is, so
    // values cannot pull in other values.
    EXPECT_EQ(TextTemplate::Tpl("{outer} {inner}", {{"outer", "<{inner}>"}, {"inner", "x"}}), "<x> x");
    EXPECT_EQ(TextTemplate::Tpl("{имя}, 안녕 {이름}", {{"имя", "Мурка"}, {"이름", "나비"}}),
              "Мурка, 안녕 나비");
}

} // namespace
