// Asks how a payment in the store inside the game shall end. It says plainly that no money moves.
#pragma once

#include "framework/windows/Popup.h"
#include "shop/purchases/LocalStore.h"

namespace Purrfold {

// The group of what the store shows: above everything, and it waits for no other window.
inline constexpr const char* StoreWindows = "store";

class PretendPaymentWindow final : public Popup<PretendPaymentWindow, PretendAnswer> {
public:
    static constexpr const char* Id = "PretendPaymentWindow";
    struct Args {
        StoreCatalogueEntry product;
    };
    void SetArgs(const Args& args);
};

// Whether the window also offers payments that go wrong: for those who test the game.
struct PretendTroubles {
    bool areOffered = false;
};

// Cancelled when there is no window.
Task<PretendAnswer> AskForPretendPayment(StoreCatalogueEntry product);

} // namespace Purrfold
