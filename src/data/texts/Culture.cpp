/*
 * Holds one fixed table of languages and looks them up by name, code or Language. The device's
 * language comes from the environment first and from SDL otherwise. Pointers and references handed
 * out lead into the table, so nobody has to free them.
 */
#include "data/texts/Culture.h"

#include "data/formats/Cell.h"

#include <SDL_locale.h>
#include <SDL_stdinc.h>
#include <array>

namespace Purrfold {

namespace {

constexpr char comma = ',';

// The eight that the game speaks come first, in the order of Language.
constexpr std::array cultures = {
    Culture{"Russian", "ru", comma},
    Culture{"English", "en"},
    Culture{"German", "de", comma},
    Culture{"French", "fr", comma},
    Culture{"Spanish", "es", comma},
    Culture{"Italian", "it", comma},
    Culture{"Korean", "ko"},
    Culture{"Portuguese", "pt", comma},

    Culture{"Afrikaans", "af", comma},
    Culture{"Arabic", "ar"},
    Culture{"Basque", "eu", comma},
    Culture{"Belarusian", "be", comma},
    Culture{"Bulgarian", "bg", comma},
    Culture{"Catalan", "ca", comma},
    Culture{"Chinese", "zh"},
    Culture{"Czech", "cs", comma},
    Culture{"Danish", "da", comma},
    Culture{"Dutch", "nl", comma},
    Culture{"Estonian", "et", comma},
    Culture{"Faroese", "fo", comma},
    Culture{"Finnish", "fi", comma},
    Culture{"Greek", "el", comma},
    Culture{"Hebrew", "he"},
    Culture{"Hungarian", "hu", comma},
    Culture{"Icelandic", "is", comma},
    Culture{"Indonesian", "id", comma},
    Culture{"Japanese", "ja"},
    Culture{"Latvian", "lv", comma},
    Culture{"Lithuanian", "lt", comma},
    Culture{"Norwegian", "no", comma},
    Culture{"Polish", "pl", comma},
    Culture{"Romanian", "ro", comma},
    Culture{"Serbian", "sr", comma},
    Culture{"Slovak", "sk", comma},
    Culture{"Slovenian", "sl", comma},
    Culture{"Swedish", "sv", comma},
    Culture{"Thai", "th"},
    Culture{"Turkish", "tr", comma},
    Culture{"Ukrainian", "uk", comma},
    Culture{"Vietnamese", "vi", comma},
};

// The member pointer picks the field to compare, so one search serves names and codes. The match
// is exact: "de" is found, "DE" is not.
const Culture* Find(std::string_view Culture::*member, std::string_view value) {
    for (const Culture& culture : cultures)
        if (culture.*member == value) return &culture;
    return nullptr;
}

} // namespace

std::string Culture::Write(double number) const {
    // With a comma as DecimalPoint, "2.5" becomes "2,5".
    std::string text = NumberText(number);
    for (char& letter : text)
        if (letter == '.') letter = DecimalPoint;
    return text;
}

const Culture* FindCultureByName(std::string_view englishName) {
    return Find(&Culture::EnglishName, englishName);
}
const Culture* FindCultureByCode(std::string_view code) {
    return Find(&Culture::Code, code);
}

const Culture* FindDeviceCulture() {
    // SDL doesn't ask these, which overrule LANG.
    for (const char* name : {"LC_ALL", "LC_MESSAGES"}) {
        // getenv gives null for a variable that isn't set, and a string_view must not be made from
        // null.
        const std::string_view locale = std::getenv(name) ? std::getenv(name) : "";
        // "de_DE.UTF-8" is cut at the underscore to "de". The first variable that isn't empty
        // decides, even when its language is unknown: "C" gives null and SDL is not asked.
        if (!locale.empty()) return FindCultureByCode(locale.substr(0, locale.find_first_of("_-.@")));
    }
    const Culture* found = nullptr;
    // SDL's list belongs to the caller and is freed in one piece. Its end is an entry without a
    // language, so the first entry is tested before use; later preferences are not looked at.
    if (SDL_Locale* preferred = SDL_GetPreferredLocales()) {
        if (preferred->language) found = FindCultureByCode(preferred->language);
        SDL_free(preferred);
    }
    return found;
}
const Culture& DeviceCulture() {
    const Culture* found = FindDeviceCulture();
    return found ? *found : CultureOf(Language::English);
}

std::string_view ToString(Language language) {
    return CultureOf(language).EnglishName;
}
const Culture& CultureOf(Language language) {
    // The enum's number is the index: German is 2, the third row. Reordering either one alone
    // would mix up languages, and at() only notices an index behind the whole table, not one
    // behind the languages of the enum.
    return cultures.at(std::size_t(language));
}

} // namespace Purrfold
