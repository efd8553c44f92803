/*
 * Turns catalogue data into the words, pictures and prices that the item windows print. Absent
 * values become empty text or 0, so callers can print the result without checking first.
 */
#include "screens/items/ItemTexts.h"

#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/GameConfig.h"
#include "data/catalogue/ItemData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "engine/draw/Sprites.h"
#include "ui/stuff/StuffDisplay.h"

namespace Purrfold {

// An item without an image of its own is drawn by the sprite that bears its name.
const Sprite* PictureOf(const ItemData& item) {
    return &Service<Sprites>().Get(item.Image ? item.Image.Name() : item.Name);
}

std::string RarityText(Rarity rarity) {
    const auto& rarities = GameConfig::Instance().Rarities;
    const auto known = rarities.find(rarity);
    return known == rarities.end() ? "" : known->second.ToString();
}

std::string LevelLine(int level) {
    if (level <= 0) return {};
    return Translate("level") + " " + std::to_string(level);
}

// Starts with a space because callers append it straight to a sentence; for 0 or less even the
// space is left out.
std::string DescribeStack(int amount) {
    if (amount <= 0) return "";
    return " " + TextTemplate::Tpl(Translate(ConstantsLoader::Instance().Get().StackAmountDescriptionKey),
                                   {{"stackamount", std::to_string(amount)}});
}
std::string DescribeItem(const ItemData& item, int amount) {
    return DescribeItem(item) + DescribeStack(amount);
}

// Further currencies are ignored: a cost of 50 and then 3 gives 50.
int SellPriceOf(const CatItemData& data) {
    return data.SellCost.empty() ? 0 : data.SellCost.front().GetCount();
}

} // namespace Purrfold
