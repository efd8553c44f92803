/*
 * Fills a registry with component types, each under a string name. Most come with a list that ties
 * string keys to members of the type, so that a value given under a key can reach the component.
 * The function creates no component itself; it only describes them to the registry that the caller
 * passes in.
 */
#include "framework/Components.h"

#include "engine/templates/ComponentRegistry.h"
#include "framework/motion/Moveable.h"
#include "framework/scene/AppInfoDisplay.h"
#include "framework/scene/Clickable.h"
#include "framework/scene/LoadingCircles.h"
#include "framework/scene/ObjectZSwayRotation.h"
#include "framework/scene/ResourceAnimation.h"
#include "framework/scene/SpinnerController.h"
#include "framework/scene/Spinning.h"
#include "framework/scene/Substitute.h"
#include "framework/text/WordList.h"
#include "framework/windows/ScreenLocker.h"

namespace Purrfold {

void AddFrameworkComponents(ComponentRegistry& registry) {
    // The compiler checks the member pointers but not the strings: a misspelt name or key still
    // builds.
    registry.Add<FadingLocker>("FadingLocker", {{"type", &FadingLocker::SetType}});
    registry.Add<Spinning>("Spinning", {{"speed", &Spinning::SetSpeed}});
    registry.Add<SpinnerController>("SpinnerController", {{"frames", &SpinnerController::frames}});
    // Keys are independent of the members' names, as "shift" is for rotationShift, so renaming a
    // member needn't change its key.
    registry.Add<LoadingCircles>("LoadingCircles", {{"clockwise", &LoadingCircles::clockwise},
                                                    {"shift", &LoadingCircles::rotationShift}});
    registry.Add<ObjectZSwayRotation>(
        "ObjectZSwayRotation",
        {{"angle", &ObjectZSwayRotation::swayAngle}, {"seconds", &ObjectZSwayRotation::swayDuration}});
    registry.Add<ResourceAnimation>("ResourceAnimation",
                                    {{"sprite", &ResourceAnimation::spriteTransform},
                                     {"scale-delta", &ResourceAnimation::spriteScaleDelta},
                                     {"scale-seconds", &ResourceAnimation::spriteScaleDuration},
                                     {"background", &ResourceAnimation::spriteBgTransform},
                                     {"turn-seconds", &ResourceAnimation::bgRotateDuration}});
    registry.Add<SpriteSubstitute>("SpriteSubstitute", {{"pool", &SpriteSubstitute::pool}});
    // These are registered by name alone, without keys. AppVersion and FpsCounter have no include
    // of their own and come with one of the headers above.
    registry.Add<Moveable>("Moveable");
    registry.Add<Clickable>("Clickable");
    registry.Add<AppInfoDisplay>("AppInfoDisplay");
    registry.Add<AppVersion>("AppVersion");
    registry.Add<FpsCounter>("FpsCounter");
}

} // namespace Purrfold
