/*
 * Loads the named conditions from their table on construction, and keeps a check from running
 * round in circles when conditions refer to each other.
 */
#include "data/formats/ConditionsLoader.h"

#include "data/DataReport.h"
#include "data/formats/ConditionParser.h"
#include "data/formats/OnceAtATime.h"
#include "data/tables/CsvTable.h"
#include "engine/base/Log.h"

namespace Purrfold {

bool ConditionCacheData::Check(const RewardOptions* options) const {
    // The guard clears the flag when the outermost check ends. If a refers to b and b to a, the
    // inner check of a finds the flag set and gives false.
    const OnceAtATime once(_isChecking);
    if (once) return ConditionCompiledData::Check(options);
    LogError("[ConditionsLoader] condition " + Name + " refers to itself");
    return false;
}

ConditionsLoader::ConditionsLoader() {
    CsvTable::Load("Data\\conditions").ForEach([this](const TableRow& row) {
        const std::string name = row.Text(0);
        if (name.empty()) return ReportFault("Empty condition name");
        // Without an expression it always holds.
        const ConditionPointer condition = ConditionParser::Parse(row[1]);
        _cache.Set(name, std::make_unique<ConditionCacheData>(name, condition ? condition->Conditions
                                                                              : ConditionGroups()));
    });
}

} // namespace Purrfold
