// On an event's island: how far it is to the next reward, and which one that is. A tap opens the pass.
#pragma once

#include "state/events/EventState.h"
#include "ui/widgets/CommonProgressBar.h"

namespace Purrfold {

class EventScreenProgressBar final : public CommonProgressBar {
public:
    void OnStarted() override;

private:
    void UpdateValues();

    std::shared_ptr<EventState> _event;
    const EventRewardState* _nextReward = nullptr; // as it is shown
};

} // namespace Purrfold
