/*
 * Answers lookups by name or id from the loaders' shared instances, and turns to the game context
 * or a service for texts and for what the player knows. Callers of these functions need not deal
 * with the loaders themselves.
 */
#include "data/formats/CatalogueLookups.h"

#include "data/ConditionSources.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/GoodsLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/catalogue/SpeedLevelLoader.h"
#include "data/texts/TranslateManager.h"

namespace Purrfold {

const ItemData* FindItem(std::string_view name) {
    return ItemLoader::Instance().Get(name);
}
const CatData* FindCat(std::string_view name) {
    return CatLoader::Instance().Get(name);
}
const StuffWrappedData* FindGoods(std::string_view name) {
    return GoodsLoader::Instance().Get(name);
}
const PresetData* FindPreset(int id) {
    return PresetsLoader::Instance().Get(id);
}

std::optional<LevelItemNames> FindLevelItem(std::string_view name) {
    const LevelItemData* item = LevelItemLoader::Instance().Get(name);
    if (!item) return std::nullopt;
    return LevelItemNames{item->Name, item->ChestName, item->VaultName, item->CatPower};
}

// French sets a no-break space before the colon: "Prix" and "5" give "Prix : 5", and "Prix: 5" in
// other languages or when there are no texts.
std::string Labelled(std::string_view label, std::string_view value) {
    auto* texts = GameContext::Current().Find<ITranslateManager>();
    const bool isFrench = texts && texts->GetCurrentCulture().Code == "fr";
    return std::string(label) + (isFrench ? "\u00a0: " : ": ") + std::string(value);
}

std::string Translate(std::string_view key) {
    // Tools and tests may read tables without any texts.
    auto* texts = GameContext::Current().Find<ITranslateManager>();
    return texts ? texts->Get(key) : std::string(key);
}

// Goes by name alone, so entries of different kinds that share a name become known together.
bool CatalogueEntry::IsKnown() const {
    return Service<PlayerFigures>().Knows(Name);
}

} // namespace Purrfold
