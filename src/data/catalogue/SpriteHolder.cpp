/*
 * Looks a picture up by name at each call and keeps no pointer to it.
 */
#include "data/catalogue/SpriteHolder.h"

#include "engine/base/GameContext.h"
#include "engine/draw/Sprites.h"

namespace Purrfold {

const Sprite* SpriteHolder::GetSprite() const {
    return _name.empty() ? nullptr : Service<Sprites>().Find(_name);
}

bool SpriteHolder::HasValidContent() const {
    if (_name.empty()) return false;
    // GetSprite is asked only when there are atlas pages.
    return Service<Sprites>().PageFiles().empty() || GetSprite();
}

} // namespace Purrfold
