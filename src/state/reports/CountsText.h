// Counts by name as reports send them: "yarn_1:3,yarn_2:1".
#pragma once

#include <map>
#include <string>

namespace Purrfold {

inline std::string CountsText(const std::map<std::string, int>& counts) {
    std::string text;
    for (const auto& [name, count] : counts)
        text += (text.empty() ? "" : ",") + name + ":" + std::to_string(count);
    return text;
}

} // namespace Purrfold
