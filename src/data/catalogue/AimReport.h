// What happened, as quests are told: an aim's code with its details, such as "cat_power" with the new cat
// power.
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

// Whether any kind of aim has this code.
bool IsAimCode(std::string_view code);

// The detail at that place, when there is one of this type.
template <class T> const T* Detail(const AimParameters& parameters, std::size_t place = 0) {
    return place < parameters.size() ? std::get_if<T>(&parameters[place]) : nullptr;
}

} // namespace Purrfold
