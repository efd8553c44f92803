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
        std::vector<SkeletonPlayer*> players;
        Collect(Owner(), players);
        for (std::size_t i = 0; i < players.size(); ++i) {
            SkeletonPlayer& player = *players[i];
            const float phase = float(i) / float(players.size());
            const float length = player.Data()->FindClip(player.Playing())->length;
            player.SetTime((clockwise ? 1 - phase : phase) * length + rotationShift);
        }
    }

private:
    static void Collect(const Object& object, std::vector<SkeletonPlayer*>& players) {
        if (auto* figure = object.Find<Figure>(); figure && !figure->player.Playing().empty())
            players.push_back(&figure->player);
        for (const Object* child : object.Children())
            Collect(*child, players);
    }
};

} // namespace Purrfold
