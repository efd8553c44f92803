/*
 * Loads the sprites, then makes the text layout on the shared Pages and binds it to the current
 * context.
 */
#include "engine/draw/Drawing.h"

#include "engine/base/GameContext.h"
#include "engine/draw/Pages.h"
#include "engine/draw/Sprites.h"
#include "engine/draw/Text.h"

namespace Purrfold {

void StartDrawing() {
    Pages& pages = Service<Pages>();
    Service<Sprites>().Load();
    GameContext::Current().Bind<TextLayout>(TextLayout::Make(pages));
}

} // namespace Purrfold
