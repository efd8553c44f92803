/*
 * Turns a saved board into a flat list of sprites and draws that list, scaled to fit the part's
 * area. AddLand puts down the ground and measures the living land, then AddThings lays items and
 * clouds over it; the order of these calls is the order of painting. Paint only reads the list and
 * the measured rectangle. The pieces point at sprites that belong to others, which have to outlive
 * them.
 */
#include "cloud/save/IslandPicture.h"

#include "board/GridCell.h"
#include "board/view/BoardSpace.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/TerrainLoader.h"
#include "data/tables/CsvLoader.h"
#include "engine/draw/WorldView.h"
#include "state/board/LevelJState.h"

namespace Purrfold {

namespace {

// The saves don't tell what the ground is.
class Terrains {
public:
    explicit Terrains(const std::string& boardName)
        : _table(CsvLoader::LoadGrid("Data\\Levels\\" + boardName + "\\grid", 1)) {}

    // Gives grass for a cell beyond the table, for an empty or unreadable one, and for a terrain
    // that the loader doesn't know. It expects x and y from 0 upwards, as ForEachCell gives them.
    std::string At(int x, int y) const {
        constexpr const char* plain = "grass";
        if (x >= _table.Width() || y >= _table.Height() || !_table.At(x, y)) return plain;
        const auto cell = ParseGridCell(*_table.At(x, y));
        return cell && *cell && TerrainLoader::Instance().Get((*cell)->Terrain) ? (*cell)->Terrain : plain;
    }

private:
    // The call inside decltype is never run; it only names the type that LoadGrid returns.
    decltype(CsvLoader::LoadGrid("", 1)) _table;
};

template <class Do> void ForEachCell(const LevelJState& board, Do act) {
    const auto& cells = board.FieldMatrix;
    for (int y = 0; y < cells.Height(); ++y)
        for (int x = 0; x < cells.Width(); ++x)
            if (const FieldState& cell = cells.At(x, y); cell.Status() != FieldStatus::NONE)
                act(cell, CellCoords{x, y});
}

} // namespace

void IslandPicture::Show(const std::string& boardName, const LevelJState& board) {
    _pieces.clear();
    // Without living land this stays an empty rectangle; the margin in Paint then still keeps the
    // scale finite.
    _shown = {};
    AddLand(board, boardName);
    AddThings(board);
}

void IslandPicture::ShowFirstShore() {
    _pieces = {{&Service<Sprites>().Get("map_round_sand"), {}, 2}};
    _shown = {-0.5f, -0.5f, 1, 1};
}

void IslandPicture::AddLand(const LevelJState& board, const std::string& boardName) {
    const Terrains terrains(boardName);
    // Each pair is looked up once for its key, such as "grass" or "grass_dead".
    std::map<std::string, std::array<const Sprite*, 2>> planes;
    bool isFirst = true;
    ForEachCell(board, [&](const FieldState& cell, CellCoords at) {
        if (!cell.IsRevealed()) return;
        const std::string terrain = terrains.At(at.X, at.Y);
        const TerrainData* kind = TerrainLoader::Instance().Get(terrain);
        const auto* names = !kind ? nullptr : cell.IsDead() ? &kind->DeadTemplates : &kind->Templates;
        if (!names || !*names) return;
        auto& pair = planes[terrain + (cell.IsDead() ? "_dead" : "")];
        if (!pair[0])
            pair = {&Service<Sprites>().Get((*names)->planeEven),
                    &Service<Sprites>().Get((*names)->planeOdd)};
        const Vec2 place = PlaceOf(at);
        // Makes a chequered ground: the cell 2, 3 has the sum 5 and gets the odd plane, its
        // neighbour 2, 4 the even one.
        _pieces.push_back({pair[std::size_t(at.X + at.Y) % 2], place});
        // Dead land is drawn but not measured, so the picture is centred on the living part.
        if (cell.IsDead()) return;
        const Rect ground{place.x - 0.5f, place.y - 0.5f, 1, 1};
        // The first cell replaces the empty rectangle, which would otherwise pull the origin in.
        // Places (4, 2) and (6, 3) then give a rectangle from (3.5, 1.5) to (6.5, 3.5), 3 by 2.
        if (std::exchange(isFirst, false)) _shown = ground;
        const Vec2 low{std::min(_shown.x, ground.x), std::min(_shown.y, ground.y)};
        const Vec2 high{std::max(_shown.x + _shown.width, ground.x + 1),
                        std::max(_shown.y + _shown.height, ground.y + 1)};
        _shown = {low.x, low.y, high.x - low.x, high.y - low.y};
    });
}

void IslandPicture::AddThings(const LevelJState& board) {
    const Sprite& cloud = Service<Sprites>().Get("cloud");
    ForEachCell(board, [&](const FieldState& cell, CellCoords at) {
        // Only the cloud is shown here, so the picture doesn't give away what lies under it.
        if (!cell.IsRevealed()) {
            _pieces.push_back({&cloud, PlaceOf(at)});
            return;
        }
        const auto* item = board.Items.Find(cell.ItemID());
        const ItemData* data = item ? ItemLoader::Instance().Get((*item)->Name) : nullptr;
        const Sprite* sprite = data ? data->Image.GetSprite() : nullptr;
        if (!sprite) return;
        const Color shade = cell.IsDead() ? Color{0.6f, 0.58f, 0.66f, 1} : Color{};
        _pieces.push_back({sprite, PlaceOf(at, data->Width, data->Height), 1, shade});
    });
}

void IslandPicture::Paint(Brush& brush, const Transform& toFrame) {
    const Rect area = OwnArea().Local();
    if (_pieces.empty() || !BoundsOf(area, toFrame).Overlaps(brush.clip)) return;
    constexpr float margin = 5; // cells: some of what is still to be healed
    // The tighter side decides. An area of 300 by 300 and land of 10 by 5 give 300 / 15 = 20 and
    // 300 / 10 = 30, so a cell becomes 20 wide.
    const float scale =
        std::min(area.width / (_shown.width + margin), area.height / (_shown.height + margin));
    const Transform toArea = Transform::Make(area.Center() - _shown.Center() * scale, 0, {scale, scale});
    brush.painter.PushClip(BoundsOf(area, toFrame));
    // Half the area in cells, and two more for sprites whose middle lies outside but which reach
    // in. An area 300 wide at 20 a cell gives 7.5 + 2 = 9.5.
    const Vec2 reach = Vec2{area.width, area.height} / (2 * scale) + Vec2{2, 2};
    for (const Piece& piece : _pieces) {
        const Vec2 away = piece.place - _shown.Center();
        if (std::abs(away.x) > reach.x || std::abs(away.y) > reach.y) continue;
        brush.painter.Draw(*piece.sprite,
                           toFrame * toArea * Transform::Make(piece.place, 0, {piece.scale, piece.scale}),
                           piece.tint * brush.tint, brush.ink);
    }
    brush.painter.PopClip();
}

} // namespace Purrfold
