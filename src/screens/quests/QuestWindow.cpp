/*
 * Fills the window with one quest, in two layers. DrawOnce sets what stays, such as title, story,
 * reward and the click on the button; Draw repeats what follows the progress: aim, counts, button
 * and card. Draw can therefore be called again whenever the quest changes.
 */
#include "screens/quests/QuestWindow.h"

#include "data/catalogue/QuestData.h"
#include "data/texts/TranslateManager.h"
#include "engine/ui/Image.h"
#include "quests/AimCounting.h"
#include "ui/stuff/StuffRow.h"
#include "ui/stuff/StuffViewer.h"

namespace Purrfold {

void QuestWindow::Draw() {
    // The flag is set in the same step as it is read, so the click is connected on the first
    // drawing only.
    if (!std::exchange(_isDrawn, true)) DrawOnce();
    const QuestAim& aim = *AimCounting::ShownAim(Quest()).Proto;
    SetText("Window/Body/Words/Aim", Service<ITranslateManager>().Get(aim.Description));
    if (aim.Image) Owner().NeedChild("Window/Body/Picture/Icon").Need<Image>().SetSprite(aim.Image.Name());
    ShowAim("Window/Body/Count/Now", "Window/Body/Count/Target");
    constexpr float height = 318;
    ShowButton(height);
    const bool isFinished = Quest().Status == QuestStatus::FINISHED;
    Owner()
        .NeedChild("Window/Body/Picture")
        .Need<Image>()
        .SetSprite(isFinished ? "ui_card_uncommon" : "ui_card_common");
}

void QuestWindow::DrawOnce() {
    const QuestData& quest = *Quest().Proto;
    auto& texts = Service<ITranslateManager>();
    SetText("Window/Title/Text", texts.Get(quest.Title));
    SetText("Window/Body/Words/Story", texts.Get(quest.Description));
    OnClick("Window/Buttons/Action", [this] { Press(); });
    auto reward = StuffViewer::PrintStuff(Rewards(), StuffRowItemTypes::QuestReward);
    // The row has room for one thing, so only the first reward is shown.
    if (reward.size() > 1) reward.resize(1);
    Object& row = Owner().NeedChild("Window/Body/Reward");
    row.SetActive(!reward.empty());
    row.Need<StuffRow>().SetStuff(std::move(reward));
}

// Null goes with the row that DrawOnce hides when there is nothing to give.
Object* QuestWindow::Goods() {
    return Rewards().empty() ? nullptr : &Owner().NeedChild("Window/Body/Reward");
}

// Only the time in front of the player counts.
void QuestWindow::OnFocus(bool hasFocus) {
    if (hasFocus) CountTimeAnew();
}

} // namespace Purrfold
