/*
 * Holds lessons back until no window is open, the hand has rested and the view is home; after a
 * refusal it keeps looking and then settles the debts.
 */
#include "ui/Lessons.h"

#include "board/view/WorldZoomDrag.h"
#include "engine/input/HandRest.h"
#include "engine/scene/Stage.h"
#include "engine/time/Scheduler.h"
#include "state/debts/Debts.h"
#include "ui/UIManager.h"

namespace Purrfold {

bool Lessons::MayBegin() {
    if (IsQuiet()) return true;
    constexpr RealSeconds often{0.25};
    if (!_looking.IsConnected()) _looking = Service<Scheduler>().Every(often, [this] { Look(); });
    return false;
}

bool Lessons::IsQuiet() {
    constexpr RealSeconds rest{2.5};
    if (!UIManager::IsNothingOpen() || Service<HandRest>().Lasts() < rest) return false;
    // The view comes home first: a lesson is about what is there.
    const auto* camera = Service<Stage>().Current().FindComponent<WorldZoomDrag>();
    return !camera || !camera->IsOnExcursion();
}

void Lessons::Look() {
    if (!IsQuiet()) return;
    // Stopped before settling, so that a refusal during it can start a new watch.
    _looking.Disconnect();
    SettleDebts();
}

} // namespace Purrfold
