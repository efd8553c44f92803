#include "liveops/events/EventsGrid.h"

#include "data/catalogue/EventsLoader.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "framework/observe/Subscriptions.h"
#include "liveops/events/WorldEvent.h"
#include "state/Clock.h"
#include "state/events/EventStateList.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/News.h"
#include "ui/hud/HudButtons.h"
#include "ui/time/CountDown.h"

namespace Purrfold {

void EventsGrid::OnStarted() {
    PlayerJState& player = Player();
    Subscribe(player, *this, player.CatPowerProperty, [this](ISubscription&) { UpdateView(); });
    Life() += player.EventStates->AddEvent.Connect([this](const auto&) { UpdateView(); });
    UpdateView();
}

// The one that ends first; of two that end together the later one in the list.
std::shared_ptr<EventState> EventsGrid::Choose() {
    std::shared_ptr<EventState> chosen;
    for (const auto& event : Player().EventStates->Items()) {
        const EventData* data = event->Proto();
        if (!data || !event->IsLive() || event->CanBeRemoved()) continue;
        if (!chosen || data->EndDate <= chosen->Proto()->EndDate) chosen = event;
    }
    return chosen;
}

void EventsGrid::UpdateView() {
    const auto event = Choose();
    if (!event) {
        _shown.reset();
        _following.Clear();
        Owner().DestroyChildren();
        return WaitForNext();
    }
    if (event == _shown) return;
    _shown = event;
    ShowButton();
    const bool isAnnounced = event->Proto()->IsAnnounced();
    const std::string chapter = event->IsSpinTime() ? " is over" : isAnnounced ? " is near" : " runs";
    Service<News>().Tell(event->Name + chapter, News::Rank::Festival,
                         [event] { return WorldEvent::Instance().Introduce(event); });
}

void EventsGrid::WaitForNext() {
    const EventData* next = EventsLoader::Instance().GetNextEvent();
    if (next) _next = CallAt(next->AnnounceDate, [] { Player().EventStates->UpdateStates(); });
}

void EventsGrid::ShowButton() {
    _following.Clear();
    Owner().DestroyChildren();
    const EventData& data = *_shown->Proto();
    auto& button = Service<Templates>().Make<HudButton>("Hud/Button", &Owner());
    button.Owner().name = "Event";
    button.SetPicture(data.CampImage.Name());
    button.SetText("");
    button.SetBadge(_shown->IsSpinTime() ? "!" : "");
    const bool isAnnounced = data.IsAnnounced();
    button.Owner().NeedChild("Icon").Need<Image>().SetGrey(isAnnounced);
    button.Timer().Need<Label>().SetColor(data.CampTimerColor);
    _following +=
        button.Need<Button>().clicked.Connect([event = _shown] { WorldEvent::Instance().Open(event); });
    _following += _shown->ConfirmFinishEvent.Connect([this] {
        // In the next frame: the event still tells others.
        _next = Service<Scheduler>().NextFrame([this] { LookAgain(); });
    });
    if (_shown->IsSpinTime()) return;
    button.Timer().StartCount(isAnnounced ? data.StartDate : data.EndDate, [this, isAnnounced] {
        const auto event = std::exchange(_shown, nullptr); // it looks different from now on
        if (isAnnounced) WorldEvent::Instance().Begin(event);
        _next = Service<Scheduler>().After(RealSeconds{1}, [this] { LookAgain(); });
    });
}

// What is over goes, and the one after it may have been announced long ago.
void EventsGrid::LookAgain() {
    _shown.reset();
    Player().EventStates->UpdateStates();
    UpdateView();
}

} // namespace Purrfold
