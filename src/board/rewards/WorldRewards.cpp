/*
 * Hands out rewards, the stuff in them and old debts. Give runs a reward by its method: the stuff
 * goes to the grid, into a bubble, through a chest or into a debt, and GiveStuff passes single
 * pieces on to GiveByKind. GiveTogether serves both bubbles and Pay; it returns what could not be
 * given, which GiveAtOnce and Pay treat as still owed. The world is looked up anew on the way and
 * not stored, since there may be none, and an Act is held while stuff is put on the board.
 */
#include "board/rewards/WorldRewards.h"

#include "board/CellSearch.h"
#include "board/Neighbours.h"
#include "board/World.h"
#include "board/rewards/RewardWindows.h"
#include "board/rewards/StuffGivers.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/LevelData.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"
#include "state/debts/Debts.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {
using enum RewardCheckResult;

int SearchRange(const RewardOptions& options) {
    return options.Range > 0 ? options.Range : SEARCH_RANGE;
}

// What things are thrown out of decides how far they fly.
CellSize SizeOf(const ItemState* sourceItem) {
    const ItemData* data = sourceItem ? sourceItem->GetProto() : nullptr;
    return data ? CellSize{data->Width, data->Height} : CellSize{};
}

// Puts in one size per copy, so a 2 by 1 item with count 3 asks for three such places. Unknown
// items and those off the grid take no cells. Centre, range and thrower's size must stay as in
// GiveItemNow, or this could promise room that is not found there.
bool HasRoomForItems(const World& world, const StuffList& stuffs, const ItemState* sourceItem,
                     const RewardOptions& options) {
    std::vector<CellSize> sizes;
    for (const auto& item : RewardCompiler::SplitStuff<StuffItem>(stuffs).Found)
        if (const ItemData* data = ItemLoader::Instance().Get(item->Name); data && !data->OffGrid)
            sizes.insert(sizes.end(), std::size_t(std::max(0, item->GetCount())),
                         {data->Width, data->Height});
    return HasRoomForAll(world.board, options.Coords.value_or(world.levelData.Center), sizes,
                         SearchRange(options), SizeOf(sourceItem));
}
} // namespace

WorldRewards& WorldRewards::Instance() {
    return Service<WorldRewards>();
}

// ---- Rewards by their method

Task<RewardCheckResult> WorldRewards::Give(const RewardData& reward, RewardSource source,
                                           ItemStatePointer sourceItem, RewardOptions options) {
    // Stays ERROR when giving throws: the exception is logged here and goes no further, so one
    // failing reward does not stop the others of a list. The reward is held by reference while the
    // task waits and must outlive it.
    RewardCheckResult result = ERROR;
    try {
        result = co_await GiveByMethod(reward, source, std::move(sourceItem), std::move(options));
    } catch (const std::exception& error) {
        LogError("WorldRewards Give reward: " + reward.ToString() + ", error: " + error.what());
    }
    if (result == SUCCESS && reward.AmplitudeLog) Service<IGameLogging>().OnGetReward(reward.Name);
    co_return result;
}

Task<RewardCheckResult> WorldRewards::Give(RewardList rewards, RewardSource source,
                                           ItemStatePointer sourceItem, RewardOptions options) {
    std::vector<Task<RewardCheckResult>> started; // all of them before waiting for the first
    for (const RewardData* reward : rewards)
        started.push_back(Give(*reward, source, sourceItem, options));
    RewardCheckResult all = SUCCESS;
    // Each task is waited for, even after a failure. NO_ROOM or OVERFLOW from one reward becomes a
    // plain ERROR for the list; an empty list is SUCCESS.
    for (auto& task : started)
        if (co_await std::move(task) != SUCCESS) all = ERROR;
    co_return all;
}

void WorldRewards::GiveAndForget(RewardList rewards, RewardSource source, ItemStatePointer sourceItem,
                                 RewardOptions options) {
    // The task is a parameter and not a capture: a parameter is moved into the coroutine's own
    // frame, while a captured one would die with this lambda at the end of the function.
    const auto forget = [](Task<RewardCheckResult> giving) -> Task<> { co_await std::move(giving); };
    Spawn(forget(Give(std::move(rewards), source, std::move(sourceItem), std::move(options)))).Release();
}

