/*
 * Puts numbers and strings into the JSON text that a JsonWriter appends to. Numbers go through a
 * small buffer on the stack; strings are copied whole when nothing in them needs escaping, and
 * otherwise letter by letter from the first special one.
 */
#include "state/save/Json.h"

#include <charconv>
#include <cmath>

namespace Purrfold {

namespace {
template <class Number> void Append(std::string& text, Number value) {
    // Room enough for any 64-bit integer and for the shortest form of a double. to_chars sets no
    // closing zero, so the end pointer gives the length.
    char digits[40];
    const auto end = std::to_chars(digits, digits + sizeof digits, value);
    text.append(digits, end.ptr);
}
} // namespace

void JsonWriter::Integer(long long value) {
    Append(_text, value);
}
void JsonWriter::Unsigned(unsigned long long value) {
    Append(_text, value);
}

// A float arrives here widened to double. Narrowing it again gives "0.1" for 0.1f, where the
// double would give "0.10000000149011612".
void JsonWriter::Number(double value) {
    if (!std::isfinite(value)) return Null();
    // The shortest text that reads back as the same number.
    if (double(float(value)) == value)
        Append(_text, float(value));
    else
        Append(_text, value);
}

// In one step: a full camp has tens of thousands.
void JsonWriter::Quote(std::string_view plain) {
    const std::size_t begin = _text.size();
    // Growing by two more than the length fills the new room with quotes; the copy then overwrites
    // all but the first and the last.
    _text.resize(begin + plain.size() + 2, '"');
    plain.copy(&_text[begin + 1], plain.size());
}

void JsonWriter::String(std::string_view value) {
    // Nearly every text is a plain name.
    const auto isSpecial = [](char letter) {
        // Where char is signed, bytes of UTF-8 beyond ASCII are negative. Without the cast they
        // would count as control characters.
        return static_cast<unsigned char>(letter) < 0x20 || letter == '"' || letter == '\\';
    };
    const auto special = std::find_if(value.begin(), value.end(), isSpecial);
    if (special == value.end()) return Quote(value);
    _text += '"';
    _text.append(value.begin(), special);
    for (const char letter : value.substr(std::size_t(special - value.begin()))) {
        switch (letter) {
        case '"':
            _text += "\\\"";
            break;
        case '\\':
            _text += "\\\\";
            break;
        case '\n':
            _text += "\\n";
            break;
        case '\r':
            _text += "\\r";
            break;
        case '\t':
            _text += "\\t";
            break;
        default:
            if (static_cast<unsigned char>(letter) < 0x20) {
                constexpr char hex[] = "0123456789abcdef";
                _text += "\\u00";
                _text += hex[letter >> 4 & 15];
                _text += hex[letter & 15];
            } else {
                _text += letter;
            }
        }
    }
    _text += '"';
}

} // namespace Purrfold
