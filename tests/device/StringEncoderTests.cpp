/*
 * Checks the encoder that XORs the UTF-16 units of a text with those of a repeating phrase, so
 * that encoding twice with the same phrase gives the text back.
 */
#include "device/support/StringEncoder.h"

#include "data/catalogue/GameConfig.h"
#include "engine/base/GameContext.h"

using namespace Purrfold;
using namespace std::string_literals;

// For "01" with "abc", 0x30 ^ 0x61 is 0x51, Q, and 0x31 ^ 0x62 is 0x53, S. Equal letters give zero
// bytes, so the result may contain them.
TEST(StringEncoderTest, CombinesEachUnitWithThePhrasesAndBackAgain) {
    const struct {
        std::string text, phrase, encoded;
    } cases[] = {{"", "key", ""},
                 {"01", "abc", "QS"},
                 {"01234", "ab", "QSSQU"}, // the phrase begins again
                 {"cat", "car", "\0\0\6"s},
                 {"кот", "a", "ћџУ"},
                 {"a", "고", "\uac81"},
                 {"\U0001f431a", "abc", "\U00027053\2"}}; // a pair takes two of the phrase's units
    for (const auto& [text, phrase, encoded] : cases) {
        EXPECT_EQ(StringEncoder::Encode(text, phrase), encoded) << text;
        EXPECT_EQ(StringEncoder::Encode(encoded, phrase), text) << text;
    }
}

TEST(StringEncoderTest, HalfAPairIsNoLetter) {
    // 0x5800 ^ 0x8000 is 0xd800, half a surrogate pair, and becomes U+FFFD. Given as input, such a
    // half is replaced first, and U+FFFD ^ 1 is U+FFFC.
    EXPECT_EQ(StringEncoder::Encode("\u5800", "\u8000"), "\ufffd");
    EXPECT_EQ(StringEncoder::Encode("\xed\xa0\x80", "\1"), "\ufffc") << "nor in what is given";
}

TEST(StringEncoderTest, WithoutAPhraseThatOfTheSettingsServes) {
    GameContext context;
    // With no phrase in the settings either, the text comes back unchanged.
    GameConfig::Instance().CodingPhrase.clear();
    EXPECT_EQ(StringEncoder::Encode("01"), "01");
    GameConfig::Instance().CodingPhrase = "abc";
    EXPECT_EQ(StringEncoder::Encode("01"), "QS");
}
