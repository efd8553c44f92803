/*
 * Puts the board's cats into the scene and lets a finger tap and carry them. CatsView::Show makes
 * a view for each saved cat that has a look, then follows the model's add and remove events. View
 * and model share one state object, so a drop writes the new place straight into it. SetState must
 * run before the other methods of a CatView that read the state.
 */
#include "board/view/CatsView.h"

#include "board/World.h"
#include "board/view/BoardSpace.h"
#include "engine/draw/ParticleView.h"
#include "engine/draw/SkeletonView.h"
#include "engine/draw/WorldCamera.h"
#include "engine/motion/Tween.h"
#include "engine/sound/Sounds.h"
#include "engine/templates/Templates.h"
#include "framework/scene/AnimConstants.h"

namespace Purrfold {

void CatView::SetState(std::shared_ptr<CatState> state) {
    _state = std::move(state);
    // The view hangs 0.35 below the saved place. OnEndDrag adds the same 0.35 before it saves, so
    // the two must change together.
    Owner().SetPosition(FromSaved(_state->Position.X, _state->Position.Y) - Vec2{0, 0.35f});
    Owner().SetScale(_size);
    auto& figure = Need<SkeletonView>();
    figure.player.SetTime(float(_state->ID % 31) / 10); // a crowd doesn't breathe as one
    figure.SetFlip(_state->ID % 2 == 1);
    Stand();
}

void CatView::Stand() {
    const CellCoords cell = CellAt(Owner().Position());
    Need<SkeletonView>().SetSorting(SortingLayer("ItemsClouds"), ItemOrder(cell) + 100);
}

void CatView::Appear() {
    Owner().SetScale(0);
    Tween::Scale(Owner(), _size, 0.45f).With(Ease::OutBack);
    Purr();
}

void CatView::Purr() {
    constexpr const char* voices[]{"meow_1", "meow_2", "meow_3"};
    Service<Sounds>().Play(voices[_state->ID % 3], {.volume = 0.7f, .minPitch = 0.95f, .maxPitch = 1.1f});
    Object& hearts = Owner().AddChild("Hearts");
    hearts.SetPosition({0, 1});
    auto& view = hearts.Add<ParticleView>("hearts");
    view.SetSorting(SortingLayer("ItemsDrag"), 50);
    view.DestroyWhenOver();
}

// Tests a circle around the cat's middle: at size 1 its centre is 0.5 above the position and its
// radius is 0.5.
bool CatView::IsAt(Vec2 place) const {
    return Distance(Owner().Position() + Vec2{0, 0.5f * _size}, place) < 0.5f * _size;
}

void CatView::OnPointerClick(const Touch&) {
    Purr();
    Tween::PunchScale(Owner(), {0.08f, -0.08f}, 0.5f, 4);
}
void CatView::OnBeginDrag(const Touch& touch) {
    // A tween that still runs is brought to its end, or the cat would be carried at a scale
    // halfway.
    Service<Tweens>().Kill(Owner(), Completing::Yes);
    _grip = Owner().Position() - Service<WorldView>().MainCamera()->ScreenToWorld(touch.position);
    auto& figure = Need<SkeletonView>();
    figure.SetSortingLayer(SortingLayer("ItemsDrag"));
    figure.player.Play(AnimConstants::CAT_DRAG);
    Service<Sounds>().Play("pick", {.volume = 0.6f});
}
void CatView::OnDrag(const Touch& touch) {
    Owner().SetPosition(Service<WorldView>().MainCamera()->ScreenToWorld(touch.position) + _grip +
                        Vec2{0, 0.12f});
    if (std::abs(touch.moved.x) > 3) Need<SkeletonView>().SetFlip(touch.moved.x < 0);
}
void CatView::OnEndDrag(const Touch&) {
    const Vec2 saved = ToSaved(Owner().Position() + Vec2{0, 0.35f});
    _state->Position = {saved.x, saved.y, 0};
    Need<SkeletonView>().player.Play("idle");
    // Takes the cat out of the drag layer and sorts it by its new cell, so it has to follow the
    // last move.
    Stand();
    Tween::PunchScale(Owner(), {0.1f, -0.12f}, 0.4f, 3);
    Service<Sounds>().Play("drop", {.volume = 0.5f});
}

void CatsView::Show(World& world) {
    auto& cats = world.levelState.Cats;
    for (const auto& [id, state] : cats)
        Add(state);
    Life() += cats.AddEvent.Connect([this](const auto&, const std::shared_ptr<CatState>& state) {
        if (CatView* cat = Add(state)) cat->Appear();
    });
    Life() += cats.RemoveEvent.Connect([this](const std::int64_t& id, const auto&) {
        const auto found = _cats.find(id);
        // A cat without a look never got into the map.
        if (found == _cats.end()) return;
        found->second->Owner().Destroy();
        _cats.erase(found);
    });
}

CatView* CatsView::Add(const std::shared_ptr<CatState>& state) {
    const std::string look = "Cats/" + state->Name;
    if (!Service<Templates>().Exists(look)) {
        LogError("[CatsView] no cat looks like " + state->Name);
        return nullptr;
    }
    // Cats that come to one place stand side by side.
    for (int turn = 0; At(FromSaved(state->Position.X, state->Position.Y)) && turn < 12; ++turn) {
        state->Position.X += 0.55f * std::cos(float(turn) * 2.4f);
        state->Position.Y += 0.4f * std::sin(float(turn) * 2.4f);
    }
    auto& cat = Service<Templates>().Make<CatView>(look, &Owner());
    cat.SetState(state);
    return _cats[state->ID] = &cat;
}

// Where cats overlap, the one with the lowest ID is found, as the map is sorted.
Object* CatsView::At(Vec2 place) const {
    for (const auto& [id, cat] : _cats)
        if (cat->IsAt(place)) return &cat->Owner();
    return nullptr;
}

} // namespace Purrfold
