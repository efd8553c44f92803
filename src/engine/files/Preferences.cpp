#include "engine/files/Preferences.h"

#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/files/DataFolder.h"
#include "engine/files/SafeFile.h"

#include <nlohmann/json.hpp>

namespace Purrfold {

using Json = nlohmann::json;

Preferences::Preferences()
    : Preferences(Service<DataFolder>() / "preferences.json") {}

Preferences::Preferences(std::filesystem::path file)
    : _file(std::move(file))
    , _previous(_file) {
    _previous.replace_filename(_file.stem().string() + "-previous" + _file.extension().string());
    if (!Load(_file)) Load(_previous);
}

Preferences::~Preferences() {
    Flush();
}

// True as well when there is nothing to load.
bool Preferences::Load(const std::filesystem::path& path) {
    const SafeFile file(path);
    if (!file.Exists()) return path != _file || !SafeFile(_previous).Exists();
    const auto text = file.Read();
    const Json json = text ? Json::parse(*text, nullptr, false) : Json();
    if (!json.is_object()) {
        const auto aside = file.SetAside();
        LogError("[Preferences] " + path.string() + " is unreadable; " +
                 (aside ? "kept as " + aside->string() : aside.Reason()));
        return false;
    }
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

bool Preferences::Flush() {
    if (!_changed) return true;
    Json json = Json::object();
    for (const auto& [key, value] : _values)
        std::visit([&, &name = key](const auto& v) { json[name] = v; }, value);
    const auto written = SafeFile(_file).KeepPreviousAs(_previous).Write(
        json.dump(1, ' ', false, Json::error_handler_t::replace));
    if (!written) LogError("[Preferences] " + written.Reason());
    _changed = !written;
    return bool(written);
}

} // namespace Purrfold
