// Two plain windows of an event's free track: how far the player is, and what he has missed once it is over.
// They belong to a scene; whoever wants one makes it.
#pragma once

#include "state/events/EventEnding.h"
#include "ui/windows/MessageWindow.h"
#include "ui/windows/WindowStay.h"

namespace Purrfold {

enum class EventWindowState { Default = 1, OnRewardGiven, EventOver };

// Before gems are taken for it.
Message AskForMissed(const EventRewardState& missed);

// One reward of the row: its picture, whether it was received, and whether it is the next one.
class EventRewardRounded final : public Component {
public:
    void UpdateView(const StuffPointer& stuff, const EventRewardState& reward);
    void Redraw() { SetReceived(_reward && _reward->Recieved); }
    void SetReceived(bool received);
    void SetNext(bool next);
    void ShowRewardingAnimation(float seconds);
    const EventRewardState* Reward() const { return _reward; }

private:
    const EventRewardState* _reward = nullptr;
};

class EventWindow final : public CommonWindow {
public:
    static EventWindow& Make(std::shared_ptr<EventState> event, EventWindowState state);

private:
    void Init(std::shared_ptr<EventState> event, EventWindowState state);
    void ShowReward(const EventRewardState* reward);
    void ShowRewarding();
    void Play();

    std::shared_ptr<EventState> _event;
    std::vector<EventRewardRounded*> _rewards;
    bool _allTargetsCompleted = false;
    std::string _exitType = "close";
    WindowStay _stay;
};

class EventOverWindow final : public CommonWindow {
public:
    static EventOverWindow& Make(std::shared_ptr<EventState> event);

private:
    void Init(std::shared_ptr<EventState> event);
    void UpdateView();
    Task<> Press();
    void Buy();

    std::shared_ptr<EventState> _event;
    std::vector<EventRewardRounded*> _rewards;
    MoneyList _price;
    bool _wasMissedReported = false;
    float _localProgress = 0; // on the way to the first missed reward: so much of its price is earned
};

} // namespace Purrfold
