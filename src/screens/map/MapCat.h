// The player's cat on the map. It goes wherever the player taps, on a cloud.
#pragma once

#include "engine/motion/Tween.h"

#include <functional>

namespace Purrfold {

class MapPoint;

class MapCat final : public Component {
public:
    float MoveValue = 620; // map units a second

    // The point's level is the chosen one as soon as the walk starts.
    void MoveToPoint(MapPoint& point, std::function<void()> callback = {});
    void MoveToCamp(std::function<void()> callback = {});
    bool IsMovingCamp() const { return _isMovingCamp && _walk.IsPlaying(); }

    void OnStarted() override;

private:
    Task<> Begin();
    void TapPoint(int number); // as if the player had
    void MoveTo(Vec2 world, std::function<void()> callback);
    void ShowWalking(bool isWalking);

    Tween _walk;
    bool _isMovingCamp = false;
    Ref<MapPoint> _movingPoint;
};

} // namespace Purrfold
