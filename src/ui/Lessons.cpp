#include "ui/Lessons.h"

#include "engine/input/HandRest.h"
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
    return UIManager::IsNothingOpen() && Service<HandRest>().Lasts() >= rest;
}

void Lessons::Look() {
    if (!IsQuiet()) return;
    _looking.Disconnect();
    SettleDebts();
}

} // namespace Purrfold
