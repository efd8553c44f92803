/*
 * Holds the player's settings in memory and stores them as a JSON object, with the file before as
 * a reserve. Set and Remove only note a change. WriteLater turns the values into text at once and
 * hands back a job that does the slow writing, while Flush runs such a job on the spot. Versions
 * keep jobs that run out of order from undoing each other.
 */
#include "engine/files/Preferences.h"

#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/files/DataFolder.h"
#include "engine/files/SafeFile.h"

#include <nlohmann/json.hpp>

#include <atomic>
#include <mutex>

namespace Purrfold {

using Json = nlohmann::json;

// Shared with the write jobs. The lock lets one job write at a time; `written` is atomic because
// WriteLater reads it without the lock.
struct Preferences::File {
    const std::filesystem::path path, previous;
    std::mutex lock = {};
    std::atomic<int> written = 0; // version

    // Whoever comes late with older values leaves the newer ones.
    bool Write(const std::string& text, int version) {
        const std::scoped_lock hold(lock);
        // When version 3 is on disk and the job of version 2 comes late, it reports success and
        // leaves the file alone.
        if (version <= written) return true;
        const auto done = SafeFile(path).KeepPreviousAs(previous).Write(text);
        if (done)
            written = version;
        else
            LogError("[Preferences] " + done.Reason());
        return bool(done);
    }
};

Preferences::Preferences()
    : Preferences(Service<DataFolder>() / "preferences.json") {}

Preferences::Preferences(std::filesystem::path file)
    : _file(new File{file,
                     file.parent_path() / (file.stem().string() + "-previous" + file.extension().string())}) {
    // The previous file is read only when the first Load returns false.
    if (!Load(_file->path)) Load(_file->previous);
}

Preferences::~Preferences() {
    Flush();
}

// True as well when there is nothing to load.
bool Preferences::Load(const std::filesystem::path& path) {
    const SafeFile file(path);
    // A missing main file fails only if a previous one exists, which sends the constructor there.
    // With neither, this is a first start and the values stay empty.
    if (!file.Exists()) return path != _file->path || !SafeFile(_file->previous).Exists();
    const auto text = file.Read();
    // With false as its last argument the parser does not throw but gives a value that is no
    // object, so broken and unread files end up in the same branch.
    const Json json = text ? Json::parse(*text, nullptr, false) : Json();
    if (!json.is_object()) {
        const auto aside = file.SetAside();
        LogError("[Preferences] " + path.string() + " is unreadable; " +
                 (aside ? "kept as " + aside->string() : aside.Reason()));
        return false;
    }
    // Whole numbers are tested before numbers in general, since is_number() holds for them too.
    // Nulls, lists and objects are skipped.
    for (const auto& [key, value] : json.items()) {
        if (value.is_boolean())
            _values.emplace(key, value.get<bool>());
        else if (value.is_number_integer())
            _values.emplace(key, value.get<std::int64_t>());
        else if (value.is_number())
            _values.emplace(key, value.get<double>());
        else if (value.is_string())
            _values.emplace(key, value.get<std::string>());
    }
    return true;
}

void Preferences::Set(std::string_view key, Value value) {
    const auto found = _values.find(key);
    // Setting an equal value causes no write. The kind counts as well: a whole 1 and a 1.0 differ.
    if (found != _values.end() && found->second == value) return;
    _values.insert_or_assign(std::string(key), std::move(value));
    _changed = true;
}

void Preferences::Remove(std::string_view key) {
    const auto found = _values.find(key);
    if (found == _values.end()) return;
    _values.erase(found);
    _changed = true;
}

std::function<bool()> Preferences::WriteLater() {
    // `written` lags behind `_version` while a job waits or after one failed, so the values are
    // then offered again even without a new change.
    if (!_changed && _file->written == _version) return nullptr;
    Json json = Json::object();
    for (const auto& [key, value] : _values)
        std::visit([&, &name = key](const auto& v) { json[name] = v; }, value);
    _changed = false;
    // The job carries finished text and never reads `_values`, which may change meanwhile. Invalid
    // UTF-8 is replaced in the dump, which would otherwise throw.
    return [file = _file, version = ++_version,
            text = json.dump(1, ' ', false, Json::error_handler_t::replace)] {
        return file->Write(text, version);
    };
}

bool Preferences::Flush() {
    const auto write = WriteLater();
    // An empty function means that the disk is up to date, which counts as success.
    return !write || write();
}

} // namespace Purrfold
