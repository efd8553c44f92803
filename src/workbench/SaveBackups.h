// Copies of a player's progress, each a zip that can be passed on.
#pragma once

#include "engine/base/Result.h"
#include "engine/time/Task.h"
#include "state/save/CloudPackage.h"

#include <filesystem>
#include <vector>

namespace Purrfold::SaveBackups {

struct Backup {
    std::string name;
    std::filesystem::path path;
};

// The preference "saves folder"; without it a folder in the game's data.
std::filesystem::path Folder();
std::vector<Backup> List(); // by name
std::string NameOfNow();    // "26.12.25 18-10-03"

// What the player has at this moment. A name that is taken gets a number.
Task<Result<Done>> Make(std::string name);
Result<Done> Rename(const Backup& backup, const std::string& name); // not to one that is taken
Result<Done> Delete(const Backup& backup);

// Nothing but a whole and readable save is given back.
Result<CloudSaveObject> Read(const std::filesystem::path& path);
// It takes the place of all progress, and the game begins again with it. Fails with everything as it was.
Result<Done> Restore(const std::filesystem::path& path);

} // namespace Purrfold::SaveBackups
