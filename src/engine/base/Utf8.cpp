/*
 * Reads UTF-8 one letter at a time off the front of a view, and writes letters back as bytes.
 */
#include "engine/base/Utf8.h"

namespace Purrfold {

char32_t TakeLetter(std::string_view& text) {
    const auto first = static_cast<unsigned char>(text.front());
    text.remove_prefix(1);
    if (first < 0x80) return first;
    // Continuation bytes, 0xc0, 0xc1 and those from 0xf5 up start no letter.
    const int more = first >= 0xf0 && first < 0xf5   ? 3
                     : first >= 0xe0 && first < 0xf0 ? 2
                     : first >= 0xc2 && first < 0xe0 ? 1
                                                     : 0;
    // Only the first byte is gone by now, so after a broken sequence reading goes on at the next
    // byte.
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

std::string ToUtf8(std::u32string_view letters) {
    std::string text;
    for (const char32_t c : letters) {
        if (c < 0x80) {
            text += char(c);
            continue;
        }
        const int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
        // The shifted 0xf00 gives the lead bits: for U+20AC `more` is 2, so 0xe0 | 0x2 is 0xe2.
        text += char((0xf00 >> (more + 1) & 0xff) | (c >> (6 * more)));
        for (int i = more - 1; i >= 0; --i)
            text += char(0x80 | (c >> (6 * i) & 0x3f));
    }
    return text;
}

} // namespace Purrfold
