/*
 * Reads and writes models as text under a key, either in local JSON files or in the remote
 * database. Local files lie in one folder for each version, and the newest folder decides what is
 * read and which version may be written. The remote source passes calls on only while the player
 * is logged in and the connection check holds.
 */
#include "cloud/models/DataSources.h"

#include "cloud/models/PFDatabase.h"
#include "engine/files/DataFolder.h"
#include "engine/files/SafeFile.h"
#include "state/outside/Account.h"

#include <charconv>

namespace Purrfold {

namespace fs = std::filesystem;

// Only folders whose whole name is a number above zero count: of "7", "12" and "12a" the result is
// 12, as parsing "12a" stops before its end. A missing data folder sets the error code instead of
// throwing, and the result is empty.
std::optional<std::int64_t> LocalJsonDataSource::NewestVersion() {
    std::optional<std::int64_t> newest;
    std::error_code missing;
    for (const auto& entry : fs::directory_iterator(Service<DataFolder>() / "data", missing)) {
        const std::string name = entry.path().filename().string();
        std::int64_t version = 0;
        const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), version);
        if (error == std::errc() && end == name.data() + name.size() && version > newest.value_or(0) &&
            entry.is_directory(missing))
            newest = version;
    }
    return newest;
}

fs::path LocalJsonDataSource::PathOf(std::int64_t version, const std::string& key) {
    return Service<DataFolder>() / ("data/" + std::to_string(version) + "/" + key + ".json");
}

Task<StoredText> LocalJsonDataSource::GetData(std::string key) {
    const auto version = NewestVersion();
    // A missing file is an ordinary case and gives an empty text, while one that exists but can't
    // be read throws.
    if (!version || !SafeFile(PathOf(*version, key)).Exists()) co_return StoredText{};
    const auto text = SafeFile(PathOf(*version, key)).Read();
    if (!text) throw std::runtime_error(text.Reason());
    co_return StoredText{*text, *version};
}

Task<bool> LocalJsonDataSource::SetData(std::string text, std::string key, std::int64_t version) {
    // Nothing is written for an empty text, so what was stored before stays.
    if (text.empty()) co_return true;
    const auto newest = NewestVersion();
    // Once a version exists, only that one can be written: with 5 as the newest, both 4 and 6 are
    // refused. The first save may have any version.
    if (newest && version != *newest) {
        LogError(version < *newest ? "Saving Data version is less than already existing."
                                   : "Nobody has said what becomes of data of older versions.");
        co_return false;
    }
    const fs::path path = PathOf(version, key);
    std::error_code failed;
    // The error code only keeps this from throwing; a folder that couldn't be made shows up as a
    // failed write below.
    fs::create_directories(path.parent_path(), failed);
    const auto written = SafeFile(path).KeepPreviousAs(path.string() + ".backup").Write(text);
    if (!written) LogError(written.Reason());
    co_return bool(written);
}

// The login is tested first, so the connection is checked only for a player who is logged in.
bool RemoteDBDataSource::IsWithinReach() {
    return Service<ISocialLogin>().IsLoggedIn() && CheckConnectionInternal();
}

Task<StoredText> RemoteDBDataSource::GetData(std::string key) {
    if (!IsWithinReach()) co_return StoredText{};
    co_return co_await _database.Read(std::move(key));
}

Task<bool> RemoteDBDataSource::SetData(std::string text, std::string key, std::int64_t version) {
    // Being out of reach counts as no failure, so true doesn't prove that the text was stored
    // remotely.
    if (!IsWithinReach()) co_return true;
    co_return co_await _database.Write(std::move(text), std::move(key), version);
}

} // namespace Purrfold
