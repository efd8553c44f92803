/*
 * Packs the player and the boards into one cloud save and puts such a package back in place of the
 * local saves. The fixture writes player and boards with the same step number, so OrbCount and
 * Time tell which save a piece comes from. Several tests take a package at step 1, save step 2
 * over it, call ReplaceSaves and look which number is left. The player has to be loaded again
 * after a successful replacement.
 */
#include "state/save/CloudPackage.h"

#include "StateTest.h"
#include "state/board/LevelJState.h"
#include "state/save/LevelPersistence.h"
#include "state/save/Saves.h"

namespace Purrfold {
namespace {

struct CloudPackageTest : StateTest {
    CloudPackageTest() {
        NewPlayer();
        StartSettings();
        for (const auto& [name, status] : {std::pair("level_2", LevelProgressStatus::FINISHED),
                                           std::pair("level_3", LevelProgressStatus::ACTIVE)}) {
            Player().Levels.Add(std::make_shared<LevelProgressState>(name));
            Player().GetLevelByName(name)->Status = status;
        }
        SaveAll(1);
    }
    // Returns void because ASSERT_TRUE leaves by a plain return, which a constructor does not
    // allow.
    void SaveAll(int step) {
        Player().SetOrbCount(step);
        for (const char* name : {"Camp", "Nursery", "level_2", "level_3"}) {
            const auto board = Board(name);
            board->State().Time = step;
            board->State().EverInitialized = false;
            // The state was written to directly, so the board is told of the change by hand before
            // saving.
            board->MarkChanged();
        }
        ASSERT_TRUE(PlayerPersistence::Instance().SaveAsync().Result());
    }
    static std::shared_ptr<LevelPersistence> Board(const char* name) {
        return LevelPersistence::GetInstanceAsync(name).Result();
    }
};

TEST_F(CloudPackageTest, HoldsThePlayerAndTheBoardsInUse) {
    const CloudSaveObject package = ConstructCloudSave();
    std::vector<std::string> names;
    for (const auto& [name, text] : package.jsonLevels)
        names.push_back(name);
    // level_2 is finished and stays out; level_3 is active and goes along with the two home
    // boards.
    EXPECT_EQ(names,
              (std::vector<std::string>{"level_Camp.json", "level_Nursery.json", "level_level_3.json"}));
    EXPECT_EQ(package.jsonPlayer.Key, "player.json");
    EXPECT_EQ(package.money.amounts.at(MoneyName::COINS), 50);

    CloudSaveObject sent;
    ASSERT_TRUE(FromJson(ToJson(package), sent));
    EXPECT_EQ(sent.jsonLevels, package.jsonLevels);
    EXPECT_EQ(sent.utcTime, package.utcTime);
}

TEST_F(CloudPackageTest, TakesThePlaceOfWhatIsSavedHere) {
    CloudSaveObject package = ConstructCloudSave();
    SaveAll(2);
    // Whoever still holds a board must see the packed state in it, not keep the old one.
    const auto camp = Board("Camp"); // somebody still holds it
    package.jsonLevels["../level_escaped.json"] = package.jsonLevels["player.json"] =
        package.jsonLevels["level_1\n- player.json"] = package.jsonLevels["last.save"] = "{}";
    ASSERT_TRUE(ReplaceSaves(package));
    // If the old player could still be saved, this 99 would overwrite the replaced file.
    Player().SetOrbCount(99);
    EXPECT_FALSE(PlayerPersistence::Instance().SaveAsync().Result()) << "the old player is over";
    PlayerPersistence::Instance().LoadAsync().Result();
    // The 1 also shows that the entry named player.json among the boards did not replace the
    // player.
    EXPECT_EQ(Player().OrbCount(), 1);
    EXPECT_EQ(camp->State().Time, 1);
    EXPECT_EQ(Board("level_3")->State().Time, 1);
    EXPECT_EQ(Board("level_2")->State().Time, 2) << "the package does not name it";
    EXPECT_FALSE(std::filesystem::exists(folder / "level_escaped.json"));
    EXPECT_TRUE(PlayerPersistence::Instance().SaveAsync().Result());
}

TEST_F(CloudPackageTest, AnotherDevicesIslandIsNotMixedWithThisOne) {
    CloudSaveObject package = ConstructCloudSave();
    package.deviceData.id = "another";
    SaveAll(2);
    ASSERT_TRUE(ReplaceSaves(package));
    PlayerPersistence::Instance().LoadAsync().Result();
    EXPECT_EQ(Board("level_3")->State().Time, 1);
    // On the same device a board outside the package stays; here, with another device's
    // identifier, it is removed.
    EXPECT_FALSE(LevelPersistence::IsSaveExists("level_2")) << "a board of the player that is no more";
}

TEST_F(CloudPackageTest, APlayerWhoseBoardsLeadElsewhereIsRefused) {
    CloudSaveObject package = ConstructCloudSave();
    // Searched with its quotes, so it is 9 characters long and only the whole name matches.
    const auto at = package.jsonPlayer.Value.find("\"level_3\"");
    ASSERT_NE(at, std::string::npos);
    package.jsonPlayer.Value.replace(at, 9, "\"../elsewhere\"");
    EXPECT_FALSE(ReplaceSaves(package));
    EXPECT_TRUE(PlayerPersistence::Instance().SaveAsync().Result()) << "the game goes on as it was";
}

TEST_F(CloudPackageTest, BelongsTogetherAlsoAfterABoardWasLeft) {
    Service<Saves>().Play(Board("Camp"));
    Player().SetOrbCount(2);
    Board("Camp")->State().Time = 2;
    // Leaving the board has to save it together with the player, or the package would join orbs of
    // one moment to a board of another.
    Service<Saves>().Play(nullptr);
    const CloudSaveObject package = ConstructCloudSave();
    PlayerJState player;
    LevelJState camp;
    ASSERT_TRUE(FromJson(package.jsonPlayer.Value, player));
    ASSERT_TRUE(FromJson(package.jsonLevels.at("level_Camp.json"), camp));
    EXPECT_EQ(player.OrbCount(), camp.Time);
}

TEST_F(CloudPackageTest, ABrokenPackageChangesNothing) {
    CloudSaveObject package = ConstructCloudSave();
    SaveAll(2);
    package.jsonLevels["level_level_3.json"].resize(100);
    // Cut to 100 characters, one board can no longer be read. The others are whole, yet none may
    // be replaced, so player and Camp stay at 2.
    EXPECT_FALSE(ReplaceSaves(package));
    PlayerPersistence::Instance().LoadAsync().Result();
    EXPECT_EQ(Player().OrbCount(), 2);
    EXPECT_EQ(Board("Camp")->State().Time, 2);
}

} // namespace
} // namespace Purrfold
