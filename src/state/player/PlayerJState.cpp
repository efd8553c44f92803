/*
 * Builds, starts, logs and saves the player's state. A state is either made empty and filled by
 * Fields, or made from PlayerData through the setters. Init works once on the finished state: it
 * connects handlers to the state's own parts, then brings events, seasons and offers up to date.
 * Fields serves both directions with one list of members, goes past the setters, and ends with
 * repairs that run on reading alone.
 */
#include "state/player/PlayerJState.h"

#include "data/catalogue/ConstantsLoader.h"
#include "state/Clock.h"
#include "state/events/EventStateList.h"
#include "state/events/SeasonStateList.h"
#include "state/offers/OffersShowcaseStateList.h"
#include "state/offers/SpecialOfferChainState.h"
#include "state/offers/SpecialOfferStateList.h"
#include "state/save/StuffForm.h"

namespace Purrfold {

// Makes the owned parts at once, so that Init can use them without a test for null. The header
// merely declares the four list types, so they have to be made here, where their definitions are
// known.
PlayerJState::PlayerJState()
    : Money(std::make_unique<MoneyState>())
    , EventStates(std::make_unique<EventStateList>())
    , SeasonStates(std::make_unique<SeasonStateList>())
    , SpecialOffers(std::make_unique<SpecialOfferStateList>())
    , OffersShowcaseStates(std::make_unique<OffersShowcaseStateList>()) {}

PlayerJState::PlayerJState(const PlayerData& data)
    : PlayerJState() {
    // Replaces the empty purse that the delegated constructor has just made.
    Money = MoneyState::ForNewPlayer();
    IsPlayEnabled = data.IsPlayEnabled;
    IsCampEnabled = data.IsCampEnabled;
    IsNurseryEnabled = data.IsNurseryEnabled;
    IsSoundEnabled = data.IsSoundEnabled;
    IsRegistration = true;
    SetStarCount(data.StarCount);
    SetCatPower(data.CatPower);
    SetCatPowerLevel(data.CatPowerLevel);
    SetPower(data.Power);
    // Milliseconds here, but seconds for the registration below: the same moment is 5000 in one
    // and 5 in the other.
    SetLastPowerTime(Now().unixMilliseconds);
    SetRegisterTimeStamp(NowSeconds());
}

// Defaulted here because unique_ptr needs the full type to delete what it owns; in the header the
// list types are incomplete.
PlayerJState::~PlayerJState() = default;

void PlayerJState::Init() {
    // A second call would connect every handler again, and each change would then be handled
    // twice.
    if (_initialized) return;
    // Connected before BoosterStates.Init, so that a booster which ends during that call still
    // reaches KeepPowerOf.
    _following.push_back(
        BoosterStates.OverEvent.Connect([this](const BoosterState& ended) { KeepPowerOf(ended); }));
    BoosterStates.Init();
    // Passes a change of the list on as a change of the player's property, so that the screen can
    // follow the player alone.
    _following.push_back(ItemsAndCatsReadyForTap.ChangeEvent.Connect(
        [this](const auto&) { Trigger(*this, ItemsAndCatsReadyForTapProperty); }));
    // Stands before SeasonStates->UpdateStates, so that a season which changes there already has
    // the boosters recalculated.
    _following.push_back(SeasonStates->ChangeEvent.Connect([this](const auto&) { BoosterStates.Calc(); }));
    // Here and not in AfterLoad: what events still owe is given to the state that is played on, under full
    // caps.
    EventStates->AfterLoad();
    EventStates->UpdateStates();
    SeasonStates->UpdateStates();
    _following.push_back(Counters.ValueChangedEvent.Connect([this](const CommonCounter& counter) {
        if (counter.Name == "camp_healed_fields")
            SetUserProperty("total_land_healed", GetHealedFieldsCount());
    }));
    UpdateUserPriorityGroup();
    StartDatedOffers();
    _initialized = true;
}

void PlayerJState::Log() const {
    LogInfo("Player state");
    LogInfo("Star count: " + std::to_string(_starCount));
    LogInfo("Cat power: " + std::to_string(_catPower));
    LogInfo("Cat power level: " + std::to_string(_catPowerLevel));
    LogInfo("Power: " + std::to_string(_power));
    LogInfo("Last power time: " + ToIso8601(UtcDate(ServerTime{_lastPowerTime})));
    LogInfo("Money:" + Money->ToString());
    std::string known = "Known items:", levels = "Levels:";
    for (const std::string& name : KnownItemsAndCats)
        known += "\n\t" + name;
    // Status is written as its number: a FINISHED level completed 3 times ends in "(2) - 3".
    for (const auto& level : Levels)
        levels += "\n\t" + level->Name + " (" + std::to_string(int(level->Status)) + ") - " +
                  std::to_string(level->Count());
    LogInfo(known);
    LogInfo(levels);
    LogInfo("Selected level: " + SelectedLevel);
}

template <class Archive> void PlayerJState::Fields(Archive& a) {
    if constexpr (Archive::IsReading) a.ExpectAny({"UniqCounter", "Money", "Levels", "KnownItemsAndCats"});
    a("ConfigVersion", ConfigVersion);
    a("CloudsUnlockedTotalCount", _cloudsUnlocked);
    a("CloudsUnlockedPremiumTotalCount", _cloudsUnlockedPremium);
    a("TotalCompletedLevelsCount", TotalCompletedLevelsCount);
    a("StarCount", _starCount);
    a("OrbCount", _orbCount);
    a("Money", Money);
    a("Counters", Counters);
    a("PresetCounters", PresetCounters);
    a("GrantedPurchases", GrantedPurchases);
    a("CalendarReward", CalendarReward);
    a("DailyQuests", DailyQuests);
    a("Subscriptions", Subscriptions);
    a("ShopTaps", ShopTaps);
    a("CatPower", _catPower);
    a("CatPowerLevel", _catPowerLevel);
    a("Power", _power);
    a("ItemsAndCatsReadyForTap", ItemsAndCatsReadyForTap);
    a("KnownItemsAndCats", KnownItemsAndCats);
    a("Levels", Levels);
    a("PendingFinishedLevels", PendingFinishedLevels);
    a("SelectedLevel", SelectedLevel);
    a("LevelResult", LevelResult);
    a("OwedToCamp", OwedToCamp);
    a("BoughtForCamp", BoughtForCamp);
    a("CycleReward", CycleReward);
    a("LastPowerTime", _lastPowerTime);
    a("IsPlayEnabled", IsPlayEnabled);
    a("IsCampEnabled", IsCampEnabled);
    a("IsNurseryEnabled", IsNurseryEnabled);
    a("IsGoToCamp", IsGoToCamp);
    a("IsSoundEnabled", IsSoundEnabled);
    a("IsAppRated", IsAppRated);
    a("SpecialOffers", SpecialOffers);
    a("AlreadyGivenSpecialOfferNames", AlreadyGivenSpecialOfferNames);
    a("AlreadyStartedSpecialOfferNames", AlreadyStartedSpecialOfferNames);
    a("OffersShowcaseStates", OffersShowcaseStates);
    a.Past("RegisterTimeStamp", _registerTimeStamp);
    a.Past("OfflineTimeStamp", OfflineTimeStamp);
    a("SpentUSD", _spentUSD);
    a("MaxUSDPayment", _maxUSDPayment);
    a("DaysAsPayer", _daysAsPayer);
    a("DaysAsNonPayer", _daysAsNonPayer);
    a("RetentionDays", _retentionDays);
    a("ActiveDaysAfterPayment", _activeDaysAfterPayment);
    a("ActiveDaysAll", _activeDaysAll);
    a("IsPayer", _isPayer);
    a("ItemInfoOpened", _itemInfoOpened);
    a("RateUsRating", _rateUsRating);
    a("FacebookConnected", _facebookConnected);
    a("UTCTime", UTCTime);
    a("WakeupAllCatsBacktime", WakeupAllCatsBacktime);
    a("CloudSaveConflictResolved", CloudSaveConflictResolved);
    a("UniqCounter", _uniqCounter);
    a("IAPRequests", IAPRequests);
    a("PresetStates", PresetStates);
    QuestFields(a);
    a("LastLocation", LastLocation);
    a("EventStates", EventStates);
    a("SeasonStates", SeasonStates);
    a("BoosterStates", BoosterStates);
    a("TimedChest", TimedChest);
    a("OfferGroups", OfferGroups);
    a("ActiveDays", ActiveDays);
    a("ActiveDaysWithoutIAP", ActiveDaysWithoutIAP);
    a("SpecialOfferChain", SpecialOfferChain);
    a("ActivatedPromoCodes", ActivatedPromoCodes);
    // These repairs use values read above, so they have to stay behind the whole list.
    if constexpr (Archive::IsReading) {
        // A save without this key gets a new player's purse, not the empty one from the
        // constructor.
        if (!a.Find("Money")) Money = MoneyState::ForNewPlayer();
        ConfigVersion = std::max(ConfigVersion, 0);
        // A stored time ahead of the present clock is pulled back to it: 9000 read at 7000 becomes
        // 7000. An earlier time stays.
        _lastPowerTime = std::min(_lastPowerTime, Now().unixMilliseconds);
        // Money spent makes a payer even if the flag was saved as false; a flag that was saved as
        // true is never cleared here.
        _isPayer = _isPayer || _spentUSD > 0;
        // Needs both GrantedPurchases and BoughtForCamp to be read already; reading the latter
        // afterwards could overwrite what was handed on.
        for (GrantedPurchase& purchase : GrantedPurchases)
            purchase.HandOn(BoughtForCamp);
    }
}
template void PlayerJState::Fields(JsonWriter&);
template void PlayerJState::Fields(JsonReader&);

} // namespace Purrfold
