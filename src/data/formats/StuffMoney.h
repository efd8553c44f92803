// Money as stuff, and prices made of it: many records have one. The other kinds are in StuffKinds.h.
#pragma once

#include "data/formats/MoneyName.h"
#include "data/formats/StuffBase.h"

namespace Purrfold {

// Gives a kind the means to copy itself.
template <class Kind, class Base> class StuffKind : public Base {
    using Base::Base;

protected:
    std::shared_ptr<StuffBase> Copy() const override {
        return std::make_shared<Kind>(static_cast<const Kind&>(*this));
    }
};

// money:coins:100
class StuffMoney final : public StuffKind<StuffMoney, StuffCount> {
public:
    static constexpr std::string_view TYPE = "money";
    explicit StuffMoney(MoneyName name, IntRange count = 1, StuffOdds odds = {})
        : StuffKind(TYPE, count, std::move(odds))
        , Name(name) {}

    MoneyName Name;

    void Add(int amount) { Count = {Count.Min + amount, Count.Max + amount}; }
    void Set(int amount) { Count = amount; }
    StuffMoney MultiplyByFloat(float factor) const; // rounded up

    // Amounts take part: coins 5 and coins 10 stay two values.
    std::string GetUniqueName() const override;
    std::string ToString() const override { return GetUniqueName(); }

    // The word of a table; throws "Unknown money name ...".
    static MoneyName ParseName(std::string_view word);
};
using MoneyList = std::vector<StuffMoney>;

int GetOrderValue(const MoneyList& price); // by which priced things are sorted
int GetGemsCost(const MoneyList& price);
std::string PrintAsRichText(const StuffMoney& money); // "<sprite=0>100"
std::string PrintAsRichText(const MoneyList& price);
StuffList ToStuffList(const MoneyList& money);

// The value as the kind asked for; none when it is another. `As<StuffItem>(stuff)`.
template <class Kind> std::shared_ptr<const Kind> As(const StuffPointer& stuff) {
    return std::dynamic_pointer_cast<const Kind>(stuff);
}

} // namespace Purrfold
