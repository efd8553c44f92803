/*
 * Reads a list of items with their counts and, at each click, creates that many bubbles on the
 * board in play.
 */
#include "screens/items/GiveBubbleReward.h"

#include "board/World.h"
#include "data/catalogue/ItemLoader.h"
#include "data/formats/CellParsers.h"

namespace Purrfold {

void BubbleReward::Spawn() const {
    World* world = World::Find();
    if (!world) return;
    const Board::Act act(world->board);
    for (const auto& [item, count] : items) {
        if (!ItemLoader::Instance().Get(item)) {
            LogError("[BubbleReward] there is no item " + item);
            continue;
        }
        for (int i = 0; i < count; ++i)
            world->bubbles.CreateAtInitialPosition({{item}});
    }
}

void GiveBubbleReward::SetItems(std::string_view items) {
    std::string lines(items);
    // The parser gets one pair on each line: "yarn_3:2 sun_1:1" becomes two lines.
    std::ranges::replace(lines, ' ', '\n');
    _reward.items = StringParser::ParseStringToInt(lines, 1);
}

} // namespace Purrfold
