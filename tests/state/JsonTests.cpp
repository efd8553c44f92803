/*
 * Checks how records turn into JSON text and back. Paw and Cat name their members in a Fields
 * template that serves both ToJson and FromJson, so one list fixes the names, the order and the
 * defaults. The tests send a Cat round the full trip, then feed it missing members, unknown keys,
 * numbers out of range and values of the wrong kind. A GameContext is set up first in every test.
 */
#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "state/save/Json.h"

using namespace Purrfold;

namespace {

enum class Mood { Calm, Wild };
// Must stay in Mood's namespace, where argument-dependent lookup finds it; the unnamed parameter
// only picks the enum. The names serve as map keys, as in Days, while Temper is written as its
// number, 1.
constexpr auto EnumNames(Mood) {
    return std::to_array<EnumName<Mood>>({{"Calm", Mood::Calm}, {"Wild", Mood::Wild}});
}

struct Paw {
    int Claws = 5;
    bool operator==(const Paw&) const = default;
    template <class A> void Fields(A& a) { a("Claws", Claws, 4); }
};

struct Cat {
    std::string Name;
    Mood Temper = Mood::Calm;
    float Weight = 0;
    std::int64_t Id = 0;
    UtcDate Born;
    std::optional<Paw> Extra;
    std::vector<Paw> Paws;
    std::map<Mood, int> Days;
    EntityDictionary<std::int64_t, std::shared_ptr<Paw>> ById;
    EntityList<std::string> Toys;
    Matrix<int> Map;
    int Lives = 9;
    template <class A> void Fields(A& a) {
        a("Name", Name);
        a("Temper", Temper);
        a("Weight", Weight);
        a("Id", Id);
        a("Born", Born);
        a("Extra", Extra);
        a("Paws", Paws);
        a("Days", Days);
        a("ById", ById);
        a("Toys", Toys);
        a("Map", Map);
        // The 7 is used when the member is absent or null; it differs from the initializer 9, so a
        // test can tell which one was taken.
        a("Lives", Lives, 7);
    }
};

TEST(JsonTest, ARecordHasOneFormBothWays) {
    GameContext context;
    Cat cat;
    cat.Name = "M\"inka\n\u00e9";
    cat.Temper = Mood::Wild;
    cat.Weight = 4.1f;
    cat.Id = 9007199254740993; // more than a double holds
    cat.Born = ServerTime{1777631400500};
    cat.Paws = {{5}, {6}};
    cat.Days = {{Mood::Wild, 3}};
    cat.ById.Silent().Set(17, std::make_shared<Paw>(Paw{1}));
    cat.Toys.Silent() = {"yarn"};
    cat.Map = Matrix<int>(2, 3);
    cat.Map.At(1, 0) = 8;
    const std::string text = ToJson(cat);
    EXPECT_EQ(text,
              "{\"Name\":\"M\\\"inka\\n\u00e9\",\"Temper\":1,\"Weight\":4.1,\"Id\":9007199254740993,"
              "\"Born\":\"2026-05-01T10:30:00.5Z\",\"Extra\":null,\"Paws\":[{\"Claws\":5},{\"Claws\":6}],"
              "\"Days\":{\"Wild\":3},\"ById\":{\"17\":{\"Claws\":1}},\"Toys\":[\"yarn\"],"
              "\"Map\":[[0,0,0],[8,0,0]],\"Lives\":9}");
    Cat back;
    ASSERT_TRUE(FromJson(text, back));
    EXPECT_EQ(ToJson(back), text);
}

TEST(JsonTest, AbsentAndNullMembersTakeTheirDefaults) {
    GameContext context;
    Cat cat;
    cat.Id = 5;
    // Reading replaces the whole record: the Id of 5 set before is not in the text and falls back
    // to 0.
    ASSERT_TRUE(FromJson(R"({"Lives":null,"Extra":{},"Unknown":[1]})", cat));
    EXPECT_EQ(cat.Lives, 7);
    EXPECT_EQ(cat.Id, 0);
    EXPECT_EQ(cat.Extra->Claws, 4);
    EXPECT_EQ(cat.Born.unixMilliseconds, UtcDate::Earliest);
}

TEST(JsonTest, AKeyThatOnlyALaterGameKnowsIsLeftOut) {
    GameContext context;
    Service<LogHub>().SetConsole(false);
    Cat cat;
    ASSERT_TRUE(FromJson(R"({"Days":{"Sleepy":1,"Wild":3},"ById":{"17":{},"x":{}}})", cat));
    EXPECT_EQ(cat.Days, (std::map<Mood, int>{{Mood::Wild, 3}}));
    EXPECT_EQ(cat.ById.Count(), 1u);
}

TEST(JsonTest, ANumberOutOfRangeBecomesTheLargest) {
    GameContext context;
    Cat cat;
    // Too large a number is clamped, not refused, and the bound depends on the type: 2147483648
    // becomes 1073741823 in Lives, while an enum goes to the limit of int itself.
    ASSERT_TRUE(FromJson(R"({"Lives":2147483648,"Id":1e30,"Weight":1e300,"Temper":-99999999999})", cat));
    EXPECT_EQ(cat.Lives, std::numeric_limits<int>::max() / 2) << "with room to count on";
    EXPECT_EQ(cat.Id, std::numeric_limits<std::int64_t>::max() / 1000);
    EXPECT_EQ(cat.Weight, 1e9f);
    EXPECT_EQ(int(cat.Temper), std::numeric_limits<int>::min());
    ASSERT_TRUE(FromJson(R"({"Lives":18446744073709551615,"Lives":-3.9})", cat)) << "the last one counts";
    EXPECT_EQ(cat.Lives, -3);
}

TEST(JsonTest, AWrongKindIsAFailureWithItsReason) {
    GameContext context;
    Cat cat;
    EXPECT_FALSE(FromJson(R"({"Name":)", cat));
    EXPECT_FALSE(FromJson(R"({"Lives":"nine"})", cat));
    EXPECT_FALSE(FromJson(R"({"Map":[[1],[2,3]]})", cat));
    EXPECT_FALSE(FromJson(R"({"Born":"yesterday"})", cat));
    EXPECT_FALSE(FromJson("[]", cat));
}

} // namespace
