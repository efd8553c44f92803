/*
 * Holds items that are off the board in floating bubbles and lets them back when tapped. The map
 * by id and the saved list share the same BubbleState objects, so a drag changes the saved state
 * directly, and creating or popping a bubble must change both. Items that the catalogue does not
 * know wait in UnknownItems and return in a new bubble when a later load knows them. A tap asks
 * MostAtOnce for a limit, then calls Release item by item; an emptied bubble goes.
 */
#include "board/WorldBubbles.h"

#include "board/CellSearch.h"
#include "board/World.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/LevelData.h"
#include "engine/base/Random.h"
#include "state/Clock.h"

#include <cmath>

namespace Purrfold {

namespace {

bool IsKnown(const BubbleItemData& item) {
    return ItemLoader::Instance().Get(item.Name) != nullptr;
}

// An unknown item could not leave its bubble, and an empty bubble could not pop.
void SetUnknownAside(BubbleState& bubble, LevelJState& board) {
    // The stable partition keeps the order in which the items will leave: A, unknown, B becomes A,
    // B with the unknown one at the tail.
    const auto unknown = std::stable_partition(bubble.Items.begin(), bubble.Items.end(), IsKnown);
    for (auto item = unknown; item != bubble.Items.end(); ++item)
        LogWarning("[WorldBubbles] Missing item: " + item->Name);
    board.UnknownItems.insert(board.UnknownItems.end(), unknown, bubble.Items.end());
    bubble.Items.erase(unknown, bubble.Items.end());
}

std::vector<BubbleItemData> TakeKnownAgain(LevelJState& board) {
    auto& aside = board.UnknownItems;
    const auto known = std::stable_partition(aside.begin(), aside.end(), std::not_fn(IsKnown));
    std::vector<BubbleItemData> items(known, aside.end());
    aside.erase(known, aside.end());
    return items;
}

// The ID goes along, so that Release can find the same state again instead of making a new item.
std::vector<BubbleItemData> AsBubbleItems(const std::vector<std::shared_ptr<ItemState>>& items) {
    std::vector<BubbleItemData> entries;
    for (const auto& item : items)
        entries.push_back({item->Name, item->Amount, item->ID});
    return entries;
}

// A generator begins its work anew when it comes back.
void RestartStore(ItemState& item) {
    if (!item.ItemStore) return;
    const std::int64_t now = NowSeconds();
    item.ItemStore->LastSpawnTime = now;
    item.ItemStore->NextSpawnTime = now - 10;
    item.NextSpawnTime = item.LastSpawnTime = now;
}

bool IsAmongOthers(const BubbleState& bubble, const LevelJState& board) {
    // Side by side at a distance of 1 is too near; one cell right and one down, about 1.41, is
    // not.
    constexpr float apart = 1.2f;
    return std::ranges::any_of(board.Bubbles, [&](const auto& other) {
        return std::hypot(other->X - bubble.X, other->Y - bubble.Y) < apart;
    });
}

} // namespace

WorldBubbles::WorldBubbles(World& world)
    : _world(world) {
    auto& saved = world.levelState.Bubbles;
    std::erase_if(saved, [&](const auto& bubble) {
        if (bubble) SetUnknownAside(*bubble, world.levelState);
        return !bubble || bubble->Items.empty();
    });
    // Numbered before anything new is made: Create adds to the saved list, too, and its bubbles
    // would get a second number here.
    for (const auto& bubble : saved)
        _bubbles[BubbleId(++_lastBubble)] = bubble;
    if (auto items = TakeKnownAgain(world.levelState); !items.empty())
        CreateAtInitialPosition(std::move(items));
    if (const auto strays = world.board.TakeStrays(); !strays.empty())
        CreateAtInitialPosition(AsBubbleItems(strays));
}

const BubbleState* WorldBubbles::Find(BubbleId bubble) const {
    const auto found = _bubbles.find(bubble);
    return found == _bubbles.end() ? nullptr : found->second.get();
}

BubbleId WorldBubbles::Create(CellCoords from, std::vector<BubbleItemData> items, BubbleColor color) {
    auto bubble = std::make_shared<BubbleState>();
    bubble->Items = std::move(items);
    bubble->BubbleColor = color;
    SetUnknownAside(*bubble, _world.levelState);
    // With only unknown items there is no bubble; they stay in UnknownItems.
    if (bubble->Items.empty()) return BubbleId::None;

    // It floats some cells to the upper right, but not off the board.
    constexpr float range = 4, top = 1; // above the first row the counters would hide it
    constexpr int tries = 20;           // rather where no other floats
    auto& random = Service<Random>();
    // The first round always sets a place; later ones run only while it is too near another
    // bubble. After 20 tries the last place is kept even so. The new bubble is not in the list
    // yet, so it can't be measured against itself.
    for (int i = 0; i < tries && (i == 0 || IsAmongOthers(*bubble, _world.levelState)); ++i) {
        const float right = random.Range(0.f, range), up = random.Range(0.f, range);
        bubble->X = std::clamp(float(from.X) + 0.5f + right, 0.f, float(_world.board.ColumnCount()));
        bubble->Y = std::clamp(float(from.Y) + 0.5f - up, top, float(_world.board.RowCount()));
    }

    const BubbleId id{++_lastBubble};
    _bubbles[id] = bubble;
    _world.levelState.Bubbles.push_back(bubble);
    _world.board.Tell(BubbleAppeared{id, from});
    OnBubbleAdded(*bubble);
    return id;
}

BubbleId WorldBubbles::Create(CellCoords from, ItemId item) {
    const Board::Act act(_world.board);
    const auto state = _world.board.Remove(item, ItemRemoveSource::BUBBLED);
    return state ? Create(from, AsBubbleItems({state})) : BubbleId::None;
}

BubbleId WorldBubbles::CreateAtInitialPosition(std::vector<BubbleItemData> items, BubbleColor color) {
    constexpr int scatter = 2;
    auto& random = Service<Random>();
    const CellCoords center = _world.levelData.Center;
    const int x = center.X + random.Range(-scatter, scatter), y = center.Y + random.Range(-scatter, scatter);
    return Create({x, y}, std::move(items), color);
}

void WorldBubbles::Drag(BubbleId bubble, float x, float y) {
    const auto found = _bubbles.find(bubble);
    if (found == _bubbles.end()) return;
    found->second->X = x;
    found->second->Y = y;
}

bool WorldBubbles::Release(BubbleId bubble, const BubbleItemData& entry, CellCoords below) {
    Board& board = _world.board;
    const ItemData& data = *ItemLoader::Instance().Get(entry.Name);
    const auto room = CollectNearestEmptyCells(board, below, 1, {data.Width, data.Height});
    if (room.empty()) return false;
    // An entry with an id takes up its old state while the board still has it; with 0, or an id
    // that is gone, a fresh item of that amount is made.
    const auto* known = entry.ItemId != 0 ? _world.levelState.Items.Find(entry.ItemId) : nullptr;
    const auto state = known ? *known : Board::NewItem(data, entry.Amount);
    RestartStore(*state);
    const ItemId item = board.Place(state, room[0]);
    board.Tell(ItemAppeared{item, entry.Name, room[0], ItemEntry::FromBubble, below, bubble});
    return true;
}

// A large bubble lets out a few at a time, so that half of the land stays free to play on. Who taps on all
// the same gets them, too.
std::size_t WorldBubbles::MostAtOnce(std::size_t held) const {
    constexpr std::size_t large = 6, few = 3;
    if (held <= large) return held;
    // With 40 cells of land, 26 of them empty, 6 are spare, so a bubble of 10 lets out 6. With 18
    // empty none would be spare, but 3 is the least.
    const int spare = _world.board.Indexes.EmptyFields.Count() - _world.board.CountLand() / 2;
    return std::clamp(std::size_t(std::max(0, spare)), few, std::max(few, held));
}

Refusal WorldBubbles::Tap(BubbleId id) {
    const auto found = _bubbles.find(id);
    if (found == _bubbles.end()) return Refusal::NoItem;
    const Board::Act act(_world.board);
    // A shared copy: the bubble must outlive its removal from both lists, for the signal at the
    // end.
    const auto bubble = found->second;
    // Rounds down below zero, too, as a drag sets no limit: -0.5 belongs to cell -1.
    const CellCoords below{int(std::floor(bubble->X)), int(std::floor(bubble->Y))};
    const std::size_t most = MostAtOnce(bubble->Items.size());
    std::size_t released = 0;
    while (!bubble->Items.empty() && released < most) {
        const BubbleItemData entry = bubble->Items.front();
        // An item leaves the bubble only when it stands on the board, so a lack of room loses
        // nothing. The ones behind it wait, even if they are smaller.
        if (!Release(id, entry, below)) break;
        bubble->Items.erase(bubble->Items.begin());
        ++released;
    }
    if (bubble->Items.empty()) {
        std::erase(_world.levelState.Bubbles, bubble);
        _bubbles.erase(id);
        _world.board.Tell(BubblePopped{id});
        OnBubbleRemoved(*bubble);
        return Refusal::None;
    }
    if (released > 0) _world.board.Tell(BubbleChanged{id});
    if (released == most) return Refusal::None; // the next tap brings more
    // Some may have come out: with 5 items and room for 2, 3 stay and the player still hears that
    // there is no room.
    return _world.Refuse(Refusal::NoRoom);
}

std::vector<const ItemData*>
WorldBubbles::GetCatCollectionItems(const std::vector<std::string>& excludeTags) const {
    std::vector<const ItemData*> items;
    for (const auto& [id, bubble] : _bubbles) {
        for (const BubbleItemData& entry : bubble->Items) {
            const ItemData* data = ItemLoader::Instance().Get(entry.Name);
            if (!data || !CatLoader::Instance().IsCatCollectionItem(data->Type)) continue;
            // An empty list excludes nothing. An item held twice is listed twice.
            if (std::ranges::find_first_of(data->Tags, excludeTags) == data->Tags.end())
                items.push_back(data);
        }
    }
    return items;
}

} // namespace Purrfold
