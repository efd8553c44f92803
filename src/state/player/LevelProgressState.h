// What the player has reached in each level of the world map.
#pragma once

#include "framework/observe/EntityList.h"

#include <map>
#include <memory>
#include <string>

namespace Purrfold {

enum class LevelProgressStatus { NONE = 0, ACTIVE = 1, FINISHED = 2, FAILED = 3, RESTART = 4 };

struct LevelProgressState {
    LevelProgressState() = default; // to be read
    explicit LevelProgressState(std::string name)
        : Name(std::move(name))
        , LevelHintsEnabled(true) {}

    std::string Name;
    LevelProgressStatus Status = LevelProgressStatus::NONE; // ACTIVE: entered, and perhaps left unfinished
    int MaxPoints = 0, MaxStarCount = 0;
    int MinTime = 0; // seconds; 0: never finished
    int CycleWinCount = 0, CyclesCount = 0, CycleStep = 0;
    bool LevelHintsEnabled = false;
    std::map<int, int> TimeOnLevelByAttempts; // seconds by the number of plays finished before
    int OvertimePurchasesTotalCount = 0, OvertimeFreeGettingTotalCount = 0;

    // Of this run, for reports.
    struct RunStatistics {
        int AllStepsCount = 0, MergeStepsCount = 0; // since the level began
        int NoCatErrorNum = 0, NoSpaseErrorNum = 0;
        std::map<std::string, int> Cats, Merge, Create, Tap;
    } Run;

    Signal<const LevelProgressState&> CountEvent;

    int Count() const { return _count; } // times completed
    void SetCount(int count);
    bool WasEverSuccessfullyFinished() const { return _count > 0 || MaxPoints > 0; }
    int OvertimeGettingALLTotalCount() const {
        return OvertimePurchasesTotalCount + OvertimeFreeGettingTotalCount;
    }

    void IncreaseTimeOnLevelByAttempts(int attempt, int seconds) {
        TimeOnLevelByAttempts[attempt] += seconds;
    }
    void ResetTimeOnLevel(int attempt) { TimeOnLevelByAttempts.erase(attempt); }
    double GetTimeOnLevel(int attempt) const; // not a number when there was none

    template <class Archive> void Fields(Archive& a);

private:
    int _count = 0;
};

class LevelProgressStateList : public EntityList<std::shared_ptr<LevelProgressState>> {
public:
    int UniqueCompletedLevels() const;
    int CompletedLevels() const; // each as often as it was completed
    std::shared_ptr<LevelProgressState> GetLevelByName(std::string_view name) const;
};

// Set by a level's end and by popups, taken up by the world map when it opens.
struct MapErrands {
    bool JustFinished = false;   // a level for the first time: play the arrival at the next one
    bool OpenLastWindow = false; // the last level's window
};

} // namespace Purrfold
