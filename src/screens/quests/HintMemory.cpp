#include "screens/quests/HintMemory.h"

#include "board/World.h"
#include "engine/time/Clocks.h"

namespace Purrfold {

namespace {

double SecondsPlayed() {
    return Service<Clocks>().Real().value;
}

} // namespace

bool HintMemory::MayPoint(const std::string& name) {
    constexpr double pointing = 12, resting = 300;
    double& since = _begun.try_emplace(name, SecondsPlayed()).first->second;
    if (SecondsPlayed() > since + pointing + resting) since = SecondsPlayed();
    return SecondsPlayed() <= since + pointing;
}

bool HintMemory::KnowsPlace(const std::string& place) const {
    constexpr double remembered = 60;
    const auto found = _places.find(place);
    return found != _places.end() && SecondsPlayed() < found->second + remembered;
}
void HintMemory::KeepPlace(const std::string& place) {
    _places[place] = SecondsPlayed();
}

std::optional<HintSpot> HintMemory::FindSpot(const World& world, const QuestMark& mark) {
    constexpr double holds = 3;
    const std::int64_t revision = world.board.Revision();
    const bool isKnown = _found.world == &world && _found.mark == &mark && _found.revision == revision;
    if (!isKnown || SecondsPlayed() > _found.until)
        _found = {&world, &mark, revision, SecondsPlayed() + holds, FindHintSpot(world, mark)};
    return _found.spot;
}

void HintMemory::NoteWork() {
    _lastWork = SecondsPlayed();
}
bool HintMemory::IsOutOfWork() const {
    constexpr double patience = 30;
    return SecondsPlayed() > _lastWork + patience;
}

} // namespace Purrfold