Task<RewardCheckResult> WorldRewards::GiveByMethod(const RewardData& reward, RewardSource source,
                                                   ItemStatePointer sourceItem, RewardOptions options) {
    const Camera camera = reward.IsMoveCamera ? Camera::Follows : Camera::Stays;
    // These two give to the board in play. Without one their stuff is owed, like that of a reward
    // for the camp, and that counts as SUCCESS.
    const bool isForThisBoard =
        reward.Method == RewardMethod::INSTANT || reward.Method == RewardMethod::BUBBLE;
    if (reward.Method == RewardMethod::CAMP || (isForThisBoard && !World::Find())) {
        Owe(RewardCompiler::CompileRewardStuff(reward, options), source, options);
        co_return SUCCESS;
    }
    switch (reward.Method) {
    case RewardMethod::INSTANT:
        co_return GiveStuffsNoBubble(RewardCompiler::CompileRewardStuff(reward, options), source,
                                     sourceItem.get(), options, camera);
    case RewardMethod::BUBBLE:
        co_return GiveAtOnce(RewardCompiler::CompileRewardStuff(reward, options), source, sourceItem.get(),
                             options);
    case RewardMethod::SERIAL:
        if (sourceItem) co_return GiveSerial(source, *sourceItem, options, camera);
        LogError("No source item for serial reward");
        co_return ERROR;
    case RewardMethod::CHEST:
    case RewardMethod::IAPCHEST:
        // Opening a chest can wait for the player's answer; this coroutine's own pointer keeps the
        // chest's state alive meanwhile.
        if (sourceItem) co_return co_await GiveChest(reward, source, sourceItem, options);
        LogError("No source item for chest reward");
        co_return ERROR;
    case RewardMethod::NURSERY:
        // On a special level in play the stuff is given at once; otherwise it is owed, for which
        // the Nursery's saved state has to be fetched first.
        if (Service<Location>().IsSpecialLevel() && World::Find())
            co_return GiveAtOnce(RewardCompiler::CompileRewardStuff(reward, options), source, nullptr,
                                 options);
        co_return co_await OweToNursery(RewardCompiler::CompileRewardStuff(reward, options), source, options);
    case RewardMethod::CAMP:
    case RewardMethod::PRESET:
    case RewardMethod::EVENT_LEVEL:
        break;
    }
    co_return ERROR;
}

// One piece of the item's own list.
RewardCheckResult WorldRewards::GiveSerial(RewardSource source, ItemState& sourceItem,
                                           const RewardOptions& options, Camera camera) {
    if (!sourceItem.SerialRewards || sourceItem.SerialRewards->empty()) return SUCCESS;
    auto& list = *sourceItem.SerialRewards;
    const auto item = As<StuffItem>(list.front()->Fix());
    // The piece leaves the list only after it was given, so when there is no room the same one
    // comes up at the next try. Items skip the bubble here, and one call gives one copy.
    const RewardCheckResult result = item
                                         ? GiveItemNow(item->Name, &sourceItem, options, item->Amount, camera)
                                         : GiveStuff(list.front(), source, &sourceItem, options);
    if (World* world = World::Find(); world && result == RewardCheckResult::NO_ROOM)
        world->Refuse(Refusal::NoRoom);
    if (result != SUCCESS) return result;
    list.pop_front();
    // A piece with count 3 goes back to the front with count 2. It is rebuilt from the fixed item,
    // so the remaining copies keep the name and amount just given.
    if (item && item->GetCount() > 1)
        list.push_front(std::make_shared<StuffItem>(item->Name, item->GetCount() - 1, item->Amount));
    // `list` refers into what this clears, so it must not be used afterwards.
    if (list.empty()) sourceItem.SerialRewards.reset();
    return SUCCESS;
}

// ---- Stuff

RewardCheckResult WorldRewards::Check(const RewardData& reward, const ItemState* sourceItem) const {
    switch (reward.Method) {
    case RewardMethod::PRESET:
    case RewardMethod::EVENT_LEVEL:
        return ERROR; // others give these
    case RewardMethod::INSTANT:
        return Check(reward.Stuff, sourceItem);
    default:
        return SUCCESS;
    }
}

