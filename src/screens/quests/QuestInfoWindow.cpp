/*
 * Fills a quest's window with its story, aims, counts and reward, and with a row of steps for an
 * item that a main quest asks for. QuestDialog calls Draw whenever the quest has changed; title,
 * reward and steps are made just the first time, because their tiles would otherwise pile up. That
 * first pass comes before the height is worked out, which depends on whether the row of steps is
 * seen. A press of the button goes back to QuestDialog, which claims or skips.
 */
#include "screens/quests/QuestInfoWindow.h"

#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/QuestAims.h"
#include "data/formats/CatalogueLookups.h"
#include "data/texts/TranslateManager.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "quests/AimCounting.h"
#include "quests/QuestStars.h"
#include "screens/quests/QuestEntry.h"
#include "ui/stuff/StuffViewer.h"

#include <algorithm>

namespace Purrfold {

namespace {

// The item that a level's main quest asks to make; none for other quests.
const ItemData* ItemToMake(const QuestState& quest) {
    // The cast gives null for an aim of another kind, and the answer is then null too.
    const auto* aim = dynamic_cast<const QuestAimItemBase*>(AimCounting::ShownAim(quest).Proto);
    return quest.Proto->IsMain && aim && aim->Code == "item" ? ItemLoader::Instance().Get(aim->Item)
                                                             : nullptr;
}

// The same where it only has to lie on the island.
const ItemData* ItemWithSteps(const QuestState& quest) {
    if (const ItemData* item = ItemToMake(quest)) return item;
    const auto* aim = dynamic_cast<const QuestAimBoardCount*>(AimCounting::ShownAim(quest).Proto);
    // This kind of aim names its item in Tag, which is looked up like the other's Item.
    return quest.Proto->IsMain && aim && aim->Code == "have" ? ItemLoader::Instance().Get(aim->Tag) : nullptr;
}

// Whoever claims the quest that ends an island should know it.
const std::string& StoryOf(const QuestState& quest) {
    // Static, because a reference is returned and must outlive the call.
    static const std::string end = "quest_ends_island", early = "quest_leaves_star";
    if (quest.Status != QuestStatus::FINISHED || !EndsIsland(*quest.Proto)) return quest.Proto->Description;
    return IsStarLeft() ? early : end;
}

} // namespace

void QuestInfoWindow::Draw() {
    if (!std::exchange(_isDrawn, true)) DrawOnce();
    const QuestAim& aim = *AimCounting::ShownAim(Quest()).Proto;
    const ItemData* item = ItemToMake(Quest());
    Object& words = Owner().NeedChild("Window/Body/Words");
    SetText(words, "Aim", Translate(item ? item->Label : aim.Description));
    // The caption belongs to a single aim that names an item; with several aims ShowSteps hides
    // the line it stands over.
    const float caption = item && Quest().Aims.size() == 1 ? 24 : 0;
    words.NeedChild("Caption").SetActive(caption > 0);
    Area::Of(words.NeedChild("Aim")).SetMargins(0, -74, 0, caption);
    SetText("Window/Body/Words/Story", Translate(StoryOf(Quest())));
    ShowSteps();
    if (aim.Image) Owner().NeedChild("Window/Body/Picture/Icon").Need<Image>().SetSprite(aim.Image.Name());
    ShowAim("Window/Body/Count/Now", "Window/Body/Count/Target");
    constexpr float hintHeight = 96;
    // A content of 306 grows to 402 when the hint is seen.
    ShowButton(ContentHeight() + (Owner().NeedChild("Window/Body/Hint").IsSelfActive() ? hintHeight : 0));
}

void QuestInfoWindow::DrawOnce() {
    const QuestData& quest = *Quest().Proto;
    SetText("Window/Title/Text", Translate(quest.Title));
    OnClick("Window/Buttons/Action", [this] { Press(); });
    ShowReward();
    ShowHowToMake();
}

// A quest with several aims names them all: after the first it is not over.
void QuestInfoWindow::ShowSteps() {
    constexpr float oneAim = 78;
    const auto& aims = Quest().Aims;
    const bool hasSteps = aims.size() > 1;
    Object& words = Owner().NeedChild("Window/Body/Words");
    Object& steps = words.NeedChild("Steps");
    words.NeedChild("Aim").SetActive(!hasSteps);
    steps.SetActive(hasSteps);
    // The lines are built anew at every draw, so the old ones have to go first.
    steps.DestroyChildren();
    float height = 0;
    // The inner loop moves on past a run of equal descriptions. Only neighbours are joined: the
    // same words further down make a line of their own.
    for (auto first = aims.begin(); hasSteps && first != aims.end();) {
        // Several of the same words are one line.
        const std::string& description = (*first)->Proto->Description;
        int count = 0, target = 0;
        bool isReached = true;
        for (; first != aims.end() && (*first)->Proto->Description == description; ++first) {
            // Two aims at 2/5 and 5/5 become one line with 7/10, which is ticked only when both
            // are finished.
            count += AimCounting::GetCount(**first);
            target += AimCounting::GetTarget(**first);
            isReached = isReached && (*first)->Status == QuestAimStatus::FINISHED;
        }
        Object& line = Service<Templates>().Instantiate("Quests/AimLine", &steps);
        line.NeedChild("Check").SetActive(isReached);
        auto& text = line.NeedChild("Text").Need<Label>();
        // A target of one needs no numbers: the tick says enough.
        text.SetText(Translate(description) + (target > 1 ? " " + QuestEntry::CountText(count, target) : ""));
        if (isReached) text.SetColor(Color::FromBytes(84, 150, 40));
        height += Area::Of(line).Size().y;
    }
    // The story begins below the lines: two of 30 each put it at 30 + 30 + 6 = 66.
    Area::Of(words.NeedChild("Story")).SetMargins(0, 0, 0, hasSteps ? height + 6 : oneAim);
}

Object* QuestInfoWindow::Goods() {
    // Null when no reward passes its check; QuestDialog then shows no mark and closes without a
    // pause.
    return Rewards().empty() ? nullptr : &Owner().NeedChild("Window/Body/Reward/Goods");
}

void QuestInfoWindow::ShowReward() {
    const StuffList reward = Rewards();
    std::string text = Translate("main_quest_wnd_quest_reward");
    if (reward.empty()) text += " " + Translate("main_quest_wnd_quest_reward_desc");
    SetText("Window/Body/Reward/Text", text);
    if (!reward.empty()) ShowGoods(reward, Owner().NeedChild("Window/Body/Reward/Goods"));
    // Stars are added after the goods in the same row, and not at all where there are no goods.
    if (const int stars = StarsFor(*Quest().Proto); stars > 0 && !reward.empty()) {
        Object& tile =
            Service<Templates>().Instantiate("Quests/Stars", &Owner().NeedChild("Window/Body/Reward/Goods"));
        SetText(tile, "Text", stars > 1 ? std::to_string(stars) : "");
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
    // An item without a type belongs to no chain, so the list stays empty and the hint hidden.
    if (target && target->Type)
        for (const ItemData* item : ItemLoader::Instance().GetCollectionItems(*target->Type))
            if (item->Level <= target->Level) steps.push_back(item);
    constexpr std::size_t most = 3;
    // Keeps the end of the list: for an item of level 5 that is 3, 4 and 5, provided the
    // collection comes in order of level.
    if (steps.size() > most) steps.erase(steps.begin(), steps.end() - most);
    // A single step would show nothing but the item itself.
    section.SetActive(steps.size() > 1);
    if (steps.size() < 2) return;
    SetText("Window/Body/Hint/Text", Labelled(Translate("main_quest_wnd_hint"), ""));
    Object& row = section.NeedChild("Steps");
    auto& templates = Service<Templates>();
    for (const ItemData* item : steps) {
        // An arrow goes before every step but the first, so three steps have two.
        if (item != steps.front()) templates.Instantiate("Quests/StepArrow", &row);
        // An item without an image of its own is drawn by the sprite that bears its name.
        templates.Make<Image>("Quests/Step", &row).SetSprite(item->Image ? item->Image.Name() : item->Name);
    }
}

} // namespace Purrfold
