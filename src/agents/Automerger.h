// A helper: it finds three alike, walks there and merges them.
#pragma once

#include "agents/Agent.h"
#include "data/settings/AutomergerSettings.h"

namespace Purrfold {

class Automerger final : public Agent {
public:
    Automerger(WorldAgents& agents, std::shared_ptr<AutomergerState> state, const BehaviorGraph& graph)
        : Agent(agents, state->Position, graph)
        , state(std::move(state)) {}

    const std::shared_ptr<AutomergerState> state;
    std::vector<CellCoords> highlighted; // cells that it is about to merge

    std::int64_t Id() const override { return state->ID; }
    float WalkingSpeed() const override { return state->GetLevelData()->MoveSpeed; }
};

} // namespace Purrfold
