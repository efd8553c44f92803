/*
 * Draws one bubble with the pictures of what it holds and passes taps and drags on it to the
 * world's bubbles. Show binds the world and the id and must come first, since the other methods
 * reach the model through them. The resting place belongs to the model in saved coordinates: a
 * drag writes it on release, and KeepOff writes it before the view glides there. Tweens move the
 * object itself, while sway and wobble exist only in Paint.
 */
#include "board/view/BubbleView.h"

#include "board/World.h"
#include "board/view/BoardEffects.h"
#include "board/view/BoardSpace.h"
#include "board/view/ItemView.h"
#include "data/catalogue/ItemLoader.h"
#include "engine/draw/Painter.h"
#include "engine/draw/WorldCamera.h"
#include "engine/motion/Tween.h"
#include "engine/sound/Sounds.h"
#include "engine/time/Clocks.h"

namespace Purrfold {

void BubbleView::Show(World& world, BubbleId bubble) {
    _world = &world;
    _bubble = bubble;
    // Shifts the clock by 0 to 6 seconds, so that neighbours do not sway in step; bubble 9 starts
    // at 2.
    _start = float(unsigned(bubble) % 7);
    const BubbleState& state = *world.bubbles.Find(bubble);
    Owner().SetPosition(FromSaved(state.X, state.Y));
    SetSorting(SortingLayer("Bubbles"), int(bubble));
    _tint = state.BubbleColor == BubbleColor::PINK ? Color::FromBytes(255, 190, 225) : Color{};
    RefreshItems();
}

void BubbleView::RefreshItems() {
    _pictures.clear();
    const BubbleState* state = _world->bubbles.Find(_bubble);
    if (!state) return;
    for (const BubbleItemData& item : state->Items) {
        const ItemData* data = ItemLoader::Instance().Get(item.Name);
        if (!data) continue;
        const Sprite& sprite = Service<Sprites>().Get(data->Image ? data->Image.Name() : data->Name);
        // Compares addresses, so different items that share one sprite also appear once.
        if (std::ranges::any_of(_pictures, [&](const Picture& p) { return p.sprite == &sprite; })) continue;
        // The item's own factor is held between 0.5 and 1.2, so a BubbleScale of 2 counts as 1.2.
        _pictures.push_back({&sprite, ScaleToFit(sprite, 0.62f) * std::clamp(data->BubbleScale, 0.5f, 1.2f)});
    }
}

// The goal is the position Show has set, so Show has to run before this.
void BubbleView::FloatFrom(Vec2 place) {
    const Vec2 to = Owner().Position();
    Owner().SetPosition(place);
    Owner().SetScale(0.1f);
    Tween::Move(Owner(), to, 1).With(Ease::SmoothStep);
    Tween::Scale(Owner(), 1, 0.6f).With(Ease::OutBack);
}

void BubbleView::Pop() {
    Service<Tweens>().Kill(Owner());
    SetEnabled(false);
    Owner().Destroy();
}

void BubbleView::Refuse() {
    _refusal.Kill(Completing::Yes); // back at its own place
    _refusal = Tween::PunchPosition(Owner(), {0.12f, 0}, 0.4f);
}

void BubbleView::KeepOff(Vec2 from, Vec2 to) {
    // Clear exceeds near by 0.3, so a bubble that has moved aside is not at once too near again.
    constexpr float near = Radius + 0.35f, clear = Radius + 0.65f;
    const BubbleState* state = _world->bubbles.Find(_bubble);
    if (!state || _isHeld) return;
    const Vec2 place = FromSaved(state->X, state->Y), way = to - from;
    const float length = Distance(from, to);
    // Projects the bubble onto the way. From {0, 0} to {4, 0} with the bubble at {1, 0.5} this
    // gives 4 / 16 = 0.25, so the nearest point is {1, 0} and the bubble goes to {1, 1.23}. Equal
    // ends give 0, which leaves the single point.
    const float along =
        length > 0 ? ((place.x - from.x) * way.x + (place.y - from.y) * way.y) / (length * length) : 0;
    const Vec2 hidden = from + way * std::clamp(along, 0.f, 1.f);
    const float distance = Distance(place, hidden);
    if (distance >= near) return;
    constexpr float tooNear = 0.05f; // to tell a side
    // Right on the way there is no direction to flee in, so it goes at a right angle to the way,
    // or straight up from a single point.
    const Vec2 aside = distance > tooNear ? (place - hidden) / distance
                       : length > 0       ? Vec2{-way.y, way.x} / length
                                          : Vec2{0, 1};
    const Vec2 free = hidden + aside * clear, saved = ToSaved(free);
    _world->bubbles.Drag(_bubble, saved.x, saved.y);
    Service<Tweens>().Kill(Owner());
    // The killed tween may have been the growing one of FloatFrom, which would leave the bubble
    // small.
    Owner().SetScale(1);
    Tween::Move(Owner(), free, 0.5f).With(Ease::SmoothStep);
}

void BubbleView::OnPointerClick(const Touch&) {
    _world->bubbles.Tap(_bubble); // may be the end of this one
}

void BubbleView::OnBeginDrag(const Touch& touch) {
    Service<Tweens>().Kill(Owner());
    Owner().SetScale(1);
    _isHeld = true;
    // Keeps the bubble from jumping its middle under the finger.
    _grip = Owner().Position() - Service<WorldView>().MainCamera()->ScreenToWorld(touch.position);
    ShowTrail();
    Service<Sounds>().Play("pick", {.volume = 0.5f, .minPitch = 1.2f, .maxPitch = 1.3f});
}
void BubbleView::ShowTrail() {
    if (!HasRichEffects()) return;
    if (_trail) return _trail->StartEmitting();
    _trail = &Owner().AddChild("Trail").Add<ParticleView>("bubble_trail");
    _trail->SetSorting(SortingLayer("Bubbles"), int(_bubble));
}

void BubbleView::OnDrag(const Touch& touch) {
    // Moves only the view; the model learns the place in OnEndDrag.
    Owner().SetPosition(Service<WorldView>().MainCamera()->ScreenToWorld(touch.position) + _grip);
}
void BubbleView::OnEndDrag(const Touch&) {
    _isHeld = false;
    if (_trail) _trail->StopEmitting();
    const Vec2 saved = ToSaved(Owner().Position());
    _world->bubbles.Drag(_bubble, saved.x, saved.y);
}

void BubbleView::Paint(Painter& painter, const Transform& toFrame, float alpha) {
    // It sways and wobbles by the clock alone, so a resting bubble costs nothing else.
    const float time = float(Service<Clocks>().Game().value) + _start;
    // With rich effects it sways between 0 and 0.22 once in eight seconds; held or plain, it rests
    // at 0.1.
    const float sway = _isHeld || !HasRichEffects() ? 0.1f : 0.11f + 0.11f * std::sin(time * Pi / 4);
    const float wobble = 0.025f * std::sin(time * 2.3f);
    painter.Draw(Service<Sprites>().Get("shadow"), toFrame * Transform::Make({0, -0.62f}, 0, {0.7f, 0.6f}),
                 Color{1, 1, 1, alpha * 0.55f});
    const Transform middle = toFrame * Transform::Make({0, sway}, 0, {1, 1});
    if (!_pictures.empty()) {
        // Three seconds each; a new one springs in.
        const bool takesTurns = _pictures.size() > 1 && HasRichEffects();
        // At time 7.5 with two pictures the turn is 2.5: index 2 % 2 = 0, at an age of 1.5 seconds
        // and long since full size.
        const float turn = takesTurns ? time / 3 : 0;
        const Picture& picture = _pictures[std::size_t(turn) % _pictures.size()];
        const float age = (turn - std::floor(turn)) * 3;
        const float size = takesTurns ? Eased(Ease::OutBack, std::min(1.f, age / 0.35f)) : 1;
        painter.Draw(*picture.sprite,
                     middle *
                         Transform::Make({}, 4 * std::sin(time * 1.1f), Vec2{1, 1} * (picture.scale * size)),
                     Color{1, 1, 1, alpha});
    }
    // Drawn last, so that the film lies over the picture; it widens as much as it flattens.
    painter.Draw(Service<Sprites>().Get("bubble"),
                 middle * Transform::Make({}, 0, Vec2{1 + wobble, 1 - wobble} * (Radius * 2 / 1.15f)),
                 _tint.WithAlpha(alpha));
}

} // namespace Purrfold
