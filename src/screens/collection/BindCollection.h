// Puts the collection book and the cats' book into the game, with their buttons on every board.
#pragma once

namespace Purrfold {

class ComponentRegistry;
class WindowManager;

void RegisterCollectionWindows(WindowManager& windows);
void BindCollection(ComponentRegistry& components);

} // namespace Purrfold
