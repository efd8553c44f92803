// The season pass as it is sold: three store products, of which the player's own pass decides one or two, and
// the pictures that tell what each brings.
#pragma once

#include "data/rewards/BoostersLoader.h"
#include "data/settings/SeasonRewardPreviews.h"
#include "engine/scene/Component.h"
#include "state/events/SeasonState.h"

namespace Purrfold {

class ComponentRegistry;
struct IAPSettings;

namespace SeasonPass {

// What an owner of `current` gets who buys `sold`: from gold to platinum it is an upgrade.
SeasonSubsViewType GetViewTypeBySubsType(SeasonSubscriptionType current, SeasonSubscriptionType sold);
// None when this pass, or a better one, is owned, or when the store does not know it.
const IAPSettings* GetCurrentPreset(const SeasonState& season, SeasonSubscriptionType sold);

// The season's rows that the player's cat power reaches, the most demanding ones last.
std::vector<const SeasonRewardPreviewSettings*> Previews(const SeasonState& season, SeasonSubsViewType view);
const SeasonRewardPreviewSettings* LastOf(const std::vector<const SeasonRewardPreviewSettings*>& rows,
                                          SeasonShowcaseViewType kind);

// The least that brings it.
SeasonSubscriptionType PassWith(BoosterName booster, const SeasonData& season);

int DiscountOn(SeasonSubscriptionType sold, const SeasonData& season);
std::string Discount(int percent); // "-20%"
std::string TitleOf(const SeasonData& season);
StuffPointer GrandPrize(const SeasonState& season, SeasonSubscriptionType sold); // of the last quest
void OpenShowcase(const std::shared_ptr<SeasonState>& season);

} // namespace SeasonPass

// Which pass it is, with a lock while the player hasn't got it.
class SeasonSubscriptionFlag final : public Component {
public:
    void UpdateView(SeasonSubscriptionType current, SeasonSubscriptionType suggested);
};

// A strip below what belongs to a pass: it is yours, or here is the way to it. Its window closes with the
// season.
class SeasonBottom final : public Component {
public:
    void Init(std::shared_ptr<SeasonState> season, SeasonSubscriptionType suggested); // once

private:
    void UpdateView(SeasonSubscriptionType current);

    std::shared_ptr<SeasonState> _season;
    SeasonSubscriptionType _suggested{};
};

void AddSeasonPassComponents(ComponentRegistry& registry);

} // namespace Purrfold
