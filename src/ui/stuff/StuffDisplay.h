// What a stuff value looks like to the player: a picture or a figure, words, an amount, how rare it is.
// Whoever shows goods in a way of its own starts here; `StuffViewer` has the usual rows, cards and grids.
#pragma once

#include "data/catalogue/Rarity.h"
#include "data/formats/MoneyName.h"
#include "data/formats/StuffBase.h"

namespace Purrfold {

class Object;
struct CatData;
struct ItemData;
struct Sprite;

struct StuffDisplay {
    const Sprite* picture = nullptr;
    std::string figure;             // of a cat, in place of the picture: for Figure::SetSkeleton
    std::string title, description; // in the player's language
    std::string count;              // "3", "2-4", "+50%"
    bool isSingle = true;           // never more than one of it
    Purrfold::Rarity rarity{};
};

// None for what has no look: conditions of the player, offers, and things that the catalogue lacks.
std::optional<StuffDisplay> Describe(const StuffPointer& stuff);

std::string DescribeItem(const ItemData& item); // and what it costs to open
const Sprite* PictureOf(MoneyName name);
// The card around it.
const Sprite* FrameOf(Rarity rarity);

// Into an object with an Image, and a child "Figure" if it may show cats.
void ShowPicture(Object& view, const StuffDisplay& display, float figureScale = 1);

} // namespace Purrfold
