/*
 * Lays text out in three stages: the marks are read into pieces, the pieces are broken into lines,
 * and the lines are placed as glyphs. Breaking is repeated at smaller scales while the result
 * doesn't fit and the style allows shrinking; placing is repeated when drawing letters changed the
 * font version. Measuring is done in units with y pointing up, while letters are drawn and aligned
 * in window pixels, with the density converting between the two.
 */
#include "engine/draw/Fonts.h"
#include "engine/draw/Sprites.h"
#include "engine/draw/Text.h"
#include "engine/draw/TextMarks.h"

namespace Purrfold {

namespace {

// Inline sprites stand a little higher than capitals and reach a little below the line.
constexpr float spriteHeight = 1.15f, spriteDrop = 0.2f;

// Covers the pieces from `first` up to but not including `end`. The measures are in units with the
// scale already applied.
struct Line {
    std::size_t first = 0, end = 0;
    float width = 0, ascent = 0, descent = 0;
};

bool IsSpace(char32_t letter) {
    // Beside the plain blank these are the ideographic and the zero-width space. The no-break
    // space isn't among them, so it offers no place to end a line.
    return letter == ' ' || letter == 0x3000 || letter == 0x200b;
}

// A line may end behind these. Korean keeps its words together, as long as they fit on a line at all.
bool MayEndLine(const TextPiece& piece) {
    // The two single codes are the en and em dash. The range holds CJK punctuation, kana and
    // ideographs, which may break behind any letter; Hangul syllables start at 0xac00 and stay
    // outside.
    const char32_t letter = piece.letter;
    return IsSpace(letter) || letter == '-' || letter == 0x2013 || letter == 0x2014 ||
           (letter >= 0x3001 && letter < 0xa000);
}

// A number stays with its picture, and with the colon before it: no line ends behind this piece.
bool LeadsToNumber(const std::vector<TextPiece>& pieces, std::size_t index) {
    // Looks back over spaces to the last visible piece, and ahead over spaces and one plus sign to
    // the next. In "Cost: +5" the blank has ':' behind it and '5' ahead, so the line can't end
    // there.
    std::size_t last = index, next = index + 1;
    while (last > 0 && IsSpace(pieces[last].letter))
        --last;
    while (next < pieces.size() && IsSpace(pieces[next].letter))
        ++next;
    if (next < pieces.size() && pieces[next].letter == '+') ++next;
    const bool isNumber = next < pieces.size() && pieces[next].letter >= '0' && pieces[next].letter <= '9';
    return isNumber && (pieces[last].sprite || pieces[last].letter == ':');
}

class Layout final : public TextLayout {
public:
    explicit Layout(Pages& pages)
        : _fonts(pages) {}

    void SetPixelsPerUnit(float pixels) override {
        // The negated comparison turns NaN away along with zero and negative values. An unchanged
        // density must not raise the version, or blocks would be laid out anew for nothing.
        if (pixels == _density || !(pixels > 0)) return;
        _density = pixels;
        ++_densityVersion;
    }
    unsigned Version() const override { return _densityVersion + _fonts.Version(); }

    TextBlock Lay(std::string_view text, const TextStyle& style, Vec2 area) override {
        const MarkedText marked = ReadMarks(text, style);
        float scale = 1;
        // With no limit, lines end at newlines alone.
        const float limit = style.wraps ? area.x : 0;
        std::vector<Line> lines = Break(marked.pieces, limit, scale);
        // The floor as a share of the style's size: 24 that may shrink to 12 gives 0.5. The scale
        // then goes 1, 0.95, 0.9025 and so on, and stops at exactly 0.5 whether the text fits
        // there or not. Without a smallest size the floor is 1 and the loop never runs.
        const float smallest = style.smallestSize > 0 ? std::min(1.f, style.smallestSize / style.size) : 1;
        while (scale > smallest && !Fits(lines, style, area)) {
            scale = std::max(smallest, scale * 0.95f);
            lines = Break(marked.pieces, limit, scale);
        }
        for (;;) {
            // Only the placing is repeated: the lines were measured from advances and don't depend
            // on where letters lie on a page.
            const unsigned version = _fonts.Version();
            TextBlock block = Place(marked, lines, style, area, scale);
            if (version == _fonts.Version()) return block; // else its first letters made room for its last
        }
    }

private:
    // In units before the layout's scale, which callers multiply in. Kerning towards the previous
    // piece counts as part of this one, but not at the start of a line, behind a sprite or where
    // boldness changes. The same piece can therefore have another width once it starts a line.
    float WidthOf(const std::vector<TextPiece>& pieces, std::size_t index, std::size_t lineStart) {
        const TextPiece& piece = pieces[index];
        if (piece.sprite) {
            const Vec2 size = piece.sprite->size;
            return piece.size * spriteHeight * (size.y > 0 ? size.x / size.y : 1);
        }
        float width = _fonts.Advance(piece.letter, piece.bold);
        if (index > lineStart && !pieces[index - 1].sprite && pieces[index - 1].bold == piece.bold)
            width += _fonts.Kerning(pieces[index - 1].letter, piece.letter, piece.bold);
        return width * piece.size;
    }

