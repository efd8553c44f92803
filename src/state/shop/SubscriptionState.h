// One bought subscription: it pays once for each day on which the player comes by.
#pragma once

#include "data/formats/StuffBase.h"
#include "state/save/Json.h"

namespace Purrfold {

// What the shop sells as a subscription.
struct SubscriptionOffer {
    std::string ProductId;
    int PresetId = 0;
    int Duration = 0; // days
};

class SubscriptionState {
public:
    SubscriptionState() = default; // to be read
    explicit SubscriptionState(const SubscriptionOffer& offer);

    int DaysUsed = 0;         // days that were paid
    UtcDate PurchaseDateTime; // when its first day begins, after that of the purchase
    int SubscriptionId = 0;   // the preset's number
    int SubscriptionDuration = 0;
    UtcDate LastRewardDay;

    int DaysPassed() const;
    int DaysLeft() const;
    int DaysMissed() const { return std::max(0, DaysPassed() - DaysUsed + 1); }
    std::optional<std::int64_t> NextSubscriptionRewardUTCSeconds() const;

    void AddSubscription(const SubscriptionOffer& offer);
    bool CanBeBought(const SubscriptionOffer& offer) const; // not too far into the future
    // A day is paid only to who visits on it. The player keeps a counter for each that was, named alike on
    // all his devices; this is the name of the one that a visit would pay now.
    static constexpr std::string_view PaidDay = "subscription_day_";
    std::optional<std::string> DueDay() const;
    ServerTime NextDueDay() const; // when a visit will be paid again
    bool HasPaidAll() const;
    void RegisterVisit();
    // A clock that was ahead must not put off its first day. For good, so the clock must be right.
    void BeginInTime();

    template <class Archive> void Fields(Archive& a) {
        a("DaysUsed", DaysUsed);
        a("PurchaseDateTime", PurchaseDateTime);
        a("SubscriptionId", SubscriptionId);
        a("SubscriptionDuration", SubscriptionDuration);
        a.Past("LastRewardDay", LastRewardDay);
    }

private:
    ServerTime FirstDay() const;
    int DayOf(ServerTime moment) const; // 0 for its first one
    int LastPaidDay() const;
    ServerTime Today() const; // when its day began
    int NewDays() const;      // since the last one that was paid; none before its first day
};

} // namespace Purrfold
