// The game's own read-only files, asked for by name: tables, layouts, pictures, sounds.
#pragma once

#include "engine/base/Result.h"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Purrfold {

class Resources {
public:
    // Looks beside the program, in the source tree it was built in and in the installed place.
    Resources();
    explicit Resources(std::vector<std::filesystem::path> roots)
        : _roots(std::move(roots)) {}

    // Names have one backslash (or slash) between folders: `Data\Levels\level_1\grid`. The ending is named
    // apart; a table is a "csv". The reason of a failure tells every path searched.
    Result<std::string> LoadText(std::string_view name, std::string_view ending = "csv") const;
    bool Exists(std::string_view name, std::string_view ending = "csv") const {
        return bool(Find(name, ending));
    }
    std::optional<std::filesystem::path> Find(std::string_view name, std::string_view ending) const;

    const std::vector<std::filesystem::path>& Roots() const { return _roots; }
    // Looked through first; tests lay small tables over the real ones.
    void AddFirst(std::filesystem::path root) { _roots.insert(_roots.begin(), std::move(root)); }

private:
    std::vector<std::filesystem::path> _roots;
};

} // namespace Purrfold
