#include "liveops/events/WorldEvent.h"

#include "framework/windows/WindowManager.h"
#include "liveops/events/EventAnnounceWindow.h"
#include "liveops/events/EventBattlePassWindow.h"
#include "liveops/events/EventSpinWindow.h"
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

WorldEvent::WorldEvent() {
    _life += EventState::RewardGivenEvent().Connect(
        [this](EventState& event) { ShowBattlePass(event.shared_from_this(), OpenedBy::Game); });
    _life += Service<GameScene>().arrived.Connect([this] { Arrive(); });
    // Told in the report of the event's end.
    _life += WorldQuests::Instance().aimAdvanced.Connect([this](const QuestPointer& quest, const auto&) {
        const auto event = quest->Proto->Source == QuestSource::LEVEL ? Event() : nullptr;
        if (!event) return;
        const QuestAimState& aim = AimCounting::ShownAim(*quest);
        event->EventQuestCounter = std::min(AimCounting::GetCount(aim), AimCounting::GetTarget(aim));
    });
}

std::shared_ptr<EventState> WorldEvent::Event() const {
    return Service<Location>().IsEvent() ? Player().EventStates->GetCurrentLevelEvent() : nullptr;
}

void WorldEvent::Arrive() {
    if (!Service<Location>().IsEvent()) return;
    const auto event = Event();
    if (event && event->Proto() && event->Proto()->WithinLifeTime())
        event->SetEntered();
    else
        Service<GameScene>().LoadCamp();
}

void WorldEvent::ShowBattlePass(const std::shared_ptr<EventState>& event, OpenedBy by) {
    auto& windows = Service<IWindowManager>();
    if (UIManager::Find() && !windows.GetWindow(EventBattlePassWindow::Id))
        windows.Show<EventBattlePassWindow>({event, EventBattlePassWindowState::Default, by});
}

void WorldEvent::ShowMissedRewards(const std::shared_ptr<EventState>& event, OpenedBy by) {
    _missedWasOffered.insert(event->Name);
    event->SetFinishLogged();
    auto& windows = Service<IWindowManager>();
    if (!windows.GetWindow(EventBattlePassWindow::Id))
        windows.Show<EventBattlePassWindow>({event, EventBattlePassWindowState::EventOver, by},
                                            {.isUnique = by == OpenedBy::Game, .overlap = {}, .group = {}});
}

void WorldEvent::ShowAnnounce(const std::shared_ptr<EventState>& event, OpenedBy by) {
    auto& windows = Service<IWindowManager>();
    if (!windows.GetWindow(EventAnnounceWindow::Id))
        windows.Show<EventAnnounceWindow>({event, by},
                                          {.isUnique = by == OpenedBy::Game, .overlap = {}, .group = {}});
}

void WorldEvent::ShowEventSpinWindow(const std::shared_ptr<EventState>& event) {
    UIManager* front = UIManager::Find();
    if (!front || EventSpinWindow::Find()) return;
    const auto open = [event] { return EventSpinWindow::Find() ? nullptr : &EventSpinWindow::Make(event); };
    Spawn(front->OpenWindow(CommonWindowType::WINDOWS, open)).Release();
}

void WorldEvent::EnqueueEventSpinWindow(const std::shared_ptr<EventState>& event) {
    if (UIManager* front = UIManager::Find())
        front->QueueWindow(
            CommonWindowType::WINDOWS, [event] { return &EventSpinWindow::Make(event); },
            event->Name + "spin");
}

void WorldEvent::Open(const std::shared_ptr<EventState>& event) {
    if (event->IsSpinTime()) {
        // Nobody loses what he missed because he was on the island when it ended.
        const bool isOffered = _missedWasOffered.contains(event->Name) || !EventEnding::FindMissed(*event);
        return isOffered ? ShowEventSpinWindow(event) : ShowMissedRewards(event, OpenedBy::Player);
    }
    if (event->Proto() && event->Proto()->IsAnnounced()) return ShowAnnounce(event, OpenedBy::Player);
    ShowBattlePass(event, OpenedBy::Player);
}

void WorldEvent::Introduce(const std::shared_ptr<EventState>& event) {
    const EventData* data = event->Proto();
    const bool isAnnounced = data && data->IsAnnounced();
    if (!_eventWasPresent.insert(event->Name + (isAnnounced ? "-announce" : "")).second) return;
    if (event->IsSpinTime())
        ShowMissedRewards(event, OpenedBy::Game);
    else if (isAnnounced)
        ShowAnnounce(event, OpenedBy::Game);
    else
        ShowBattlePass(event, OpenedBy::Game);
}

} // namespace Purrfold
