// One paid transaction whose goods the player has. The list of them decides what is still to be given: the
// store may offer a transaction any number of times.
#pragma once

#include "data/formats/StuffBase.h"

#include <cstdint>
#include <string>

namespace Purrfold {

struct GrantedPurchase {
    std::string TransactionId, ProductId;
    std::int64_t Timestamp = 0; // server seconds
    StuffList ForCamp;          // what waits for the player's next visit there

    template <class Archive> void Fields(Archive& a) {
        a("TransactionId", TransactionId);
        a("ProductId", ProductId);
        a("Timestamp", Timestamp);
        a("ForCamp", ForCamp);
    }
};

} // namespace Purrfold
