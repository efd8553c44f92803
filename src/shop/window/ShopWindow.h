// The shop: a tab for each kind of goods that the board sells, and one for what costs real money.
#pragma once

#include "framework/windows/Popup.h"
#include "ui/Doors.h"

namespace Purrfold {

class ShopWindow final : public Popup<ShopWindow> {
public:
    static constexpr const char* Id = "ShopWindow";
    struct Args {
        ShopTabType visible = ShopTabType(47); // all but the carrots
    };
    void SetArgs(const Args& args);
    // False when that tab doesn't show.
    bool SelectTab(ShopTabType tab);

private:
    void Show(int tab);
    void ShowSlots(ShopTabType tab);
    void ShowTimer();
    void ShowPurse(ShopTabType tab);

    Connection _renewal;
};

// What the plus buttons open. An open shop turns to the first of these tabs.
void OpenShop(ShopTabType tabs);

} // namespace Purrfold
