#include "ui/stuff/StuffInfo.h"

#include "data/catalogue/CatData.h"
#include "data/catalogue/ItemData.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/StuffKinds.h"
#include "ui/Doors.h"

namespace Purrfold {

void StuffInfo::Init(StuffPointer stuff, const PrintStuffOptions& options) {
    // A good is told about as what it holds.
    if (const auto good = As<StuffGood>(stuff); good && good->GetData()) stuff = good->GetData()->Stuff;
    _stuff = std::move(stuff);
    _options = options;
}

void StuffInfo::OnPointerClick(const Touch&) {
    const Doors& doors = Service<Doors>();
    const auto item = As<StuffItem>(_stuff);
    const auto cat = As<StuffCat>(_stuff);
    const auto booster = As<StuffBooster>(_stuff);
    if (const auto money = As<StuffMoney>(_stuff)) {
        doors.money(money->Name);
    } else if (_options.asSeason) {
        if (item || cat || booster) doors.seasonStuff(_stuff, _options);
    } else if (item) {
        if (const ItemData* data = FindItem(item->Name)) doors.item(*data);
    } else if (cat) {
        if (const CatData* data = cat->GetData()) doors.cat(*data);
    } else if (booster) {
        if (const BoosterData* proto = booster->Proto()) doors.booster(proto->BoosterName);
    } else if (const auto points = As<StuffEventPoint>(_stuff)) {
        doors.eventCurrency(points->Name);
    }
}

} // namespace Purrfold
