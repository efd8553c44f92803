// How the screens speak of things on the board.
#pragma once

#include "data/catalogue/Rarity.h"

#include <string>

namespace Purrfold {

struct CatItemData;
struct ItemData;
struct Sprite;

const Sprite* PictureOf(const ItemData& item);
std::string RarityText(Rarity rarity);                      // in its colour
std::string LevelLine(int level);                           // "Level 3"; nothing for what has no levels
std::string DescribeStack(int amount);                      // a sentence to add; empty for what holds nothing
std::string DescribeItem(const ItemData& item, int amount); // with what it holds
int SellPriceOf(const CatItemData& data);                   // of the first currency

} // namespace Purrfold
