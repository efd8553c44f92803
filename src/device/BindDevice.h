// What the composition root calls for this floor.
#pragma once

namespace Purrfold {

class ComponentRegistry;
class GameContext;
class WindowManager;

void AddDeviceComponents(ComponentRegistry& registry);
void RegisterDeviceWindows(WindowManager& windows);
void BindDevice(GameContext& context);

} // namespace Purrfold
