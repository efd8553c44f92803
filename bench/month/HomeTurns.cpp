/*
 * Plays one turn at home: the chores are tried in a fixed order, and the first that succeeds ends
 * the turn and gives its name. A chore therefore gets its chance only when those before it found
 * nothing to do. Most pick an item from the board and then tap it or drop it somewhere, through
 * the same checks that guard the world's own calls. Between turns only the number of purchases of
 * each good is remembered here; the rest is read anew from the world and the player.
 */
#include "month/HomeTurns.h"

#include "agents/CatMerging.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/AviaryLoader.h"
#include "data/catalogue/CatData.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/ItemParts.h"
#include "data/rewards/RewardLoader.h"
#include "data/settings/ShopItemSettings.h"
#include "quests/QuestEnding.h"
#include "quests/WorldQuests.h"
#include "state/money/MaxMoney.h"
#include "state/money/Sale.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

std::string HomeTurns::Act(World& world, WorldAgents& agents) {
    // Decides between filling and emptying the board: above tight the chores that bring items may
    // run, at tight or below one item is sold instead.
    const int free = world.board.Indexes.EmptyFields.Count();
    if (Claim(world)) return "errand";
    if (OpenCloud(world)) return "cloud";
    if (UseKey(world)) return "key";
    if (Merge(world)) return "merge";
    if (MergeCats(world, agents)) return "cats";
    if (TakeMoney(world)) return "money";
    if (Brighten(world)) return "sun";
    if (TakeTimedChest()) return "timed chest";
    if (free > tight && Unpack(world)) return "unpack";
    if (Improve(world)) return "improve";
    if (WakeAHelper(agents)) return "helper";
    if (free > tight && Shop(world, agents)) return "shop";
    if (free > tight && TakeFromStore(world)) return "store";
    if (free <= tight && MakeRoom(world)) return "sell";
    // The work is only requested here and done later by a cat, so the answer is waits and not the
    // name of a finished chore.
    if (free > tight && SendACat(world)) return waits;
    return {};
}

// The first match in the board's order, or null. Items that can't be interacted with or aren't
// awake are dropped before the test, so the tests needn't ask.
template <class Test> const BoardItem* HomeTurns::FindItem(const World& world, Test test) {
    for (const BoardItem* item : world.board.Items())
        if (item->CanInteract() && world.board.IsAwake(*item) && test(*item)) return item;
    return nullptr;
}

// Only a reward counts as success. After any other result the turn goes on to the next chore.
bool HomeTurns::Tap(World& world, const BoardItem& item) {
    return world.items.CanTap(item.Id) == Refusal::None &&
           world.items.Tap(item.Id, Confirmed::Yes) == TapResult::RewardGiven;
}

bool HomeTurns::Drop(World& world, ItemId item, CellCoords to) {
    return world.hand.Lift(item) == Refusal::None && world.hand.Drop(to) == Refusal::None;
}

bool HomeTurns::Claim(const World&) const {
    for (const QuestPointer& quest : WorldQuests::Instance().Quests())
        if (quest->Status == QuestStatus::FINISHED) {
            // The quest is passed as a parameter, which the coroutine keeps in its own frame. A
            // capture would belong to this local lambda and be gone once the method returns, while
            // the claim may still be running.
            const auto claim = [](QuestPointer one) -> Task<> { co_await QuestEnding::Claim(one); };
            Spawn(claim(quest)).Release();
            return true;
        }
    return false;
}

// The first region that can open decides: if its tap ends in anything else, no other region is
// tried this turn.
bool HomeTurns::OpenCloud(World& world) const {
    for (int region = 0; region < int(world.clouds.Regions().size()); ++region)
        if (world.clouds.CanOpen(region)) return world.clouds.Tap(region) == CloudTap::Opened;
    return false;
}

bool HomeTurns::UseKey(World& world) const {
    // A cell whose key isn't on the board is passed over. Once a key is found, its drop decides
    // the answer, even when refused.
    for (const CellCoords cell : world.board.Cells())
        if (const std::string key = world.board.At(cell).KeyItem();
            !key.empty() && world.board.IsActive(cell))
            if (const BoardItem* item =
                    FindItem(world, [&](const BoardItem& one) { return one.Name() == key; }))
                return Drop(world, item->Id, cell);
    return false;
}

// ---- Merging: at home one is dropped onto another, and those beside them join in.

