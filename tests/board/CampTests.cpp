// What is put right in a camp that was saved long ago.
#include "board/BoardTest.h"

#include "data/catalogue/ItemLoader.h"

namespace Purrfold {

namespace {

// Checks what opening a saved camp repairs when its state no longer fits the tables or itself.
// Reopen changes the live state, saves it and builds the World anew, so the repairs run inside
// Open and a test can look at the board straight afterwards. The level is named in the constructor
// because the first Play already needs it.
struct CampTest : BoardTest {
    CampTest() { level = "Camp"; }
    // Saved, changed behind its back, and opened again.
    template <class Change> void Reopen(Change change) {
        change(save->State());
        SaveAndReload();
    }
};

TEST_F(CampTest, AnItemThatBelongsToItsCellReturnsThereAndTheOtherComesInABubble) {
    Play({"yarn_2 . . a:burrow"});
    Drag({0, 0}, {1, 0});
    Drag({3, 0}, {2, 0});
    // Columns and rows count from 1 here: "2,1" is the cell {1, 0}, where the yarn now lies, so
    // the burrow must push it out. Column 9 is beyond this board of four cells.
    Table("camp_items", "item,column,row,counter\nburrow,2,1,burrows\nhouse_1,9,1,houses\n");
    player.Counters.SetValue("burrows", 1);
    player.Counters.SetValue("houses", 1);
    Reopen([](LevelJState&) {});
    EXPECT_EQ(Picture(), Rows{". burrow . ."});
    EXPECT_EQ(CountItems(), (std::map<std::string, int>{{"burrow", 1}, {"yarn_2", 1}}));
    EXPECT_EQ(player.Counters.GetCounterValue("burrows"), 1);
    EXPECT_EQ(player.Counters.GetCounterValue("houses"), 0) << "there is none on the board";
}

TEST_F(CampTest, AHouseIsFoundAgainWhenCatsLiveInIt) {
    Play({"house_1 house_1"});
    Reopen([&](LevelJState& camp) {
        // Both houses lose their item, but only the first has a cat that holds its ID, so one
        // house is expected back and not two.
        for (const int x : {0, 1}) {
            const auto house = std::make_shared<CatHouseState>();
            StateFactory::RegisterState(house, camp.CatHouses);
            FieldState& cell = camp.FieldMatrix.At(x, 0);
            cell.Item()->SetCatHouse(house);
            cell.SetItem(nullptr); // lost
            if (x == 1) continue;
            auto cat = std::make_shared<CatState>("tabby_1", "Mia", CatStatus::SLEEP, 0, BoardPosition());
            StateFactory::RegisterState(cat, camp.Cats);
            cat->SetCatHouseID(house->ID);
        }
    });
    EXPECT_EQ(CountItems()["house_1"], 1);
}

TEST_F(CampTest, ACampFromBeforeTheNewGridMovesThereWithAllThatItHolds) {
    constexpr int columns = 27, rows = 90; // more cells than old camps had
    const auto land = [&](const char* sign) {
        Rows grid;
        for (int y = 0; y < rows; ++y) {
            std::string row;
            // The two grids differ in this single cell: the camp is saved without ground there,
            // and the grid drawn later has it.
            for (int x = 0; x < columns; ++x)
                row += (x > 0 ? " " : "") + std::string(x == 25 && y == 12 ? sign : ".");
            grid.push_back(row);
        }
        return grid;
    };
    Play(land("-")); // the new grid has ground there
    const std::pair<const char*, CellCoords> items[] = {
        {"yarn_2", {0, 0}}, {"wood_1", {0, 1}}, {"fruit_1", {columns - 1, rows - 1}}};
    for (const auto& [name, cell] : items)
        world->board.Place(Board::NewItem(*ItemLoader::Instance().Get(name)), cell);
    Draw(land("."));
    std::string places;
    // Each entry stands at a new cell and names the old one, counted from 1: the cell {3, 2} takes
    // what lay at {0, 0}. The others name {8, 8}, which is empty, so the wood and the fruit have
    // no new cell and must still turn up in the count.
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x)
            places += std::string(x == 3 && y == 2 ? "1x1" : "9x9") + (x + 1 < columns ? "," : "\n");
    Table("camp_old_to_new", places);
    bool isTold = false;
    // Set before Reopen, since the move is told while the camp opens.
    Service<RewardWindows>().tellCampMoved = [&] { isTold = true; };
    Reopen([](LevelJState&) {});
    EXPECT_TRUE(isTold);
    ASSERT_TRUE(world->board.ItemAt({3, 2}));
    EXPECT_EQ(world->board.ItemAt({3, 2})->Name(), "yarn_2");
    EXPECT_EQ(CountItems(), (std::map<std::string, int>{{"fruit_1", 1}, {"wood_1", 1}, {"yarn_2", 1}}));
    isTold = false;
    SaveAndReload();
    EXPECT_FALSE(isTold) << "once is enough";
}

} // namespace

} // namespace Purrfold
