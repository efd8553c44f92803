// Gives the picture between two places the scene of the season, or of the festival that runs or is announced.
#pragma once

#include "engine/scene/Component.h"

namespace Purrfold {

struct Sprite;

// A festival comes before a season; none while nothing runs.
const Sprite* FindLoadingScene();

void DecorateLoading(); // whatever covers the screen now

class LoadingScenery final : public Component {
public:
    void OnStarted() override;

private:
    Task<> Decorate();
};

} // namespace Purrfold
