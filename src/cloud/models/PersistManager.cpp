/*
 * Runs saves and restores of the registered models one after the other, so that no two of them
 * overlap. Each call waits until _busy is empty and then holds a Turn, whose end wakes those who
 * wait. A save takes just the models marked by Invalidate; a restore leads each model through the
 * queue of sources in order. Losing focus starts a save of everything marked.
 */
#include "cloud/models/PersistManager.h"

#include "cloud/models/DataSources.h"
#include "engine/scene/Stage.h"

#include <algorithm>

namespace Purrfold {

// Over when it goes, however the work ends.
struct PersistManager::Turn {
    explicit Turn(PersistManager& manager)
        : busy(manager._busy) {
        busy.emplace();
    }
    ~Turn() {
        // The order matters: _busy must be empty before Complete wakes the waiters, or they would
        // find it still taken. The copy keeps the source at hand after the reset.
        const TaskSource<> over = *busy;
        busy.reset();
        over.Complete();
    }
    Turn(const Turn&) = delete;
    std::optional<TaskSource<>>& busy;
};

PersistManager::PersistManager()
    : _saveSources{LocalJsonDataSource::Name}
    , _restoreQueue{{OldSaveDataSource::Name, DataBehaviour::Update},
                    {LocalJsonDataSource::Name, DataBehaviour::Update}} {
    _life += Service<Stage>().focusChanged.Connect([this](bool hasFocus) {
        // The manager goes in as a parameter because a coroutine keeps its parameters, while the
        // captures of this temporary lambda would be gone after its first wait.
        if (!hasFocus && !_models.empty())
            _life += Spawn([](PersistManager& manager) -> Task<> { co_await manager.Save(); }(*this));
    });
}

void PersistManager::Add(Model& model) {
    // Only the address is kept, so a model has to be removed before it is destroyed.
    _models.push_back(&model);
}
void PersistManager::Remove(Model& model) {
    std::erase(_models, &model);
}
void PersistManager::Invalidate(const std::string& modelKey) {
    _invalidated.insert(modelKey);
}

bool PersistManager::AddRestoreDataSource(std::string dataSourceKey, DataBehaviour behaviour, Place place) {
    if (std::ranges::count(_restoreQueue, dataSourceKey, [](const auto& one) { return one.first; }) > 0)
        return false;
    _restoreQueue.insert(place == Place::First ? _restoreQueue.begin() : _restoreQueue.end(),
                         {std::move(dataSourceKey), behaviour});
    return true;
}
bool PersistManager::AddSaveDataSource(std::string dataSourceKey) {
    return _saveSources.insert(std::move(dataSourceKey)).second;
}
bool PersistManager::RemoveSaveDataSource(const std::string& dataSourceKey) {
    return _saveSources.erase(dataSourceKey) > 0;
}

Task<> PersistManager::WaitForTurn() {
    // A loop, since several may wait for the same turn: the first to wake takes the next one, and
    // the others find _busy set again.
    while (_busy) {
        const TaskSource<> busy = *_busy;
        co_await busy;
    }
}

std::vector<Model*> PersistManager::Find(const std::string& modelKey) const {
    if (modelKey.empty()) return _models;
    std::vector<Model*> found;
    std::ranges::copy_if(_models, std::back_inserter(found),
                         [&](const Model* model) { return model->Key() == modelKey; });
    return found;
}

Task<bool> PersistManager::Restore(std::string modelKey, Silent silent) {
    // Checked outside the coroutine, so the caller gets the exception from the call itself and not
    // from the task.
    if (_restoreQueue.empty())
        throw std::logic_error("Persistent Manager hasn't Data Sources for restoring the Model.");
    return RestoreInTurn(std::move(modelKey), silent);
}

Task<bool> PersistManager::RestoreInTurn(std::string modelKey, Silent silent) {
    co_await WaitForTurn();
    const Turn turn(*this);
    const auto models = Find(modelKey);
    bool isDone = !models.empty();
    // A copy, because sources may be added to the queue while a restore is waiting.
    const auto queue = _restoreQueue;
    for (Model* model : models)
        for (const auto& [source, behaviour] : queue) {
            try {
                // A source that fails does not end the loop: the remaining sources are still
                // tried, and the result stays false.
                isDone &= co_await model->RestoreFromDataSource(source, behaviour, silent);
            } catch (const NotSupportedDataVersion&) {
                notSupportedDataVersion();
                isDone = false;
            } catch (const std::exception& error) {
                LogError(std::string("[PersistManager] ") + error.what());
                isDone = false;
            }
        }
    co_return isDone;
}

Task<bool> PersistManager::Save(std::string modelKey) {
    if (_saveSources.empty())
        throw std::logic_error("Persistent Manager hasn't Data Sources for saving the Model.");
    return SaveInTurn(std::move(modelKey));
}

Task<bool> PersistManager::SaveInTurn(std::string modelKey) {
    co_await WaitForTurn();
    const Turn turn(*this);
    const auto models = Find(modelKey);
    bool isDone = !models.empty();
    for (Model* model : models) {
        // A model that is not marked is skipped without harm to the result, so saving unchanged
        // models gives true.
        const std::string key = model->Key();
        // Changed again while it is saved, it is saved again.
        if (_invalidated.erase(key) == 0) continue;
        std::vector<Task<bool>> saving; // all begin at once
        for (const std::string& source : _saveSources)
            saving.push_back(model->SaveToDataSource(source));
        // One failed place is enough to mark the model again, and the next save then writes it to
        // all places, also to those that already took it.
        bool isSaved = true;
        for (Task<bool>& one : saving)
            isSaved &= co_await one;
        if (isSaved) continue;
        _invalidated.insert(key);
        LogWarning("The Model [" + key + "] wasn't save successfully.");
        isDone = false;
    }
    co_return isDone;
}

} // namespace Purrfold
