#include "agents/CatlikeFiniteMachine.h"

#include "agents/ActionTarget.h"
#include "agents/WorldAgents.h"
#include "board/World.h"
#include "framework/scene/AnimConstants.h"

namespace Purrfold {

CatlikeFiniteMachine::~CatlikeFiniteMachine() {
    SetTarget(nullptr);
}

void CatlikeFiniteMachine::SetTarget(ActionTarget* target) {
    ActionTarget* before = std::exchange(_target, target);
    if (before && before != target) before->Forget(*this);
}

void CatlikeFiniteMachine::Act(float seconds) {
    isWalking = false;
    if (_way) Walk(seconds);
    if (_work) Work(seconds);
    Update(seconds);
}

// ---- On its way

CatlikeFiniteMachine::Look CatlikeFiniteMachine::LookAt(CellCoords cell) const {
    const Board& board = _agents.world.board;
    const BoardItem* item = board.ItemAt(cell);
    return {item ? item->Id : ItemId::None, board.IsUsable(cell), board.IsActive(cell)};
}

bool CatlikeFiniteMachine::MoveToField(CellCoords cell, CellTest isStillWorthIt, Then then) {
    constexpr float RANGE_TO_OBJECT = 3 / UNITS_PER_CELL;
    if (Distance(Place(), MiddleOf(cell)) <= RANGE_TO_OBJECT) return false;
    _way = {cell, LookAt(cell), std::move(isStillWorthIt), std::move(then)};
    Face(MiddleOf(cell));
    return true;
}

bool CatlikeFiniteMachine::MoveToTarget(ActionTarget& target, CellTest isStillWorthIt) {
    const BoardItem* item = _agents.world.board.Find(target.item);
    if (!item || !target.MoveTo(*this)) return false;
    return item->Cell != Cell() && MoveToField(item->Cell, std::move(isStillWorthIt));
}

void CatlikeFiniteMachine::Walk(float seconds) {
    const CellCoords cell = _way->cell;
    const bool hasChanged = LookAt(cell) != _way->look;
    if (hasChanged && !(_way->isStillWorthIt && _way->isStillWorthIt(cell))) return StopMove();
    if (!StepTowards(MiddleOf(cell), GetSpeed() / UNITS_PER_CELL * seconds)) return;
    const Then then = std::move(_way->then);
    _way.reset(); // it keeps its target: there it is
    CompleteAction();
    if (then) then();
}

void CatlikeFiniteMachine::StopMove() {
    _way.reset();
    SetTarget(nullptr);
    CompleteAction();
}

// ---- At work

void CatlikeFiniteMachine::StartWork(float seconds, Then done, Bar bar) {
    _work = {seconds, 0, std::move(done), bar};
}

void CatlikeFiniteMachine::Work(float seconds) {
    _work->elapsed += seconds;
    const float part = _work->seconds > 0 ? _work->elapsed / _work->seconds : 1;
    progress = _work->bar == Bar::Shown ? std::min(1.f, part) : -1;
    if (part < 1) return;
    const Then done = std::move(_work->done);
    StopWork();
    SetTarget(nullptr);
    done(); // it may begin anew
}

void CatlikeFiniteMachine::StopWork() {
    _work.reset();
    progress = -1;
}

void CatlikeFiniteMachine::StopProgressTask() {
    StopWork();
    SetTarget(nullptr);
    Play(AnimConstants::CAT_STAY);
    CompleteAction();
}

} // namespace Purrfold
