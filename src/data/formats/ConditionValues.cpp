/*
 * Reads the figures that conditions compare: each GetValue looks the counter name up in a constant
 * map and applies what it finds to a figure source taken from Service at that moment. Player keys
 * lead to functions, level and board keys to members of a figures struct. An empty optional makes
 * the condition's inner check false, while a 0 is compared like any other number, so the two can't
 * be swapped freely.
 */
#include "data/formats/ConditionValues.h"

#include "data/ConditionSources.h"
#include "engine/base/GameContext.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

namespace Purrfold {

namespace {

// The keys are views of string literals, which last as long as the program. A key built at run
// time would need storage of its own that outlives the map.
template <class Read> using Keys = std::unordered_map<std::string_view, Read>;

// Money spent counts as the next whole dollar. Single precision keeps 4.000000001 from being 5.
int WholeDollars(double amount) {
    constexpr float most = 1e9f; // a saved number may be anything
    // The clamp comes before the cast, because casting a float beyond the range of int is
    // undefined. An amount of 4.2 gives 5, and 3e9 gives 1000000000.
    return int(std::clamp(std::ceil(float(amount)), -most, most));
}

using Player = const PlayerFigures&;
// Lambdas without captures turn into plain function pointers, so an entry here must work from the
// player alone. Keys match exactly, letter case included.
const Keys<int (*)(Player)> playerNumbers{
    {"cat_power", [](Player p) { return p.CatPower(); }},
    {"resource_coins", [](Player p) { return p.Money(MoneyName::COINS); }},
    {"resource_gems", [](Player p) { return p.Money(MoneyName::GEMS); }},
    {"resource_stones", [](Player p) { return p.Money(MoneyName::STONES); }},
    {"resource_stars", [](Player p) { return p.Money(MoneyName::STARS); }},
    {"total_usd_spent", [](Player p) { return WholeDollars(p.SpentUSD()); }},
    {"max_usd_payment", [](Player p) { return WholeDollars(p.MaxUSDPayment()); }},
    {"total_unique_levels_completed", [](Player p) { return p.UniqueCompletedLevels(); }},
    {"total_levels_completed", [](Player p) { return p.CompletedLevels(); }},
    {"clouds_reveal", [](Player p) { return p.CloudsUnlockedTotalCount(); }},
    {"active_days_as_payer", [](Player p) { return p.DaysAsPayer(); }},
    {"active_days_as_non_payer", [](Player p) { return p.DaysAsNonPayer(); }},
    {"active_days_after_payment", [](Player p) { return p.ActiveDaysAfterPayment(); }},
    {"dq_day_number", [](Player p) { return p.LastDailyQuestDay(); }},
};
// These tests also take the condition's text, which may name a quest, a group or a store id.
const Keys<bool (*)(Player, std::string_view)> playerTests{
    {"quest_completed", [](Player p, std::string_view quest) { return p.IsQuestFinished(quest); }},
    {"offer_group", [](Player p, std::string_view group) { return p.IsInOfferGroup(group); }},
    {"island_bought", [](Player p, std::string_view storeId) { return p.IsIslandBought(storeId); }},
};
const Keys<int LevelFigures::*> levelNumbers{
    {"count", &LevelFigures::Count},
    {"maxpoints", &LevelFigures::MaxPoints},
    {"maxstarcount", &LevelFigures::MaxStarCount},
    {"mintime", &LevelFigures::MinTime},
};
const Keys<int BoardFigures::*> boardNumbers{
    {"dead", &BoardFigures::Dead},
    {"alive", &BoardFigures::Alive},
    {"boundary_dead", &BoardFigures::BoundaryDead},
    {"empty", &BoardFigures::Empty},
};

} // namespace

std::optional<int> ConditionPlayerValue::GetValue(const IntConditionData& condition) {
    const auto key = playerNumbers.find(condition.Counter);
    if (key == playerNumbers.end()) return std::nullopt;
    return key->second(Service<PlayerFigures>());
}

std::optional<bool> ConditionPlayerValue::GetValue(const BoolConditionData& condition) {
    if (condition.Counter != "camp_enabled") return std::nullopt;
    return Service<PlayerFigures>().IsCampEnabled();
}

std::optional<bool> ConditionPlayerValue::GetValue(const StringConditionData& condition) {
    const auto key = playerTests.find(condition.Counter);
    if (key == playerTests.end()) return std::nullopt;
    return key->second(Service<PlayerFigures>(), condition.Value);
}

std::optional<int> ConditionLevelValue::GetValue(const IntConditionData& condition,
                                                 const RewardOptions* options) {
    // Options with an empty key count as no options, so the open level is asked instead.
    const bool isNamed = options && !options->Key.empty();
    const auto figures = Service<PlayerFigures>().Level(isNamed ? std::string_view(options->Key)
                                                                : Service<CurrentLocation>().Name());
    // A named level without figures reads 0 before the key is looked up, so there even an unknown
    // key gives 0. `level.count<1` therefore holds for it.
    if (!figures && isNamed) return 0;
    const auto key = levelNumbers.find(condition.Counter);
    if (key == levelNumbers.end()) return std::nullopt;
    // The open level without figures reads 0 too, but only for a key that the map has.
    return figures ? (*figures).*key->second : 0;
}

bool ConditionStatValue::Knows(std::string_view key) {
    return boardNumbers.contains(key);
}

std::optional<int> ConditionStatValue::GetValue(const IntConditionData& condition) {
    const auto key = boardNumbers.find(condition.Counter);
    // An unknown key is settled as 0 before the board is asked for, so it gives 0 with or without
    // a board. Knows tells beforehand whether a key is in the map.
    if (key == boardNumbers.end()) return 0;
    const auto figures = Service<BoardStatistics>().Get();
    // Without a board there is no number at all, so `stat.dead<1` is false rather than comparing
    // 0.
    return figures ? std::optional((*figures).*key->second) : std::nullopt;
}

} // namespace Purrfold
