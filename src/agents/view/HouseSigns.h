// Above each house: who sleeps in it, and how long the next one still dreams.
#pragma once

#include "board/BoardItem.h"
#include "engine/scene/Object.h"

#include <map>

namespace Purrfold {

class WorldAgents;

class HouseSigns final : public Component {
public:
    explicit HouseSigns(WorldAgents& agents)
        : _agents(agents) {}
    void OnCreated() override;

private:
    void Draw();

    WorldAgents& _agents;
    std::map<ItemId, Object*> _signs;
};

} // namespace Purrfold
