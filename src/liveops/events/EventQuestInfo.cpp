/*
 * Adds to the common quest window a progress bar for the shown aim and its own layout of rewards.
 * ShowGoods sorts the goods by kind: event points become small tiles, items and cats become cards
 * with name and level, and other kinds are passed over. The number of cards then decides whether
 * the event's main reward is shown as well.
 */
#include "liveops/events/EventQuestInfo.h"

#include "data/catalogue/CatData.h"
#include "data/catalogue/ItemData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffKinds.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Image.h"
#include "liveops/events/WorldEvent.h"
#include "quests/AimCounting.h"
#include "ui/stuff/StuffDisplay.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/widgets/CommonProgressBar.h"

namespace Purrfold {

namespace {

// Tries the stuff as an item, then as a cat. Any other kind, or one without catalogue data, gives
// 0, for which AddRewardCard leaves the level text empty.
int LevelOf(const StuffPointer& stuff) {
    if (const auto item = As<StuffItem>(stuff); const ItemData* data = item ? FindItem(item->Name) : nullptr)
        return data->Level;
    if (const auto cat = As<StuffCat>(stuff); const CatData* data = cat ? cat->GetData() : nullptr)
        return data->Level;
    return 0;
}

void AddRewardCard(const StuffPointer& stuff, Object& place) {
    const auto display = Describe(stuff);
    // Stuff that can't be described gets no card; the check comes before Instantiate, so no empty
    // card is left behind.
    if (!display) return;
    Object& card = Service<Templates>().Instantiate("Festival/QuestReward", &place);
    StuffViewer::PrintStuffLarge(stuff, card.NeedChild("Goods"),
                                 {.hideCountIfSingle = true, .catScaleMult = 0.5f});
    Component::SetText(card, "Name", display->title);
    const int level = LevelOf(stuff);
    Component::SetText(card, "Level", level > 0 ? Translate("level") + " " + std::to_string(level) : "");
}

void AddPoints(const StuffPointer& points, Object& place) {
    const auto display = Describe(points);
    if (!display) return;
    Object& tile = Service<Templates>().Instantiate("Festival/QuestPoints", &place);
    tile.NeedChild("Picture").Need<Image>().SetSprite(display->picture);
    Component::SetText(tile, "Count", "+" + display->count);
}

} // namespace

void EventQuestInfo::Draw() {
    QuestInfoWindow::Draw();
    const QuestAimState& aim = AimCounting::ShownAim(Quest());
    auto& bar = Owner().NeedChild("Window/Body/Progress").Need<CommonProgressBar>();
    bar.SetTotalValue(AimCounting::GetTarget(aim));
    bar.SetCurrentValue(AimCounting::GetCount(aim));
}

// Points come beside the cards: what they buy is on the pass.
void EventQuestInfo::ShowGoods(const StuffList& goods, Object& place) {
    // Two passes keep the tiles ahead of the cards whatever the order of the goods: a cat, points
    // and an item come out as points, cat, item.
    int cards = 0;
    for (const StuffPointer& stuff : goods)
        if (As<StuffEventPoint>(stuff)) AddPoints(stuff, place);
    for (const StuffPointer& stuff : goods)
        if (As<StuffItem>(stuff) || As<StuffCat>(stuff)) {
            AddRewardCard(stuff, place);
            ++cards;
        }
    constexpr int most = 2;
    const auto event = WorldEvent::Instance().Event();
    Object& prize = Owner().NeedChild("Window/EventPrize");
    // Up to two cards leave room for the prize; a third hides it. It also stays hidden when there
    // is no event or the event has no catalogue data.
    prize.SetActive(cards <= most && event && event->Proto());
    // Being active implies that the event and its data exist, so they can be read here without
    // another check.
    if (prize.IsSelfActive()) prize.Need<Image>().SetSprite(event->Proto()->MainRewardImage.GetSprite());
}

} // namespace Purrfold
