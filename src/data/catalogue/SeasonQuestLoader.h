// Which season each season quest belongs to, what it pays there and from which day on.
#pragma once

#include "data/catalogue/EventData.h"
#include "data/catalogue/QuestData.h"
#include "data/tables/CatalogueLoader.h"

namespace Purrfold {

struct SeasonQuestData {
    const SeasonData* Season = nullptr;
    const QuestData* Quest = nullptr;
    const RewardData* FreeReward = nullptr;
    const RewardData* GoldReward = nullptr;
    const RewardData* PlatinumReward = nullptr;
    std::shared_ptr<const DateConditionData> Condition; // holds once StartDate has passed
    ServerTime StartDate;
};

class SeasonQuestLoader : public CatalogueLoader<SeasonQuestLoader> {
public:
    SeasonQuestLoader();

    // None for a season without quests.
    const std::vector<const QuestData*>* GetSeasonQuests(std::string_view seasonName) const;
    const SeasonQuestData* Get(std::string_view questName) const { return _bindings.Find(questName); }
    const std::vector<SeasonQuestData*>& GetAll() const { return _bindings.InOrder(); }

private:
    QuestMap _quests;
    std::map<std::string, std::vector<const QuestData*>, std::less<>> _bySeason;
    NameMap<SeasonQuestData> _bindings;
};

} // namespace Purrfold
