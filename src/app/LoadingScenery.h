// Gives the picture between two places a touch of the season, or of the live event that runs or is announced.
#pragma once

#include "engine/scene/Component.h"

#include "engine/base/Math.h"

#include <optional>
#include <string>

namespace Purrfold {

struct Sprite;

struct LoadingDecor {
    std::string name; // of the season or event
    const Sprite* picture = nullptr;
    Color sky;
    const Sprite* scene = nullptr; // an event's own: it fills the screen
};
// An event comes before a season; none while nothing runs.
std::optional<LoadingDecor> FindLoadingDecor();

void DecorateLoading(); // whatever covers the screen now

class LoadingScenery final : public Component {
public:
    void OnStarted() override;

private:
    Task<> Decorate();
};

} // namespace Purrfold
