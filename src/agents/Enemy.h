// A slime, mouse or raven that spoils the board: it kills land and breaks things until cats chase it off. In
// the camp it only strolls about.
#pragma once

#include "agents/FiniteMachine.h"
#include "agents/Unit.h"
#include "board/BoardItem.h"
#include "engine/base/Signal.h"
#include "state/entities/EnemyState.h"

#include <optional>

namespace Purrfold {

class WorldAgents;

class Enemy final : public Unit {
public:
    Enemy(WorldAgents& agents, std::shared_ptr<EnemyState> state);
    ~Enemy() override { ReleaseTargetItem(); }

    const std::shared_ptr<EnemyState> state;
    const EnemyData& data;

    std::int64_t Id() const { return state->ID; }
    bool IsDead() const { return state->HealthPower <= 0; }
    void Live(float seconds);
    // The blow shows after the delay. False when it was the last one.
    bool TakeDamage(int damage, float delay);

    ItemId TargetItem() const { return _targetItem; }
    const std::optional<CellCoords>& TargetField() const { return _targetField; }
    // The name of what it is after, or broke last; it thinks of it until it turns to the land again.
    const std::string& Desire() const { return _desire; }

    Signal<int /*lives left*/> Hurt; // the blow arrives
    Signal<ItemId> Bites;

private:
    // What it looks for
    bool SearchTarget();
    bool WalkAtRandom();
    bool MoveToField(CellCoords cell);
    void Walk(float seconds);
    // What it does there
    bool AttackTarget();
    bool StartItemAttack();
    bool StartFieldAttack();
    void BeginAttack(float seconds);
    void HitItem();
    void KillField();
    bool HaveAttackTarget() const { return _targetItem != ItemId::None || _targetField; }
    void SetTargetEmpty();
    void ReleaseTargetItem();
    bool IsKillable(CellCoords cell) const;
    bool HasTargetItemMoved(CellCoords from) const;

    WorldAgents& _agents;
    FiniteMachine _machine;
    ItemId _targetItem = ItemId::None;
    std::optional<CellCoords> _targetField;
    std::string _desire;

    struct Way {
        CellCoords cell;
        ItemId item; // that lay there when it set out
    };
    std::optional<Way> _way;
    float _attackSeconds = 0, _attackElapsed = -1; // below 0: no attack
    float _untilFirstStep = 1.5f;
    struct Blow {
        float delay;
        int livesLeft;
    };
    std::vector<Blow> _blows;
    std::optional<float> _dyingFor; // since its last blow arrived
};

} // namespace Purrfold
