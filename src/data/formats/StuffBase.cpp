/*
 * Draws amounts and chances, and merges lists of stuff. TrimStuff asks the first value of each
 * unique name to Trim the whole list; counted stuff answers by drawing and adding the amounts of
 * its likes in TrimCount and putting the sum into a copy made by Renew. Given values stay as they
 * are, since only fresh copies are written to.
 */
#include "data/formats/StuffBase.h"

#include "engine/base/GameContext.h"
#include "engine/base/Random.h"

#include <algorithm>
#include <limits>
#include <stdexcept>
#include <unordered_set>

namespace Purrfold {

namespace {

// Amounts are drawn apart from all other chance, so that they never shift what is picked.
struct CountRandom : Random {
    // Takes its seed from the common generator, which costs that one a single draw when this one
    // is made.
    CountRandom()
        : Random(unsigned(Service<Random>().Range(0, std::numeric_limits<int>::max()))) {}
};

// Sums are kept in 64 bits and cut to the limits of int: twice 2,000,000,000 gives 2,147,483,647
// instead of overflowing.
int Saturated(std::int64_t sum) {
    return int(
        std::clamp<std::int64_t>(sum, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

} // namespace

bool RollChance(float chance) {
    return chance >= float(Service<Random>().Range(0, 100));
}

StuffPointer StuffBase::Multiply(int) const {
    return Copy();
}

bool StuffBase::Roll() const {
    return RollChance(Chance);
}

std::string StuffBase::ToString(const StuffList& stuffs) {
    std::string text;
    for (const auto& stuff : TrimStuff(stuffs))
        text += stuff->ToString() + " | ";
    return text;
}

int StuffCount::GetCount() const {
    if (Count.Min > Count.Max)
        throw std::invalid_argument("[StuffCount] the count " + ToValueString() + " runs backwards");
    if (Count.Min == Count.Max) return Count.Min;
    // Range leaves its upper end out, so "2-4" has to ask for 2 to 5.
    return Service<CountRandom>().Range(Count.Min, Count.Max + 1);
}

int StuffCount::MultiplyCount(int iterations) const {
    if (Count.Min == Count.Max) return Saturated(std::int64_t(Count.Min) * std::max(iterations, 0));
    std::int64_t sum = 0;
    // One draw for each giving: "2-4" given three times yields 6 to 12, not three times a single
    // draw.
    for (int i = 0; i < iterations; ++i)
        sum += GetCount();
    return Saturated(sum);
}

int StuffCount::TrimCount(const StuffList& source) const {
    const std::string name = GetUniqueName();
    std::int64_t sum = 0;
    // Equal type words mean equal classes, which is what makes the cast valid.
    for (const auto& stuff : source)
        if (stuff && stuff->Type == Type && stuff->GetUniqueName() == name)
            sum += static_cast<const StuffCount&>(*stuff).GetCount();
    return Saturated(sum);
}

std::string StuffCount::ToValueString() const {
    const std::string min = std::to_string(Count.Min);
    return Count.Min == Count.Max ? min : min + "-" + std::to_string(Count.Max);
}

std::shared_ptr<StuffCount> StuffCount::Renew(int count) const {
    auto renewed = std::static_pointer_cast<StuffCount>(Copy());
    renewed->Count = count;
    renewed->ForgetOdds();
    return renewed;
}

StuffPointer StuffCount::Trim(const StuffList& source) const {
    const int count = TrimCount(source);
    return count == 0 ? nullptr : Renew(count);
}

StuffPointer StuffCount::Multiply(int iterations) const {
    return Renew(MultiplyCount(iterations));
}

StuffPointer StuffCount::Fix() const {
    auto fixed = std::static_pointer_cast<StuffCount>(Copy());
    // Only the amount is settled; unlike in Renew, the odds stay.
    fixed->Count = GetCount();
    return fixed;
}

StuffList TrimStuff(const StuffList& stuffs) {
    StuffList trimmed;
    std::unordered_set<std::string> seen;
    for (const auto& stuff : stuffs) {
        // The name is noted before merging, so likes that add up to 0 are dropped together and not
        // tried again.
        if (!stuff || !seen.insert(stuff->GetUniqueName()).second) continue;
        if (auto merged = stuff->Trim(stuffs)) trimmed.push_back(std::move(merged));
    }
    return trimmed;
}

} // namespace Purrfold
