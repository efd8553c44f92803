/*
 * Runs two clocks for items whose data asks for them: one lets an item fade away, the other raises
 * its collect priority round by round until its saved ID joins the level's forgotten items. Both
 * start when an item awakes, and its removal strikes it from that list. Timers carry ids, so each
 * callback looks its item up again.
 */
#include "board/ItemAging.h"

#include "board/World.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/ItemData.h"
#include "state/Clock.h"

namespace Purrfold {

ItemAging::ItemAging(World& world)
    : _world(world) {
    _awakening = world.board.OnItemAwake.Connect(
        [this](const BoardItem& item, Awakening awakening) { Start(item, awakening); });
    _removing = world.board.OnItemRemoved.Connect([this](const BoardItem& item, ItemRemoveSource) {
        std::erase(_world.levelState.ForgottenItems, item.State->ID);
    });
}

void ItemAging::Start(const BoardItem& item, Awakening awakening) {
    const std::int64_t now = NowSeconds();
    // A beginning in the future is no beginning: the clock was set.
    if (awakening == Awakening::Anew || item.State->InitTime > now) item.State->InitTime = now;
    if (awakening == Awakening::Anew) item.State->CollectPriority = 0;
    const ItemId id = item.Id;
    // Counted from InitTime, not from now: begun at 1000 with 600 seconds, the item fades at 1600,
    // unless it awakes anew before.
    if (const float seconds = item.Data->GetFadeTime(item.State->InitTime); seconds > 0)
        _world.timers.Set(id, ItemClock::Fade, item.State->InitTime + std::int64_t(seconds),
                          [this, id] { Fade(id); });
    if (item.Data->CollectPriority > 0) WaitToBeCollected(id);
}

void ItemAging::Fade(ItemId id) {
    const BoardItem* item = _world.board.Find(id);
    if (!item || !_world.board.IsAwake(*item)) return; // it begins anew with its land
    if (item->CanInteract()) return _world.items.FadeAway(id);
    // Not out of the player's hand.
    _world.timers.Set(id, ItemClock::Fade, NowSeconds() + 1, [this, id] { Fade(id); });
}

void ItemAging::RememberAgain(const BoardItem& item) {
    item.State->CollectPriority = 0;
    std::erase(_world.levelState.ForgottenItems, item.State->ID);
}

void ItemAging::WaitToBeCollected(ItemId id) {
    // A constant below 1 would become 0 and let the timer fall due again in the same moment.
    const auto period =
        std::max<std::int64_t>(1, std::int64_t(ConstantsLoader::Instance().Get().CollectPrioritySpeed));
    _world.timers.Set(id, ItemClock::Forgotten, NowSeconds() + period, [this, id] {
        const BoardItem* item = _world.board.Find(id);
        if (!item || _world.levelState.IsFinished) return;
        // Forgotten means above the minimum, not at it: adding 2 a round with a minimum of 4 gives
        // 2, 4, 6, so the third round lists the item.
        item->State->CollectPriority += item->Data->CollectPriority;
        auto& forgotten = _world.levelState.ForgottenItems;
        const std::int64_t saved = item->State->ID;
        const bool isForgotten =
            item->State->CollectPriority > ConstantsLoader::Instance().Get().CollectPriorityMin;
        if (!isForgotten)
            std::erase(forgotten, saved);
        else if (std::ranges::count(forgotten, saved) == 0)
            forgotten.push_back(saved);
        WaitToBeCollected(id);
    });
}

} // namespace Purrfold
