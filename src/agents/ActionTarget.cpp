/*
 * Keeps the links between an item and the units that want it: one walker on its way and one worker
 * on the spot. MoveTo claims the first place, Act turns the claim into timed work, and Forget or
 * StopAnyActing gives the places back. ItemCollect adds a time before which nobody may come, and
 * the double tap.
 */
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

// Not a mere question: a holder that no longer does what it came for loses its target here, which
// frees the place.
bool ActionTarget::CanMoveTo(const Walker& walker) {
    const auto isKeptBy = [&](auto* other, CatAction action) {
        if (!other || other == &walker) return false;
        if (other->CurrentAction == action) return true;
        other->SetTarget(nullptr); // which clears the link
        return false;
    };
    return !isKeptBy(_walker, _moving) && !isKeptBy(_worker, _acting);
}

bool ActionTarget::MoveTo(Walker& walker) {
    if (!CanMoveTo(walker)) return false;
    walker.SetTarget(this);
    _walker = &walker;
    walker.ForcedNextAction = _acting;
    return true;
}

bool ActionTarget::Act(Worker& worker, Done done) {
    if (!CanAct()) return false;
    worker.SetTarget(this);
    _worker = &worker;
    _walker = nullptr;
    // Six seconds at a multiplier of 1.5 and a cat speed of 2 take 2 seconds. A speed of zero
    // gives no duration at all instead of a division by zero.
    const float speed = worker.HarvestMultiplier() * _agents.CatSpeed();
    worker.StartWork(speed > 0 ? _seconds / speed : 0, std::move(done));
    return true;
}

void ActionTarget::StopAnyActing() {
    // The link is emptied before the call, so a Forget() that comes back from the unit finds
    // nothing to clear.
    if (Worker* worker = std::exchange(_worker, nullptr)) worker->StopProgressTask();
    if (Walker* walker = std::exchange(_walker, nullptr)) walker->StopMove();
}

void ActionTarget::Forget(const Walker& walker) {
    if (_walker == &walker) _walker = nullptr;
    if (_worker == &walker) _worker = nullptr;
}

bool ItemCollect::CanMoveTo(const Walker& walker) {
    return NowSeconds() >= nextCollectTimestamp && ActionTarget::CanMoveTo(walker);
}
bool ItemCollect::CanAct() const {
    return NowSeconds() >= nextCollectTimestamp && ActionTarget::CanAct();
}

void ItemCollect::Tap() {
    constexpr double interval = 0.6;
    const World& world = _agents.world;
    if (world.items.CanTap(item) != Refusal::None) return;
    const double now = Service<Clocks>().Game().value;
    // After a tap at 10.0, taps at 10.3 and 10.5 both ask for a cat, since only a first tap sets
    // _lastClick; one at 10.7 counts as a first again.
    if (_lastClick < 0 || now > _lastClick + interval) {
        _lastClick = now;
    } else if (world.collecting.CanCollect(*world.board.Find(item))) {
        _agents.cats.RequestCollect(std::nullopt);
    }
}

} // namespace Purrfold
