// What the player buys: subscriptions, offers, and the record of payments.
#include "data/catalogue/OfferLoaders.h"
#include "state/Clock.h"
#include "state/offers/OffersShowcaseStateList.h"
#include "state/offers/SpecialOfferChainState.h"
#include "state/offers/SpecialOfferStateList.h"
#include "state/player/PlayerJState.h"

#include <chrono>

namespace Purrfold {

void PlayerJState::AddSubscription(const SubscriptionOffer& offer) {
    if (offer.Duration == 0) return LogError(offer.ProductId + " is not a subscription");
    const auto held = GetSubscription(offer.ProductId);
    // With 0 days left it still counts as held and is extended; from -1 on, a new record replaces
    // it.
    if (held && held->DaysLeft() >= 0) {
        held->AddSubscription(offer);
    } else {
        if (held) Subscriptions.Remove(offer.ProductId); // new days are not counted from an old end
        Subscriptions.Add(offer.ProductId, std::make_shared<SubscriptionState>(offer));
    }
    // The purchase may have brought the next due day forward, so the wait is set anew.
    AwaitSubscriptionDay();
}

// Who never leaves his place is paid, too.
void PlayerJState::AwaitSubscriptionDay() {
    // Never stands for "nothing due" and gives way to any earlier day. One timer serves all
    // subscriptions: it waits for the earliest day, and CheckSubscriptions sets the next one when
    // it has run.
    ServerTime next = ServerTime::Never();
    for (const auto& [productId, subscription] : Subscriptions)
        if (!subscription->HasPaidAll()) next = std::min(next, subscription->NextDueDay());
    _nextSubscriptionDay = next.IsNever() ? Connection() : CallAt(next, [this] { CheckSubscriptions(); });
}

// They end by the server's time alone: what has run out by the device's clock rests until that has come.
void PlayerJState::CheckSubscriptions() {
    const bool isTold = Service<ServerClock>().IsTold();
    int daysLeft = 0;
    const auto held = Subscriptions.Silent(); // a copy: those that have run out go
    for (const auto& [productId, subscription] : held) {
        if (isTold) subscription->BeginInTime();
        // Until the server's time is told, a fully paid subscription is passed over whole: it gets
        // no visit, adds no days and is not removed.
        if (!isTold && subscription->HasPaidAll()) continue;
        // DueDay is asked before RegisterVisit, as the visit may change what is due. Its value is
        // the name of the counter to raise.
        if (const auto day = subscription->DueDay()) Counters.Increment(*day);
        subscription->RegisterVisit();
        // Days add up over subscriptions, and one that is overdue takes nothing from the others:
        // 5, 3 and -2 give 8.
        daysLeft += std::max(0, subscription->DaysLeft());
        if (isTold && subscription->DaysLeft() <= 0) Subscriptions.Remove(productId);
    }
    const bool hasAny = daysLeft > 0;
    // exchange stores the new value and returns the old one, so the property is sent on a change
    // alone. Both members start at false and 0 in each run, so a player without subscriptions
    // sends neither.
    if (std::exchange(_hasSubscription, hasAny) != hasAny) SetUserProperty("subs", LogValue(hasAny));
    if (std::exchange(_subscriptionDaysLeft, daysLeft) != daysLeft)
        SetUserProperty("subs_days_left", daysLeft);
    // Has to follow the removals, so that the timer does not wait for a subscription that is gone.
    AwaitSubscriptionDay();
}

std::shared_ptr<SubscriptionState> PlayerJState::GetSubscription(const std::string& productId) const {
    const auto* found = Subscriptions.Find(productId);
    return found ? *found : nullptr;
}

void PlayerJState::UpdateUserPriorityGroup() {
    // Built anew at each call, in the loader's order. If the first group fails and the next two
    // hold, both are kept and the first of these is reported; with none, the report gets an empty
    // name.
    OfferGroups.clear();
    for (const ConditionPriorityData* group : OfferGroupsConditionsPriorityLoader::Instance().GetAll())
        if (group->Check()) OfferGroups.push_back(group->ConditionId);
    SetUserProperty("group_property", LogValue(OfferGroups.empty() ? std::string() : OfferGroups.front()));
}

void PlayerJState::StartDatedOffers() {
    ServerTime next = ServerTime::Never();
    const auto await = [&next, now = Now()](ServerTime start) {
        // A start at this very moment is still awaited. At second 100, starts at 90, 100 and 160
        // leave 101 as the next call: 90 has passed, and 101 comes before 161.
        if (start >= now) next = std::min(next, start.PlusSeconds(1)); // its first moment is after its date
    };
    for (const SpecialOfferData* offer : SpecialOfferLoader::Instance().GetAll())
        await(offer->DateToStart);
    for (const OffersShowcaseData* showcase : OffersShowcaseLoader::Instance().GetAll())
        await(showcase->DateToStart);
    // The method calls itself again through this timer, so offers whose date comes during play
    // start without a new Init.
    _nextDatedOffer = next.IsNever() ? Connection() : CallAt(next, [this] { StartDatedOffers(); });
    const auto holds = [](const std::vector<std::string>& names, const std::string& name) {
        return std::find(names.begin(), names.end(), name) != names.end();
    };
    for (const std::string& name : SpecialOfferLoader::Instance().GetStartToDateOfferNames()) {
        if (holds(AlreadyStartedSpecialOfferNames, name) || holds(AlreadyGivenSpecialOfferNames, name))
            continue;
        // Noted before Add, so that a call of this method from within Add would not start the
        // offer again.
        AlreadyStartedSpecialOfferNames.push_back(name);
        SpecialOffers->Add(name);
    }
    // Showcases have no list of started names; one is skipped only while it is still held.
    for (const OffersShowcaseData* showcase : OffersShowcaseLoader::Instance().GetStartToDateShowcases())
        if (!OffersShowcaseStates->Find([&](const auto& held) { return held->Name == showcase->Id; }))
            OffersShowcaseStates->Add(std::make_shared<OffersShowcaseState>(*showcase));
}

void PlayerJState::UpdateSpecialOfferChainList(const SpecialOfferState& offer, ChainBonusType chainType) {
    const SpecialOfferData* data = offer.Proto();
    if (!data) return;
    // Any chain type other than BUY takes the cooldown for an offer's end.
    const int cooldown = chainType == ChainBonusType::BUY ? data->BuyCooldown : data->EndCooldown;
    const auto next = std::make_shared<SpecialOfferChainState>(offer, chainType, cooldown);
    // The replaced entry may still be held elsewhere through its shared pointer; the mark tells
    // such a holder that no reward is left to give.
    if (const auto* pending = SpecialOfferChain.Find(data->ChainName)) (*pending)->RewardGiven = true;
    SpecialOfferChain.Set(data->ChainName, next);
    // Started after Set, so that a countdown which is over at once already finds the new entry in
    // its place.
    next->StartCountdown();
}

void PlayerJState::SpecialOfferChainGiveReward() {
    const auto chains = SpecialOfferChain.Silent(); // a copy: paying may change them
    for (const auto& [name, chain] : chains)
        chain->StartCountdown();
}

void PlayerJState::RegisterPurchase(double priceUSD) {
    const std::string today = DayKey(Now());
    auto& days = ActiveDaysWithoutIAP;
    const bool wasToday = std::find(days.begin(), days.end(), today) != days.end();
    // The purchase ends the row of days without one, but today stays if it was already noted.
    // Taking back() relies on days being appended in order, with today last: yesterday and today
    // leave today.
    days = wasToday ? std::vector{days.back()} : std::vector<std::string>();
    SetSpentUSD(_spentUSD + priceUSD);
    // Gets this single price, not the sum: payments of 5 and 2 leave 7 spent and a maximum of 5.
    SetMaxUSDPayment(priceUSD);
}

std::string PlayerJState::GetCreateDateKey() const {
    return DayKey(ServerTime::FromUnixSeconds(_registerTimeStamp));
}

std::string DayKey(ServerTime time) {
    using namespace std::chrono;
    // floor rounds down before 1970 too, where a plain cast would round towards zero: -1 ms
    // belongs to the last day of 1969. 86400000 ms is one whole day and gives "2.1.1970".
    const year_month_day day{floor<days>(sys_time<milliseconds>(milliseconds(time.unixMilliseconds)))};
    // Keys are compared as text, so day and month go through unsigned, which writes them without a
    // leading zero.
    return std::to_string(unsigned(day.day())) + "." + std::to_string(unsigned(day.month())) + "." +
           std::to_string(int(day.year()));
}

} // namespace Purrfold
