// The version and the player's number, for whoever writes to support: a tap copies both, a long press the
// token for messages to this device.
#pragma once

#include "engine/input/Touch.h"

namespace Purrfold {

void ShowApplicationInfo(Object& page);

class ApplicationInfo final : public Component, public IPointerDown, public IPointerUp {
public:
    void OnStarted() override;
    void OnUpdate() override;
    void OnPointerDown(const Touch& touch) override;
    void OnPointerUp(const Touch& touch) override;

private:
    void CopyPushToken();

    double _pointerDownTime = -1; // game seconds; none is held
};

} // namespace Purrfold
