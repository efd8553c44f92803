// The main screen of an event: its two tracks of rewards, the way to its island, and the pass. After the end
// it offers, one by one, what the player has missed; closing it then leads to the spins.
#pragma once

#include "liveops/events/WorldEvent.h"
#include "screens/collection/BookWindow.h"
#include "ui/windows/WindowStay.h"

#include <map>

namespace Purrfold {

class EventRewardBattlePass;

enum class EventBattlePassWindowState { Default = 1, EventOver = 2 };

class EventBattlePassWindow final : public BookWindow<EventBattlePassWindow> {
public:
    static constexpr const char* Id = "EventBattlePassWindow";
    struct Args {
        std::shared_ptr<EventState> event;
        EventBattlePassWindowState state = EventBattlePassWindowState::Default;
        WorldEvent::OpenedBy openedBy{};
    };
    void SetArgs(const Args& args);
    void OnFocus(bool hasFocus) override;
    void OnUpdate() override;

private:
    bool IsOver() const { return _args.state == EventBattlePassWindowState::EventOver; }
    void ShowTracks();
    void ShowPass();
    void UpdateView();
    void ShowMissed();
    void PointAt(EventRewardBattlePass& row);
    void ScrollTo(const EventRewardBattlePass& row);
    enum class JustBought { No, Yes };
    void Reveal(JustBought pass);
    bool IsCovered() const;

    void Press(); // the great button
    void Play();
    Task<> AskAndBuyMissed();
    void BuyMissed();
    void AskForPower();
    void End();
    void Leave();

    Args _args;
    WindowStay _stay;
    std::map<int, EventRewardBattlePass*> _rows; // by threshold
    std::optional<JustBought> _unseen;           // rewards that wait to be revealed
    Object* _arrow = nullptr;                    // it stands on the row that it points at
    MoneyList _price;                            // of what was missed
    bool _wasMissedReported = false;
};

} // namespace Purrfold
