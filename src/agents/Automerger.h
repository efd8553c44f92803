// A helper: it finds three alike, walks there and merges them.
#pragma once

#include "agents/Agent.h"
#include "data/settings/AutomergerSettings.h"
#include "state/entities/AutomergerState.h"

namespace Purrfold {

class Automerger final : public Agent {
public:
    Automerger(WorldAgents& home, std::shared_ptr<AutomergerState> saved, const BehaviorGraph& graph)
        : Agent(home, saved->Position, graph)
        , state(std::move(saved)) {}

    const std::shared_ptr<AutomergerState> state;
    const AutomergerLevelSettings* level = state->GetLevelData(); // that it was praised for
    std::vector<CellCoords> highlighted;                          // cells that it is about to merge

    std::int64_t Id() const override { return state->ID; }
    float WalkingSpeed() const override { return state->GetLevelData()->MoveSpeed; }
};

} // namespace Purrfold
