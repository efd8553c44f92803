#include "data/formats/CatalogueLookups.h"

namespace Purrfold {

const ItemData* FindItem(std::string_view) { return nullptr; }
const CatData* FindCat(std::string_view) { return nullptr; }
const StuffWrappedData* FindGoods(std::string_view) { return nullptr; }
const PresetData* FindPreset(int) { return nullptr; }
std::optional<LevelItemNames> FindLevelItem(std::string_view) { return std::nullopt; }
std::string Translate(std::string_view key) { return std::string(key); }

} // namespace Purrfold
