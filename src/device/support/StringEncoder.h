// Scrambles a text with a phrase; done twice it gives the text back. This is the form that the support server
// expects, and no encryption: whoever sees a text and its scrambled form knows the phrase.
#pragma once

#include <string>
#include <string_view>

namespace Purrfold::StringEncoder {

// Without a phrase the `CodingPhrase` of the game's settings serves; where that is empty, too, the text
// stays.
std::string Encode(std::string_view text, std::string_view codingPhrase = {});

} // namespace Purrfold::StringEncoder
