#pragma once

#include "cloud/models/Model.h"
#include "engine/base/Signal.h"

#include <set>
#include <vector>

namespace Purrfold {

// Saves models that have changed to all places at once, and restores them from one place after the other. One
// such work at a time; the others wait for their turn.
class PersistManager {
public:
    PersistManager(); // saves when the player looks away from the game

    void Add(Model& model);
    void Remove(Model& model);
    Signal<> notSupportedDataVersion;

    void Invalidate(const std::string& modelKey); // it has changed
    // One model, or all without a key. True when all of it worked; false, too, when there is no such model.
    // Both throw when there is no place to go to.
    Task<bool> Save(std::string modelKey = {});
    Task<bool> Restore(std::string modelKey = {}, Silent silent = Silent::No);

    enum class Place { First, Last };
    // Each says whether anything changed.
    bool AddRestoreDataSource(std::string dataSourceKey, DataBehaviour behaviour, Place place = Place::Last);
    bool AddSaveDataSource(std::string dataSourceKey);
    bool RemoveSaveDataSource(const std::string& dataSourceKey);

private:
    struct Turn;
    Task<> WaitForTurn();
    Task<bool> SaveInTurn(std::string modelKey);
    Task<bool> RestoreInTurn(std::string modelKey, Silent silent);
    std::vector<Model*> Find(const std::string& modelKey) const;

    std::vector<Model*> _models;
    std::set<std::string> _invalidated, _saveSources;
    std::vector<std::pair<std::string, DataBehaviour>> _restoreQueue;
    std::optional<TaskSource<>> _busy;
    Lifetime _life;
};

} // namespace Purrfold
