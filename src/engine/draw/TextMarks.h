// Splits a text into letters and inline sprites that know their size, colour and link.
#pragma once

#include "engine/draw/Text.h"

namespace Purrfold {

struct TextPiece {
    char32_t letter = 0;
    const Sprite* sprite = nullptr; // in place of a letter
    float size = 0;
    Color color;
    bool bold = false;
    int link = -1;
};

struct MarkedText {
    std::vector<TextPiece> pieces;
    std::vector<std::string> links;
};

MarkedText ReadMarks(std::string_view text, const TextStyle& style);

} // namespace Purrfold
