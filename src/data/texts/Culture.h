// Languages by English name and two-letter code, and how each writes numbers.
#pragma once

#include <string>
#include <string_view>

namespace Purrfold {

struct Culture {
    std::string_view EnglishName; // "German"
    std::string_view Code;        // "de"
    char DecimalPoint = '.';

    std::string Write(double number) const;
};

// None for a language that nobody here knows. They live for ever.
const Culture* FindCultureByName(std::string_view englishName);
const Culture* FindCultureByCode(std::string_view code);

// The language that the device is set to; none when it tells none that is known here.
const Culture* FindDeviceCulture();
// The same, or else English.
const Culture& DeviceCulture();

// The languages that the player can pick.
enum class Language { Russian, English, German, French, Spanish, Italian, Korean, Portuguese };
std::string_view ToString(Language language);
// In the order above.
const Culture& CultureOf(Language language);
inline constexpr int LanguageCount = 8;

} // namespace Purrfold
