// Spreads the figures on and below its object evenly over their clip, so that the movement runs round them.
#pragma once

#include "engine/scene/Object.h"
#include "engine/ui/Figure.h"

#include <vector>

namespace Purrfold {

class LoadingCircles final : public Component {
public:
    bool clockwise = false;
    float rotationShift = 0; // seconds

    void OnEnabled() override {
        std::vector<Figure*> figures;
        Owner().CollectInChildren(figures);
        std::erase_if(figures, [](const Figure* figure) { return figure->player.Playing().empty(); });
        for (std::size_t i = 0; i < figures.size(); ++i) {
            SkeletonPlayer& player = figures[i]->player;
            const float phase = float(i) / float(figures.size());
            const float length = player.Data()->FindClip(player.Playing())->length;
            player.SetTime((clockwise ? 1 - phase : phase) * length + rotationShift);
        }
    }
};

} // namespace Purrfold
