// What the composition root calls for this floor.
#pragma once

namespace Purrfold {

class GameContext;
class ComponentRegistry;

void AddUiComponents(ComponentRegistry& registry);
void BindUi(GameContext& context);

} // namespace Purrfold
