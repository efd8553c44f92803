/*
 * Reads the table of choices into a catalogue by name and can print a choice as one line.
 * Candidates and reroll price are parsed by the stuff parsers, and a row without a name is
 * reported and skipped.
 */
#include "data/rewards/ChoicesLoader.h"

#include "data/DataReport.h"
#include "data/formats/CellParsers.h"
#include "data/formats/StuffParser.h"
#include "data/tables/CsvTable.h"

namespace Purrfold {

std::string ChoiceData::ToString() const {
    std::string pools, cost;
    // The comma goes in front of each pool but the first, so two pools give "a,b".
    for (const auto& pool : MultiStuff)
        pools += (pools.empty() ? "" : ",") + pool.MultiStuff;
    for (const auto& money : RerollCost)
        cost += (cost.empty() ? "" : ",") + money.ToString();
    return Name + " : " + pools + " : " + std::to_string(ChoiceCount) + " : " + cost;
}

ChoicesLoader::ChoicesLoader() {
    CsvTable::Load("Data\\choices").ForEach([this](const TableRow& row) {
        const std::string name = row.Text(0);
        if (name.empty()) return ReportFault("Empty choice name");
        ChoiceData choice;
        choice.Name = name;
        choice.MultiStuff = MultiStuffParser::ParseArray(row[1]);
        choice.ChoiceCount = IntegerParser::Parse(row[2], 0);
        choice.RerollCost = StuffParser::ParseMoney(row[3]);
        // The key is a separate copy of the name, because the choice is moved from in this same
        // call.
        _choices.Set(name, std::move(choice));
    });
}

} // namespace Purrfold
