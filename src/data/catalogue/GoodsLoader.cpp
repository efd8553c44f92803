/*
 * Builds two catalogues: shop goods, each with a ready-made shop entry, and a sorted set of cat
 * nicknames from which a free one is drawn. Rows without a name are reported and left out of both.
 */
#include "data/catalogue/GoodsLoader.h"

#include "data/catalogue/RecordReader.h"
#include "engine/base/Random.h"

namespace Purrfold {

GoodsLoader::GoodsLoader() {
    ReadTable("goods", [this](const RecordReader& row) {
        GoodsData good;
        good.Name = row.Text(0);
        if (good.Name.empty()) {
            ReportFault("Empty shop_item name");
            return;
        }
        good.Title = row.OptionalTextKey(1);
        good.Image = row.Image(2);
        // It may stand for itself, over a few others, and then nothing would ever end.
        if (row.Text(3).starts_with("goods:")) {
            ReportFault("goods cannot stand for goods");
        } else {
            good.Stuff = row.Stuff(3);
        }
        good.Description = row.OptionalTextKey(4);
        good.TitleColor = row.Color(5);
        good.DescColor = row.Color(6);

        auto shopItem = std::make_shared<GoodsData::ShopItem>();
        shopItem->Name = good.Name;
        shopItem->Label = good.Title;
        shopItem->Description = good.Description;
        shopItem->AsStuff = good.Stuff;
        shopItem->ownType = {good.Name, good.Title, good.Description, good.Image, false, nullptr};
        // The type lives inside the same shared object as the entry that points to it. Copies of
        // the goods share that object, so the pointer stays good when the local one is stored and
        // then ends.
        shopItem->Type = &shopItem->ownType;
        good._shopItem = std::move(shopItem);
        _goods.Set(good.Name, good);
    });
}

NamesLoader::NamesLoader() {
    ReadTable("names", [this](const RecordReader& row) {
        if (row.Text(0).empty()) {
            ReportFault("Empty cat nick");
        } else {
            _names.insert(row.Text(0));
        }
    });
}

std::optional<std::string> NamesLoader::ChooseName(const std::set<std::string>& excludeNames) const {
    std::vector<std::string> free;
    // Both sets are sorted the same way, which set_difference requires.
    std::ranges::set_difference(_names, excludeNames, std::back_inserter(free));
    if (free.empty()) return std::nullopt;
    // Range must leave out its upper bound here: three free names allow the indices 0 to 2. The
    // check above keeps an empty list from being indexed.
    return free[std::size_t(Service<Random>().Range(0, int(free.size())))];
}

} // namespace Purrfold
