// Helpers merge for the player as long as there are carrots.
#include "agents/AgentsTest.h"

using namespace Purrfold;

namespace {

struct Helpers : AgentsTest {
    std::shared_ptr<AutomergerState> AddBunny(AutomergerStatus status) {
        const auto* type = Service<IAutomergerTypeSettingsProvider>().GetSetting("bunny");
        return agents->automergers.AddAutomerger(*type, status, {2.5f, 1.5f});
    }
};

// One carrot pays for one merge: of five flower_1 three become a flower_2 and two are left. There
// are three yarns as well, but the player has one of them selected, and they stay as they are. By
// then stamina and carrots are both at zero and the bunny sleeps.
TEST_F(Helpers, EatMergeLearnAndFallAsleepWithoutCarrots) {
    Settle({"flower_1 . . flower_1", ". . . .", "flower_1 yarn_1 yarn_1 yarn_1", "flower_1 flower_1 . ."});
    player.Money->SetMoneyValue(MoneyName::CARROTS, 1);
    const ItemId lookedAt = ItemAt({1, 2});
    world->selection.Select(lookedAt);
    const auto bunny = AddBunny(AutomergerStatus::ACTIVE);
    ASSERT_TRUE(LiveUntil([&] { return bunny->IsSleeping(); }));
    EXPECT_EQ(world->selection.Item(), lookedAt) << "the player still looks at the yarn";
    EXPECT_EQ(CountItems(), (std::map<std::string, int>{{"flower_1", 2}, {"flower_2", 1}, {"yarn_1", 3}}));
    EXPECT_EQ(bunny->Experience(), 1);
    EXPECT_EQ(bunny->Stamina, 0);
    EXPECT_EQ(player.Money->GetMoneyValue(MoneyName::CARROTS), 0);
    // An item still claimed for a merge would refuse to be touched, so this finds claims left
    // behind after the bunny fell asleep.
    for (const BoardItem* item : world->board.Items())
        EXPECT_TRUE(item->CanInteract()) << item->Name();
}

// The helper's merge is reported once under each of the two quest aims, while no MERGE event is
// sent and the session's merge counts stay empty.
TEST_F(Helpers, TheirMergesCountForQuestsButNotAsThePlayers) {
    Settle({"flower_1 . flower_1 . flower_1", ". . . . ."});
    player.Money->SetMoneyValue(MoneyName::CARROTS, 1);
    const auto bunny = AddBunny(AutomergerStatus::ACTIVE);
    ASSERT_TRUE(LiveUntil([&] { return bunny->Experience() == 1; }));
    for (const char* aim : {"merge", "merge_tag"})
        EXPECT_EQ(std::ranges::count(reports.aims, aim), 1) << aim;
    for (const std::string& event : reports.events)
        EXPECT_FALSE(event.starts_with("MERGE")) << event;
    EXPECT_TRUE(Service<SessionCounts>().Merge.empty());
}

// From x 2.5 the flowers at 0.5, 3.5 and 5.5 are 2, 1 and 3 away along the row, so the bunny walks
// to the last and the result appears at the first. The selected flower at 3 is used up by the
// merge, which leaves nothing selected.
TEST_F(Helpers, GoToTheFarthestItemAndMergeAtTheOtherEnd) {
    Settle({"flower_1 . . flower_1 . flower_1", ". . . . . ."});
    player.Money->SetMoneyValue(MoneyName::CARROTS, 1);
    const auto bunny = AddBunny(AutomergerStatus::ACTIVE);
    world->selection.Select(ItemAt({3, 0}));
    ASSERT_TRUE(LiveUntil([&] { return bunny->Experience() == 1; }));
    EXPECT_NEAR(bunny->Position.X, 5.5f, 0.5f);
    ASSERT_TRUE(world->board.ItemAt({0, 0}));
    EXPECT_EQ(world->board.ItemAt({0, 0})->Name(), "flower_2");
    EXPECT_EQ(world->selection.Item(), ItemId::None);
}

TEST_F(Helpers, LetGoOfTheirItemsWhenTheyAreTold) {
    Settle({"flower_1 . . flower_1", ". . . flower_1"});
    player.Money->SetMoneyValue(MoneyName::CARROTS, 5);
    const auto bunny = AddBunny(AutomergerStatus::ACTIVE);
    // Waits until the flower is claimed, as there is nothing to let go of before that.
    ASSERT_TRUE(LiveUntil([&] { return !world->board.ItemAt({0, 0})->CanInteract(); }));
    agents->automergers.DeactivateAutomerger(*bunny);
    Live(0.2);
    EXPECT_TRUE(world->board.ItemAt({0, 0})->CanInteract());
    EXPECT_TRUE(bunny->IsSleeping());
    EXPECT_TRUE(agents->automergers.ActivateAutomerger(*bunny));
    EXPECT_TRUE(LiveUntil([&] { return bunny->Experience() == 1; }));
}

// 5000 already reaches the last level, so the two higher values after it bring no further
// celebration.
TEST_F(Helpers, TheLastLevelIsCelebratedOnce) {
    Settle({". . ."});
    const auto bunny = AddBunny(AutomergerStatus::SLEEP);
    int celebrations = 0;
    const Connection party = agents->automergers.LevelReached.Connect([&](const auto&) { ++celebrations; });
    bunny->SetExperience(5000);
    EXPECT_EQ(bunny->GetNextLevelData(), nullptr);
    bunny->SetExperience(10000);
    bunny->SetExperience(10001);
    EXPECT_EQ(celebrations, 1);
}

// Two bunnies with 5 and 9 go into the save; loading keeps the one with 9 and logs the removal of
// the other.
TEST_F(Helpers, OneOfEachTypeStaysTheMostLearned) {
    Settle({". . ."});
    AddBunny(AutomergerStatus::SLEEP)->SetExperience(5);
    AddBunny(AutomergerStatus::SLEEP)->SetExperience(9);
    Reload();
    ASSERT_EQ(agents->automergers.All().size(), 1u);
    EXPECT_EQ(agents->automergers.GetAutomergerByType("bunny")->Experience(), 9);
    EXPECT_TRUE(Logged("Remove Automerger of type bunny with exp 5"));
}

} // namespace
