/*
 * Turns chooser names into lists of rewards. Choose goes through Guarded, which marks the chooser
 * as busy, and then into the ChooseNow of its kind, which may ask further choosers the same way
 * until single ones look up a reward by name. Single, list and random choosers look up what they
 * name at first use and keep it, while range choosers do so at each asking.
 */
#include "data/formats/RewardChoosers.h"

#include "data/DataReport.h"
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
    // The flag belongs to this one chooser, so in a circle a, b, a the second a gives an empty
    // list, and a list chooser b still returns what its other choosers gave.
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
        // Set for an unknown reward too, so it is logged once and gives an empty list from then
        // on.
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
    // Range leaves its upper end out: three choosers give an index from 0 to 2.
    return choosers[std::size_t(Service<Random>().Range(0, int(choosers.size())))]->Choose();
}

namespace {

// "3" or "5-7"; nothing for any other text.
std::optional<IntRange> ReadRange(std::string_view text) {
    const auto ends = Split(text, '-');
    try {
        // For "3" the first and last piece are the same, so both ends are 3; "5-7" gives 5 and 7.
        const int from = IntegerParser::Parse(ends.front(), -1), to = IntegerParser::Parse(ends.back(), -1);
        if (ends.size() <= 2 && from != -1 && to >= from) return IntRange(from, to);
    } catch (const std::invalid_argument&) {
    }
    return std::nullopt;
}

} // namespace

RewardChooserRangeData::RewardChooserRangeData(std::string name, std::string param)
    : RewardChooserData(std::move(name), std::move(param)) {
    for (const std::string_view entry : Split(Param, ',')) {
        const auto pieces = Split(Trim(entry), ':');
        if (pieces.size() != 2) {
            ReportFault("Wrong format of reward chooser " + Name);
        } else if (pieces[0] == "def") {
            _default = pieces[1];
        } else if (const auto range = ReadRange(pieces[0])) {
            _choices.push_back({*range, std::string(pieces[1])});
        } else {
            ReportFault("Wrong range " + std::string(pieces[0]) + " in reward chooser " + Name);
        }
    }
}

RewardList RewardChooserRangeData::ChooseFrom(std::string_view chooser) {
    // The next chooser is asked without a number, so a range chooser named here answers with its
    // own default.
    return IsNothing(chooser) ? RewardList() : RewardChooserLoader::Instance().Get(chooser)->Choose();
}

RewardList RewardChooserRangeData::Choose(int input) const {
    return Guarded([&] {
        // Searched from the back, so later entries override earlier ones: with "1-5:a,3:b" the
        // number 3 gives b and 4 gives a.
        const auto found = std::find_if(_choices.rbegin(), _choices.rend(), [&](const Choice& choice) {
            return choice.range.Min <= input && input <= choice.range.Max;
        });
        // A range that holds the number but names nothing gives no rewards; it does not fall back
        // to the default.
        return ChooseFrom(found == _choices.rend() ? _default : found->chooser);
    });
}

RewardList RewardChooserRangeData::ChooseNow() const {
    return ChooseFrom(_default);
}

} // namespace Purrfold
