/*
 * Collects table faults while checking is on and logs them at once when it is off. A Reading marks
 * the current row, and Placed adds that row's place to a reason, so a fault gets its place when it
 * is noted. Expect queues names by kind with the fault text ready; Resolve later runs a lookup
 * over one kind and turns the names it misses into faults.
 */
#include "data/DataReport.h"

#include "data/formats/Cell.h"
#include "data/tables/TableRow.h"
#include "engine/base/GameContext.h"
#include "engine/base/Log.h"

namespace Purrfold {

std::string_view ToString(NameKind kind) {
    switch (kind) {
    case NameKind::Item:
        return "item";
    case NameKind::Cat:
        return "cat";
    case NameKind::Enemy:
        return "enemy";
    case NameKind::Reward:
        return "reward";
    case NameKind::RewardChooser:
        return "reward or reward chooser";
    case NameKind::MultiStuff:
        return "multi_stuff";
    case NameKind::Goods:
        return "goods";
    case NameKind::Booster:
        return "booster";
    case NameKind::Choice:
        return "choice";
    case NameKind::Preset:
        return "preset";
    case NameKind::SpecialOffer:
        return "special offer";
    case NameKind::OfferGroup:
        return "offer group";
    case NameKind::OffersShowcase:
        return "offers showcase";
    case NameKind::TimedChest:
        return "timed chest";
    case NameKind::Level:
        return "level";
    case NameKind::LevelItem:
        return "level item";
    case NameKind::Event:
        return "event";
    case NameKind::Season:
        return "season";
    case NameKind::Quest:
        return "quest";
    case NameKind::Condition:
        return "condition";
    case NameKind::Text:
        return "text";
    case NameKind::Sprite:
        return "sprite";
    case NameKind::Aviary:
        return "aviary";
    case NameKind::Template:
        return "template";
    case NameKind::Unit:
        return "item, cat or enemy";
    case NameKind::ItemOrReward:
        return "item or reward";
    case NameKind::MergeResult:
        return "merge result";
    case NameKind::Tag:
        return "tag";
    case NameKind::CollectionType:
        return "collection type";
    case NameKind::ShopItem:
        return "shop item";
    case NameKind::ShopItemData:
        return "item, cat or good";
    }
    // Reached only by a value outside the enumerators, as each has its case above. There is no
    // default, so a compiler can warn of a new kind left out.
    return "name";
}

void DataReport::Add(std::string_view reason) {
    AddPlaced(Placed(reason));
}

void DataReport::AddPlaced(std::string fault) {
    // The set takes a copy, so the text can still be moved into the list, which keeps the order of
    // arrival. A repeat changes neither.
    if (_known.insert(fault).second) _faults.push_back(std::move(fault));
}

void DataReport::Expect(NameKind kind, std::string_view name, std::string_view what) {
    // In play nothing is queued, so the lists stay empty and Resolve finds no work.
    if (!_isChecking || IsNothing(name)) return;
    const std::string called(what.empty() ? ToString(kind) : what);
    // The place is fixed now, since by the time of Resolve another row or none is being read. A
    // missing item "yarn_9" reads: item "yarn_9" does not exist.
    _expected[kind].push_back(
        {std::string(name), Placed(called + " \"" + std::string(name) + "\" does not exist")});
    // A mention needs a record to name, so outside a row the name is expected but not mentioned.
    if (_row) _mentions.push_back({_row->File(), std::string(_row->Key()), kind, std::string(name)});
}

void DataReport::Resolve(NameKind kind, const Exists& exists) {
    // The whole list leaves the map before the first lookup. A lookup that reads more records may
    // call Expect for the same kind; those names start a new list instead of growing the one being
    // walked, and wait for the next Resolve.
    const auto node = _expected.extract(kind);
    if (!node) return;
    for (Expected& expected : node.mapped())
        if (!exists(expected.name)) AddPlaced(std::move(expected.fault));
}

std::string DataReport::Placed(std::string_view reason) const {
    return _row ? _row->Placed(reason) : std::string(reason);
}

// Only the row's address is kept, so the row must outlive this object. The row read before is
// remembered, so readings can nest.
DataReport::Reading::Reading(const TableRow& row)
    : _report(Service<DataReport>())
    , _outer(std::exchange(_report._row, &row)) {}

DataReport::Reading::~Reading() {
    // Nested readings must end in reverse order, or the wrong row becomes current.
    _report._row = _outer;
}

void ReportFault(std::string_view reason) {
    auto& report = Service<DataReport>();
    if (report.IsChecking()) {
        // Add puts in the place itself, so the bare reason goes in here.
        report.Add(reason);
    } else {
        LogError("[Data] " + report.Placed(reason));
    }
}

void ExpectName(NameKind kind, std::string_view name, std::string_view what) {
    Service<DataReport>().Expect(kind, name, what);
}

} // namespace Purrfold
