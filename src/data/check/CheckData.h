// Checks every table that the game reads. Each fault names its place: `items.csv:14: merge result "yarn_9"
// does not exist (Merge)`.
//
// CheckData opens all loaders while the DataReport gathers what they find; KnownNames then looks up whatever
// the cells mentioned; the other files of this folder check what holds between tables: boards, texts and
// rules.
#pragma once

#include "engine/files/Resources.h"

#include <string>
#include <vector>

namespace Purrfold {

std::vector<std::string> CheckData(const Resources& resources);
// Tables that are missing or were cut off, of those that "fewest_lines" lists: all of the game's.
std::vector<std::string> FindCutTables(const Resources& resources);
// And constants that nobody wrote down.
std::vector<std::string> FindLostParts(const Resources& resources);

} // namespace Purrfold
