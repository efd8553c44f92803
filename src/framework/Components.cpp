#include "framework/Components.h"

#include "engine/templates/ComponentRegistry.h"
#include "framework/motion/Moveable.h"
#include "framework/scene/AppInfoDisplay.h"
#include "framework/scene/Clickable.h"
#include "framework/scene/SpinnerController.h"
#include "framework/scene/Spinning.h"
#include "framework/scene/Substitute.h"
#include "framework/text/WordList.h"
#include "framework/windows/ScreenLocker.h"

namespace Purrfold {

void AddFrameworkComponents(ComponentRegistry& registry) {
    registry.Add<FadingLocker>("FadingLocker", {{"type", &FadingLocker::SetType}});
    registry.Add<Spinning>("Spinning", {{"speed", &Spinning::SetSpeed}});
    registry.Add<SpinnerController>("SpinnerController", {{"frames", &SpinnerController::frames}});
    registry.Add<SpriteSubstitute>("SpriteSubstitute", {{"pool", &SpriteSubstitute::pool}});
    registry.Add<Moveable>("Moveable");
    registry.Add<Clickable>("Clickable");
    registry.Add<AppInfoDisplay>("AppInfoDisplay");
    registry.Add<AppVersion>("AppVersion");
    registry.Add<FpsCounter>("FpsCounter");
}

} // namespace Purrfold
