// The player's home on the map: under mist until it is open.
#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace Purrfold {

class MapCamp final : public Component {
public:
    void OnClick();
    Vec2 Stand() const; // where the cat stops, in the world
    static void CloseCampInfoWindow();

    void OnStarted() override;

private:
    void TellHowFar();
    Task<> CallCatHome(); // the camp has just opened
    void NotifyPlayerAboutCampAvailabilityOrNot();
};

} // namespace Purrfold
