// Follows what the tables give, from boards, shops, quests and all else that a player meets, through rewards,
// chests and merges. Rewards are written for every item there is: that one exists says nothing yet.
#include "data/catalogue/ItemLoader.h"
#include "data/check/CheckParts.h"

#include <set>

namespace Purrfold {

namespace {

using Mention = DataReport::Mention;
using RecordName = std::pair<std::string, std::string>; // table, record

// Their records are met only where others name them.
const std::set<std::string, std::less<>> passedOn = {
    "items.csv", "cats.csv",       "rewards.csv",     "reward_choosers.csv", "choices.csv",
    "goods.csv", "shop_items.csv", "multi_stuff.csv", "level_items.csv"};

// They speak of things and give none.
bool OnlySpeaks(std::string_view table) {
    return table.ends_with("quest_aims.csv") || table.ends_with("quest_marks.csv") ||
           table == "item_parts.csv";
}

std::vector<std::string> TablesFor(NameKind kind) {
    switch (kind) {
    case NameKind::Item:
        return {"items.csv"};
    case NameKind::Cat:
        return {"cats.csv"};
    case NameKind::Reward:
        return {"rewards.csv"};
    case NameKind::RewardChooser:
        return {"reward_choosers.csv", "rewards.csv"};
    case NameKind::MultiStuff:
        return {"multi_stuff.csv"};
    case NameKind::Goods:
        return {"goods.csv"};
    case NameKind::Choice:
        return {"choices.csv"};
    case NameKind::LevelItem:
        return {"level_items.csv"};
    case NameKind::Unit:
    case NameKind::MergeResult:
    case NameKind::ItemOrReward:
        return {"items.csv", "cats.csv", "rewards.csv"};
    case NameKind::ShopItem:
        return {"shop_items.csv"};
    case NameKind::ShopItemData:
        return {"items.csv", "cats.csv", "goods.csv"};
    default:
        return {};
    }
}

class Given {
public:
    Given() {
        for (const Mention& mention : Service<DataReport>().Mentions())
            if (passedOn.contains(mention.table))
                _inside[{mention.table, mention.record}].push_back(&mention);
            else if (!OnlySpeaks(mention.table))
                Follow(mention);
        while (!_open.empty()) {
            const RecordName record = std::move(_open.back());
            _open.pop_back();
            for (const Mention* mention : _inside[record])
                Follow(*mention);
        }
    }
    bool Has(const ItemData& item) const { return _met.contains({"items.csv", item.Name}); }

private:
    void Follow(const Mention& mention) {
        const std::string names = LinesToCommas(mention.name); // a chooser may be a list
        for (const std::string& table : TablesFor(mention.kind))
            for (const std::string_view name : Split(names, ',')) {
                const auto [record, isNew] = _met.emplace(table, std::string(name));
                if (isNew) _open.push_back(*record);
            }
    }

    std::map<RecordName, std::vector<const Mention*>> _inside;
    std::set<RecordName> _met;
    std::vector<RecordName> _open;
};

} // namespace

void CheckAlbum() {
    const Given given;
    const ItemLoader& items = ItemLoader::Instance();
    for (const CollectionTypeData* type : items.GetCollectionTypes())
        for (const ItemData* item : items.GetCollectionItems(*type))
            if (!given.Has(*item))
                FaultAt("items", item->Name, "the album shows \"" + item->Name + "\", and nothing gives it");
}

} // namespace Purrfold
