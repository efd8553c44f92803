/*
 * Moves a unit over the board, either walking to a place or sliding after a push. A walk to a cell
 * is part of an action: it watches the cell and completes the action on arrival. A walk to a point
 * only calls its callback. Places are in cells, while ranges and speeds are given in units and
 * converted where they are used.
 */
#include "agents/MovingFiniteMachine.h"

#include "agents/ActionTarget.h"
#include "agents/WorldAgents.h"
#include "board/World.h"

namespace Purrfold {

MovingFiniteMachine::~MovingFiniteMachine() {
    // The target must not keep a unit that no longer exists.
    SetTarget(nullptr);
}

void MovingFiniteMachine::SetTarget(ActionTarget* target) {
    // The new target is in place before the old one is told to forget this unit.
    ActionTarget* before = std::exchange(_target, target);
    if (before && before != target) before->Forget(*this);
}

void MovingFiniteMachine::CompleteAction() {
    SpeedBoost = 1;
    FiniteMachine::CompleteAction();
}

// ---- Setting out

bool MovingFiniteMachine::MoveToField(CellCoords cell, CellTest isStillWorthIt, Then then) {
    constexpr float RANGE_TO_OBJECT = 3;
    const Vec2 middle = MiddleOf(cell);
    // Already there: no walk begins, and neither callback is kept.
    if (PointInRange(middle, RANGE_TO_OBJECT)) return false;
    // The speed and the look of the cell are fixed at the start; Walk compares against that look.
    _way = {middle, RANGE_TO_OBJECT, GetSpeed(), std::move(then),
            Goal{cell, LookAt(cell), std::move(isStillWorthIt)}};
    Face(middle);
    return true;
}

bool MovingFiniteMachine::MoveToTarget(ActionTarget& target, CellTest isStillWorthIt) {
    const BoardItem* item = _agents.world.board.Find(target.item);
    if (!item || !target.MoveTo(*this)) return false;
    return item->Cell != Cell() && MoveToField(item->Cell, std::move(isStillWorthIt));
}

void MovingFiniteMachine::MoveToPoint(Vec2 point, ArrivalRanges ranges, Then then) {
    constexpr float BASE_RANGE = 50;
    const bool isNear = PointInRange(point, ranges.near * BASE_RANGE);
    if (!isNear) Face(point);
    // With a near range of 2 the unit counts as there within 100 units. It then takes no step, but
    // the callback still waits for the next move.
    _way = {point, (isNear ? ranges.near : ranges.walked) * BASE_RANGE, GetSpeed(), std::move(then), {}};
}

void MovingFiniteMachine::PushToPoint(Vec2 point, float indent, Then then) {
    const float most = indent / UNITS_PER_CELL;
    const Vec2 beside{_agents.random.Range(-most, most), _agents.random.Range(-most, most)};
    _push = {Place(), point + beside, std::move(then)};
}

// ---- On its way

bool MovingFiniteMachine::PointInRange(Vec2 point, float range) const {
    return Distance(Place(), point) <= range / UNITS_PER_CELL;
}

std::optional<CellCoords> MovingFiniteMachine::GetFieldUnder() const {
    return _agents.world.board.IsUsable(Cell()) ? std::optional(Cell()) : std::nullopt;
}

MovingFiniteMachine::Look MovingFiniteMachine::LookAt(CellCoords cell) const {
    const Board& board = _agents.world.board;
    const BoardItem* item = board.ItemAt(cell);
    return {item ? item->Id : ItemId::None, board.IsUsable(cell), board.IsActive(cell)};
}

void MovingFiniteMachine::Move(float seconds) {
    // A push goes first; a walk already begun waits and continues afterwards.
    if (_push)
        Slide(seconds);
    else if (_way)
        Walk(seconds);
}

void MovingFiniteMachine::Walk(float seconds) {
    // A cell that has changed is put to the test at every step from then on; without a test the
    // walk ends.
    if (const auto& goal = _way->goal; goal && LookAt(goal->cell) != goal->look)
        if (!goal->isStillWorthIt || !goal->isStillWorthIt(goal->cell)) return StopMove();
    if (!PointInRange(_way->target, _way->range))
        StepTowards(_way->target, _way->speed / UNITS_PER_CELL * seconds);
    if (!PointInRange(_way->target, _way->range)) return;
    // Moved out and cleared first, because the calls below may set out on a new way.
    const Way way = std::move(*_way);
    _way.reset(); // it keeps its target: there it is
    if (way.goal) CompleteAction();
    if (way.then) way.then();
}

void MovingFiniteMachine::Slide(float seconds) {
    constexpr float PUSH_SECONDS = 0.5f;
    _push->elapsed += seconds;
    const float part = std::min(1.f, _push->elapsed / PUSH_SECONDS);
    // Slow at both ends: a quarter of the time covers about 16 percent of the way, half the time
    // covers half.
    const float eased = part * part * (3 - 2 * part);
    SetPlace(_push->from + (_push->to - _push->from) * eased);
    if (part < 1) return;
    const Then then = std::move(_push->then);
    _push.reset();
    if (then) then();
}

// Callbacks of a walk or push that is broken off are dropped without being called.
void MovingFiniteMachine::StopMove() {
    _way.reset();
    _push.reset();
    SetTarget(nullptr);
    CompleteAction();
}

} // namespace Purrfold
