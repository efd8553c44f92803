/*
 * Repairs a saved camp: it moves an old grid to the new layout, puts special items on their cells,
 * clears counters of missing items and looks for lost cat houses. Registered items that lose their
 * cell gather in `_strays`. The order matters: special places are cells of the new layout, and the
 * search for houses must know the final cells, bubbles and strays.
 */
#include "board/CampRepairs.h"

#include "board/rewards/RewardWindows.h"
#include "data/catalogue/ItemLoader.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

void CampRepairs::Run(const TextGrid& table) {
    if (_saved.IsEmpty()) return;
    ConvertOldSave(table);
    const auto items = LoadCampItems();
    PutSpecialItemsInPlace(items);
    ResetCounters(items);
    FindLostCatHouses();
}

// False outside the grid, too, so callers need not check the bounds first.
bool CampRepairs::IsPlayed(CellCoords cell) const {
    const FieldState* ground = _saved.Find(cell.X, cell.Y);
    return ground && ground->Status() != FieldStatus::NONE;
}

bool CampRepairs::Contains(std::string_view name) const {
    return std::any_of(_saved.begin(), _saved.end(),
                       [&](const FieldState& cell) { return cell.Item() && cell.Item()->Name == name; });
}

// Only a registered item is kept as a stray; anything else goes with the cell.
void CampRepairs::Displace(CellCoords cell) {
    FieldState& ground = _saved.At(cell.X, cell.Y);
    if (const auto item = ground.Item(); item && item->IsRegistered()) _strays.push_back(item);
    ground.SetItem(nullptr);
}

// A camp from before its table was redrawn lacks the cell that the new one has here.
void CampRepairs::ConvertOldSave(const TextGrid& table) {
    constexpr CellCoords sign{25, 12};
    const bool isOld = _saved.Contains(sign.X, sign.Y) && !IsPlayed(sign);
    const auto known =
        sign.X < table.Width() && sign.Y < table.Height() ? table.At(sign.X, sign.Y) : std::nullopt;
    // The table must have ground here as well, or a camp that rightly lacks this cell would be
    // taken for an old one.
    if (!isOld || !known || known->empty() || *known == "-") return;
    LogInfo("[CampRepairs] an old camp moves to the new grid");

    constexpr int columns = 45, rows = 50;
    Matrix<FieldState> old(columns, rows);
    // Cells are copied in the order of storage, not by coordinates. At most 45 * 50 = 2250 fit;
    // registered items beyond them become strays.
    const int count = std::min(columns * rows, _saved.Width() * _saved.Height());
    std::copy_n(_saved.begin(), count, old.begin());
    for (auto beyond = _saved.begin() + count; beyond != _saved.end(); ++beyond)
        if (const auto item = beyond->Item(); item && item->IsRegistered()) _strays.push_back(item);
    const TextGrid places = CsvLoader::LoadOldToNewMap("Data\\camp_old_to_new");
    Matrix<FieldState> moved(table.Width(), table.Height());
    for (int x = 0; x < std::min(table.Width(), places.Width()); ++x)
        for (int y = 0; y < std::min(table.Height(), places.Height()); ++y) {
            // Each entry names the old row and column, counted from 1: "3x7" takes the old cell
            // (6, 2). A cell without a readable entry stays blank.
            int row = 0, column = 0;
            const auto& place = places.At(x, y);
            if (!place || std::sscanf(place->c_str(), "%dx%d", &row, &column) != 2) continue;
            // The old cell is left blank, so the loop below finds only what was not moved.
            if (FieldState* from = old.Find(column - 1, row - 1))
                moved.At(x, y) = std::exchange(*from, FieldState());
        }
    for (const FieldState& left : old)
        if (const auto item = left.Item(); item && item->IsRegistered()) _strays.push_back(item);
    _saved = std::move(moved);
    if (const auto& tell = Service<RewardWindows>().tellCampMoved) tell();
}

// What must stand on its own cell does so; another one that stood there comes back in a bubble.
void CampRepairs::PutSpecialItemsInPlace(const std::vector<CampItem>& items) {
    for (const auto& [name, at, counter] : items) {
        const ItemData* data = ItemLoader::Instance().Get(name);
        if (!data || !IsPlayed(at)) continue;
        const auto there = _saved.At(at.X, at.Y).Item();
        if (there && there->Name == name) continue;
        for (FieldState& cell : _saved)
            if (const auto item = cell.Item(); item && item->Name == name) {
                // Every earlier copy goes, with its record, from cells, bubbles and strays,
                // because a single new one is made below. The ID is set to 0 as it is handed over,
                // so the copy no longer counts as registered.
                if (item->IsRegistered()) _camp.Items.Remove(std::exchange(item->ID, 0));
                cell.SetItem(nullptr);
            }
        for (const auto& bubble : _camp.Bubbles)
            std::erase_if(bubble->Items, [&](const BubbleItemData& item) { return item.Name == name; });
        std::erase_if(_camp.Bubbles, [](const auto& bubble) { return bubble->Items.empty(); });
        // Another special item may just have pushed it aside.
        std::erase_if(_strays, [&](const auto& stray) {
            if (stray->Name != name) return false;
            _camp.Items.Remove(std::exchange(stray->ID, 0));
            return true;
        });
        // Clears the whole area the item will cover, as far as it lies in the grid: 2 by 2 at (5,
        // 5) reaches to (6, 6).
        for (int x = at.X; x < at.X + data->Width; ++x)
            for (int y = at.Y; y < at.Y + data->Height; ++y)
                if (_saved.Contains(x, y)) Displace({x, y});
        // Made from the catalogue's values; nothing of the earlier copy's state is carried over.
        auto item = std::make_shared<ItemState>(name, data->Durability, 0, data->HealthPower);
        StateFactory::RegisterState(item, _camp.Items);
        FieldState& cell = _saved.At(at.X, at.Y);
        cell.SetItem(std::move(item));
        cell.Changed = true;
    }
}

// Only the cells are searched: an item that waits in a bubble or among the strays counts as
// missing, and its counter goes to 0.
void CampRepairs::ResetCounters(const std::vector<CampItem>& items) const {
    for (const auto& [name, at, counter] : items)
        if (!counter.empty() && !Contains(name) && Player().Counters.GetCounterValue(counter) > 0)
            Player().Counters.SetValue(counter, 0);
}

// A house in which cats live is somewhere; when it has lost its place it comes back with them.
void CampRepairs::FindLostCatHouses() {
    // Collects the IDs of all items that have a place: on a cell, in a bubble or already among the
    // strays.
    std::set<std::int64_t> placed;
    for (const FieldState& cell : _saved)
        placed.insert(cell.ItemID());
    for (const auto& bubble : _camp.Bubbles)
        for (const BubbleItemData& item : bubble->Items)
            placed.insert(item.ItemId);
    for (const auto& stray : _strays)
        placed.insert(stray->ID);
    for (const auto& [id, item] : _camp.Items) {
        // Two numbers are at work: the house number links an item to its cats, the item's ID tells
        // whether it has a place. Item 12 with house 3 becomes a stray when a cat lives in house 3
        // and 12 was not collected above. House number 0 means none.
        const std::int64_t house = item->CatHouseID();
        const bool isLivedIn =
            house != 0 && std::any_of(_camp.Cats.begin(), _camp.Cats.end(),
                                      [&](const auto& cat) { return cat.second->CatHouseID() == house; });
        if (isLivedIn && !placed.contains(id)) _strays.push_back(item);
    }
}

} // namespace Purrfold
