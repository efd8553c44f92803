/*
 * Works out what a won level gives and turns it into cards. DrawResultCards throws away the old
 * cards and adds one group after another from the level's tables, the saved finish rewards and the
 * finds on the board. The order of its calls matters, because a later offer of the same item is
 * dropped in favour of the earlier. Apart from the cards, NextCycleGift and AdvanceCycle keep
 * count of repeated wins in the level's progress. Much is left to chance, so a drawn result has to
 * be kept, not drawn again.
 */
#include "level/LevelResult.h"

#include "board/World.h"
#include "data/catalogue/CatData.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/SpeedLevelLoader.h"
#include "data/formats/StuffExt.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/LevelRewards.h"
#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"
#include "engine/base/Random.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

#include <algorithm>

namespace Purrfold {

namespace {

// Things that have no place among what a level's land gives away.
const std::vector<std::string> ExcludeTags{"chain", "mergeable", "bird_2+", "wood_7+",
                                           "Money", "Sun",       "Sources"};
// Added to the tags above only when there are cats on the board; without cats, houses may be drawn
// as well.
const std::vector<std::string> ExcludeTagsIfCats{"Houses"};
// These go home with the player for nothing: he found them and did not open them.
const std::vector<std::string> FreeItemsTags{"Chests"};

// With None the whole group is free. With LookedUp the item table decides for each card, through
// IsGift.
enum class Price { None, LookedUp };

bool IsGift(const ResultCard& card) {
    if (card.IsFree) return true;
    const auto item = As<StuffItem>(card.Stuff);
    const LevelItemData* sold = item ? LevelItemLoader::Instance().Get(item->Name) : nullptr;
    // Stuff that is no item, and an item without an entry or without a cost, counts as a gift:
    // there is no price to ask for it.
    return !sold || sold->Cost.empty();
}

// Two groups may draw the same thing: it is offered for gems once.
bool IsOffered(const LevelResultState& result, const ResultCard& card) {
    const auto item = As<StuffItem>(card.Stuff);
    // Only two open offers clash. If an item is for sale in one group and free in another, both
    // cards stay, since the free one is selected. The timed chest is no offer and does not block
    // an item of the same name.
    return item && !card.Selected && std::ranges::any_of(result.Cards, [&](const ResultCard& other) {
               const auto offered = As<StuffItem>(other.Stuff);
               return offered && !other.Selected && !other.IsTimedChest && offered->Name == item->Name;
           });
}

void AddGroup(LevelResultState& result, const StuffList& stuffs, Price price) {
    // A group is left out as a whole when nothing in it can be shown, which includes an empty
    // group. One member with a view is enough to bring in all the others.
    if (std::ranges::none_of(stuffs, [](const StuffPointer& one) { return StuffExt::HasView(*one); })) return;
    for (const StuffPointer& stuff : stuffs) {
        ResultCard card;
        card.Stuff = stuff->Fix();
        // Has to be set before the next line, as IsGift reads it.
        card.IsFree = price == Price::None;
        card.Selected = !card.IsSelectable() || IsGift(card); // what costs nothing comes along by itself
        if (!IsOffered(result, card)) result.Cards.push_back(std::move(card));
    }
}

void AddFinishRewards(LevelResultState& result, const std::vector<std::string>& rewards) {
    // The names were chosen when the win was recorded and are kept with the board. A name that the
    // tables no longer know is skipped. There is no check for doubles here: two rewards with the
    // same stuff give two cards.
    for (const std::string& name : rewards) {
        const RewardData* reward = RewardNamed(name);
        if (!reward) continue;
        for (const StuffPointer& stuff : reward->Stuff) {
            ResultCard card;
            card.Stuff = stuff->Fix();
            card.IsFree = card.Selected = true;
            result.Cards.push_back(std::move(card));
        }
    }
}

StuffList FindFreeItems(const World& world) {
    StuffList items;
    for (const ItemData* item : world.board.Indexes.GetUniqueItems(FreeItemsTags))
        items.push_back(item->AsStuff);
    return items;
}

void AddTimedChest(LevelResultState& result, const CompiledLevelReward& reward) {
    if (reward.TimedChestPreview.empty()) return;
    const RewardData* data = RewardLoader::Instance().Get(reward.TimedChest);
    if (!data) return;
    const StuffList compiled = RewardCompiler::CompileRewardStuff(*data);
    const auto chest = compiled.empty() ? nullptr : As<StuffItem>(compiled.front());
    // Only the first stuff of the compiled reward counts, and it must be an item that the
    // catalogue knows; otherwise there is no card and no slot is touched.
    if (!chest || !ItemLoader::Instance().Get(chest->Name)) {
        LogError("Missing chest: " + reward.TimedChest);
        return;
    }
    ResultCard card;
    card.Stuff = chest;
    card.IsTimedChest = true;
    // This changes the player's state at once, which is one more reason to draw the cards a single
    // time for a win. The card keeps the answer; the chest is not paid out with the other cards in
    // either case.
    card.Recieved = Player().TimedChest.AddChest(chest->Name);
    result.Cards.push_back(std::move(card));
}

} // namespace

void DrawResultCards(LevelResultState& result, const LevelJState& board, const World* world) {
    result.Cards.clear();
    result.RewardCount = 0;
    // The count from before the win leads to the same play that the level was begun with. Its
    // stuff is all selected, there is nothing to choose and RewardCount stays 0.
    if (const SpeedLevelData* play = SpeedLevelLoader::Instance().Get(result.Level, result.Count)) {
        for (const StuffPointer& stuff : play->Stuff) {
            ResultCard card;
            card.Stuff = stuff->Fix();
            card.Selected = true;
            result.Cards.push_back(std::move(card));
        }
        return;
    }
    const LevelRewardData* data = LevelRewardLoader::Instance().Get(result.Level);
    const CompiledLevelReward reward = data ? data->CompileStuff() : CompiledLevelReward();
    const BoardFinds finds = world ? DrawBoardFinds(*world) : BoardFinds();
    const StuffList freeItems = world ? FindFreeItems(*world) : StuffList();

    AddTimedChest(result, reward);
    AddGroup(result, result.Chosen, Price::LookedUp);
    AddFinishRewards(result, board.FinishRewards);
    if (reward.Item) AddGroup(result, {reward.Item}, reward.Free ? Price::None : Price::LookedUp);
    for (const StuffList* priced :
         {&reward.StuffPaidGift, &reward.StuffPremium, &reward.StuffElite, &reward.StuffSuperElite})
        AddGroup(result, *priced, Price::LookedUp);
    // Free groups may follow the priced ones without losing anything: their cards are selected and
    // so pass the check for doubles.
    for (const StuffList* free :
         std::initializer_list<const StuffList*>{&reward.Stuff, &freeItems, &reward.StuffLevelCount})
        AddGroup(result, *free, Price::None);
    // The finds come last, so an item that the tables already offer is not offered once more
    // because it also lies on the board.
    AddGroup(result, finds.cats, Price::LookedUp);
    AddGroup(result, finds.items, Price::LookedUp);
    // Money comes in any case: there is nothing to choose.
    result.RewardCount = int(std::ranges::count_if(
        result.Cards, [](const ResultCard& card) { return card.IsSelectable() || card.IsTimedChest; }));
}

namespace {

StuffList DrawCats(const LevelJState& board, const std::vector<float>& chances) {
    std::vector<std::shared_ptr<CatState>> cats;
    for (const auto& [id, cat] : board.Cats)
        if (cat->GetProto() && !cat->IsGuest) cats.push_back(cat);
    // The cat of the highest level comes first and so gets the first chance; cats of the same
    // level keep their order. Cats beyond the end of the list of chances stay behind.
    std::ranges::stable_sort(cats, std::greater(), [](const auto& cat) { return cat->GetProto()->Level; });
    StuffList drawn;
    // The higher the chance the likelier a cat stays behind.
    for (std::size_t i = 0; i < std::min(cats.size(), chances.size()); ++i)
        if (chances[i] < float(Service<Random>().Range(0, 100))) drawn.push_back(cats[i]->AsStuff());
    return drawn;
}

using ItemGroup = std::vector<const LevelItemData*>;

// One group for each tag, the dearest items first.
std::vector<ItemGroup> GroupsOf(const std::map<std::string, ItemGroup>& itemsByTag) {
    std::vector<ItemGroup> groups;
    for (const auto& [tag, items] : itemsByTag) {
        // An empty group has to go, since the sorting below reads the first item of each.
        if (items.empty()) continue;
        groups.push_back(items);
        std::ranges::stable_sort(groups.back(), std::greater(), &LevelItemData::GetCostSortValue);
    }
    // This works only after each group has been sorted, when its first item is its dearest. Costs
    // of 5 and 20 under one tag and 10 under another give the groups 20, 5 and then 10.
    std::ranges::stable_sort(groups, std::greater(),
                             [](const ItemGroup& group) { return group.front()->GetCostSortValue(); });
    return groups;
}

std::string NamesOf(const std::vector<const ItemData*>& items) {
    std::string names;
    for (const ItemData* item : items)
        names += (names.empty() ? "" : ", ") + (item ? item->Name : std::string("nothing"));
    return names;
}

std::vector<const ItemData*> DrawItems(const std::vector<ItemGroup>& groups, float chance, int want) {
    // A limit on bad luck, so fewer items than wanted may come back. At a chance of 5, an item
    // fails in all 40 passes about 13 times in 100.
    constexpr int mostPasses = 40;
    std::vector<const ItemData*> drawn, all;
    std::size_t longest = 0;
    const auto isIn = [](const auto& list, const ItemData* item) {
        return std::ranges::find(list, item) != list.end();
    };
    // An item with several tags is in several groups, but counts once in the list of all.
    for (const ItemGroup& group : groups) {
        longest = std::max(longest, group.size());
        for (const LevelItemData* item : group)
            if (!isIn(all, item->GetItem())) all.push_back(item->GetItem());
    }
    // The second half ends the drawing when there are fewer different items than wanted.
    const auto isEnough = [&] { return int(drawn.size()) >= want || drawn.size() >= all.size(); };
    // At zero nothing is drawn at all, not even the dearest item.
    if (chance <= 0) return drawn;
    int pass = 0;
    // Goes across the groups place by place, so each tag has its turn before any gives its second
    // item. Take the groups A, B and C alone, a chance of 20 and 2 wanted: A is taken for certain,
    // then C and B get a roll each at 20, and further passes roll again for what is left until a
    // second item is drawn.
    for (; pass < mostPasses && !isEnough(); ++pass)
        for (std::size_t place = 0; place < longest; ++place)
            for (const ItemGroup& group : groups) {
                if (isEnough()) return drawn;
                if (place >= group.size()) continue;
                const ItemData* item = group[place]->GetItem();
                // The dearest of all is always among them.
                const float needed = place == 0 && &group == &groups.front() ? 100 : chance;
                if (item && !isIn(drawn, item) && Service<Random>().Range(0.f, 100.f) <= needed)
                    drawn.push_back(item);
            }
    if (pass == mostPasses) LogWarning("[CompileDynamicResult] Max iterations. " + NamesOf(all));
    return drawn;
}

} // namespace

BoardFinds DrawBoardFinds(const World& world) {
    BoardFinds finds;
    const LevelRewardData* reward = LevelRewardLoader::Instance().Get(world.levelName);
    if (!reward) return finds;
    std::vector<std::string> exclude = ExcludeTags;
    // Guests count here, although DrawCats leaves them out: a board with guests alone gives no cat
    // and still excludes houses.
    if (!world.levelState.Cats.IsEmpty()) {
        finds.cats = DrawCats(world.levelState, reward->CatChances);
        exclude.insert(exclude.end(), ExcludeTagsIfCats.begin(), ExcludeTagsIfCats.end());
    }
    const auto groups = GroupsOf(world.board.Indexes.GetAllUniqItems(exclude));
    for (const ItemData* item : DrawItems(groups, reward->DynamicItemChance, reward->GetDynamicItemsCount()))
        finds.items.push_back(item->AsStuff);
    return finds;
}

CycleGift NextCycleGift(const LevelProgressState& progress) {
    const LevelRewardData* level = LevelRewardLoader::Instance().Get(progress.Name);
    if (!level || level->CycleRewards.empty()) return {};
    const std::vector<std::string>& steps = level->CycleRewards;
    // The table may have become shorter since the last win.
    const std::string& next = steps[std::size_t(std::max(0, progress.CycleStep)) % steps.size()];
    const LevelCycleRewardData* const reward = LevelCycleRewardLoader::Instance().Get(next);
    const LevelCycleRewardData* const last = LevelCycleRewardLoader::Instance().Get(steps.back());
    if (!reward || !last) {
        LogError("Can't find cycle reward: " + (reward ? steps.back() : next));
        return {};
    }
    // Each full round adds the increase, which is read from the last step for all steps. With 3
    // wins for this step, an increase of 2 and 2 rounds done, it takes 3 + 2 * 2 = 7 wins.
    return {reward, reward->Steps + last->StepsIncrease * progress.CyclesCount};
}

StuffList AdvanceCycle(LevelProgressState& progress) {
    const LevelRewardData* level = LevelRewardLoader::Instance().Get(progress.Name);
    if (!level || level->CycleRewards.empty()) return {};
    ++progress.CycleWinCount;
    // Asked before the step moves on, as this is the gift the win counts towards.
    const CycleGift gift = NextCycleGift(progress);
    if (!gift.reward || progress.CycleWinCount < gift.wins) return {};
    const int steps = int(level->CycleRewards.size());
    // Wins start from 0 again for the next gift. With two steps, the first gift moves CycleStep
    // from 0 to 1; the second makes it 2, which is the end of the round, so it returns to 0 and
    // CyclesCount goes up.
    progress.CycleWinCount = 0;
    progress.CycleStep = std::max(0, progress.CycleStep) % steps + 1;
    if (progress.CycleStep == steps) {
        ++progress.CyclesCount;
        progress.CycleStep = 0;
    }
    return gift.reward->Stuff;
}

void TestFinishReward(const std::string& levelName) {
    const World* world = World::Find();
    const auto log = [](std::string what, const StuffList& stuffs, const std::string& after = {}) {
        LogInfo(what + (stuffs.empty() ? "nothing" : StuffBase::ToString(stuffs)) + after);
    };
    auto progress = Player().GetLevelByName(levelName);
    if (!progress) {
        progress = std::make_shared<LevelProgressState>(levelName);
        progress->SetCount(1);
        // This stays in the player's state: after the test, a level he never played has an entry
        // with a count of 1.
        Player().Levels.Add(progress);
    }
    const LevelRewardData* data = LevelRewardLoader::Instance().Get(levelName);
    RewardOptions options;
    options.Key = levelName;
    const CompiledLevelReward reward = data ? data->CompileStuff(options) : CompiledLevelReward();
    // The finds come from the board on screen, the rest from the tables of the named level. It is
    // a fresh draw that makes no cards, so no chest slot is taken and the cycle does not move.
    const BoardFinds finds = world ? DrawBoardFinds(*world) : BoardFinds();
    LogInfo("Finish reward for " + levelName);
    log("free/paid gift ", reward.Item ? StuffList{reward.Item} : StuffList(),
        std::string(", free: ") + (reward.Free ? "True" : "False"));
    log("paid gift: ", reward.StuffPaidGift);
    log("premium: ", reward.StuffPremium);
    log("elite: ", reward.StuffElite);
    log("super elite: ", reward.StuffSuperElite);
    log("free coins: ", reward.Stuff);
    log("[dynamic] free guarantee stuff (violet star): ", world ? FindFreeItems(*world) : StuffList());
    log("free items (level count): ", reward.StuffLevelCount,
        ", level count: " + std::to_string(progress->Count()));
    log("[dynamic] cats: ", finds.cats);
    log("[dynamic] items: ", finds.items);
}

} // namespace Purrfold