bool HomeTurns::Bring(World& world, const std::vector<const BoardItem*>& alike) {
    // For items of one cell this means touching, corners included: at X = 4 and 5 the distance 1
    // is below 2, at 4 and 6 it is not.
    const auto areNear = [](const BoardItem& a, const BoardItem& b) {
        return std::abs(a.Cell.X - b.Cell.X) < a.Width() + b.Width() &&
               std::abs(a.Cell.Y - b.Cell.Y) < a.Height() + b.Height();
    };
    // Tells what a drop would do before anything is lifted, so the search below can go through
    // many pairs and move one item at the end.
    const auto plan = [&](const BoardItem& item, CellCoords at) {
        return PlanDrop(world.board, item, at, world.merging.RulesFor(item));
    };
    // First choice: two already lie together, and a third dropped onto one of them would merge.
    // The plan is asked for each third, as nearness alone doesn't promise a merge.
    for (const BoardItem* target : alike)
        for (const BoardItem* other : alike) {
            if (other == target || !areNear(*target, *other)) continue;
            for (const BoardItem* third : alike)
                if (third != target && third != other && !plan(*third, target->Cell).merging.empty())
                    return Drop(world, third->Id, target->Cell);
        }
    // No merge is in reach, so one item is laid beside another to make a pair for a later turn.
    // Items already near the target stay put; otherwise they would be moved around it turn after
    // turn.
    for (const BoardItem* target : alike)
        for (const CellCoords step : {CellCoords{target->Width(), 0},
                                      {-target->Width(), 0},
                                      {0, target->Height()},
                                      {0, -target->Height()}}) {
            const CellCoords cell{target->Cell.X + step.X, target->Cell.Y + step.Y};
            if (!world.board.IsCell(cell)) continue;
            for (const BoardItem* other : alike)
                if (other != target && !areNear(*target, *other) &&
                    plan(*other, cell).refusal == Refusal::None)
                    return Drop(world, other->Id, cell);
        }
    return false;
}

bool HomeTurns::Merge(World& world) const {
    // Bring needs a target, a neighbour and a third, hence 3. The upper limit keeps its triple
    // loop small: 8 items make at most 8 x 7 x 6 = 336 combinations.
    constexpr int fewest = 3, most = 8;
    for (const auto& [name, cells] : world.board.Indexes.ItemsToMerge.All()) {
        if (int(cells.size()) < fewest) continue;
        std::vector<const BoardItem*> alike;
        for (const CellCoords cell : cells) {
            const BoardItem* item = world.board.ItemAt(cell);
            // The index lists cells, some of whose items may not be liftable now, so the number is
            // checked again before Bring. A kind that can't be brought together leaves the turn to
            // the next.
            if (item && item->CanInteract() && world.hand.CanLift(item->Id) == Refusal::None)
                alike.push_back(item);
            if (int(alike.size()) == most) break;
        }
        if (int(alike.size()) >= fewest && Bring(world, alike)) return true;
    }
    return false;
}

bool HomeTurns::MergeCats(World& world, WorldAgents& agents) const {
    (void)world;
    constexpr std::size_t enough = 5;
    std::map<std::string, std::vector<std::int64_t>> alike;
    // Hidden cats, those with nothing to merge into and those carrying an item are left out.
    for (const auto& cat : agents.cats.All())
        if (!cat->isHidden && cat->data.MergeResult && !cat->state->HasItem())
            alike[cat->state->Name].push_back(cat->Id());
    for (auto& [name, cats] : alike) {
        if (cats.size() < enough) continue;
        // Exactly five go in: of seven alike, two stay as they are. They meet at the first one's
        // place, cut to whole cells, so {12.7, 8.2} becomes {12, 8}.
        cats.resize(enough);
        const Vec2 place = agents.cats.Find(cats.front())->Place();
        return CatMerging::Merge(agents, cats, {int(place.x), int(place.y)});
    }
    return false;
}

// ---- What lies ready

bool HomeTurns::Unpack(World& world) const {
    if (!world.bubbles.All().empty()) {
        const auto before = world.board.Revision();
        const BubbleId bubble = world.bubbles.All().begin()->first;
        // A refused tap still counts when the revision has moved, because the board is then no
        // longer the one this turn began with. Otherwise the chests get their chance.
        if (world.bubbles.Tap(bubble) == Refusal::None || world.board.Revision() != before) return true;
    }
    const BoardItem* chest = FindItem(world, [&](const BoardItem& item) {
        // The captain sells his for real money.
        if (std::ranges::count(item.Data->Tags, "Chests") == 0 || item.Name() == "chest_captain")
            return false;
        // A chest without a reward, or with one that can't be found, is passed over. The rest must
        // be affordable, tappable and free of waiting time, so that the tap below can be expected
        // to give something.
        const RewardData* inside =
            item.Data->DropReward ? RewardNamed(item.Data->DropReward->GetOne()) : nullptr;
        if (!inside || !ItemStores::IsFilmReady(*inside)) return false;
        return Player().Money->HasMoney(item.Data->DropRewardCost) &&
               world.items.CanTap(item.Id) == Refusal::None && world.items.SecondsToReward(item.Id) == 0;
    });
    return chest && Tap(world, *chest);
}

