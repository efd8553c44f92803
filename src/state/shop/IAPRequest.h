// A purchase that was started in the store.
#pragma once

#include <cstdint>
#include <string>

namespace Purrfold {

// Keeps a purchase from its start in the store. A new record is CREATED, and whoever holds it
// moves the status on, since nothing here does.
enum class IAPRequestStatus { CREATED = 0, PENDING = 1, SUCCESS = 2, FAILED = 3 };

struct IAPRequest {
    std::string ID, RewardID, StoreID, TransactionID;
    std::int64_t CreateTimestamp = 0; // seconds
    std::int16_t BonusIndex = 0;
    int PendingSessionsCount = 0;
    IAPRequestStatus Status = IAPRequestStatus::CREATED;

    // An archive that reads and one that writes share this list, so the keys on both sides stay
    // alike.
    template <class Archive> void Fields(Archive& a) {
        a("ID", ID);
        a("RewardID", RewardID);
        a("StoreID", StoreID);
        a("CreateTimestamp", CreateTimestamp);
        a("BonusIndex", BonusIndex);
        a("PendingSessionsCount", PendingSessionsCount);
        a("Status", Status);
        a("TransactionID", TransactionID);
    }
};

} // namespace Purrfold
