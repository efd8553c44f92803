#include "ui/News.h"

#include "data/formats/Cell.h"
#include "engine/base/Log.h"
#include "engine/files/Preferences.h"
#include "engine/input/HandRest.h"
#include "engine/time/Scheduler.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/UIManager.h"

#include <algorithm>

namespace Purrfold {

namespace {

constexpr const char* toldKey = "news_told"; // the latest last

std::vector<std::string> ToldBefore() {
    const std::string text = Service<Preferences>().GetText(toldKey);
    const auto names = Split(text, '\n');
    return {names.begin(), names.end()};
}

void Remember(const std::string& what) {
    constexpr std::size_t enough = 20;
    std::vector<std::string> told = ToldBefore();
    std::erase(told, what);
    told.push_back(what);
    if (told.size() > enough) told.erase(told.begin());
    std::string text;
    for (const std::string& name : told)
        text += (text.empty() ? "" : "\n") + name;
    Service<Preferences>().Set(toldKey, text);
}

} // namespace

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
    // Home is new to him: what has a price waits until he has more stars than the islands before it give.
    constexpr int starsBeforeHome = 21;
    const bool isForMoney = rank == Rank::Festival || rank == Rank::Season || rank == Rank::Offer;
    if (isForMoney && Player().StarCount() <= starsBeforeHome) return false;
    const auto& location = Service<Location>();
    return location.IsSpecialLevel() || (location.IsEvent() && rank == Rank::Offer);
}

bool News::IsDisturbing() {
    constexpr int settled = 20; // cat power: who has just moved in looks around first
    return !UIManager::IsNothingOpen() || Player().CatPower() < settled;
}

std::vector<News::Message>::iterator News::FindNext() {
    const std::vector<std::string> told = ToldBefore();
    const auto turnOf = [&](const Message& one) {
        const auto last = std::ranges::find(told, one.what);
        return one.rank == Rank::Day || last == told.end() ? 0 : last - told.begin() + 1;
    };
    auto next = _waiting.end();
    for (auto one = _waiting.begin(); one != _waiting.end(); ++one)
        if (IsPlaceFor(one->rank) && (next == _waiting.end() || turnOf(*one) < turnOf(*next))) next = one;
    return next;
}

void News::Look() {
    constexpr RealSeconds breath{4}; // after whatever was open, and to see his home first
    constexpr RealSeconds rest{6};
    const RealSeconds now = Service<Clocks>().Real();
    if (IsDisturbing()) {
        _quietSince = now;
        return;
    }
    if (std::exchange(_isTold, false)) _peaceUntil = now + _peace;
    if (_waiting.empty() && now >= _peaceUntil) return _looking.Disconnect();
    if (now < _peaceUntil || now - _quietSince < breath || Service<HandRest>().Lasts() < rest) return;
    while (!_isTold) {
        const auto next = FindNext();
        if (next == _waiting.end()) return;
        const std::string what = next->what;
        const Teller teller = std::move(next->teller);
        _peace = next->rank == Rank::Day ? PeaceAfterTheDay : Peace;
        _waiting.erase(next);
        Guard("News", [&] { _isTold = teller() != nullptr; });
        if (_isTold) Remember(what);
    }
}

} // namespace Purrfold
