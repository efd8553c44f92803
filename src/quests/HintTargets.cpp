#include "quests/HintTargets.h"

#include "board/CellSearch.h"
#include "board/World.h"
#include "data/catalogue/ItemLoader.h"

#include <algorithm>
#include <map>

namespace Purrfold {

namespace {

constexpr std::string_view clouds = "clouds", keyCloud = "key_cloud", goldCloud = "gold_cloud", land = "land",
                           bubble = "_bubble";

using BoardItems = std::vector<const BoardItem*>;

SignPlace MiddleOf(const BoardItem& item, CellCoords at) {
    return {float(at.X) + float(item.Width() - 1) / 2, float(at.Y) + float(item.Height() - 1) / 2};
}

// Like items beside a place. One that can't be moved is the best company: the others have to come to it.
enum class Company { None, Loose, Fixed };

Company CompanyAt(const Board& board, const BoardItem& item, CellCoords at) {
    Company company = Company::None;
    ForNearestCells(board, at, {item.Width(), item.Height()}, [&](CellCoords cell) {
        const BoardItem* other = board.ItemAt(cell);
        if (!other || other == &item || other->Data != item.Data || !board.At(cell).IsRevealed()) return;
        const bool isLoose = other->Data->Draggable && board.IsAwake(*other);
        company = std::max(company, isLoose ? Company::Loose : Company::Fixed);
    });
    return company;
}

struct HelpfulDrop {
    const BoardItem* item = nullptr;
    CellCoords to;
    int wakes = 0, merges = 0, way = 0;
    Company company = Company::None;

