// Every live event.
#pragma once

#include "data/catalogue/EventData.h"
#include "data/tables/CatalogueLoader.h"

namespace Purrfold {

// Points for the event whose island is being played: "event_point:here:5".
inline constexpr std::string_view EventHere = "here";

class EventsLoader : public CatalogueLoader<EventsLoader> {
public:
    EventsLoader();
    const EventData* Get(std::string_view name) const { return _events.Find(name); }
    const std::vector<EventData*>& GetAll() const { return _events.InOrder(); }
    // The one that will be announced first; none when nothing lies ahead.
    const EventData* GetNextEvent() const;

private:
    NameMap<EventData> _events;
};

} // namespace Purrfold
