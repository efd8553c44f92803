/*
 * Ties each settings interface to the class that reads it from the tables, and lists the bound
 * providers for loading. `BindSettings` has to run first, because `AllSettings` fetches every
 * provider from the context by its interface. The two functions name the providers in the same
 * order, and a new one belongs in both: bound alone, it would be missing from the list.
 */
#include "data/settings/AllSettings.h"

#include "data/settings/AutomergerSettings.h"
#include "data/settings/ConstantsProvider.h"
#include "data/settings/DailySettings.h"
#include "data/settings/IAPSettingsProvider.h"
#include "data/settings/LinkSettings.h"
#include "data/settings/SeasonRewardPreviews.h"
#include "data/settings/ShopItemSettings.h"
#include "data/texts/TranslateManager.h"
#include "data/texts/TranslateSettingsProvider.h"

namespace Purrfold {

// Each provider is handed over as a `unique_ptr`, so ownership passes to the context. Nothing is
// loaded by the calls here; the objects are only made and bound.
void BindSettings(GameContext& context) {
    context.Bind<IConstantsProvider>(std::make_unique<CSVResourceConstantsProvider>());
    context.Bind<IIAPSettingsProvider>(std::make_unique<CSVResourceIAPSettingsProvider>());
    context.Bind<IADSettingsProvider>(std::make_unique<CSVResourceADSettingsProvider>());
    context.Bind<ICollectionRewardSettingsProvider>(
        std::make_unique<CSVResourceCollectionRewardSettingsProvider>());
    context.Bind<IAutomergerViewSettingsProvider>(
        std::make_unique<CSVResourceAutomergerViewSettingsProvider>());
    context.Bind<IAutomergerTypeSettingsProvider>(
        std::make_unique<CSVResourceAutomergerTypeSettingsProvider>());
    context.Bind<IAutomergerLevelSettingsProvider>(
        std::make_unique<CSVResourceAutomergerLevelSettingsProvider>());
    context.Bind<ITranslateSettingsProvider>(std::make_unique<CSVResourceTranslateSettingsProvider>());
    context.Bind<ISeasonRewardPreviewSettingsProvider>(
        std::make_unique<CSVResourceSeasonRewardPreviewSettingsProvider>());
    context.Bind<ISocialNetworkSettingsProvider>(
        std::make_unique<CSVResourceSocialNetworkSettingsProvider>());
    context.Bind<IShopItemSettingsProvider>(std::make_unique<CSVResourceShopItemSettingsProvider>());
    context.Bind<ICalendarRewardSettingsProvider>(
        std::make_unique<CSVResourceCalendarRewardSettingsProvider>());
    context.Bind<IDailyQuestSettingsProvider>(std::make_unique<CSVResourceDailyQuestSettingsProvider>());
    // Bound with the rest but not returned by `AllSettings`, which lists only the thirteen
    // providers.
    context.Bind<ITranslateManager>(std::make_unique<TranslateManager>());
}

// The pointers are borrowed from the context, so the list must not be used after the context has
// let go of the providers. Nobody should delete through them.
std::vector<ISettings*> AllSettings(GameContext& context) {
    // Each interface converts to `ISettings*` by itself, which works only as long as it derives
    // from `ISettings`. The order of this list is the load order, with the constants at the front.
    return {&context.Get<IConstantsProvider>(),
            &context.Get<IIAPSettingsProvider>(),
            &context.Get<IADSettingsProvider>(),
            &context.Get<ICollectionRewardSettingsProvider>(),
            &context.Get<IAutomergerViewSettingsProvider>(),
            &context.Get<IAutomergerTypeSettingsProvider>(),
            &context.Get<IAutomergerLevelSettingsProvider>(),
            &context.Get<ITranslateSettingsProvider>(),
            &context.Get<ISeasonRewardPreviewSettingsProvider>(),
            &context.Get<ISocialNetworkSettingsProvider>(),
            &context.Get<IShopItemSettingsProvider>(),
            &context.Get<ICalendarRewardSettingsProvider>(),
            &context.Get<IDailyQuestSettingsProvider>()};
}

} // namespace Purrfold
