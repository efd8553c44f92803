// A cat that idles, and walks to where the ground is clicked.
#pragma once

#include "engine/draw/SkeletonView.h"
#include "engine/input/Touch.h"
#include "engine/motion/Tween.h"

namespace Purrfold {

class MeadowCat final : public Component {
public:
    void OnStarted() override;
    void OnUpdate() override;
    void WalkTo(Vec2 place);

private:
    void Rest();

    SkeletonView* _figure = nullptr;
    Tween _walk;
};

// The ground that hears the clicks.
class MeadowGround final : public Component, public IPointerClick, public WorldPicker {
public:
    void SetCat(MeadowCat& cat) { _cat = cat; }
    void OnStarted() override;
    void OnPointerClick(const Touch& touch) override;
    Object* PickObject(Vec2) override { return &Owner(); }

private:
    Ref<MeadowCat> _cat;
};

} // namespace Purrfold
