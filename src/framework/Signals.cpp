/*
 * Registers the payload types on the bus, since Fire and Subscribe throw for a type that was not
 * declared.
 */
#include "framework/Signals.h"

#include "framework/observe/SignalBus.h"

namespace Purrfold {

void DeclareSignals(SignalBus& bus) {
    bus.Declare<PreferCatFiveMergesSettingChanged>();
    bus.Declare<PurchasesSettingChanged>();
    bus.Declare<SubscriptionBought>();
    bus.Declare<DailyQuestsGenerated>();
    bus.Declare<CalendarRewardReceived>();
    bus.Declare<CatPowerChangedSignal>();
}

} // namespace Purrfold