// Each piece is tested alone against the wallet as it is now, with no sum kept: two that fit
// singly both pass. What then proves too much goes to GiveExcess.
RewardCheckResult WorldRewards::Check(const StuffList& stuffs, const ItemState* sourceItem) const {
    for (const StuffPointer& stuff : stuffs)
        if (const auto result = CheckByKind(stuff, sourceItem); result != SUCCESS) return result;
    return SUCCESS;
}

RewardCheckResult WorldRewards::GiveStuff(const StuffPointer& stuff, RewardSource source,
                                          const ItemState* sourceItem, const RewardOptions& options) {
    World* world = World::Find();
    if (!world) return GiveByKind({stuff, source, sourceItem, options, nullptr});
    const Board::Act act(world->board);
    return GiveByKind({stuff, source, sourceItem, options, world});
}

// SUCCESS means given or owed: leftovers are written as debts into the level's state. With no
// world there is no board to owe them, so leftovers make it ERROR, even if other pieces were
// given.
RewardCheckResult WorldRewards::GiveAtOnce(const StuffList& stuffs, RewardSource source,
                                           const ItemState* sourceItem, const RewardOptions& options) {
    World* world = World::Find();
    const StuffList left = GiveTogether(stuffs, source, sourceItem, options);
    if (left.empty()) return SUCCESS;
    if (!world) return ERROR;
    OweToBoard(world->levelState, left);
    return SUCCESS;
}

// All items in one bubble. Returns what can't be given now.
StuffList WorldRewards::GiveTogether(const StuffList& stuffs, RewardSource source,
                                     const ItemState* sourceItem, const RewardOptions& options) {
    World* world = World::Find();
    std::optional<Board::Act> act;
    if (world) act.emplace(world->board);
    std::vector<BubbleItemData> items;
    StuffList left;
    for (const StuffPointer& stuff : stuffs) {
        const auto item = As<StuffItem>(stuff);
        if (item && world && ItemLoader::Instance().Get(item->Name)) {
            // Only a single bag with an amount, and only in the camp, is poured into one that is
            // there already; a piece with two copies of 50 goes into the bubble as two bags.
            const bool isBag = item->Amount > 0 && item->GetCount() == 1 && Service<Location>().IsCamp();
            if (isBag && FillBag({stuff, source, sourceItem, options, world}, item->Name, item->Amount))
                continue;
            items.insert(items.end(), std::size_t(std::max(0, item->GetCount())), {item->Name, item->Amount});
            continue;
        }
        // Starts as ERROR, so a piece whose giving did not finish is kept.
        auto given = ERROR;
        Guard("WorldRewards", [&] { given = GiveStuff(stuff, source, sourceItem, options); });
        // IMPOSSIBLE is kept only for names the tables lack, since later tables may have them.
        // NO_ROOM and OVERFLOW are not kept.
        if (given == ERROR || (given == RewardCheckResult::IMPOSSIBLE && !IsKnown(*stuff)))
            left.push_back(stuff->Fix());
    }
    if (source == RewardSource::PRESET) {
        std::vector<std::string> cats;
        for (const auto& cat : RewardCompiler::SplitStuff<StuffCat>(stuffs).Found)
            cats.push_back(cat->Name);
        if (world && !cats.empty()) Service<CatsOnBoard>().AddCatNamesToShowPortalEffect(cats);
    }
    if (items.empty()) return left;
    if (options.Coords)
        world->bubbles.Create(*options.Coords, std::move(items), options.Color);
    else
        world->bubbles.CreateAtInitialPosition(std::move(items), options.Color);
    return left;
}

