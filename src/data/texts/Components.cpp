#include "data/texts/Components.h"

#include "data/texts/Localization.h"
#include "data/texts/UrlManager.h"
#include "engine/templates/ComponentRegistry.h"
#include "framework/text/WordList.h"

namespace Purrfold {

void AddTextComponents(ComponentRegistry& registry) {
    registry.Add<Localization>("Localized", {{"key", &Localization::key}});
    registry.Add<LocalizationKeySubstitute>("LocalizationKeySubstitute",
                                            {{"pool", &LocalizationKeySubstitute::pool}});
    registry.Add<UrlOpener>("UrlOpener", {{"key", &UrlOpener::manualKey}});
}

} // namespace Purrfold
