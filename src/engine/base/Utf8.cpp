#include "engine/base/Utf8.h"

namespace Purrfold {

char32_t TakeLetter(std::string_view& text) {
    const auto first = static_cast<unsigned char>(text.front());
    text.remove_prefix(1);
    if (first < 0x80) return first;
    const int more = first >= 0xf0 && first < 0xf5   ? 3
                     : first >= 0xe0 && first < 0xf0 ? 2
                     : first >= 0xc2 && first < 0xe0 ? 1
                                                     : 0;
    if (more == 0 || int(text.size()) < more) return NoLetter;
    char32_t letter = first & (0x3f >> more);
    for (int i = 0; i < more; ++i) {
        const auto next = static_cast<unsigned char>(text[std::size_t(i)]);
        if ((next & 0xc0) != 0x80) return NoLetter;
        letter = letter << 6 | (next & 0x3f);
    }
    text.remove_prefix(std::size_t(more));
    return letter;
}

void AppendLetter(std::string& text, char32_t letter) {
    constexpr char32_t firstBytes[] = {0, 0xc0, 0xe0, 0xf0};
    int more = letter < 0x80 ? 0 : letter < 0x800 ? 1 : letter < 0x10000 ? 2 : 3;
    text += char(firstBytes[more] | letter >> 6 * more);
    while (more-- > 0)
        text += char(0x80 | (letter >> 6 * more & 0x3f));
}

} // namespace Purrfold
