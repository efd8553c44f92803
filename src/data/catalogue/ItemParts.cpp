/*
 * Reads which items are stores or houses and with what settings. The part named in a row picks a
 * table of settings, and one shared template matches each "Name=value" line against it and writes
 * the member it points to. A new setting therefore needs a field and a line in its table, but no
 * new parsing code.
 */
#include "data/catalogue/ItemParts.h"

#include "data/catalogue/RecordReader.h"

#include <variant>

namespace Purrfold {

namespace {

template <class Part> struct PartSetting {
    std::string_view name;
    // Which of the two alternatives is held also decides how the value is parsed. A setting of a
    // third type would need an alternative here and a branch in ReadPart.
    std::variant<int Part::*, bool Part::*> member;
};

constexpr PartSetting<ItemStoreSettings> storeSettings[]{
    {"InitialCount", &ItemStoreSettings::InitialCount},
    {"MinSpace", &ItemStoreSettings::MinSpace},
    {"MaxSpace", &ItemStoreSettings::MaxSpace},
    {"InternalSpawn", &ItemStoreSettings::InternalSpawn},
    {"MinInternalSpawnTime", &ItemStoreSettings::MinInternalSpawnTime},
    {"MaxInternalSpawnTime", &ItemStoreSettings::MaxInternalSpawnTime},
    {"InternalSpawnTimerVisible", &ItemStoreSettings::InternalSpawnTimerVisible},
    {"OfflineSpawn", &ItemStoreSettings::OfflineSpawn},
    {"InternalGenerations", &ItemStoreSettings::InternalGenerations},
    {"ExternalSpawn", &ItemStoreSettings::ExternalSpawn},
    {"MinExternalSpawnTime", &ItemStoreSettings::MinExternalSpawnTime},
    {"MaxExternalSpawnTime", &ItemStoreSettings::MaxExternalSpawnTime},
    {"SpawnTimerVisible", &ItemStoreSettings::SpawnTimerVisible},
    {"AutoSpawnRange", &ItemStoreSettings::AutoSpawnRange},
    {"ConnectInternal", &ItemStoreSettings::ConnectInternal},
    {"ExternalGenerations", &ItemStoreSettings::ExternalGenerations},
    {"CollectByCat", &ItemStoreSettings::CollectByCat},
    {"TapSpawn", &ItemStoreSettings::TapSpawn},
    {"RemoveOnEmpty", &ItemStoreSettings::RemoveOnEmpty},
    {"UseBubblesOnSpawn", &ItemStoreSettings::UseBubblesOnSpawn},
};
constexpr PartSetting<CatHouseSettings> houseSettings[]{
    {"Spots", &CatHouseSettings::Spots},
    {"SleepDuration", &CatHouseSettings::SleepDuration},
};

template <class Part, std::size_t Count>
Part ReadPart(const std::vector<std::string>& lines, const PartSetting<Part> (&settings)[Count]) {
    Part part;
    for (const std::string& line : lines) {
        // Without an equals sign the whole line is the name and the value is empty. "Spots=3" has
        // it at 5, giving "Spots" and "3". "TapSpawn" gives 8, its full length, and the second min
        // holds the start of the value at 8, since substr throws beyond the end.
        const auto equals = std::min(line.find('='), line.size());
        const std::string_view name = std::string_view(line).substr(0, equals),
                               value = std::string_view(line).substr(std::min(equals + 1, line.size()));
        const auto setting = std::ranges::find(settings, name, &PartSetting<Part>::name);
        if (setting == std::end(settings)) {
            ReportFault("\"" + line + "\" is no setting");
        } else if (const auto* number = std::get_if<int Part::*>(&setting->member)) {
            part.*(*number) = IntegerParser::Parse(value, 0);
        } else {
            // Exactly "true" switches a setting on; any other text, "True" and "1" included,
            // switches it off.
            part.*std::get<bool Part::*>(setting->member) = value == "true";
        }
    }
    return part;
}

} // namespace

ItemPartsLoader::ItemPartsLoader() {
    ReadTable("item_parts", [this](const RecordReader& row) {
        const std::string item = row.Name(0, NameKind::Item), part = row.Text(1);
        // Each part has its own container, so an item may have several parts through several rows.
        // An automerger house has no settings, and its third column is not read.
        if (part == "ItemStore")
            _stores.Set(item, ReadPart(row.List(2), storeSettings));
        else if (part == "CatHouse")
            _houses.Set(item, ReadPart(row.List(2), houseSettings));
        else if (part == "AutomergerHouse")
            _automergerHouses.insert(item);
        else
            ReportFault("\"" + part + "\" is no part of an item");
    });
}

} // namespace Purrfold
