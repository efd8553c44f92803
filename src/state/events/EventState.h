// What the player has reached in one live event: points, the battle pass that pays along them, the event's
// shop, and the spins that may double rewards once the event is over.
#pragma once

#include "data/catalogue/EventData.h"
#include "data/formats/StuffMoney.h"
#include "state/entities/StateFactory.h"
#include "state/events/EventShopItemState.h"
#include "state/events/RewardState.h"
#include "state/player/Counters.h"

namespace Purrfold {

struct EventShopItemData;

class EventState final : public IStateRemoveable,
                         public ICounterContainer,
                         public std::enable_shared_from_this<EventState> {
public:
    EventState() = default;                // to be read
    explicit EventState(std::string name); // begins now
    void AfterLoad();                      // gives what was reached and never given

    std::string Name;
    std::int64_t CreateTime = 0; // server seconds
    const EventData* Proto() const;

    // ---- Progress and the battle pass

    RewardTrack Rewards, PremiumRewards;
    bool Attended = false;                                                 // a reward was given
    int LastRewardGiveShownIndex = 0, LastPremiumRewardGiveShownIndex = 0; // revealed in the window
    int EventQuestCounter = 0, OpenedKeyAreasCount = 0;                    // told when it ends

    int Progress() const { return _progress; }
    void SetProgress(int points); // gives every reward that is reached now
    bool Subscribed() const { return _subscribed; }
    void SetSubscribed(bool subscribed);
    // After the purchase: the premium half of what was given before it.
    void UpdatePremiumRewardsOnSubscription();
    void GiveStuffByRewardState(EventRewardState& reward); // one that was bought after the end

    const EventRewardState* GetNextReward() const; // the last one when all are reached
    const EventRewardState* GetPrevReward() const;
    int GetNextRewardTargetProgress() const;
    int GetRewardTargetProgress(const EventRewardState& reward) const; // 0 for a premium one
    int GetRewardsCount() const { return int(Rewards.size() + PremiumRewards.size()); }
    int GetReceivedRewardsCount() const;
    // Every point is also a coin of the event's own money: spending it takes nothing from the pass.
    int Purse() const { return std::max(0, _progress - PointsSpent); }
    int PointsSpent = 0;
    bool IsAllTargetsComplete() const { return GetReceivedRewardsCount() == GetRewardsCount(); }
    static StuffPointer GetMainStuffForReward(const EventRewardState& reward); // its first item or cat
    StuffPointer GetLastCatStuff() const;
    EventData::Interval GetRewardIntervalValues() const { return GetRewardIntervalValues(_progress); }
    EventData::Interval GetRewardIntervalValues(int progress) const;

    // ---- The event's shop, whose items are those of the level on screen

    EventShopItemState& GetShopItemState(const std::string& itemName); // made at first use
    float GetFreeItemTimeLeft(const EventShopItemData& item);          // seconds
    std::int64_t GetFreeItemTimestamp(const EventShopItemData& item);
    bool IsFree(const EventShopItemData& item);
    bool IsFreeItemAvailable();

    // ---- From the first visit to the end

    bool Entered() const { return _entered; }
    void SetEntered();
    bool FinishLogged() const { return _finishLogged; }
    void SetFinishLogged();
    bool ConfirmedFinish() const { return _confirmedFinish; } // the player is done with it
    void SetConfirmedFinish(bool confirmed);

    int SpinCounter = 0, SpinGemsSpent = 0;
    bool IsSpinTime() const;               // over, and not yet left
    bool IsLive() const;                   // announced, running or with spins to come
    MoneyList GetCostWithProgress() const; // of the next spin; random amounts are drawn, so ask once
    bool SpinRewardCollected() const { return _spinRewardCollected; }
    void SetSpinRewardCollected();

    // By a clock that shows a day outside its time. On the day on which that is first seen the clock may be
    // wrong; once it has gone on to another one it is believed.
    void LookAtClock();
    bool IsClockDoubted() const;
    bool CanBeRemoved() const;
    void ProceedRemove() override; // the only way out of the save

    Signal<> SubscribedEvent, ShopFreeItemEvent, ConfirmFinishEvent;
    Signal<int> ProgressEvent;
    static Signal<EventState&>& RewardGivenEvent(); // by any event

    template <class Archive> void Fields(Archive& a);

private:
    using Slots = std::vector<EventRewardState*>;

    bool HasStake() const { return Attended || _subscribed; } // something to double, or paid for
    void FillTracks();
    void GiveReachedRewards();
    bool IsPassAwaited() const;
    void Give(const Slots& slots);
    std::int64_t SecondsToEnd() const;
    void FollowShopItem(EventShopItemState& item);
    void SetFreeTimer();

    int _progress = 0;
    std::int64_t _outsideSince = 0; // a day; 0 within its time
    bool _subscribed = false, _entered = false, _finishLogged = false;
    bool _confirmedFinish = false, _spinRewardCollected = false;
    OrderedMap<std::string, std::shared_ptr<EventShopItemState>> _shopItems;
    Lifetime _following, _freeTimers;
};

} // namespace Purrfold
