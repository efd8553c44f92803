// A control that hands out presents when it is clicked, each in a bubble of its own:
//
//     <GiveBubbleReward items="yarn_3:2 sun_1:1"/>
#pragma once

#include "engine/input/Touch.h"
#include "engine/scene/Component.h"

#include <map>
#include <string>

namespace Purrfold {

struct BubbleReward {
    std::map<std::string, int> items; // how many bubbles of each

    void Spawn() const; // onto the board in play; without one nothing happens
};

class GiveBubbleReward final : public Component, public IPointerClick {
public:
    void SetItems(std::string_view items);
    void GiveReward() const { _reward.Spawn(); }
    void OnPointerClick(const Touch&) override { GiveReward(); }

private:
    BubbleReward _reward;
};

} // namespace Purrfold
