// Bought cats come out of a portal, one after another, once no window hides it.
#pragma once

#include "engine/scene/Component.h"

#include <vector>

namespace Purrfold {

class BoardView;
class Cat;
class WorldAgents;

class Arrivals final : public Component {
public:
    Arrivals(BoardView& board, WorldAgents& agents)
        : _board(board)
        , _agents(agents) {}
    void OnUpdate() override;

private:
    std::vector<std::int64_t> TakeCats();
    void OpenPortal(std::vector<std::int64_t> cats);
    void StepOut(std::int64_t cat);

    BoardView& _board;
    WorldAgents& _agents;
    Ref<Object> _portal;
};

} // namespace Purrfold
