#include "ui/News.h"

#include "engine/base/Log.h"
#include "engine/input/HandRest.h"
#include "engine/time/Scheduler.h"
#include "framework/windows/WindowManager.h"
#include "state/outside/GameScene.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/UIManager.h"

#include <algorithm>

namespace Purrfold {

void News::Tell(const std::string& what, Rank rank, Teller teller) {
    std::erase_if(_waiting, [&](const Message& other) { return other.what == what; });
    const auto place =
        std::ranges::upper_bound(_waiting, rank, std::less(), [](const Message& one) { return one.rank; });
    _waiting.insert(place, {what, rank, std::move(teller)});
    constexpr RealSeconds often{0.25};
    if (!_looking.IsConnected()) _looking = Service<Scheduler>().Every(often, [this] { Look(); });
}

// On an island in play nothing may come between the player and his merges. A festival's leaves him time, but
// only for an offer.
bool News::IsPlaceFor(Rank rank) {
    const auto& location = Service<Location>();
    return location.IsSpecialLevel() || (location.IsEvent() && rank == Rank::Offer);
}

bool News::IsDisturbing() {
    constexpr int settled = 20; // cat power: who has just moved in looks around first
    return Service<GameScene>().IsMoving() || !UIManager::Find() || !CommonWindow::Open().empty() ||
           !Service<IWindowManager>().GetWindows().empty() || Player().CatPower() < settled;
}

void News::Look() {
    constexpr RealSeconds breath{4}; // after whatever was open, and to see his home first
    constexpr RealSeconds rest{6};
    const RealSeconds now = Service<Clocks>().Real();
    if (IsDisturbing()) {
        _quietSince = now;
        return;
    }
    if (std::exchange(_isTold, false)) _peaceUntil = now + Peace;
    if (_waiting.empty() && now >= _peaceUntil) return _looking.Disconnect();
    if (now < _peaceUntil || now - _quietSince < breath || Service<HandRest>().Lasts() < rest) return;
    while (!_isTold) {
        const auto next = std::ranges::find_if(_waiting, &News::IsPlaceFor, &Message::rank);
        if (next == _waiting.end()) return;
        const Teller teller = std::move(next->teller);
        _waiting.erase(next);
        Guard("News", [&] { _isTold = teller() != nullptr; });
    }
}

} // namespace Purrfold
