// The season that the player plays, and those before it: when the clock was ahead and is right again, nothing
// is lost and nothing comes twice.
#pragma once

#include "framework/observe/UniqueEntityList.h"
#include "state/events/SeasonState.h"

namespace Purrfold {

class SeasonStateList final : public UniqueEntityList<std::shared_ptr<SeasonState>> {
public:
    // Begins, ends and announces seasons; runs again by itself whenever one starts or ends.
    void UpdateStates();
    // A season only waits for the player's stars, or for cat power.
    bool NeedUpdateOnStars() const { return _needUpdateOnStars; }
    bool NeedUpdateOnCatPower() const { return _needUpdateOnCatPower; }

    using UniqueEntityList::Add;
    void Add(const std::string& name);

    using UniqueEntityList::Contains;
    bool Contains(std::string_view name) const;
    // The season that can be played now.
    std::shared_ptr<SeasonState> GetCurrent() const;
    // The season whose dates these are. The player keeps it, and its pass, while cat power is missing.
    std::shared_ptr<SeasonState> GetRunning() const;

    Signal<> AnnouncedEvent;

private:
    void Announce();

    bool _needUpdateOnStars = false, _needUpdateOnCatPower = false;
    Connection _nextChange;
};

} // namespace Purrfold