    // `lastEnd` is the latest place where the line may end, and is of use only beyond `start`.
    // With letters and blanks 1 wide and a limit of 5, "aaa bbb" overflows at the second b: the
    // line ends behind the blank, and the next one starts with "bb" already counted, 2 wide.
    std::vector<Line> Break(const std::vector<TextPiece>& pieces, float limit, float scale) {
        _splitsWord = false;
        std::vector<Line> lines;
        std::size_t start = 0, lastEnd = 0;
        float width = 0;
        const auto finish = [&](std::size_t end) {
            lines.push_back(Measure(pieces, start, end, scale));
            start = lastEnd = end;
            width = 0;
        };
        for (std::size_t i = 0; i < pieces.size(); ++i) {
            if (pieces[i].letter == '\n') {
                // The newline itself belongs to neither line.
                finish(i);
                start = lastEnd = i + 1;
                continue;
            }
            width += WidthOf(pieces, i, start) * scale;
            // Spaces may hang over the limit, as they don't count at a line's end. Requiring i >
            // start leaves at least one piece on each wrapped line, even one wider than the limit.
            if (limit > 0 && width > limit + 0.01f && i > start && !IsSpace(pieces[i].letter)) {
                // With no place to end the line, the word is cut before this piece. The flag makes
                // Fits refuse the result, so Lay tries a smaller scale first if it may.
                _splitsWord |= lastEnd <= start;
                finish(lastEnd > start ? lastEnd : i);
                for (std::size_t k = start; k <= i; ++k)
                    width += WidthOf(pieces, k, start) * scale;
            }
            if ((pieces[i].sprite || MayEndLine(pieces[i])) && !LeadsToNumber(pieces, i)) lastEnd = i + 1;
        }
        // Also runs for empty text and behind a final newline, so there is at least one line,
        // though perhaps an empty one.
        finish(pieces.size());
        return lines;
    }

    Line Measure(const std::vector<TextPiece>& pieces, std::size_t first, std::size_t end, float scale) {
        Line line{first, end, 0, 0, 0};
        float tallest = 0, width = 0;
        for (std::size_t i = first; i < end; ++i) {
            tallest = std::max(tallest, pieces[i].size);
            width += WidthOf(pieces, i, first) * scale;
            if (!IsSpace(pieces[i].letter)) line.width = width; // spaces at its end don't count
        }
        if (first == end) { // an empty line is as high as its neighbour
            // The size comes from the piece at `first`, often the newline that ends the line, or
            // from the last piece at the end of the text. With no pieces at all the height stays
            // 0.
            if (!pieces.empty()) tallest = pieces[std::min(first, pieces.size() - 1)].size;
        }
        line.ascent = tallest * scale * _fonts.Ascent();
        line.descent = tallest * scale * _fonts.Descent();
        return line;
    }

    static Vec2 SizeOf(const std::vector<Line>& lines, const TextStyle& style) {
        Vec2 size;
        for (const Line& line : lines) {
            size.x = std::max(size.x, line.width);
            size.y += (line.ascent + line.descent) * (&line == &lines.front() ? 1 : style.lineSpacing);
        }
        return size;
    }

    bool Fits(const std::vector<Line>& lines, const TextStyle& style, Vec2 area) const {
        const Vec2 size = SizeOf(lines, style);
        // A width or height of 0 sets no bound. The width counts for text that doesn't wrap too,
        // so that can shrink as well.
        return !_splitsWord && (area.x <= 0 || size.x <= area.x + 0.1f) &&
               (area.y <= 0 || size.y <= area.y + 0.1f);
    }

