// The quests of each source. Nothing is kept: every call reads the tables again and gives new records.
#pragma once

#include "data/catalogue/QuestData.h"

namespace Purrfold {

class QuestLoader {
public:
    // Empty when the folder has no "quests" table.
    static QuestMap LoadLevelQuests(const std::string& levelName);
    static QuestMap LoadPlayerQuests();
    static QuestMap LoadSeasonQuests();
    static QuestMap LoadDailyQuests();
};

} // namespace Purrfold
