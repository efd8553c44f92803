/*
 * Checks which cats join a merge, what comes out of it, and how the search for neighbours treats
 * distance. MergeRow places cats in a line and asks FindPartners from the first; the tests pass
 * these ids on to Merge and count the cats in the save. The Searching tests need no board and work
 * on bare ids and positions.
 */
#include "AgentsTest.h"

#include "agents/CatMerging.h"
#include "agents/SearchingSystem.h"
#include "engine/time/BackgroundWorker.h"

namespace Purrfold {

namespace {

struct CatMergingTest : AgentsTest {
    // Cats stand in a row, so many hundredths of a cell apart.
    std::vector<std::int64_t> MergeRow(const std::vector<std::string>& names, float apart) {
        std::vector<Cat*> cats;
        for (const std::string& name : names) {
            cats.push_back(&AddCat(name, {0, 0}));
            // Seventy apart puts three cats at 0.5, 1.2 and 1.9.
            cats.back()->SetPlace({0.5f + apart / UNITS_PER_CELL * float(cats.size() - 1), 0.5f});
        }
        return CatMerging::FindPartners(*agents, *cats.front());
    }
    std::map<std::string, int> CountCats() const {
        std::map<std::string, int> counts;
        for (const auto& [id, cat] : save->State().Cats)
            ++counts[cat->Name];
        return counts;
    }
};

struct CatRow {
    std::vector<std::string> names;
    float apart;
    bool wantsFive;
    std::map<std::string, int> after;
};
// GoogleTest finds this function by its name and prints the row with it when a case fails.
void PrintTo(const CatRow& row, std::ostream* out) {
    for (const std::string& name : row.names)
        *out << name << " ";
    *out << row.apart << " apart" << (row.wantsFive ? ", fives" : "");
}
struct CatRowTest : CatMergingTest, testing::WithParamInterface<CatRow> {};

TEST_P(CatRowTest, MergesAsOneChain) {
    const CatRow& row = GetParam();
    Settle({". . . . . ."});
    SettingsPreset::GameSettings().preferCatFiveMerges = row.wantsFive;
    const auto partners = MergeRow(row.names, row.apart);
    CatMerging::Merge(*agents, partners, {1, 0});
    EXPECT_EQ(CountCats(), row.after);
}

const std::string one = "tabby_1", other = "calico_1", next = "tabby_2", top = "tabby_5";
// Seventy links neighbours and 75 does not. Three cats make one of the next level and five make
// two; with fives preferred, four stay unmerged and six leave one over. The calico breaks its row
// because the tabbies on either side of it are 140 apart. Three tabby_5 stay as they are.
INSTANTIATE_TEST_SUITE_P(Cats, CatRowTest,
                         testing::Values(CatRow{{one, one, one}, 70, false, {{next, 1}}},
                                         CatRow{{one, one, one}, 75, false, {{one, 3}}},
                                         CatRow{{one, one, one, one}, 70, false, {{one, 1}, {next, 1}}},
                                         CatRow{{one, one, one, one}, 70, true, {{one, 4}}},
                                         CatRow{
                                             {one, one, one, one, one, one}, 70, true, {{one, 1}, {next, 2}}},
                                         CatRow{{one, other, one, one}, 70, false, {{one, 3}, {other, 1}}},
                                         CatRow{{top, top, top}, 10, false, {{top, 3}}}));

// The partners are found first and one is removed afterwards, so Merge has to notice the gap and
// leave the other two untouched.
TEST_F(CatMergingTest, NothingHappensWhenOneLeavesOnTheWay) {
    Settle({". . ."});
    SettingsPreset::GameSettings().preferCatFiveMerges = false;
    const auto partners = MergeRow({one, one, one}, 10);
    agents->cats.RemoveCat(*agents->cats.Find(partners.back())->state);
    EXPECT_FALSE(CatMerging::Merge(*agents, partners, {0, 0}));
    EXPECT_EQ(CountCats(), (std::map<std::string, int>{{one, 2}}));
}

// From x 10, id 4 at 10.5 comes before id 2 at 95, and id 5 is left out on request. A negative
// coordinate rounds down to square -1 instead of sharing square 0. The quick search misses a
// neighbour 390 away even with a radius of 500, since it looks at nearby squares; the slow one
// finds it.
TEST(Searching, LooksAtNineSquaresOrAtAll) {
    const SearchingSystem::ObjectData from{1, {10, 0}};
    const SearchingSystem search({from, {2, {105, 0}}, {3, {210, 0}}, {4, {-0.5f, 0}}, {5, {10, 10.5f}}});
    EXPECT_EQ(SearchingSystem::GetQuadrantIndex({-0.5f, 0}), -1);
    EXPECT_EQ(search.FindClosestObjects(from, 100, {5}), (std::vector<std::int64_t>{4, 2}));
    EXPECT_EQ(search.FindClosestObject(from, 5), 0);
    const SearchingSystem::ObjectData far{3, {210, 0}};
    EXPECT_EQ(search.FindClosestObject(far, 500), 2);
    const SearchingSystem two({far, {9, {600, 0}}});
    EXPECT_EQ(two.FindClosestObject(far, 500), 0);
    EXPECT_EQ(two.FindClosestObjectSlow(far, 500), 9);
}

TEST(Searching, GoesOnBesideTheGame) {
    GameContext context;
    const SearchingSystem::ObjectData from{1, {10, 0}};
    const auto search = std::make_unique<SearchingSystem>(
        std::vector<SearchingSystem::ObjectData>{from, {2, {105, 0}}, {3, {50, 0}}, {4, {900, 0}}});
    auto near = search->FindClosestObjectsAsync(from, 100, {2});
    auto nearest = search->FindClosestObjectAsync(from, 100);
    auto anywhere = search->FindClosestObjectSlowAsync({4, {900, 0}}, 2000);
    // Finish lets the worker complete, but RunDue hands the results over, so near must still be
    // open in between.
    Service<BackgroundWorker>().Finish();
    EXPECT_FALSE(near.IsFinished()) << "answers come with the next frame";
    Service<Scheduler>().RunDue();
    EXPECT_EQ(near.Result(), std::vector<std::int64_t>{3});
    EXPECT_EQ(nearest.Result(), 3);
    EXPECT_EQ(anywhere.Result(), 2);
}

} // namespace

} // namespace Purrfold
