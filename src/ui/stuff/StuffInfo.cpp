/*
 * Ties a piece of stuff to the object that shows it and opens the window that tells about it. Init
 * stores the stuff with its options, and a tap then chooses between the season door and Show,
 * which picks a door by the kind of stuff.
 */
#include "ui/stuff/StuffInfo.h"

#include "data/catalogue/CatData.h"
#include "data/catalogue/ItemData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffKinds.h"
#include "state/events/EventStateList.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/Doors.h"

namespace Purrfold {

void StuffInfo::Init(StuffPointer stuff, const PrintStuffOptions& options) {
    // A good is told about as what it holds.
    if (const auto good = As<StuffGood>(stuff); good && good->GetData()) stuff = good->GetData()->Stuff;
    _stuff = std::move(stuff);
    _options = options;
}

// With asSeason set, items, cats and boosters go to the season door, money still opens its usual
// window, and other kinds such as event points ignore the tap.
void StuffInfo::OnPointerClick(const Touch&) {
    const bool isOfSeason =
        _options.asSeason && (As<StuffItem>(_stuff) || As<StuffCat>(_stuff) || As<StuffBooster>(_stuff));
    if (isOfSeason)
        Service<Doors>().seasonStuff(_stuff, _options);
    else if (!_options.asSeason || As<StuffMoney>(_stuff))
        Show(_stuff);
}

// Kinds without a branch here, a good among them, open nothing, which is why Init swaps a good for
// its content when its data is found.
void StuffInfo::Show(const StuffPointer& stuff) {
    const Doors& doors = Service<Doors>();
    if (const auto money = As<StuffMoney>(stuff)) {
        doors.money(money->Name);
    } else if (const auto item = As<StuffItem>(stuff)) {
        if (const ItemData* data = FindItem(item->Name)) doors.item(*data);
    } else if (const auto cat = As<StuffCat>(stuff)) {
        if (const CatData* data = cat->GetData()) doors.cat(*data);
    } else if (const auto booster = As<StuffBooster>(stuff)) {
        if (const BoosterData* proto = booster->Proto()) doors.booster(proto->BoosterName);
    } else if (const auto points = As<StuffEventPoint>(stuff)) {
        if (const auto event = Player().EventStates->FindForPoints(points->Name))
            doors.eventCurrency(event->Name);
    }
}

} // namespace Purrfold
