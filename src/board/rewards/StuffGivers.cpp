/*
 * Carries out one gift: credits money, puts things on the board or changes what the player owns. A
 * gift enters at GiveByKind, which finds the row for its type string in one table and calls the
 * function named there. Rows marked for the board are turned away with ERROR while no world is in
 * play, so the givers here that have such a row use the world pointer unasked. Some gifts go round
 * again through WorldRewards as something else: unwrapped goods, money the wallet did not take,
 * healing that found nothing to heal.
 */
#include "board/rewards/StuffGivers.h"

#include "board/CellSearch.h"
#include "board/Neighbours.h"
#include "board/World.h"
#include "board/rewards/CounterLists.h"
#include "board/rewards/OfferGivers.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/LevelData.h"
#include "data/formats/StuffKinds.h"
#include "state/debts/Debts.h"
#include "state/money/MaxMoney.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {

using enum RewardCheckResult;

// The level's centre stands in when the gift has no cell. value_or has its argument evaluated in
// either case, so a world must be there even for a gift with coordinates.
CellCoords PlaceOf(const Gift& gift) {
    return gift.options.Coords.value_or(gift.world->levelData.Center);
}

// ---- Money

// The item that takes up what the wallet cannot hold; empty for stars, of which nobody ever has too many.
std::string OverMoneyItem(MoneyName name) {
    switch (name) {
    case MoneyName::COINS:
        return "bag_coins";
    case MoneyName::GEMS:
        return "bag_gems";
    case MoneyName::STONES:
        return "bag_stones";
    case MoneyName::CARROTS:
        return "bag_carrots";
    case MoneyName::STARS:
        break;
    }
    return "";
}

// An amount on the source item wins over the count in the stuff: a bag that holds 250 pays 250
// even if its reward says 1. Zero on the item means it carries no amount of its own.
int AmountOf(const StuffMoney& money, const ItemState* sourceItem) {
    return sourceItem && sourceItem->Amount != 0 ? sourceItem->Amount : money.GetCount();
}

// Names are joined with commas, so rewards a and b are logged as "a,b"; the store id serves only
// when the names give nothing.
void LogGain(const Gift& gift, const StuffMoney& money) {
    const bool isLogged = gift.source == RewardSource::PRESET || gift.source == RewardSource::PROMO_CODE ||
                          gift.source == RewardSource::SPECIAL_OFFER || gift.source == RewardSource::TAP;
    if (!isLogged) return;
    std::string type;
    for (const std::string& name : gift.options.RewardNames)
        type += (type.empty() ? "" : ",") + name;
    if (type.empty()) type = gift.options.StoreId;
    if (type.empty())
        LogError("Type value for BalanceGet log is null! The log won't be send " + gift.stuff->ToString());
    else
        Service<IGameLogging>().BalanceGet(BalanceText({money}), type);
}

// The rest becomes an item that holds it. Won on another board it waits in the camp, and counts as points,
// too.
RewardCheckResult GiveExcess(const Gift& gift, MoneyName name, int excess) {
    const std::string item = OverMoneyItem(name);
    if (item.empty()) return RewardCheckResult::OVERFLOW;
    const StuffPointer bag = std::make_shared<StuffItem>(item, 1, excess);
    if (!gift.world) {
        Owe({bag});
        return SUCCESS;
    }
    auto& rewards = WorldRewards::Instance();
    if (!Service<Location>().IsCamp()) {
        Owe({bag});
        gift.world->board.Tell(MoneyBecamePoints{name, excess});
        return rewards.GiveStuff(std::make_shared<StuffPoint>(excess), gift.source, nullptr, gift.options);
    }
    // First a bag that is there already, then a free cell, and at last a bubble, which GiveItem
    // makes and which needs no cell. A full board therefore does not stop the excess.
    if (FillBag(gift, item, excess)) return SUCCESS;
    if (rewards.GiveItemNow(item, gift.sourceItem, gift.options, excess) == SUCCESS) return SUCCESS;
    return rewards.GiveStuff(bag, gift.source, nullptr, gift.options);
}

