// The live figures that conditions compare, by key. Nothing when a key is unknown or its figure cannot be
// read now.
#pragma once

#include "data/formats/Conditions.h"

#include <optional>
#include <string_view>

namespace Purrfold {

namespace ConditionPlayerValue {
std::optional<int> GetValue(const IntConditionData& condition);     // user.cat_power
std::optional<bool> GetValue(const BoolConditionData& condition);   // user.camp_enabled
std::optional<bool> GetValue(const StringConditionData& condition); // user.quest_completed
} // namespace ConditionPlayerValue

// level.maxpoints: of the level that the options name, else of the open one.
namespace ConditionLevelValue {
std::optional<int> GetValue(const IntConditionData& condition, const RewardOptions* options);
}
// stat.dead: of the board on screen.
namespace ConditionStatValue {
std::optional<int> GetValue(const IntConditionData& condition);
bool Knows(std::string_view key);
} // namespace ConditionStatValue

} // namespace Purrfold