    TextBlock Place(const MarkedText& marked, const std::vector<Line>& lines, const TextStyle& style,
                    Vec2 area, float scale) {
        TextBlock block;
        block.size = SizeOf(lines, style);
        block.lines = int(lines.size());
        block.pixelsPerUnit = _density;
        const float rise = style.vertical == TextVertical::Top      ? 1
                           : style.vertical == TextVertical::Middle ? 0.5f
                                                                    : 0;
        const float shift = style.align == TextAlign::Left ? 0 : style.align == TextAlign::Center ? 0.5f : 1;
        // Height of the block's upper edge above the area's bottom. For an area of 100 and a block
        // of 40 it is 100 at the top, 70 in the middle and 40 at the bottom.
        float top = area.y * rise + block.size.y * (1 - rise);
        std::vector<TextBlock::Glyph> outlines;
        for (const Line& line : lines) {
            const float height = line.ascent + line.descent;
            if (&line != &lines.front()) top -= height * (style.lineSpacing - 1);
            // Whole window pixels, so a line's letters share one pixel row. AddLetter takes it in
            // pixels, AddSprite in units.
            const float baseline = std::round((top - line.ascent) * _density);
            float pen = (area.x - line.width) * shift;
            for (std::size_t i = line.first; i < line.end; ++i) {
                const TextPiece& piece = marked.pieces[i];
                const float width = WidthOf(marked.pieces, i, line.first) * scale;
                // A letter starts at the pen plus its width less its plain advance, which leaves
                // just the kerning in front of it.
                if (piece.sprite)
                    AddSprite(block, piece, pen, baseline / _density, scale);
                else
                    AddLetter(block, outlines, piece,
                              pen + width - _fonts.Advance(piece.letter, piece.bold) * piece.size * scale,
                              baseline, style, scale);
                if (piece.link >= 0)
                    AddLink(block, marked.links[std::size_t(piece.link)],
                            i > line.first && marked.pieces[i - 1].link == piece.link,
                            {pen, top - height, width, height});
                pen += width;
            }
            top -= height;
        }
        // Outlines go ahead of all letters and sprites, so in list order a letter's outline can't
        // cover its neighbour.
        block.glyphs.insert(block.glyphs.begin(), outlines.begin(), outlines.end());
        return block;
    }

    // A link that goes on over lines has an area on each.
    static void AddLink(TextBlock& block, const std::string& id, bool goesOn, const Rect& area) {
        if (goesOn)
            block.links.back().area.width += area.width;
        else
            block.links.push_back({id, area});
    }

    static void AddSprite(TextBlock& block, const TextPiece& piece, float pen, float baseline, float scale) {
        const Sprite& sprite = *piece.sprite;
        // Brings the whole picture to 1.15 times the text size: at size 24 a sprite 2 world units
        // high gets 27.6 / 2 = 13.8 per world unit. The lower bound avoids a division by zero.
        const float unit = piece.size * scale * spriteHeight / std::max(sprite.size.y, 1e-6f);
        // Adding size times pivot counts the trimmed part from the whole picture's lower left
        // corner, so the trimmed edge still takes its room.
        const Vec2 corner = Vec2{pen, baseline - piece.size * scale * spriteDrop} +
                            (sprite.trimmed.Min() + sprite.size * sprite.pivot) * unit;
        // A sprite takes over the text's opacity but not its colour.
        block.glyphs.push_back(
            {sprite.page,
             sprite.pixels,
             {corner.x, corner.y, sprite.trimmed.width * unit, sprite.trimmed.height * unit},
             Color{}.WithAlpha(piece.color.a)});
    }

    void AddLetter(TextBlock& block, std::vector<TextBlock::Glyph>& outlines, const TextPiece& piece,
                   float pen, float baseline, const TextStyle& style, float scale) {
        // The size in window pixels that the letter is drawn at: 24 units at scale 0.5 and density
        // 2 are 24 pixels.
        const int size = std::clamp(int(std::lround(piece.size * scale * _density)), 4, 500);
        const auto add = [&](std::vector<TextBlock::Glyph>& glyphs, int outline, Color color) {
            const Fonts::Letter* letter = _fonts.Draw(piece.letter, piece.bold, size, outline);
            // Nothing is added for such a letter, but the caller still moves the pen by its width.
            if (!letter) return;
            const Vec2 pixels = letter->pixels.Size();
            const float left = std::round(pen * _density) + letter->fromPen.x;
            // `fromPen.y` is the letter's top above the baseline, so its height comes off to reach
            // the bottom.
            const float bottom = baseline + letter->fromPen.y - pixels.y;
            glyphs.push_back({letter->page,
                              letter->pixels,
                              {left / _density, bottom / _density, pixels.x / _density, pixels.y / _density},
                              color});
        };
        // About 9% of the letter's size but at least one pixel: 24 gives 2, and 5 would round to 0
        // but gives 1.
        if (style.outline.a > 0)
            add(outlines, std::max(1, int(std::lround(float(size) * 0.09f))), style.outline);
        add(block.glyphs, 0, piece.color);
    }

    Fonts _fonts;
    float _density = 1;
    unsigned _densityVersion = 0;
    bool _splitsWord = false; // the last Break had no other way
};

} // namespace

std::unique_ptr<TextLayout> TextLayout::Make(Pages& pages) {
    return std::make_unique<Layout>(pages);
}

} // namespace Purrfold
