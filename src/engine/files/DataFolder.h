// The player's own folder for saves, preferences and logs. Nobody else may read it.
#pragma once

#include <filesystem>

namespace Purrfold {

class DataFolder {
public:
    // $PURRFOLD_DATA if set, else "purrfold" in the user's data home.
    DataFolder();
    explicit DataFolder(std::filesystem::path path);

    const std::filesystem::path& Path() const { return _path; }
    std::filesystem::path operator/(const std::filesystem::path& name) const { return _path / name; }

private:
    std::filesystem::path _path;
};

} // namespace Purrfold
