/*
 * Shows on an event's island the progress to the next reward, a row of gems for the rewards and a
 * picture of the next one. OnStarted takes the current event once and ties the bar to its progress
 * signal; each signal runs UpdateValues, which rebuilds the gems but redraws the reward only when
 * it has changed. When the event's time runs out, the player is sent to the camp, and a separate
 * task tells him why once he is there.
 */
#include "liveops/events/EventScreenProgressBar.h"

#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "engine/motion/Tween.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "framework/windows/ScreenLocker.h"
#include "liveops/events/WorldEvent.h"
#include "state/outside/GameScene.h"
#include "state/outside/Location.h"
#include "ui/UIManager.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/time/CountDown.h"

namespace Purrfold {

namespace {

// Else he would wonder why he is at home.
Task<> TellAtHome(std::string text) {
    // Looks again each frame until the camp is there, its UI exists and no lock is on the screen.
    // Nothing is awaited between the last look and the alert, so Find() can be used without a
    // check.
    while (!Service<Location>().IsCamp() || !UIManager::Find() || Service<IScreenLockerManager>().IsLocked())
        co_await NextFrame();
    UIManager::Find()->ShowAlert(text, 4);
}

void End(const std::string& event) {
    // If the camp can't be loaded, nothing is told either.
    if (!Service<GameScene>().LoadCamp()) return;
    Spawn(TellAtHome(TextTemplate::Tpl(Translate("event_is_over_title"),
                                       {{"eventName", Translate(event + "_title")}})))
        .Release();
}

} // namespace

void EventScreenProgressBar::OnStarted() {
    _event = WorldEvent::Instance().Event();
    // Without an event the bar hides itself before anything is connected, so UpdateValues can rely
    // on _event.
    if (!_event || !_event->Proto()) return Owner().SetActive(false);
    constexpr float belowThis = -150;
    if (Object* alert = Owner().Parent()->Child("Alert"))
        Area::Of(*alert).SetAnchoredPosition({0, belowThis});
    const EventData& data = *_event->Proto();
    Owner().NeedChild("Icon").Need<Image>().SetSprite(data.ResourceImage.GetSprite());
    // The name is captured by value, so the callback needs neither the bar nor the event.
    Owner().NeedChild("Time").Need<CountDown>().StartCount(data.EndDate, [name = data.Name] { End(name); });
    Life() += _event->ProgressEvent.Connect([this](int) {
        UpdateValues();
        Object& icon = Owner().NeedChild("Icon");
        Tween::PunchScale(Settled(icon), {0.25f, 0.25f}, 0.5f, 4);
    });
    Life() += Need<Button>().clicked.Connect(
        [event = _event] { WorldEvent::Instance().ShowBattlePass(event, WorldEvent::OpenedBy::Player); });
    UpdateValues();
}

void EventScreenProgressBar::UpdateValues() {
    const int reached = _event->GetRewardIntervalValues().Reached;
    SetTotalValue(_event->GetNextRewardTargetProgress());
    SetCurrentValue(_event->Progress());
    Object& gems = Owner().NeedChild("Gems");
    // The gems are made anew each time, one for each free reward: with five rewards and two
    // reached, two full ones and three empty ones.
    gems.DestroyChildren();
    for (int place = 0; place < int(_event->Rewards.size()); ++place)
        Service<Templates>().Instantiate(place < reached ? "Festival/Gem" : "Festival/EmptyGem", &gems);
    const EventRewardState* next = _event->GetNextReward();
    // The same reward as before keeps its picture. Null is always let through: _nextReward starts
    // as null, and an event with no further reward must still hide "Next" on the first call.
    if (std::exchange(_nextReward, next) == next && next) return;
    Object& place = Owner().NeedChild("Next/Goods");
    place.DestroyChildren();
    StuffPointer shown;
    if (next)
        for (const StuffPointer& stuff : next->Stuff())
            if (StuffViewer::IsPrintable(stuff)) shown = stuff;
    Owner().NeedChild("Next").SetActive(shown != nullptr);
    if (shown) StuffViewer::PrintStuffLarge(shown, place, {.hideCountIfSingle = true, .catScaleMult = 0.4f});
}

} // namespace Purrfold
