/*
 * Builds a page of collectible models for each type in the catalogue and counts on it what the
 * player knows and which cards still wait. The pages are built once, in the constructor; Count()
 * then rewrites their two counters in place, so pointers to pages stay good as long as the book
 * does. Sorted() and the known totals read those counters. OpenCard changes the player's lists but
 * no book, so a book must be counted again after it.
 */
#include "screens/collection/CollectionBook.h"

#include "board/rewards/WorldRewards.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffMoney.h"
#include "data/formats/TextTemplate.h"
#include "data/settings/AutomergerSettings.h"
#include "screens/collection/CollectionProgress.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

#include <algorithm>
#include <set>

namespace Purrfold {

namespace {

// A helper is shown as it looks at its first level.
const ICollectionItemData* HelperOf(const CollectionTypeData& type) {
    // Goes from the type's name to its helper, to that helper's levels, and to the view of the
    // first level. A type without a helper, or a helper without levels, gives null.
    const auto* helper = Service<IAutomergerTypeSettingsProvider>().GetSetting(type.Name);
    const auto* levels =
        helper ? Service<IAutomergerLevelSettingsProvider>().GetSettingsByModel(helper->LevelingModel)
               : nullptr;
    if (!levels || levels->empty()) return nullptr;
    return Service<IAutomergerViewSettingsProvider>().GetSetting(levels->front()->AnimKey);
}

CollectionPage MakePage(const CollectionTypeData& type, Helpers helpers) {
    CollectionPage page;
    page.type = &type;
    if (const auto* helper = helpers == Helpers::Shown ? HelperOf(type) : nullptr)
        page.models.push_back(helper);
    for (const ItemData* item : ItemLoader::Instance().GetCollectionItems(type))
        page.models.push_back(item);
    if (const auto* cats = CatLoader::Instance().GetCatsByType(&type))
        page.models.insert(page.models.end(), cats->begin(), cats->end());
    // Stable, so at equal levels the helper stays before things, and things before cats. The next
    // line needs this order, too: levels 1, 3 and 7 give a highest level of 7, and no models give
    // 0.
    std::ranges::stable_sort(page.models, {}, &ICollectionItemData::Level);
    page.maxLevel = page.models.empty() ? 0 : std::max(0, page.models.back()->Level);
    return page;
}

} // namespace

CollectionBook::CollectionBook(Helpers helpers) {
    for (const CollectionTypeData* type : ItemLoader::Instance().GetCollectionTypes())
        _pages.push_back(MakePage(*type, helpers));
    Count();
}

void CollectionBook::Count() {
    const PlayerJState& player = Player();
    // These sets hold views into the player's own strings, so they must not outlive this call. A
    // name listed twice counts once.
    const std::set<std::string_view> known(player.KnownItemsAndCats.begin(), player.KnownItemsAndCats.end()),
        waiting(player.ItemsAndCatsReadyForTap.begin(), player.ItemsAndCatsReadyForTap.end());
    const auto count = [](const auto& models, const auto& names) {
        return int(
            std::ranges::count_if(models, [&](const auto* model) { return names.contains(model->Name); }));
    };
    for (CollectionPage& page : _pages) {
        page.known = count(page.models, known);
        page.waiting = count(page.models, waiting);
    }
}

std::vector<const CollectionPage*> CollectionBook::Sorted() const {
    std::vector<const CollectionPage*> pages;
    for (const CollectionPage& page : _pages)
        if (page.maxLevel > 0) pages.push_back(&page);
    // 2 known of 5 gives 0 and comes first, 5 of 5 gives 1, 0 of 5 gives 2. Within a group the
    // order of the catalogue stays.
    std::ranges::stable_sort(pages, {}, [](const CollectionPage* page) {
        return page->IsUnknown() ? 2 : page->IsComplete() ? 1 : 0;
    });
    return pages;
}

const CollectionPage* CollectionBook::PageOf(const CollectionTypeData* type) const {
    const auto page = std::ranges::find(_pages, type, &CollectionPage::type);
    return page == _pages.end() ? nullptr : &*page;
}

const CollectionPage* CollectionBook::FirstWaiting() const {
    // The player's list leads, not the pages: the earliest name in it that has a page decides. A
    // helper's name is passed over when the book leaves helpers out.
    for (const std::string& name : Player().ItemsAndCatsReadyForTap)
        for (const CollectionPage& page : _pages)
            if (std::ranges::find(page.models, name, &ICollectionItemData::Name) != page.models.end())
                return &page;
    return nullptr;
}

int CollectionBook::KnownTypes() const {
    return int(std::ranges::count_if(_pages, [](const auto& page) { return page.known > 0; }));
}
int CollectionBook::KnownModels() const {
    int count = 0;
    for (const CollectionPage& page : _pages)
        count += page.known;
    return count;
}
int CollectionBook::AllModels() const {
    std::size_t count = 0;
    for (const CollectionPage& page : _pages)
        count += page.models.size();
    return int(count);
}

std::string CountText(std::string_view key, int count, int total) {
    return TextTemplate::Tpl(Translate(key),
                             {{"count", std::to_string(count)}, {"total", std::to_string(total)}});
}

bool IsWaiting(const ICollectionItemData& model) {
    const auto& waiting = Player().ItemsAndCatsReadyForTap;
    return std::find(waiting.begin(), waiting.end(), model.Name) != waiting.end();
}

// A waiting card is known already, so the difference is what was opened: 40 known with 3 waiting
// gives 37.
int OpenedCards() {
    return int(Player().KnownItemsAndCats.size()) - int(Player().ItemsAndCatsReadyForTap.Count());
}

bool OpenCard(const ICollectionItemData& model) {
    if (!IsWaiting(model)) return false;
    // Must be read before the name goes, because Remove is what raises the number: from 37 to 38,
    // say, which reaches a present at 38.
    const int before = OpenedCards();
    // The name goes before anything is paid, so a second call for this model ends at the check
    // above.
    Player().ItemsAndCatsReadyForTap.Remove(model.Name);
    RewardOptions options;
    options.RewardNames = {"collection"};
    if (!model.UnlockReward.empty())
        WorldRewards::Instance().GiveAtOnce(ToStuffList(model.UnlockReward), RewardSource::TAP, nullptr,
                                            options);
    for (const auto* row : ReachedBetween(CollectionRewards(), before, OpenedCards()))
        GiveCollectionReward(*row);
    return true;
}

} // namespace Purrfold
