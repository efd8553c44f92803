// Paints the land: shallows, walls, edges and planes of all cells in one go, back to front.
//
// It looks at the model whenever something changed, and keeps land dead for as long as its waking is to be
// awaited.
#pragma once

#include "board/Board.h"
#include "engine/draw/WorldView.h"

#include <unordered_map>

namespace Purrfold {

struct Sprite;
struct TerrainTemplates;

class GroundView final : public Drawable {
public:
    void Show(const Board& board);
    // The model has changed; looks at it before the next painting.
    void Refresh() { _isStale = true; }
    // This cell lives in the model; the player sees it come to life after so many seconds.
    void Wake(CellCoords cell, float delay);

    // The land gives a little under a finger.
    void Dip(CellCoords cell) { _dips.push_back({cell, 0}); }

    void OnUpdate() override;

protected:
    void Paint(Painter& painter, const Transform& toFrame, float alpha) override;

private:
    struct Parts { // of one terrain, living or dead; `sides` are top, right, bottom, left
        const Sprite *planes[2], *sides[4], *borders[4], *wall;
    };
    struct Terrain {
        std::string group;
        Parts living, dead;
    };
    struct Piece {
        const Sprite* sprite;
        Vec2 place;
        Color tint;
    };
    struct Plant {
        const Sprite* sprite;
        CellCoords cell;
        Color tint;
    };
    struct Waking {
        CellCoords cell;
        float age; // negative: it still waits
    };
    using Dipping = Waking;

    static Parts Load(const std::optional<TerrainTemplates>& names);
    const Terrain& TerrainOf(CellCoords cell);
    bool IsShownDead(CellCoords cell) const;
    bool IsHidden(CellCoords cell) const;
    void Build();
    void BuildLayer(int layer);
    const Sprite* PlaneOf(CellCoords cell);
    void PaintDips(Painter& painter, const Transform& toFrame);
    void Add(const Sprite* sprite, CellCoords cell, Color tint = {}, Vec2 shift = {});

    const Board* _board = nullptr;
    std::unordered_map<std::string, Terrain> _terrains;
    std::vector<Piece> _pieces;
    std::vector<Piece> _shore; // off the land: the same whatever happens on it
    std::vector<Plant> _growths;
    CellCoords _landingPlace;
    std::vector<Waking> _waking;
    std::vector<Dipping> _dips;
    bool _isStale = true;
};

} // namespace Purrfold
