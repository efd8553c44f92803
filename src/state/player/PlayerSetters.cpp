// The player's members that tell somebody when they are set, and what loading them makes up for.
#include "data/catalogue/CollectionCards.h"
#include "data/catalogue/ItemLoader.h"
#include "framework/Signals.h"
#include "framework/observe/SignalBus.h"
#include "state/events/EventStateList.h"
#include "state/events/SeasonStateList.h"
#include "state/offers/SpecialOfferChainState.h"
#include "state/outside/GameWindows.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"

namespace Purrfold {

namespace {

// Once in a run, whichever player is loaded.
struct SocialPopup {
    bool HasBeenCalled = false;
};

// Those that the collection book does not show any more would wait for ever.
void ForgetLostCards(PlayerJState& player) {
    auto& waiting = player.ItemsAndCatsReadyForTap.Silent();
    // Walks a copy, because erasing from the waiting names would break the iterators of a loop
    // over them.
    for (const std::string& name : std::vector(waiting.begin(), waiting.end())) {
        const ItemData* item = ItemLoader::Instance().Get(name);
        // A name that the catalogue does not know is left alone; only a known item without a card
        // is forgotten.
        if (!item || HasCard(*item)) continue;
        std::erase(waiting, name);
        std::erase(player.KnownItemsAndCats, name); // as many cards are opened as before
    }
}

// True when the value is another one.
template <class T> bool Store(T& member, T value) {
    // The member takes the value in either case; the old one that std::exchange hands back only
    // decides the answer. Setters use it to skip work when nothing has changed.
    return std::exchange(member, value) != value;
}

} // namespace

// True while at least one of the three rewards is missing; a counter above 0 means received.
bool PlayerJState::HasNotReceivedSocialRewards() const {
    const auto received = [&](const char* key) { return Counters.GetCounterValue(key) > 0; };
    return !(received("facebook_social_reward_received") && received("instagram_social_reward_received") &&
             received("discord_social_reward_received"));
}

// The rating is offered on every call. The invitation needs the camp scene, at least 8 unlocked
// clouds, a reward still missing and no earlier invitation in this run.
void PlayerJState::OfferWishes() const {
    auto& windows = Service<GameWindows>();
    windows.OfferRating(_cloudsUnlocked);
    constexpr int minOpenAreas = 7;
    auto& popup = Service<SocialPopup>();
    if (Service<Location>().Scene == SceneKind::Camp && _cloudsUnlocked > minOpenAreas &&
        !popup.HasBeenCalled && HasNotReceivedSocialRewards()) {
        windows.InviteFriends();
        popup.HasBeenCalled = true;
    }
}

void PlayerJState::SetCloudsUnlockedTotalCount(int count) {
    // The count has to be stored before OfferWishes, which reads it from the member. An unchanged
    // count offers nothing and reports nothing.
    if (!Store(_cloudsUnlocked, count)) return;
    OfferWishes();
    SetUserProperty("clouds_unlocked_total_count", count);
}

void PlayerJState::SetCloudsUnlockedPremiumTotalCount(int count) {
    if (Store(_cloudsUnlockedPremium, count)) SetUserProperty("clouds_unlocked_premium_total_count", count);
}

void PlayerJState::SetStarCount(int stars) {
    if (Store(_starCount, stars)) {
        if (Service<Location>().IsCamp()) SetUserProperty("stars_count", stars);
        // Before the player is initialized the events and seasons are not touched; Init brings
        // them up to date after loading.
        if (_initialized && EventStates->NeedUpdateOnStars()) EventStates->UpdateStates();
        if (_initialized && SeasonStates->NeedUpdateOnStars()) SeasonStates->UpdateStates();
    }
    // Observers are told even when the count is the same, unlike the user property and the updates
    // above.
    Trigger(*this, StarCountProperty);
}

void PlayerJState::SetOrbCount(int orbs) {
    _orbCount = orbs;
    Trigger(*this, OrbCountProperty);
}

void PlayerJState::SetCatPower(int catPower) {
    if (Store(_catPower, catPower)) {
        UpdateUserPriorityGroup();
        if (Service<Location>().IsCamp()) SetUserProperty("cat_power", catPower);
        if (_initialized && SeasonStates->NeedUpdateOnCatPower()) SeasonStates->UpdateStates();
    }
    // The signal and the property fire on every call, so a listener must bear being told the same
    // value twice.
    Service<SignalBus>().TryFire(CatPowerChangedSignal{catPower});
    Trigger(*this, CatPowerProperty);
}

void PlayerJState::SetCatPowerLevel(int level) {
    _catPowerLevel = level;
    Trigger(*this, CatPowerLevelProperty);
}

void PlayerJState::SetPower(int power) {
    if (Store(_power, power)) SetUserProperty("power", power);
    Trigger(*this, PowerProperty);
}

void PlayerJState::SetLastPowerTime(std::int64_t milliseconds) {
    _lastPowerTime = milliseconds;
    Trigger(*this, LastPowerTimeProperty);
}

void PlayerJState::SetRegisterTimeStamp(std::int64_t seconds) {
    if (Store(_registerTimeStamp, seconds)) SetUserProperty("registration_timestamp", LogValue(seconds));
}

void PlayerJState::SetItemInfoOpened(bool opened) {
    // Here observers hear only of a real change.
    if (Store(_itemInfoOpened, opened)) Trigger(*this, ItemInfoOpenedProperty);
}

void PlayerJState::SetRateUsRating(int stars) {
    if (Store(_rateUsRating, stars)) SetUserProperty("rate_us_rating", stars);
}

void PlayerJState::SetFacebookConnected(bool connected) {
    _facebookConnected = connected;
    SetUserProperty("facebook_connected", LogValue(connected));
}

void PlayerJState::SetSpentUSD(double dollars) {
    if (!Store(_spentUSD, dollars)) return;
    // The first amount above 0 makes the player a payer, and Store lets that be reported just
    // once. Nothing here takes it back if the amount later falls to 0.
    if (dollars > 0 && Store(_isPayer, true)) SetUserProperty("payer", LogValue(true));
    UpdateUserPriorityGroup();
    SetUserProperty("spent_usd", LogValue(dollars));
}

void PlayerJState::SetMaxUSDPayment(double dollars) {
    // The maximum only rises: after a payment of 10, one of 5 changes and reports nothing.
    if (dollars <= _maxUSDPayment) return;
    _maxUSDPayment = dollars;
    SetUserProperty("max_usd_payment", LogValue(dollars));
}

void PlayerJState::SetDaysAsPayer(int days) {
    // Days as payer count only for a payer, and SetDaysAsNonPayer is the mirror of this. Once
    // _isPayer is set, the other figure stays where it was.
    if (!_isPayer) return;
    _daysAsPayer = days;
    SetUserProperty("active_days_as_payer", days);
}

void PlayerJState::SetDaysAsNonPayer(int days) {
    if (_isPayer) return;
    _daysAsNonPayer = days;
    SetUserProperty("active_days_as_non_payer", days);
}

void PlayerJState::SetRetentionDays(int days) {
    _retentionDays = days;
    SetUserProperty("retention_days", days);
    // Days count from 0 here and from 1 in the event names, so 1 is reported as day 2 and 6 as day
    // 7. There is no check for a change: setting the same day again sends the event again.
    if (days == 1) Service<IGameLogging>().OnRetentionLogin("[user]retention_day_2");
    if (days == 6) Service<IGameLogging>().OnRetentionLogin("[user]retention_day_7");
}

void PlayerJState::SetActiveDaysAfterPayment(int days) {
    if (!_isPayer) return;
    _activeDaysAfterPayment = days;
    SetUserProperty("active_days_after_payment", days);
}

void PlayerJState::SetActiveDaysAll(int days) {
    _activeDaysAll = days;
    SetUserProperty("active_days_all", days);
}

void PlayerJState::AfterLoad() {
    ForgetLostCards(*this);
    // As if each value had just been set on an empty state. Events, offers and seasons follow in Init.
    SetCloudsUnlockedTotalCount(std::exchange(_cloudsUnlocked, 0));
    // std::exchange leaves 0 in the member and passes on the saved count, so Store sees a change.
    // A saved 12 goes from 0 to 12 and is reported; a saved 0 is no change and stays silent.
    SetCloudsUnlockedPremiumTotalCount(std::exchange(_cloudsUnlockedPremium, 0));
    // The rest goes out in one call instead of through the setters, so no property is triggered
    // for these values. The conditions must match those of the setters: stars and cat power only
    // at camp, payment figures only for a payer.
    LogValues properties{{"power", std::int64_t(_power)},
                         {"registration_timestamp", _registerTimeStamp},
                         {"active_days_all", std::int64_t(_activeDaysAll)},
                         {"rate_us_rating", std::int64_t(_rateUsRating)},
                         {"facebook_connected", _facebookConnected}};
    if (Service<Location>().IsCamp()) {
        properties["stars_count"] = std::int64_t(_starCount);
        properties["cat_power"] = std::int64_t(_catPower);
    }
    if (_isPayer) {
        properties["payer"] = true;
        properties["spent_usd"] = _spentUSD;
        properties["max_usd_payment"] = _maxUSDPayment;
        properties["active_days_as_payer"] = std::int64_t(_daysAsPayer);
        properties["active_days_after_payment"] = std::int64_t(_activeDaysAfterPayment);
    } else {
        properties["active_days_as_non_payer"] = std::int64_t(_daysAsNonPayer);
    }
    Service<IGameLogging>().SetUserProperties(properties);
    // Listeners get the loaded cat power this way, as SetCatPower is not called while loading.
    Service<SignalBus>().TryFire(CatPowerChangedSignal{_catPower});
}

} // namespace Purrfold
