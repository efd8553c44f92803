/*
 * Moves a cat about the meadow: a click on the ground becomes a world position, the cat walks
 * there at a steady pace and then idles again.
 */
#include "app/workshop/MeadowCat.h"

#include "engine/base/Random.h"
#include "engine/draw/WorldCamera.h"
#include "engine/input/Pointers.h"
#include "engine/scene/Scene.h"
#include "framework/scene/AnimConstants.h"

namespace Purrfold {

void MeadowCat::OnStarted() {
    _figure = &Need<SkeletonView>();
    Rest();
}

void MeadowCat::WalkTo(Vec2 place) {
    constexpr float unitsPerSecond = 2.2f;
    // A click during a walk replaces it; otherwise two tweens would pull at one cat.
    _walk.Kill();
    _figure->SetFlip(place.x < Owner().Position().x);
    _figure->player.Play("walk");
    // Time is distance by speed: 4.4 units take 2 seconds.
    _walk = Tween::Move(Owner(), place, Distance(Owner().Position(), place) / unitsPerSecond)
                .With(Ease::Linear)
                .OnComplete([this] { Rest(); });
}

void MeadowCat::Rest() {
    _figure->player.Play(Service<Random>().Range(0, 2) ? AnimConstants::CAT_STAY : AnimConstants::CAT_STAY2);
}

// What stands lower on the meadow is nearer.
void MeadowCat::OnUpdate() {
    // At y 0.4 the order is 0, at -1.6 it is 200.
    _figure->SetSortingOrder(int((0.4f - Owner().Position().y) * 100));
}

void MeadowGround::OnStarted() {
    Life() += Service<Pointers>().AddPicker(*this);
}

void MeadowGround::OnPointerClick(const Touch& touch) {
    const WorldCamera* camera = OwnScene().FindComponent<WorldCamera>();
    if (_cat && camera) _cat->WalkTo(camera->ScreenToWorld(touch.position));
}

} // namespace Purrfold