RewardCheckResult WorldRewards::GiveStuffsNoBubble(const StuffList& stuffs, RewardSource source,
                                                   const ItemState* sourceItem, const RewardOptions& options,
                                                   Camera camera) {
    World* world = World::Find();
    std::optional<Board::Act> act;
    if (world) act.emplace(world->board);
    // Without bubbles all of it fits, or nothing is given: who owes it keeps all of it.
    if (world && options.DoNotUseBubble && !HasRoomForItems(*world, stuffs, sourceItem, options))
        return RewardCheckResult::NO_ROOM;
    // One SUCCESS settles the answer for the whole list; otherwise the last answer other than
    // ERROR wins. NO_ROOM followed by SUCCESS gives SUCCESS, NO_ROOM followed by ERROR gives
    // NO_ROOM. An empty list stays ERROR.
    RewardCheckResult result = ERROR;
    for (const StuffPointer& stuff : stuffs) {
        const auto one = GiveStuffNoBubble(stuff, source, sourceItem, options, camera);
        if (result != SUCCESS && one != ERROR) result = one;
    }
    return result;
}

RewardCheckResult WorldRewards::GiveStuffNoBubble(const StuffPointer& stuff, RewardSource source,
                                                  const ItemState* sourceItem, const RewardOptions& options,
                                                  Camera camera) {
    const auto item = As<StuffItem>(stuff);
    if (!item) return GiveStuff(stuff, source, sourceItem, options);
    // Copies are placed one by one until one fails. With 5 copies and room for 2, the third try
    // fails with `left` at 3, and one piece with count 3 goes on to GiveStuff for bubbles. Those
    // already placed stay.
    for (int left = item->GetCount(); left > 0; --left) {
        const auto result = GiveItemNow(item->Name, sourceItem, options, item->Amount, camera);
        if (result == SUCCESS) continue;
        if (options.DoNotUseBubble) return result;
        return GiveStuff(std::make_shared<StuffItem>(item->Name, left, item->Amount), source, sourceItem,
                         options);
    }
    return SUCCESS;
}

RewardCheckResult WorldRewards::GiveItemNow(const std::string& name, const ItemState* sourceItem,
                                            const RewardOptions& options, int amount, Camera camera) {
    World* world = World::Find();
    const ItemData* data = ItemLoader::Instance().Get(name);
    if (!data) LogError("Missing item: " + name);
    if (!data || !world) return ERROR;
    Board& board = world->board;
    const Board::Act act(board);
    if (data->OffGrid) {
        world->gifts.Launch(*data, options);
        return SUCCESS;
    }
    const auto room =
        CollectNearestEmptyCells(board, options.Coords.value_or(world->levelData.Center), 1,
                                 {data->Width, data->Height}, SearchRange(options), SizeOf(sourceItem));
    // Decided before anything is created, so NO_ROOM leaves the board as it was and the caller can
    // still choose a bubble.
    if (room.empty()) return RewardCheckResult::NO_ROOM;
    const ItemId item = board.Place(Board::NewItem(*data, amount), room[0]);
    board.Tell(ItemAppeared{item, name, room[0], ItemEntry::Rewarded, options.Coords, BubbleId::None,
                            options.UseInstantiationEffect, camera == Camera::Follows});
    return SUCCESS;
}

// ---- What a tap gives

DropReward WorldRewards::CompileDropReward(const std::vector<std::string>& rewardNames,
                                           const ItemState* sourceItem,
                                           std::optional<CellCoords> cell) const {
    // Instant rewards are compiled here and their stuff is put into the drop, so what was weighed
    // against the wallet is what the caller gets; rewards with another method are passed on whole.
    DropReward drop;
    drop.Options.Coords = cell;
    drop.Options.RewardNames = rewardNames;
    for (const std::string& name : rewardNames) {
        const RewardData* reward = RewardLoader::Instance().Get(name);
        if (!reward) {
            LogError("Reward " + name + " not found");
            continue;
        }
        const bool isInstant = reward->Method == RewardMethod::INSTANT;
        const StuffList stuff =
            isInstant ? RewardCompiler::CompileRewardStuff(*reward, drop.Options) : StuffList();
        // The first instant reward that does not fit ends the search. What earlier names brought
        // is still in the drop then, so Why has to be looked at as well. For other methods the
        // list is empty and passes.
        if (Check(stuff, sourceItem) != SUCCESS) {
            const auto money = RewardCompiler::SplitStuff<StuffMoney>(stuff).Found;
            const bool areStones = !money.empty() && money.front()->Name == MoneyName::STONES;
            drop.Why = areStones ? Refusal::TooManyStones : Refusal::WalletIsFull;
            return drop;
        }
        if (isInstant)
            drop.Stuff.insert(drop.Stuff.end(), stuff.begin(), stuff.end());
        else if (Check(*reward, sourceItem) == SUCCESS)
            drop.Rewards.push_back(reward);
        else
            drop.Why = Refusal::NothingToGive;
    }
    return drop;
}

