/*
 * Decides which window of an event opens, when, and what follows once it closes. It acts on
 * signals about given rewards, arrivals and quest progress, and on calls from elsewhere. An
 * announcement that is accepted leads to the battle pass, and the window of missed rewards leads
 * to the spin window. Two sets of event names remember what was already shown or offered, so that
 * Introduce doesn't repeat itself and Open picks the right window after the end.
 */
#include "liveops/events/WorldEvent.h"

#include "engine/input/HandRest.h"
#include "framework/windows/WindowManager.h"
#include "liveops/events/EventAnnounceWindow.h"
#include "liveops/events/EventBattlePassWindow.h"
#include "liveops/events/EventSpinWindow.h"
#include "liveops/events/EventWindow.h"
#include "quests/AimCounting.h"
#include "quests/WorldQuests.h"
#include "state/events/EventEnding.h"
#include "state/events/EventStateList.h"
#include "state/outside/GameScene.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/UIManager.h"

namespace Purrfold {

namespace {
// Takes null, so callers can pass on the result of Show unchecked. The subscription belongs to the
// window's own life.
void Follow(Window* window, std::function<void(const WindowResult&)> next) {
    if (window) window->Life() += window->CloseWindowStream().Subscribe(std::move(next));
}
} // namespace

WorldEvent::WorldEvent() {
    _life += EventState::RewardGivenEvent().Connect([this](EventState& event) {
        // The signal hands over a plain reference, but windows and the timer use the event later,
        // so they need a share in owning it.
        const auto given = event.shared_from_this();
        // A pass may be paid for in time and arrive after the end, or when the player is done with all of it.
        if (event.IsSpinTime())
            ShowMissedRewards(given, OpenedBy::Game);
        else if (event.IsLive())
            TellOfGifts(given);
    });
    _life += Service<GameScene>().arrived.Connect([this] { Arrive(); });
    // Told in the report of the event's end.
    _life += WorldQuests::Instance().aimAdvanced.Connect([this](const QuestPointer& quest, const auto&) {
        // Only quests of the level count, and only while the player is on an event's island.
        const auto event = quest->Proto->Source == QuestSource::LEVEL ? Event() : nullptr;
        if (!event) return;
        const QuestAimState& aim = AimCounting::ShownAim(*quest);
        // Never more than the target: 12 counted of 10 is kept as 10.
        event->EventQuestCounter = std::min(AimCounting::GetCount(aim), AimCounting::GetTarget(aim));
    });
}

// Null everywhere but on an event's island, even if an event runs.
std::shared_ptr<EventState> WorldEvent::Event() const {
    return Service<Location>().IsEvent() ? Player().EventStates->GetCurrentLevelEvent() : nullptr;
}

// Whoever lands on the island of an event that is gone, has no data or is outside its lifetime is
// sent on to the camp.
void WorldEvent::Arrive() {
    if (!Service<Location>().IsEvent()) return;
    const auto event = Event();
    if (event && event->Proto() && event->Proto()->WithinLifeTime())
        event->SetEntered();
    else
        Service<GameScene>().LoadCamp();
}

// Null means that nothing was opened, because there is no UIManager or the pass is already on
// screen.
Window* WorldEvent::ShowBattlePass(const std::shared_ptr<EventState>& event, OpenedBy by) {
    auto& windows = Service<IWindowManager>();
    if (!UIManager::Find() || windows.GetWindow(EventBattlePassWindow::Id)) return nullptr;
    return windows.Show<EventBattlePassWindow>({event, EventBattlePassWindowState::Default, by});
}

void WorldEvent::Begin(const std::shared_ptr<EventState>& event) {
    // This key has its own ending, so that Introduce stays silent about the running event but can
    // still bring up its end.
    _eventWasPresent.insert(event->Name + "-begun");
    ShowBattlePass(event, OpenedBy::Game);
}

Window* WorldEvent::ShowMissedRewards(const std::shared_ptr<EventState>& event, OpenedBy by) {
    _missedWasOffered.insert(event->Name);
    event->SetFinishLogged();
    auto& windows = Service<IWindowManager>();
    if (!UIManager::Find() || windows.GetWindow(EventBattlePassWindow::Id)) return nullptr;
    Window* window = windows.Show<EventBattlePassWindow>({event, EventBattlePassWindowState::EventOver, by});
    // The spin window follows however this one is closed, as the result isn't looked at.
    Follow(window, [this, event](const WindowResult&) { ShowEventSpinWindow(event); });
    return window;
}

Window* WorldEvent::ShowAnnounce(const std::shared_ptr<EventState>& event, OpenedBy by) {
    auto& windows = Service<IWindowManager>();
    if (windows.GetWindow(EventAnnounceWindow::Id)) return nullptr;
    Window* window = windows.Show<EventAnnounceWindow>({event, by});
    Follow(window, [this, event](const WindowResult& result) {
        // Closing without a result counts as None, so only an explicit Ok begins the event.
        if (result.ValueOr(DialogButtonType::None) == DialogButtonType::Ok) Begin(event);
    });
    return window;
}

void WorldEvent::ShowPlain(const std::shared_ptr<EventState>& event, EventWindowState state) {
    const auto open = [&]() -> CommonWindow& {
        if (state == EventWindowState::EventOver) return EventOverWindow::Make(event);
        return EventWindow::Make(event, state);
    };
    CommonWindow& window = open();
    // Whether the event is over is asked at closing time, so a window opened while it still ran
    // can lead to the spin window too.
    window.Life() += window.OnClosed.Connect([this, event](CommonWindow&) {
        if (event->IsSpinTime()) ShowEventSpinWindow(event);
    });
}

void WorldEvent::ShowEventSpinWindow(const std::shared_ptr<EventState>& event) {
    // Comes before the check for a UIManager, so an event with nothing to double is finished even
    // where no window could open.
    if (EventEnding::Spinnables(*event).empty()) return EventEnding::Collect(*event); // it would show nothing
    UIManager* front = UIManager::Find();
    if (!front || EventSpinWindow::Find()) return;
    // Asked again at the moment of opening, since another spin window may have been made by then.
    const auto open = [event] { return EventSpinWindow::Find() ? nullptr : &EventSpinWindow::Make(event); };
    Spawn(front->OpenWindow(CommonWindowType::WINDOWS, open)).Release();
}

void WorldEvent::EnqueueEventSpinWindow(const std::shared_ptr<EventState>& event) {
    if (UIManager* front = UIManager::Find())
        front->QueueWindow(
            CommonWindowType::WINDOWS, [event] { return &EventSpinWindow::Make(event); },
            event->Name + "spin");
}

// Gifts often come with a merge, and the next one is already on its way: the window waits for a rest, and
// until the player has seen what else that merge has opened.
void WorldEvent::TellOfGifts(const std::shared_ptr<EventState>& event) {
    // The wait is a poll: four times a second it looks whether the board is uncovered and the hand
    // has rested for 3 seconds.
    constexpr RealSeconds rest{3}, often{0.25};
    // At most one wait is pending, so a further gift replaces it instead of adding a second
    // window.
    _telling.Disconnect();
    if (Service<IWindowManager>().GetWindow(EventBattlePassWindow::Id)) return; // he looks at them
    if (!UIManager::IsBoardCovered() && Service<HandRest>().Lasts() >= rest)
        ShowBattlePass(event, OpenedBy::Game);
    else
        _telling = Service<Scheduler>().After(often, [this, event] {
            // The event may end during the wait, and then the polling stops without a window.
            if (event->IsLive()) TellOfGifts(event);
        });
}

void WorldEvent::Open(const std::shared_ptr<EventState>& event) {
    // What he looks at himself need not open by itself.
    const bool isAnnounced = event->Proto() && event->Proto()->IsAnnounced();
    // The announcement and the running event have separate keys, so looking at the first doesn't
    // keep the second from being introduced.
    if (!event->IsSpinTime()) _eventWasPresent.insert(event->Name + (isAnnounced ? "-announce" : ""));
    if (event->IsSpinTime()) {
        // Nobody loses what he missed because he was on the island when it ended.
        const bool isOffered = _missedWasOffered.contains(event->Name) || !EventEnding::FindMissed(*event);
        // With nothing missed, or after it was offered once, the way leads straight to the spin
        // window.
        if (isOffered)
            ShowEventSpinWindow(event);
        else
            ShowMissedRewards(event, OpenedBy::Player);
    } else if (isAnnounced) {
        ShowAnnounce(event, OpenedBy::Player);
    } else {
        ShowBattlePass(event, OpenedBy::Player);
    }
}

// Opens a window by itself, at camp only, and returns null when there is nothing to introduce.
Window* WorldEvent::Introduce(const std::shared_ptr<EventState>& event) {
    if (!Service<Location>().IsCamp() || !event->IsLive()) return nullptr;
    const EventData* data = event->Proto();
    const bool isAnnounced = data && data->IsAnnounced();
    const bool wasSeenToBegin = _eventWasPresent.contains(event->Name + "-begun");
    // An event that he saw begin needs no introduction while it runs, but its end does.
    if (wasSeenToBegin && !event->IsSpinTime()) return nullptr;
    // Checks and marks in one step: a name already in the set fails to insert, so the same stage
    // isn't introduced twice.
    if (!_eventWasPresent.insert(event->Name + (isAnnounced ? "-announce" : "")).second) return nullptr;
    if (event->IsSpinTime()) return ShowMissedRewards(event, OpenedBy::Game);
    return isAnnounced ? ShowAnnounce(event, OpenedBy::Game) : ShowBattlePass(event, OpenedBy::Game);
}

} // namespace Purrfold
