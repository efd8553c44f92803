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

namespace {
const char* ChapterOf(const EventState& event) {
    const EventData* data = event.Proto();
    return event.IsSpinTime() ? " is over" : data && data->IsAnnounced() ? " is near" : " runs";
}
} // namespace

void EventsGrid::OnStarted() {
    PlayerJState& player = Player();
    Subscribe(player, *this, player.CatPowerProperty, [this](ISubscription&) { UpdateView(); });
    Life() += player.EventStates->AddEvent.Connect([this](const auto&) { UpdateView(); });
    UpdateView();
}

// One that runs comes before all others: what an ended one still holds doesn't run away. Of several it is the
// one that ends first; of two that end together the later one in the list.
std::shared_ptr<EventState> EventsGrid::Choose() {
    std::shared_ptr<EventState> chosen;
    const auto turn = [](const EventData& event) { return std::pair(!event.IsAvailable(), event.EndDate); };
    for (const auto& event : Player().EventStates->Items()) {
        const EventData* data = event->Proto();
        if (!data || !event->IsLive() || event->CanBeRemoved()) continue;
        if (!chosen || turn(*data) <= turn(*chosen->Proto())) chosen = event;
    }
    return chosen;
}

void EventsGrid::UpdateView() {
    const auto event = Choose();
    FollowCalendar(event);
    if (event != _shown || !event) {
        _shown = event;
        Owner().DestroyChildren();
        if (event) ShowButton();
    }
    // Those without a button have something to tell, too.
    _following.Clear();
    for (const auto& other : Player().EventStates->Items()) {
        _following += other->ConfirmFinishEvent.Connect([this] {
            // In the next frame: the event still tells others.
            _next = Service<Scheduler>().NextFrame([this] { LookAgain(); });
        });
        const bool hasPaidLuck = other->IsSpinTime() && other->SpinCounter > 0; // and has yet to take it
        Service<News>().Tell(other->Name + ChapterOf(*other),
                             hasPaidLuck ? News::Rank::Day : News::Rank::Festival,
                             [other] { return WorldEvent::Instance().Introduce(other); });
    }
}

// The next one is announced, or one begins while another is shown.
void EventsGrid::FollowCalendar(const std::shared_ptr<EventState>& shown) {
    const EventData* next = EventsLoader::Instance().GetNextEvent();
    ServerTime change = next ? next->AnnounceDate : ServerTime::Never();
    for (const auto& event : Player().EventStates->Items())
        if (const EventData* data = event->Proto(); event != shown && data && data->IsAnnounced())
            change = std::min(change, data->StartDate);
    if (!change.IsNever()) _calendar = CallAt(change, [this] { LookAgain(); });
}

void EventsGrid::ShowButton() {
    const EventData& data = *_shown->Proto();
    auto& button = Service<Templates>().Make<HudButton>("Hud/Button", &Owner());
    button.Owner().name = "Event";
    button.SetPicture(data.CampImage.Name());
    button.SetText("");
    button.SetBadge(_shown->IsSpinTime() ? "!" : "");
    const bool isAnnounced = data.IsAnnounced();
    button.Owner().NeedChild("Icon").Need<Image>().SetGrey(isAnnounced);
    button.Timer().Need<Label>().SetColor(data.CampTimerColor);
    button.Life() +=
        button.Need<Button>().clicked.Connect([event = _shown] { WorldEvent::Instance().Open(event); });
    if (_shown->IsSpinTime()) return;
    button.Timer().StartCount(isAnnounced ? data.StartDate : data.EndDate, [this, isAnnounced] {
        const auto event = std::exchange(_shown, nullptr); // it looks different from now on
        // Else he hears of it when he is no newcomer any more.
        if (isAnnounced && News::IsPlaceFor(News::Rank::Festival)) WorldEvent::Instance().Begin(event);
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
