// Flying particles in the interface, from the middle of the object's own place.
#pragma once

#include "engine/draw/ParticleView.h"
#include "engine/ui/UiPart.h"

#include <string>

namespace Purrfold {

class Effect final : public UiPart {
public:
    void SetEffect(const std::string& name); // a file in content/Effects
    // Start, stop, colours: as in the world.
    ParticleView& Particles();

    void Paint(Brush& brush, const Transform& toFrame) override;

private:
    // Moves like any other, but the interface paints it instead of the world.
    struct Inside final : ParticleView {
        void OnEnabled() override {}
        void OnDisabled() override {}
        using ParticleView::Paint;
    };
    Inside* _particles = nullptr;
};

} // namespace Purrfold
