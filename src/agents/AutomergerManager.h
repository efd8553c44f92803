// The automergers of the board in play.
#pragma once

#include "agents/Automerger.h"

namespace Purrfold {

class AutomergerManager {
public:
    explicit AutomergerManager(WorldAgents& agents)
        : _agents(agents) {}
    static AutomergerManager* Find(); // of the board in play; may be none
    void Init();
    void Update(float seconds);

    std::shared_ptr<AutomergerState> AddAutomerger(const AutomergerTypeSettings& type,
                                                   AutomergerStatus status, Vec2 place);
    bool RemoveAutomerger(AutomergerState& state);
    bool ActivateAutomerger(AutomergerState& state);   // false: it does not live here
    bool DeactivateAutomerger(AutomergerState& state); // it stops as soon as it can
    std::shared_ptr<AutomergerState> GetAutomergerByType(std::string_view type) const; // none: not unlocked

    const std::vector<std::unique_ptr<Automerger>>& All() const { return _automergers; }
    Automerger* Find(const AutomergerState& state) const;
    std::optional<CellCoords> GetAutomergerHouse() const;

    void ReportStart(const AutomergerState& state) const;
    void ReportStop(const AutomergerState& state, int resourceSpent, const std::string& changeType) const;

    Signal<Automerger&> AutomergerAdded, AutomergerRemoved;       // for the view
    Signal<const std::shared_ptr<AutomergerState>&> LevelReached; // the interface celebrates it

private:
    Automerger& Register(std::shared_ptr<AutomergerState> state);
    void RemoveDuplicateAutomergers();
    void OnUpgrade(AutomergerState& state);

    WorldAgents& _agents;
    std::vector<std::unique_ptr<Automerger>> _automergers;
    Lifetime _life;
    float _untilStart = 2;
};

} // namespace Purrfold