// What was credited is measured by reading the wallet before and after. If 10 of 25 went in, the
// board is told of 10 and the other 15 go to GiveExcess, while the log gets all 25.
RewardCheckResult GiveMoney(const Gift& gift) {
    const auto& money = Stuff<StuffMoney>(gift);
    MoneyState& wallet = *Player().Money;
    const int amount = AmountOf(money, gift.sourceItem), before = wallet.GetMoneyValue(money.Name);
    const auto cap = IsPaidFor(gift.source) ? MoneyCap::Ignored : MoneyCap::Holds;
    const bool isCredited = wallet.AddMoneyValue(money.Name, amount, gift.sourceItem, cap);
    const int credited = wallet.GetMoneyValue(money.Name) - before;
    LogGain(gift, StuffMoney(money.Name, amount));
    if (gift.world && credited > 0)
        gift.world->board.Tell(MoneyGiven{money.Name, credited, gift.options.Coords});
    // Whatever was credited or turned into something else is a success.
    const auto rest =
        credited < amount ? GiveExcess(gift, money.Name, amount - credited) : RewardCheckResult::OVERFLOW;
    // GiveExcess has done its work by now even when the answer is SUCCESS for the credited part;
    // its own answer counts only when AddMoneyValue returned false.
    return isCredited ? SUCCESS : rest;
}

// ---- The board

RewardCheckResult GiveItem(const Gift& gift) {
    // With a cell, three copies share one bubble; without one, each copy gets its own. A negative
    // count is raised to 0 first, since as a size_t it would become a huge number.
    const auto& item = Stuff<StuffItem>(gift);
    if (!ItemLoader::Instance().Get(item.Name)) return IMPOSSIBLE;
    const std::size_t count = std::size_t(std::max(0, item.GetCount()));
    const std::vector<BubbleItemData> entries(count, {item.Name, item.Amount});
    WorldBubbles& bubbles = gift.world->bubbles;
    if (gift.options.Coords)
        bubbles.Create(*gift.options.Coords, entries);
    else
        for (const BubbleItemData& entry : entries)
            bubbles.CreateAtInitialPosition({entry});
    return SUCCESS;
}

RewardCheckResult GiveCat(const Gift& gift) {
    const auto& cat = Stuff<StuffCat>(gift);
    const CatData* data = CatLoader::Instance().Get(cat.Name);
    if (!data) return IMPOSSIBLE;
    for (int i = cat.GetCount(); i > 0; --i)
        Service<CatsOnBoard>().AddCatAtCell(*data, ArrivalOf(gift));
    return SUCCESS;
}

RewardCheckResult GivePoint(const Gift& gift) {
    const int points = Stuff<StuffPoint>(gift).GetCount();
    LevelJState& state = gift.world->levelState;
    state.SetPoints(state.Points() + points);
    gift.world->board.Tell(PointsGiven{points, PlaceOf(gift)});
    gift.world->board.ProgressAim("points", {points});
    return SUCCESS;
}

// A result above 0 means something was healed. Points of 0 or less also end as SUCCESS, so that
// nothing is turned into points for them.
RewardCheckResult GiveHeal(const Gift& gift) {
    const int points = Stuff<StuffHeal>(gift).GetCount();
    if (gift.world->deadLand.HealAround(PlaceOf(gift), points, gift.source) > 0 || points <= 0)
        return SUCCESS;
    // There is nothing to heal: the player gets points for it.
    return WorldRewards::Instance().GiveStuff(std::make_shared<StuffPoint>(points), gift.source, nullptr,
                                              gift.options);
}

RewardCheckResult GiveMergePoint(const Gift& gift) {
    gift.world->player.AddMergePoints(Stuff<StuffMergePoint>(gift).GetCount());
    return SUCCESS;
}

RewardCheckResult GiveStar(const Gift& gift) {
    const int stars = Stuff<StuffStar>(gift).GetCount();
    LevelJState& state = gift.world->levelState;
    state.SetStarCount(state.StarCount() + stars);
    if (Service<Location>().IsSpecialLevel()) Player().SetStarCount(Player().StarCount() + stars);
    gift.world->board.Tell(MoneyGiven{MoneyName::STARS, stars, gift.options.Coords});
    LogInfo("Player now earned " + std::to_string(state.StarCount()) + " stars");
    return SUCCESS;
}

// ---- The player

