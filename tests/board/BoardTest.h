// Plays on small boards that the test draws, with the real tables for everything else.
//
//     Play({"yarn_1 yarn_1 .",     // an item on living ground, free ground
//           "yarn_1 d2     -"});   // dead land, no ground; "d2:yarn_1" is an item on it
//     Drag({0, 1}, {1, 0});
#pragma once

#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "data/settings/ShopItemSettings.h"
#include "engine/base/Random.h"
#include "engine/testing/GameContent.h"
#include "state/StateTest.h"
#include "state/debts/Debts.h"
#include "state/save/LevelPersistence.h"
#include "state/settings/SettingsPreset.h"

#include <sstream>

namespace Purrfold {

using Rows = std::vector<std::string>;

// Lets a test write a board as rows of words, play on it through a real World and read it back in
// nearly the same words. Draw turns the rows into the level's grid table; Open then loads the
// save, points Location at it and builds the World on top. Drag acts through the hand, and what
// the board reports gathers in `events` for Seen. Close takes everything down in the opposite
// order, which also lets SaveAndReload start again from the save alone.
struct BoardTest : StateTest {
    PlayerJState& player = NewPlayer();
    // Names the grid table and the save and picks the scene, so it must be set before Play.
    std::string level = "level_2";
    std::shared_ptr<LevelPersistence> save;
    std::unique_ptr<World> world;
    BoardEvents events; // of the latest acts
    Connection listening2;

    BoardTest() {
        BindWorld(context);
        // A fixed seed makes random choices repeat from run to run.
        Service<Random>().Seed(11);
    }
    ~BoardTest() override { Close(); }

    void Play(const Rows& rows) {
        Draw(rows);
        Open();
    }
    // Columns and rows are numbered from 1, and the header is as wide as the first row. {"yarn_1
    // .", "- d2"} becomes the lines ",1,2", "1,grass-a-yarn_1,grass-a" and "2,-,grass-d2".
    void Draw(const Rows& rows) const {
        std::string table;
        for (std::size_t y = 0; y < rows.size(); ++y) {
            std::istringstream row(rows[y]);
            std::string cell, header;
            table += std::to_string(y + 1);
            for (int x = 1; row >> cell; ++x) {
                header += "," + std::to_string(x);
                table += "," + AsTableCell(cell);
            }
            table += "\n";
            if (y == 0) table = header + "\n" + table;
        }
        Table("Levels/" + level + "/grid", table);
    }
    void Open() {
        if (!context.Find<IShopItemSettingsProvider>()) StartSettings();
        auto loading = LevelPersistence::GetInstanceAsync(level);
        save = loading.Result();
        auto& location = Service<Location>();
        location.SetLevel(level);
        location.Scene = level == "Camp" ? SceneKind::Camp : SceneKind::Level;
        // A plain pointer into what `save` owns; Close must clear it before it lets the save go.
        location.LevelState = &save->State();
        world = std::make_unique<World>();
        world->StartLevel();
        SettleDebts();
        // Connected last, so what happens while the level starts and debts are settled does not
        // reach `events`.
        listening2 = world->board.Happened.Connect(
            [this](const BoardEvents& more) { events.insert(events.end(), more.begin(), more.end()); });
    }
    void Close() {
        world.reset();
        Service<Location>().LevelState = nullptr;
        save.reset();
    }
    // The game ends right now; what was saved is what there is.
    void SaveAndReload() {
        ASSERT_TRUE(save->SaveAsync().Result());
        Close();
        Open();
    }

    ItemId ItemAt(CellCoords cell) const {
        const BoardItem* item = world->board.ItemAt(cell);
        return item ? item->Id : ItemId::None;
    }
    Refusal Drag(CellCoords from, CellCoords to) {
        // Seen then tells of this drag alone, even when the lift is refused.
        events.clear();
        if (const Refusal refusal = world->hand.Lift(ItemAt(from)); refusal != Refusal::None) return refusal;
        world->hand.Over(to);
        return world->hand.Drop(to);
    }
    // The board as `Play` draws it.
    Rows Picture() const {
        Rows rows;
        for (int y = 0; y < world->board.RowCount(); ++y) {
            std::string row;
            for (int x = 0; x < world->board.ColumnCount(); ++x)
                row += (x > 0 ? " " : "") + Describe({x, y});
            rows.push_back(row);
        }
        return rows;
    }
    // On the board and in bubbles.
    std::map<std::string, int> CountItems() const {
        std::map<std::string, int> counts;
        for (const BoardItem* item : world->board.Items())
            ++counts[item->Name()];
        // Bubbles are read from the level's state, and each item inside one counts by itself.
        for (const auto& bubble : save->State().Bubbles)
            for (const BubbleItemData& item : bubble->Items)
                ++counts[item.Name];
        return counts;
    }
    template <class Event> std::vector<Event> Seen() const {
        std::vector<Event> seen;
        for (const BoardEvent& event : events)
            if (const auto* one = std::get_if<Event>(&event)) seen.push_back(*one);
        return seen;
    }
    int Heard(std::string_view aim) const { return int(std::ranges::count(reports.aims, aim)); }

    // Changes one field of an item's row, for this test.
    void EditItem(const std::string& name, const std::string& from, const std::string& to) const {
        // A table edited before is edited further, so several calls in one test add up.
        const auto edited = folder / "Data" / "items.csv";
        std::ifstream in(exists(edited) ? edited : GameContent() / "Data/items.csv", std::ios::binary);
        std::string text(std::istreambuf_iterator<char>(in), {});
        // The line break and the comma keep "yarn_1" from matching "yarn_10". The first `from`
        // after the row's start is replaced, the name included, so it must be text that stands in
        // this row and is distinct enough to hit the right field.
        const auto row = text.find("\n" + name + ","), field = text.find(from, row);
        ASSERT_NE(field, text.npos);
        Table("items", text.replace(field, from.size(), to));
    }

private:
    static std::string AsTableCell(const std::string& cell) {
        if (cell == "-") return "-";
        if (cell == ".") return "grass-a";
        // Looked for before the underscore, as "d2:yarn_1" has both. An item without an underscore
        // needs the colon form: "a:burrow" gives "grass-a-burrow", while "burrow" alone would be
        // taken for a state of the ground.
        if (const auto colon = cell.find(':'); colon != cell.npos)
            return "grass-" + cell.substr(0, colon) + "-" + cell.substr(colon + 1);
        return cell.find('_') == cell.npos ? "grass-" + cell : "grass-a-" + cell;
    }
    std::string Describe(CellCoords cell) const {
        const FieldState* ground = world->board.Find(cell);
        if (!ground) return "-";
        const BoardItem* item = world->board.ItemAt(cell);
        std::string flags;
        if (ground->CheckFlag(FieldStatus::DEAD)) flags += "d" + std::to_string(ground->DeadCount());
        if (ground->CheckFlag(FieldStatus::SUPER_DEAD)) flags += "s";
        if (!ground->IsRevealed()) flags += "c" + std::to_string(ground->CloudPower);
        const std::string name = item ? item->Name() : "";
        // Flags and name are joined by a colon, as in "d2:yarn_1"; living ground has no flag, so
        // "a:burrow" reads back as "burrow".
        return flags.empty() ? name.empty() ? "." : name : name.empty() ? flags : flags + ":" + name;
    }
};

} // namespace Purrfold
