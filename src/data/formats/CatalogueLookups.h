// The few catalogue records that cells and stuff values look up, each at first use: catalogue and formats
// need each other. Every function gives none for a name that the catalogue lacks. Defined in
// catalogue/CatalogueLookups.cpp.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Purrfold {

struct CatData;
struct ItemData;
struct PresetData;
struct Sprite;
struct StuffWrappedData;

const ItemData* FindItem(std::string_view name);
const CatData* FindCat(std::string_view name);
const StuffWrappedData* FindGoods(std::string_view name);
const PresetData* FindPreset(int id);

struct LevelItemNames {
    std::string Item, Chest, Vault;
    int CatPower = 0;
};
std::optional<LevelItemNames> FindLevelItem(std::string_view name);

std::string Translate(std::string_view key);
std::string Labelled(std::string_view label,
                     std::string_view value); // "Points: 12", as the language writes it

} // namespace Purrfold