RewardCheckResult GiveCounter(const Gift& gift) {
    const auto& stuff = Stuff<StuffCounter>(gift);
    const auto counter = CounterParser::Parse(stuff.counter);
    CounterList* counters = counter ? Counters::ListOf(counter->Source) : nullptr;
    // A counter that cannot be parsed or has no list counts as given, so it is neither logged as
    // an error nor kept as a debt.
    if (!counters) return SUCCESS;
    switch (stuff.operationType) {
    case MathType::EQUATING:
        counters->SetValue(counter->Name, stuff.value);
        break;
    case MathType::MINUS:
        counters->Increment(counter->Name, -stuff.value);
        break;
    case MathType::PLUS:
        counters->Increment(counter->Name, stuff.value);
        break;
    }
    return SUCCESS;
}

RewardCheckResult GiveBooster(const Gift& gift) {
    Player().BoosterStates.Add(Stuff<StuffBooster>(gift));
    return SUCCESS;
}

// Hands the content back to GiveStuff with the same source, item and options, so goods within
// goods are unwrapped one layer per call. An empty wrapper is IMPOSSIBLE, and since IsKnown denies
// it too, GiveTogether keeps it.
RewardCheckResult GiveGoods(const Gift& gift) {
    const StuffWrappedData* goods = Stuff<StuffGood>(gift).GetData();
    if (!goods || !goods->Stuff) return IMPOSSIBLE;
    return WorldRewards::Instance().GiveStuff(goods->Stuff, gift.source, gift.sourceItem, gift.options);
}

enum class Needs { Player, Board };

struct Giver {
    std::string_view type;
    RewardCheckResult (*give)(const Gift&);
    // A function that uses the world unasked must have Board in its row, or a gift given without a
    // world reaches it with a null pointer. GiveMoney looks for itself and needs only the player.
    Needs needs = Needs::Player;
};
constexpr Giver givers[] = {
    {StuffMoney::TYPE, GiveMoney},
    {StuffItem::TYPE, GiveItem, Needs::Board},
    {StuffCat::TYPE, GiveCat, Needs::Board},
    {StuffPoint::TYPE, GivePoint, Needs::Board},
    {StuffHeal::TYPE, GiveHeal, Needs::Board},
    {StuffMergePoint::TYPE, GiveMergePoint, Needs::Board},
    {StuffStar::TYPE, GiveStar, Needs::Board},
    {StuffCounter::TYPE, GiveCounter},
    {StuffBooster::TYPE, GiveBooster},
    {StuffGood::TYPE, GiveGoods},
    {StuffEnemy::TYPE, GiveEnemy, Needs::Board},
    {StuffPortal::TYPE, GivePortal, Needs::Board},
    {StuffIsland::TYPE, GiveIsland, Needs::Board},
    {StuffEventPoint::TYPE, GiveEventPoint},
    {StuffHint::TYPE, GiveHint},
    {StuffSpecialOffer::TYPE, GiveSpecialOffer},
    {StuffOffersShowcase::TYPE, GiveOffersShowcase},
    {StuffGroupOffer::TYPE, GiveGroupOffer},
    {StuffSubscription::TYPE, GiveSubscription},
};

const Giver* GiverOf(const StuffBase& stuff) {
    const auto* giver = std::ranges::find(givers, stuff.Type, &Giver::type);
    return giver == std::end(givers) ? nullptr : giver;
}

} // namespace

