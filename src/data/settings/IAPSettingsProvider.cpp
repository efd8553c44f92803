/*
 * Reads the "presets" table into a list of active offers and answers for each its price, its
 * purchase limit and its gift of the moment. GetSettings and FindIAPSettings hand out pointers
 * into that list, so they hold only while the list stays unchanged. Store products, purchase
 * counters, the clock and the refresh period are not kept here but asked for when needed, so the
 * same offer may answer differently later.
 */
#include "data/settings/IAPSettingsProvider.h"

#include "data/ConditionSources.h"
#include "data/catalogue/RecordReader.h"
#include "data/rewards/RewardLoader.h"
#include "data/settings/ConstantsProvider.h"
#include "data/settings/StoreProducts.h"

namespace Purrfold {

namespace {

// "cons" passes quietly; any other word but "subs" is reported and still read as a consumable.
StoreProductType ReadType(const std::string& word, const std::string& productId) {
    if (word == "subs") return StoreProductType::Subscription;
    if (word != "cons") ReportFault("Unknown preset type: " + word + " for preset " + productId);
    return StoreProductType::Consumable;
}

IAPSettings ReadSettings(const RecordReader& row) {
    IAPSettings preset;
    preset.Id = row.NumberOr(0, -1);
    preset.ProductId = row.String(1);
    preset.Description = row.String(2);
    preset.View = row.String(3);
    preset.PresetPrice = row.Decimal(4);
    preset.PresetCurrency = row.String(5);
    preset.Money = row.Money(6);
    preset.RewardIds = row.List(7);
    preset.Tape = row.String(8);
    preset.StickerMultiplier = row.String(9);
    // ProductId must be filled by now, since a fault in the type names it.
    preset.Type = ReadType(row.Text(10), preset.ProductId);
    preset.SubscriptionDuration = row.Int(11);
    preset.InShop = row.Bool(12);
    preset.Limit = row.Int(14);
    preset.IOSProductId = row.String(15);
    return preset;
}

} // namespace

void CSVResourceIAPSettingsProvider::Load() {
    _settings.clear();
    ReadTable("presets", [this](const RecordReader& row) {
        IAPSettings preset = ReadSettings(row);
        // Tested before the active cell, so a row without a usable number is reported even when it
        // is switched off.
        if (preset.Id < 0) {
            ReportFault("Empty shop preset name");
            return;
        }
        const bool isActive = row.Bool(13);
        if (isActive) _settings.push_back(std::move(preset));
    });
}

std::vector<const IAPSettings*> CSVResourceIAPSettingsProvider::GetSettings(bool validOnly) const {
    std::vector<const IAPSettings*> found;
    for (const auto& preset : _settings)
        if (!validOnly || preset.GetProduct()) found.push_back(&preset);
    return found;
}

const IAPSettings* FindIAPSettings(int id) {
    for (const IAPSettings* preset : Service<IIAPSettingsProvider>().GetSettings(false))
        if (preset->Id == id) return preset;
    return nullptr;
}

const StoreProduct* IAPSettings::GetProduct() const {
    return Service<StoreProducts>().Find(ProductId);
}
std::string IAPSettings::GetPrice() const {
    return GetStorePrice(ProductId, PresetPrice, PresetCurrency);
}
bool IAPSettings::InLimit() const {
    return Limit <= 0 || Service<PlayerFigures>().PresetCounter(ProductId) < Limit;
}

// Time is cut into periods counted from the Unix epoch, not from a player's first visit. With 3
// gifts and a period of 3600, second 36000 gives 36000 / 3600 = 10 and 10 % 3 = 1; at 39600 the
// index becomes 2, and at 43200 it is 0 again.
int IAPSettings::GetCurrentRewardIndex() const {
    if (RewardIds.empty()) return -1;
    const std::int64_t period = Service<IConstantsProvider>().Get().BonusesRefreshTimeInSeconds;
    if (RewardIds.size() == 1 || period <= 0) return 0;
    return int(Service<ServerClock>().Now().UnixSeconds() / period % std::int64_t(RewardIds.size()));
}

std::string IAPSettings::GetCurrentRewardId() const {
    const int index = GetCurrentRewardIndex();
    return index < 0 ? "" : RewardIds[std::size_t(index)];
}

const RewardData* IAPSettings::GetCurrentReward() const {
    return RewardLoader::Instance().Get(GetCurrentRewardId());
}

} // namespace Purrfold
