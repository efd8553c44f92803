#include "state/player/BoosterStateList.h"

#include "data/catalogue/SeasonsLoader.h"
#include "data/formats/StuffKinds.h"
#include "framework/motion/MathExtension.h"
#include "state/Clock.h"

#include <algorithm>
#include <cmath>
#include <ranges>

namespace Purrfold {

namespace {
constexpr ServerTime longAgo{UtcDate::Earliest};
}

const BoosterData* BoosterState::Proto() const {
    return BoostersLoader::Instance().Get(BoosterID);
}

ServerTime BoosterState::GetExpireDate() const {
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

bool BoosterState::IsOfSeason() const {
    const BoosterData* proto = Proto();
    return proto && proto->Source == BoosterSource::SEASON && GetExpireDate() != longAgo;
}

void BoosterStateList::Init() {
    _onAdd = AddEvent.Connect([this](const BoosterState&) { Calc(); });
    _onRemove = RemoveEvent.Connect([this](const BoosterState&) { Calc(); });
    Calc();
}

void BoosterStateList::Add(const StuffBooster& stuff) {
    if (stuff.CanAdd()) Add(BoosterState{stuff.ProtoID, Now()});
}

void BoosterStateList::EndExpired() {
    for (BoosterState& booster : _items)
        booster.IsOver = booster.IsOver && booster.IsExpired(); // the clock may have been put right
    // In the order of their ends: those that go on have hastened the same time.
    while (true) {
        auto running =
            _items | std::views::filter([](const BoosterState& booster) { return !booster.IsOver; });
        const auto next = std::ranges::min_element(running, {}, &BoosterState::GetExpireDate);
        if (next == running.end() || !next->IsExpired()) break;
        next->IsOver = true;
        OverEvent(BoosterState(*next));
    }
}

void BoosterStateList::Calc() {
    EndExpired();
    // A clock that is ahead must not take what was paid for.
    const bool isTold = Service<ServerClock>().IsTold();
    const auto* gone = Find(
        [&](const BoosterState& booster) { return booster.IsOver && (isTold || !booster.IsOfSeason()); });
    if (gone) { // removing one comes back here, until none is left
        _onRemove.IsConnected() ? Remove(*gone) : (Remove(*gone), Calc());
        return;
    }
    auto& sums = Service<BoosterSums>();
    sums._percents.clear();
    ServerTime nextEnd = ServerTime::Never();
    for (const BoosterState& booster : *this) {
        if (booster.IsOver) continue;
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
