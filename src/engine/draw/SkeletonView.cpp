/*
 * Puts a skeleton's player into the world: updates advance it by the game clock, and painting and
 * measuring go through the object's transform. Side() is multiplied on the right, so the figure is
 * mirrored about its own root before it is placed.
 */
#include "engine/draw/SkeletonView.h"

#include "engine/base/GameContext.h"
#include "engine/scene/Object.h"
#include "engine/time/Clocks.h"

namespace Purrfold {

void SkeletonView::SetSkeleton(const std::string& name) {
    player.SetData(Service<Skeletons>().Get(name));
}

void SkeletonView::OnUpdate() {
    player.Advance(Service<Clocks>().GameDelta());
}

void SkeletonView::Paint(Painter& painter, const Transform& toFrame, float alpha) {
    // Out of sight nothing is posed. No clip reaches farther than this from its root.
    constexpr Rect reach{-2.5f, -2.5f, 5, 5};
    const Vec2 frame = painter.FrameSize();
    if (!BoundsOf(reach, toFrame).Overlaps({0, 0, frame.x, frame.y})) return;
    player.Paint(painter, toFrame * Side(), _tint.WithAlpha(_tint.a * alpha));
}

Rect SkeletonView::WorldBounds() const {
    return BoundsOf(player.Bounds(), Owner().WorldTransform() * Side());
}

Vec2 SkeletonView::BoneInWorld(std::string_view bone) const {
    const auto place = player.BoneAt(bone);
    // An unknown bone, or no skeleton, gives the root's place.
    return (Owner().WorldTransform() * Side()).Apply(place ? place->offset : Vec2{});
}

} // namespace Purrfold
