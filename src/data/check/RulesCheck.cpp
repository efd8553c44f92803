// What must hold between records, beyond every name being known.
#include "data/ConditionSources.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/EventsLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/LevelData.h"
#include "data/catalogue/LevelLoader.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/catalogue/QuestLoader.h"
#include "data/catalogue/SeasonsLoader.h"
#include "data/catalogue/SpeedLevelLoader.h"
#include "data/check/CheckParts.h"
#include "data/formats/ConditionsLoader.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/LevelRewards.h"
#include "data/rewards/RewardLoader.h"
#include "data/settings/AutomergerSettings.h"
#include "data/settings/ConstantsProvider.h"
#include "data/settings/DailySettings.h"
#include "data/settings/IAPSettingsProvider.h"
#include "data/settings/SeasonRewardPreviews.h"
#include "data/settings/ShopItemSettings.h"
#include "data/tables/CsvTable.h"
#include "data/tables/RawTable.h"

#include <algorithm>
#include <set>

namespace Purrfold {

namespace {

// True when no amount has a spread: 5 to 5 is fixed, 5 to 8 is not. An empty price counts as
// fixed.
bool IsFixed(const MoneyList& price) {
    return std::ranges::all_of(price,
                               [](const StuffMoney& money) { return money.Count.Min == money.Count.Max; });
}

// A price that is drawn anew at each look would change between the button and the bill.
void CheckSales(std::string_view table, const CatItemData& thing) {
    // An empty price on a sellable thing is a fault, while an explicit 0 is accepted. The range
    // check below lets an empty price through, so that thing is told once.
    if (thing.Sellable && thing.SellCost.empty())
        FaultAt(table, thing.Name, "\"" + thing.Name + "\" is sellable but has no price; 0 is one");
    if (!IsFixed(thing.SellCost))
        FaultAt(table, thing.Name, "the price of \"" + thing.Name + "\" is a range");
}

// Applies the fixed price rule to items, cats and shop items. For items it also covers the upgrade
// and drop reward costs, which CheckSales does not look at.
void CheckPrices() {
    for (const auto* item : ItemLoader::Instance().GetAll()) {
        CheckSales("items", *item);
        if (!IsFixed(item->UpgradeCost) || !IsFixed(item->DropRewardCost))
            FaultAt("items", item->Name, "a price of \"" + item->Name + "\" is a range");
    }
    for (const auto* cat : CatLoader::Instance().GetAll())
        CheckSales("cats", *cat);
    // The three prices share one fault, so a shop item with two ranges is told once.
    for (const auto* item : Service<IShopItemSettingsProvider>().Settings().InOrder())
        if (!IsFixed(item->Cost) || !IsFixed(item->CostProgress) || !IsFixed(item->MaxMoney))
            FaultAt("shop_items", item->ID, "a price of \"" + item->ID + "\" is a range");
}

// Goods that never return would be sold out for life. Presents come once.
void CheckStocks(const std::vector<std::string>& levels) {
    const auto& goods = Service<IShopItemSettingsProvider>().Settings();
    // A stock is a buy cap above 0 in the shop item settings. A candidate whose result is not
    // listed there counts as having none.
    const auto hasStock = [&](const auto& candidate) {
        const ShopItemSettings* item = goods.Find(candidate.Result);
        return item && item->BuyCap.Max > 0;
    };
    for (const auto& name : levels) {
        const LevelData* level = LevelLoader::Instance().Get(name);
        // The names come from the folders, and a folder may have no level record.
        if (!level) continue;
        // All conditions must meet for a fault: no lifetime, no required slots, and a list with at
        // least one candidate that has a stock. A slot that requires others is the present that
        // comes once.
        for (const ShopSlotData* slot : level->ShopSlots)
            if (slot->LifeTime <= 0 && slot->RequiredSlots.empty() && slot->Items &&
                std::ranges::any_of(slot->Items->List, hasStock))
                FaultAt("Levels\\" + name + "\\shop", slot->Name,
                        "\"" + slot->Name + "\" has a stock, but no lifetime after which it returns");
    }
}

// Searches depth first from one condition through those it names, and returns true as soon as the
// way comes back to the given name.
bool LeadsTo(const std::string& name, const ConditionCacheData& from, std::set<std::string>& seen) {
    for (const ConditionGroup& group : from.Conditions)
        for (const auto& term : group) {
            // Only terms of this type name another condition; the others end the path.
            const auto* named = dynamic_cast<const ConditionStringData*>(term.get());
            // A name is followed once, which ends the search even in a circle that does not
            // contain the condition asked for. With A to B, B to C and C to B, the search for A
            // stops at the second B and returns false, while B and C are each found to lead to
            // themselves.
            if (!named || !seen.insert(named->ConditionCacheDataName).second) continue;
            const ConditionCacheData* next = ConditionsLoader::Instance().Get(named->ConditionCacheDataName);
            if (next && (next->Name == name || LeadsTo(name, *next, seen))) return true;
        }
    return false;
}

// Each condition starts with an empty set. A shared one would hide circles, because names seen in
// an earlier search would not be followed again.
void CheckConditions() {
    for (const auto* condition : ConditionsLoader::Instance().GetAll())
        if (std::set<std::string> seen; LeadsTo(condition->Name, *condition, seen))
            FaultAt("conditions", condition->Name, "condition \"" + condition->Name + "\" refers to itself");
}

void CheckPools() {
    // The list may hold null entries, hence the test before the count.
    for (const auto* pool : MultiStuffLoader::Instance().GetAll())
        if (pool && pool->TypesCount < 1)
            FaultAt("multi_stuff", pool->Name, "\"" + pool->Name + "\" must give at least one type of thing");
}

void CheckQuestNames(const std::vector<std::string>& levels) {
    // Names are shared between all quest tables, so this map lives across the calls of check
    // below.
    std::map<std::string, std::string> tables; // that had the name first
    const auto check = [&](const QuestMap& quests, const std::string& table) {
        for (const auto* quest : quests.InOrder()) {
            if (quest->Name.find_first_of(":;") != std::string::npos)
                FaultAt(table, quest->Name, "the name of quest \"" + quest->Name + "\" holds \":\" or \";\"");
            // The first table keeps the name, and the later one gets the fault. A quest "feed" in
            // both the player's table and a level's is told at the level, as also being in
            // "quests".
            if (const auto [first, isNew] = tables.emplace(quest->Name, table); !isNew)
                FaultAt(table, quest->Name, "quest \"" + quest->Name + "\" is also in " + first->second);
        }
    };
    // Kept beyond its own check, because the groups of every level are compared with it below.
    const QuestMap own = QuestLoader::LoadPlayerQuests();
    check(own, "quests");
    check(QuestLoader::LoadSeasonQuests(), "Seasons\\quests");
    check(QuestLoader::LoadDailyQuests(), "Daily\\quests");
    for (const auto& level : levels) {
        const QuestMap quests = QuestLoader::LoadLevelQuests(level);
        const std::string table = "Levels\\" + level + "\\quests";
        check(quests, table);
        // A group has one card: the board's quest and the player's would cover each other.
        for (const auto* quest : quests.InOrder())
            if (!quest->Group.empty() &&
                std::ranges::find(own.InOrder(), quest->Group, &QuestData::Group) != own.InOrder().end())
                FaultAt(table, quest->Name,
                        "group \"" + quest->Group + "\" of quest \"" + quest->Name +
                            "\" is the player's own");
    }
}

// A player who is on a given day of the daily quests.
struct DailyPlayer final : PlayerFigures {
    // Changed from outside by the loop in CheckDailyQuests; conditions read it through
    // LastDailyQuestDay.
    int day = 1;
    int LastDailyQuestDay() const override { return day; }
};

// Plays through the days of the cycle and counts which daily quests would be open on each. It
// swaps the context's PlayerFigures for that time, so nothing else may depend on them meanwhile.
void CheckDailyQuests() {
    const auto& settings = Service<IDailyQuestSettingsProvider>().GetSettings();
    for (const auto* setting : settings)
        if (!setting->QuestData->IsAutoComplete)
            FaultAt("Daily\\quests", setting->Name,
                    "daily quest \"" + setting->Name + "\" must complete by itself");

    const auto& constants = Service<IConstantsProvider>().Get();
    // From here on Holds judges the conditions for this player, whose day the loop sets.
    auto& player = GameContext::Current().Bind<PlayerFigures>(std::make_unique<DailyPlayer>());
    // The cycle starts again after the last day that has quests.
    constexpr int longestCycle = 366;
    // The loop variable is a reference to the player's own field, so counting up also moves the
    // player to the next day. The cast is right because a DailyPlayer was bound just above.
    for (int& day = static_cast<DailyPlayer&>(player).day; day <= longestCycle; ++day) {
        const auto count = [&](DailyQuestType type) {
            return std::ranges::count_if(settings, [&](const auto* setting) {
                return setting->Type == type && Holds(setting->Conditions);
            });
        };
        const auto mainCount = count(DailyQuestType::MAIN), bonusCount = count(DailyQuestType::BONUS);
        // A day without quests of either type marks the end of the cycle. With quests for days 1
        // to 7, day 8 counts 0 and 0 and the loop stops without a fault.
        if (mainCount + bonusCount == 0) break;
        if (mainCount < constants.DailyQuestsMainTypeCount ||
            bonusCount < constants.DailyQuestsBonusTypeCount)
            Service<DataReport>().AddPlaced("Daily/daily_quests.csv: day " + std::to_string(day) +
                                            " has only " + std::to_string(mainCount) + " main and " +
                                            std::to_string(bonusCount) + " bonus quests");
    }
    // Puts plain figures back, so that the checks that follow do not see the last day played. The
    // references to the DailyPlayer must not be used after this.
    GameContext::Current().Bind<PlayerFigures>(std::make_unique<PlayerFigures>());
}

void CheckCollectionRewards() {
    const auto& rewards = Service<ICollectionRewardSettingsProvider>().Settings();
    // Starting at 0 means that the first present needs at least one opened card.
    int last = 0;
    // The exchange stores this count and returns the one before, so neighbours are compared.
    // Counts of 5, 10, 10 fault the third, as 10 is not above 10.
    for (const auto& reward : rewards)
        if (reward.KnownItemsCount <= std::exchange(last, reward.KnownItemsCount))
            FaultAt("collection_rewards", std::to_string(reward.KnownItemsCount),
                    "each present needs more opened cards than the one before");
}

// Each day gives its own present, and the last one the best.
void CheckCalendar() {
    // Relies on the days coming in rising order. A gap of several days gives one fault, naming its
    // first day: after 1, 2, 5 it says that day 3 is missing, and then expects 6.
    int expected = 1;
    for (const auto& [day, _] : Service<ICalendarRewardSettingsProvider>().GetSettings()) {
        if (day < 1) continue; // told already
        if (day != expected)
            FaultAt("calendar_rewards", std::to_string(day),
                    "day " + std::to_string(expected) + " is missing");
        expected = day + 1;
    }
}

// The product number serves as the record name in "presets", which lets FaultAt find the line.
void CheckProducts() {
    for (const IAPSettings* product : Service<IIAPSettingsProvider>().GetSettings(false))
        if (const std::string id = std::to_string(product->Id); product->ProductId.empty())
            FaultAt("presets", id, "product " + id + " has no store id: nobody can buy it");
}

void CheckSpeedLevels() {
    const auto& levels = SpeedLevelLoader::Instance();
    for (const auto& name : levels.Names()) {
        const SpeedLevelData* play = levels.Get(name);
        if (!play) continue;
        if (play->OvertimeAmount <= 0) FaultAt("speed_levels", name, "\"" + name + "\" offers no extra time");
        // The test for an empty list must come first, as front() needs an element.
        if (play->Stuff.empty() || !As<StuffCat>(play->Stuff.front()))
            FaultAt("speed_levels", name, "the first thing that \"" + name + "\" gives must be a cat");
        // The step stands at the end of the name, so a fourth one shows as a name such as
        // "race:4".
        if (name.ends_with(":4")) FaultAt("speed_levels", name, "a speed level has at most 3 steps");
    }
}

void CheckLevelRewards() {
    for (const auto* reward : LevelRewardLoader::Instance().GetAll()) {
        if (!reward) continue;
        const auto isItem = [](const StuffPointer& stuff) { return As<StuffItem>(stuff) != nullptr; };
        // The size is tested before the first two entries are read. Further entries may be of any
        // kind.
        const auto& shown = reward->LevelCountMultiStuff;
        if (shown.size() < 2 || !isItem(shown[0]) || !isItem(shown[1]))
            FaultAt("level_rewards", reward->LevelName,
                    "the count rewards of " + reward->LevelName + " must begin with two items");
        // Cycle rewards are looked up directly here, since the names are a plain list in the
        // record.
        for (const auto& cycle : reward->CycleRewards)
            if (!LevelCycleRewardLoader::Instance().Get(cycle))
                FaultAt("level_rewards", reward->LevelName, "cycle reward \"" + cycle + "\" does not exist");
    }
}

// Types name a levelling model, its levels a look, and looks the type they belong to.
void CheckAutomergers() {
    // The three tables form a ring of references, and each loop checks one link of it. A record
    // that nothing refers to is no fault.
    const auto& types = Service<IAutomergerTypeSettingsProvider>();
    const auto& levels = Service<IAutomergerLevelSettingsProvider>();
    const auto& views = Service<IAutomergerViewSettingsProvider>();
    for (const auto* type : types.GetSettings())
        if (!levels.GetSettingsByModel(type->LevelingModel))
            FaultAt("automerger_types", type->TypeName,
                    "no level is of the model \"" + type->LevelingModel + "\"");
    // Placed by the model. If several levels share it, FaultAt gives the line of the first, and
    // the view's name in the text tells which one is meant.
    for (const auto* level : levels.GetSettings())
        if (!views.GetSetting(level->AnimKey))
            FaultAt("automerger_levels", level->LevelingModel,
                    "automerger view \"" + level->AnimKey + "\" does not exist");
    for (const auto* view : views.GetSettings())
        if (!types.GetSetting(view->AutomergerType))
            FaultAt("automerger_views", view->AnimKey,
                    "automerger type \"" + view->AutomergerType + "\" does not exist");
}

// The battle pass shows the first printable thing of each reward.
bool HasPrintable(const std::string& rewardName) {
    // An unknown reward passes, as there are no contents to judge. A known but empty one fails.
    const RewardData* reward = RewardLoader::Instance().Get(rewardName);
    return !reward || std::ranges::any_of(reward->Stuff, [](const StuffPointer& stuff) {
        // Money counts unless it is stars: a reward of stars alone fails, stars together with an
        // item pass.
        const auto money = As<StuffMoney>(stuff);
        return As<StuffItem>(stuff) || As<StuffCat>(stuff) || As<StuffBooster>(stuff) ||
               As<StuffIsland>(stuff) || As<StuffGood>(stuff) || (money && money->Name != MoneyName::STARS);
    });
}

void CheckEvents() {
    for (const auto* event : EventsLoader::Instance().GetAll()) {
        if (event->LevelName.empty()) FaultAt("events", event->Name, event->Name + " has no level");
        // Only the thresholds are compared, not the rewards behind them. Free 10, 20 against
        // premium 10, 30 is a fault, and so is a track with an additional step.
        if (!std::ranges::equal(
                event->Rewards, event->PremiumRewards, {}, [](const auto& r) { return r.first; },
                [](const auto& r) { return r.first; }))
            FaultAt("events", event->Name,
                    "free and premium rewards of " + event->Name + " have different thresholds");
        for (const auto* track : {&event->Rewards, &event->PremiumRewards})
            for (const auto& [_, reward] : *track)
                if (!HasPrintable(reward))
                    FaultAt("events", event->Name,
                            "reward \"" + reward + "\" holds nothing that can be shown");
        // The announcement may fall on the start itself, but the end must be later than the start.
        if (event->AnnounceDate > event->StartDate || event->StartDate >= event->EndDate)
            FaultAt("events", event->Name, event->Name + " must be announced, start and end in this order");
    }
}

void CheckSeasons() {
    using View = SeasonShowcaseViewType;
    const auto& previews = Service<ISeasonRewardPreviewSettingsProvider>();
    for (const auto* season : SeasonsLoader::Instance().GetAll()) {
        // Null when the season has no rows, in which case all combinations below count as lacking.
        const auto* rows = previews.GetSettingsBySeasonName(season->Name);
        // Three subscription types times five views make the 15 rows. Each pair is tested on its
        // own, so a season that lacks two of them is reported for both.
        for (const auto subscription :
             {SeasonSubsViewType::GOLD, SeasonSubsViewType::PLATINUM, SeasonSubsViewType::UPGRADE})
            for (const View view : {View::SHOWCASE, View::COIN, View::STONE, View::BOOSTER, View::INFO})
                if (!rows || std::ranges::none_of(*rows, [&](const auto* row) {
                        return row->SeasonSubsViewType == subscription && row->SeasonShowcaseViewType == view;
                    }))
                    FaultAt("Seasons\\seasons", season->Name,
                            "season_rewards_preview lacks one of the 15 rows of season " + season->Name);
    }
}

// Reads the type through the pointer, so the entry must not be null.
bool IsSubscription(const StuffPointer& stuff) {
    return stuff->Type == StuffSubscription::TYPE;
}

// Checks both directions: first that each subscription has a fitting preset and reward, then that
// each shop preset with a duration has a subscription.
void CheckSubscriptions() {
    for (const auto& subscription : SubscriptionsLoader::Instance().GetAll()) {
        const std::string id = std::to_string(subscription.PresetId);
        const IAPSettings* preset = FindIAPSettings(subscription.PresetId);
        // A missing preset is passed over here. An existing one must be consumable and also have a
        // duration above 0.
        if (preset && (preset->Type != StoreProductType::Consumable || preset->SubscriptionDuration <= 0))
            FaultAt("presets", id, "subscription " + id + " must be of type cons and last some days");
        // The player has paid nothing yet.
        const RewardData* reward = RewardLoader::Instance().Get(subscription.RewardId);
        // An empty reward passes. One entry of another kind is enough for a fault.
        if (reward && !std::ranges::all_of(reward->Stuff, &IsSubscription))
            FaultAt("subscriptions", id, reward->Name + " must open the subscription and give nothing");
    }
    for (const PresetData* preset : PresetsLoader::Instance().GetAll())
        if (preset->InShop && preset->SubscriptionDuration > 0 &&
            !SubscriptionsLoader::Instance().Get(preset->NumID))
            FaultAt("presets", std::to_string(preset->NumID), "the shop cannot open this subscription");
}

} // namespace

// CheckData wraps this whole call in a single Try, so an exception in one check skips those behind
// it.
void CheckRules(const std::vector<std::string>& levels) {
    CheckPrices();
    CheckStocks(levels);
    CheckConditions();
    CheckPools();
    CheckQuestNames(levels);
    CheckDailyQuests();
    CheckCollectionRewards();
    CheckCalendar();
    CheckProducts();
    CheckSpeedLevels();
    CheckLevelRewards();
    CheckAutomergers();
    CheckEvents();
    CheckSeasons();
    CheckSubscriptions();
}

// Finds the line of a record so that the fault can name it. It tries the raw records by key, then
// the rows by their first column, and falls back to the file without a line, so the reason is
// reported even if the record is not found. The table is loaded again at each call, which costs
// time only where there is a fault.
void FaultAt(std::string_view table, std::string_view recordName, const std::string& reason) {
    auto& report = Service<DataReport>();
    const std::string name = "Data\\" + std::string(table);
    const RawTable raw = RawTable::Load(name);
    // Stops at the first record with that key, so a duplicate further down is not pointed at.
    for (const auto& record : raw.Records())
        if (record.key == recordName)
            return report.AddPlaced(TableRow(raw.Name(), record.line, {}).Placed(reason));
    // Read without a header row, so the first line of the file is compared like the others.
    const CsvTable rows = CsvTable::Load(name, HeaderRow::None);
    for (std::size_t i = 0; i < rows.RowCount(); ++i)
        if (rows.Row(i).Text(0) == recordName) return report.AddPlaced(rows.Row(i).Placed(reason));
    report.AddPlaced(TableName::FileOf(name) + ": " + reason);
}

} // namespace Purrfold
