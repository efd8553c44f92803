/*
 * Keeps the player's levels in step with the catalogue and counts what he completes and learns.
 * GetNextLevel first calls UpdateLastLevel, which appends the level that NextLevelFor picks.
 * UpdateAllLevels instead fills gaps between levels that the player already has.
 */
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/LevelLoader.h"
#include "state/board/LevelJState.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"

namespace Purrfold {

std::shared_ptr<LevelProgressState> PlayerJState::CurrentLevel() const {
    return GetLevelByName(Service<Location>().Level());
}

namespace {

// The level that the player may play after those that he has.
std::optional<std::string> NextLevelFor(const LevelProgressStateList& levels) {
    const auto& catalogue = LevelLoader::Instance();
    if (levels.IsEmpty()) return catalogue.GetFirstLevel();
    // The last level has to be won before its successor opens. If the catalogue no longer knows
    // it, the search goes backwards without asking for a win: with A, B and a dropped X held, and
    // A, B, C in the catalogue, B leads to C.
    const auto& last = *levels[levels.Count() - 1];
    if (catalogue.GetLevelIndex(last.Name) != -1)
        return last.WasEverSuccessfullyFinished() ? catalogue.GetNextLevel(last.Name) : std::nullopt;
    // The tables have dropped that level: go on from the latest that they still know.
    for (std::size_t i = levels.Count(); i-- > 0;)
        if (auto next = catalogue.GetNextLevel(levels[i]->Name); next && !levels.GetLevelByName(*next))
            return next;
    return std::nullopt;
}

} // namespace

bool PlayerJState::UpdateLastLevel() {
    const auto next = NextLevelFor(Levels);
    if (!next) return false;
    Levels.Add(std::make_shared<LevelProgressState>(*next));
    return true;
}

void PlayerJState::UpdateAllLevels() {
    const auto& names = LevelLoader::Instance().GetAllLevels();
    bool selectedWasPassed = false;
    // Count grows with each insertion, and levels beyond the known end are left to
    // UpdateLastLevel: A and C held against A, B, C, D gain B but not D.
    for (std::size_t i = 0; i < names.size() && i < Levels.Count(); ++i) {
        selectedWasPassed = selectedWasPassed || names[i] == SelectedLevel;
        // A level held at another place is skipped, or it would be in the list twice.
        if (Levels[i]->Name == names[i] || GetLevelByName(names[i])) continue;
        Levels.Silent().insert(Levels.Silent().begin() + std::ptrdiff_t(i),
                               std::make_shared<LevelProgressState>(names[i]));
        // If C is selected and B is inserted before it, B becomes the selected level.
        if (!selectedWasPassed) SelectedLevel = names[i];
    }
}

std::optional<std::string> PlayerJState::GetNextLevel() {
    UpdateLastLevel();
    if (Levels.IsEmpty()) return std::nullopt;
    const auto& last = *Levels[Levels.Count() - 1];
    // Still finished after the update above means that no further level was found.
    if (last.Status == LevelProgressStatus::FINISHED) return std::nullopt;
    return last.Name;
}

void PlayerJState::IncreaseCompleteLevelCount(const std::string& levelName) {
    const auto level = GetLevelByName(levelName);
    if (!level) throw std::logic_error("[PlayerJState] the player never reached " + levelName);
    // Listeners of CountEvent run inside this call and still see the old
    // TotalCompletedLevelsCount.
    level->SetCount(level->Count() + 1);
    ++TotalCompletedLevelsCount;
    SetUserProperty("total_level_completed_count", TotalCompletedLevelsCount);
}

void PlayerJState::ItemAddedToCollection(const std::string& name) {
    const LevelJState* board = Service<Location>().LevelState;
    const bool isKnown =
        std::find(KnownItemsAndCats.begin(), KnownItemsAndCats.end(), name) != KnownItemsAndCats.end();
    // Without a board, items are still learnt; on a finished board they are not.
    if (isKnown || (board && board->IsFinished)) return;
    LogInfo("Item " + name + " added to collection");
    KnownItemsAndCats.push_back(name);
    Service<IGameLogging>().OnNewItemLearned(name, false);
    // Comes last, so that whoever hears of the change finds the name among the known ones.
    ItemsAndCatsReadyForTap.Add(name);
}

void PlayerJState::CountPreset(const std::string& name, int count) {
    // A new preset starts at the given count: two calls with 2 store 2, then 4.
    if (PresetCounters.Contains(name))
        PresetCounters.Increment(name, count);
    else
        PresetCounters.Add(name, CommonCounter(name, count));
}

int PlayerJState::GetHealedFieldsCount() const {
    // A missing counter gives 0, so the start cells alone are the least for a camp where nothing
    // was healed; 12 of them and a counter of 3 give 15.
    return ConstantsLoader::Instance().Get().CampStartCellsCount +
           Counters.GetCounterValue("camp_healed_fields");
}

} // namespace Purrfold
