// Reports of what is earned, spent and bought.
#include "data/catalogue/EventData.h"
#include "data/catalogue/ShopData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/RewardData.h"
#include "data/settings/IAPSettingsProvider.h"
#include "data/settings/LinkSettings.h"
#include "state/events/SeasonState.h"
#include "state/outside/Location.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "state/shop/SubscriptionState.h"

#include <charconv>
#include <regex>

namespace Purrfold {

namespace {

// "money:GEMS_spent"
void FillStuffMoney(LogValues& values, const MoneyList& money, const char* suffix) {
    // The list may name one currency several times, so the amounts are summed before any key is
    // written. Gems of 10 and 5 with the suffix "_spent" give one key, "money:GEMS_spent", with
    // 15, where writing them directly would leave only the last. A currency that is not in the
    // list gets no key.
    std::map<MoneyName, std::int64_t> sums;
    for (const StuffMoney& one : money)
        sums[one.Name] += one.GetCount();
    for (const auto& [name, amount] : sums)
        values["money:" + std::string(ToString(name)) + suffix] = amount;
}

std::string WhereHeIs() {
    const auto& location = Service<Location>();
    // The map is checked first, so it wins even if a level name is set. "Unknown" is left for a
    // place that is neither the map nor a named level.
    return location.IsMap() ? "Map" : location.Level().empty() ? "Unknown" : location.Level();
}

const char* SceneName(SceneKind scene) {
    // Indexed by the value of SceneKind, so the names must keep the enum's order and a new scene
    // needs its name here.
    constexpr const char* names[] = {"start", "camp", "nursery", "map", "level", "event"};
    return names[int(scene)];
}

std::string WithCommas(std::string text) {
    std::ranges::replace(text, '.', ',');
    return text;
}

std::string Decimal(double number) {
    // to_chars writes the shortest text that reads back as the same number, with a dot whatever
    // the locale: 1.99 is "1.99". It adds no closing zero, so the string is built from the start
    // of the buffer to the end pointer it returns.
    char text[64];
    return {text, std::to_chars(text, text + sizeof text, number).ptr};
}

// "199,00 RUB" is 199 and "RUB".
std::pair<double, std::string> SplitPrice(const std::string& price) {
    // Expects the number first, then at most one space, then the currency. The form is static
    // because building a regex is costly, and it is built only on the first call.
    static const std::regex form(R"(^([\d\.,]+)\s?(.+)?$)");
    std::smatch parts;
    const bool fits = std::regex_match(price, parts, form);
    std::string number = fits ? parts[1].str() : price;
    std::ranges::replace(number, ',', '.');
    double value = 0;
    const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), value);
    // from_chars stops at the first character it cannot use, so the end is checked too: a text
    // read only in part counts as 0, not as its leading piece.
    const bool isNumber = error == std::errc() && end == number.data() + number.size();
    // "$1.99" does not fit the form and cannot be read as a number, so it gives 0 and "-". A bare
    // "1.99" fits, and gives 1.99 with an empty currency.
    return {isNumber ? value : 0, fits ? parts[2].str() : "-"};
}

// Fields common to a purchase and to one that was not restored. Both prices go out as text with
// commas for dots, so a PresetPrice of 1.99 is sent as "1,99".
LogValues Purchase(const IAPSettings& preset) {
    LogValues values{{"productId", preset.ProductId},
                     {"price_usd_currency", WithCommas(Decimal(preset.PresetPrice))},
                     {"price_local_currency", WithCommas(preset.GetPrice())}};
    if (const std::string bonus = preset.GetCurrentRewardId(); !bonus.empty()) values["bonus"] = bonus;
    FillStuffMoney(values, preset.Money, "_received");
    return values;
}

} // namespace

void IGameLogging::BalanceSpend(std::string_view amounts, std::string_view type) {
    // The place is asked for at the time of the report, so the caller should send it before the
    // player moves on.
    OnAnyEvent("balance_spend", {{"resource_spent", amounts}, {"type", type}, {"level", WhereHeIs()}});
}
void IGameLogging::BalanceGet(std::string_view amounts, std::string_view type) {
    OnAnyEvent("balance_get", {{"resource_get", amounts}, {"type", type}, {"level", WhereHeIs()}});
}

void IGameLogging::OnShopItemBought(std::string_view type, std::string_view name, const MoneyList& cost) {
    LogValues values{{"item_type", type}, {"item_id", name}};
    FillStuffMoney(values, cost, "_spent");
    OnAnyEvent("[shop]item_bought", values);
}
void IGameLogging::OnEventShopItemBought(std::string_view event, std::string_view type, std::string_view name,
                                         const MoneyList& cost) {
    LogValues values{{"event_name", event}, {"item_type", type}, {"item_id", name}};
    FillStuffMoney(values, cost, "_spent");
    OnAnyEvent("[event] shop_item_bought", values);
}

void IGameLogging::OnCampPetAlarmAll(const MoneyList& cost) {
    LogValues values;
    FillStuffMoney(values, cost, "_spent");
    OnAnyEvent("[camp]pet_alarm_all", values);
}

