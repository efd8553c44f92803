/*
 * Flies a gift across the board until it is caught or reaches a goal out of sight. Show picks the
 * way and builds the picture, and OnUpdate moves the object along and tells the model when the
 * gift is gone. Holding it only pauses the flight: after a drag it goes on from the new place to
 * the same goal.
 */
#include "board/view/GiftView.h"

#include "board/World.h"
#include "board/rewards/CounterLists.h"
#include "board/view/BoardSpace.h"
#include "board/view/ItemView.h"
#include "data/catalogue/ItemData.h"
#include "engine/base/Random.h"
#include "engine/draw/SkeletonView.h"
#include "engine/draw/WorldCamera.h"
#include "engine/files/Resources.h"
#include "engine/motion/Tween.h"
#include "engine/sound/Sounds.h"
#include "engine/time/Clocks.h"

namespace Purrfold {

void GiftView::Show(World& world, GiftId id) {
    _world = &world;
    _gift = id;
    // The gift must be known to the model, as the result isn't tested. The object needs its name
    // by now, since the tap counter is made from it.
    const FlyingGifts::Gift& gift = *world.gifts.Find(id);
    _tapCounter = gift.Item->Name + "_" + Owner().name;
    _speed = float(gift.Speed) / 100;
    _wiggles = gift.Wiggles;
    Random random;
    const Rect seen = Service<WorldView>().MainCamera()->VisibleArea();
    // A gift without a cell to come from starts 0.8 left of the visible area, in its upper half.
    Owner().SetPosition(gift.From ? PlaceOf(*gift.From)
                                  : Vec2{seen.x - 0.8f, seen.y + seen.height * random.Range(0.55f, 0.85f)});
    // Across what the player sees, and away; never twice the same way.
    const Vec2 scatter{random.Range(-1.f, 1.f), random.Range(-1.f, 1.f)};
    const Vec2 start = Owner().Position();
    Vec2 way = seen.Center() + scatter - start;
    // Too short a way has no clear direction and would make the division below blow up, so the
    // gift flies to the right.
    if (way.Length() < 0.1f) way = {1, 0};
    // Even one that takes off in the middle flies until it is out of sight.
    _goal = start + way * std::max(3.f, seen.width / way.Length());
    auto& shadow = Owner().AddChild("Shadow").Add<SpriteView>("shadow");
    shadow.Owner().SetPosition({0, -0.75f});
    shadow.SetAlpha(0.5f);
    shadow.SetSorting(SortingLayer("Bubbles"), -2);
    _picture = &Owner().AddChild("Picture");
    const int order = 40'000 + int(id);
    // Those that have wings use them.
    if (Service<Resources>().Find("Skeletons/" + gift.Item->Name, "json")) {
        auto& figure = _picture->Add<SkeletonView>(gift.Item->Name);
        figure.player.Play("fly");
        figure.SetFlip(_goal.x < start.x);
        figure.SetSorting(SortingLayer("Bubbles"), order);
    } else {
        auto& picture =
            _picture->Add<SpriteView>(gift.Item->Image ? gift.Item->Image.Name() : gift.Item->Name);
        picture.SetSorting(SortingLayer("Bubbles"), order);
        _picture->SetScale(ScaleToFit(*picture.Shown(), 0.95f));
    }
    Service<Sounds>().Play("pick", {.volume = 0.35f, .minPitch = 1.5f, .maxPitch = 1.7f});
}

void GiftView::OnUpdate() {
    const float delta = Service<Clocks>().GameDelta();
    _time += delta;
    if (_wiggles) _picture->SetRotation(14 * std::sin(_time * 1.3f));
    // Swaying moves only the picture. The object itself keeps the straight path, which the next
    // step is measured from.
    _picture->SetPosition({0, 0.12f * std::sin(_time * 2.6f)});
    if (_isHeld) return;
    const Vec2 at = Owner().Position(), way = _goal - at;
    const float far = way.Length(), step = _speed * delta;
    // The last step is never taken in full: a gift this close counts as arrived. That also keeps
    // far above zero in the division.
    if (far > step) return Owner().SetPosition(at + way * (step / far));
    _world->gifts.FlyAway(_gift);
    Owner().Destroy();
}

void GiftView::OnPointerClick(const Touch&) {
    Counters::Increment(_tapCounter, 1);
    // Only a lack of room is answered here, with a shake; the gift then flies on.
    if (_world->gifts.Catch(_gift, CellAt(Owner().Position())) == Refusal::NoRoom)
        Tween::PunchPosition(*_picture, {0.12f, 0}, 0.4f);
}
void GiftView::OnBeginDrag(const Touch& touch) {
    _isHeld = true;
    auto& frame = Owner().AddChild("Frame").Add<SpriteView>("cell_target");
    frame.SetSorting(SortingLayer("Bubbles"), -1);
    frame.Owner().SetScale(ScaleToFit(*frame.Shown(), 1.15f));
    _frame = frame.Owner();
    _grip = Owner().Position() - Service<WorldView>().MainCamera()->ScreenToWorld(touch.position);
}
void GiftView::OnDrag(const Touch& touch) {
    Owner().SetPosition(Service<WorldView>().MainCamera()->ScreenToWorld(touch.position) + _grip);
}

void GiftView::OnEndDrag(const Touch&) {
    _isHeld = false;
    if (_frame) _frame->Destroy();
}

void GiftView::Vanish() {
    // Switched off first, so that the flight doesn't go on while the object shrinks.
    SetEnabled(false);
    Tween::Scale(Owner(), 0, 0.25f).With(Ease::InBack).OnComplete([&object = Owner()] { object.Destroy(); });
}

} // namespace Purrfold
