/*
 * Finds the list behind a counter's written name, then reads or raises the number in it. Get and
 * Increment look the list up anew on each call, since boards and events come and go.
 */
#include "board/rewards/CounterLists.h"

#include "board/World.h"
#include "state/events/EventStateList.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold::Counters {

CounterList* ListOf(CounterSource source) {
    switch (source) {
    case CounterSource::USER:
        return &Player().Counters;
    case CounterSource::LEVEL: {
        const World* world = World::Find();
        return world ? &world->levelState.Counters : nullptr;
    }
    case CounterSource::EVENT:
        break;
    }
    const auto event = Player().EventStates->GetCurrentLevelEvent();
    return event ? &event->Counters : nullptr;
}

int Get(Cell cell) {
    const auto counter = CounterParser::Parse(cell);
    const CounterList* counters = counter ? ListOf(counter->Source) : nullptr;
    return counters ? counters->GetCounterValue(counter->Name) : 0;
}

void Increment(Cell cell, int by) {
    const auto counter = CounterParser::Parse(cell);
    // With "level.merges" and no board shown there is no list, and the step is dropped, not kept
    // for later.
    if (CounterList* counters = counter ? ListOf(counter->Source) : nullptr)
        counters->Increment(counter->Name, by);
}

} // namespace Purrfold::Counters
