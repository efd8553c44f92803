/*
 * Lists what the board holds for the cats' book and carries out merges. Read fills _entries with
 * pointers into _known, which is not emptied while the book lives, so a pointer held by a card or
 * a waiting merge stays valid after its cat has gone. What such an entry says may be out of date,
 * and IsThere therefore asks the board again. A merge has two steps: PlanCatMerge picks entries
 * without touching the board, then MergeEntries checks them anew, draws the results and only after
 * that removes the old ones.
 */
#include "screens/collection/CatsBook.h"

#include "agents/CatMerging.h"
#include "agents/WorldCats.h"
#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "board/view/BoardSpace.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/settings/ShopItemSettings.h"
#include "state/board/LevelJState.h"
#include "state/debts/Debts.h"
#include "state/entities/CatState.h"
#include "state/entities/ItemState.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "state/settings/SettingsPreset.h"

#include <algorithm>

namespace Purrfold {

// ---- Entries

bool CatEntry::CanMerge() const {
    // A bubbled thing has no data and can't merge, nor can anything while there is no world.
    return data && data->MergeResult && World::Find();
}
// Either data or bubbled must be set: without data, bubbled is followed unasked.
const std::string& CatEntry::Name() const {
    return data ? data->Name : bubbled->Name;
}
const CollectionTypeData* CatEntry::Type() const {
    return data ? data->Type : bubbled->Type;
}

namespace {

// The id is that of the item's state, which is what entries keep. The board removes by the item's
// own Id, so Remove looks the item up here too.
const BoardItem* OnBoard(const World& world, std::int64_t id) {
    const auto items = world.board.Items();
    const auto found =
        std::ranges::find_if(items, [&](const BoardItem* item) { return item->State->ID == id; });
    return found == items.end() ? nullptr : *found;
}

} // namespace

// A cat is there while the level's state lists it. A thing must also be open to interaction, so
// one that is not stops the whole merge in MergeEntries.
bool CatEntry::IsThere() const {
    const World* world = World::Find();
    if (!world || !data) return false;
    if (data->IsCat()) return world->levelState.Cats.Contains(id);
    const BoardItem* item = OnBoard(*world, id);
    return item && item->CanInteract();
}

// A thing stands at its cell, a cat at its saved position. A thing that has left falls through to
// the next test, which lets only cats pass that are still there.
std::optional<Vec2> CatEntry::Place() const {
    const World* world = World::Find();
    if (!world || !data) return std::nullopt;
    if (const BoardItem* item = data->IsItem() ? OnBoard(*world, id) : nullptr) return PlaceOf(item->Cell);
    if (!data->IsCat() || !IsThere()) return std::nullopt;
    return FromSaved(data->CatState->Position.X, data->CatState->Position.Y);
}

// The first visible slot of that family wins, in the shop's order.
std::shared_ptr<ShopSlotState> OfferOf(const CollectionTypeData* type) {
    const World* world = World::Find();
    if (!world || !type) return nullptr;
    for (const auto& slot : world->levelState.ShopState.States)
        if (slot->IsVisible())
            if (const IShopItemData* good = slot->GetItem()->GetShopItemData(); good && good->Type == type)
                return slot;
    return nullptr;
}

// ---- The book

namespace {

// Won on the islands, and not unpacked at home yet.
std::shared_ptr<CatCollectionItemData> OnItsWay(const CatData& cat) {
    auto entry = std::make_shared<CatCollectionItemData>();
    entry->Name = cat.Name;
    entry->Label = cat.Label;
    entry->Level = cat.Level;
    entry->Power = cat.CatPower;
    entry->Type = cat.Type;
    return entry;
}

} // namespace

// Away from every board it tells who lives at home, and who is on the way there.
void CatsBook::ReadHome() {
    const LevelJState* home = Service<Location>().LevelState;
    // Read has already emptied _entries, so leaving here means an empty book.
    if (!home || !Service<Location>().IsMap()) return;
    for (const auto& [id, cat] : home->Cats)
        if (cat->GetProto()) {
            const auto& data = cat->GetCatCollectionItem();
            _entries.push_back(
                &_known.insert_or_assign({data.get(), 0}, CatEntry{data, nullptr, cat->ID}).first->second);
        }
    // One kind may be owed twice, and the key must tell the two apart: A, A, B are filed as (A,
    // 0), (A, 1), (B, 2). The key uses the catalogue's cat because OnItsWay builds a new record at
    // each reading.
    int number = 0;
    for (const CatData* cat : CatsOwedAtHome(*home))
        _entries.push_back(
            &_known.insert_or_assign({cat, number++}, CatEntry{OnItsWay(*cat), nullptr, 0}).first->second);
    for (const CatEntry* entry : _entries)
        Remember(entry->Name());
}

void CatsBook::Remember(const std::string& cat) {
    if (std::ranges::find(_seen, cat) == _seen.end()) _seen.push_back(cat);
}

void CatsBook::Read() {
    _entries.clear();
    const World* world = World::Find();
    const WorldCats* cats = WorldCats::Find();
    if (!world || !cats) return ReadHome();
    std::map<const void*, int> count;
    // The count tells apart entries that share a record: two bubbles with the same item become
    // (item, 0) and (item, 1). A known key is overwritten in place, and a std::map doesn't move
    // its nodes, so pointers from earlier readings see the new content.
    const auto add = [&](const void* record, CatEntry entry) {
        _entries.push_back(
            &_known.insert_or_assign({record, count[record]++}, std::move(entry)).first->second);
    };
    for (const ItemData* item : world->bubbles.GetCatCollectionItems())
        add(item, {nullptr, item, 0});
    for (const auto& data : cats->GetCollectionItems())
        add(data.get(), {data, nullptr, data->IsCat() ? data->CatState->ID : data->ItemState->ID});
    for (const CatEntry* entry : _entries)
        if (entry->data && entry->data->IsCat()) Remember(entry->Name());
}

// Keeps the order of the book, and PlanCatMerge takes from the front.
std::vector<const CatEntry*> CatsBook::Group(const std::string& name) const {
    std::vector<const CatEntry*> group;
    for (const CatEntry* entry : _entries)
        if (entry->data && entry->Name() == name) group.push_back(entry);
    return group;
}

int CatsBook::TotalPower(const CollectionTypeData* type) const {
    int power = 0;
    for (const CatEntry* entry : _entries)
        if (!type || entry->Type() == type) power += entry->Power();
    return power;
}

bool CatsBook::HasType(const CollectionTypeData* type) const {
    return std::ranges::any_of(_entries,
                               [&](const auto* entry) { return entry->data && entry->Type() == type; });
}

// Two passes, as the size of a group is known only once all entries are counted. Groups go by name
// but the answer by family: three A followed by five B of one family give a single entry, the
// first A, or the first B when fives are preferred.
std::vector<const CatEntry*> CatsBook::MergeableTypes() const {
    std::vector<const CatEntry*> found;
    std::map<std::string_view, int> groups;
    for (const CatEntry* entry : _entries)
        if (entry->CanMerge()) ++groups[entry->Name()];
    const bool prefersFive = SettingsPreset::GameSettings().preferCatFiveMerges;
    for (const CatEntry* entry : _entries)
        if (entry->CanMerge() && MergeSize(groups[entry->Name()], prefersFive) > 0 &&
            std::ranges::find(found, entry->Type(), &CatEntry::Type) == found.end())
            found.push_back(entry);
    return found;
}

bool CatsBook::CanMerge(const CollectionTypeData* type) const {
    const auto types = MergeableTypes();
    return std::ranges::find(types, type, &CatEntry::Type) != types.end();
}

// ---- Merging

int MergeSize(int groupSize, bool prefersFive) {
    // Five goes first whatever the setting. A group of 4 gives 3, or 0 when fives are preferred; a
    // group of 7 gives 5 and leaves two.
    if (groupSize >= 5) return 5;
    return groupSize >= 3 && !prefersFive ? 3 : 0;
}

// Gathers the whole group, then cuts it to the size that merges: of seven the first five stay.
// Five make 2 results, three make 1, and an empty plan makes 0, which callers take as nothing to
// do.
CatMerge PlanCatMerge(const CatsBook& book, const CatEntry& tapped) {
    CatMerge merge{book.Group(tapped.Name()), 0};
    const int size = tapped.CanMerge() ? MergeSize(int(merge.taken.size()),
                                                   SettingsPreset::GameSettings().preferCatFiveMerges)
                                       : 0;
    merge.taken.resize(std::size_t(size));
    merge.results = size == 5 ? 2 : size / 3;
    return merge;
}

namespace {

// Relies on the IsThere check in MergeEntries, which has found each entry on the board before the
// first one is removed.
void Remove(World& world, const CatEntry& entry) {
    if (entry.data->IsCat())
        WorldCats::Find()->RemoveCat(*entry.data->CatState);
    else
        world.board.Remove(OnBoard(world, entry.id)->Id, ItemRemoveSource::MERGE);
}

void Report(World& world, const CatEntry& tapped, int results) {
    const CatCollectionItemData& data = *tapped.data;
    // The prefix goes on both name and type, so a cat and a thing of the same name are counted
    // apart.
    const std::string prefix = data.IsCat() ? "cat_" : "", name = prefix + data.Name;
    const auto& tags = data.IsCat() ? CatLoader::Instance().Get(data.Name)->Tags
                                    : ItemLoader::Instance().Get(data.Name)->Tags;
    CountMerge(world.board, name, tags, results > 1);
    world.Report("MERGE", {{"item_type", prefix + data.Type->Name}, {"item_id", name}});
}

} // namespace

bool MergeEntries(const CatMerge& merge, const CatEntry& tapped) {
    World* world = World::Find();
    // Time has passed since the plan was made, so each entry is asked again, and one that has gone
    // stops the merge for all.
    if (!world || merge.taken.empty() || !std::ranges::all_of(merge.taken, &CatEntry::IsThere)) return false;

    // Drawn before anybody leaves: a merge into nothing must not cost a cat.
    RewardList results;
    for (int i = 0; i < merge.results; ++i)
        std::ranges::copy(CatMerging::DrawRewards(tapped.data->MergeResult), std::back_inserter(results));
    if (results.empty()) return false;
    const CatData* cat = tapped.data->IsCat() ? CatLoader::Instance().Get(tapped.Name()) : nullptr;
    // The bonus is drawn once, however many results there are. It comes after the test for empty
    // results, so a bonus alone can't carry a merge.
    if (cat) std::ranges::copy(CatMerging::DrawRewards(cat->MergeBonusResult), std::back_inserter(results));

    const Board::Act act(world->board);
    // It is remembered by the entry, which its state may take along.
    const CatEntry kept = tapped;
    for (const CatEntry* entry : merge.taken)
        Remove(*world, *entry);
    WorldRewards::Instance().GiveAndForget(results, RewardSource::MERGE);
    Report(*world, kept, merge.results);
    return true;
}

} // namespace Purrfold
