#include "screens/quests/DailyQuestLine.h"

#include "data/catalogue/QuestData.h"
#include "data/texts/TranslateManager.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "quests/AimCounting.h"
#include "quests/WorldQuests.h"
#include "screens/quests/ReceivedMark.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/widgets/CommonProgressBar.h"

namespace Purrfold {

Object& DailyQuestLine::Check() const {
    return Owner().NeedChild("Check");
}
Object& DailyQuestLine::Goods() const {
    return Owner().NeedChild("Reward");
}

void DailyQuestLine::ShowLook(const QuestData& quest) {
    const QuestAim& aim = *quest.Aims.front();
    if (aim.Image) Owner().NeedChild("Picture").Need<Image>().SetSprite(aim.Image.Name());
    SetText("Text", Service<ITranslateManager>().Get(aim.Description));
    if (quest.RewardsAsStuff.empty() || !StuffViewer::IsPrintable(quest.RewardsAsStuff.front())) return;
    StuffViewer::PrintStuffImage(quest.RewardsAsStuff.front(), Goods(), {.catScaleMult = 1});
}

void DailyQuestLine::Show(const QuestData& quest, const QuestPointer& state) {
    _state = state;
    ShowLook(quest);
    const int target = quest.Aims.front()->Count;
    const int count = state ? std::min(target, AimCounting::GetCount(*state->Aims.front())) : target;
    ShowCount(count, target);
    ShowCheck(Check(), count >= target);
    if (!state) return;
    Life() += WorldQuests::Instance().aimAdvanced.Connect(
        [this](const QuestPointer& advanced, const QuestAimState& aim) {
            if (advanced == _state) Advance(aim);
        });
}

void DailyQuestLine::Advance(const QuestAimState& aim) {
    const int target = aim.Proto->Count, count = std::min(target, AimCounting::GetCount(aim));
    ShowCount(count, target, 0.3f);
    if (count == target && !Check().IsSelfActive()) StampCheck(Check(), Goods(), 0.3f);
}

void DailyQuestLine::ShowCount(int count, int target, float seconds) {
    auto& bar = Owner().NeedChild("Progress").Need<AgileProgressBar>();
    if (!bar.IsInitialized()) {
        bar.Init(target, 0, 0);
        bar.SetActiveDivLines(false);
    }
    bar.UpdateValues(float(count), 0, seconds);
    SetText("Count", std::to_string(count) + "/" + std::to_string(target));
}

void DailyQuestLine::CountUp(const QuestData& quest) {
    constexpr float delay = 0.5f, seconds = 1;
    ShowLook(quest);
    ShowCheck(Check(), false);
    const int target = quest.Aims.front()->Count;
    ShowCount(0, target);
    Tween::Value<float>(*this, 0, float(target), seconds, [this, target](float now) {
        ShowCount(int(now), target);
    }).Delay(delay);
    StampCheck(Check(), Goods(), delay + seconds);
}

} // namespace Purrfold
