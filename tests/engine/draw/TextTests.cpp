/*
 * Lays out short texts and checks the resulting TextBlock: its lines, size, glyphs and links.
 * Widths are not written down as numbers; WidthOf measures a piece of text without a limit, and
 * the tests build their areas from that, so they hold for whatever font is loaded. One test goes
 * further and paints a block into a window, then counts the pixels.
 */
#include "engine/draw/DrawFixture.h"
#include "engine/draw/Text.h"

using namespace Purrfold;

namespace {

struct TextTest : DrawTest {
    TextLayout& layout = Service<TextLayout>();
    // The empty area sets no limit, so the text stays on one line and size.x is its natural width.
    float WidthOf(std::string_view text, const TextStyle& style = {}) {
        return layout.Lay(text, style, {}).size.x;
    }
};

TEST_F(TextTest, LinesBreakBetweenWordsInEveryScript) {
    struct Case {
        const char *text, *firstLine;
    };
    for (const auto& [text, firstLine] : {Case{"three yarn balls", "three yarn"},
                                          {"три клубка пряжи", "три клубка"},
                                          {"실타래 세 개를", "실타래 세"}}) {
        // One unit more than the first line needs lets that line fit and pushes the next word
        // down. The width of the block then equals the bare first line, so the space at the break
        // is not counted.
        const TextBlock block = layout.Lay(text, {}, {WidthOf(firstLine) + 1, 0});
        EXPECT_EQ(block.lines, 2) << text;
        EXPECT_FLOAT_EQ(block.size.x, WidthOf(firstLine)) << text;
    }
}

TEST_F(TextTest, ANumberStaysWithItsPictureAndItsColon) {
    const std::string start = "every single";
    for (const std::string word : {" day: ", " day: +", " <sprite=\"flag\">", " <sprite=\"flag\"> "}) {
        // The area has room for all but the 3. The word or picture before it would fit, yet goes
        // down with the number, which leaves only the start on the first line.
        const TextBlock block = layout.Lay(start + word + "3", {}, {WidthOf(start + word) + 1, 0});
        EXPECT_EQ(block.lines, 2) << word;
        EXPECT_FLOAT_EQ(block.size.x, WidthOf(start)) << word;
    }
}

TEST_F(TextTest, LettersThatLeanTogetherMoveTogetherInEveryAlphabet) {
    // Kerning pulls these pairs together, so a pair must be narrower than its two letters measured
    // apart, by more than a rounding error.
    for (const auto& [left, right] : {std::pair{"T", "o"}, {"Г", "о"}, {"Т", "о"}})
        EXPECT_LT(WidthOf(std::string(left) + right), WidthOf(left) + WidthOf(right) - 0.2f) << left << right;
}

TEST_F(TextTest, AWordLongerThanTheLineIsSplit) {
    EXPECT_EQ(layout.Lay("고양이고양이", {}, {WidthOf("고양이") + 1, 0}).lines, 2);
    // A line takes at least one letter even if that letter does not fit; otherwise the layout
    // would never get on.
    EXPECT_GT(layout.Lay("nnnnnnnnnn", {}, {1, 0}).lines, 9); // narrower than a letter: it still ends
}

TEST_F(TextTest, MarksChangeTheLookAndAreNotSeen) {
    const TextBlock block = layout.Lay("a<color=#FF0000>b</color>c", {}, {});
    ASSERT_EQ(block.glyphs.size(), 3u);
    EXPECT_EQ(block.glyphs[1].color, Color(1, 0, 0, 1));
    EXPECT_EQ(block.glyphs[2].color, Color());
    // Twice the width at size 48 means that the default size is 24.
    EXPECT_FLOAT_EQ(WidthOf("<size=48>m</size>"), 2 * WidthOf("m"));
    EXPECT_GT(WidthOf("<b>mmm</b>"), WidthOf("mmm"));
}

TEST_F(TextTest, WhatIsNoMarkStandsAsWritten) {
    // The texts are plain ASCII without spaces, so the count of bytes is the count of glyphs if
    // nothing is swallowed as a mark.
    for (const char* text : {"a<3", "1<2>0", "<wave>", "</b>", "<color=red>", "<sprite=7>", "<size=-1>"})
        EXPECT_EQ(layout.Lay(text, {}, {}).glyphs.size(), std::string_view(text).size()) << text;
}

TEST_F(TextTest, InlineSpritesComeFromTheStyleOrByName) {
    const std::vector<const Sprite*> money{&Service<Sprites>().Get("frame")};
    // A bare number is an index into the sprites of the style; a quoted name is looked up in the
    // Sprites service.
    const TextBlock block = layout.Lay("5<sprite=0><sprite=\"flag\">", {.sprites = &money}, {});
    ASSERT_EQ(block.glyphs.size(), 3u);
    EXPECT_EQ(block.glyphs[1].pixels, Service<Sprites>().Get("frame").pixels);
    EXPECT_EQ(block.glyphs[2].pixels, Service<Sprites>().Get("flag").pixels);
}

TEST_F(TextTest, ALinkKnowsWhereItIsOnEachLine) {
    // The area ends after "see the", so the link is broken in two and has one area on each line.
    const TextBlock block = layout.Lay("see <link=\"rules\">the rules</link>",
                                       {.vertical = TextVertical::Top}, {WidthOf("see the") + 1, 100});
    ASSERT_EQ(block.links.size(), 2u);
    EXPECT_EQ(block.links[0].id, "rules");
    // The link begins after "see ". Measuring with the t and taking it off again keeps the
    // trailing space in the sum.
    EXPECT_NEAR(block.links[0].area.x, WidthOf("see t") - WidthOf("t"), 1);
    EXPECT_EQ(block.links[1].area.x, 0);
    // Y grows upwards: the top of the second line touches the bottom of the first.
    EXPECT_NEAR(block.links[1].area.Top(), block.links[0].area.y, 0.01);
}

TEST_F(TextTest, ALongTextShrinksDownToItsLimit) {
    const Vec2 area{WidthOf("Continue") * 0.7f, 30};
    // To fit 0.7 of its width the text has to shrink from 24 to about 16.8, which a limit of 8
    // allows. With 23 as the limit it stays too wide, and the word is split instead.
    const TextBlock fitted = layout.Lay("Continue", {.smallestSize = 8}, area);
    EXPECT_EQ(fitted.lines, 1);
    EXPECT_LE(fitted.size.x, area.x + 0.1f);
    EXPECT_GT(fitted.size.x, area.x * 0.85f);
    EXPECT_EQ(layout.Lay("Continue", {.smallestSize = 23}, area).lines, 2);
}

TEST_F(TextTest, TextIsSeenWhereItWasAligned) {
    Painter& painter = window->Begin({0, 0, 0, 1});
    painter.DrawText(layout.Lay("IIII", {.size = 40, .align = TextAlign::Right}, {200, 100}), {});
    const Picture picture = window->Capture();
    const auto countSeen = [&](int from, int to) {
        int seen = 0;
        for (int y = 0; y < 100; ++y)
            for (int x = from; x < to; ++x)
                seen += picture.At(x, y) != Black;
        return seen;
    };
    EXPECT_EQ(countSeen(0, 100), 0);
    EXPECT_GT(countSeen(100, 200), 200);
}

TEST_F(TextTest, BrokenUtf8IsShownNotTrusted) {
    // In turn: a byte that UTF-8 never uses, a three-byte and a four-byte letter cut short, a
    // continuation byte without a start, and an overlong slash.
    for (const char* text : {"\xff", "\xe2\x82", "\xf0\x9f", "a\x80", "\xc0\xaf"})
        EXPECT_NO_THROW(layout.Lay(text, {}, {50, 50})) << text;
}

} // namespace
