// Fills named placeholders into texts and picks the plural form for a number.
#pragma once

#include <map>
#include <span>
#include <string>
#include <string_view>

namespace Purrfold {

class TextTemplate {
public:
    using Values = std::map<std::string, std::string, std::less<>>;

    // "{name}" becomes its value; names without one stay as written. Values may hold later placeholders.
    static std::string Tpl(std::string_view text, const Values& values);

    // Forms for one, few and many, in an array or between commas. With fewer forms the last one serves.
    static std::string Plural(int number, std::span<const std::string> cases);
    static std::string Plural(int number, std::string_view cases);
};

} // namespace Purrfold
