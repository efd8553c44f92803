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
    // What the game keeps under this name. A folder that somebody made may be full of links: one that leads
    // to no plain file is removed, so that nothing outside is ever written or deleted.
    std::filesystem::path operator/(const std::filesystem::path& name) const;

private:
    std::filesystem::path _path;
};

} // namespace Purrfold
