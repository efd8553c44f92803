// An event that will come: what it is about, and how long it takes. "Ok" says that it has begun.
#pragma once

#include "framework/windows/Popup.h"
#include "liveops/events/WorldEvent.h"
#include "ui/windows/WindowStay.h"

namespace Purrfold {

class EventAnnounceWindow final : public Popup<EventAnnounceWindow> {
public:
    static constexpr const char* Id = "EventAnnounceWindow";
    struct Args {
        std::shared_ptr<EventState> event;
        WorldEvent::OpenedBy openedBy{};
    };
    void SetArgs(const Args& args);
    void OnFocus(bool hasFocus) override;

private:
    Args _args;
    WindowStay _stay;
};

// The island asks for more cat power than the player has. Under its second identifier it still sells the
// pass.
class EventCatPowerWindow final : public Popup<EventCatPowerWindow> {
public:
    static constexpr const char* Id = "EventNotEnoughCatPowerParticipateWindow";
    static constexpr const char* BuyId = "EventNotEnoughCatPowerBuyWindow";
    struct Args {
        std::shared_ptr<EventState> event;
    };
    void SetArgs(const Args& args);
};

} // namespace Purrfold
