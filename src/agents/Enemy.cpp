#include "agents/Enemy.h"

#include "agents/WorldAgents.h"
#include "board/CellSearch.h"
#include "board/World.h"
#include "data/catalogue/ItemData.h"
#include "framework/scene/AnimConstants.h"
#include "state/outside/Location.h"

namespace Purrfold {

Enemy::Enemy(WorldAgents& agents, std::shared_ptr<EnemyState> saved)
    : Unit(saved->Position)
    , state(std::move(saved))
    , data(*state->GetProto())
    , _agents(agents) {
    _machine.SetupFiniteMachine(
        [this] { return IsDead(); },
        {{CatAction::SEARCH_TARGET, [this] { return !HaveAttackTarget() && SearchTarget(); }},
         {CatAction::ATTACK_TARGET, [this] { return AttackTarget(); }}});
}

void Enemy::Live(float seconds) {
    isWalking = false;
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
        if (*_dyingFor >= dying) _agents.enemies.Defeat(*this);
        return;
    }
    if (_untilFirstStep > 0) {
        _untilFirstStep -= seconds;
        return;
    }
    if (_way) Walk(seconds);
    if (_attackElapsed >= 0) {
        _attackElapsed += seconds;
        progress = _targetField && _attackSeconds > 0 ? std::min(1.f, _attackElapsed / _attackSeconds) : -1;
        if (_attackElapsed >= _attackSeconds) {
            _attackElapsed = progress = -1;
            _targetItem != ItemId::None ? HitItem() : KillField();
        }
    }
    _machine.Update(seconds);
}

bool Enemy::TakeDamage(int damage, float delay) {
    if (IsDead()) return false;
    state->HealthPower -= damage;
    _blows.push_back({delay, std::max(0, state->HealthPower)});
    if (!IsDead()) return true;
    SetTargetEmpty();
    _attackElapsed = progress = -1;
    return false;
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
    const auto cell = _agents.Draw(CollectNearestCells(board, Cell(), candidates, data.AttackInteractionRange,
                                                       [this](CellCoords near) { return IsKillable(near); }));
    if (!cell) return WalkAtRandom();
    const BoardItem* item = board.ItemAt(*cell);
    const bool wantsItem = data.BreakObjectChance > float(_agents.random.Range(0, 100));
    if (wantsItem && item && item->Data->EnemyBreakable) {
        _targetItem = item->Id;
        _desire = item->Name();
        return MoveToField(item->Cell);
    }
    _targetField = *cell;
    _desire.clear();
    return MoveToField(*cell);
}

bool Enemy::WalkAtRandom() {
    constexpr int candidates = 8;
    auto cells =
        CollectNearestCells(_agents.world.board, Cell(), candidates + 1, data.AttackInteractionRange);
    std::erase(cells, Cell());
    const auto cell = _agents.Draw(cells);
    return cell && MoveToField(*cell);
}

bool Enemy::MoveToField(CellCoords cell) {
    constexpr float RANGE_TO_OBJECT = 3 / UNITS_PER_CELL;
    if (Distance(Place(), MiddleOf(cell)) <= RANGE_TO_OBJECT) return false;
    const BoardItem* item = _agents.world.board.ItemAt(cell);
    _way = {cell, item ? item->Id : ItemId::None};
    Face(MiddleOf(cell));
    return true;
}

bool Enemy::HasTargetItemMoved(CellCoords from) const {
    const BoardItem* item = _agents.world.board.Find(_targetItem);
    return item && item->Cell != from;
}

// Until it is there, or the place has changed: then it thinks again.
void Enemy::Walk(float seconds) {
    const Board& board = _agents.world.board;
    const BoardItem* item = board.ItemAt(_way->cell);
    const bool hasChanged =
        HaveAttackTarget() ? !IsKillable(_way->cell) || HasTargetItemMoved(_way->cell)
                           : (item ? item->Id : ItemId::None) != _way->item || !board.IsUsable(_way->cell);
    const float speed =
        (HaveAttackTarget() ? data.MoveSpeedFast : data.MoveSpeedNormal) * 10 / UNITS_PER_CELL;
    if (!hasChanged && !StepTowards(MiddleOf(_way->cell), speed * seconds)) return;
    _way.reset();
    _machine.CompleteAction();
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
    if (!item->CanInteract() || !board.IsAwake(*item) || HasTargetItemMoved(Cell())) {
        _targetItem = ItemId::None; // somebody has saved it
        return false;
    }
    board.SetUser(_targetItem, ItemUser::Agent); // nobody takes it away now
    BeginAttack(float(data.AttackSpeed));
    return true;
}

void Enemy::HitItem() {
    World& world = _agents.world;
    const BoardItem* item = world.board.Find(_targetItem);
    if (!item) {
        SetTargetEmpty();
        return _machine.CompleteAction();
    }
    const Board::Act act(world.board);
    Bites(_targetItem);
    const std::vector<CellCoords> cells = world.board.CellsUnder(*item);
    const bool breaksIntoReward = item->Data->GetBreakReward() != nullptr;
    if (world.items.TakeDamage(_targetItem, data.Damage) > 0) {
        _attackElapsed = 0;
        return;
    }
    if (!breaksIntoReward)
        for (const CellCoords cell : cells)
            world.deadLand.Kill(cell, 1);
    SetTargetEmpty();
    _machine.CompleteAction();
}

bool Enemy::StartFieldAttack() {
    if (!IsKillable(*_targetField)) {
        SetTargetEmpty();
        return false;
    }
    BeginAttack(float(_agents.random.Range(data.IdleTimeRange.Min, data.IdleTimeRange.Max)));
    return true;
}

void Enemy::BeginAttack(float seconds) {
    _attackSeconds = seconds;
    _attackElapsed = 0;
    Play(AnimConstants::ENEMY_ATTACK);
}

void Enemy::KillField() {
    if (_targetField && IsKillable(*_targetField)) _agents.world.deadLand.Kill(*_targetField, 1);
    SetTargetEmpty();
    _machine.CompleteAction();
}

void Enemy::SetTargetEmpty() {
    if (Doing().clip == AnimConstants::ENEMY_ATTACK) Play(AnimConstants::ENEMY_STAY);
    ReleaseTargetItem();
    _targetItem = ItemId::None;
    _targetField.reset();
}

void Enemy::ReleaseTargetItem() {
    const bool isAttacking = _attackElapsed >= 0 || _attackSeconds > 0;
    const BoardItem* item = _agents.world.board.Find(_targetItem);
    if (isAttacking && item && item->User == ItemUser::Agent)
        _agents.world.board.SetUser(_targetItem, ItemUser::Nobody);
    _attackSeconds = 0;
}

} // namespace Purrfold
