// Shows a jointed figure in the world.
#pragma once

#include "engine/draw/SkeletonPlayer.h"
#include "engine/draw/WorldView.h"

namespace Purrfold {

class SkeletonView : public Drawable {
public:
    SkeletonView() = default;
    explicit SkeletonView(const std::string& skeleton) { SetSkeleton(skeleton); }

    SkeletonPlayer player;
    void SetSkeleton(const std::string& name); // as Skeletons::Get knows it

    void SetTint(Color tint) { _tint = tint; }
    void SetAlpha(float alpha) { _tint.a = alpha; }
    void SetFlip(bool looksLeft) { _looksLeft = looksLeft; }
    bool IsFlipped() const { return _looksLeft; }

    Rect WorldBounds() const;
    // Where a bone is in the world: for what the figure carries.
    Vec2 BoneInWorld(std::string_view bone) const;

    void OnUpdate() override;

protected:
    void Paint(Painter& painter, const Transform& toFrame, float alpha) override;

private:
    Transform Side() const { return {_looksLeft ? -1.f : 1.f, 0, 0, 1, {}}; }

    Color _tint;
    bool _looksLeft = false;
};

} // namespace Purrfold
