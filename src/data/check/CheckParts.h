// The parts of the data check. Each writes what it finds into the current DataReport.
#pragma once

#include "data/DataReport.h"

#include <string>
#include <string_view>
#include <vector>

namespace Purrfold {

// The folders below "Data\Levels": listed levels, camp, nursery and events.
std::vector<std::string> FindLevelFolders();

void CheckBoards(const std::vector<std::string>& levels);
void CheckTexts();
void CheckRules(const std::vector<std::string>& levels);
// Every card of the album can be opened: something gives what it shows.
void CheckAlbum();
// Looks up everything that the cells named.
void ResolveNames(const std::vector<std::string>& levels);

// Takes down a fault at the record of that name, by the record's line; `table` is the name below "Data\".
void FaultAt(std::string_view table, std::string_view recordName, const std::string& reason);

} // namespace Purrfold
