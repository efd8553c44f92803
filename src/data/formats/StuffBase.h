// Stuff: everything the game gives, charges or counts. Written in tables as its type word and fields, such as
// "item:yarn_1:2-4:0:50"; see StuffKinds.h for the kinds.
//
// Values are shared and never change; what changes an amount gives a new value.
#pragma once

#include "data/Range.h"
#include "data/formats/Conditions.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Purrfold {

class StuffBase;
using StuffPointer = std::shared_ptr<const StuffBase>;
using StuffList = std::vector<StuffPointer>;

// What every stuff value shares: how likely it is given, and when at all.
struct StuffOdds {
    float Chance = 100; // percent
    float Weight = 0;   // above 0: one of the weighted values of a list is picked by weight
    ConditionPointer Conditions;
};

class StuffBase {
public:
    virtual ~StuffBase() = default;

    std::string_view Type; // the kind's word
    float Weight = 0;
    float Chance = 100;
    ConditionPointer Conditions;

    // Like values have like names: they are merged into one.
    virtual std::string GetUniqueName() const { return std::string(Type); }
    // The one value that stands for all like values of the list it belongs to; none when nothing remains.
    virtual StuffPointer Trim(const StuffList& source) const = 0;
    // All of it that so many givings yield, as one value.
    virtual StuffPointer Multiply(int iterations) const;
    // The same with its random parts drawn.
    virtual StuffPointer Fix() const { return Copy(); }
    // Whether it can only be given in the camp.
    virtual bool RequireCamp() const { return false; }
    virtual std::string ToString() const { return GetUniqueName(); }

    // The chance test. A chance of c passes c + 1 times in a hundred; a negative one never.
    bool Roll() const;
    bool Check(const RewardOptions* options = nullptr) const { return Holds(Conditions, options); }
    // For logs: the list merged, each value followed by " | ".
    static std::string ToString(const StuffList& stuffs);

protected:
    explicit StuffBase(std::string_view type, StuffOdds odds = {})
        : Type(type)
        , Weight(odds.Weight)
        , Chance(odds.Chance)
        , Conditions(std::move(odds.Conditions)) {}
    StuffBase(const StuffBase&) = default;
    StuffBase& operator=(const StuffBase&) = default;

    virtual std::shared_ptr<StuffBase> Copy() const = 0;
    // Chance, weight and condition have done their work once a value was drawn.
    void ForgetOdds() {
        Chance = 100;
        Weight = 0;
        Conditions = nullptr;
    }
};

// Passes when the chance is at least a number drawn from 0 to 99.
bool RollChance(float chance);

// Stuff that has an amount, a range drawn anew at each asking.
class StuffCount : public StuffBase {
public:
    IntRange Count{1};

    int GetCount() const;
    int GetMaxCount() const { return Count.Max; }
    IntRange GetCountRange() const { return Count; }
    IntRange GetCountAsRange() const { return GetCount(); }
    int MultiplyCount(int iterations) const; // the sum of so many draws
    int TrimCount(const StuffList& source) const;
    std::string ToValueString() const; // "3" or "2-4"

    StuffPointer Trim(const StuffList& source) const override;
    StuffPointer Multiply(int iterations) const override;
    StuffPointer Fix() const override;
    std::string ToString() const override { return GetUniqueName() + " x " + ToValueString(); }

protected:
    StuffCount(std::string_view type, IntRange count, StuffOdds odds = {})
        : StuffBase(type, std::move(odds))
        , Count(count) {}

    // The same thing in a fixed amount and without odds.
    virtual std::shared_ptr<StuffCount> Renew(int count) const;
};

// An amount of something that has a name.
class StuffNameCount : public StuffCount {
public:
    std::string Name;

    std::string GetUniqueName() const override { return std::string(Type) + ":" + Name; }

protected:
    StuffNameCount(std::string_view type, std::string name, IntRange count = 1, StuffOdds odds = {})
        : StuffCount(type, count, std::move(odds))
        , Name(std::move(name)) {}
};

// A catalogue record that stands for other stuff.
struct StuffWrappedData {
    virtual ~StuffWrappedData() = default;
    std::string Name;
    StuffPointer Stuff;
};

// A card on a reward screen, and what the player did with it.
struct StuffState {
    explicit StuffState(StuffPointer stuff)
        : Stuff(std::move(stuff)) {}

    const StuffPointer Stuff;
    bool Bought = false, Selected = false, CanBeDeselect = false, Recieved = false;
};

// Merges like values: one for each unique name, in the order of first appearance.
StuffList TrimStuff(const StuffList& stuffs);

} // namespace Purrfold
