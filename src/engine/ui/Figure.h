// A jointed figure in the interface.
#pragma once

#include "engine/draw/SkeletonPlayer.h"
#include "engine/ui/UiPart.h"

#include <string>

namespace Purrfold {

// As large as its own drawing, or fitted into the area.
class Figure final : public UiPart {
public:
    SkeletonPlayer player;
    void SetSkeleton(const std::string& name); // as Skeletons::Get knows it
    void SetClip(const std::string& clip) { player.Play(clip); }
    // Stands on the lower edge of the area and fills it. Off: a unit of the skeleton is a unit of the world.
    void SetFits(bool fits) { _fits = fits; }
    void SetFlip(bool looksLeft) { _looksLeft = looksLeft; }
    void SetTint(Color tint) { _tint = tint; }
    Color Tint() const { return _tint; }
    void SetAlpha(float alpha) { _tint.a = alpha; }

    void OnUpdate() override;
    void Paint(Brush& brush, const Transform& toFrame) override;

private:
    Color _tint{};
    Rect _rest; // of the pose that it was measured in: it doesn't breathe with the clip
    bool _fits = true, _looksLeft = false;
};

} // namespace Purrfold
