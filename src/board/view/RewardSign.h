// Above an item that gives something again and again: a gift when it is ready, else the time until then.
#pragma once

#include "board/BoardItem.h"
#include "engine/scene/Component.h"

namespace Purrfold {

class World;

class RewardSign final : public Component {
public:
    RewardSign(World& world, ItemId item)
        : _world(world)
        , _item(item) {}

    void OnCreated() override;

private:
    void Draw();

    World& _world;
    ItemId _item;
    Object* _sign = nullptr;
};

} // namespace Purrfold
