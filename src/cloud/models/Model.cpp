/*
 * Moves a model's data between the model and one place of storage. A save asks the processor for
 * text and hands it to the source; a restore goes the other way. Failures at the source are logged
 * and come back as false.
 */
#include "cloud/models/Model.h"

namespace Purrfold {

Task<bool> DataPipeline::Save() {
    try {
        auto [text, version, storageKey] = _processor.ExtractData();
        co_return co_await _source.SetData(std::move(text), std::move(storageKey), version);
    } catch (const std::exception& error) {
        LogException("DataPipeline", error);
        co_return false;
    }
}

Task<bool> DataPipeline::Restore(DataBehaviour behaviour, Silent silent) {
    StoredText stored;
    try {
        stored = co_await _source.GetData(_modelKey);
    } catch (const std::exception& error) {
        LogException("DataPipeline", error);
        co_return false;
    }
    // This stands outside the try, so a NotSupportedDataVersion from ApplyData passes through and
    // PersistManager can catch it; inside, it would become a plain false.
    co_return stored.version <= 0 || _processor.ApplyData(stored, behaviour, silent);
}

Task<bool> Model::SaveToDataSource(std::string dataSourceKey) {
    if (IDataPipeline* pipeline = GetDataPipelineForDataSource(dataSourceKey))
        co_return co_await pipeline->Save();
    LogError("The Model " + Key() + " has no Pipeline for the [" + dataSourceKey +
             "] DataSource for save the data.");
    // A missing pipeline counts as saved, so PersistManager does not mark the model again because
    // of it; a restore without one gives false.
    co_return true;
}

Task<bool> Model::RestoreFromDataSource(std::string dataSourceKey, DataBehaviour behaviour, Silent silent) {
    if (IDataPipeline* pipeline = GetDataPipelineForDataSource(dataSourceKey))
        co_return co_await pipeline->Restore(behaviour, silent);
    LogWarning("The Model " + Key() + " has no Pipeline for the [" + dataSourceKey +
               "] DataSource for restore the data.");
    co_return false;
}

} // namespace Purrfold
