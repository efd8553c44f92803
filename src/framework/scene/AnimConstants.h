// Names of the clips that cats and enemies have.
#pragma once

namespace Purrfold::AnimConstants {

// Gives each clip name one spelling as a compile-time constant; being inline, they can be included
// in many source files without a separate definition.
inline constexpr const char* CAT_FLYING = "cat_flying_cloud";
inline constexpr const char* CAT_COLLECT = "collects_energy";
inline constexpr const char* CAT_DRAG = "player_moves_cloud";
inline constexpr const char* CAT_SLEEP = "going_sleep";
inline constexpr const char* CAT_STAY = "cat_idle01";
inline constexpr const char* CAT_STAY2 = "cat_idle02";
// The two names below are the same string, so the text alone doesn't tell which was meant.
inline constexpr const char* CAT_SLEEP_FISH = "sleep";
inline constexpr const char* CAT_SLEEP_MOUSE = "sleep";
inline constexpr const char* ENEMY_STAY = "idle";
inline constexpr const char* ENEMY_ATTACK = "attack";
inline constexpr const char* ENEMY_DIED = "death";

} // namespace Purrfold::AnimConstants
