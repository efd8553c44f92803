/*
 * Reads the season passes and answers whether a pass is open to the player and which subscription
 * a product stands for. Every state below combines up to three tests: enough stars, enough cat
 * power, and the season's dates. They are worked out anew at each call from the clock and the
 * player's figures, so an answer must not be kept for long.
 */
#include "data/catalogue/SeasonsLoader.h"

#include "data/ConditionSources.h"
#include "data/catalogue/RecordReader.h"
#include "data/settings/IAPSettingsProvider.h"

namespace Purrfold {

namespace {

// The end is exclusive: at EndDate itself the season is over, so one that starts at that moment
// doesn't overlap it.
bool Runs(const SeasonData& season) {
    const ServerTime now = Service<ServerClock>().Now();
    return season.StartDate <= now && now < season.EndDate;
}

} // namespace

SeasonsLoader::SeasonsLoader() {
    ReadTable("Seasons\\seasons", [this](const RecordReader& row) {
        SeasonData season;
        season.Name = row.Text(0);
        if (season.Name.empty()) {
            // A season is found by its name alone, so a row without one is left out.
            ReportFault("Empty season name");
            return;
        }
        season.StartDate = row.Date(1);
        season.EndDate = row.Date(2);
        season.CatPower = row.Int(3);
        season.StarsToEnable = row.Int(4);
        season.Description = row.OptionalTextKey(5);
        season.GoldPresetID = row.Preset(6);
        season.PlatinumPresetID = row.Preset(7);
        season.UpgradePresetID = row.Preset(8);
        season.IntroImage = row.Name(9, NameKind::Sprite);
        season.Icon = row.Name(10, NameKind::Sprite);
        season.WindowImage = row.Name(11, NameKind::Sprite);
        // Cells 12 to 15 belong to nobody.
        season.SubsGoldSalePercent = row.Int(16);
        season.SubsPlatinumSalePercent = row.Int(17);
        _seasons.Set(season.Name, season);
    });
}

const SeasonData* SeasonsLoader::GetAnnounced() const {
    // Table order decides when several seasons qualify.
    for (const SeasonData* season : _seasons.InOrder())
        if (season->CanBeAnnounced()) return season;
    return nullptr;
}

bool SeasonData::IsEnoughStars() const {
    return Service<PlayerFigures>().StarCount() >= StarsToEnable;
}
bool SeasonData::IsEnoughCatPower() const {
    return Service<PlayerFigures>().CatPower() >= CatPower;
}
bool SeasonData::IsAvailable() const {
    return IsEnoughStars() && IsEnoughCatPower() && Runs(*this);
}
// With 10 stars and 50 cat power required, a player with 12 and 40 gets the announcement; at 50
// cat power IsAvailable takes over.
bool SeasonData::CanBeAnnounced() const {
    return IsEnoughStars() && !IsEnoughCatPower() && Runs(*this);
}
// Cat power isn't looked at, so with 8 stars and 40 cat power of the required 10 and 50 both this
// and OnlyNeedCatPower hold, while CanBeAnnounced doesn't.
bool SeasonData::OnlyNeedStars() const {
    return !IsEnoughStars() && Runs(*this);
}
bool SeasonData::OnlyNeedCatPower() const {
    return !IsEnoughCatPower() && Runs(*this);
}

const IAPSettings* SeasonData::GoldIAPSettings() const {
    return FindIAPSettings(GoldPresetID);
}
const IAPSettings* SeasonData::PlatinumIAPSettings() const {
    return FindIAPSettings(PlatinumPresetID);
}
const IAPSettings* SeasonData::UpgradeIAPSettings() const {
    return FindIAPSettings(UpgradePresetID);
}

bool SeasonData::HasProductId(const std::string& productId) const {
    return GetIAPDataByProductId(productId).first != nullptr;
}

std::pair<const IAPSettings*, SeasonSubscriptionType>
SeasonData::GetIAPDataByProductId(const std::string& productId) const {
    // Gold is tried first and wins if its product id is also used by another preset.
    if (const auto* gold = GoldIAPSettings(); IsProduct(gold, productId))
        return {gold, SeasonSubscriptionType::GOLD};
    // The upgrade leads to platinum too, so it reports that type, but with its own settings.
    for (const auto* preset : {PlatinumIAPSettings(), UpgradeIAPSettings()})
        if (IsProduct(preset, productId)) return {preset, SeasonSubscriptionType::PLATINUM};
    // HasProductId relies on the null settings here to mean that the product isn't this season's.
    return {nullptr, SeasonSubscriptionType::NONE};
}

} // namespace Purrfold
