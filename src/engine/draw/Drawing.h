// Start here: makes the services that drawing needs.
//
// `Sprites` names the pictures, `Pages` holds their pixels, `TextLayout` lays out texts. `Painter` paints one
// frame of them, the `AppWindow` shows it. `WorldView` paints all that stands in the scenes.
#pragma once

namespace Purrfold {

// Reads the atlas and the fonts; what is missing is logged and shown as placeholders.
void StartDrawing();

} // namespace Purrfold
