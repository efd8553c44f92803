// A view of the services by name, for code that nobody hands them to. It owns nothing: it looks into the
// current game context, where the composition root bound them.
#pragma once

#include "engine/base/GameContext.h"

#include <stdexcept>
#include <string>

namespace Purrfold {

// Offers free functions, such as Signals() and WindowManager(), that return a bound service by
// reference. Each is made by one macro line and calls Bound, which asks the current game context
// anew every time and throws if the type isn't found. Nothing is kept between calls, so a context
// that holds the service has to be current whenever one of them is used. The types are only
// declared here; code that calls into a service needs its full definition as well.
class SignalBus;
class IWindowManager;
class IPerformanceManager;
class IScreenLockerManager;
class IDownloadableItemsLibrary;
class IDownloadableAnimationsLibrary;
class IProgressManager;
class IIAPManager;
class IBackgroundSettings;
class IIAPSettingsProvider;
class IConstantsProvider;
class ICalendarRewardSettingsProvider;
class IDailyQuestSettingsProvider;
class IAutomergerViewSettingsProvider;
class IAutomergerLevelSettingsProvider;
class IAutomergerTypeSettingsProvider;
class IMyTrackerService;
class IADSettingsProvider;
class IShopItemSettingsProvider;
class ICollectionRewardSettingsProvider;
class ITranslateSettingsProvider;
class ITranslateManager;
class IADManager;
class IGameLogging;
class IOnlineService;
class IPFAnalyticsService;

namespace ContainerStub {

// Finds the service by its type alone; `name` serves only the message. A missing one shows at the
// place of use as a std::logic_error, such as "[ContainerStub] no Signals was bound", instead of a
// null pointer.
template <class T> T& Bound(const char* name) {
    if (T* service = GameContext::Current().Find<T>()) return *service;
    throw std::logic_error(std::string("[ContainerStub] no ") + name + " was bound");
}

// `#name` turns the accessor's name into the text for that message. The functions are inline
// because several source files may include this header, and the macro is undefined after the list
// so that it doesn't leak into them.
#define PURRFOLD_SERVICE(name, type)                                                                         \
    inline type& name() {                                                                                    \
        return Bound<type>(#name);                                                                           \
    }
// Accessor and type needn't match in name, as CalendarRewardsProvider and
// ICalendarRewardSettingsProvider show. A new entry needs its type declared above.
PURRFOLD_SERVICE(Signals, SignalBus)
PURRFOLD_SERVICE(WindowManager, IWindowManager)
PURRFOLD_SERVICE(PerformanceManager, IPerformanceManager)
PURRFOLD_SERVICE(ScreenLockerManager, IScreenLockerManager)
PURRFOLD_SERVICE(DownloadableItemsLibrary, IDownloadableItemsLibrary)
PURRFOLD_SERVICE(DownloadableAnimationsLibrary, IDownloadableAnimationsLibrary)
PURRFOLD_SERVICE(ProgressManager, IProgressManager)
PURRFOLD_SERVICE(IAPManager, IIAPManager)
PURRFOLD_SERVICE(BackgroundSettings, IBackgroundSettings)
PURRFOLD_SERVICE(IAPSettingsProvider, IIAPSettingsProvider)
PURRFOLD_SERVICE(ConstantsProvider, IConstantsProvider)
PURRFOLD_SERVICE(CalendarRewardsProvider, ICalendarRewardSettingsProvider)
PURRFOLD_SERVICE(DailyQuestSettingsProvider, IDailyQuestSettingsProvider)
PURRFOLD_SERVICE(AutomergerViewSettingsProvider, IAutomergerViewSettingsProvider)
PURRFOLD_SERVICE(AutomergerLevelSettingsProvider, IAutomergerLevelSettingsProvider)
PURRFOLD_SERVICE(AutomergerTypeSettingsProvider, IAutomergerTypeSettingsProvider)
PURRFOLD_SERVICE(MyTrackerService, IMyTrackerService)
PURRFOLD_SERVICE(ADSettingsProvider, IADSettingsProvider)
PURRFOLD_SERVICE(ShopItemSettingsProvider, IShopItemSettingsProvider)
PURRFOLD_SERVICE(CollectionRewardProvider, ICollectionRewardSettingsProvider)
PURRFOLD_SERVICE(TranslateSettingsProvider, ITranslateSettingsProvider)
PURRFOLD_SERVICE(TranslateManager, ITranslateManager)
PURRFOLD_SERVICE(ADManager, IADManager)
PURRFOLD_SERVICE(GameLogging, IGameLogging)
PURRFOLD_SERVICE(OnlineService, IOnlineService)
PURRFOLD_SERVICE(PFAnalyticsService, IPFAnalyticsService)
#undef PURRFOLD_SERVICE

} // namespace ContainerStub
} // namespace Purrfold
