// The process-wide signals of the bus. The composition root declares them before anything is fired.
#pragma once

namespace Purrfold {

class SettingsPreset;
class SignalBus;

struct CalendarRewardReceived {
    bool NeedUpdate;
};
struct CatPowerChangedSignal {
    int CatPower;
};
struct DailyQuestsGenerated {
    bool NeedUpdate;
};
struct PreferCatFiveMergesSettingChanged {
    bool Enable;
};
struct PurchasesSettingChanged {
    const SettingsPreset& Settings;
};
struct SubscriptionBought {
    bool Bought;
};

void DeclareSignals(SignalBus& bus);

} // namespace Purrfold
