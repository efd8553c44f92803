// Sells one special offer: its goods, its price, and how long it is there.
#pragma once

#include "framework/windows/Popup.h"
#include "shop/offers/OfferViewInTray.h"
#include "state/outside/Purchases.h"
#include "ui/windows/WindowStay.h"

namespace Purrfold {

class SpecialOfferWindow final : public Popup<SpecialOfferWindow, PurchaseStatus> {
public:
    static constexpr const char* Id = "SpecialOfferWindow";
    static constexpr const char* IslandId = "SpecialOfferIslandWindow"; // shows the islands that it opens
    struct Args {
        std::shared_ptr<SpecialOfferState> state;
        Opening opening = Opening::ByTap;
    };
    void SetArgs(const Args& args);

private:
    void ShowGoods(const PresetData& preset);
    void Report(const Args& args) const;

    const char* _exit = "unknown"; // closed by the game
    WindowStay _stay;
};

// Its window, perhaps one that is open already. None while purchases are locked: who tapped is told so.
Window* ShowSpecialOfferChest(const std::shared_ptr<SpecialOfferState>& state, Opening how);

} // namespace Purrfold
