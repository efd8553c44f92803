// What lies around the board: the water, and clouds whose shadows drift over the land.
#pragma once

#include "engine/base/Random.h"
#include "engine/draw/WorldView.h"
#include "engine/time/Task.h"
#include "framework/scene/PerformanceManager.h"

#include <string>
#include <vector>

namespace Purrfold {

// As far as the camera sees.
class WaterView final : public Drawable {
protected:
    void Paint(Painter& painter, const Transform& toFrame, float alpha) override;
};

class WorldBackground final : public Component {
public:
    // The last picture of the list is only drawn when it is the only one.
    std::vector<std::string> cloudSprites{"cloud_shadow", "puff"};
    void Show(Rect board);

    static constexpr int AMOUNT = 20;

private:
    void FollowPerformance(Performance performance);
    Task<> GenerateClouds();
    void StartMoving(Object& cloud);

    Rect _board;
    Connection _generator;
    std::vector<Ref<Object>> _clouds;
    Random _random; // its own: looks never disturb the game's chance
};

} // namespace Purrfold
