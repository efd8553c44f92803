// The base of the windows that show one quest: they fly out of the place where they were opened, pay, claim
// and skip in one way, and report how they were left.
#pragma once

#include "data/formats/StuffBase.h"
#include "framework/windows/Popup.h"
#include "state/outside/Reporting.h"
#include "state/quests/QuestState.h"
#include "ui/windows/WindowStay.h"

#include <optional>

namespace Purrfold {

struct QuestDialogArgs {
    QuestPointer quest;
    Vec2 start; // in the frame
};

// Claims a finished quest, or pays to skip one that runs; a window tells what stands in the way. Gives how
// the quest's own window is left then: not at all when nothing happened.
Task<std::optional<DlgQuestExitType>> ClaimOrSkip(QuestPointer quest);

class QuestDialog : public Popup<QuestDialog> {
public:
    using Args = QuestDialogArgs;
    static constexpr const char* Id = "QuestDialog";

    void SetArgs(const Args& args);
    void Activate(Immediately immediately) override;
    void Deactivate(Immediately immediately) override;
    void OnDestroyed() override;

protected:
    QuestState& Quest() const { return *_quest; }
    virtual void Draw() = 0;     // whenever the quest has changed
    virtual Object* Goods() = 0; // the picture of the reward, if there is one
    StuffList Rewards() const;   // what it gives, or gave, this time: some things come only once
    void ShowAim(std::string_view countPath, std::string_view targetPath);
    // One button: to claim what is finished, else to skip for its price; none when it has none. The window is
    // as high as this content and the button need.
    void ShowButton(float contentHeight);
    void Press();
    void CountTimeAnew();

private:
    void Leave(DlgQuestExitType how);
    void LeaveWithGoods(DlgQuestExitType how);
    void ShowWhatHasCome();
    void ShowReceived(Object& goods);
    void Report(DlgQuestExitType how);

    QuestPointer _quest;
    QuestStatus _statusAtOpening{};
    Vec2 _start;
    std::optional<Vec2> _home; // as its layout says
    WindowStay _stay;
    bool _isReported = false, _isPaying = false, _isReceivedShown = false;
    Tween _flight;
    Connection _leaving;
};

} // namespace Purrfold
