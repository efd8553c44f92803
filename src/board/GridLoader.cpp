#include "board/GridLoader.h"

#include "board/CampRepairs.h"
#include "board/GridCell.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/LevelLoader.h"
#include "data/catalogue/TerrainLoader.h"
#include "data/tables/CsvLoader.h"
#include "engine/base/Log.h"

namespace Purrfold {

namespace {

std::string PlaceName(CellCoords cell) { // as the table counts
    return "(" + std::to_string(cell.X + 1) + "," + std::to_string(cell.Y + 1) + ")";
}

// Grey land that asks for no healing. Nobody has played there: the first heal would have woken it.
bool IsTableFault(const FieldState& saved) {
    return saved.Status() == FieldStatus::DEAD && saved.DeadMax == 0 && !saved.Released;
}

class GridLoading {
public:
    GridLoading(const std::string& levelName, LevelJState& state)
        : _levelName(levelName)
        , _state(state)
        , _table(CsvLoader::LoadGrid("Data\\Levels\\" + levelName + "\\grid", 1)) {}

    LoadedGrid Run() {
        const CellCoords shift = TakeSavedCells();
        Matrix<FieldState> cells(_table.Width(), _table.Height());
        for (int y = 0; y < _table.Height(); ++y)
            for (int x = 0; x < _table.Width(); ++x)
                cells.At(x, y) = MakeCell({x, y}, {x + shift.X, y + shift.Y});
        _state.FieldMatrix = std::move(cells);
        _loaded.Terrains = std::move(_terrains);
        return std::move(_loaded);
    }

private:
    // How far the saved cells lie from the table's.
    CellCoords TakeSavedCells() {
        _terrains.resize(std::size_t(_table.Width()) * std::size_t(_table.Height()));
        _saved = std::move(_state.FieldMatrix);
        if (_levelName == "Camp") CampRepairs(_state, _saved, _loaded.Strays).Run(_table);
        if (_saved.Width() == _table.Width() && _saved.Height() == _table.Height()) return {};
        // Cells that the new table has no place for are gone, but not what lay on them. Without the level's
        // word on how to resize it, it is another board altogether.
        const LevelData& level = *LevelLoader::Instance().Get(_levelName);
        const CellCoords shift = level.ResizeCoords;
        const auto isIn = [](int place, int size) { return place >= 0 && place < size; };
        for (int x = 0; x < _saved.Width(); ++x)
            for (int y = 0; y < _saved.Height(); ++y)
                if (!level.NeedResize || !isIn(x - shift.X, _table.Width()) ||
                    !isIn(y - shift.Y, _table.Height()))
                    KeepItem({x, y});
        if (level.NeedResize) return shift;
        _saved = {};
        return {};
    }
    // What the player could use stays his, wherever it lay.
    void KeepItem(CellCoords saved) {
        const FieldState& cell = _saved.At(saved.X, saved.Y);
        const auto item = cell.Item();
        if (!item || !item->IsRegistered()) return;
        if (cell.Released || WasInTheOpen(saved))
            _loaded.Strays.push_back(item);
        else
            _state.Items.Remove(std::exchange(item->ID, 0));
    }

    // Whether all ground below the saved item is alive and uncovered; below nothing, the cell itself.
    bool WasInTheOpen(CellCoords at) const {
        const auto item = _saved.At(at.X, at.Y).Item();
        const ItemData* data = item ? item->GetProto() : nullptr;
        for (int x = 0; x < (data ? data->Width : 1); ++x)
            for (int y = 0; y < (data ? data->Height : 1); ++y)
                if (const FieldState* under = _saved.Find(at.X + x, at.Y + y);
                    !under || !under->IsAliveAndNotCloud())
                    return false;
        return true;
    }

    FieldState MakeCell(CellCoords place, CellCoords savedPlace) {
        const FieldState* saved = _saved.Find(savedPlace.X, savedPlace.Y);
        const auto& text = _table.At(place.X, place.Y);
        const auto read = ParseGridCell(text ? std::string_view(*text) : std::string_view());
        if (!read)
            LogError("ParseFieldValue Error. String: " + *text + " Coords: " + std::to_string(place.X + 1) +
                     "," + std::to_string(place.Y + 1) + " Error: " + read.Reason());
        const bool isPlayed =
            saved && saved->Changed && saved->Status() != FieldStatus::NONE && !IsTableFault(*saved);
        if (!read || !*read || !TerrainLoader::Instance().Get((*read)->Terrain)) {
            if (read && *read)
                LogError("Unknown terrain " + *text + " of grid cell " + PlaceName(place) + ".");
            if (isPlayed) KeepItem(savedPlace);
            return {};
        }
        const GridCell& table = **read;
        _terrains[std::size_t(place.X * _table.Height() + place.Y)] = table.Terrain;

        FieldState cell = isPlayed ? *saved : FieldState(table.Setup);
        if (cell.CheckFlag(FieldStatus::CLOUD) && HasAll(table.Setup.Status, FieldStatus::CLOUD)) {
            // Those cells of a closed cloud that hold something count as changed: it would open in pieces.
            cell.CloudPower = table.Setup.CloudPower;
            cell.Preset = table.Setup.Preset;
            cell.KeyCloudGroup = table.Setup.KeyCloudGroup;
        }
        cell.ItemReserve = nullptr; // from an earlier visit in this run
        cell.SetField({}, place);
        // Saves from before cells remembered it: what lives in the open was set free.
        if (isPlayed && WasInTheOpen(savedPlace)) cell.Released = true;
        if (table.Setup.Preset > 0 && cell.IsRevealed() && cell.IsDead() && !cell.Released)
            _loaded.BoughtGrey.push_back(place);
        const bool isPlayersOwn = isPlayed && (cell.Released || cell.CheckFlag(FieldStatus::ALIVE));
        if (!isPlayersOwn) AddContents(cell, table, place);
        if (cell.ItemID() != 0 && !cell.Item()) cell.SetItem(nullptr);
        if (const auto item = cell.Item(); item && !item->GetProto()) {
            LogWarning("Missing item: " + item->Name);
            if (item->IsRegistered()) _loaded.Strays.push_back(item);
            cell.SetItem(nullptr);
        }
        return cell;
    }

    void AddContents(FieldState& cell, const GridCell& table, CellCoords place) {
        if (!table.KeyItem.empty()) cell.SetKeyItem(table.KeyItem, table.KeyGroup);
        if (table.Item.empty() || (cell.Item() && cell.Item()->Name == table.Item)) return;
        const ItemData* data = ItemLoader::Instance().Get(table.Item);
        if (!data) {
            LogWarning("Wrong item " + table.Item + " on grid cell " + PlaceName(place));
            return;
        }
        auto item =
            std::make_shared<ItemState>(data->Name, data->Durability, table.Amount, data->HealthPower);
        // Below dead land it has no identifier yet, and is read from the table until it is set free.
        if (cell.CheckFlag(FieldStatus::ALIVE)) StateFactory::RegisterState(item, _state.Items);
        cell.SetItem(std::move(item));
    }

    const std::string& _levelName;
    LevelJState& _state;
    const TextGrid _table;
    Matrix<FieldState> _saved;
    std::vector<std::string> _terrains;
    LoadedGrid _loaded;
};

} // namespace

LoadedGrid LoadGrid(const std::string& levelName, LevelJState& state) {
    return GridLoading(levelName, state).Run();
}

} // namespace Purrfold