    // Waking land counts most, then merging at all, then five at once, then what the item comes to lie
    // beside, then a short way.
    bool IsBetterThan(const HelpfulDrop& other) const {
        const auto worth = [](const HelpfulDrop& drop) {
            return std::tuple(drop.wakes, drop.merges > 0, drop.merges >= 5, drop.company, -drop.way);
        };
        return !other.item || worth(*this) > worth(other);
    }
};

bool IsFull(const Board& board) {
    return std::ranges::none_of(board.Cells(), [&](CellCoords cell) { return board.IsEmpty(cell); });
}

// The best drop of one of these items, all of one kind, beside another of them; or onto it, where
// nothing else merges.
HelpfulDrop FindDrop(const World& world, const BoardItems& alike, int tries) {
    const Board& board = world.board;
    const bool isFull = IsFull(board);
    HelpfulDrop best;
    const auto consider = [&](const BoardItem& item, CellCoords to, bool isOnto = false) {
        if (to == item.Cell || (!isOnto && !board.IsEmpty(to, item.Id)) || --tries < 0) return;
        const DropPlan plan = PlanDrop(board, item, to, world.merging.RulesFor(item));
        if (plan.refusal != Refusal::None || (isOnto && plan.merging.empty())) return;
        const Company company = CompanyAt(board, item, to);
        // What merges nothing has to better the item's company, or it would be carried to and fro.
        if (plan.merging.empty() && company <= CompanyAt(board, item, item.Cell)) return;
        HelpfulDrop drop{&item, to, 0, int(plan.merging.size()), GetDistance(item.Cell, to), company};
        for (const ItemId merged : plan.merging)
            if (const BoardItem* other = board.Find(merged)) drop.wakes += !board.IsAwake(*other);
        if (drop.IsBetterThan(best)) best = drop;
    };
    for (const BoardItem* item : alike) {
        if (world.hand.CanLift(item->Id) != Refusal::None) continue;
        const bool mergesOnto = isFull || world.merging.RulesFor(*item).onlyOnto;
        for (const BoardItem* other : alike) {
            if (other == item) continue;
            if (mergesOnto) consider(*item, other->Cell, true);
            ForNearestCells(board, other->Cell, {other->Width(), other->Height()},
                            [&](CellCoords cell) { consider(*item, cell); });
        }
    }
    return best;
}

// What can be seen of the board's items, by name.
std::map<std::string, BoardItems> VisibleItems(const Board& board) {
    std::map<std::string, BoardItems> items;
    for (const BoardItem* item : board.Items())
        if (board.At(item->Cell).IsRevealed() && item->Data->MergeResult) items[item->Name()].push_back(item);
    return items;
}

constexpr std::size_t fewestToMerge = 3;

HelpfulDrop FindDropTowards(const World& world, std::string_view target) {
    const auto items = VisibleItems(world.board);
    const ItemData* wanted = ItemLoader::Instance().Get(target);
    // On a crowded board any good one will do.
    constexpr int mostTries = 800, mostOfAKind = 150;
    const int tries = std::min(mostOfAKind, mostTries / std::max(1, int(items.size())));
    HelpfulDrop best;
    int bestLevel = 0;
    for (const auto& [name, alike] : items) {
        const ItemData& kind = *alike.front()->Data;
        const bool helps =
            target == land || (wanted && kind.Type == wanted->Type && kind.Level <= wanted->Level);
        if (!helps || alike.size() < fewestToMerge) continue;
        const HelpfulDrop drop = FindDrop(world, alike, tries);
        if (!drop.item) continue;
        // Of a chain the piece nearest to its end, if it can merge at once.
        const bool isBetter = target == land || !best.item ? drop.IsBetterThan(best)
                                                           : std::pair(drop.merges > 0, kind.Level) >
                                                                 std::pair(best.merges > 0, bestLevel);
        if (isBetter) {
            best = drop;
            bestLevel = kind.Level;
        }
    }
    return best;
}

// Suns and sparks heal when they are tapped.
const BoardItem* FindHealer(const World& world) {
    if (!world.deadLand.CanHealAround()) return nullptr;
    for (const BoardItem* item : world.board.Items())
        if (item->Data->DropReward && std::ranges::find(item->Data->Tags, "Sun") != item->Data->Tags.end() &&
            world.items.CanTap(item->Id) == Refusal::None)
            return item;
    return nullptr;
}

// Each is named by the lock that it has; an ordinary one has to be open for the player's cats.
std::optional<HintSpot> FindCloud(const World& world, std::string_view target) {
    const Clouds& all = world.clouds;
    const CloudLock lock = target == goldCloud  ? CloudLock::Purchase
                           : target == keyCloud ? CloudLock::Key
                                                : CloudLock::CatPower;
    for (int region = 0; region < int(all.Regions().size()); ++region) {
        if (all.CellsOf(region).empty() || all.LockOf(region) != lock) continue;
        if (lock == CloudLock::CatPower ? all.CanOpen(region) : all.IsSignVisible(region))
            return HintSpot{all.SignOf(region), {}};
    }
    return std::nullopt;
}

// The uppermost that lets this item out first.
std::optional<HintSpot> FindBubble(const World& world, std::string_view item) {
    std::optional<HintSpot> spot;
    for (const auto& [id, waiting] : world.bubbles.All())
        if (!waiting->Items.empty() && waiting->Items.front().Name == item)
            spot = HintSpot{{waiting->X - 0.5f, waiting->Y - 0.5f}, {}, true};
    return spot;
}

std::optional<HintSpot> AsSpot(const HelpfulDrop& drop) {
    if (!drop.item) return std::nullopt;
    return HintSpot{MiddleOf(*drop.item, drop.item->Cell), MiddleOf(*drop.item, drop.to)};
}

std::optional<HintSpot> FindMarked(const World& world, const QuestMark& mark) {
    const bool hasCell = mark.X != 0 || mark.Y != 0;
    std::string_view target = mark.TargetName;
    if (target == clouds || target == keyCloud || target == goldCloud) return FindCloud(world, target);
    if (target.ends_with(bubble)) { // or where it came to lie
        target.remove_suffix(bubble.size());
        if (const auto floating = FindBubble(world, target)) return floating;
    }
    if (mark.Type == QuestMarkType::SWIPE && !hasCell) {
        const HelpfulDrop drop = FindDropTowards(world, target);
        const BoardItem* healer = target == land && drop.wakes == 0 ? FindHealer(world) : nullptr;
        if (healer) return HintSpot{MiddleOf(*healer, healer->Cell), {}};
        return AsSpot(drop);
    }
    for (const BoardItem* item : world.board.Items()) {
        const bool isMeant = item->Name() == target || std::ranges::count(item->Data->Tags, target) > 0;
        if (!isMeant || !world.board.IsAwake(*item) || !item->CanInteract()) continue;
        HintSpot spot{MiddleOf(*item, item->Cell), {}};
        const bool isStore = mark.Type == QuestMarkType::TAP && ItemStores::SettingsOf(*item);
        if (isStore && !world.stores.CanTap(item->Id)) continue; // it is empty
        if (mark.Type != QuestMarkType::SWIPE) return spot;
        const CellCoords to{mark.X, mark.Y};
        if (to == item->Cell || CheckDropArea(world.board, *item, to) != Refusal::None) continue;
        spot.to = MiddleOf(*item, to);
        return spot;
    }
    return std::nullopt;
}

} // namespace

std::optional<HintSpot> FindHintSpot(const World& world, const QuestMark& mark) {
    const auto spot = FindMarked(world, mark);
    if ((spot && !spot->isBubble) || !IsFull(world.board)) return spot;
    const auto merge = AsSpot(FindDropTowards(world, land));
    return merge ? merge : spot;
}

} // namespace Purrfold
