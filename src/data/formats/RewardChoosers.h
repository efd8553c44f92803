// Choosers: names that stand for one reward of the moment, for several, or for one by a number.
#pragma once

#include "data/formats/RewardData.h"

#include <functional>

namespace Purrfold {

enum class RewardChooserType { SINGLE = 0, LIST = 1, RANDOM = 2, RANGE = 3 };

class RewardChooserData {
public:
    virtual ~RewardChooserData() = default;

    // The rewards of this moment. A chooser that leads back to itself is logged and gives none there.
    RewardList Choose() const;

    const std::string Name, Param;

protected:
    RewardChooserData(std::string name, std::string param)
        : Name(std::move(name))
        , Param(std::move(param)) {}

    virtual RewardList ChooseNow() const = 0;
    // Runs a choice unless this chooser is being asked already.
    RewardList Guarded(const std::function<RewardList()>& choose) const;

private:
    mutable bool _isChoosing = false;
};

// The reward of that name.
class RewardChooserSingleData final : public RewardChooserData {
public:
    static constexpr auto TYPE = RewardChooserType::SINGLE;
    explicit RewardChooserSingleData(std::string rewardName)
        : RewardChooserData(std::move(rewardName), "") {}

protected:
    RewardList ChooseNow() const override;

private:
    mutable bool _isParsed = false;
    mutable RewardList _rewards;
};

// "a,b,c": what the named choosers give.
class RewardChooserSeveralData : public RewardChooserData {
protected:
    using RewardChooserData::RewardChooserData;
    const std::vector<const RewardChooserData*>& Choosers() const;

private:
    mutable bool _isParsed = false;
    mutable std::vector<const RewardChooserData*> _list;
};

// All of them.
class RewardChooserListData final : public RewardChooserSeveralData {
public:
    static constexpr auto TYPE = RewardChooserType::LIST;
    RewardChooserListData(std::string name, std::string param)
        : RewardChooserSeveralData(std::move(name), std::move(param)) {}

protected:
    RewardList ChooseNow() const override;
};

// One of them, each as likely.
class RewardChooserRandomData final : public RewardChooserSeveralData {
public:
    static constexpr auto TYPE = RewardChooserType::RANDOM;
    RewardChooserRandomData(std::string name, std::string param)
        : RewardChooserSeveralData(std::move(name), std::move(param)) {}

protected:
    RewardList ChooseNow() const override;
};

// "1-2:a,3:b,def:c": by a number, such as how many items merged.
class RewardChooserRangeData final : public RewardChooserData {
public:
    static constexpr auto TYPE = RewardChooserType::RANGE;
    // What makes no sense is told and left out.
    RewardChooserRangeData(std::string name, std::string param);

    using RewardChooserData::Choose;
    RewardList Choose(int input) const;

protected:
    RewardList ChooseNow() const override;

private:
    static RewardList ChooseFrom(std::string_view chooser);

    struct Choice {
        IntRange range;
        std::string chooser; // may be none
    };
    std::vector<Choice> _choices; // the last one that holds a number counts
    std::string _default;
};

} // namespace Purrfold
