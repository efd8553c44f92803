/*
 * Looks up the names that the tables mention and lets the DataReport tell those that do not exist.
 * ResolveNames first collects the names that no single loader can answer for, such as tags, quests
 * and sprites, and then maps each NameKind to a function that says whether a name exists. It
 * resolves in rounds until the report expects nothing more. The loaders should have been opened
 * before, since the names to look up come from reading their cells.
 */
#include "data/catalogue/AviaryLoader.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/EnemiesLoader.h"
#include "data/catalogue/EventsLoader.h"
#include "data/catalogue/GoodsLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/LevelLoader.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/catalogue/QuestLoader.h"
#include "data/catalogue/SeasonsLoader.h"
#include "data/catalogue/SpeedLevelLoader.h"
#include "data/check/CheckParts.h"
#include "data/formats/ConditionsLoader.h"
#include "data/rewards/BoostersLoader.h"
#include "data/rewards/ChoicesLoader.h"
#include "data/rewards/RewardChooserLoader.h"
#include "data/rewards/RewardLoader.h"
#include "data/settings/ShopItemSettings.h"
#include "data/tables/CsvTable.h"
#include "data/tables/FileLoader.h"
#include "data/texts/TranslateSettingsProvider.h"
#include "engine/draw/Sprites.h"
#include "engine/files/Resources.h"

#include <filesystem>

