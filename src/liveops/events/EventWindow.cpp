/*
 * Shows the row of an event's free rewards in two windows, one for while the event runs and one
 * for when it is over. The first shows the way to the next reward, or plays the moment in which
 * one was given. The second sells the missed rewards one at a time: each purchase redraws it for
 * the next, until its button only closes it. Both get their row from ShowFreeTrack and find the
 * places of a reward by comparing addresses, so the event's reward states must stay where they are
 * while a window lives.
 */
#include "liveops/events/EventWindow.h"

#include "data/catalogue/CatData.h"
#include "data/catalogue/ItemData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffExt.h"
#include "data/formats/StuffKinds.h"
#include "data/formats/TextTemplate.h"
#include "engine/motion/Tween.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "liveops/events/WorldEvent.h"
#include "screens/items/ItemTexts.h"
#include "state/outside/GameScene.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/time/CountDown.h"
#include "ui/widgets/CommonButton.h"
#include "ui/widgets/CommonProgressBar.h"

namespace Purrfold {

namespace {

// Makes one view for each printable thing, not for each reward. A reward with two such things gets
// two views with the same Reward(), and both are marked together; one with none gets no view.
std::vector<EventRewardRounded*> ShowFreeTrack(const EventState& event, Object& row) {
    std::vector<EventRewardRounded*> views;
    for (const auto& [_, reward] : event.Rewards)
        for (const StuffPointer& stuff : reward.Stuff())
            if (StuffViewer::IsPrintable(stuff)) {
                auto& view =
                    Service<Templates>().Instantiate("Festival/RoundReward", &row).Add<EventRewardRounded>();
                view.UpdateView(stuff, reward);
                views.push_back(&view);
            }
    return views;
}

// A cat's power, or how rare a thing is.
std::string QualityOf(const StuffPointer& stuff) {
    // A cat without data falls through to the item lookup, and whatever is not a known item either
    // gets an empty text.
    if (const auto cat = As<StuffCat>(stuff); cat && cat->GetData())
        return "<sprite=0> " + std::to_string(cat->GetData()->CatPower);
    const auto item = As<StuffItem>(stuff);
    const ItemData* data = item ? FindItem(item->Name) : nullptr;
    return data ? RarityText(data->Rarity) : "";
}

// Clears the old picture first, so with null or a thing that can't be described, neither the
// picture nor the name of the previous reward stays behind.
void ShowLarge(const StuffPointer& stuff, Object& body) {
    Object& picture = body.NeedChild("Picture");
    picture.DestroyChildren();
    const auto display = stuff ? Describe(stuff) : std::nullopt;
    if (display) StuffViewer::PrintStuffLarge(stuff, picture, {.hideCountIfSingle = true});
    Component::SetText(body, "Name", display ? display->title : "");
    Component::SetText(body, "Quality", stuff ? QualityOf(stuff) : "");
}

} // namespace

Message AskForMissed(const EventRewardState& missed) {
    Message question{
        .title = {}, .text = Translate("card_buy_text"), .yes = Translate("ui_buy") + " ", .no = {}};
    // A reward that holds nothing, or nothing that can be described, still gives a usable
    // question, only without title and picture.
    const auto display = missed.Stuff().empty() ? std::nullopt : Describe(missed.Stuff().front());
    if (!display) return question;
    question.title = display->title;
    question.picture = display->picture;
    question.figure = display->figure;
    return question;
}

// ---- One reward

void EventRewardRounded::UpdateView(const StuffPointer& stuff, const EventRewardState& reward) {
    // Only the address is kept, so the reward must outlive this view. It is set before Redraw,
    // which reads it.
    _reward = &reward;
    StuffViewer::PrintStuffLarge(stuff, Owner().NeedChild("Goods"),
                                 {.hideCountIfSingle = true, .catScaleMult = 0.4f});
    SetNext(false);
    Redraw();
}
void EventRewardRounded::SetReceived(bool received) {
    Owner().NeedChild("Check").SetActive(received);
}
void EventRewardRounded::SetNext(bool next) {
    Owner().NeedChild("Arrow").SetActive(next);
}
// The check appears at once in double size, holds for half of the time and shrinks to normal in
// the other half: with 1 second, it shrinks from 0.5 to 1.
void EventRewardRounded::ShowRewardingAnimation(float seconds) {
    SetReceived(true);
    Object& check = Owner().NeedChild("Check");
    check.SetScale(2);
    Tween::Scale(check, 1, seconds / 2).With(Ease::InBack).Delay(seconds / 2);
}

// ---- While it runs

EventWindow& EventWindow::Make(std::shared_ptr<EventState> event, EventWindowState state) {
    auto& window = Service<Templates>().Instantiate("Festival/Event").Add<EventWindow>();
    window.Init(std::move(event), state);
    return window;
}

void EventWindow::Init(std::shared_ptr<EventState> event, EventWindowState state) {
    _event = std::move(event);
    _allTargetsCompleted = _event->IsAllTargetsComplete();
    // The event must have its data here, for it is used without a check.
    const EventData& data = *_event->Proto();
    Object& body = Owner().NeedChild("Window/Body");
    SetText("Window/Title/Text", Translate(_event->Name + "_title"));
    SetText(body, "Description", Translate(_event->Name + "_desc"));
    // At the end date the window closes itself. The exit type is set first, because the handler of
    // OnClosed reports it.
    body.NeedChild("Time").Need<CountDown>().StartCount(data.EndDate, [this] {
        _exitType = "unknown";
        CloseMe();
    });
    _rewards = ShowFreeTrack(*_event, body.NeedChild("Rewards"));
    Object& play = Owner().NeedChild("Window/Buttons/Play");
    play.Need<CommonButton>().SetText(Translate("lets_play"));
    play.Need<Button>().SetInteractable(data.IsEnoughCatPower());
    Life() += play.Need<Button>().clicked.Connect([this] { Play(); });
    // Too little power shows what he has against what is needed, such as "12/20", beside a Play
    // button that can't be pressed.
    SetText(body, "Power",
            data.IsEnoughCatPower()
                ? ""
                : std::to_string(Player().CatPower()) + "/" + std::to_string(data.CatPower) + "<sprite=0>");
    // The report is put together at closing time, so it holds the last exit type and the whole
    // stay. Closing by neither Play nor the countdown leaves "close".
    Life() += OnClosed.Connect([this](CommonWindow&) {
        Service<IGameLogging>().OnEventProgressWindow({_event->Name, "manual", _exitType, _stay.Seconds()});
    });
    if (state == EventWindowState::Default) ShowReward(_event->GetNextReward());
    if (state == EventWindowState::OnRewardGiven) ShowRewarding();
}

// Null leaves the picture, the row and the bar as they are.
void EventWindow::ShowReward(const EventRewardState* reward) {
    if (!reward) return;
    Object& body = Owner().NeedChild("Window/Body");
    ShowLarge(EventState::GetMainStuffForReward(*reward), body);
    for (EventRewardRounded* view : _rewards) {
        view->SetNext(view->Reward() == reward);
        // Once all targets are complete each view gets its check, whatever its own reward says.
        view->SetReceived(_allTargetsCompleted || view->Reward()->Recieved);
    }
    const EventData::Interval way = _event->GetRewardIntervalValues();
    auto& bar = body.NeedChild("Progress").Need<CommonProgressBar>();
    // With a length of 5 and a progress of 2 the bar stands at 2 of 5. With a length of 0 it gets
    // 1 of 1, which also keeps the total from being zero.
    bar.SetTotalValue(std::max(1, way.Length)); // past the last reward it is full
    bar.SetCurrentValue(way.Length > 0 ? way.Progress : 1);
}

// The bar fills up to the reward that was just given, stamps it, and turns to the next one.
void EventWindow::ShowRewarding() {
    constexpr float delay = 0.8f, filling = 1;
    const EventRewardState* given = _allTargetsCompleted ? _event->GetNextReward() : _event->GetPrevReward();
    ShowReward(given);
    // ShowReward has just checked what was received, so the check comes off again here for the
    // animation to put it back.
    for (EventRewardRounded* view : _rewards)
        if (view->Reward() == given) view->SetReceived(false);
    auto& bar = Owner().NeedChild("Window/Body/Progress/Current").Need<ProgressBar>();
    // This must follow ShowReward, which sets the bar to the real progress.
    bar.SetValue(0);
    const Sequence rewarding(*this);
    // After 0.8 seconds the check appears and the bar starts to fill. Both are done at 1.8
    // seconds, and at 1.9 the view turns to the next reward.
    rewarding.Interval(delay)
        .Call([this, given] {
            for (EventRewardRounded* view : _rewards)
                if (view->Reward() == given) view->ShowRewardingAnimation(filling);
        })
        .Append(Tween::Fill(bar, 1, filling).With(Ease::OutQuad))
        .Interval(0.1f)
        .Call([this] { ShowReward(_event->GetNextReward()); });
}

void EventWindow::Play() {
    _exitType = "button";
    // Someone already on this event's level needs only the window gone; from anywhere else the
    // level is loaded.
    if (WorldEvent::Instance().Event() == _event)
        CloseMe();
    else
        Service<GameScene>().LoadEvent(_event->Proto()->LevelName);
}

// ---- When it is over

EventOverWindow& EventOverWindow::Make(std::shared_ptr<EventState> event) {
    auto& window = Service<Templates>().Instantiate("Festival/EventOver").Add<EventOverWindow>();
    window.Init(std::move(event));
    return window;
}

void EventOverWindow::Init(std::shared_ptr<EventState> event) {
    _event = std::move(event);
    // Has to be read before UpdateView, which takes this part off the first price.
    _localProgress = _event->GetRewardIntervalValues().Part();
    _rewards = ShowFreeTrack(*_event, Owner().NeedChild("Window/Body/Rewards"));
    Owner().NeedChild("Window/Body/Progress").SetActive(false);
    SetText("Window/Title/Text", Translate(_event->Name + "_title"));
    Life() +=
        Owner().NeedChild("Window/Buttons/Play").Need<Button>().clicked.Connect([this] { Run(Press()); });
    UpdateView();
}

// Runs at the start and after each purchase, and works out the first missed reward anew each time.
// Without one it turns the button into "continue" and stops early, leaving _price untouched.
void EventOverWindow::UpdateView() {
    const EventRewardState* missed = EventEnding::FindMissed(*_event);
    Object& body = Owner().NeedChild("Window/Body");
    for (EventRewardRounded* view : _rewards) {
        view->Redraw();
        view->SetNext(view->Reward() == missed);
    }
    // The place counts views, not rewards. If the third view is the first match the bar gets 2 and
    // 3; if none of 5 views matches, the search ends at 5 and the bar gets 5 and 5.
    const auto place = std::ranges::find(_rewards, missed, &EventRewardRounded::Reward) - _rewards.begin();
    auto& bar = body.NeedChild("Way").Need<AgileProgressBar>();
    // Later redraws only move the bar, so it is set up once.
    if (!bar.IsInitialized()) bar.Init(*_event);
    bar.UpdateValues(float(place), missed ? float(place) + 1 : float(place));
    auto& button = Owner().NeedChild("Window/Buttons/Play").Need<CommonButton>();
    button.SetMoneyName(missed ? MoneyName::GEMS : MoneyName::COINS);
    if (!missed) {
        button.SetText(Translate("continue"));
        SetText(body, "Description", Translate("event_over_all_collected"));
        return;
    }
    const StuffPointer stuff = missed->Stuff().empty() ? nullptr : missed->Stuff().front();
    ShowLarge(stuff, body);
    const auto display = stuff ? Describe(stuff) : std::nullopt;
    SetText(
        body, "Description",
        TextTemplate::Tpl(Translate("event_over_annotation"), {{"itemName", display ? display->title : ""}}));
    _price.clear();
    // The part of the way already gone is taken off and the rest rounded up: a price of 10 at a
    // progress of 0.25 leaves 7.5, so 8 is asked.
    for (const StuffMoney& money : EventEnding::PriceOf(*_event, *missed))
        _price.emplace_back(money.Name, int(std::ceil(float(money.GetCount()) * (1 - _localProgress))));
    button.SetText(StuffViewer::PrintMoney(_price));
    // Only the first missed reward that the window offers is reported, not those that follow after
    // a purchase.
    if (!std::exchange(_wasMissedReported, true))
        Service<IGameLogging>().OnLostItemWindowOpened(_event->Name, missed->RewardName, GetGemsCost(_price));
}

Task<> EventOverWindow::Press() {
    const EventRewardState* missed = EventEnding::FindMissed(*_event);
    // With nothing missed the same button closes the window. Otherwise the window may have begun
    // to close during the question, and then nothing is bought.
    if (!missed)
        CloseMe();
    else if (co_await AgreesToPay(_price, AskForMissed(*missed)) && !IsClosing())
        Buy();
}

void EventOverWindow::Buy() {
    // Looked up again rather than passed on from Press, since the question lies in between.
    EventRewardState* missed = EventEnding::FindMissed(*_event);
    if (!missed) return;
    if (EventEnding::BuyMissed(*_event, *missed, _price) != SaleAnswer::Sold) return;
    // Reported before UpdateView, which would overwrite _price with the price of the next reward.
    Service<IGameLogging>().OnLostItemBought(_event->Name, missed->RewardName, GetGemsCost(_price));
    // The progress counts towards one reward only; those after it cost their full price.
    _localProgress = 0;
    UpdateView();
}

} // namespace Purrfold
