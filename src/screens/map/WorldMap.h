// The world map: the levels as islands, the camp, and the player's cat that walks between them.
#pragma once

namespace Purrfold {

class Scene;

void BuildMapScene(Scene& scene);

} // namespace Purrfold
