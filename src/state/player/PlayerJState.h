// The one saved state of the player. `PlayerPersistence` loads and saves it; everybody reads it as
// `PlayerPersistence::Instance().State()`.
//
// A member that only stores is a plain field. One that also tells the screen, the reports or the offers has a
// getter and a setter. Loading stores silently; AfterLoad then makes up for what the setters would have
// caused.
#pragma once

#include "state/money/MoneyState.h"
#include "state/outside/Reporting.h"
#include "state/player/BoosterStateList.h"
#include "state/player/CalendarRewardState.h"
#include "state/player/Counters.h"
#include "state/player/LevelProgressState.h"
#include "state/player/LevelResultState.h"
#include "state/player/TimedChest.h"
#include "state/quests/DailyQuestState.h"
#include "state/shop/GrantedPurchase.h"
#include "state/shop/IAPRequest.h"
#include "state/shop/ShopPresetState.h"
#include "state/shop/SubscriptionState.h"

namespace Purrfold {

class EventStateList;          // state/events/EventStateList.h
class SeasonStateList;         // state/events/SeasonStateList.h
class SpecialOfferStateList;   // state/offers/SpecialOfferStateList.h
class SpecialOfferChainState;  // state/offers/SpecialOfferChainState.h
class SpecialOfferState;       // state/offers/SpecialOfferState.h
class OffersShowcaseStateList; // state/offers/OffersShowcaseStateList.h
enum class SaleAnswer;         // state/money/Sale.h
enum class ChainBonusType;     // state/offers/SpecialOfferChainState.h
struct PlayerData;

class PlayerJState final : public ISubscription, public IQuestStateContainer, public ICounterContainer {
public:
    static constexpr PropertyName ItemsAndCatsReadyForTapProperty{"ItemsAndCatsReadyForTap"};
    static constexpr PropertyName StarCountProperty{"StarCount"};
    static constexpr PropertyName OrbCountProperty{"OrbCount"};
    static constexpr PropertyName CatPowerProperty{"CatPower"};
    static constexpr PropertyName CatPowerLevelProperty{"CatPowerLevel"};
    static constexpr PropertyName PowerProperty{"Power"};
    static constexpr PropertyName LastPowerTimeProperty{"LastPowerTime"};
    static constexpr PropertyName ItemInfoOpenedProperty{"ItemInfoOpened"};

    PlayerJState();                                // to be read
    explicit PlayerJState(const PlayerData& data); // a new player
    ~PlayerJState();

    // ---- Saved, plain

    int ConfigVersion = 0;
    int TotalCompletedLevelsCount = 0; // each level as often as it was completed
    std::unique_ptr<MoneyState> Money;
    CounterList PresetCounters; // purchases by store product
    std::vector<GrantedPurchase> GrantedPurchases;
    CalendarRewardState CalendarReward;
    DailyQuestState DailyQuests;
    EntityDictionary<std::string, std::shared_ptr<SubscriptionState>> Subscriptions; // by product
    std::vector<std::string> ShopTaps;               // shop items opened by a tap
    EntityList<std::string> ItemsAndCatsReadyForTap; // learnt, and not yet tapped in the collection book
    std::vector<std::string> KnownItemsAndCats;
    LevelProgressStateList Levels;                  // in the order of the world map
    std::vector<std::string> PendingFinishedLevels; // finished for the first time; the camp tells its quests
    std::string SelectedLevel;
    LevelResultState LevelResult;        // of the level that was won last, until its rewards are taken
    StuffList OwedToCamp, BoughtForCamp; // pages of the debt book: state/debts/Debts.h
    StuffList CycleReward;               // was won; the map shows it
    bool IsPlayEnabled = false, IsCampEnabled = false, IsNurseryEnabled = false;
    bool IsGoToCamp = false; // the camp has just opened: go there
    bool IsSoundEnabled = false;
    bool IsAppRated = false;
    std::int64_t OfflineTimeStamp = 0; // server seconds of the last save
    UtcDate UTCTime;                   // the same as a date
    // Server seconds: when the last sleeper of the houses that were seen last wakes. For reminders.
    std::int64_t WakeupAllCatsBacktime = 0;
    bool CloudSaveConflictResolved = true;
    EntityDictionary<std::string, IAPRequest> IAPRequests;
    ShopPresetStateList PresetStates;
    std::string LastLocation; // empty: nowhere yet
    BoosterStateList BoosterStates;
    Purrfold::TimedChest TimedChest;
    std::vector<std::string> OfferGroups; // whose conditions hold, most important first
    std::vector<std::string> ActiveDays;  // day keys such as "3.7.2024", without the day of creation
    std::vector<std::string> ActiveDaysWithoutIAP;
    std::vector<std::string> ActivatedPromoCodes;

    // Live offers.
    std::unique_ptr<EventStateList> EventStates;
    std::unique_ptr<SeasonStateList> SeasonStates;
    std::unique_ptr<SpecialOfferStateList> SpecialOffers;
    std::unique_ptr<OffersShowcaseStateList> OffersShowcaseStates;
    EntityDictionary<std::string, std::shared_ptr<SpecialOfferChainState>> SpecialOfferChain; // by chain
    std::vector<std::string> AlreadyGivenSpecialOfferNames;   // bought: the tray drops them
    std::vector<std::string> AlreadyStartedSpecialOfferNames; // started by their date: never started again

    // ---- Saved, with effects

