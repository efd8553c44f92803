/*
 * Fills the booster catalogue from its table and tells when a booster is over. Each row becomes
 * one BoosterData stored under its id; a row without an id or a name is reported and skipped.
 */
#include "data/rewards/BoostersLoader.h"

#include "data/ConditionSources.h"
#include "data/DataReport.h"
#include "data/formats/CellParsers.h"
#include "data/tables/CsvTable.h"

namespace Purrfold {

bool BoosterData::IsExpired() const {
    const ServerTime now = Service<ServerClock>().Now();
    // A date of its own comes before the season, and the booster is over at that very moment, not
    // after it.
    if (!ExpireDate.IsNever()) return ExpireDate <= now;
    if (Source == BoosterSource::NONE) return false;
    const auto season = Service<PlayerFigures>().CurrentSeason();
    // With no current season, a season's booster counts as expired.
    return !season || season->EndDate <= now;
}

BoostersLoader::BoostersLoader() {
    CsvTable::Load("Data\\boosters").ForEach([this](const TableRow& row) {
        BoosterData booster;
        booster.ID = row.Text(0);
        if (booster.ID.empty()) return ReportFault("Empty booster id");
        if (row.Text(1).empty()) return ReportFault("Empty booster name");
        booster.BoosterName = EnumParser::Require<BoosterName>(row[1]);
        booster.Source = EnumParser::Require<BoosterSource>(row[2]);
        booster.Value = FloatParser::Parse(row[3], 0);
        booster.Duration = LongParser::Parse(row[4], 0);
        booster.ExpireDate = DateTimeParser::Parse(row[5]);
        _boosters.Set(booster.ID, booster);
    });
}

} // namespace Purrfold
