/*
 * Answers questions about the player from his live state and keeps no copy of it. Nearly all of
 * them pass a small reader to Ask, which looks the player up anew each time and gives an empty
 * value when there is none. Bought islands and the purchases setting come from elsewhere and do
 * not depend on that lookup. BindSavedState puts these answers into the context under the
 * PlayerFigures interface.
 */
#include "state/player/SavedPlayerFigures.h"

#include "data/catalogue/EventData.h"
#include "state/events/SeasonStateList.h"
#include "state/money/BoughtCloudRegions.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "state/settings/SettingsPreset.h"

namespace Purrfold {

namespace {

// While there is no player yet, what he does not have counts as none.
template <class Read> auto Ask(Read read) -> decltype(read(std::declval<const PlayerJState&>())) {
    // The pointer is not kept between calls, so a player who is loaded or replaced later is seen
    // at once.
    const PlayerJState* player = PlayerPersistence::Instance().Find();
    // The empty braces give 0 for numbers, false for flags and nullopt for optionals. The type
    // comes from the reader itself, so a new question needs no default of its own.
    return player ? read(*player) : decltype(read(*player)){};
}

// Goes through the names one by one and wants the whole name to match; an empty list holds
// nothing.
bool Holds(const std::vector<std::string>& names, std::string_view name) {
    return std::find(names.begin(), names.end(), name) != names.end();
}

} // namespace

using Player_ = const PlayerJState&;

int SavedPlayerFigures::CatPower() const {
    return Ask([](Player_ p) { return p.CatPower(); });
}
int SavedPlayerFigures::StarCount() const {
    return Ask([](Player_ p) { return p.StarCount(); });
}
int SavedPlayerFigures::Money(MoneyName name) const {
    return Ask([&](Player_ p) { return p.Money->GetMoneyValue(name); });
}
double SavedPlayerFigures::SpentUSD() const {
    return Ask([](Player_ p) { return p.SpentUSD(); });
}
double SavedPlayerFigures::MaxUSDPayment() const {
    return Ask([](Player_ p) { return p.MaxUSDPayment(); });
}
int SavedPlayerFigures::UniqueCompletedLevels() const {
    return Ask([](Player_ p) { return p.Levels.UniqueCompletedLevels(); });
}
int SavedPlayerFigures::CompletedLevels() const {
    return Ask([](Player_ p) { return p.Levels.CompletedLevels(); });
}
int SavedPlayerFigures::CloudsUnlockedTotalCount() const {
    return Ask([](Player_ p) { return p.CloudsUnlockedTotalCount(); });
}
int SavedPlayerFigures::DaysAsPayer() const {
    return Ask([](Player_ p) { return p.DaysAsPayer(); });
}
int SavedPlayerFigures::DaysAsNonPayer() const {
    return Ask([](Player_ p) { return p.DaysAsNonPayer(); });
}
int SavedPlayerFigures::ActiveDaysAfterPayment() const {
    return Ask([](Player_ p) { return p.ActiveDaysAfterPayment(); });
}
int SavedPlayerFigures::LastDailyQuestDay() const {
    return Ask([](Player_ p) { return p.DailyQuests.LastQuestDayNumber; });
}
int SavedPlayerFigures::Counter(std::string_view name) const {
    // The view has to be made into a string by hand, as it does not convert to one by itself.
    return Ask([&](Player_ p) { return p.Counters.GetCounterValue(std::string(name)); });
}
int SavedPlayerFigures::PresetCounter(std::string_view storeId) const {
    return Ask([&](Player_ p) { return p.PresetCounters.GetCounterValue(std::string(storeId)); });
}
bool SavedPlayerFigures::IsQuestFinished(std::string_view quest) const {
    return Ask([&](Player_ p) { return p.FinishedQuests.Contains(std::string(quest)); });
}
bool SavedPlayerFigures::IsInOfferGroup(std::string_view group) const {
    return Ask([&](Player_ p) { return Holds(p.OfferGroups, group); });
}
bool SavedPlayerFigures::IsIslandBought(std::string_view storeId) const {
    // Ask is not used, so its empty answer for a missing player does not apply here.
    return BoughtCloudRegions::Instance().IsIslandBought(storeId);
}
bool SavedPlayerFigures::IsCampEnabled() const {
    return Ask([](Player_ p) { return p.IsCampEnabled; });
}
bool SavedPlayerFigures::Knows(std::string_view name) const {
    return Ask([&](Player_ p) { return Holds(p.KnownItemsAndCats, name); });
}
bool SavedPlayerFigures::ArePurchasesOn() const {
    return SettingsPreset::GameSettings().purchases;
}

std::optional<LevelFigures> SavedPlayerFigures::Level(std::string_view name) const {
    // The return type is written out because the two returns differ in type and could not be
    // deduced. The result is empty both without a player and without a level of that name.
    return Ask([&](Player_ p) -> std::optional<LevelFigures> {
        const auto level = p.GetLevelByName(name);
        if (!level) return std::nullopt;
        // The values are matched by position, so their order must stay that of the fields of
        // LevelFigures.
        return LevelFigures{level->Count(), level->MaxPoints, level->MaxStarCount, level->MinTime};
    });
}

std::optional<SeasonFigures> SavedPlayerFigures::CurrentSeason() const {
    return Ask([](Player_ p) -> std::optional<SeasonFigures> {
        const auto season = p.SeasonStates->GetRunning();
        if (!season) return std::nullopt;
        // The end date comes before the start date; swapping them would still compile if both have
        // the same type.
        return SeasonFigures{season->Subscribed(), season->Proto()->EndDate, season->Proto()->StartDate};
    });
}

void BindSavedState(GameContext& context) {
    // The context takes ownership of the figures, but is only lent the location: both of its types
    // then lead to one and the same object.
    context.Bind<PlayerFigures>(std::make_unique<SavedPlayerFigures>());
    context.Lend<CurrentLocation>(&context.Get<Location>());
}

} // namespace Purrfold
