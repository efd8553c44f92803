// Sells a daily gift for a number of days, and tells what each day has brought.
#pragma once

#include "framework/windows/Popup.h"

namespace Purrfold {

struct IAPSettings;
struct ItemData;
class SubscriptionState;

class SubscriptionWindow final : public Popup<SubscriptionWindow> {
public:
    static constexpr const char* Id = "SubscriptionWindow";
    struct Args {
        int presetId = 0;
        const ItemData* item = nullptr; // stands for it
    };
    void SetArgs(const Args& args);

private:
    void ShowTexts(const IAPSettings* preset);
};

class SubscriptionRewardsWindow final : public Popup<SubscriptionRewardsWindow> {
public:
    static constexpr const char* Id = "SubscriptionRewardsWindow";
    struct Args {
        int subscriptionId = 0;
        int daysUsed = 0, daysMissed = 0, daysLeft = 0;
    };
    static Args ArgsOf(const SubscriptionState& state);
    void SetArgs(const Args& args);
};

// Unless the player has switched purchases off.
void OpenSubscription(int presetId, const ItemData* item);

} // namespace Purrfold
