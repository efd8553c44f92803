// Conditions written in tables, compiled: `user.cat_power>100&&!prep.is_camp||tutorial_done`.
//
// A text is an OR of groups, a group an AND of terms. A term that cannot be read at the moment of asking,
// such as a board statistic without a board, is false; only then does its "!" apply.
#pragma once

#include "data/RewardOptions.h"
#include "data/formats/EnumParser.h"
#include "engine/time/ServerTime.h"

#include <memory>
#include <string>
#include <vector>

namespace Purrfold {

enum class ConditionType { USERCOUNTER = 0, LEVEL = 1, PREPARED = 2, STAT = 3, USER = 4, NONE = 5 };
enum class ConditionSign { LESSER = 0, EQUAL = 1, GREATER = 2, NONE = 3 };

class BaseConditionData {
public:
    virtual ~BaseConditionData() = default;
    virtual bool Check(const RewardOptions* options = nullptr) const = 0;
};

using ConditionGroup = std::vector<std::shared_ptr<const BaseConditionData>>;
using ConditionGroups = std::vector<ConditionGroup>;

class ConditionCompiledData : public BaseConditionData {
public:
    explicit ConditionCompiledData(ConditionGroups conditions)
        : Conditions(std::move(conditions)) {}

    // True when any group holds; no groups, and an empty group, hold.
    bool Check(const RewardOptions* options = nullptr) const override;
    static bool CheckList(const ConditionGroup& group, const RewardOptions* options);

    const ConditionGroups Conditions;
};
using ConditionPointer = std::shared_ptr<const ConditionCompiledData>;

// No condition holds.
inline bool Holds(const ConditionPointer& condition, const RewardOptions* options = nullptr) {
    return !condition || condition->Check(options);
}

class BooleanConditionData : public BaseConditionData {
public:
    explicit BooleanConditionData(bool inversion)
        : Inversion(inversion) {}
    bool Check(const RewardOptions* options = nullptr) const final {
        return InnerCheck(options) != Inversion;
    }

    const bool Inversion;

protected:
    virtual bool InnerCheck(const RewardOptions* options) const = 0;
};

// A reference to an entry of the table of named conditions.
class ConditionStringData final : public BooleanConditionData {
public:
    ConditionStringData(std::string name, bool inversion)
        : BooleanConditionData(inversion)
        , ConditionCacheDataName(std::move(name)) {}
    const std::string ConditionCacheDataName;

protected:
    bool InnerCheck(const RewardOptions* options) const override;
};

// A comparison: what is read by type and counter name, against a value.
template <class Value_> class ConditionData : public BooleanConditionData {
public:
    ConditionData(ConditionType type, std::string counter, ConditionSign sign, Value_ value, bool inversion)
        : BooleanConditionData(inversion)
        , Type(type)
        , Counter(std::move(counter))
        , Sign(sign)
        , Value(std::move(value)) {}

    const ConditionType Type;
    const std::string Counter;
    const ConditionSign Sign;
    const Value_ Value;
};

class IntConditionData final : public ConditionData<int> {
public:
    using ConditionData::ConditionData;

protected:
    bool InnerCheck(const RewardOptions* options) const override;
};
// The server's time against a date; type and counter take no part.
class DateConditionData final : public ConditionData<ServerTime> {
public:
    using ConditionData::ConditionData;
    DateConditionData(ConditionSign sign, ServerTime value, bool inversion)
        : ConditionData(ConditionType::NONE, "", sign, value, inversion) {}

protected:
    bool InnerCheck(const RewardOptions* options) const override;
};
// Holds when the player's flag is set, whatever sign and value say.
class BoolConditionData final : public ConditionData<bool> {
public:
    using ConditionData::ConditionData;

protected:
    bool InnerCheck(const RewardOptions* options) const override;
};
// A test of the player that takes a text, such as whether a quest is finished.
class StringConditionData final : public ConditionData<std::string> {
public:
    using ConditionData::ConditionData;

protected:
    bool InnerCheck(const RewardOptions* options) const override;
};

} // namespace Purrfold
