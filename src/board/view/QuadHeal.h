// Makes an item a healing one: a tap wakes the land along its edges and uses it up. On dead land it waits for
// a neighbour to come to life, and then wakes its own.
#pragma once

#include "board/BoardEvents.h"
#include "engine/input/Touch.h"

namespace Purrfold {

class World;
struct BoardItem;

class QuadHeal final : public Component, public IPointerClick {
public:
    void Init(World& world, const BoardItem& item);
    void OnPointerClick(const Touch& touch) override;

private:
    void WakeWithNeighbours(const BoardEvents& events);

    World* _world = nullptr;
    ItemId _item = ItemId::None;
    Connection _waiting;
};

} // namespace Purrfold
