#include "framework/Components.h"

#include "engine/templates/ComponentRegistry.h"
#include "framework/scene/Spinning.h"
#include "framework/windows/ScreenLocker.h"

namespace Purrfold {

void AddFrameworkComponents(ComponentRegistry& registry) {
    registry.Add<FadingLocker>("FadingLocker", {{"type", &FadingLocker::SetType}});
    registry.Add<Spinning>("Spinning", {{"speed", &Spinning::SetSpeed}});
}

} // namespace Purrfold
