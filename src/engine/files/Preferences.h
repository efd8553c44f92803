// Small values that outlive the program: switches, tokens, "was shown". Progress belongs into saves.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>

namespace Purrfold {

class Preferences {
public:
    using Value = std::variant<bool, std::int64_t, double, std::string>;

    Preferences(); // in the player's data folder
    explicit Preferences(std::filesystem::path file);
    ~Preferences(); // flushes

    // The fallback also answers for a value of another kind.
    bool GetFlag(std::string_view key, bool fallback = false) const { return Get(key, fallback); }
    std::int64_t GetInt(std::string_view key, std::int64_t fallback = 0) const { return Get(key, fallback); }
    double GetNumber(std::string_view key, double fallback = 0) const { return Get(key, fallback); }
    std::string GetText(std::string_view key, std::string fallback = {}) const {
        return Get(key, std::move(fallback));
    }
    bool Has(std::string_view key) const { return _values.contains(key); }

    void Set(std::string_view key, Value value);
    void Remove(std::string_view key);
    // On disk when this returns true. Without a change it costs nothing.
    bool Flush();
    // The same for another thread, so that no frame waits for the disk. Null when nothing has changed.
    std::function<bool()> WriteLater();

private:
    struct File; // may still be written when the preferences are gone
    template <class T> T Get(std::string_view key, T fallback) const {
        const auto found = _values.find(key);
        const T* value = found == _values.end() ? nullptr : std::get_if<T>(&found->second);
        return value ? *value : fallback;
    }
    bool Load(const std::filesystem::path& file);

    std::shared_ptr<File> _file;
    std::map<std::string, Value, std::less<>> _values;
    bool _changed = false;
    int _version = 0; // of what is to be written
};

} // namespace Purrfold
