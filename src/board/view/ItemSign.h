// Above an item: a gift when a tap gives one, the goods that it has in stock, or the time until something
// happens to it; and its health for a while after it was hit.
#pragma once

#include "board/BoardItem.h"
#include "engine/base/Math.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

#include <optional>

namespace Purrfold {

class World;

class ItemSign final : public Component {
public:
    // Whether there is ever something to show.
    static bool IsNeededFor(const BoardItem& item);

    ItemSign(World& world, ItemId item)
        : _world(world)
        , _item(item) {}

    void ShowHealth(int left, int max);
    // Whether it shows here what a tap would give.
    bool AsksForTap(Vec2 place) const;
    void OnCreated() override;

private:
    void Draw();
    void DrawStock(const BoardItem* item);
    std::optional<std::int64_t> SecondsToShow(const BoardItem& item) const;

    World& _world;
    ItemId _item;
    Object* _sign = nullptr;
    int _stock = -1;
    Tween _swing;
    Connection _healing;
};

} // namespace Purrfold
