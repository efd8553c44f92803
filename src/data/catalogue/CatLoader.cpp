/*
 * Turns the tables of cat types and cats into catalogue records that point at one another.
 * LoadTypes has to run before Load, because a cat is matched by name to an already stored type,
 * and both need an ItemLoader that can already answer for collection types. Load lists the address
 * of each cat it accepts under its collection type, and the queries by type answer from those
 * lists.
 */
#include "data/catalogue/CatLoader.h"

#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/RecordReader.h"
#include "data/formats/StuffKinds.h"

namespace Purrfold {

namespace {

constexpr float mergeEffectOpacity = 0.35f;

// The columns of "Data\cats".
enum CatCell {
    // The values count up from 0 and serve as cell indexes, so their order must match the table's
    // columns; MOVE_SPEED, for one, is cell 12.
    NAME,
    LABEL,
    DESCRIPTION,
    COAT,
    TYPE,
    TAGS,
    COLLECTION_TYPE,
    LEVEL,
    RARITY,
    NEXT,
    MERGE_BONUS,
    POWER,
    MOVE_SPEED,
    CARRY_SPEED,
    HARVEST_MULTIPLIER,
    MAX_STAMINA,
    MERGE_STAMINA_BOOST,
    SLEEP_DURATION,
    SELLABLE,
    WORTH,
    INTERACTION_RANGE,
    REST_DURATION,
    ATTACK_INITIATION_RANGE,
    ATTACK_DISTANCE_RANGE,
    DAMAGE,
    SELL_CONFIRM,
    UNLOCK_REWARD,
    MERGE_EFFECT_COLOR,
};

// A colour of four zeros passes through as it is; given the opacity, it would turn from nothing
// into a faint black.
Color ReadMergeEffectColor(const RecordReader& row) {
    const Color color = row.Color(MERGE_EFFECT_COLOR);
    return color == Color{0, 0, 0, 0} ? color : color.WithAlpha(mergeEffectOpacity);
}

CatData ReadCat(const RecordReader& row) {
    CatData cat;
    cat.Name = row.Text(NAME);
    cat.Label = row.TextKey(LABEL);
    cat.Description = row.TextKey(DESCRIPTION);
    cat.Tags = row.List(TAGS);
    // Read before the skeleton path, which depends on it: coat "grey" gives "cat/grey/kitten" at
    // level 1 and "cat/grey/" plus the cat's name from level 2 on.
    cat.Level = row.Int(LEVEL);
    // From its second level on a cat wears something.
    cat.Skeleton = "cat/" + row.Text(COAT) + "/" + (cat.Level > 1 ? cat.Name : "kitten");
    cat.Rarity = row.Rarity(RARITY);
    cat.MergeResult = row.MergeResult(NEXT, NameKind::Reward, "merge result");
    cat.MergeBonusResult = row.MergeResult(MERGE_BONUS, NameKind::Reward, "merge bonus");
    cat.CatPower = row.Int(POWER);
    cat.MoveSpeed = row.Float(MOVE_SPEED);
    cat.CarrySpeed = row.Float(CARRY_SPEED);
    cat.HarvestMultiplier = row.Float(HARVEST_MULTIPLIER);
    cat.MaxStamina = row.Int(MAX_STAMINA);
    cat.MergeStaminaBoost = row.Int(MERGE_STAMINA_BOOST);
    cat.SleepMultiplier = row.Float(SLEEP_DURATION, 1);
    cat.Sellable = row.Bool(SELLABLE);
    cat.SellCost = row.Money(WORTH);
    cat.SellConfirm = row.Bool(SELL_CONFIRM);
    cat.InteractionRange = row.Int(INTERACTION_RANGE);
    cat.RestDuration = row.Float(REST_DURATION);
    cat.AttackInitiationRange = row.Int(ATTACK_INITIATION_RANGE);
    cat.AttackDistanceRange = row.FloatRange(ATTACK_DISTANCE_RANGE);
    cat.Damage = row.Int(DAMAGE);
    cat.UnlockReward = row.Money(UNLOCK_REWARD);
    cat.MergeEffectColor = ReadMergeEffectColor(row);
    cat.AsStuff = std::make_shared<StuffCat>(cat.Name, 1);
    return cat;
}

} // namespace

void CatLoader::LoadTypes(const ItemLoader& items) {
    ReadTable("cat_types", [&](const RecordReader& row) {
        CatTypeData type;
        type.Name = row.Text(0);
        if (type.Name.empty()) {
            ReportFault("Empty cat type name");
            return;
        }
        const std::string tactics = row.Text(1), priorities = row.Text(2);
        for (const auto tactic : Split(tactics, ','))
            type.Tactics.push_back(ParseCatAction(tactic));
        for (const auto name : Split(priorities, ',')) {
            // Pushed before the check, so later names keep their rank: if the second of three is
            // unknown, the third still sits at index 2.
            type.CollectPriority.push_back(items.GetType(name));
            if (!type.CollectPriority.back())
                ReportFault("Unknown item type " + std::string(name) + " in CatType: " + type.Name);
        }
        type.CollectWithoutPriority = row.Bool(3);
        _types.Set(type.Name, type);
    });
}

void CatLoader::Load(const ItemLoader& items) {
    // One bad cat costs only itself.
    CsvTable::Load("Data\\cats").ForEachGuarded([&](const TableRow& cells) {
        const RecordReader row(cells);
        const std::string name = row.Text(NAME);
        const CatTypeData* catType = _types.Find(row.Text(TYPE));
        // Both lookups end the row before anything is stored, since CatData::GetTypeName follows
        // CatType without a check.
        if (!catType) {
            ReportFault("Unknown type " + row.Text(TYPE) + " of cat " + name);
            return;
        }
        const CollectionTypeData* type = items.GetType(row.Text(COLLECTION_TYPE));
        if (!type) {
            ReportFault("Unknown collection type " + row.Text(COLLECTION_TYPE) + " of cat " + name);
            return;
        }
        // ReadCat finishes before Set is entered, so a row that throws there stores nothing. The
        // lines below work on the stored cat, whose address _byType keeps.
        CatData& cat = _cats.Set(name, ReadCat(row));
        cat.CatType = catType;
        cat.Type = type;
        if (cat.Label.empty() || cat.Description.empty())
            ReportGap("Missing descriptive parameters of cat " + name);
        // The test must precede the next line, whose operator[] creates the entry and would make a
        // new type look already listed.
        if (!_byType.contains(type)) _collectionTypes.push_back(type);
        _byType[type].push_back(&cat);
    });
}

// Null, not an empty list, for a type that no loaded cat is of.
const std::vector<const CatData*>* CatLoader::GetCatsByType(const CollectionTypeData* type) const {
    const auto cats = _byType.find(type);
    return cats == _byType.end() ? nullptr : &cats->second;
}

} // namespace Purrfold