bool HomeTurns::TakeMoney(World& world) const {
    const auto isGift = [&](const BoardItem& item) {
        const bool isMoney = std::ranges::count(item.Data->Tags, "Money") > 0;
        return (isMoney || item.Data->DropRewardCooldownVisible) && world.items.SecondsToReward(item.Id) == 0;
    };
    // Goes on to the next gift when a tap gives nothing. FindItem would return the same first item
    // each turn, and one stubborn gift would block those behind it.
    for (const BoardItem* item : world.board.Items())
        if (item->CanInteract() && world.board.IsAwake(*item) && isGift(*item) && Tap(world, *item))
            return true;
    return false;
}

bool HomeTurns::Brighten(World& world) const {
    // Without land to heal, the suns are kept.
    if (!world.deadLand.CanHealAround()) return false;
    const BoardItem* sun =
        FindItem(world, [](const BoardItem& item) { return std::ranges::count(item.Data->Tags, "Sun") > 0; });
    if (!sun) return false;
    // Three ways to use a sun, in this order: tap it if it drops a reward, spend it where it lies,
    // or move it next to dead land so that a later turn can spend it.
    if (sun->Data->DropReward) return Tap(world, *sun);
    // A spring wants to stand beside grey land.
    if (world.deadLand.SpendHealingItem(sun->Id) == Refusal::None) return true;
    // Only the four sides count, not the corners. A neighbour may lie off the board, so IsCell is
    // asked before IsEmpty.
    for (const CellCoords grey : world.board.Indexes.BoundaryDeadFields.Cells())
        for (const CellCoords cell : {CellCoords{grey.X + 1, grey.Y},
                                      {grey.X - 1, grey.Y},
                                      {grey.X, grey.Y + 1},
                                      {grey.X, grey.Y - 1}})
            if (world.board.IsCell(cell) && world.board.IsEmpty(cell)) return Drop(world, sun->Id, cell);
    return false;
}

bool HomeTurns::TakeFromStore(World& world) const {
    // With carrots at their maximum, the carrot stores are left alone.
    const bool hasCarrots =
        Player().Money->GetMoneyValue(MoneyName::CARROTS) >= MaxMoney::Instance().Get(MoneyName::CARROTS);
    const BoardItem* fullest = nullptr;
    // Looks for the largest stock; among equals the earlier stays, so of 5, 8 and 8 the first 8 is
    // tapped.
    for (const BoardItem* item : world.board.Items())
        if (item->CanInteract() && world.stores.CanTap(item->Id) &&
            !(hasCarrots && item->Name() == "store_carrot") &&
            (!fullest || world.stores.StockOf(item->Id) > world.stores.StockOf(fullest->Id)))
            fullest = item;
    return fullest && Tap(world, *fullest);
}

bool HomeTurns::TakeTimedChest() const {
    TimedChest& chests = Player().TimedChest;
    for (int place = 0; place < TimedChest::SlotCount; ++place) {
        // The lowest place that is Ready or Locked decides the turn; places in another state are
        // passed over. For a ready one the comma calls GetChest and then answers true.
        const ChestState state = chests.GetChestState(place);
        if (state == ChestState::Ready) return chests.GetChest(), true;
        if (state == ChestState::Locked) return chests.OpenChest(place);
    }
    return false;
}

bool HomeTurns::SendACat(World& world) const {
    // Leaves out items that have a worker or are already wanted, so the same work isn't requested
    // again while it waits for a cat.
    const BoardItem* work = FindItem(world, [&](const BoardItem& item) {
        return item.WorkerOf(ItemJob::Collect) == 0 && item.WorkerOf(ItemJob::Build) == 0 &&
               std::ranges::count(world.collecting.WantedItems, item.Id) == 0 &&
               (world.collecting.CanCollect(item) || world.collecting.CanBuild(item));
    });
    WorldCats* cats = WorldCats::Find();
    // A cat is free when it is visible, has stamina and carries nothing. Without one, a request
    // would only add to the queue.
    const bool isAnyFree = cats && std::ranges::any_of(cats->All(), [](const auto& cat) {
                               return !cat->isHidden && cat->state->Stamina() > 0 && !cat->state->HasItem();
                           });
    if (!work || !isAnyFree) return false;
    world.collecting.RequestWork(work->Id);
    return true;
}