// On the grid the bag nearest to the gift's place is filled, among bubbles the first that fits.
// False means nothing was changed and the caller still has the amount to place.
bool FillBag(const Gift& gift, const std::string& name, int amount) {
    // Tested against what the bag holds before filling: one with 999,999 can still take 500 more
    // and is passed over from then on.
    constexpr int most = 1'000'000;
    Board& board = gift.world->board;
    // A bag with Amount 0 is passed over because AmountOf falls back to the stuff's count for it:
    // adding 50 would make it worth 50 in place of that count.
    const auto takesMore = [&](const BoardItem* bag) {
        return bag && bag->Name() == name && bag->State.get() != gift.sourceItem && bag->CanInteract() &&
               board.IsAwake(*bag) && bag->State->Amount > 0 && bag->State->Amount < most;
    };
    const BoardItem* nearest = nullptr;
    for (const CellCoords cell : board.Indexes.ItemsByName.Get(name))
        if (const BoardItem* bag = board.ItemAt(cell); takesMore(bag))
            if (!nearest || GetDistance(cell, PlaceOf(gift)) < GetDistance(nearest->Cell, PlaceOf(gift)))
                nearest = bag;
    if (nearest) {
        board.Fill(nearest->Id, amount);
        return true;
    }
    // On a full board it floats.
    for (const auto& [id, bubble] : gift.world->bubbles.All())
        for (BubbleItemData& bag : bubble->Items)
            if (bag.Name == name && bag.Amount > 0 && bag.Amount < most) {
                // The amount stands in the bubble's entry and, if the item has a state, there too.
                // Both are set before the board is told, so that they agree.
                bag.Amount += amount;
                if (const auto* item = gift.world->levelState.Items.Find(bag.ItemId))
                    (*item)->Amount = bag.Amount;
                board.Tell(BubbleChanged{id});
                return true;
            }
    return false;
}

CellCoords ArrivalOf(const Gift& gift) {
    if (gift.options.Coords) return *gift.options.Coords;
    const auto anywhere = GetRandomRevealedCells(gift.world->board, 1);
    return anywhere.empty() ? gift.world->levelData.Center : anywhere[0];
}

int CountGems(const MoneyList& money) {
    const auto gems = std::ranges::find(money, MoneyName::GEMS, &StuffMoney::Name);
    return gems == money.end() ? 0 : gems->GetCount();
}

bool NeedsBoard(const StuffBase& stuff) {
    if (const auto* goods = dynamic_cast<const StuffGood*>(&stuff))
        return goods->GetData() && goods->GetData()->Stuff && NeedsBoard(*goods->GetData()->Stuff);
    const Giver* giver = GiverOf(stuff);
    return giver && giver->needs == Needs::Board;
}

bool IsKnown(const StuffBase& stuff) {
    if (const auto* item = dynamic_cast<const StuffItem*>(&stuff))
        return ItemLoader::Instance().Get(item->Name) != nullptr;
    if (const auto* cat = dynamic_cast<const StuffCat*>(&stuff))
        return CatLoader::Instance().Get(cat->Name) != nullptr;
    const auto* goods = dynamic_cast<const StuffGood*>(&stuff);
    return !goods || (goods->GetData() && goods->GetData()->Stuff && IsKnown(*goods->GetData()->Stuff));
}

RewardCheckResult GiveByKind(const Gift& gift) {
    const Giver* giver = GiverOf(*gift.stuff);
    // ERROR means not now, and GiveTogether keeps such stuff as owed. IMPOSSIBLE means nobody can
    // give it, and then it is kept only if IsKnown says no.
    if (giver && giver->needs == Needs::Board && !gift.world) return ERROR;
    const RewardCheckResult result = giver ? giver->give(gift) : IMPOSSIBLE;
    if (result == IMPOSSIBLE) LogError("[StuffGivers] nobody can give " + gift.stuff->ToString());
    return result;
}

// Apart from empty goods, only money in the camp can fail here; elsewhere GiveExcess turns the
// surplus into a debt.
RewardCheckResult CheckByKind(const StuffPointer& stuff, const ItemState* sourceItem) {
    if (const auto goods = As<StuffGood>(stuff))
        return goods->GetData() ? CheckByKind(goods->GetData()->Stuff, sourceItem) : ERROR;
    const auto money = As<StuffMoney>(stuff);
    if (!money || !Service<Location>().IsCamp()) return SUCCESS;
    const MoneyState& wallet = *Player().Money;
    if (!wallet.CheckOverflow(money->Name, AmountOf(*money, sourceItem))) return SUCCESS;
    // A wallet with some room left passes, as the rest goes into a bag: with a cap of 100, 90 held
    // and 25 offered pass, while 100 held does not. Stars have no bag, so an overflow of them is
    // refused even with room left.
    const bool isFull = wallet.GetMoneyValue(money->Name) >= MaxMoney::Instance().Get(money->Name);
    return OverMoneyItem(money->Name).empty() || isFull ? RewardCheckResult::OVERFLOW : SUCCESS;
}

} // namespace Purrfold
