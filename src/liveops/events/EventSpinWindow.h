// After an event: a price doubles some of the rewards that the player got, as often as he likes to draw anew.
// However the window closes, he takes what is doubled then, and the event is over for him.
#pragma once

#include "state/events/EventEnding.h"
#include "ui/windows/CommonWindow.h"

namespace Purrfold {

class EventSpinWindow final : public CommonWindow {
public:
    static EventSpinWindow* Find(); // of the scene
    static EventSpinWindow& Make(std::shared_ptr<EventState> event);

private:
    void Init(std::shared_ptr<EventState> event);
    void UpdateView();
    Task<> AskAndSpin();
    void Spin();
    void Collect();

    std::shared_ptr<EventState> _event;
    std::vector<std::pair<EventEnding::Spinnable, Object*>> _rewards;
    MoneyList _price;
};

} // namespace Purrfold
