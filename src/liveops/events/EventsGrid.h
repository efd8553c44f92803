// The place at home where the event shows that needs attention first: its picture and a countdown.
#pragma once

#include "engine/scene/Component.h"
#include "state/events/EventState.h"

namespace Purrfold {

class HudButton;

class EventsGrid final : public Component {
public:
    void OnStarted() override;
    // Looks again which event it is.
    void UpdateView();

private:
    static std::shared_ptr<EventState> Choose();
    void FollowCalendar(const std::shared_ptr<EventState>& shown);
    void ShowButton();
    void LookAgain();

    std::shared_ptr<EventState> _shown;
    Lifetime _following; // all that the player holds
    Connection _next, _calendar;
};

} // namespace Purrfold
