// Lists in templates: values with blanks between.
#pragma once

#include "engine/templates/SettingValue.h"

#include <vector>

namespace Purrfold {

// Splits a text at blanks and lets the element type's own reader turn each word into a value. Runs
// of blanks count as one separator, and an empty or blank text gives an empty list.
template <class V> struct SettingValue<std::vector<V>> {
    static std::vector<V> Read(std::string_view text) {
        std::vector<V> values;
        constexpr std::string_view blanks = " \t\r\n";
        for (auto start = text.find_first_not_of(blanks); start != text.npos;
             start = text.find_first_not_of(blanks, start)) {
            // No blank follows the last word, so the search gives npos, which is cut to the text's
            // size.
            const auto end = std::min(text.find_first_of(blanks, start), text.size());
            values.push_back(SettingValue<V>::Read(text.substr(start, end - start)));
            start = end;
        }
        return values;
    }
};

} // namespace Purrfold
