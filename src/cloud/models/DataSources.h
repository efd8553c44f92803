// Where models are kept.
#pragma once

#include "cloud/models/Model.h"
#include "online/RemoteAPIServiceBase.h"

#include <filesystem>
#include <optional>

namespace Purrfold {

class PFDatabase;

// A file for each model: "data", the data's version, the key and ".json". The one before stays beside it.
class LocalJsonDataSource final : public IDataSource {
public:
    static constexpr const char* Name = "local_json_ds";
    std::string Key() const override { return Name; }
    Task<StoredText> GetData(std::string key) override;
    // Never below the newest version that is there. No model has needed a step up yet: the first that does
    // decides what becomes of the others.
    Task<bool> SetData(std::string text, std::string key, std::int64_t version) override;

private:
    static std::optional<std::int64_t> NewestVersion();
    static std::filesystem::path PathOf(std::int64_t version, const std::string& key);
};

// Games from before there were models: they have nothing for them.
class OldSaveDataSource final : public IDataSource {
public:
    static constexpr const char* Name = "old_save_ds";
    std::string Key() const override { return Name; }
    Task<StoredText> GetData(std::string) override { co_return StoredText{}; }
    Task<bool> SetData(std::string, std::string, std::int64_t) override {
        throw std::logic_error("[OldSaveDataSource] nothing is saved there any more");
    }
};

// The backend, for a player who is logged in. For others it has nothing and takes everything.
class RemoteDBDataSource final : public IDataSource, private RemoteAPIServiceBase {
public:
    static constexpr const char* Name = "remote_db_ds";
    explicit RemoteDBDataSource(PFDatabase& database)
        : _database(database) {}
    std::string Key() const override { return Name; }
    Task<StoredText> GetData(std::string key) override;
    Task<bool> SetData(std::string text, std::string key, std::int64_t version) override;

private:
    static bool IsWithinReach();
    PFDatabase& _database;
};

} // namespace Purrfold
