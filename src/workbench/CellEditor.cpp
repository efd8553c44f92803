/*
 * Lets a click on the level editor's board open a window for that cell and saves what is entered
 * there. CellPicker turns the click into a cell, SetArgs splits the cell's words over three
 * fields, and Written joins them again. Save checks the words against the game's own data, then
 * changes both the board's source and the table made from it. After that the board is loaded
 * again, so that it shows the new table.
 */
#include "workbench/CellEditor.h"

#include "board/GridCell.h"
#include "board/view/BoardSpace.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/TerrainLoader.h"
#include "data/tables/CsvLoader.h"
#include "engine/draw/WorldCamera.h"
#include "engine/files/Resources.h"
#include "engine/files/SafeFile.h"
#include "engine/input/Pointers.h"
#include "engine/scene/Stage.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/TextField.h"
#include "framework/windows/WindowManager.h"
#include "level/editor/LevelEditorBoard.h"
#include "workbench/BoardSource.h"

#include <fstream>

namespace Purrfold {

namespace {

constexpr const char* water = "water";
// The drop-down's choices in this order, so a chosen index is an index here. All but water must
// also be known to BoardSource, or saving fails.
constexpr const char* grounds[] = {water, "grass", "meadow", "sand", "stone", "snow", "dusk", "plum"};

std::string TableOf(const std::string& level) {
    return "Data\\Levels\\" + level + "\\grid";
}

// Water is let through before parsing. Other words must parse, name a known terrain and, where
// they name an item or a key item, one that exists.
Result<Done> Check(const std::string& words) {
    if (words == "-") return Done{};
    const auto cell = ParseGridCell(words);
    if (!cell) return Failure{cell.Reason()};
    if (!*cell || !TerrainLoader::Instance().Get((*cell)->Terrain))
        return Failure{"\"" + words + "\" is no cell"};
    for (const std::string& item : {(*cell)->Item, (*cell)->KeyItem})
        if (!item.empty() && !ItemLoader::Instance().Get(item))
            return Failure{"there is no item \"" + item + "\""};
    return Done{};
}

class CellPicker final : public Component, public IPointerClick, public WorldPicker {
public:
    // The registration is held by the component's life, so the picker leaves with its scene.
    void OnStarted() override { Life() += Service<Pointers>().AddPicker(*this); }
    // Gives its own object whatever the place, so the click comes to OnPointerClick, which works
    // out the cell.
    Object* PickObject(Vec2) override { return &Owner(); }
    void OnPointerClick(const Touch& touch) override {
        const auto* camera = OwnScene().FindComponent<WorldCamera>();
        const auto* board = EditorTileGrid::Find();
        if (!camera || !board || board->currentLevel.empty()) return;
        const CellCoords cell = CellAt(camera->ScreenToWorld(touch.position));
        // Empty words mean a click beside the board; water comes as "-" and does open the window.
        if (!LevelEditor::Copy(board->currentLevel, cell).empty())
            Service<IWindowManager>().Show<LevelEditor>({board->currentLevel, cell});
    }
};

} // namespace

std::string LevelEditor::Copy(const std::string& level, CellCoords cell) {
    const TextGrid grid = CsvLoader::LoadGrid(TableOf(level), 1);
    if (cell.X < 0 || cell.Y < 0 || cell.X >= grid.Width() || cell.Y >= grid.Height()) return {};
    // A blank cell within the table counts as water, which keeps it apart from the empty answer
    // for a place outside.
    return grid.At(cell.X, cell.Y).value_or("-");
}

Purrfold::Result<Done> LevelEditor::Save(const std::string& level, CellCoords cell,
                                         const std::string& words) {
    return Save(level, cell, words, PURRFOLD_TABLE_SOURCES);
}

Purrfold::Result<Done> LevelEditor::Save(const std::string& level, CellCoords cell, const std::string& words,
                                         const std::filesystem::path& sources) {
    // All that can be refused is refused before the first write: the words, a file that isn't
    // there, a cell or legend that BoardSource turns down.
    if (auto checked = Check(words); !checked) return checked;
    const SafeFile source(sources / "boards" / (level + ".txt"));
    const auto table = Service<Resources>().Find(TableOf(level), "csv");
    const auto text = source.Read();
    if (!text || !table) return Failure{"the tables of " + level + " are not made here"};
    BoardSource board(*text);
    if (auto set = board.SetCell(cell, words); !set) return set;
    TextGrid grid = CsvLoader::LoadGrid(TableOf(level), 1);
    grid.At(cell.X, cell.Y) = words;
    // The source goes first; if it can't be written, the table stays as it was and the two still
    // agree.
    if (auto written = source.Write(board.Text()); !written) return written;
    CsvLoader::SaveGrid(*table, grid);
    std::ofstream(*table, std::ios::app) << '\n'; // as make_tables.py ends it
    return Done{};
}

void LevelEditor::SetArgs(const Args& args) {
    _args = args;
    const std::string words = Copy(args.level, args.cell);
    // In "grass-d54-yarn_1" the dashes are at 5 and 9, which gives "grass", "d54" and "yarn_1". In
    // "grass-a" there is no second dash; the length for the state then comes out huge, and substr
    // stops at the end of the text.
    const auto first = words.find('-'), second = words.find('-', first + 1);
    const std::string land = words == "-" ? water : words.substr(0, first);
    auto& ground = Owner().NeedChild("Window/Body/Ground").Need<DropDown>();
    std::vector<DropDown::Option> options;
    for (const char* name : grounds)
        options.push_back({.text = name});
    ground.SetOptions(std::move(options));
    ground.SetChosen(int(std::ranges::find(grounds, land) - std::begin(grounds)));
    const auto write = [&](const char* field, std::string text) {
        Owner().NeedChild("Window/Body/" + std::string(field)).Need<TextField>().SetText(std::move(text));
    };
    // Water has no state, so "a" is filled in; choosing a ground is then enough to make a complete
    // cell.
    write("State", words == "-" ? "a" : words.substr(first + 1, second - first - 1));
    write("Thing", second == words.npos ? "" : words.substr(second + 1));
    SetText("Window/Title/Text",
            args.level + "  " + std::to_string(args.cell.X + 1) + "," + std::to_string(args.cell.Y + 1));
    OnClick("Window/Buttons/Write", [this] {
        const auto saved = Save(_args.level, _args.cell, Written());
        // The window stays open with the reason, and the fields keep what was typed.
        if (!saved) return SetText("Window/Body/Problem", saved.Reason());
        EditorTileGrid::Find()->ReloadLevel();
        Close();
    });
}

std::string LevelEditor::Written() const {
    const auto read = [&](const char* field) {
        return Owner().NeedChild("Window/Body/" + std::string(field)).Need<TextField>().Text();
    };
    const char* ground = grounds[Owner().NeedChild("Window/Body/Ground").Need<DropDown>().Chosen()];
    // This compares pointers, not letters. It works because the list holds `water` itself; the
    // word written out there might be another pointer.
    if (ground == water) return "-";
    const std::string thing = read("Thing");
    // State and thing are dropped for water above. An empty thing leaves its dash out too, as in
    // "grass-a".
    return std::string(ground) + "-" + read("State") + (thing.empty() ? "" : "-" + thing);
}

void EditCellsOfLevelEditor() {
    // The picker is added to the current scene, so this has to be called again for a new one.
    if (EditorTileGrid::Find()) Service<Stage>().Current().AddObject("Cells").Add<CellPicker>();
}

} // namespace Purrfold
