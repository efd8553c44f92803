#include "screens/quests/DailyFinishPopup.h"

#include "engine/time/Scheduler.h"
#include "engine/ui/Area.h"
#include "screens/quests/DailyQuestLine.h"

namespace Purrfold {

namespace {
constexpr float hidden = 82, shown = -210; // from the upper edge, below the counters and notices
}

void DailyQuestFinishPopupWindow::SetArgs(const Args& args) {
    _quest = args.quest;
    Area::Of(Owner().NeedChild("Line")).SetAnchoredPosition({0, hidden});
}

void DailyQuestFinishPopupWindow::SlideTo(float place, float seconds, Ease ease, ActivatableState then) {
    _slide.Kill();
    _slide = Tween::MoveAnchored(Area::Of(Owner().NeedChild("Line")), {0, place}, seconds)
                 .With(ease)
                 .OnComplete([this, then] { SetState(then); });
}

void DailyQuestFinishPopupWindow::Activate(Immediately) {
    Owner().NeedChild("Line").Add<DailyQuestLine>().CountUp(*_quest);
    Life() += Service<Scheduler>().After(RealSeconds{5}, [this] { Close(); });
    SetState(ActivatableState::ToActive);
    SlideTo(shown, 0.5f, Ease::OutQuad, ActivatableState::Active);
}

void DailyQuestFinishPopupWindow::Deactivate(Immediately immediately) {
    SetState(ActivatableState::ToInactive);
    if (immediately == Immediately::Yes) return SetState(ActivatableState::Inactive);
    SlideTo(hidden, 0.3f, Ease::InQuad, ActivatableState::Inactive);
}

} // namespace Purrfold
