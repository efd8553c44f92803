#include "screens/quests/QuestInfoWindow.h"

#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/QuestAims.h"
#include "data/formats/CatalogueLookups.h"
#include "data/texts/TranslateManager.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "quests/AimCounting.h"
#include "screens/quests/QuestStars.h"
#include "ui/stuff/StuffViewer.h"

#include <algorithm>

namespace Purrfold {

namespace {

// The item that a level's main quest asks to make; none for other quests.
const ItemData* ItemToMake(const QuestState& quest) {
    const auto* aim = dynamic_cast<const QuestAimItemBase*>(AimCounting::ShownAim(quest).Proto);
    return quest.Proto->IsMain && aim && aim->Code == "item" ? ItemLoader::Instance().Get(aim->Item)
                                                             : nullptr;
}

// The same where it only has to lie on the island.
const ItemData* ItemWithSteps(const QuestState& quest) {
    if (const ItemData* item = ItemToMake(quest)) return item;
    const auto* aim = dynamic_cast<const QuestAimBoardCount*>(AimCounting::ShownAim(quest).Proto);
    return quest.Proto->IsMain && aim && aim->Code == "have" ? ItemLoader::Instance().Get(aim->Tag) : nullptr;
}

} // namespace

void QuestInfoWindow::Draw() {
    if (!std::exchange(_isDrawn, true)) DrawOnce();
    const QuestAim& aim = *AimCounting::ShownAim(Quest()).Proto;
    const ItemData* item = ItemToMake(Quest());
    SetText("Window/Body/Words/Aim", Translate(item ? item->Label : aim.Description));
    if (aim.Image) Owner().NeedChild("Window/Body/Picture/Icon").Need<Image>().SetSprite(aim.Image.Name());
    ShowAim("Window/Body/Count/Now", "Window/Body/Count/Target");
    constexpr float hintHeight = 96;
    ShowButton(ContentHeight() + (Owner().NeedChild("Window/Body/Hint").IsSelfActive() ? hintHeight : 0));
}

void QuestInfoWindow::DrawOnce() {
    const QuestData& quest = *Quest().Proto;
    SetText("Window/Title/Text", Translate(quest.Title));
    SetText("Window/Body/Words/Story", Translate(quest.Description));
    OnClick("Window/Buttons/Action", [this] { Press(); });
    ShowReward();
    ShowHowToMake();
}

Object* QuestInfoWindow::Goods() {
    return Rewards().empty() ? nullptr : &Owner().NeedChild("Window/Body/Reward/Goods");
}

void QuestInfoWindow::ShowReward() {
    const StuffList reward = Rewards();
    std::string text = Translate("main_quest_wnd_quest_reward");
    if (reward.empty()) text += " " + Translate("main_quest_wnd_quest_reward_desc");
    SetText("Window/Body/Reward/Text", text);
    if (!reward.empty()) ShowGoods(reward, Owner().NeedChild("Window/Body/Reward/Goods"));
    if (const int stars = StarsFor(*Quest().Proto); stars > 0 && !reward.empty()) {
        Object& tile =
            Service<Templates>().Instantiate("Quests/Stars", &Owner().NeedChild("Window/Body/Reward/Goods"));
        tile.NeedChild("Text").Need<Label>().SetText(stars > 1 ? std::to_string(stars) : "");
    }
}

void QuestInfoWindow::ShowGoods(const StuffList& goods, Object& place) {
    StuffViewer::PrintStuffImage(goods, place, {.hideCountIfSingle = true});
}

// The last steps of the item's chain, with arrows between.
void QuestInfoWindow::ShowHowToMake() {
    Object& section = Owner().NeedChild("Window/Body/Hint");
    const ItemData* target = ItemWithSteps(Quest());
    std::vector<const ItemData*> steps;
    if (target && target->Type)
        for (const ItemData* item : ItemLoader::Instance().GetCollectionItems(*target->Type))
            if (item->Level <= target->Level) steps.push_back(item);
    constexpr std::size_t most = 3;
    if (steps.size() > most) steps.erase(steps.begin(), steps.end() - most);
    section.SetActive(steps.size() > 1);
    if (steps.size() < 2) return;
    SetText("Window/Body/Hint/Text", Translate("main_quest_wnd_hint") + ":");
    Object& row = section.NeedChild("Steps");
    auto& templates = Service<Templates>();
    for (const ItemData* item : steps) {
        if (item != steps.front()) templates.Instantiate("Quests/StepArrow", &row);
        templates.Make<Image>("Quests/Step", &row).SetSprite(item->Image ? item->Image.Name() : item->Name);
    }
}

} // namespace Purrfold
