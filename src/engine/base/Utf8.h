// Letters out of the bytes of a text, and back.
#pragma once

#include <string>
#include <string_view>

namespace Purrfold {

constexpr char32_t NoLetter = 0xfffd; // stands for what is none

// The next one of a text that is not empty; bytes that are no UTF-8 come as the sign for that.
char32_t TakeLetter(std::string_view& text);
std::string ToUtf8(std::u32string_view letters);

} // namespace Purrfold
