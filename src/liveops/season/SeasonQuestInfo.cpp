/*
 * Fills the panel that tells about one season quest: number, title and picture, then either its
 * description with live progress or the day it opens. Init has to come first, since it stores the
 * quest that the UpdateView overloads read and drops the subscription made for the quest shown
 * before. UpdateView then picks what is visible and, for a running quest, keeps the bar in step
 * with aimAdvanced.
 */
#include "liveops/season/SeasonQuestInfo.h"

#include "data/catalogue/EventData.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "quests/AimCounting.h"
#include "quests/WorldQuests.h"
#include "state/Clock.h"
#include "ui/time/CountDown.h"
#include "ui/widgets/CommonProgressBar.h"

namespace Purrfold {

// The quest that stands third in its season's list is found at offset 2 and so gets number 3. The
// season must have a quest list, because the result is dereferenced at once.
int NumberInSeason(const SeasonQuestData& quest) {
    const auto& quests = *SeasonQuestLoader::Instance().GetSeasonQuests(quest.Season->Name);
    return int(std::ranges::find(quests, quest.Quest) - quests.begin()) + 1;
}

void BaseSeasonWindowQuestInfo::Init(const SeasonQuestData& quest) {
    _data = &quest;
    SetText("Number/Text", std::to_string(NumberInSeason(quest)));
    SetText("Title", Translate(quest.Quest->Title));
    Owner().NeedChild("Picture").Need<Image>().SetSprite(quest.Quest->Image.GetSprite());
    ActiveLife().Clear();
}

void BaseSeasonWindowQuestInfo::UpdateView(const QuestPointer& running) {
    Object& description = Owner().NeedChild("Description");
    description.SetActive(true);
    description.Need<Label>().SetText(Translate(_data->Quest->Description));
    Owner().NeedChild("Progress").SetActive(running != nullptr);
    if (!running) return;
    DrawProgress(*running);
    // The signal may be about another quest, so the handler compares pointers before it redraws.
    ActiveLife() += WorldQuests::Instance().aimAdvanced.Connect(
        [this, running](const QuestPointer& quest, const QuestAimState&) {
            if (quest == running) DrawProgress(*quest);
        });
}

void BaseSeasonWindowQuestInfo::DrawProgress(const QuestState& quest) {
    const QuestAimState& aim = AimCounting::ShownAim(quest);
    auto& bar = Owner().NeedChild("Progress").Need<CommonProgressBar>();
    bar.SetTotalValue(AimCounting::GetTarget(aim));
    bar.SetCurrentValue(AimCounting::GetCount(aim));
}

void BaseSeasonWindowQuestInfo::OnDisabled() {
    Owner().NeedChild("Progress").SetActive(false);
}

void SeasonWindowQuestFreeInfo::UpdateView(const QuestPointer& running) {
    Owner().NeedChild("NotAvailable").SetActive(false);
    BaseSeasonWindowQuestInfo::UpdateView(running);
}

void SeasonWindowQuestFreeInfo::UpdateView() {
    // A start date equal to now counts as come: the description shows without a bar, as there is
    // no running state to measure.
    if (_data->StartDate <= Now()) return UpdateView(nullptr); // it only waits for those before it
    Owner().NeedChild("Progress").SetActive(false);
    Owner().NeedChild("Description").SetActive(false);
    Owner().NeedChild("NotAvailable").SetActive(true);
    SetText("NotAvailable/Title", Translate(_data->Season->Name + "_subscription_title"));
    Owner().NeedChild("NotAvailable/Timer").Need<CountDown>().StartCount(_data->StartDate);
}

} // namespace Purrfold
