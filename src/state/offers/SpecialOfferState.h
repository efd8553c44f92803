// A pack for real money that the player may buy for a while.
#pragma once

#include "data/catalogue/OfferData.h"
#include "state/offers/ISpecialOfferState.h"
#include "state/save/Json.h"

namespace Purrfold {

enum class ChainBonusType;

class SpecialOfferState final : public ISpecialOfferState {
public:
    SpecialOfferState() = default; // to be read
    explicit SpecialOfferState(std::string name);

    std::int64_t ExpireTimestamp = 0; // by the time to live that it had at first
    std::string IAPRequestID;

    const SpecialOfferData* Proto() const;
    int TimeToLive() const; // seconds; below 1: for ever
    void SetTimeToLive(int seconds) { _timeToLive = seconds; }

    std::int64_t EndTimestamp() const override;
    bool IsInActivePeriod() const override; // between the dates of the table
    bool IsChain() const;
    bool SellsWhatHeOwns() const; // one of its islands is the player's already
    // Leaves the player's offers. One of a chain leaves a bonus behind, for buying it or for letting it end.
    void ProceedRemove() override;

    template <class Archive> void Fields(Archive& a) {
        a("Name", Name);
        a("CreateTime", CreateTime);
        a("ExpireTimestamp", ExpireTimestamp);
        if constexpr (Archive::IsReading) {
            const std::int64_t created = CreateTime;
            NotAfterNow(CreateTime);
            ExpireTimestamp -= created - CreateTime;
        }
        if constexpr (!Archive::IsReading) {
            const int effective = TimeToLive();
            a("TimeToLive", effective);
        } else {
            a("TimeToLive", _timeToLive, AsInTable);
        }
        a("IAPRequestID", IAPRequestID);
    }

private:
    static constexpr int AsInTable = -1;

    int _timeToLive = AsInTable;
    std::optional<ChainBonusType> _leftAs;
};

} // namespace Purrfold
