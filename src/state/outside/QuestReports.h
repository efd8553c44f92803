// Tells the quests what happened: an aim's code with its details, such as "cat_power" with the new cat power.
// Tells nobody until the quests bind their own.
#pragma once

#include "data/formats/MoneyName.h"

#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Purrfold {

enum class QuestSource;

using AimParameter = std::variant<int, std::string, std::vector<std::string>, MoneyName, QuestSource>;
using AimParameters = std::vector<AimParameter>;

class QuestReports {
public:
    virtual ~QuestReports() = default;
    virtual void ProgressAim(std::string_view /*code*/, const AimParameters& /*parameters*/ = {}) {}
};

} // namespace Purrfold
