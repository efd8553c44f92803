#include "data/formats/RewardChoosers.h"

#include "data/formats/CellParsers.h"
#include "data/formats/OnceAtATime.h"
#include "data/rewards/RewardChooserLoader.h"
#include "data/rewards/RewardLoader.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"

#include <algorithm>

namespace Purrfold {

RewardList RewardChooserData::Choose() const {
    return Guarded([this] { return ChooseNow(); });
}

RewardList RewardChooserData::Guarded(const std::function<RewardList()>& choose) const {
    const OnceAtATime once(_isChoosing);
    if (once) return choose();
    LogError("[RewardChooser] reward chooser " + Name + " refers to itself");
    return {};
}

RewardList RewardChooserSingleData::ChooseNow() const {
    if (!_isParsed) {
        if (const RewardData* reward = RewardLoader::Instance().Get(Name)) {
            _rewards.push_back(reward);
        } else {
            LogError("Unknown reward " + Name);
        }
        _isParsed = true;
    }
    return _rewards;
}

const std::vector<const RewardChooserData*>& RewardChooserSeveralData::Choosers() const {
    if (!_isParsed) {
        for (const std::string_view name : Split(Param, ','))
            _list.push_back(RewardChooserLoader::Instance().Get(name));
        _isParsed = true;
    }
    return _list;
}

RewardList RewardChooserListData::ChooseNow() const {
    RewardList rewards;
    for (const auto* chooser : Choosers()) {
        const RewardList chosen = chooser->Choose();
        rewards.insert(rewards.end(), chosen.begin(), chosen.end());
    }
    return rewards;
}

RewardList RewardChooserRandomData::ChooseNow() const {
    const auto& choosers = Choosers();
    return choosers[std::size_t(Service<Random>().Range(0, int(choosers.size())))]->Choose();
}

void RewardChooserRangeData::Parse() const {
    if (_isParsed) return;
    std::vector<Choice> choices;
    const RewardChooserData* otherwise = nullptr;
    for (const std::string_view entry : Split(Param, ',')) {
        const auto pieces = Split(entry, ':');
        if (pieces.size() != 2) {
            LogError("Wrong format of reward chooser " + Name);
            continue;
        }
        const auto* chooser = IsNothing(pieces[1]) ? nullptr : RewardChooserLoader::Instance().Get(pieces[1]);
        if (pieces[0] == "def") {
            otherwise = chooser;
            continue;
        }
        const auto ends = Split(pieces[0], '-');
        const int from = IntegerParser::Parse(ends.front(), -1), to = IntegerParser::Parse(ends.back(), -1);
        if (ends.size() > 2 || from == -1 || to < from) {
            LogError("Wrong range " + std::string(pieces[0]) + " in reward chooser " + Name);
            continue;
        }
        choices.push_back({from, to, chooser});
    }
    _choices = std::move(choices);
    _default = otherwise;
    _isParsed = true;
}

RewardList RewardChooserRangeData::Choose(int input) const {
    return Guarded([&]() -> RewardList {
        Parse();
        const auto found = std::find_if(_choices.rbegin(), _choices.rend(), [&](const Choice& choice) {
            return choice.from <= input && input <= choice.to;
        });
        const auto* chooser = found == _choices.rend() ? _default : found->chooser;
        return chooser ? chooser->Choose() : RewardList();
    });
}

RewardList RewardChooserRangeData::ChooseNow() const {
    Parse();
    return _default ? _default->Choose() : RewardList();
}

} // namespace Purrfold