void IGameLogging::DlgOffer(std::string_view offer, std::string_view storeId, std::string_view exit,
                            std::int64_t seconds, bool isAuto) {
    LogValues values{{"offer_id", offer},
                     {"from", SceneName(Service<Location>().Scene)},
                     {"exit", exit},
                     {"step_time", seconds},
                     {"open_type", isAuto ? "auto" : "manual"}};
    // An offer without a store id leaves the key out instead of sending an empty text.
    if (!storeId.empty()) values["store_id"] = storeId;
    OnAnyEvent("[window]personal_option", values);
}
void IGameLogging::OnOffersShowcase(std::string_view name) {
    OnAnyEvent("[window]offers_showcase", {{"offers_showcase_id", name}});
}

// ---- Purchases

void IGameLogging::BuyFail(std::string_view reason, std::string_view productId) {
    OnAnyEvent("buy_fail", {{"buy_fail", reason}, {"store_id", productId}});
}
void IGameLogging::BuyVerificationAttempt(std::string_view productId, std::string_view transactionId) {
    OnAnyEvent("buy_verification_attempt", {{"store_id", productId}, {"transaction_id", transactionId}});
}

void IGameLogging::UserPurchase(std::string_view transactionId, const IAPSettings& preset) {
    const PlayerJState& player = Player();
    // The price is split from the preset's own text and not from the value in Purchase, where the
    // dots have already been turned into commas.
    const auto [amount, currency] = SplitPrice(preset.GetPrice());
    // Adds up all currencies into one number, so 100 gems and 500 carrots are 600 here. The
    // amounts by currency are in the keys that Purchase fills.
    std::int64_t received = 0;
    for (const StuffMoney& money : preset.Money)
        received += money.GetCount();
    LogValues values = Purchase(preset);
    values["ios_store_id"] = preset.IOSProductId;
    // The revenue record takes the values as they stand here, with ios_store_id but without the
    // keys set below. Moving this call down would add those keys to it.
    LogRevenue(preset.ProductId, preset.PresetPrice, values);
    values["local_currency"] = currency;
    values["af_revenue"] = amount;
    values["$price"] = preset.PresetPrice;
    values["transaction_id"] = transactionId;
    values["stuff_money_received"] = received;
    values["first_buy"] = player.ActiveDaysAll() == player.DaysAsNonPayer();
    OnAnyEvent("[user]purchase", values);
}

void IGameLogging::PurchaseNotRestored(const IAPSettings& preset) {
    const LogValues values = Purchase(preset);
    // Revenue is logged for this case too, with the same values as the event.
    LogRevenue(preset.ProductId, preset.PresetPrice, values);
    OnAnyEvent("[user]purchase_not_restored", values);
}

void IGameLogging::OnSubscriptionRewardReceived(const SubscriptionState& subscription) {
    LogValues values{{"current_skip_days", subscription.DaysMissed()},
                     {"current_got_days", subscription.DaysUsed},
                     {"current_left_days", subscription.DaysLeft()}};
    const PresetData* preset = FindPreset(subscription.SubscriptionId);
    // A missing preset is logged as an error but does not stop the report, which then goes out
    // with the day counts and without gems_received.
    if (!preset)
        LogError("Could not find preset with id: " + std::to_string(subscription.SubscriptionId));
    else if (const int gems = GetGemsCost(preset->Money); gems > 0)
        values["gems_received"] = gems;
    OnAnyEvent("[subs]reward_received", values);
}

void IGameLogging::OnSeasonPassBought(const SeasonState& season, SeasonSubscriptionType type) {
    LogValues values{{"season_name", season.Name}};
    const SeasonData* data = season.Proto();
    // Without season data or a paid type there is no pass, and the report carries only the
    // season's name. A type other than NONE and GOLD is treated as platinum.
    const IAPSettings* pass = !data || type == SeasonSubscriptionType::NONE ? nullptr
                              : type == SeasonSubscriptionType::GOLD        ? data->GoldIAPSettings()
                                                                            : data->PlatinumIAPSettings();
    if (pass) {
        MoneyList money;
        // A reward can hold several kinds of stuff, and the cast picks out the money and passes
        // over the rest. The pass's own money is added after it, so the list holds both.
        if (const RewardData* reward = pass->GetCurrentReward())
            for (const StuffPointer& stuff : reward->Stuff)
                if (const auto* one = dynamic_cast<const StuffMoney*>(stuff.get())) money.push_back(*one);
        money.insert(money.end(), pass->Money.begin(), pass->Money.end());
        values["price_usd_currency"] = pass->GetPrice();
        values["price_local_currency"] = StuffBase::ToString(ToStuffList(money));
    }
    OnAnyEvent("[season] pass_bought", values);
}

// ---- Videos

void IGameLogging::ADView(std::string_view placement) {
    OnAnyEvent("[ads]ad_view", {{"placement", placement}});
}
void IGameLogging::DlgADStart(const ADSettings& ad, std::string_view mediator) {
    LogValues values{{"placement", ad.Name}, {"mediator_name", mediator}, {"power_recived", ad.PowerReward}};
    // The key is the currency's name with a suffix, such as "GEMS_recived", without the "money:"
    // that FillStuffMoney puts in front.
    for (const StuffMoney& money : ad.MoneyReward)
        values[std::string(ToString(money.Name)) + "_recived"] = money.GetCount();
    OnAnyEvent("[ads]ad_view_clicked", values);
}
void IGameLogging::DlgADFinish(const ADSettings& ad, std::string_view mediator, std::int64_t seconds) {
    OnAnyEvent("[ads]ad_view_success",
               {{"placement", ad.Name}, {"mediator_name", mediator}, {"step_time", seconds}});
}

} // namespace Purrfold