namespace Purrfold {

namespace {

using Names = std::set<std::string, std::less<>>;

// Get may read the record at this moment, and the record may then mention further names; the loop
// in ResolveNames counts on that.
template <class Loader> bool IsIn(std::string_view name) {
    return Loader::Instance().Get(name) != nullptr;
}

// "cat_tabby_1" and "tabby_1" are both that cat.
template <class Loader> bool IsBehind(std::string_view prefix, std::string_view name) {
    // Only the prefixed form passes: "cat_tabby_1" is looked up as "tabby_1", while a bare
    // "tabby_1" fails here. Callers that accept both ask IsIn as well.
    return name.starts_with(prefix) && IsIn<Loader>(name.substr(prefix.size()));
}

// Accepts an item, cat or enemy by its bare name, and cats and enemies with their prefix too.
bool IsUnit(std::string_view name) {
    return IsIn<ItemLoader>(name) || IsIn<CatLoader>(name) || IsIn<EnemiesLoader>(name) ||
           IsBehind<CatLoader>("cat_", name) || IsBehind<EnemiesLoader>("enemy_", name);
}
// Narrower than IsUnit: a cat needs its "cat_" here, so a bare "tabby_1" passes only if an item or
// a reward has that name.
bool IsMergeResult(std::string_view name) {
    return IsIn<ItemLoader>(name) || IsBehind<CatLoader>("cat_", name) || IsIn<RewardLoader>(name);
}
// A chooser, or rewards and choosers between commas or on lines.
bool IsChooser(std::string_view name) {
    // The whole text is tried as the name of one chooser before it is taken apart.
    if (RewardChooserLoader::Instance().Contains(name)) return true;
    const std::string names = LinesToCommas(name);
    // One unknown part fails the whole text: "chest_a,coins_b" needs both, each as a chooser or as
    // a reward. Parts that mean nothing are passed over.
    return std::ranges::all_of(Split(names, ','), [](std::string_view part) {
        return IsNothing(part) || RewardChooserLoader::Instance().Contains(part) || IsIn<RewardLoader>(part);
    });
}

// Tags have no table of their own. A tag exists when at least one item, cat or enemy carries it.
Names CollectTags() {
    Names tags;
    for (const auto* item : ItemLoader::Instance().GetAll())
        tags.insert(item->Tags.begin(), item->Tags.end());
    for (const auto* cat : CatLoader::Instance().GetAll())
        tags.insert(cat->Tags.begin(), cat->Tags.end());
    for (const auto* enemy : EnemiesLoader::Instance().GetAll())
        tags.insert(enemy->Tags.begin(), enemy->Tags.end());
    return tags;
}

// Quests are spread over the player's, season, daily and level tables. A name from one of them is
// enough, whichever table mentions it; CheckQuestNames tells names that occur twice.
Names CollectQuests(const std::vector<std::string>& levels) {
    Names names;
    const auto add = [&](const QuestMap& quests) {
        for (const auto* quest : quests.InOrder())
            names.insert(quest->Name);
    };
    add(QuestLoader::LoadPlayerQuests());
    add(QuestLoader::LoadSeasonQuests());
    add(QuestLoader::LoadDailyQuests());
    for (const auto& level : levels)
        add(QuestLoader::LoadLevelQuests(level));
    return names;
}

// What the picture lists and the packed atlases have; empty when there is neither.
class KnownSprites {
public:
    // The lists are read first and the atlases loaded after them; Has consults both, so the two
    // must be done before the first question.
    KnownSprites() {
        for (const auto& root : Service<Resources>().Roots())
            ReadLists(root / "art");
        Service<Sprites>().Load();
    }
    bool Has(std::string_view name) const {
        // Without lists and without atlas pages there is nothing to compare with, so every name
        // passes instead of each sprite becoming a fault.
        const bool isUnknowable = _listed.empty() && Service<Sprites>().PageFiles().empty();
        return isUnknowable || _listed.contains(name) || Service<Sprites>().Find(name);
    }

private:
    void ReadLists(const std::filesystem::path& folder) {
        std::error_code missing;
        // A root without an "art" folder is skipped: the error code turns the failure into an
        // empty loop.
        for (const auto& file : std::filesystem::directory_iterator(folder, missing)) {
            if (file.path().extension() != ".csv") continue;
            // Loaded by its name below "art", not by the path that was found. If two roots hold
            // the same list it is loaded twice, and the set drops the repeats.
            const CsvTable list = CsvTable::Load("art\\" + file.path().stem().string());
            // The position of the "name" column: a header of id, name, page gives 1.
            const auto name = std::size_t(std::ranges::find(list.Header(), "name") - list.Header().begin());
            list.ForEach([&](const TableRow& row) { _listed.insert(row.Text(name)); });
        }
    }
    Names _listed;
};

} // namespace

void ResolveNames(const std::vector<std::string>& levels) {
    // These sets, and the sprites and texts below, are captured by reference in the lookups, so
    // they must outlive the loop at the end.
    const Names tags = CollectTags(), quests = CollectQuests(levels);
    const KnownSprites sprites;
    const auto& texts = Service<ITranslateSettingsProvider>();
    // Resolve is called just for the kinds in this map, so a new NameKind needs an entry here.
    // Levels are compared with the folders, not with the level list.
    const std::map<NameKind, DataReport::Exists> lookups = {
        {NameKind::Item, IsIn<ItemLoader>},
        {NameKind::Cat, IsIn<CatLoader>},
        {NameKind::Enemy, IsIn<EnemiesLoader>},
        {NameKind::Reward, IsIn<RewardLoader>},
        {NameKind::RewardChooser, IsChooser},
        {NameKind::MultiStuff, IsIn<MultiStuffLoader>},
        {NameKind::Goods, IsIn<GoodsLoader>},
        {NameKind::Booster, IsIn<BoostersLoader>},
        {NameKind::Choice, IsIn<ChoicesLoader>},
        {NameKind::Preset,
         [](const auto& id) { return PresetsLoader::Instance().Get(std::stoi(id)) != nullptr; }},
        {NameKind::SpecialOffer, IsIn<SpecialOfferLoader>},
        {NameKind::OfferGroup, IsIn<OfferGroupsLoader>},
        {NameKind::OffersShowcase, IsIn<OffersShowcaseLoader>},
        {NameKind::TimedChest, IsIn<TimedChestLoader>},
        {NameKind::Level, [&](const auto& name) { return std::ranges::find(levels, name) != levels.end(); }},
        {NameKind::LevelItem, IsIn<LevelItemLoader>},
        {NameKind::Event, [](const auto& name) { return name == EventHere || IsIn<EventsLoader>(name); }},
        {NameKind::Season, IsIn<SeasonsLoader>},
        {NameKind::Quest, [&](const auto& name) { return quests.contains(name); }},
        {NameKind::Condition, IsIn<ConditionsLoader>},
        {NameKind::Text, [&](const auto& key) { return texts.HasKey(key); }},
        {NameKind::Sprite, [&](const auto& name) { return sprites.Has(name); }},
        {NameKind::Aviary, IsIn<AviaryLoader>},
        {NameKind::Template, [](const auto& name) { return FileLoader::Exists(name, "xml"); }},
        {NameKind::Unit, IsUnit},
        {NameKind::MergeResult, IsMergeResult},
        {NameKind::ItemOrReward,
         [](const auto& name) { return IsIn<ItemLoader>(name) || IsIn<RewardLoader>(name); }},
        {NameKind::Tag, [&](const auto& name) { return tags.contains(name); }},
        {NameKind::CollectionType,
         [](const auto& name) { return ItemLoader::Instance().GetType(name) != nullptr; }},
        {NameKind::ShopItem,
         [](const auto& name) { return Service<IShopItemSettingsProvider>().Settings().Contains(name); }},
        {NameKind::ShopItemData,
         [](const auto& name) {
             // The data behind a shop item may be an item, a cat or goods, all by their bare
             // names.
             return IsIn<ItemLoader>(name) || IsIn<CatLoader>(name) || IsIn<GoodsLoader>(name);
         }},
    };
    // One round may not be enough: a reward read late in it can name an item after the items were
    // resolved, and the next round picks that up.
    auto& report = Service<DataReport>();
    // Looking a record up may read it, and then it names others.
    while (report.HasExpected())
        for (const auto& [kind, exists] : lookups)
            report.Resolve(kind, exists);
}

} // namespace Purrfold
