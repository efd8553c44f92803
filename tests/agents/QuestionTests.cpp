// What cats ask themselves, one question after the other.
#include "agents/AgentsTest.h"

using namespace Purrfold;

namespace {

// A cat that does nothing but ask, and shows the answer.
struct AskingCat : AgentsTest {
    // Null until Ask has run, so Ask comes before Answer.
    Cat* cat = nullptr;

    void Ask(const std::string& question, const Rows& board) {
        // The behaviour is written before the world is settled and the cat added, so that it is
        // there when they look for it.
        std::filesystem::create_directories(folder.path / "Behaviors");
        // A loop: ask shows yes, or fails over to no, and after 0.1 seconds of waiting it asks
        // again. The clip is thus the latest answer.
        std::ofstream(folder.path / "Behaviors" / "cat.json") << R"({"start": "ask", "events": {}, "states": {
            "ask": {"do": [")" + question + R"(", {"SetCatAnimation": {"animation": "yes"}}],
                    "then": "wait", "else": "no"},
            "no": {"do": [{"SetCatAnimation": {"animation": "no"}}], "then": "wait"},
            "wait": {"do": [{"Wait": {"min": 0.1}}], "then": "ask"}}})";
        Settle(board);
        cat = &AddCat("tabby_1", {2, 1});
        Live(2.5);
    }
    std::string Answer() {
        // Long enough for another round, so that a change made just before shows in the clip.
        Live(0.3);
        return cat->Doing().clip;
    }
};

TEST_F(AskingCat, ItemsNearAreThoseThatNobodyCollects) {
    Ask("IsCollectableItemNear", {"a:bush . .", ". . ."});
    const ItemId bush = ItemAt({0, 0});
    EXPECT_EQ(Answer(), "yes");
    // A claim to merge leaves the bush collectable; only the claim to collect, below, changes the
    // answer.
    world->board.SetWorker(bush, ItemJob::Merge, 99);
    EXPECT_EQ(Answer(), "yes");
    world->board.SetWorker(bush, ItemJob::Collect, 99);
    EXPECT_EQ(Answer(), "no");
}

TEST_F(AskingCat, SitesNearAreAlsoThoseWhereOthersBuild) {
    Ask("IsBuildableItemNear", {"site_house . .", ". . ."});
    world->board.SetWorker(ItemAt({0, 0}), ItemJob::Build, 99);
    EXPECT_EQ(Answer(), "yes");
    world->items.Build(ItemAt({0, 0}));
    EXPECT_EQ(Answer(), "no");
}

TEST_F(AskingCat, ItsHouseIsTheOneThatItIsRegisteredIn) {
    Ask("DoesCatHasHouse", {"house_1 . .", ". . ."});
    EXPECT_EQ(Answer(), "no");
    // A house on the board isn't enough: the cat's own state has to name it.
    cat->state->SetCatHouseID(agents->houses.All().front().StateID());
    EXPECT_EQ(Answer(), "yes");
}

} // namespace
