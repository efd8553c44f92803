// A cat on the board.
#pragma once

#include "agents/Agent.h"
#include "data/catalogue/CatData.h"

#include <optional>

namespace Purrfold {

class Cat final : public Agent {
public:
    Cat(WorldAgents& home, std::shared_ptr<CatState> saved, const BehaviorGraph& graph)
        : Agent(home, saved->Position, graph)
        , state(std::move(saved))
        , data(*state->GetProto()) {}

    const std::shared_ptr<CatState> state;
    const CatData& data;
    bool isNew = false;       // it has not worked yet; the player wants to see it
    std::optional<Vec2> held; // where the player's finger carries it

    std::int64_t Id() const override { return state->ID; }
    float WalkingSpeed() const override { return state->HasItem() ? data.CarrySpeed : data.MoveSpeed; }
    float AttackStopDistance() const override {
        constexpr float BASE_DISTANCE = 50;
        return data.AttackDistanceRange.Max * BASE_DISTANCE;
    }

    // A shot on its way, for the view.
    Signal<Vec2 /*target*/, float /*seconds*/> Shot;
};

} // namespace Purrfold
