/*
 * Turns a helper's state and settings into what its screens share: an idling figure, and texts for
 * level and experience. The texts are built afresh on each call, so callers must ask again after a
 * change.
 */
#include "screens/helpers/AutomergerViews.h"

#include "data/settings/AutomergerSettings.h"
#include "data/texts/TranslateManager.h"
#include "engine/base/Random.h"
#include "engine/scene/Object.h"
#include "engine/ui/Figure.h"

namespace Purrfold {

void ShowAutomerger(Object& object, const AutomergerViewSettings& view) {
    auto& figure = object.Need<Figure>();
    figure.SetSkeleton(view.Skeleton());
    figure.SetClip("cat_idle02");
    // Slightly different speeds keep several figures on one screen from moving in step.
    figure.player.SetTimeScale(Service<Random>().Range(0.9f, 1.1f));
}

std::string PrintLevel(int level) {
    return level > 0 ? Service<ITranslateManager>().Get("level") + " " + std::to_string(level)
                     : std::string();
}

bool IsMaxLevel(const AutomergerLevelSettings& level) {
    const auto* levels = Service<IAutomergerLevelSettingsProvider>().GetSettingsByModel(level.LevelingModel);
    // A model without settings counts as finished, so no further goal is promised for it.
    return !levels ||
           std::ranges::none_of(*levels, [&](const auto* other) { return other->Level > level.Level; });
}

std::string PrintExperience(const AutomergerState& state) {
    const AutomergerLevelSettings& level = *state.GetLevelData();
    std::string text =
        Service<ITranslateManager>().Get("auto_merger_exp_name") + " " + std::to_string(state.Experience());
    // Below the last level the goal is added, as in 7/10; at the last one the bare number stays.
    if (!IsMaxLevel(level)) text += "/" + std::to_string(level.NextLevelExp);
    return text;
}

} // namespace Purrfold