// ---- Debts

StuffList WorldRewards::Pay(const StuffList& goods, PaidTo place, RewardSource why,
                            const RewardOptions& options) {
    // Nothing comes before the player has read what the board is about.
    const World* world = World::Find();
    const bool hasBoard = world && world->IsStarted();
    // Debts of the board are at home on whichever board has started, those of the camp only in the
    // camp.
    const bool isThere = hasBoard && (place == PaidTo::Board || Service<Location>().IsCamp());
    // What home teaches is shown there, at the right moment.
    const auto mayTeach = [&] {
        const auto& ask = Service<RewardWindows>().mayTeach;
        return isThere && (!ask || ask());
    };
    // A lesson that was shown stays in the book.
    const auto isOwedUntilRead = [&](const StuffPointer& stuff) {
        // Such a hint goes into both lists below: it is shown now and stays owed at the same time.
        // Without a window to show it, it is treated like other stuff.
        return As<StuffHint>(stuff) && place == PaidTo::Camp && Service<RewardWindows>().showHint;
    };
    StuffList now, left;
    for (const StuffPointer& stuff : goods) {
        // A camp debt can be paid elsewhere if its stuff does not require the camp; an item then
        // still needs a started board, while a booster needs none. A board debt waits for a
        // started board, and a hint for leave to teach.
        const bool isPossible = IsKnown(*stuff) && (isThere || !stuff->RequireCamp()) &&
                                (hasBoard || !NeedsBoard(*stuff)) && (isThere || place == PaidTo::Camp) &&
                                (!As<StuffHint>(stuff) || mayTeach());
        if (isPossible) now.push_back(stuff);
        if (!isPossible || isOwedUntilRead(stuff)) left.push_back(stuff);
    }
    RewardOptions how = options;
    if (IsPaidFor(why)) how.Color = BubbleColor::PINK;
    const StuffList refused = now.empty() ? now : GiveTogether(now, why, nullptr, how);
    // Hints owed until read are in `left` already, and copying refused ones would owe them twice.
    // They are told by kind and not by pointer, since GiveTogether returns what Fix made of them.
    std::ranges::copy_if(refused, std::back_inserter(left), std::not_fn(isOwedUntilRead));
    return left;
}

Task<RewardCheckResult> WorldRewards::OweToNursery(StuffList stuff, RewardSource source,
                                                   RewardOptions options) {
    const auto nursery = co_await LevelPersistence::GetInstanceAsync("Nursery");
    StuffList forBoard, forPlayer;
    // Pieces that need a board are owed in the Nursery's own state, the rest to the player, who
    // can be paid without that board.
    for (const StuffPointer& one : stuff)
        (NeedsBoard(*one) ? forBoard : forPlayer).push_back(one);
    OweToBoard(nursery->State(), forBoard);
    // The debt went straight into the state, so its keeper has to be told that something changed.
    nursery->MarkChanged();
    Owe(forPlayer, source, options);
    co_return SUCCESS;
}

// ---- Binding

namespace {
// Asks for the world at each call and keeps no pointer, so it may outlive a board. No world gives
// nullopt, which differs from a board whose counts are zero.
class WorldStatistics final : public BoardStatistics {
    std::optional<BoardFigures> Get() const override {
        const World* world = World::Find();
        if (!world) return std::nullopt;
        const BoardIndexes& indexes = world->board.Indexes;
        return BoardFigures{indexes.DeadFields.Count(), indexes.AliveFields.Count(),
                            indexes.BoundaryDeadFields.Count(), indexes.EmptyFields.Count()};
    }
};
} // namespace

// Rewards is only lent, as a pointer to the WorldRewards that the context hands out, so both names
// reach one object.
void BindWorld(GameContext& context) {
    context.Bind<BoardStatistics>(std::make_unique<WorldStatistics>());
    context.Lend<Rewards>(&context.Get<WorldRewards>());
}

} // namespace Purrfold
