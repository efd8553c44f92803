// The clouds over the board: a soft cover for each cell, and a sign for each region that tells what opens it.
#pragma once

#include "board/Clouds.h"
#include "engine/draw/WorldView.h"

#include <map>
#include <set>
#include <vector>

namespace Purrfold {

class World;
class WorldZoomDrag;
struct Sprite;

// The covers of one row of cells: in front of what stands behind them, behind the row before them.
class CloudRow final : public Drawable {
public:
    struct Cover {
        CellCoords cell;
        const Sprite* sprite;
        float scale, targetScale;
        float turn; // where it is in its breathing
        bool isFlipped;
        Color tint;
        Vec2 leavesTo{};
        float leavingFor = -100; // seconds; less than 0: not yet
        bool isLeaving = false;
    };
    std::vector<Cover> covers;

protected:
    void Paint(Painter& painter, const Transform& toFrame, float alpha) override;
};

class CloudsView final : public Component {
public:
    void Show(World& world, WorldZoomDrag& camera);
    // The cells are open in the model; their covers blow away. Gives the seconds until each of them is gone.
    std::vector<float> Blow(const CloudOpened& opened);
    void RefuseAt(int region);                                     // the sign shakes its head
    void Puff(CellCoords cell);                                    // the fog swells under a finger
    const std::map<int, Object*>& Signs() const { return _signs; } // by region
    Object* SignAt(Vec2 place) const;

    void OnUpdate() override;

private:
    void MakeSign(int region);
    void DrawSign(int region);
    void FitSigns();
    std::vector<Vec2> ReadySigns() const; // of clouds that open at a tap
    float ScaleOf(CellCoords cell) const;

    World* _world = nullptr;
    WorldZoomDrag* _camera = nullptr;
    float _signSize = 0; // not known yet
    std::vector<CloudRow*> _rows;
    std::map<int, Object*> _signs;
    bool _isMoving = false;
};

} // namespace Purrfold
