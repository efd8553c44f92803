/*
 * Hangs a sign from a template above an item and draws it at once and then every game second from
 * the world's present state. It keeps the item's id and looks it up anew each time, so an item
 * that has gone simply leaves the sign empty.
 */
#include "board/view/RewardSign.h"

#include "board/World.h"
#include "data/catalogue/ItemData.h"
#include "data/texts/TimeUtil.h"
#include "engine/motion/Tween.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Label.h"

namespace Purrfold {

void RewardSign::OnCreated() {
    _sign = &Service<Templates>().Instantiate("Items/RewardSign", &Owner());
    const BoardItem* item = _world.board.Find(_item);
    _sign->SetPosition({0, 0.15f + float(item ? item->Height() : 1) / 2});
    Tween::Move(*_sign->Child("Ready"), {0, 0.1f}, 0.6f).With(Ease::InOutSine).Loops(Endless, Loop::Yoyo);
    Life() += Service<Scheduler>().Every(GameSeconds{1}, [this] { Draw(); });
    Draw();
}

void RewardSign::Draw() {
    const BoardItem* item = _world.board.Find(_item);
    const bool isAwake = item && _world.board.IsAwake(*item);
    // Without a value, which is unequal to 0, both gift and timer are off. A value also proves
    // that the item was found, so the timer may read its data.
    const auto seconds = isAwake ? _world.items.SecondsToReward(_item) : std::nullopt;
    _sign->NeedChild("Ready").SetActive(seconds == 0);
    Object& timer = *_sign->Child("Timer");
    timer.SetActive(seconds && *seconds > 0 && item->Data->DropRewardCooldownVisible);
    if (timer.IsSelfActive())
        timer.NeedChild("Text").Need<Label>().SetText(TimeUtil::Format(double(*seconds)));
}

} // namespace Purrfold
