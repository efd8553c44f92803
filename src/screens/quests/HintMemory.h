// What the moving hand has shown already: it teaches, and does not nag. Kept over boards and languages.
#pragma once

#include "quests/HintTargets.h"

#include <cstdint>
#include <map>
#include <string>

namespace Purrfold {

class HintMemory {
public:
    // A hand that nobody follows rests for some minutes: it has been seen.
    bool MayPoint(const std::string& name);

    // The camera flies to a cloud once; who has not been back for long is reminded.
    bool KnowsPlace(const std::string& place) const;
    void KeepPlace(const std::string& place);

    // Where a mark leads. Searching a board takes time: the answer holds while nothing changes there.
    std::optional<HintSpot> FindSpot(const World& world, const QuestMark& mark);

    // Whether the player has had nothing else to do for long enough to leave a star behind.
    void NoteWork();
    bool IsOutOfWork() const;

private:
    std::map<std::string, double> _begun, _places; // real seconds
    double _lastWork = 0;
    struct Found {
        const World* world = nullptr;
        const QuestMark* mark = nullptr;
        std::int64_t revision = -1;
        double until = 0;
        std::optional<HintSpot> spot;
    } _found;
};

} // namespace Purrfold
