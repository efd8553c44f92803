// A slime, mouse or raven that spoils the board: it kills land and breaks things until cats chase it off. In
// the camp it only strolls about.
#pragma once

#include "agents/CatlikeFiniteMachine.h"
#include "board/BoardItem.h"
#include "engine/base/Signal.h"
#include "state/entities/EnemyState.h"

#include <optional>

namespace Purrfold {

class Enemy final : public CatlikeFiniteMachine {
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
    bool MoveToAttack(CellCoords cell);
    float GetSpeed() const override;
    // What it does there
    bool AttackTarget();
    bool StartItemAttack();
    bool StartFieldAttack();
    void HitItem();
    void KillField();
    bool HaveAttackTarget() const { return _targetItem != ItemId::None || _targetField; }
    void SetTargetEmpty();
    void GiveUp(); // what it was about to do
    void ReleaseTargetItem();
    bool IsKillable(CellCoords cell) const;
    bool HasTargetItemMoved(CellCoords from) const;

    ItemId _targetItem = ItemId::None;
    std::optional<CellCoords> _targetField;
    std::string _desire;
    bool _isBiting = false; // nobody else can have the target item now
    float _untilFirstStep = 1.5f;
    struct Blow {
        float delay;
        int livesLeft;
    };
    std::vector<Blow> _blows;
    std::optional<float> _dyingFor; // since its last blow arrived
};

} // namespace Purrfold
