// The framework's components, for templates to name.
#pragma once

namespace Purrfold {

class ComponentRegistry;

void AddFrameworkComponents(ComponentRegistry& registry);

} // namespace Purrfold
