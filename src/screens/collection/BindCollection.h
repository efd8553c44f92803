// Puts the collection book and the cats' book into the game, with their buttons on every board.
#pragma once

namespace Purrfold {

class ComponentRegistry;
class WindowManager;

void BindCollection(ComponentRegistry& components, WindowManager& windows);

} // namespace Purrfold
