/*
 * Drives an enemy from its choice of a target to the damage done there. A search sets an item or a
 * field as target and walks to it; arrival ends that action, and the next decision starts the
 * attack as a timed job. Damage to the enemy itself runs on two clocks: its health falls at once,
 * while the blow and the death show later. An item under attack is marked as used by an agent and
 * must be released on every way out.
 */
#include "agents/Enemy.h"

#include "agents/WorldAgents.h"
#include "board/CellSearch.h"
#include "board/World.h"
#include "data/catalogue/ItemData.h"
#include "framework/scene/AnimConstants.h"
#include "state/outside/Location.h"

namespace Purrfold {

// The base reads the position before the pointer is moved into state, and data is then taken from
// state. The search refuses while there is a target, which lets the attack have its turn.
Enemy::Enemy(WorldAgents& agents, std::shared_ptr<EnemyState> saved)
    : CatlikeFiniteMachine(agents, saved->Position)
    , state(std::move(saved))
    , data(*state->GetProto()) {
    SetupFiniteMachine([this] { return IsDead(); },
                       {{CatAction::SEARCH_TARGET, [this] { return !HaveAttackTarget() && SearchTarget(); }},
                        {CatAction::ATTACK_TARGET, [this] { return AttackTarget(); }}});
}

void Enemy::Live(float seconds) {
    isWalking = false;
    // Blows arrive even while the enemy waits for its first step or is already dying.
    for (Blow& blow : _blows)
        if ((blow.delay -= seconds) <= 0) {
            Hurt(blow.livesLeft);
            if (blow.livesLeft <= 0) {
                _dyingFor = 0;
                Play(AnimConstants::ENEMY_DIED, false);
            }
        }
    std::erase_if(_blows, [](const Blow& blow) { return blow.delay <= 0; });
    if (_dyingFor) {
        constexpr float dying = 0.8f;
        *_dyingFor += seconds;
        // Nothing of this enemy is touched after Defeat.
        if (*_dyingFor >= dying) _agents.enemies.Defeat(*this);
        return;
    }
    if (_untilFirstStep > 0) {
        _untilFirstStep -= seconds;
        return;
    }
    if (_agents.world.levelState.IsFinished) return GiveUp(); // nobody spoils the feast
    Act(seconds);
}

// With 5 health, a blow of 3 stores 2 lives left and returns true; a following one of 4 stores 0
// and returns false. A blow on a dead enemy also returns false and is not recorded.
bool Enemy::TakeDamage(int damage, float delay) {
    if (IsDead()) return false;
    state->HealthPower -= damage;
    _blows.push_back({delay, std::max(0, state->HealthPower)});
    if (!IsDead()) return true;
    GiveUp();
    return false;
}

void Enemy::GiveUp() {
    SetTargetEmpty();
    StopWork();
}

// ---- What it looks for

bool Enemy::IsKillable(CellCoords cell) const {
    const Board& board = _agents.world.board;
    return board.IsUsable(cell) && board.At(cell).IsAliveAndNotCloud();
}

bool Enemy::SearchTarget() {
    if (Service<Location>().IsCamp()) return WalkAtRandom();
    constexpr int candidates = 9;
    const Board& board = _agents.world.board;
    // One of up to nine nearest killable cells is drawn, so the enemy does not simply take the
    // closest.
    const auto cell = _agents.Draw(CollectNearestCells(board, Cell(), candidates, data.AttackInteractionRange,
                                                       [this](CellCoords near) { return IsKillable(near); }));
    if (!cell) return WalkAtRandom();
    const BoardItem* item = board.ItemAt(*cell);
    // With a chance of 30, a draw of 29 goes for the item and a draw of 30 for the land.
    const bool wantsItem = data.BreakObjectChance > float(_agents.random.Range(0, 100));
    if (wantsItem && item && item->Data->EnemyBreakable) {
        _targetItem = item->Id;
        _desire = item->Name();
        return MoveToAttack(item->Cell);
    }
    // The target is set before the walk because GetSpeed depends on it. If the enemy already
    // stands there, the walk returns false but the target stays, and the attack is tried in the
    // same decision.
    _targetField = *cell;
    _desire.clear();
    return MoveToAttack(*cell);
}

bool Enemy::WalkAtRandom() {
    constexpr int candidates = 8;
    // One more than needed, since its own cell may be among them and is taken out.
    auto cells =
        CollectNearestCells(_agents.world.board, Cell(), candidates + 1, data.AttackInteractionRange);
    std::erase(cells, Cell());
    const auto cell = _agents.Draw(cells);
    return cell && MoveToField(*cell);
}

bool Enemy::MoveToAttack(CellCoords cell) {
    // Asked when the goal no longer looks as it did at the start: the walk goes on only while the
    // land can be killed and the item is still there.
    return MoveToField(cell,
                       [this](CellCoords goal) { return IsKillable(goal) && !HasTargetItemMoved(goal); });
}
float Enemy::GetSpeed() const {
    return (HaveAttackTarget() ? data.MoveSpeedFast : data.MoveSpeedNormal) * 10;
}

// An item that is gone does not count as moved; AttackTarget deals with that case.
bool Enemy::HasTargetItemMoved(CellCoords from) const {
    const BoardItem* item = _agents.world.board.Find(_targetItem);
    return item && item->Cell != from;
}

// ---- What it does there

bool Enemy::AttackTarget() {
    if (_targetItem != ItemId::None && !_agents.world.board.Find(_targetItem)) _targetItem = ItemId::None;
    if (_targetItem != ItemId::None) return StartItemAttack();
    return _targetField && StartFieldAttack();
}

bool Enemy::StartItemAttack() {
    Board& board = _agents.world.board;
    const BoardItem* item = board.Find(_targetItem);
    // The item may have been moved or put to use during the walk, so it must still lie in the cell
    // where the enemy stands.
    if (!item->CanInteract() || !board.IsAwake(*item) || HasTargetItemMoved(Cell())) {
        _targetItem = ItemId::None; // somebody has saved it
        return false;
    }
    board.SetUser(_targetItem, ItemUser::Agent);
    // Remembers that the mark on the item is this enemy's own, so that ReleaseTargetItem clears no
    // one else's.
    _isBiting = true;
    Play(AnimConstants::ENEMY_ATTACK);
    StartWork(
        float(data.AttackSpeed), [this] { HitItem(); }, Bar::Hidden);
    return true;
}

void Enemy::HitItem() {
    World& world = _agents.world;
    const BoardItem* item = world.board.Find(_targetItem);
    if (!item) {
        SetTargetEmpty();
        return CompleteAction();
    }
    const Board::Act act(world.board);
    Bites(_targetItem);
    // Cells and reward are read before the damage, which may take the item off the board.
    const std::vector<CellCoords> cells = world.board.CellsUnder(*item);
    const bool breaksIntoReward = item->Data->GetBreakReward() != nullptr;
    if (world.items.TakeDamage(_targetItem, data.Damage) > 0) {
        StartWork(
            float(data.AttackSpeed), [this] { HitItem(); }, Bar::Hidden);
        return;
    }
    // An item that breaks into a reward spares the land; otherwise every cell it covered is
    // killed.
    if (!breaksIntoReward)
        for (const CellCoords cell : cells)
            world.deadLand.Kill(cell, 1);
    SetTargetEmpty();
    CompleteAction();
}

bool Enemy::StartFieldAttack() {
    if (!IsKillable(*_targetField)) {
        SetTargetEmpty();
        return false;
    }
    Play(AnimConstants::ENEMY_ATTACK);
    StartWork(float(_agents.random.Range(data.IdleTimeRange.Min, data.IdleTimeRange.Max)),
              [this] { KillField(); });
    return true;
}

void Enemy::KillField() {
    // Checked again, because the land may have changed during the work.
    if (_targetField && IsKillable(*_targetField)) _agents.world.deadLand.Kill(*_targetField, 1);
    SetTargetEmpty();
    CompleteAction();
}

void Enemy::SetTargetEmpty() {
    if (Doing().clip == AnimConstants::ENEMY_ATTACK) Play(AnimConstants::ENEMY_STAY);
    // Must come before the target is cleared, as it finds the item through it.
    ReleaseTargetItem();
    _targetItem = ItemId::None;
    _targetField.reset();
}

void Enemy::ReleaseTargetItem() {
    Board& board = _agents.world.board;
    // The flag is cleared in the same step, so a second call, such as the one from the destructor,
    // does nothing.
    if (std::exchange(_isBiting, false) && board.Find(_targetItem))
        board.SetUser(_targetItem, ItemUser::Nobody);
}

} // namespace Purrfold
