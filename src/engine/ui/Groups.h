// Parts that change everything below them.
#pragma once

#include "engine/ui/UiPart.h"

namespace Purrfold {

// Fades its object with all children, and takes touches away from them.
class AlphaGroup : public UiPart {
public:
    void SetAlpha(float alpha) { _alpha = alpha; }
    float Alpha() const { return _alpha; }
    // Not interactable: buttons and the like show up as usual but do nothing.
    void SetInteractable(bool interactable) { _interactable = interactable; }
    bool IsInteractable() const { return _interactable; }
    // Without: touches go through to what lies behind.
    void SetBlocksTouches(bool blocks) { _blocksTouches = blocks; }

    // Whether all groups around this object let it be used.
    static bool AllowsUse(const Object& object);

    void Enter(Brush& brush) override { brush.tint.a *= std::clamp(_alpha, 0.f, 1.f); }
    bool LetsTouchIn(Vec2, const Transform&) const override { return _blocksTouches; }

private:
    float _alpha = 1;
    bool _interactable = true, _blocksTouches = true;
};

// Nothing below shows, or is touched, outside its area.
class ClipMask : public UiPart {
public:
    void Enter(Brush& brush) override;
    void Leave(Brush& brush) override;
    bool LetsTouchIn(Vec2 framePoint, const Transform& toFrame) const override;
};

} // namespace Purrfold