// ---- Growing

bool HomeTurns::Improve(World& world) const {
    // Items that can be upgraded come before aviaries, and the first one found settles the answer.
    const BoardItem* ruin = FindItem(world, [&](const BoardItem& item) {
        return !item.Data->UpgradeItemName.empty() && world.items.CanUpgrade(item.Id) == Refusal::None;
    });
    if (ruin) return world.items.Upgrade(ruin->Id) == Refusal::None;
    // Null for an item without an aviary, so the test below asks this before it reads the cost.
    const auto next = [](const BoardItem& item) {
        return item.State->Aviary ? item.State->Aviary->NextStateProto() : nullptr;
    };
    const BoardItem* aviary = FindItem(world, [&](const BoardItem& item) {
        return next(item) && world.items.CanUpgradeAviary(item.Id) == Refusal::None &&
               Player().Money->HasMoney(next(item)->Cost);
    });
    return aviary && world.items.UpgradeAviary(aviary->Id, next(*aviary)->Cost) == Refusal::None;
}

// Names the money the player should hold on to: what alone is missing for an upgrade. Shop reads
// it for goods he could do without.
std::set<MoneyName> HomeTurns::SavedFor(const World& world) {
    std::set<MoneyName> saved;
    const auto consider = [&](const MoneyList& price) {
        std::set<MoneyName> missing;
        for (const StuffMoney& money : price)
            if (Player().Money->GetMoneyValue(money.Name) < money.GetCount()) missing.insert(money.Name);
        // A price of 10 carrots and 3 gems, with 12 carrots and 1 gem in hand, lacks only gems, so
        // gems are saved. If both are missing the goal is too far off, and nothing is held back
        // for it.
        if (missing.size() == 1) saved.merge(missing);
    };
    for (const BoardItem* item : world.board.Items()) {
        if (!world.board.IsAwake(*item)) continue;
        if (!item->Data->UpgradeItemName.empty()) consider(item->Data->UpgradeCost);
        // Relies on the answer None to mean that the item has an aviary with a next state.
        if (world.items.CanUpgradeAviary(item->Id) == Refusal::None)
            consider(item->State->Aviary->NextStateProto()->Cost);
    }
    return saved;
}

bool HomeTurns::WakeAHelper(WorldAgents& agents) const {
    const auto& types = Service<IAutomergerTypeSettingsProvider>().GetSettings();
    for (const AutomergerTypeSettings* type : types) {
        const auto helper = agents.automergers.GetAutomergerByType(type->TypeName);
        // A new helper arrives asleep, so waking him is left to a later turn. That takes at least
        // 3 carrots.
        if (!helper && Player().CatPower() >= type->UnlockCatPower)
            return bool(agents.automergers.AddAutomerger(*type, AutomergerStatus::SLEEP,
                                                         agents.cats.GetRandomPosition()));
        if (helper && helper->IsSleeping() && Player().Money->GetMoneyValue(MoneyName::CARROTS) > 2)
            return agents.automergers.ActivateAutomerger(*helper);
    }
    return false;
}

bool HomeTurns::IsWorthIt(const std::string& good, const World& world, const WorldAgents& agents) {
    // Counts the resting form and the building site too: a bush, a bush_rest and a site_bush make
    // three, enough to stop buying bushes.
    const auto count = [&](const std::string& name) {
        const auto& items = world.board.Indexes.ItemsByName;
        return items.GetCount(name) + items.GetCount(name + "_rest") + items.GetCount("site_" + name);
    };
    const int cats = int(agents.cats.All().size());
    int beds = 0;
    for (const BoardItem* item : world.board.Items())
        if (const auto* house = ItemPartsLoader::Instance().CatHouse(item->Name());
            house && world.board.IsAwake(*item))
            beds += house->Spots;
    // The checks below run from top to bottom and the first that knows the good answers for it. A
    // good none of them knows is bought only if it is a chest.
    const auto isOne = [&](std::initializer_list<std::string_view> names) {
        return std::ranges::count(names, good) > 0;
    };
    // Houses and cats pull each other along. With 15 cats and 10 beds both are wanted: 10 is below
    // 15, and above 15 / 2, which is 7 in whole numbers. Houses stop once each cat has a bed, cats
    // at 40.
    if (isOne({"house_1", "house_2"})) return beds < cats;
    if (isOne({"tabby_1", "calico_1", "siamese_1", "bengal_1", "persian_1"}))
        return cats < 40 && beds > cats / 2;
    if (isOne({"burrow"})) return count(good) == 0 && !agents.automergers.All().empty();
    if (good.starts_with("store_") || isOne({"tree", "bush", "boulder", "pond", "meadow"}))
        return count(good) < 3;
    if (isOne({"sun_2", "sun_3"})) return world.deadLand.CanHealAround();
    if (good.starts_with("carrot"))
        return !agents.automergers.All().empty() && Player().Money->GetMoneyValue(MoneyName::CARROTS) < 5;
    return good.starts_with("chest_");
}

