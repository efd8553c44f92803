// A cell is edited where its table is made, and the table says the same afterwards.
#include "workbench/BoardSource.h"

#include "../engine/files/TestFolder.h"
#include "data/tables/CsvLoader.h"
#include "engine/files/Resources.h"
#include "engine/files/SafeFile.h"
#include "workbench/CellEditor.h"

namespace Purrfold {

namespace {
// Three tables of the same two by two cells, whose letters the legend explains. X starts at 1 and
// Y at 0 in the top row, so cell {1, 0} is the first letter of the first row.
constexpr const char* source = R"([level]
title = Cove
strength = 3

[legend]
state A = d8c5
a = yarn_1

[land]
| .. |
| .. |
[state]
| .A |
| 2. |
[things]
| a. |
| .. |
)";
} // namespace

TEST(BoardSource, FindsOrMakesTheLetterForACell) {
    // The cases cover a letter that is there already (d8c5 is A), new ones that must be added to
    // the legend (B and b), and a cell that is emptied to a blank.
    const struct {
        CellCoords cell;
        const char *words, *expected; // a line that is there afterwards
    } cases[] = {{{1, 0}, "sand-d9-yarn_1", "| 3A |"},
                 {{1, 0}, "sand-d9-yarn_1", "| ,. |"},
                 {{1, 1}, "grass-d8c5", "| A. |"},
                 {{1, 1}, "grass-d10-yarn_2-5", "state B = d10"},
                 {{1, 1}, "grass-d10-yarn_2-5", "b = yarn_2-5"},
                 {{1, 1}, "grass-ak2-key_1", "b = key_1 opens 2"},
                 {{2, 1}, "-", "| 2  |"}};
    for (const auto& [cell, words, expected] : cases) {
        // A fresh board for each case, or a letter added by one would be found by the next.
        BoardSource board(source);
        ASSERT_TRUE(board.SetCell(cell, words)) << words;
        // Line breaks around both texts make this match a complete line, the first and the last
        // included.
        EXPECT_NE(("\n" + board.Text()).find("\n" + std::string(expected) + "\n"), std::string::npos)
            << words << "\n"
            << board.Text();
    }
    BoardSource board(source);
    EXPECT_FALSE(board.SetCell({1, 0}, "lava-a"));
    EXPECT_FALSE(board.SetCell({4, 0}, "grass-a"));
    EXPECT_FALSE(board.SetCell({1, 2}, "grass-a-yarn_9"));
    // One board took all three refusals, so a trace of any of them would show here.
    EXPECT_EQ(board.Text(), source) << "a refusal leaves no trace";
}

TEST(LevelEditor, WritesOnlyWhereTablesAreMade) {
    GameContext context;
    const TestFolder folder;
    const auto table = *Service<Resources>().Find("Data\\Levels\\level_1\\grid", "csv");
    const auto copy = folder / "content/Data/Levels/level_1/grid.csv";
    ASSERT_TRUE(SafeFile(copy).Write(*SafeFile(table).Read()));
    // From here on the copy is found before the shipped table, so saving changes the test's folder
    // alone.
    Service<Resources>().AddFirst(folder / "content");
    const std::string before = *SafeFile(copy).Read(), old = LevelEditor::Copy("level_1", {5, 3});
    // There is no board to edit in that folder, so the save is refused and the table stays as it
    // was.
    EXPECT_FALSE(LevelEditor::Save("level_1", {5, 3}, "grass-a-yarn_2", folder / "nowhere"));
    EXPECT_EQ(*SafeFile(copy).Read(), before);

    const auto board = folder / "boards/level_1.txt";
    ASSERT_TRUE(SafeFile(board).Write(
        *SafeFile(std::filesystem::path(PURRFOLD_TABLE_SOURCES) / "boards/level_1.txt").Read()));
    EXPECT_FALSE(LevelEditor::Save("level_1", {5, 3}, "grass-a-no_such_thing", folder.path));
    EXPECT_FALSE(LevelEditor::Save("level_1", {50, 3}, "grass-a", folder.path));
    EXPECT_EQ(*SafeFile(copy).Read(), before);
    EXPECT_TRUE(LevelEditor::Save("level_1", {5, 3}, "grass-a-yarn_2", folder.path));
    EXPECT_EQ(LevelEditor::Copy("level_1", {5, 3}), "grass-a-yarn_2");
    // The edit went into the board's source, with a new letter in its legend, and the table
    // follows from that.
    EXPECT_NE(SafeFile(board).Read()->find("b = yarn_2"), std::string::npos);
    // Putting the old words back must give the same table byte for byte, so a save changes nothing
    // but the cell.
    ASSERT_TRUE(LevelEditor::Save("level_1", {5, 3}, old, folder.path));
    EXPECT_EQ(*SafeFile(copy).Read(), before) << "the table is written as its builder writes it";
}

} // namespace Purrfold
