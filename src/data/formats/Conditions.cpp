/*
 * Evaluates compiled conditions: a condition asks its groups, a group its terms, and a term reads
 * its figure anew and compares it. The InnerCheck methods give the plain answer, and
 * BooleanConditionData::Check turns it round for an inverted term. A term that refers to a named
 * condition goes through ConditionsLoader back into the same evaluation, with the same options.
 */
#include "data/formats/Conditions.h"

#include "data/ConditionSources.h"
#include "data/formats/ConditionValues.h"
#include "data/formats/ConditionsLoader.h"
#include "engine/base/GameContext.h"

#include <algorithm>

namespace Purrfold {

namespace {

template <class Value> bool Compare(const Value& read, ConditionSign sign, const Value& value) {
    switch (sign) {
    case ConditionSign::LESSER:
        return read < value;
    case ConditionSign::EQUAL:
        return read == value;
    case ConditionSign::GREATER:
        return read > value;
    case ConditionSign::NONE:
        break;
    }
    return false;
}

std::optional<int> ReadNumber(const IntConditionData& condition, const RewardOptions* options) {
    switch (condition.Type) {
    case ConditionType::USERCOUNTER:
        // When the options name this very counter in CountedSince, one is taken off: a counter at
        // 5 is compared as 4.
        return Service<PlayerFigures>().Counter(condition.Counter) -
               (options && options->CountedSince == condition.Counter ? 1 : 0);
    case ConditionType::LEVEL:
        return ConditionLevelValue::GetValue(condition, options);
    case ConditionType::STAT:
        return ConditionStatValue::GetValue(condition);
    case ConditionType::USER:
        return ConditionPlayerValue::GetValue(condition);
    case ConditionType::PREPARED:
    case ConditionType::NONE:
        break;
    }
    // These types read as 0, not as nothing, so the comparison still takes place.
    return 0;
}

} // namespace

bool ConditionCompiledData::Check(const RewardOptions* options) const {
    // The empty case is asked first because any_of over no groups is false.
    return Conditions.empty() ||
           std::any_of(Conditions.begin(), Conditions.end(),
                       [&](const ConditionGroup& group) { return CheckList(group, options); });
}

bool ConditionCompiledData::CheckList(const ConditionGroup& group, const RewardOptions* options) {
    // Stops at the first term that fails, so later terms are not read. Terms must not be null.
    return std::all_of(group.begin(), group.end(), [&](const auto& term) { return term->Check(options); });
}

bool ConditionStringData::InnerCheck(const RewardOptions* options) const {
    const auto* condition = ConditionsLoader::Instance().Get(ConditionCacheDataName);
    // A name that the table lacks gives false here, so the inverted reference holds.
    return condition && condition->Check(options);
}

bool IntConditionData::InnerCheck(const RewardOptions* options) const {
    const auto read = ReadNumber(*this, options);
    return read && Compare(*read, Sign, Value);
}

bool DateConditionData::InnerCheck(const RewardOptions*) const {
    return Compare(Service<ServerClock>().Now(), Sign, Value);
}

bool BoolConditionData::InnerCheck(const RewardOptions*) const {
    return Type == ConditionType::USER && ConditionPlayerValue::GetValue(*this).value_or(false);
}

bool StringConditionData::InnerCheck(const RewardOptions*) const {
    return Type == ConditionType::USER && ConditionPlayerValue::GetValue(*this).value_or(false);
}

} // namespace Purrfold
