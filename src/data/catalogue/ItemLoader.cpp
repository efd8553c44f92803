/*
 * Builds the catalogue of board items in one pass over three tables, then has the cat catalogue
 * filled from the same collection types. A row becomes a local record first; once stored in its
 * map, the address of the stored entry goes into the indexes by tag and by collection type. Those
 * indexes hold plain pointers, so the stored entries must stay where they are for as long as the
 * loader is used. The getters only read what the constructor has prepared.
 */
#include "data/catalogue/ItemLoader.h"

#include "data/catalogue/AviaryLoader.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/CollectionCards.h"
#include "data/catalogue/RecordReader.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/RewardChooserLoader.h"

#include <algorithm>

namespace Purrfold {

namespace {

// Compared with a tag letter by letter, case included.
constexpr std::string_view wonderItemsTag = "Wonders";

// The columns of "Data\items".
enum ItemCell {
    // The values count up from 0 and serve as column numbers: NAME is 0, SIZE is 8, MERGE_TIME is
    // 55. An entry put in the middle moves every later one, so the table must change with it.
    NAME,
    LABEL,
    DESCRIPTION,
    IMAGE,
    TYPE,
    TAGS,
    LEVEL,
    RARITY,
    SIZE,
    COLLECT,
    COLLECT_TIME,
    COLLECT_COOLDOWN,
    COLLECT_PRIORITY,
    FORCE_COLLECT,
    MERGE_GROUP,
    MERGE,
    MERGE_BONUS,
    MERGE_COUNT_BONUS,
    DROP_REWARD,
    DROP_REWARD_COOLDOWN,
    DROP_REWARD_CD_VISIBLE,
    DROP_REWARD_COST,
    SELL_COST,
    DISPOSABLE,
    DRAGGABLE,
    SELLABLE,
    DURABILITY,
    DURABILITY_RESTORE,
    BUBBLE_SCALE,
    AVIARY,
    AVIARY_STATES,
    CAT_POWER,
    FADE_TIME,
    FADE_REWARD,
    FADE_TIMER_VISIBLE,
    INTERNAL_SPAWN_REWARD,
    EXTERNAL_SPAWN_REWARD,
    MAX_MONEY_BONUS,
    UPGRADE_ITEM,
    UPGRADE_COST,
    UPGRADE_REWARD,
    IN_COLLECTION,
    BUILD_OBJ,
    BUILD_TIME,
    CREATE_REWARD,
    FIRST_DROP_REWARD,
    HEALTH_POINTS,
    ENEMY_BREAKABLE,
    CAT_BREAKABLE,
    BREAK_COUNT_RANGE,
    BREAK_INTO_REWARD,
    SELL_CONFIRM,
    TAP_CONFIRM,
    UNLOCK_REWARD,
    OFF_GRID,
    MERGE_TIME,
};

// "2x3" is two cells wide and three high.
void ReadSize(const std::string& text, ItemData& item) {
    // "2x3" gives the sides 2 and 3 and a Size of 6. "2" or "2x3x1" does not split into two sides
    // and throws, and so does "0x2", which the last check catches.
    const auto sides = Split(text, 'x');
    if (sides.size() != 2) throw std::invalid_argument("\"" + text + "\" is no size such as 2x3");
    item.Width = IntegerParser::Parse(sides[0], 1);
    item.Height = IntegerParser::Parse(sides[1], 1);
    item.Size = item.Width * item.Height;
    if (item.Width < 1 || item.Height < 1) throw std::invalid_argument("\"" + text + "\" covers no cell");
}

std::vector<std::string> ReadAviaryStates(const std::string& text) {
    std::vector<std::string> states;
    // Without this, a cell that stands for nothing would be split like any other and could yield a
    // state by that text.
    if (IsNothing(text)) return states;
    for (const auto state : Split(text, ','))
        states.emplace_back(state);
    return states;
}

void ReadDropReward(const RecordReader& row, ItemData& item) {
    item.DropReward = row.MergeResult(DROP_REWARD, NameKind::Reward, "drop reward");
    // Without a drop reward the cooldown stays at its default and its timer stays hidden, whatever
    // those two cells say. The cost is read by ReadItem in either case.
    if (!item.DropReward) return;
    item.DropRewardCooldown = row.FloatRange(DROP_REWARD_COOLDOWN);
    item.DropRewardCooldownVisible = row.Bool(DROP_REWARD_CD_VISIBLE);
}

// Turns one row into an item but stores nothing. A throw on the way, such as from a bad size,
// therefore leaves the catalogue without a half-read item. References to other tables become
// either a pointer, as with the aviary, or a checked kind of name that is looked up later, as with
// most rewards.
ItemData ReadItem(const RecordReader& row, const CollectionTypeData& type) {
    ItemData item;
    item.Name = row.Text(NAME);
    item.Label = row.TextKey(LABEL);
    item.Description = row.TextKey(DESCRIPTION);
    item.Image = row.Image(IMAGE);
    // A pointer and not a copy, so the type must outlive the item; LoadItem passes the entry kept
    // in _types.
    item.Type = &type;
    item.Tags = row.List(TAGS);
    item.Level = row.Int(LEVEL);
    item.Rarity = row.Rarity(RARITY);
    ReadSize(row.Text(SIZE), item);

    item.CollectResult = row.MergeResult(COLLECT, NameKind::Reward, "collected reward");
    // The time stays 0 when nothing is collected, while the cooldown and the priority are read
    // regardless.
    if (item.CollectResult) item.CollectTime = row.Float(COLLECT_TIME);
    item.CollectCooldown = row.FloatRange(COLLECT_COOLDOWN);
    item.CollectPriority = row.Int(COLLECT_PRIORITY);
    item.ForceCollect = row.Bool(FORCE_COLLECT);

    item.MergeGroup = row.String(MERGE_GROUP);
    item.MergeResult = row.MergeResult(MERGE, NameKind::MergeResult, "merge result");
    item.MergeBonusResult = row.MergeResult(MERGE_BONUS, NameKind::Reward, "merge bonus");
    item.MergeTime = row.Float(MERGE_TIME);
    // Only a range chooser can serve as the count bonus. For one of another kind the cast gives
    // null, the same value as for a cell that names nothing.
    if (const std::string chooser = row.Name(MERGE_COUNT_BONUS, NameKind::RewardChooser); !IsNothing(chooser))
        item.MergeCountBonus =
            dynamic_cast<const RewardChooserRangeData*>(RewardChooserLoader::Instance().Get(chooser));

    ReadDropReward(row, item);
    item.DropRewardCost = row.Money(DROP_REWARD_COST);
    item.FirstDropReward = row.Name(FIRST_DROP_REWARD, NameKind::Reward);

    item.Sellable = row.Bool(SELLABLE);
    item.SellCost = row.Money(SELL_COST);
    item.SellConfirm = row.Bool(SELL_CONFIRM);
    item.Disposable = row.Bool(DISPOSABLE);
    item.Draggable = row.Bool(DRAGGABLE);
    item.TapConfirm = row.Bool(TAP_CONFIRM);
    item.InCollection = row.Bool(IN_COLLECTION);
    item.OffGrid = row.Bool(OFF_GRID);
    item.Durability = row.Int(DURABILITY);
    item.DurabilityRestore = row.FloatRange(DURABILITY_RESTORE);
    item.BubbleScale = row.Float(BUBBLE_SCALE);
    item.CatPower = row.Int(CAT_POWER);
    item.UnlockReward = row.Money(UNLOCK_REWARD);

    if (const std::string aviary = row.Name(AVIARY, NameKind::Aviary); !IsNothing(aviary))
        item.Aviary = AviaryLoader::Instance().Get(aviary);
    item.AviaryStateNames = ReadAviaryStates(row.Text(AVIARY_STATES));
    // Without an aviary there is nothing to check the states against, and the names are kept as
    // read.
    for (const auto& state : item.AviaryStateNames)
        if (item.Aviary && !AviaryLoader::Instance().GetState(item.Aviary->Name, state))
            NoteFault("state \"" + state + "\" of " + item.Aviary->Name + " does not exist");

    item.FadeTime = row.FloatRange(FADE_TIME);
    item.FadeReward = row.MergeResult(FADE_REWARD, NameKind::ItemOrReward, "fade reward");
    item.FadeTimerVisible = row.Bool(FADE_TIMER_VISIBLE);

    item.InternalSpawnReward = row.Name(INTERNAL_SPAWN_REWARD, NameKind::Reward);
    item.ExternalSpawnReward = row.Name(EXTERNAL_SPAWN_REWARD, NameKind::Reward);
    item.CreateReward = row.Name(CREATE_REWARD, NameKind::Reward);
    item.MaxMoneyBonus = row.Money(MAX_MONEY_BONUS);

    item.UpgradeItemName = row.OptionalName(UPGRADE_ITEM, NameKind::Item, "upgraded item");
    item.UpgradeCost = row.Money(UPGRADE_COST);
    item.UpgradeReward = row.Name(UPGRADE_REWARD, NameKind::Reward);
    item.BuildItemName = row.OptionalName(BUILD_OBJ, NameKind::Item, "built item");
    item.BuildTime = row.Float(BUILD_TIME);

    item.HealthPower = row.Int(HEALTH_POINTS);
    item.EnemyBreakable = row.Bool(ENEMY_BREAKABLE);
    item.CatBreakable = row.Bool(CAT_BREAKABLE);
    item.BreakRewardCount = row.IntRange(BREAK_COUNT_RANGE);
    item.BreakIntoReward = row.Name(BREAK_INTO_REWARD, NameKind::Reward);

    // Made from the name and not from the address of this item, which is a local that ends with
    // the function.
    item.AsStuff = std::make_shared<StuffItem>(item.Name, 1);
    return item;
}

} // namespace

ItemLoader::ItemLoader() {
    // The order matters: LoadItem turns down an item whose type is not yet known, so the
    // collection types come before the items. The cats come last and receive this loader by
    // reference, because its constructor is still running.
    ReadTable("collection_types", [this](const RecordReader& row) { LoadType(row); });
    ReadTable("shop_item_types", [this](const RecordReader& row) { LoadShopType(row); });
    ReadTable("items", [this](const RecordReader& row) { LoadItem(row); });
    CatLoader::Instance().LoadTypes(*this);
    CatLoader::Instance().Load(*this);
}

void ItemLoader::LoadType(const RecordReader& row) {
    CollectionTypeData type;
    type.Name = row.Text(0);
    type.Label = row.TextKey(1);
    type.Description = row.TextKey(2);
    type.Image = row.Image(3);
    type.InCollection = row.Bool(4);
    row.Names(5, NameKind::Reward);
    type.ComboResult = ComboResultParser::Parse(row.Text(5));
    // A type turned down here never reaches _types, so LoadItem will later report its items as
    // being of an unknown type and leave them out too.
    if (!type.Image.HasValidContent()) {
        ReportFault("Wrong image of item type " + type.Name + " (can't get sprite [" + row.Text(3) + "]");
        return;
    }
    // From here on the stored entry is used, since the local one ends with this call and its
    // address is kept below.
    const CollectionTypeData& added = _types.Set(type.Name, type);
    if (!added.InCollection) return;
    _collectionTypes.push_back(&added);
    // The subscript alone makes an empty list, so a type with a page has its own list even if no
    // item ever joins it.
    _collectionItems[&added];
}

void ItemLoader::LoadShopType(const RecordReader& row) {
    ShopItemTypeData type;
    type.Name = row.Text(0);
    type.Label = row.TextKey(1);
    type.Description = row.TextKey(2);
    type.Image = row.Image(3);
    type.Condition = row.Condition(4);
    // Shop types have a map of their own, so turning one down here does not affect the items,
    // which look only among the collection types.
    if (!type.Image.HasValidContent()) {
        ReportFault("Wrong image of item type " + type.Name);
        return;
    }
    _shopTypes.Set(type.Name, type);
}

void ItemLoader::LoadItem(const RecordReader& row) {
    const std::string name = row.Text(NAME), typeName = row.Text(TYPE);
    // Looked up before the rest of the row is read, because ReadItem needs a type to point to.
    const CollectionTypeData* type = GetType(typeName);
    if (!type) {
        ReportFault("Unknown type " + typeName + " of item " + name);
        return;
    }
    // The indexes below must point to this stored item, not to the value that ReadItem returned.
    const ItemData& item = _items.Set(name, ReadItem(row, *type));
    // A gap in the texts is reported, but the item stays in the catalogue and is indexed like the
    // others.
    if (item.Label.empty() || item.Description.empty())
        ReportGap("Missing descriptive parameters of item " + name);
    if (HasCard(item)) _collectionItems[type].push_back(&item);
    // An item with two tags is listed under both. The names of wonders are also kept apart, so
    // that IsWonder needs a single lookup and no walk through an item's tags.
    for (const auto& tag : item.Tags) {
        _byTag[tag].push_back(&item);
        if (tag == wonderItemsTag) _wonders.insert(name);
    }
}

// The result follows the order of the names asked for and, within one tag, the order in which the
// items were loaded. If the first tag holds box and lamp and the second lamp and vase, the answer
// is box, lamp, vase: the second lamp is already in the set of those met. A tag that no item
// carries adds nothing.
std::vector<const ItemData*> ItemLoader::GetTags(const std::vector<std::string>& names) const {
    std::vector<const ItemData*> items;
    std::set<const ItemData*> met;
    for (const auto& name : names) {
        const auto tagged = _byTag.find(name);
        if (tagged == _byTag.end()) continue;
        for (const ItemData* item : tagged->second)
            if (met.insert(item).second) items.push_back(item);
    }
    return items;
}

const std::vector<const ItemData*>& ItemLoader::GetCollectionItems(const CollectionTypeData& type) const {
    // The result is a reference, so the empty answer has to outlive the call. The map cannot
    // supply one by subscript, as that would add an entry and this method is const.
    static const std::vector<const ItemData*> none;
    const auto items = _collectionItems.find(&type);
    return items == _collectionItems.end() ? none : items->second;
}

} // namespace Purrfold
