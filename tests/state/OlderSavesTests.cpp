/*
 * Checks that saves in an older form, the .dat files, are taken over into the present state. The
 * fixture prepares caps and settings and writes an old player and an old board; the tests load
 * through PlayerPersistence and LevelPersistence, some after replacing a file. They cover the move
 * from nested objects to identifiers, the precedence of newer files, a replaceable reader for
 * other formats, and the fall back to a new game. The player is loaded before a board is asked
 * for.
 */
#include "StateTest.h"
#include "state/board/LevelJState.h"
#include "state/save/LevelPersistence.h"
#include "state/save/OlderSaves.h"

namespace Purrfold {
namespace {

struct OlderSavesTest : StateTest {
    OlderSavesTest() {
        MaxMoney::Instance().InitBaseValues();
        StartSettings();
        std::filesystem::create_directories(folder / "Save");
        Write("player.dat", R"({"Money":{"_storage":{"COINS":300},"MaxMoney":{"COINS":1000}},"UniqCounter":40,
            "Levels":[{"Name":"level_1","Status":2},{"Name":"level_2","Status":0}]})");
        // An object carries a $id, and a later mention of it is a $ref: the house inside yarn_2
        // holds tabby_1, and the forgotten items are yarn_1 and yarn_4. The last cell is dead
        // (Status 2, DeadCount 1), so yarn_4 must vanish from both the items and the forgotten
        // ones.
        Write("level_level_2.dat", R"({"Cats":[{"$id":1,"Name":"tabby_1"},{"Name":"tabby_2"}],"Points":7,
            "FieldMatrix":[
              [{"Status":1,"Changed":true,"Item":{"$id":2,"Name":"yarn_1"}},
               {"Status":1,"Changed":true,"Item":{"Name":"yarn_3"}}],
              [{"Status":1,"Changed":true,"Item":{"Name":"yarn_2","CatHouse":{"StartSleepTime":5,"Cats":[{"$ref":1}]}}},
               {"Status":2,"DeadCount":1,"Changed":true,"Item":{"$id":3,"Name":"yarn_4"}}]],
            "ForgottenItems":[{"$ref":2},{"$ref":3}]})");
    }
    void Write(const char* name, std::string_view text) const {
        std::ofstream(folder / "Save" / name) << text;
    }
};

TEST_F(OlderSavesTest, ThePlayerAndHisBoardsAreTakenOverOnce) {
    PlayerPersistence::Instance().LoadAsync().Result();
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::COINS), 300);
    EXPECT_EQ(Player().GetLevelByName("level_1")->Status, LevelProgressStatus::FINISHED);
    EXPECT_EQ(Player().GetLevelByName("level_2")->Status, LevelProgressStatus::ACTIVE)
        << "left in the middle";

    auto board = LevelPersistence::GetInstanceAsync("level_2").Result();
    const LevelJState& state = board->State();
    EXPECT_EQ(state.Points(), 7);
    std::string names;
    // The old file nests yarn_1 and yarn_3 in its first list, yet the items come out with the
    // second index moving slowest: [0][0], [1][0], [0][1].
    for (const auto& [id, item] : state.Items)
        names += item->Name + " ";
    EXPECT_EQ(names, "yarn_1 yarn_2 yarn_3 ") << "row by row; nothing lies on dead land";
    const auto first = (*state.Items.begin()).first;
    EXPECT_EQ(state.FieldMatrix.At(0, 0).ItemID(), first);
    EXPECT_EQ(state.ForgottenItems, std::vector<std::int64_t>{first});
    ASSERT_EQ(state.Cats.Count(), 2u);
    ASSERT_EQ(state.CatHouses.Count(), 1u);
    EXPECT_EQ((*state.Cats.begin()).second->CatHouseID(), (*state.CatHouses.begin()).first);

    board->State().SetPoints(8);
    ASSERT_TRUE(board->SaveAsync().Result());
    // The board is let go before it is asked for again, so that the 8 has to come from the save
    // and not from this object.
    board = nullptr;
    EXPECT_EQ(LevelPersistence::GetInstanceAsync("level_2").Result()->State().Points(), 8)
        << "the newer file";
    EXPECT_TRUE(std::filesystem::exists(folder / "Save/level_level_2.dat"));
}

TEST_F(OlderSavesTest, AnItemOnSeveralCellsStaysOne) {
    Write("level_level_2.dat",
          R"({"FieldMatrix":[[{"Status":1,"Changed":true,"Item":{"$id":1,"Name":"yarn_1"}},
        {"Status":1,"Changed":true,"Item":{"$ref":1}}]]})");
    PlayerPersistence::Instance().LoadAsync().Result();
    const auto board = LevelPersistence::GetInstanceAsync("level_2").Result();
    EXPECT_EQ(board->State().Items.Count(), 1u);
    EXPECT_EQ(board->State().FieldMatrix.At(0, 1).ItemID(), board->State().FieldMatrix.At(0, 0).ItemID());
}

TEST_F(OlderSavesTest, TheyHelpWhereNothingNewerCanBeRead) {
    Write("player.json", "{");
    Write("level_level_2.json", "{");
    PlayerPersistence::Instance().LoadAsync().Result();
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::COINS), 300);
    EXPECT_EQ(LevelPersistence::GetInstanceAsync("level_2").Result()->State().Points(), 7);
}

// The length is given because the text holds null bytes; without it the string would end at the
// first and be empty. Six bytes and the six letters make 12.
const std::string binary("\0\1\0\0\0\xFF"
                         "player",
                         12);

TEST_F(OlderSavesTest, AFormThatNobodyReadsIsReported) {
    Write("player.dat", binary);
    PlayerPersistence::Instance().LoadAsync().Result();
    // Fifty coins are those of a new game; the unreadable file stays where it is.
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::COINS), 50);
    EXPECT_TRUE(Logged("player.dat"));
    EXPECT_EQ(std::ranges::count(reports.events, "[error]playerLoad"), 1);
    EXPECT_TRUE(std::filesystem::exists(folder / "Save/player.dat"));
}

TEST_F(OlderSavesTest, AnotherFormNeedsOnlyItsReader) {
    Write("player.dat", binary);
    struct BinaryReader final : OlderSaveReader {
        Result<JsonValue> Read(const std::string& bytes) const override {
            return bytes.ends_with("player") ? JsonValue::Parse(R"({"Money":{"_storage":{"COINS":7}}})")
                                             : Failure{"no player"};
        }
    };
    // Has to be bound before the load, which asks the context for its reader.
    context.Bind<OlderSaveReader>(std::make_unique<BinaryReader>());
    PlayerPersistence::Instance().LoadAsync().Result();
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::COINS), 7);
}

TEST_F(OlderSavesTest, OneThatMakesNoSenseIsANewGame) {
    Write("player.dat", "[1]");
    Write("level_level_2.dat", R"({"FieldMatrix":5})");
    PlayerPersistence::Instance().LoadAsync().Result();
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::COINS), 50);
    EXPECT_EQ(LevelPersistence::GetInstanceAsync("level_2").Result()->State().Items.Count(), 0u);
    EXPECT_TRUE(Logged("player.dat"));
}

} // namespace
} // namespace Purrfold
