// What a currency is good for, and how much of it the player has of what he can hold.
#pragma once

#include "data/formats/MoneyName.h"
#include "framework/windows/Popup.h"

namespace Purrfold {

class WindowManager;

class MoneyInfoWindow final : public Popup<MoneyInfoWindow> {
public:
    struct Args {
        MoneyName money{};
    };
    static constexpr const char* Id = "CoinsInfoWindow"; // of coins; the others have their own
    void SetArgs(const Args& args);

private:
    void Update();
    MoneyName _money{};
};

void ShowMoneyInfo(MoneyName money);
void ShowEventCurrencyInfo(const std::string& event);

void RegisterMoneyInfoWindows(WindowManager& windows);

} // namespace Purrfold
