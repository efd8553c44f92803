// Putting interface objects below others.
#pragma once

#include "engine/ui/Area.h"

namespace Purrfold {

// Hangs it below the parent, which it fills from then on.
inline void SetAndStretchToParentSize(Object& object, Object& parent) {
    object.SetParent(&parent, KeepPlace::Local);
    Area& area = Area::Of(object);
    area.SetPivot({0.5f, 0.5f});
    area.SetAnchors({0, 0}, {1, 1});
    area.SetMargins(0, 0, 0, 0);
}

} // namespace Purrfold
