/*
 * Loads the types, levels and views of automergers, each from its own table into its own provider.
 * Every `Load` empties its containers first, so a repeated load starts afresh and repeated names
 * are sought only within one reading. Levels build on each other: a row takes over the tags of the
 * row before it in the same model, and `GetLevelByTags` relies on that order.
 */
#include "data/settings/AutomergerSettings.h"

#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/RecordReader.h"

namespace Purrfold {

namespace {

// The check comes before `Set`, so a repeated name throws and leaves the first record untouched.
template <class Record> void AddOnce(NameMap<Record>& records, const std::string& name, Record record) {
    if (records.Contains(name)) throw std::runtime_error(name + " stands here twice");
    records.Set(name, std::move(record));
}

// One shared tag is enough; if either list is empty the answer is false.
bool IsAnyOf(const std::vector<std::string>& tags, const std::vector<std::string>& wanted) {
    return std::ranges::find_first_of(tags, wanted) != tags.end();
}

// What is new to the level; the tags before it stay.
void AddTags(std::vector<std::string>& tags, std::vector<std::string> added) {
    // Looks in the growing list, so repeats within `added` go too: {a, b} with {b, c, c} becomes
    // {a, b, c}.
    for (auto& tag : added)
        if (std::ranges::find(tags, tag) == tags.end()) tags.push_back(std::move(tag));
}

} // namespace

std::string AutomergerViewSettings::Skeleton() const {
    // Cuts at the last underscore: "bunny_2" gives "automerger/bunny/2", and "big_bunny_2" gives
    // "automerger/big_bunny/2". Without one, `substr` takes the whole key and nothing follows:
    // "automerger/bunny".
    const auto form = AnimKey.rfind('_');
    return "automerger/" + AnimKey.substr(0, form) +
           (form == std::string::npos ? "" : "/" + AnimKey.substr(form + 1));
}

void CSVResourceAutomergerTypeSettingsProvider::Load() {
    _types = {};
    ReadTable("automerger_types", [this](const RecordReader& row) {
        // The braces fill `AutomergerTypeSettings` in the order of its fields, so moving a field
        // there means moving its cell here.
        AddOnce(_types, row.String(0),
                {row.String(0), row.String(1), row.Int(2), row.Money(3), row.String(4), row.Color(5),
                 row.Color(6), row.Color(7)});
    });
}

void CSVResourceAutomergerLevelSettingsProvider::Load() {
    // Destroys the levels, so pointers handed out before a reload must not be kept.
    _levels.clear();
    _all.clear();
    _byModel = {};
    ReadTable("automerger_levels", [this](const RecordReader& row) {
        AutomergerLevelSettings level;
        level.LevelingModel = row.String(0);
        level.Level = row.Int(1);
        level.Rarity = row.Rarity(2);
        if (level.Rarity == Rarity::NONE) throw std::invalid_argument("\"" + row.Text(2) + "\" is no rarity");
        // Null for a model's first row. Later rows copy the tags of the row before, whatever its
        // number, so the table has to list levels from low to high. Level 1 with "cat" and level 2
        // with "dog" leave level 2 with both.
        auto* earlier = _byModel.Find(level.LevelingModel);
        if (earlier) level.ItemsToMergeTags = earlier->back()->ItemsToMergeTags;
        AddTags(level.ItemsToMergeTags, row.Names(3, NameKind::Tag));
        level.NextLevelExp = row.Int(4);
        level.AnimKey = row.String(5);
        level.UpgradeBonusRewards = row.Names(6, NameKind::Reward);
        level.MoveSpeed = row.Float(7);
        level.MergeTimeMultiplyer = row.Float(8);

        // Each level has its own allocation, so its address holds while `_levels` grows; `_all`
        // and `_byModel` keep bare pointers to it.
        const auto* added = _levels.emplace_back(std::make_unique<AutomergerLevelSettings>(level)).get();
        _all.push_back(added);
        (earlier ? *earlier
                 : _byModel.Set(level.LevelingModel, std::vector<const AutomergerLevelSettings*>()))
            .push_back(added);
    });
}

// As tags are carried upwards, the first match in table order is the level that brought the tag
// in. An unknown model throws just like tags that no level merges.
int CSVResourceAutomergerLevelSettingsProvider::GetLevelByTags(std::string_view modelName,
                                                               const std::vector<std::string>& tags) const {
    if (const auto* levels = GetSettingsByModel(modelName))
        for (const auto* level : *levels)
            if (IsAnyOf(level->ItemsToMergeTags, tags)) return level->Level;
    throw std::out_of_range("[AutomergerSettings] no level of " + std::string(modelName) +
                            " merges these tags");
}

void CSVResourceAutomergerViewSettingsProvider::Load() {
    _views = {};
    ReadTable("automerger_views", [this](const RecordReader& row) {
        AutomergerViewSettings view;
        view.AnimKey = row.String(0);
        view.Type = ItemLoader::Instance().GetType(row.Text(5));
        if (!view.Type) {
            // Its name is its type's: without one nothing could ask for it.
            ReportFault("Unknown type " + row.Text(5) + " of automerger view " + view.AnimKey);
            return;
        }
        view.Name = view.Type->Name;
        view.Label = row.OptionalTextKey(1);
        view.Description = row.OptionalTextKey(2);
        view.Tags = row.List(3);
        view.AutomergerType = row.String(4);
        view.ColliderRadius = float(row.Int(6));
        view.ColliderYPos = float(row.Int(7));
        view.Level = row.Int(8);
        view.Rarity = row.Rarity(9);
        view.UnlockReward = row.Money(10);
        // The key is `AnimKey`, not `Name`: two views may share a type, but not an animation key.
        AddOnce(_views, view.AnimKey, view);
    });
}

} // namespace Purrfold
