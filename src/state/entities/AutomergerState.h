// One automerger on a board: it merges for the player and learns by it.
#pragma once

#include "state/entities/CatState.h"

namespace Purrfold {

struct AutomergerTypeSettings;
struct AutomergerLevelSettings;
struct AutomergerViewSettings;

enum class AutomergerStatus { ACTIVE = 1, SLEEP = 2 };

struct AutomergerState final : ISubscription, IFactoryState {
    AutomergerState() = default; // to be read
    AutomergerState(std::string typeName, AutomergerStatus status, int stamina, int experience,
                    std::vector<std::string> itemsDisabledFromMerge, BoardPosition position);

    std::string TypeName; // key of its type's settings
    int Stamina = 0;      // merges left before it sleeps
    std::vector<std::string> ItemsDisabledFromMerge;
    BoardPosition Position;
    int ResourceSpent = 0; // all values that its experience had since it last slept, added up
    Ref<Mortal> Script;

    Signal<AutomergerState&> UpgradeEvent;
    Signal<AutomergerStatus> StatusChangedEvent; // told before the change
    Signal<int> ExperienceChangedEvent;

    AutomergerStatus Status() const { return _status; }
    void SetStatus(AutomergerStatus status);
    bool IsSleeping() const { return _status == AutomergerStatus::SLEEP; }
    int Experience() const { return _experience; }
    void SetExperience(int experience);

    const AutomergerTypeSettings* GetTypeData() const;
    const AutomergerLevelSettings* GetLevelData() const;
    const AutomergerLevelSettings* GetNextLevelData() const; // none at the last level
    const AutomergerLevelSettings* GetPrevLevelData() const;
    const AutomergerLevelSettings* GetLastLevelData() const;
    const AutomergerViewSettings* GetViewData() const;

    void ProceedRemove() override;

    template <class Archive> void Fields(Archive& a);

private:
    AutomergerStatus _status = AutomergerStatus::ACTIVE;
    int _experience = 0;
};

} // namespace Purrfold
