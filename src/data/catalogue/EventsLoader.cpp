/*
 * Reads the events table and tells where an event stands for the player right now. That standing
 * is not stored: it is worked out at each call from the server clock or the player's figures and
 * the event's own values, so the answer can change from one call to the next.
 */
#include "data/catalogue/EventsLoader.h"

#include "data/ConditionSources.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/catalogue/RecordReader.h"

namespace Purrfold {

namespace {

ServerTime Now() {
    return Service<ServerClock>().Now();
}
int PlayerStars() {
    return Service<PlayerFigures>().StarCount();
}

// The map sorts the rewards by threshold, whatever their order in the cell, and
// GetRewardIntervalValues relies on that.
std::map<int, std::string> ReadTrack(const RecordReader& row, int cell) {
    auto track = StringParser::ParseIntToString(row.Row()[std::size_t(cell)]);
    for (const auto& [_, reward] : track)
        ExpectName(NameKind::Reward, reward);
    return track;
}

EventData ReadEvent(const RecordReader& row) {
    EventData event;
    event.Name = row.Text(0);
    event.LevelName = row.OptionalName(1, NameKind::Level);
    event.StartDate = row.Date(2);
    event.EndDate = row.Date(3);
    event.AnnounceDate = row.Date(4);
    event.StarsToEnable = row.Int(5);
    event.CatPower = row.Int(6);
    event.ResourceImage = row.Image(7);
    event.CampImage = row.Image(8);
    event.CampTimerColor = row.Color(9);
    event.AnnounceImage = row.Image(10);
    event.MainRewardImage = row.Image(11);
    event.PresetID = row.Preset(12);
    event.Rewards = ReadTrack(row, 13);
    event.PremiumRewards = ReadTrack(row, 14);
    event.DoubleStuffCount = row.Int(15);
    event.Cost = row.Money(16);
    event.CostRespin = row.Money(17);
    event.CostProgress = row.Money(18);
    event.MaxCost = row.Money(19);
    event.DefaultBringToCampCost = row.Money(20);
    return event;
}

} // namespace

EventsLoader::EventsLoader() {
    ReadTable("events", [this](const RecordReader& row) {
        if (row.Text(0).empty()) {
            ReportFault("Empty event name");
            return;
        }
        _events.Set(row.Text(0), ReadEvent(row));
    });
}

// Compares announcement dates, not start dates, and leaves the stars an event needs aside. The
// comparison is strict, so of two events with the same date the one met first stays.
const EventData* EventsLoader::GetNextEvent() const {
    const EventData* next = nullptr;
    for (const EventData* event : _events.InOrder())
        if (event->IsInFuture() && (!next || event->AnnounceDate < next->AnnounceDate)) next = event;
    return next;
}

// The start belongs to the span and the end does not. At StartDate itself IsAnnounced turns false
// just as this turns true, so the two do not overlap.
bool EventData::IsAvailable() const {
    return PlayerStars() >= StarsToEnable && StartDate <= Now() && Now() < EndDate;
}
bool EventData::IsAnnounced() const {
    return PlayerStars() >= StarsToEnable && AnnounceDate <= Now() && Now() < StartDate;
}
bool EventData::WithinLifeTime() const {
    return PlayerStars() >= StarsToEnable && AnnounceDate <= Now() && Now() < EndDate;
}
// The span of WithinLifeTime with the star test reversed: at a given moment at most one of the two
// holds.
bool EventData::OnlyNeedStars() const {
    return PlayerStars() < StarsToEnable && AnnounceDate <= Now() && Now() < EndDate;
}
bool EventData::IsInFuture() const {
    return Now() < AnnounceDate;
}
// IsAvailable does not look at cat power, so a caller that needs both has to ask both.
bool EventData::IsEnoughCatPower() const {
    return Service<PlayerFigures>().CatPower() >= CatPower;
}
const PresetData* EventData::Preset() const {
    return PresetsLoader::Instance().Get(PresetID);
}

// Goes by Rewards alone, not PremiumRewards. With thresholds 10, 30 and 60, a progress of 40 gives
// 10 into a length of 30 with 2 reached; 75 gives a length of 0 with 3 reached, for which Part
// returns 1.
EventData::Interval EventData::GetRewardIntervalValues(int currentProgress) const {
    int last = 0, next = 0, reached = 0;
    for (const auto& [threshold, _] : Rewards) {
        // Progress equal to a threshold has reached it: 30 counts 2 reached and stands at 0 of the
        // next interval.
        if (threshold > currentProgress) {
            next = threshold;
            break;
        }
        // Moving next along with last makes the length 0 when no larger threshold follows.
        last = next = threshold;
        ++reached;
    }
    return {currentProgress - last, next - last, reached};
}

} // namespace Purrfold
