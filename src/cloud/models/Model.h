// Things that are saved by themselves, in one or more places: a `Model` names for each place the pipeline
// that turns it into text and back. `PersistManager` decides when.
//
//     struct Diary final : Model { ... std::string Key() const override { return "diary"; } };
//     Diary diary;   auto kept = manager.Add(diary);   manager.Invalidate("diary");   co_await
//     manager.Save();
#pragma once

#include "engine/time/Task.h"

#include <stdexcept>
#include <string>
#include <utility>

namespace Purrfold {

// How restored data meets what the model has.
enum class DataBehaviour { Append = 0, Update = 1 };
enum class Silent { No, Yes }; // nobody is told of the change

// Thrown by a pipeline that cannot read data of this age.
struct NotSupportedDataVersion : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct StoredText {
    std::string text = {};
    std::int64_t version = 0; // 0: nothing is stored
};

class IDataSource {
public:
    virtual ~IDataSource() = default;
    virtual std::string Key() const = 0;
    virtual Task<StoredText> GetData(std::string key) = 0;
    virtual Task<bool> SetData(std::string text, std::string key, std::int64_t version) = 0;
};

class IDataPipeline {
public:
    virtual ~IDataPipeline() = default;
    virtual Task<bool> Save() = 0;
    virtual Task<bool> Restore(DataBehaviour behaviour, Silent silent) = 0;
};

// What a model's pipeline to one place has to know.
class IDataProcessor {
public:
    virtual ~IDataProcessor() = default;
    struct Extract {
        std::string text;
        std::int64_t version = 1;
        std::string storageKey;
    };
    virtual Extract ExtractData() = 0;
    virtual bool ApplyData(const StoredText& data, DataBehaviour behaviour, Silent silent) = 0;
};

class DataPipeline final : public IDataPipeline {
public:
    DataPipeline(std::string modelKey, IDataProcessor& processor, IDataSource& source)
        : _modelKey(std::move(modelKey))
        , _processor(processor)
        , _source(source) {}

    Task<bool> Save() override;
    // True with nothing applied when nothing is stored.
    Task<bool> Restore(DataBehaviour behaviour, Silent silent) override;

private:
    std::string _modelKey;
    IDataProcessor& _processor;
    IDataSource& _source;
};

class Model {
public:
    virtual ~Model() = default;
    virtual std::string Key() const = 0;
    virtual IDataPipeline* GetDataPipelineForDataSource(const std::string& dataSourceKey) = 0;

    Task<bool> SaveToDataSource(std::string dataSourceKey);
    Task<bool> RestoreFromDataSource(std::string dataSourceKey, DataBehaviour behaviour, Silent silent);
};

} // namespace Purrfold
