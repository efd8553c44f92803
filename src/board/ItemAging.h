// What time does to items: some fade and leave something behind, others are forgotten by the cats until they
// become urgent.
#pragma once

#include "board/BoardItem.h"
#include "engine/base/Connection.h"

namespace Purrfold {

class World;
enum class Awakening;

class ItemAging {
public:
    explicit ItemAging(World& world);

    void RememberAgain(const BoardItem& item); // a cat has been there

private:
    void Start(const BoardItem& item, Awakening awakening);
    void Fade(ItemId item);
    void WaitToBeCollected(ItemId item);

    World& _world;
    Connection _awakening, _removing;
};

} // namespace Purrfold
