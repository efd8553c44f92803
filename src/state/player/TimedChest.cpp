/*
 * Keeps chests in slots and lets one of them open against the clock. AddChest fills a slot,
 * OpenChest notes its place and the start time, and the state and time left are worked out from
 * these two whenever asked. GetChest and BuyChest empty the slot and pass the name on to the
 * static BuyChest, which owes the player the item and shows it. An opening place of -1 means that
 * none is opening, and the start time then has no meaning.
 */
#include "state/player/TimedChest.h"

#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/OfferLoaders.h"
#include "state/Clock.h"
#include "state/debts/Debts.h"
#include "state/outside/GameWindows.h"
#include "state/outside/ProgressSaver.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {
// A type of its own gives the chests their own signal among the services.
struct ChestsSignal : Signal<> {};
const TimedChestData* Record(const std::string& chest) {
    return TimedChestLoader::Instance().Get(chest);
}
} // namespace

TimedChest::TimedChest()
    : _openingStartTime(Now()) {}

Signal<>& TimedChest::OnChestsUpdate() {
    return Service<ChestsSignal>();
}

bool TimedChest::ContainChest(int place) const {
    // The range is checked first, because Chest throws for a place outside the array. So -1 may be
    // asked about and gives false.
    return place >= 0 && place < SlotCount && !Chest(place).empty();
}

ChestState TimedChest::GetChestState(int place) const {
    if (!ContainChest(place)) return ChestState::None;
    if (!IsOpening()) return ChestState::Locked;
    // While one chest opens, every other filled slot says GetNow, as OpenChest would refuse it.
    if (place != _openingChest) return ChestState::GetNow;
    return GetTimeLeft() < 0 ? ChestState::Ready : ChestState::Opening;
}

std::int64_t TimedChest::GetTimeLeft() const {
    if (!IsOpening()) return 0;
    const TimedChestData* record = Record(Chest(_openingChest));
    const std::int64_t end =
        _openingStartTime.unixMilliseconds + (record ? record->TimeToUnlock * 1000LL : 0);
    return end - Now().unixMilliseconds;
}

bool TimedChest::AddChest(const std::string& reward) {
    for (int place = 0; place < SlotCount; ++place)
        if (!ContainChest(place)) return AddChest(reward, place);
    return false;
}

bool TimedChest::AddChest(const std::string& reward, int place) {
    if (place < 0 || place >= SlotCount || reward.empty()) {
        LogError("Place for the chest is not between [0, 2] or chest is null");
        return false;
    }
    if (ContainChest(place)) {
        LogError("This place (" + std::to_string(place) + ") for chest is not empty, it contains [" +
                 Chest(place) + "]");
        return false;
    }
    _chests[std::size_t(place)] = reward;
    // Fired after the slot is filled, so that listeners already find the chest there.
    OnChestsUpdate()();
    return true;
}

bool TimedChest::OpenChest(int place) {
    if (IsOpening() || !ContainChest(place)) return false;
    Service<IGameLogging>().OnAnyEvent("[timed_chest] open", {{"item_id", Chest(place)}});
    _openingChest = place;
    _openingStartTime = Now();
    Service<ProgressSaver>().Ask(); // it goes on opening while the game is closed
    return true;
}

void TimedChest::BuyChest(int place) {
    if (!ContainChest(place)) return;
    const std::string chest = std::exchange(_chests[std::size_t(place)], {});
    // Buying the opening chest frees the turn for another; buying a different one leaves the
    // opening as it is.
    if (place == _openingChest) _openingChest = -1;
    BuyChest(chest, RewardSource::SHOP);
}

void TimedChest::GetChest() {
    if (!IsOpening()) return;
    // The inner exchange gives the place and resets it to -1, the outer one takes the name and
    // leaves the slot empty.
    const std::string chest = std::exchange(_chests[std::size_t(std::exchange(_openingChest, -1))], {});
    Service<IGameLogging>().OnAnyEvent("[timed_chest] get", {{"item_id", chest}});
    BuyChest(chest, RewardSource::COLLECT);
}

void TimedChest::BuyChest(const std::string& reward, RewardSource source) {
    const ItemData* item = ItemLoader::Instance().Get(reward);
    if (!item) return LogError("[TimedChest] there is no item \"" + reward + "\"");
    Owe({item->AsStuff}, source);
    Service<GameWindows>().ShowGifts({item->AsStuff});
}

void TimedChest::RepairAfterReading(std::vector<std::string> chests) {
    // A shorter list is filled up with free slots and a longer one is cut, so the move below fits
    // the array.
    chests.resize(SlotCount);
    std::move(chests.begin(), chests.end(), _chests.begin());
    for (std::string& chest : _chests)
        if (!chest.empty() && !Record(chest)) {
            LogError("[TimedChest] \"" + chest + "\" is no timed chest any more; its slot is free");
            chest.clear();
        }
    // Must follow the clearing above: a place that points to an emptied slot would count as
    // opening and keep OpenChest from starting another.
    if (!ContainChest(_openingChest)) _openingChest = -1;
}

template <class Archive> void TimedChest::Fields(Archive& a) {
    std::vector<std::string> chests(_chests.begin(), _chests.end());
    a("Chests", chests);
    a("OpeningChest", _openingChest, -1);
    a.Past("OpeningStartTime", _openingStartTime);
    // Comes after all fields are read, since the repair also checks the opening place against the
    // chests.
    if constexpr (Archive::IsReading) RepairAfterReading(std::move(chests));
}
// The template's body is in this file, so both archives are instantiated here for the others to
// link to.
template void TimedChest::Fields(JsonWriter&);
template void TimedChest::Fields(JsonReader&);

} // namespace Purrfold