// At most a few of a kind in one visit, and never the last of his gems. What he has already waits while he
// saves for a landmark.
bool HomeTurns::Shop(World& world, const WorldAgents& agents) {
    constexpr int mostOfAKind = 2, keptGems = 10;
    // Something he already knows, carrots apart. Only such goods have to wait for savings.
    const auto isLuxury = [&](const std::string& good) {
        return std::ranges::count(Player().KnownItemsAndCats, good) > 0 && !good.starts_with("carrot_");
    };
    const std::set<MoneyName> saved = SavedFor(world);
    const auto isSaved = [&](const StuffMoney& money) { return saved.contains(money.Name); };
    for (const auto& slot : world.levelState.ShopState.States) {
        if (!slot->IsVisible() || slot->IsRequiresSlots() || slot->IsSoldOut()) continue;
        const IShopItemData* good = slot->GetItem()->GetShopItemData();
        // A slot that depends on others is a present: its price is empty, so the limits on gems
        // and savings don't hold it back.
        const bool isPresent = !slot->GetData()->RequiredSlots.empty();
        const MoneyList price =
            isPresent ? MoneyList() : FixPrice(slot->GetItem()->GetCostWithProgress(slot->Bought()));
        const int gems = GetGemsCost(price);
        if (!good || !IsWorthIt(good->Name, world, agents) || _boughtAt[good->Name] >= mostOfAKind) continue;
        if (isLuxury(good->Name) && std::ranges::any_of(price, isSaved)) continue;
        // With 25 gems a price of 15 is fine, as 10 remain; 16 would leave 9 and is passed over.
        // Goods that cost no gems skip this check.
        if (gems > 0 && Player().Money->GetMoneyValue(MoneyName::GEMS) - gems < keptGems) continue;
        // Handed to Sell together with the price, so that a delivery that doesn't succeed can be
        // told from a sale.
        const auto give = [&] {
            return WorldRewards::Instance().GiveStuffsNoBubble({good->AsStuff}, RewardSource::SHOP, nullptr,
                                                               {},
                                                               Camera::Stays) == RewardCheckResult::SUCCESS;
        };
        if (Sell({price, "level_shop", give}) != SaleAnswer::Sold) continue;
        // The books change only after a completed sale. The number bought feeds
        // GetCostWithProgress, so the next piece is priced by it.
        if (slot->Countable) --slot->Count;
        slot->SetBought(slot->Bought() + 1);
        world.levelState.ShopState.ItemBought(*slot);
        ++_boughtAt[good->Name];
        Service<QuestReports>().ProgressAim("buy", {good->Name});
        Service<QuestReports>().ProgressAim("buy_tag", {good->Tags});
        // One purchase a turn: what is worth buying and what is saved for are worked out afresh
        // before the next.
        return true;
    }
    return false;
}

// What is worth least goes.
bool HomeTurns::MakeRoom(World& world) const {
    const BoardItem* least = nullptr;
    // Compares only the count of the first price and not which money it is. An item without a sale
    // price is worth 0 and goes first.
    const auto worth = [](const BoardItem& item) {
        return item.Data->SellCost.empty() ? 0 : item.Data->SellCost.front().GetCount();
    };
    // Only items of one cell are considered, and of equals the earlier one. The sale waits until
    // the loop is over, so the list isn't changed while it is read.
    for (const BoardItem* item : world.board.Items())
        if (world.board.IsAwake(*item) && item->Width() * item->Height() == 1 &&
            world.items.CanSell(item->Id) == Refusal::None && (!least || worth(*item) < worth(*least)))
            least = item;
    return least && world.items.Sell(least->Id) == Refusal::None;
}

} // namespace Purrfold
