// One quest on the board's edge: what its first aim asks for, how far it is, and a flag that flips out when
// something has come nearer or is done. A tap tells more.
#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"
#include "state/quests/QuestState.h"

#include <string>

namespace Purrfold {

class QuestEntry final : public Component {
public:
    static constexpr float Height = 102; // with the gap to the next one

    void Show(const QuestPointer& quest); // also another one, in its place
    void MoveTo(int place);               // in the list
    void Leave();

    static std::string CountText(int count, int target); // "3/10"

    void OnCreated() override;

private:
    void Draw();
    void Change();
    void ShowSteps();
    void UpdateCount();
    void Finish();
    void ShowFlag(const std::string& text);
    void FoldFlag();
    void OpenInfo();

    QuestPointer _quest;
    const QuestAimState* _shownAim = nullptr;
    int _count = 0, _reached = 0; // as they are shown
    int _place = -1;
    Connection _folding;
    Tween _change;           // from one quest to the next
    bool _isLeaving = false; // what is seen is still the one before
};

} // namespace Purrfold
