// The components that know the game's texts, for templates to name.
#pragma once

namespace Purrfold {

class ComponentRegistry;

void AddTextComponents(ComponentRegistry& registry);

} // namespace Purrfold
