/*
 * Ties each season quest to its season, its three rewards and its first day, and gives the quest
 * the condition that opens it. The quests are loaded before the table is read, because its rows
 * look them up and change them. Each row then goes into two indexes, one by season and one by
 * quest name.
 */
#include "data/catalogue/SeasonQuestLoader.h"

#include "data/catalogue/QuestLoader.h"
#include "data/catalogue/RecordReader.h"
#include "data/catalogue/SeasonsLoader.h"
#include "data/formats/ConditionParser.h"

namespace Purrfold {

namespace {

// Throws instead of returning null, so a stored binding has all three rewards.
const RewardData& FindReward(const RecordReader& row, int cell, const std::string& quest) {
    if (const RewardData* reward = row.Reward(cell)) return *reward;
    throw std::runtime_error("Reward " + row.Text(cell) + " for quest " + quest + " not found");
}

} // namespace

SeasonQuestLoader::SeasonQuestLoader()
    : _quests(QuestLoader::LoadSeasonQuests()) {
    ReadTable("Seasons\\season_quests", [this](const RecordReader& row) {
        const std::string seasonName = row.Text(0), questName = row.Text(1);
        SeasonQuestData binding;
        binding.Season = SeasonsLoader::Instance().Get(seasonName);
        if (!binding.Season) throw std::runtime_error("Season for quest not found " + seasonName);
        QuestData* quest = _quests.Find(questName);
        if (!quest) throw std::runtime_error("Season quest not found " + questName);
        // Must come before SetCondition and _bySeason, or a repeated row would already have
        // changed the quest and its season's list.
        if (_bindings.Contains(questName)) throw std::runtime_error("Season quest listed twice " + questName);
        binding.Quest = quest;
        binding.FreeReward = &FindReward(row, 2, questName);
        binding.GoldReward = &FindReward(row, 3, questName);
        binding.PlatinumReward = &FindReward(row, 4, questName);
        // Cell 5 counts days from the season's start: 0 is the start itself, and 7 for a season of
        // 1 March gives 8 March.
        binding.StartDate = binding.Season->StartDate.PlusDays(row.Int(5));
        // Binding and quest share this one condition object.
        binding.Condition =
            std::make_shared<DateConditionData>(ConditionSign::GREATER, binding.StartDate, false);
        // Subscribers need not wait for the day.
        quest->SetCondition(
            {{binding.Condition}, ConditionParser::ParseOrElement("prep.is_season_subscribed")});

        _bySeason[seasonName].push_back(quest);
        _bindings.Set(questName, std::move(binding));
    });
}

const std::vector<const QuestData*>* SeasonQuestLoader::GetSeasonQuests(std::string_view seasonName) const {
    const auto quests = _bySeason.find(seasonName);
    return quests == _bySeason.end() ? nullptr : &quests->second;
}

} // namespace Purrfold
