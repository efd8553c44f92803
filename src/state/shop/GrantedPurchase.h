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

    // Earlier versions kept here what the camp was still to get.
    void HandOn(StuffList& page) {
        page.insert(page.end(), _forCamp.begin(), _forCamp.end());
        _forCamp.clear();
    }

    template <class Archive> void Fields(Archive& a) {
        a("TransactionId", TransactionId);
        a("ProductId", ProductId);
        a("Timestamp", Timestamp);
        if constexpr (Archive::IsReading) a("ForCamp", _forCamp);
    }

private:
    StuffList _forCamp;
};

} // namespace Purrfold
