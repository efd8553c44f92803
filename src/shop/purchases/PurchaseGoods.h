// What a store product buys, and handing it over. One synchronous step: the goods and their entry in the
// player's list of granted purchases are saved together or not at all.
#pragma once

#include "engine/time/Task.h"
#include "shop/purchases/IAPManager.h"

namespace Purrfold {

enum class GrantOutcome {
    Granted,
    WaitsForCamp, // this place does not hand out such things
    Unknown,      // nothing that is sold has this product
};

struct Grant {
    GrantOutcome outcome = GrantOutcome::Unknown;
    StuffList goods;            // as they were drawn
    bool isPartForCamp = false; // given there at the next visit
};

// What was promised and where, for the delivery, which may be in another run: the payload of a purchase.
std::string NoteWhatWasShown(const std::string& productId);

bool IsGranted(std::string_view transactionId);
Grant GrantPurchase(const PurchaseResult& bought);

} // namespace Purrfold
