// The shop: a tab for each kind of goods that the board sells, and one for what costs real money.
#pragma once

#include "framework/windows/Popup.h"
#include "shop/window/ShopSlide.h"
#include "shop/window/ShopSlots.h"

#include <map>

namespace Purrfold {

class ShopWindow final : public Popup<ShopWindow> {
public:
    static constexpr const char* Id = "ShopWindow";
    struct Args {
        ShopTabType visible = ShopTabType(47); // all but the carrots
        std::optional<MoneyName> wanted{};     // its packs come first
    };
    void SetArgs(const Args& args);
    // False when that tab doesn't show.
    bool SelectTab(ShopTabType tab);
    bool ShowPacks(std::optional<MoneyName> wanted);

    void OnStarted() override;
    void Activate(Immediately immediately) override;
    void Deactivate(Immediately immediately) override;

private:
    void Show(int tab);
    void PutAway();
    void ShowSlots(ShopTabType tab);
    void AwaitNewGoods(ShopTabType tab);
    void ShowPurse(ShopTabType tab);
    void AwaitStore();

    ShopSlide _slide;
    std::optional<MoneyName> _wanted;
    // Cards of the tabs that the player has left wait for him, as long as they still sell what the tab sells.
    struct Cards {
        ShopSlots slots;
        Ref<Object> stack;
    };
    std::map<ShopTabType, Cards> _seen;
    ShopTabType _shown = ShopTabType::None;
    Connection _renewal, _store;
};

// What the plus buttons open. An open shop turns to the first of these tabs.
void OpenShop(ShopTabType tabs, std::optional<MoneyName> wanted = {});

} // namespace Purrfold
