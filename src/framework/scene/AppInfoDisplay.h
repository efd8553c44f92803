// The corner that shows the game's version and frame rate, if somebody wants to see them. There is one for
// the whole run: make it from "Overlays/AppInfoDisplay" with each start of the game; others go away by
// themselves.
#pragma once

#include "engine/scene/Object.h"

namespace Purrfold {

// Filled from the game's configuration before the display starts.
struct AppInfoSettings {
    bool displayAppVersion = false, displayFps = false;
};

class AppInfoDisplay final : public Component {
public:
    void OnCreated() override;
    void OnStarted() override;
};

class AppVersion final : public Component {
public:
    void OnCreated() override;
};

class FpsCounter final : public Component {
public:
    void OnStarted() override;
};

} // namespace Purrfold
