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
    // The text of this key with its {count}, and the word that suits it in the place named like `pluralKey`.
    static std::string WithCount(std::string_view key, int count, const std::string& pluralKey);
};

} // namespace Purrfold
