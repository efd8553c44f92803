/*
 * Paints the land of the board, its edges, borders, plants and fences, with short effects for
 * cells that wake or dip. Build gathers the still pictures into _pieces, layer by layer, and Paint
 * uses that list until it is stale. What changes by the frame stays out of it: plants, dips and
 * waking cells are decided on while painting. A waking cell counts as dead in the list until its
 * effect is over.
 */
#include "board/view/GroundView.h"

#include "board/DeadLand.h"
#include "board/view/BoardSpace.h"
#include "board/view/Scenery.h"
#include "data/catalogue/TerrainLoader.h"
#include "engine/draw/Painter.h"
#include "engine/motion/Ease.h"
#include "engine/time/Clocks.h"

namespace Purrfold {

namespace {
constexpr float wakingTime = 0.45f;
constexpr float dippingTime = 0.32f;
constexpr Vec2 seam{0.012f, 0.012f}; // borders reach a little into the ground that they belong to
// The fences below and the sides and borders of Parts use this same order, so an index means the
// same side in all of them.
constexpr CellCoords sides[4]{{0, -1}, {1, 0}, {0, 1}, {-1, 0}}; // top, right, bottom, left
// The order is the order of painting. Layers up to Edges are built only for cells that touch
// water, so a new one must go on the right side of Edges.
enum Layer { Shallows, Walls, DeadEdges, Edges, Planes, Borders, Growth, Thorns, Fences, LayerCount };

constexpr std::string_view fences[4]{"fence_top", "fence_right", "fence_bottom", "fence_left"};

bool IsClosed(const FieldState& ground) {
    return !ground.IsRevealed() || ground.CheckFlag(FieldStatus::BLOCKED);
}

CellCoords operator+(CellCoords a, CellCoords b) {
    return {a.X + b.X, a.Y + b.Y};
}

// Where two kinds of living ground meet, the greener one leans over the other.
bool GrowsOver(std::string_view a, std::string_view b) {
    // Grass leans over sand, as it comes first. A name that isn't listed counts as last, and two
    // equal names give false, so there is no border between them.
    constexpr std::string_view greenest[]{"dusk", "plum", "grass", "meadow", "sand", "stone", "snow"};
    return std::ranges::find(greenest, a) < std::ranges::find(greenest, b);
}

// Harder land is darker. The pictures show the lightest grade.
Color TintOf(const FieldState& ground) {
    const DiedLandData* grade = DiedLandLoader::Instance().Get(DeadLand::GradeOf(ground));
    if (!grade) return {};
    constexpr float lightest = 0.82f;
    // A brightness of 0.41 gives half the light; from 0.82 on the picture keeps its full light.
    const float light = std::min(1.f, grade->DeadTerrainBrightness / lightest);
    const Color& colour = grade->DeadColor; // the more of it, the less transparent it is
    return Color{light, light, light} * Lerp({}, colour.WithAlpha(1), colour.a);
}
} // namespace

void GroundView::Show(const Board& board) {
    _board = &board;
    ForEachShoreThing(board, [this](const Sprite& sprite, CellCoords water) { Add(&sprite, water); });
    // Add always writes to _pieces, so the shore is gathered there and then moved aside. Build
    // starts from this copy each time and needn't work it out again.
    _shore = std::exchange(_pieces, {});
    _landingPlace = LandingPlace(board);
    SetSorting(SortingLayer("Default"), 0);
}

namespace {
const Sprite* PictureOf(const std::string& name) {
    return name.empty() ? nullptr : &Service<Sprites>().Get(name);
}
} // namespace

GroundView::Parts GroundView::Load(const std::optional<TerrainTemplates>& names) {
    // Without templates all pictures are null, and Add passes over those.
    if (!names) return {};
    return {
        {PictureOf(names->planeEven), PictureOf(names->planeOdd)},
        {PictureOf(names->top), PictureOf(names->right), PictureOf(names->bottom), PictureOf(names->left)},
        {PictureOf(names->topBorder), PictureOf(names->rightBorder), PictureOf(names->bottomBorder),
         PictureOf(names->leftBorder)},
        PictureOf(names->wall)};
}

const GroundView::Terrain& GroundView::TerrainOf(CellCoords cell) {
    const std::string& name = _board->TerrainName(cell);
    const auto found = _terrains.find(name);
    if (found != _terrains.end()) return found->second;
    const TerrainData* data = _board->Terrain(cell);
    // Remembers an empty terrain under this name, so that the next call finds it at once.
    if (!data) return _terrains[name];
    // BuildLayer holds one of these references while it asks for the neighbours' terrains, so the
    // container must not move its values when it grows.
    return _terrains[name] = {data->Group, Load(data->Templates), Load(data->DeadTemplates)};
}

bool GroundView::IsShownDead(CellCoords cell) const {
    // The board may call a cell living while its effect still waits or runs. It has to look dead
    // until then, or the new ground would show too early.
    return _board->At(cell).IsDead() ||
           std::ranges::any_of(_waking, [&](const Waking& waking) { return waking.cell == cell; });
}

// Deep below the clouds nothing has to be painted.
bool GroundView::IsHidden(CellCoords cell) const {
    // Looks at the cell and its eight neighbours. One that is revealed, or that isn't on the
    // board, is enough to have the cell painted.
    for (int x = -1; x <= 1; ++x)
        for (int y = -1; y <= 1; ++y) {
            const FieldState* near = _board->Find(cell + CellCoords{x, y});
            if (!near || near->IsRevealed()) return false;
        }
    return true;
}

void GroundView::Add(const Sprite* sprite, CellCoords cell, Color tint, Vec2 shift) {
    if (sprite) _pieces.push_back({sprite, PlaceOf(cell) + shift, tint});
}

void GroundView::Build() {
    _isStale = false;
    // The shore comes first and so lies under all the land.
    _pieces = _shore;
    _growths.clear();
    for (int layer = 0; layer < LayerCount; ++layer)
        BuildLayer(layer);
    // Added after all layers, so that the jetty lies over the land.
    if (!IsHidden(_landingPlace)) Add(&Service<Sprites>().Get("decor_jetty"), _landingPlace, {}, {0, -1.38f});
}

// Within a layer from the front row to the back, so that land covers the walls behind it.
void GroundView::BuildLayer(int layer) {
    const auto& cells = _board->Cells();
    for (auto at = cells.rbegin(); at != cells.rend(); ++at) {
        const CellCoords cell = *at;
        if (IsHidden(cell)) continue;
        bool isOpen[4];
        for (int side = 0; side < 4; ++side)
            isOpen[side] = !_board->IsCell(cell + sides[side]);
        const bool touchesWater = isOpen[0] || isOpen[1] || isOpen[2] || isOpen[3];
        if (layer <= Edges && !touchesWater) continue;

        const FieldState& ground = _board->At(cell);
        const bool isDead = IsShownDead(cell);
        const Terrain& terrain = TerrainOf(cell);
        const Parts& parts = isDead ? terrain.dead : terrain.living;
        const Color tint = isDead ? TintOf(ground) : Color{};
        switch (layer) {
        case Shallows:
            Add(&SeaSprite("water_shallows"), cell);
            break;
        case Walls:
            // A wall shows only below land that is open to the bottom or the left.
            if (isOpen[2] || isOpen[3]) Add(parts.wall, cell, tint);
            break;
        case DeadEdges: // living ground hangs over them
        case Edges:
            // Both layers run this code: dead cells pass in the first and living ones in the
            // second, so each cell gets its edges once.
            if (isDead != (layer == DeadEdges)) break;
            for (int side = 0; side < 4; ++side)
                if (isOpen[side]) Add(parts.sides[side], cell, tint);
            break;
        case Planes:
            // Even and odd cells alternate like a chessboard. PlaneOf and Paint choose in the same
            // way, so an effect shows the picture that lies there.
            Add(parts.planes[(cell.X + cell.Y) % 2], cell, tint);
            break;
        case Borders:
            for (int side = 0; side < 4; ++side) {
                const CellCoords near = cell + sides[side];
                // Only living neighbours reach over. They do so over dead ground always, and over
                // living ground if GrowsOver says so.
                if (isOpen[side] || IsShownDead(near)) continue;
                if (isDead || GrowsOver(TerrainOf(near).group, terrain.group))
                    Add(TerrainOf(near).living.borders[side], cell, {},
                        seam * Vec2{float(sides[side].X), -float(sides[side].Y)});
            }
            break;
        case Growth:
            if (const Sprite* growth = isDead ? DeadGrowthOn(cell) : GrowthOn(terrain.group, cell))
                _growths.push_back({growth, cell, tint});
            break;
        case Thorns:
            if (ground.CheckFlag(FieldStatus::SUPER_DEAD)) Add(&Service<Sprites>().Get("dead_thorns"), cell);
            break;
        case Fences: // where the open land ends, though there is more of it
            if (IsClosed(ground)) break;
            for (int side = 0; side < 4; ++side)
                if (const FieldState* near = _board->Find(cell + sides[side]); near && IsClosed(*near))
                    Add(&Service<Sprites>().Get(fences[side]), cell);
            break;
        }
    }
}

void GroundView::Wake(CellCoords cell, float delay) {
    // The age starts below zero: with a delay of 0.3 the effect begins after 0.3 seconds and is
    // over after 0.75.
    _waking.push_back({cell, -delay});
    Refresh();
}

void GroundView::OnUpdate() {
    const float delta = Service<Clocks>().GameDelta();
    for (Dipping& dip : _dips)
        dip.age += delta;
    std::erase_if(_dips, [](const Dipping& dip) { return dip.age >= dippingTime; });
    if (_waking.empty()) return;
    for (Waking& waking : _waking)
        waking.age += delta;
    // The list has to be built anew only when an effect has ended, because from then on the cell
    // is shown as living.
    if (std::erase_if(_waking, [](const Waking& waking) { return waking.age >= wakingTime; })) Refresh();
}

const Sprite* GroundView::PlaneOf(CellCoords cell) {
    const Terrain& terrain = TerrainOf(cell);
    return (IsShownDead(cell) ? terrain.dead : terrain.living).planes[(cell.X + cell.Y) % 2];
}

// Smaller and lower, in its own shade.
void GroundView::PaintDips(Painter& painter, const Transform& toFrame) {
    for (const Dipping& dip : _dips) {
        if (!_board->IsCell(dip.cell)) continue;
        // Half a sine wave, down and up again. In the middle, at 0.16 seconds, the depth is 1: the
        // shade is 0.78, the size 0.91, and the plane lies 0.03 lower.
        const float depth = std::sin(Pi * std::min(1.f, dip.age / dippingTime));
        const Sprite* plane = PlaneOf(dip.cell);
        if (!plane) continue;
        const Color tint = IsShownDead(dip.cell) ? TintOf(_board->At(dip.cell)) : Color{};
        const float shade = 1 - 0.22f * depth, size = 1 - 0.09f * depth;
        // The dark plane in full size covers the still one from the list, which would otherwise
        // show around the smaller plane drawn next.
        painter.Draw(*plane, toFrame * Transform::Make(PlaceOf(dip.cell), 0, {1, 1}),
                     tint * Color{shade, shade, shade, 1});
        painter.Draw(*plane,
                     toFrame * Transform::Make(PlaceOf(dip.cell) - Vec2{0, 0.03f * depth}, 0, {size, size}),
                     tint);
    }
}

void GroundView::Paint(Painter& painter, const Transform& toFrame, float alpha) {
    if (!_board) return;
    // Built here at the latest, so several changes between two frames cost one build.
    if (_isStale) Build();
    const Vec2 frame = painter.FrameSize();
    // Pieces whose centre is up to 1.7 world units outside the frame are still painted, as they
    // may reach into it.
    const float reach = 1.7f * toFrame.a;
    const auto paint = [&](const Sprite& sprite, Vec2 worldPlace, Color tint) {
        const Vec2 place = toFrame.Apply(worldPlace);
        if (place.x < -reach || place.y < -reach || place.x > frame.x + reach || place.y > frame.y + reach)
            return;
        Transform at = toFrame;
        at.offset = place;
        painter.Draw(sprite, at, tint.WithAlpha(tint.a * alpha));
    };
    for (const Piece& piece : _pieces)
        paint(*piece.sprite, piece.place, piece.tint);
    // Nothing grows out of the things that stand there.
    for (const auto& [growth, cell, tint] : _growths)
        if (!_board->ItemAt(cell)) paint(*growth, PlaceOf(cell) + GrowthShift(cell), tint);
    PaintDips(painter, toFrame);
    // New life grows over the dead land, and shines for a moment.
    for (const Waking& waking : _waking) {
        // Still waiting for its delay, and so far only the dead ground is seen.
        if (waking.age <= 0) continue;
        const float time = waking.age / wakingTime;
        const Sprite* plane = TerrainOf(waking.cell).living.planes[(waking.cell.X + waking.cell.Y) % 2];
        if (!plane) continue;
        // Full size is reached after about 0.35 of the 0.45 seconds, with a little overshoot on
        // the way. The plane is then in place when the list takes over.
        const float size = Eased(Ease::OutBack, std::min(1.f, time * 1.3f));
        const Transform at = toFrame * Transform::Make(PlaceOf(waking.cell), 0, {size, size});
        painter.Draw(*plane, at, Color{1, 1, 1, std::min(1.f, time * 4)});
        // The shine starts at a quarter of its strength and fades to nothing at the end, so the
        // change to the still picture isn't seen.
        painter.Draw(*plane, at, Color{1, 1, 0.8f, (1 - time) * 0.25f}, Ink::Light);
    }
}

} // namespace Purrfold
