#include "agents/ActionTarget.h"

#include "agents/CatlikeFiniteMachine.h"
#include "agents/WorldAgents.h"
#include "board/World.h"
#include "engine/time/Clocks.h"
#include "state/Clock.h"

namespace Purrfold {

ActionTarget::~ActionTarget() {
    StopAnyActing();
}

bool ActionTarget::CanMoveTo(const Worker& worker) {
    const auto isKeptBy = [&](Worker*& other, CatAction action) {
        if (!other || other == &worker) return false;
        if (other->CurrentAction == action) return true;
        other->SetTarget(nullptr); // which clears the link
        return false;
    };
    return !isKeptBy(_walker, _moving) && !isKeptBy(_worker, _acting);
}

bool ActionTarget::MoveTo(Worker& worker) {
    if (!CanMoveTo(worker)) return false;
    worker.SetTarget(this);
    _walker = &worker;
    worker.ForcedNextAction = _acting;
    return true;
}

bool ActionTarget::Act(Worker& worker, Done done) {
    if (!CanAct()) return false;
    worker.SetTarget(this);
    _worker = &worker;
    _walker = nullptr;
    const float speed = worker.HarvestMultiplier() * _agents.CatSpeed();
    worker.StartWork(speed > 0 ? _seconds / speed : 0, std::move(done));
    return true;
}

void ActionTarget::StopAnyActing() {
    if (Worker* worker = std::exchange(_worker, nullptr)) worker->StopProgressTask();
    if (Worker* walker = std::exchange(_walker, nullptr)) walker->StopMove();
}

void ActionTarget::Forget(const Worker& worker) {
    for (Worker** link : {&_walker, &_worker})
        if (*link == &worker) *link = nullptr;
}

bool ItemCollect::CanMoveTo(const Worker& worker) {
    return NowSeconds() >= nextCollectTimestamp && ActionTarget::CanMoveTo(worker);
}
bool ItemCollect::CanAct() const {
    return NowSeconds() >= nextCollectTimestamp && ActionTarget::CanAct();
}

void ItemCollect::Tap() {
    constexpr double interval = 0.6;
    const World& world = _agents.world;
    if (world.items.CanTap(item) != Refusal::None) return;
    const double now = Service<Clocks>().Game().value;
    if (_lastClick < 0 || now > _lastClick + interval) {
        _lastClick = now;
    } else if (world.collecting.CanCollect(*world.board.Find(item))) {
        _agents.cats.RequestCollect(std::nullopt);
    }
}

} // namespace Purrfold