    int CloudsUnlockedTotalCount() const {
        return _cloudsUnlocked;
    } // may ask for a rating, or show our pages
    void SetCloudsUnlockedTotalCount(int count);
    // Of those who have opened enough clouds: a rating, a visit in the social networks. Asked with each new
    // cloud and each arrival, as what did not get its turn is forgotten when the game ends.
    void OfferWishes() const;
    int CloudsUnlockedPremiumTotalCount() const { return _cloudsUnlockedPremium; }
    void SetCloudsUnlockedPremiumTotalCount(int count);
    int StarCount() const { return _starCount; } // events and seasons may wait for it
    void SetStarCount(int stars);
    int OrbCount() const { return _orbCount; }
    void SetOrbCount(int orbs);
    int CatPower() const { return _catPower; } // seasons and offers may wait for it
    void SetCatPower(int catPower);
    int CatPowerLevel() const { return _catPowerLevel; }
    void SetCatPowerLevel(int level);
    int Power() const { return _power; }
    void SetPower(int power);
    std::int64_t LastPowerTime() const { return _lastPowerTime; } // server milliseconds
    void SetLastPowerTime(std::int64_t milliseconds);
    std::int64_t RegisterTimeStamp() const { return _registerTimeStamp; } // server seconds
    void SetRegisterTimeStamp(std::int64_t seconds);
    bool ItemInfoOpened() const { return _itemInfoOpened; }
    void SetItemInfoOpened(bool opened);
    int RateUsRating() const { return _rateUsRating; } // 0: none given
    void SetRateUsRating(int stars);
    bool FacebookConnected() const { return _facebookConnected; }
    void SetFacebookConnected(bool connected);

    // Purchases and activity.
    double SpentUSD() const { return _spentUSD; }
    void SetSpentUSD(double dollars);
    double MaxUSDPayment() const { return _maxUSDPayment; }
    void SetMaxUSDPayment(double dollars); // only rises
    bool IsPayer() const { return _isPayer; }
    int DaysAsPayer() const { return _daysAsPayer; }
    void SetDaysAsPayer(int days); // only counts for a payer
    int DaysAsNonPayer() const { return _daysAsNonPayer; }
    void SetDaysAsNonPayer(int days); // only before that
    int RetentionDays() const { return _retentionDays; }
    void SetRetentionDays(int days);
    int ActiveDaysAfterPayment() const { return _activeDaysAfterPayment; }
    void SetActiveDaysAfterPayment(int days);
    int ActiveDaysAll() const { return _activeDaysAll; }
    void SetActiveDaysAll(int days);

    // ---- The run

    bool IsRegistration = false; // created in this run
    void AfterLoad();            // once the state is the player's
    void Init();                 // follows its own parts and brings offers up to date; once
    void Log() const;

    // ---- Operations

    // Tells seasons and quests, and saves.
    void IncreaseCatPower(int value);
    void IncreasePower(int value, const std::optional<LogValues>& report = std::nullopt); // up to the cap
    [[nodiscard]] SaleAnswer BuyIncreasePowerToMax(const MoneyList& price); // free when it is full

    std::shared_ptr<LevelProgressState> GetLevelByName(std::string_view name) const {
        return Levels.GetLevelByName(name);
    }
    std::shared_ptr<LevelProgressState> CurrentLevel() const;
    bool UpdateLastLevel(); // adds the next level to play, if there is one
    void UpdateAllLevels(); // adds levels that the tables have put between known ones
    std::optional<std::string> GetNextLevel();
    void IncreaseCompleteLevelCount(const std::string& levelName);
    bool NeedToCamp() const { return IsCampEnabled && IsGoToCamp; }

    void ItemAddedToCollection(const std::string& name);
    void CountPreset(const std::string& name, int count = 1);
    int GetHealedFieldsCount() const;

    void AddSubscription(const SubscriptionOffer& offer);
    void CheckSubscriptions();
    std::shared_ptr<SubscriptionState> GetSubscription(const std::string& productId) const;

    void UpdateUserPriorityGroup();
    void UpdateSpecialOfferChainList(const SpecialOfferState& offer, ChainBonusType chainType);
    void SpecialOfferChainGiveReward();

    void RegisterPurchase(double priceUSD);
    std::string GetCreateDateKey() const; // in UTC, like all day keys

    // The next identifier, for things on boards and for purchases. Drawing is all that moves the counter.
    std::int64_t DrawId() { return ++_uniqCounter; }
    std::int64_t UniqCounter() const { return _uniqCounter; } // the one drawn last

    template <class Archive> void Fields(Archive& a);

private:
    bool HasNotReceivedSocialRewards() const;
    void StartDatedOffers();
    void AwaitSubscriptionDay();
    void KeepPowerOf(const BoosterState& ended);

    int _cloudsUnlocked = 0, _cloudsUnlockedPremium = 0, _starCount = 0, _orbCount = 0;
    int _catPower = 0, _catPowerLevel = 0, _power = 0;
    std::int64_t _lastPowerTime = 0, _registerTimeStamp = 0, _uniqCounter = 0;
    double _spentUSD = 0, _maxUSDPayment = 0;
    int _daysAsPayer = 0, _daysAsNonPayer = 0, _retentionDays = 0, _activeDaysAfterPayment = 0,
        _activeDaysAll = 0;
    bool _isPayer = false, _itemInfoOpened = true, _facebookConnected = false;
    int _rateUsRating = 0;

    bool _initialized = false;
    bool _hasSubscription = false;
    int _subscriptionDaysLeft = 0;
    std::vector<Connection> _following;
    Connection _nextDatedOffer, _nextSubscriptionDay;
};

// "3.7.2024": the server's day, in UTC.
std::string DayKey(ServerTime time);

} // namespace Purrfold
