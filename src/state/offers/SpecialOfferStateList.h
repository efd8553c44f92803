// The special offers that the player may buy now.
#pragma once

#include "framework/observe/UniqueEntityList.h"
#include "state/offers/SpecialOfferState.h"

namespace Purrfold {

class SpecialOfferStateList final : public UniqueEntityList<std::shared_ptr<SpecialOfferState>> {
public:
    using UniqueEntityList::Add;
    void Add(const std::string& name); // an event's offer lasts as long as the event

    // Closes it as bought: its chain pays the bonus for that, also when the offer has ended meanwhile.
    void TakeBought(const SpecialOfferData& data);

    using UniqueEntityList::Contains;
    bool Contains(std::string_view name) const;
};

} // namespace Purrfold
