/*
 * Decides which pass a player can be offered and shows the offer in a strip. The choice of
 * product, preview rows, discount and grand prize all start from the pass he has or the one being
 * sold, and the comparisons rely on the order NONE, GOLD, PLATINUM. SeasonBottom keeps the season
 * it was given, draws itself again when a pass is bought, and passes the current and the suggested
 * type on to the flag inside it. Its button leads to the showcase, where the passes are sold.
 */
#include "liveops/season/SeasonPass.h"

#include "data/catalogue/EventData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/RewardData.h"
#include "data/formats/StuffKinds.h"
#include "data/settings/IAPSettingsProvider.h"
#include "engine/templates/ComponentRegistry.h"
#include "engine/ui/Button.h"
#include "framework/windows/WindowManager.h"
#include "liveops/season/SeasonShowcaseWindow.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/time/CloseAt.h"

namespace Purrfold {

namespace SeasonPass {

using enum SeasonSubscriptionType;

SeasonSubsViewType GetViewTypeBySubsType(SeasonSubscriptionType current, SeasonSubscriptionType sold) {
    // Whatever is sold other than GOLD is taken for platinum.
    if (sold == GOLD) return SeasonSubsViewType::GOLD;
    return current == GOLD ? SeasonSubsViewType::UPGRADE : SeasonSubsViewType::PLATINUM;
}

const IAPSettings* GetCurrentPreset(const SeasonState& season, SeasonSubscriptionType sold) {
    // Asking for NONE is a mistake of the caller and throws; an owned pass or an unknown product
    // is an ordinary case and gives nullptr.
    if (sold == NONE) throw std::invalid_argument("Type NONE is not supported!");
    const SeasonData* data = season.Proto();
    const SeasonSubscriptionType current = season.SeasonSubsType();
    // An owner of GOLD who asks for GOLD stops here; asking for PLATINUM he goes on and gets the
    // upgrade's product instead of the full one.
    if (!data || current >= sold) return nullptr;
    const int id = sold == GOLD      ? data->GoldPresetID
                   : current == GOLD ? data->UpgradePresetID
                                     : data->PlatinumPresetID;
    const auto& known = Service<IIAPSettingsProvider>().GetSettings(true);
    const auto found = std::ranges::find_if(known, [id](const auto* preset) { return preset->Id == id; });
    return found == known.end() ? nullptr : *found;
}

std::vector<const SeasonRewardPreviewSettings*> Previews(const SeasonState& season, SeasonSubsViewType view) {
    std::vector<const SeasonRewardPreviewSettings*> rows;
    const auto* all = Service<ISeasonRewardPreviewSettingsProvider>().GetSettingsBySeasonName(season.Name);
    if (all)
        std::ranges::copy_if(*all, std::back_inserter(rows), [&](const auto* row) {
            return row->SeasonSubsViewType == view && row->CatpowerRequirement <= Player().CatPower();
        });
    // LastOf depends on this order. For requirements of 0, 50 and 100 and a player with 60, the
    // row of 100 has been left out and that of 50 comes last. Equal requirements keep the order of
    // the settings.
    std::ranges::stable_sort(rows, {}, &SeasonRewardPreviewSettings::CatpowerRequirement);
    return rows;
}

const SeasonRewardPreviewSettings* LastOf(const std::vector<const SeasonRewardPreviewSettings*>& rows,
                                          SeasonShowcaseViewType kind) {
    const SeasonRewardPreviewSettings* last = nullptr;
    // Runs to the end on purpose: a later row replaces an earlier one, and nullptr remains when no
    // row is of this kind.
    for (const auto* row : rows)
        if (row->SeasonShowcaseViewType == kind) last = row;
    return last;
}

// Only the first piece of the last quest's reward counts as the prize. Every type but PLATINUM
// reads the gold track; no quests or an empty reward give nullptr.
StuffPointer GrandPrize(const SeasonState& season, SeasonSubscriptionType sold) {
    const auto* quests = SeasonQuestLoader::Instance().GetSeasonQuests(season.Name);
    if (!quests || quests->empty()) return nullptr;
    const SeasonQuestData& last = *SeasonQuestLoader::Instance().Get(quests->back()->Name);
    const RewardData* reward = RewardOf(last, sold == PLATINUM ? SeasonTrack::Platinum : SeasonTrack::Gold);
    return reward->Stuff.empty() ? nullptr : reward->Stuff.front();
}

SeasonSubscriptionType PassWith(BoosterName booster, const SeasonData& season) {
    const IAPSettings* gold = season.GoldIAPSettings();
    const RewardData* reward = gold ? gold->GetCurrentReward() : nullptr;
    const auto isIt = [booster](const StuffPointer& stuff) {
        const auto held = As<StuffBooster>(stuff);
        return held && held->Proto() && held->Proto()->BoosterName == booster;
    };
    // Only the gold product is looked into. What it doesn't hold is put down to PLATINUM, and so
    // is everything when the gold product or its reward is missing.
    return reward && std::ranges::any_of(reward->Stuff, isIt) ? GOLD : PLATINUM;
}

int DiscountOn(SeasonSubscriptionType sold, const SeasonData& season) {
    return sold == GOLD ? season.SubsGoldSalePercent : sold == PLATINUM ? season.SubsPlatinumSalePercent : 0;
}
std::string Discount(int percent) {
    return "-" + std::to_string(percent) + "%";
}

std::string TitleOf(const SeasonData& season) {
    return Translate(season.Name + "_title");
}

void OpenShowcase(const std::shared_ptr<SeasonState>& season) {
    Service<IWindowManager>().Show<SeasonShowcaseWindow>({season});
}

} // namespace SeasonPass

using enum SeasonSubscriptionType;

void SeasonSubscriptionFlag::UpdateView(SeasonSubscriptionType current, SeasonSubscriptionType suggested) {
    // Without the first test, NONE against NONE would count as owned and take the lock away.
    const bool isOwned = current != NONE && current >= suggested;
    // With nothing suggested the flag names the pass the player has.
    const bool isPlatinum = (suggested == NONE ? current : suggested) == PLATINUM;
    Owner().NeedChild("Lock").SetActive(!isOwned);
    SetText("Text", Translate(isPlatinum ? "season_sub_platinum_pass_label" : "season_sub_gold_pass_label"));
}

void SeasonBottom::Init(std::shared_ptr<SeasonState> season, SeasonSubscriptionType suggested) {
    // A second call changes nothing, so the button and the event are never connected twice; the
    // first season and suggestion stay.
    if (_season) return;
    _season = std::move(season);
    _suggested = suggested;
    if (auto* window = FindInParents<Window>()) CloseAt(*window, _season->Proto()->EndDate);
    Life() += Owner().NeedChild("Buy").Need<Button>().clicked.Connect(
        [this] { SeasonPass::OpenShowcase(_season); });
    // A pass bought while the strip is on screen, for example in the showcase it opened, changes
    // it at once.
    Life() += _season->SubscribedEvent.Connect([this](SeasonSubscriptionType type) { UpdateView(type); });
    UpdateView(_season->SeasonSubsType());
}

void SeasonBottom::UpdateView(SeasonSubscriptionType current) {
    // PLATINUM covers everything, GOLD everything but a platinum suggestion: an owner of GOLD sees
    // the strip as owned when GOLD is suggested, and is offered the upgrade when PLATINUM is.
    const bool isOwned = current == PLATINUM || (current == GOLD && _suggested != PLATINUM);
    Owner().NeedChild("Owned").SetActive(isOwned);
    Owner().NeedChild("Requires").SetActive(!isOwned);
    Object& buy = Owner().NeedChild("Buy");
    buy.SetActive(!isOwned);
    SetText(buy, "Text", Translate(current == NONE ? "season_sub_activate" : "season_sub_upgrade"));
    Owner().NeedChild("Flag").Need<SeasonSubscriptionFlag>().UpdateView(current, _suggested);
}

void AddSeasonPassComponents(ComponentRegistry& registry) {
    registry.Add<SeasonSubscriptionFlag>("SeasonSubscriptionFlag");
    registry.Add<SeasonBottom>("SeasonBottom");
}

} // namespace Purrfold
