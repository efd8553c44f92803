// What the loading screen tells: how far it is, and a tip that changes every few seconds.
#pragma once

#include "app/LoadingScenery.h"

#include <string>

namespace Purrfold {

// The first run of the progress fills the first half; when more loads come, the rest is the second.
class LoadPercent {
public:
    std::string Show(float progress);

private:
    float _previous = -1;
    bool _isSecondHalf = false;
};

class LoadingScreen final : public Component {
public:
    void OnStarted() override;

private:
    Task<> ChangeTips();
    LoadPercent _percent;
};

} // namespace Purrfold
