#pragma once

namespace Purrfold {

class GameContext;
void BindCloud(GameContext& context);
void BindCloudSaves(GameContext& context); // once there is a way from place to place

} // namespace Purrfold
