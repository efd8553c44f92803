/*
 * Draws one row of the pass window: the threshold in the middle and a reward on either side. Show
 * fills the row and keeps plain pointers to the rewards, which the event owns, so the event must
 * outlive the row. SetReceived puts a side at once into its stamped or unstamped state, and
 * ShowRewardingAnimation starts from the unstamped one and moves to the stamped one.
 */
#include "liveops/events/EventRewardBattlePass.h"

#include "data/catalogue/CatData.h"
#include "data/formats/StuffKinds.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "ui/stuff/StuffViewer.h"

namespace Purrfold {

Object& EventRewardBattlePass::Side(Track track) const {
    return Owner().NeedChild(track == Track::Free ? "Free" : "Premium");
}

void EventRewardBattlePass::Show(int threshold, std::string_view money, bool isReached,
                                 const EventRewardState* free, const EventRewardState* premium) {
    _free = free;
    _premium = premium;
    auto& number = Owner().NeedChild("Way/Number/Text").Need<Label>();
    number.SetSprites(money);
    number.SetText("<sprite=0>" + std::to_string(threshold));
    Owner()
        .NeedChild("Way/Line")
        .Need<Image>()
        .SetTint(isReached ? Color::FromBytes(255, 206, 84) : Color::FromBytes(255, 255, 255, 70));
    Owner().NeedChild("Way/Number").Need<Image>().SetGrey(!isReached);
    for (const auto& [track, reward] : {std::pair(Track::Free, free), {Track::Premium, premium}}) {
        Object& side = Side(track);
        side.SetActive(reward != nullptr);
        // A side without a reward is hidden. One whose reward holds no things stays visible but is
        // not filled, since front() needs at least one.
        if (!reward || reward->Stuff().empty()) continue;
        const StuffPointer& stuff = reward->Stuff().front();
        StuffViewer::PrintStuffLarge(stuff, side.NeedChild("Goods"),
                                     {.hideCountIfSingle = true, .catScaleMult = 0.4f});
        const auto cat = As<StuffCat>(stuff);
        const CatData* data = cat ? cat->GetData() : nullptr;
        // Only cats with catalogue data have a power to show; for others the text is cleared.
        SetText(side, "Power", data ? "<sprite=0> " + std::to_string(data->CatPower) : "");
    }
}

void EventRewardBattlePass::SetReceived(Track track, bool received) {
    Object& side = Side(track);
    // A stamp still in motion would go on changing the alpha and scale set below, so it is stopped
    // first.
    Service<Tweens>().Kill(side);
    side.NeedChild("Received").Need<Image>().SetAlpha(received ? 1 : 0);
    Object& check = side.NeedChild("Check");
    check.SetActive(received);
    check.SetScale(1);
    check.Need<AlphaGroup>().SetAlpha(1);
}

void EventRewardBattlePass::ShowRewardingAnimation(Track track, float delay) {
    constexpr float stamp = 0.3f, fade = 0.3f, punch = 1.5f;
    // Stops an earlier animation and clears the stamp; it also hides the check, which is why that
    // is activated again below.
    SetReceived(track, false);
    Object& side = Side(track);
    Object& check = side.NeedChild("Check");
    auto& group = check.Need<AlphaGroup>();
    group.SetAlpha(0);
    check.SetScale(2);
    check.SetActive(true);
    const Sequence reward(side);
    // All four parts start together after the delay. With a delay of 0.4, the check has shrunk
    // from 2 to 1 and become opaque at 0.7.
    reward.Insert(delay, Tween::PunchScale(side.NeedChild("Goods"), {0.24f, 0.24f}, punch, 3, 1));
    reward.Insert(delay, Tween::Fade(side.NeedChild("Received").Need<Image>(), 1, fade));
    reward.Insert(delay, Tween::Scale(check, 1, stamp));
    reward.Insert(delay, Tween::Fade(group, 1, stamp));
}

} // namespace Purrfold
