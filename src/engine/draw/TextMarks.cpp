/*
 * Splits marked text into pieces, each a letter or a sprite that carries the size, colour,
 * boldness and link in force at that point. An opening mark saves the current state on a stack and
 * changes it; the matching closing mark brings the saved state back. A mark that can't be
 * understood changes nothing, and its '<' is then read as an ordinary letter.
 */
#include "engine/draw/TextMarks.h"

#include "engine/base/GameContext.h"
#include "engine/base/Utf8.h"
#include "engine/draw/Sprites.h"

#include <charconv>
#include <optional>

namespace Purrfold {

namespace {

template <class Number> std::optional<Number> ReadNumber(std::string_view text, int base = 10) {
    Number number{};
    std::from_chars_result end{};
    if constexpr (std::is_floating_point_v<Number>)
        end = std::from_chars(text.data(), text.data() + text.size(), number);
    else
        end = std::from_chars(text.data(), text.data() + text.size(), number, base);
    // The number must take up the whole text: "12px" and an empty text give nothing.
    if (text.empty() || end.ec != std::errc{} || end.ptr != text.data() + text.size()) return std::nullopt;
    return number;
}

std::optional<Color> ReadColor(std::string_view text) {
    if ((text.size() != 7 && text.size() != 9) || text.front() != '#') return std::nullopt;
    const auto value = ReadNumber<std::uint32_t>(text.substr(1), 16);
    if (!value) return std::nullopt;
    // Six digits get full opacity appended: #FF8000 becomes 0xFF8000FF. Eight digits bring their
    // own.
    const std::uint32_t all = text.size() == 9 ? *value : *value << 8 | 255;
    return Color::FromBytes(int(all >> 24), int(all >> 16 & 255), int(all >> 8 & 255), int(all & 255));
}

class MarkReader {
public:
    MarkReader(std::string_view text, const TextStyle& style)
        : _text(text)
        , _style(style) {
        _now.size = style.size;
        _now.color = style.color;
        _now.bold = style.bold;
    }

    MarkedText Read() {
        while (!_text.empty()) {
            // A refused mark leaves `_text` as it was, so the reading goes on with '<' itself and
            // then looks at what follows.
            if (_text.front() == '<' && ReadMark()) continue;
            TextPiece piece = _now;
            piece.letter = TakeLetter(_text);
            // Dropping '\r' makes "\r\n" end a line just once.
            if (piece.letter != '\r') _result.pieces.push_back(piece);
        }
        // Moves the pieces out, so a reader serves for one call.
        return std::move(_result);
    }

private:
    struct Open {
        std::string_view name;
        TextPiece before;
    };

    bool ReadMark() {
        // The mark reaches to the nearest '>'. In "a < b <b>" the first try is " b <b", which
        // isn't known; its '<' becomes a letter, and <b> is found later.
        const auto end = _text.find('>');
        if (end == std::string_view::npos) return false;
        std::string_view mark = _text.substr(1, end - 1);
        const bool isKnown = !mark.empty() && (mark.front() == '/' ? Close(mark.substr(1)) : Begin(mark));
        if (isKnown) _text.remove_prefix(end + 1);
        return isKnown;
    }

    bool Begin(std::string_view mark) {
        const auto equals = mark.find('=');
        const std::string_view name = mark.substr(0, equals);
        std::string_view value =
            equals == std::string_view::npos ? std::string_view{} : mark.substr(equals + 1);
        // Takes what stands between the quotes. If the closing one is missing, the count becomes
        // huge and the rest of the value is taken.
        if (!value.empty() && value.front() == '"') value = value.substr(1, value.find('"', 1) - 1);

        // A sprite mark has no closing partner, so it must not reach the stack.
        if (name == "sprite") return AddSprite(value);
        TextPiece next = _now;
        if (mark == "b") {
            next.bold = true;
        } else if (name == "color") {
            const auto color = ReadColor(value);
            if (!color) return false;
            // Multiplied by the style's opacity, so that coloured parts of a faded text fade with
            // it.
            next.color = color->WithAlpha(color->a * _style.color.a);
        } else if (name == "size") {
            const auto size = ReadNumber<float>(value);
            if (!size || !(*size > 0)) return false;
            next.size = *size;
        } else if (name == "link" && !value.empty()) {
            next.link = int(_result.links.size());
            _result.links.emplace_back(value);
        } else {
            return false;
        }
        _open.push_back({name, _now});
        _now = next;
        return true;
    }

    bool Close(std::string_view name) {
        // Only the innermost open mark can be closed: in <b><size=30>x</b> the </b> stays as text.
        if (_open.empty() || _open.back().name != name) return false;
        _now = _open.back().before;
        _open.pop_back();
        return true;
    }

    bool AddSprite(std::string_view which) {
        TextPiece piece = _now;
        // A number picks from the style's own list, and one beyond its end leaves the mark as
        // text. Anything else is a name for the catalogue, where an unknown name gives a
        // placeholder.
        if (const auto index = ReadNumber<std::size_t>(which)) {
            if (!_style.sprites || *index >= _style.sprites->size()) return false;
            piece.sprite = (*_style.sprites)[*index];
        } else if (!which.empty()) {
            piece.sprite = &Service<Sprites>().Get(which);
        }
        if (!piece.sprite) return false;
        _result.pieces.push_back(piece);
        return true;
    }

    std::string_view _text;
    const TextStyle& _style;
    TextPiece _now;
    std::vector<Open> _open;
    MarkedText _result;
};

} // namespace

MarkedText ReadMarks(std::string_view text, const TextStyle& style) {
    return MarkReader(text, style).Read();
}

} // namespace Purrfold
