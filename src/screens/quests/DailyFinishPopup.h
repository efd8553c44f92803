// Slides in from above when one of the day's quests is done, and leaves by itself. Those of several quests
// come one after the other.
#pragma once

#include "framework/windows/PassingWindow.h"
#include "framework/windows/Popup.h"

namespace Purrfold {

struct QuestData;

class DailyQuestFinishPopupWindow final : public Popup<DailyQuestFinishPopupWindow>, public PassingWindow {
public:
    static constexpr const char* Id = "DailyQuestFinishPopupWindow";
    struct Args {
        const QuestData* quest = nullptr;
    };
    void SetArgs(const Args& args);
    void OnStarted() override {}
    void Activate(Immediately immediately) override;
    void Deactivate(Immediately immediately) override;

private:
    void SlideTo(float place, float seconds, Ease ease, ActivatableState then);

    const QuestData* _quest = nullptr;
    Tween _slide;
};

} // namespace Purrfold
