/*
 * Chooses the data folder, makes it when it is missing, and builds paths inside it. The path is
 * made absolute at once, so a later change of the working directory does not move it.
 */
#include "engine/files/DataFolder.h"

#include "engine/base/Log.h"

#include <cstdlib>

namespace Purrfold {

namespace fs = std::filesystem;

namespace {

fs::path UsualPlace() {
    // An empty variable counts as unset, and a relative XDG_DATA_HOME is passed over for the next
    // choice.
    if (const char* chosen = std::getenv("PURRFOLD_DATA"); chosen && *chosen) return chosen;
    if (const char* home = std::getenv("XDG_DATA_HOME"); home && *home == '/')
        return fs::path(home) / "purrfold";
    if (const char* home = std::getenv("HOME"); home && *home)
        return fs::path(home) / ".local/share/purrfold";
    return fs::current_path() / "purrfold-data";
}

} // namespace

DataFolder::DataFolder()
    : DataFolder(UsualPlace()) {}

DataFolder::DataFolder(fs::path path)
    : _path(fs::absolute(path)) {
    std::error_code failed;
    if (fs::is_directory(_path, failed)) return; // its rights are the player's choice
    fs::create_directories(_path, failed);
    // Only a folder made here gets these rights, which leave none to the group or to others.
    if (!failed) fs::permissions(_path, fs::perms::owner_all, failed);
    if (failed) LogError("[DataFolder] " + _path.string() + " cannot be made: " + failed.message());
}

fs::path DataFolder::operator/(const fs::path& name) const {
    fs::path path = _path;
    for (const fs::path& step : name) {
        path /= step;
        std::error_code failed;
        // Each step is checked before the next is added: for "Logs/log.txt" first "Logs", then the
        // file in it. Removing a link leaves its target alone.
        if (!fs::is_symlink(path, failed) || fs::is_regular_file(path, failed)) continue;
        fs::remove(path, failed);
        LogWarning("[DataFolder] " + path.string() + " led elsewhere: the link is removed");
    }
    return path;
}

} // namespace Purrfold
