#include "state/player/BoosterStateList.h"

#include "data/catalogue/SeasonsLoader.h"
#include "data/formats/StuffKinds.h"
#include "framework/motion/MathExtension.h"
#include "state/Clock.h"

#include <algorithm>
#include <cmath>

namespace Purrfold {

const BoosterData* BoosterState::Proto() const {
    return BoostersLoader::Instance().Get(BoosterID);
}

ServerTime BoosterState::GetExpireDate() const {
    constexpr ServerTime longAgo{UtcDate::Earliest};
    const BoosterData* proto = Proto();
    if (!proto) return longAgo; // its table row is gone
    if (proto->Duration != 0) return ServerTime(AddTime).PlusSeconds(proto->Duration);
    if (!proto->ExpireDate.IsNever() || proto->Source != BoosterSource::SEASON) return proto->ExpireDate;
    // By its dates, not by the clock: one that is wrong for a moment must not take it away.
    for (const SeasonData* season : SeasonsLoader::Instance().GetAll())
        if (season->StartDate <= ServerTime(AddTime) && ServerTime(AddTime) < season->EndDate)
            return season->EndDate;
    return longAgo;
}

bool BoosterState::IsExpired() const {
    return GetExpireDate().UnixSeconds() < NowSeconds();
}

void BoosterStateList::Init() {
    _onAdd = AddEvent.Connect([this](const BoosterState&) { Calc(); });
    _onRemove = RemoveEvent.Connect([this](const BoosterState&) { Calc(); });
    Calc();
}

void BoosterStateList::Add(const StuffBooster& stuff) {
    if (stuff.CanAdd()) Add(BoosterState{stuff.ProtoID, Now()});
}

void BoosterStateList::Calc() {
    // Removing one comes back here, until none is left that has expired: they go in the order of their ends.
    const auto first = std::ranges::min_element(Items(), {}, &BoosterState::GetExpireDate);
    if (first != Items().end() && first->IsExpired()) {
        const BoosterState gone = *first;
        _onRemove.IsConnected() ? Remove(gone) : (Remove(gone), Calc());
        return;
    }
    auto& sums = Service<BoosterSums>();
    sums._percents.clear();
    ServerTime nextEnd = ServerTime::Never();
    for (const BoosterState& booster : *this) {
        sums._percents[booster.Proto()->BoosterName] += booster.Proto()->Value;
        nextEnd = std::min(nextEnd, booster.GetExpireDate());
    }
    _nextEnd = nextEnd.IsNever() ? Connection() : CallAt(nextEnd.PlusSeconds(1), [this] { Calc(); });
    sums.ChangeEvent();
}

namespace {
float Find(const std::map<BoosterName, float>& sums, BoosterName name) {
    const auto found = sums.find(name);
    return found == sums.end() ? 0 : found->second;
}
} // namespace

int BoosterSums::GetPercent(BoosterName name) const {
    return int(std::ceil(Purrfold::Find(_percents, name)));
}
float BoosterSums::GetMultiplier(BoosterName name) const {
    return PercentToFactor(Purrfold::Find(_percents, name));
}

} // namespace Purrfold
