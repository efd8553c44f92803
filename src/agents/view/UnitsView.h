// Shows all who live on the board, and hears what the player's finger does to them.
#pragma once

#include "agents/view/UnitFigure.h"
#include "engine/input/Pointers.h"

#include <map>

namespace Purrfold {

class BoardView;
class Cat;
class Enemy;
class Automerger;
class WorldAgents;
struct AutomergerState;

// Board and agents are only borrowed and must outlive the view. Figures are made as children of
// its own object; the maps below merely point to them.
class UnitsView final : public Component, public WorldPicker {
public:
    UnitsView(BoardView& board, WorldAgents& agents)
        : _board(board)
        , _agents(agents) {}

    void OnCreated() override;
    void OnUpdate() override;
    Object* PickObject(Vec2 framePoint) override;
    // Null when the unit has no figure: its template is missing, or it has been removed.
    UnitFigure* Find(std::int64_t id) const;

private:
    UnitFigure* Add(Unit& unit, std::int64_t id, const std::string& look, const std::string& skeleton = {});
    UnitFigure* AddCat(Cat& cat);
    UnitFigure* AddEnemy(Enemy& enemy);
    UnitFigure* AddAutomerger(Automerger& automerger);
    // A farewell of 0 destroys the figure at once; otherwise it shrinks for that many seconds.
    void Remove(std::int64_t id, float farewell);
    void Throw(Vec2 from, Vec2 to, float seconds);
    void HighLightForMerge(const Automerger& automerger);

    BoardView& _board;
    WorldAgents& _agents;
    // By unit id, for all three kinds together.
    std::map<std::int64_t, UnitFigure*> _figures;
    std::map<std::int64_t, int> _spoken; // speeches that were shown
    // The `AnimKey` with which each automerger was last drawn; when its state names another, the
    // figure is replaced.
    std::map<std::int64_t, std::string> _looks;
    // The cells lit for each automerger and the parent of their tiles, null while no cell is lit.
    std::map<std::int64_t, std::pair<std::vector<CellCoords>, Object*>> _highlights;
};

// On each cat.
class CatTouch final : public Component,
                       public IPointerClick,
                       public IBeginDrag,
                       public IDrag,
                       public IEndDrag {
public:
    void SetCat(Cat& cat, BoardView& board);
    void OnPointerClick(const Touch& touch) override;
    void OnBeginDrag(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnEndDrag(const Touch& touch) override;
    void OnDestroyed() override;

private:
    void Purr();
    void HighLightCell();

    std::int64_t _id = 0;
    BoardView* _board = nullptr;
    // From the finger to the cat's place, in the world; set when a drag begins.
    Vec2 _grip;
    // The frame on the cell below a dragged cat, made at the first need and moved from then on.
    Ref<Object> _highlight;
};

// On each enemy: it takes the tap, and nothing happens.
class EnemyTouch final : public Component, public IPointerClick {
public:
    void OnPointerClick(const Touch&) override {}
};

// On each helper.
class AutomergerTouch final : public Component, public IPointerClick {
public:
    void SetAutomerger(std::shared_ptr<AutomergerState> automerger, BoardView& board) {
        _automerger = std::move(automerger);
        _board = &board;
    }
    void OnPointerClick(const Touch& touch) override;

private:
    // Shared, so the state stays alive as long as the figure can be tapped.
    std::shared_ptr<AutomergerState> _automerger;
    BoardView* _board = nullptr;
};

class GameContext;
void BindAgentsView(GameContext& context); // after `BindAgents`

} // namespace Purrfold
