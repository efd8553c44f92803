/*
 * Shows what an item has to tell: a reward that is ready, the stock of a store, the time left and
 * its health. Draw() asks the world anew every quarter of a second and keeps little of its own,
 * chiefly the last stock, to notice a change. An item that is gone, asleep or in the hand is
 * treated as none, which hides all but the health. That part stands apart: ShowHealth() sets it
 * and a timer hides it.
 */
#include "board/view/ItemSign.h"

#include "board/World.h"
#include "data/catalogue/ItemLoader.h"
#include "data/formats/RewardData.h"
#include "data/formats/StuffKinds.h"
#include "data/texts/TimeUtil.h"
#include "engine/draw/WorldCamera.h"
#include "engine/draw/WorldView.h"
#include "engine/motion/Tween.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "state/Clock.h"

namespace Purrfold {

namespace {
// The picture of what a store makes.
const Sprite* GoodsOf(const ItemData& store) {
    // The first item in the reward that the catalogue knows gives the picture; other kinds of
    // stuff are passed over. Null if there is none.
    const RewardData* reward = store.GetInternalSpawnReward();
    for (const StuffPointer& stuff : reward ? reward->Stuff : StuffList())
        if (const auto item = As<StuffItem>(stuff))
            if (const ItemData* data = ItemLoader::Instance().Get(item->Name))
                return &Service<Sprites>().Get(data->Image ? data->Image.Name() : data->Name);
    return nullptr;
}

// From further away numbers can't be read, and only hide the land.
bool IsReadable() {
    constexpr float farthest = 8;
    const WorldCamera* camera = Service<WorldView>().MainCamera();
    return !camera || camera->OrthographicSize() < farthest;
}

// Hundreds of signs stand on a grown island, most of them hidden: those move nothing.
void ShowBobbing(Object& part, float height, bool isShown) {
    // Draw() comes here again and again, and without this the bobbing would start over each time.
    if (part.IsSelfActive() == isShown) return;
    part.SetActive(isShown);
    Service<Tweens>().Kill(part);
    // A killed tween leaves the part somewhere along its way; the next one has to start from zero.
    part.SetPosition({});
    if (isShown) Tween::Move(part, {0, height}, 0.8f).With(Ease::InOutSine).Loops(Endless, Loop::Yoyo);
}
} // namespace

// Any one thing to show is reason enough, health included, though that is seen only after a hit.
bool ItemSign::IsNeededFor(const BoardItem& item) {
    const ItemData& data = *item.Data;
    return (data.DropReward && data.DropRewardCooldown.Max > 0) || data.FadeTimerVisible ||
           data.HealthPower > 0 || ItemStores::SettingsOf(item);
}

void ItemSign::OnCreated() {
    _sign = &Service<Templates>().Instantiate("Items/ItemSign", &Owner());
    const BoardItem* item = _world.board.Find(_item);
    // All of it stays on the item's own cells: on crowded land it would cover its neighbours' signs.
    const float height = float(item ? item->Height() : 1), width = float(item ? item->Width() : 1);
    _sign->SetPosition({0, height / 2});
    _sign->NeedChild("Timer").SetPosition({0, 0.1f - height});
    // The offsets of these two sit on the canvas because ShowBobbing() sets the part's own
    // position to zero.
    _sign->NeedChild("Ready/Canvas").SetPosition({0, -0.36f});
    _sign->NeedChild("Stock/Canvas").SetPosition({width / 2 - 0.37f, -0.29f});
    // ShowBobbing() acts only on a change, so both must start hidden for the first Draw() to set
    // them moving.
    for (const char* part : {"Ready", "Stock"})
        _sign->NeedChild(part).SetActive(false);
    Draw();
    // Signs that came with the board take turns, so that no frame draws hundreds of them.
    constexpr double pause = 0.25;
    constexpr unsigned turns = 16;
    // Item 21 has turn 5 of 16 and starts about 0.078 seconds later than item 16, then keeps that
    // distance.
    const GameSeconds turn{pause * double(unsigned(_item) % turns) / turns};
    Life() += Service<Scheduler>().After(
        turn, [this] { Life() += Service<Scheduler>().Every(GameSeconds{pause}, [this] { Draw(); }); });
}

// Only the two bobbing parts take taps. They are switched as a whole, not by their canvas, so this
// asks IsActive() rather than IsSelfActive().
bool ItemSign::AsksForTap(Vec2 place) const {
    return std::ranges::any_of(std::initializer_list<const char*>{"Ready", "Stock"}, [&](const char* part) {
        Object& canvas = _sign->NeedChild(part).NeedChild("Canvas");
        return canvas.IsActive() && Area::Of(canvas).Outer().Contains(place);
    });
}

void ItemSign::Draw() {
    const BoardItem* item = _world.board.Find(_item);
    if (item && (!_world.board.IsAwake(*item) || item->User == ItemUser::Hand)) item = nullptr;
    const auto toReward = item ? _world.items.SecondsToReward(_item) : std::nullopt;
    // Without an item `toReward` is empty and not equal to 0, so `item` isn't touched. This part
    // stays visible from afar, unlike stock and timer, since it has no number to read.
    ShowBobbing(_sign->NeedChild("Ready"), 0.1f, toReward == 0 && item->Data->DropRewardCooldown.Max > 0);
    DrawStock(IsReadable() ? item : nullptr);
    Object& timer = _sign->NeedChild("Timer");
    const auto seconds = item && IsReadable() ? SecondsToShow(*item) : std::nullopt;
    timer.SetActive(seconds.has_value());
    if (!seconds) return;
    SetText(timer, "Text", TimeUtil::Format(double(*seconds)));
}

// No item, or a reward that isn't ready, counts as a stock of 0 and hides the sign. Coming back
// from afar is a change from 0 as well, so the sign swings again.
void ItemSign::DrawStock(const BoardItem* item) {
    const RewardData* reward = item ? item->Data->GetInternalSpawnReward() : nullptr;
    const int stock = reward && ItemStores::IsFilmReady(*reward) ? _world.stores.StockOf(_item) : 0;
    if (std::exchange(_stock, stock) == stock) return;
    Object& sign = _sign->NeedChild("Stock");
    // Completed rather than just stopped, so that the scale is back to normal before the next
    // punch.
    _swing.Kill(Completing::Yes); // by itself: the sign goes on bobbing
    const Sprite* goods = item ? GoodsOf(*item->Data) : nullptr;
    ShowBobbing(sign, 0.04f, stock > 0 && goods);
    // Past this point `goods` can't be null, for the sign is shown only with a picture.
    if (!sign.IsSelfActive()) return;
    sign.Child("Canvas/Picture")->Need<Image>().SetSprite(goods);
    SetText(sign, "Canvas/Text", std::to_string(stock));
    _swing = Tween::PunchScale(sign, {0.2f, 0.2f}, 0.4f, 3);
}

// Until the nearest thing that it tells of.
std::optional<std::int64_t> ItemSign::SecondsToShow(const BoardItem& item) const {
    std::optional<std::int64_t> nearest;
    const auto consider = [&](bool isVisible, std::optional<std::int64_t> seconds) {
        // Moments that have passed don't count: with 90 seconds to the reward and 40 to the fading
        // it shows 40, but 90 once the fading is due. If nothing is left, the timer is hidden.
        if (isVisible && seconds && *seconds > 0 && (!nearest || *seconds < *nearest)) nearest = seconds;
    };
    const auto until = [&](ItemClock clock) -> std::optional<std::int64_t> {
        const auto moment = _world.timers.MomentOf(_item, clock);
        return moment ? std::optional(*moment - NowSeconds()) : std::nullopt;
    };
    consider(item.Data->DropRewardCooldownVisible, _world.items.SecondsToReward(_item));
    consider(item.Data->FadeTimerVisible, until(ItemClock::Fade));
    if (const ItemStoreSettings* store = ItemStores::SettingsOf(item)) {
        const auto& held = item.State->ItemStore;
        // A full store isn't refilling, so its clock would mislead.
        const bool hasSpace = held && held->HasSpace();
        consider(store->InternalSpawnTimerVisible && hasSpace, until(ItemClock::Refill));
        consider(store->SpawnTimerVisible, until(ItemClock::Throw));
    }
    return nearest;
}

// With 3 left of 4 the bar stands at 0.75. A `max` of 0 hides it before the division.
void ItemSign::ShowHealth(int left, int max) {
    constexpr double shown = 4; // seconds after the last hit
    Object& life = _sign->NeedChild("Life");
    life.SetActive(left > 0 && max > 0);
    if (!life.IsSelfActive()) return;
    life.NeedChild("Bar").Need<ProgressBar>().SetValue(float(left) / float(max));
    // The sign may be gone when the time is up, so the Ref is asked before the part is touched.
    _healing = Service<Scheduler>().After(GameSeconds{shown}, [&life, life2 = Ref<Object>(life)] {
        if (life2) life.SetActive(false);
    });
}

} // namespace Purrfold
