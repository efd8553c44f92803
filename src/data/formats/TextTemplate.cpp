/*
 * Fills placeholders in braces and picks the word form that suits a number. WithCount joins the
 * two: it translates a text and a list of forms, lets Plural choose by the current language, and
 * has Tpl put both the count and the word in place.
 */
#include "data/formats/TextTemplate.h"

#include "data/formats/CatalogueLookups.h"
#include "data/formats/Cell.h"
#include "data/texts/TranslateManager.h"
#include "engine/base/GameContext.h"

#include <cstdlib>

namespace Purrfold {

namespace {

// Letters of every script count, as bytes of a longer character do.
bool IsWordLetter(char letter) {
    return (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'z') ||
           (letter >= 'A' && letter <= 'Z') || letter == '_' || static_cast<unsigned char>(letter) >= 0x80;
}

// 0: one, 1: few, 2: many; by the rule of each language.
std::size_t FormOf(int number, std::string_view language) {
    // The number is widened before its sign is dropped, so even the lowest int has a valid
    // absolute value.
    const long long n = std::llabs(number);
    if (language != "ru") {
        const bool isZeroOne = n == 0 && (language == "fr" || language == "pt");
        return n == 1 || isZeroOne ? 0 : 2;
    }
    const auto last = n % 10, lastTwo = n % 100;
    // The teens must be tested before the last digit: 11 and 12 are many, while 21 is one and 22
    // is few.
    if (lastTwo >= 10 && lastTwo <= 19) return 2;
    if (last == 1) return 0;
    return last >= 2 && last <= 4 ? 1 : 2;
}

} // namespace

std::string TextTemplate::Tpl(std::string_view text, const Values& values) {
    std::string filled(text);
    // The scan walks the original text while replacements go into the copy. With a = "{b}" and b =
    // "x", "{a}{b}" becomes "{b}{b}" and then "xx"; a placeholder brought in by a value stays
    // unless the text names it later.
    for (std::size_t start = 0; (start = text.find('{', start)) != text.npos; ++start) {
        std::size_t end = start + 1;
        while (end < text.size() && IsWordLetter(text[end]))
            ++end;
        if (end == text.size() || text[end] != '}') continue;
        const auto value = values.find(text.substr(start + 1, end - start - 1));
        if (value != values.end())
            filled = ReplaceAll(filled, text.substr(start, end - start + 1), value->second);
    }
    return filled;
}

std::string TextTemplate::Plural(int number, std::span<const std::string> cases) {
    if (cases.empty()) return {};
    const std::string_view language = Service<ITranslateManager>().GetCurrentCulture().Code;
    // With two forms, index 2 is lowered to 1. The test for an empty list above keeps size() - 1
    // from wrapping around.
    return cases[std::min(FormOf(number, language), cases.size() - 1)];
}

std::string TextTemplate::Plural(int number, std::string_view cases) {
    const auto forms = Split(cases, ',');
    return Plural(number, std::vector<std::string>(forms.begin(), forms.end()));
}

std::string TextTemplate::WithCount(std::string_view key, int count, const std::string& pluralKey) {
    return Tpl(Translate(key),
               {{"count", std::to_string(count)}, {pluralKey, Plural(count, Translate(pluralKey))}});
}

} // namespace Purrfold
