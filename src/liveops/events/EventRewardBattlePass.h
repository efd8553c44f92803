// One step of an event's way: what everybody gets there, and what the pass adds.
#pragma once

#include "engine/scene/Component.h"
#include "state/events/EventState.h"

namespace Purrfold {

class EventRewardBattlePass final : public Component {
public:
    enum class Track { Free, Premium };

    // Either reward may be missing. `money` is the picture of the event's own.
    void Show(int threshold, std::string_view money, bool isReached, const EventRewardState* free,
              const EventRewardState* premium);
    void SetReceived(Track track, bool received);
    void ShowRewardingAnimation(Track track, float delay);

    const EventRewardState* Free() const { return _free; }
    const EventRewardState* Premium() const { return _premium; }

private:
    Object& Side(Track track) const;

    const EventRewardState *_free = nullptr, *_premium = nullptr;
};

} // namespace Purrfold
