/*
 * Packs the progress files of the save folder into one zip and puts such a zip back in their
 * place. Make has the game saved first, then reads, packs and writes. Restore goes the other way:
 * Read checks the whole zip and builds a CloudSaveObject, and only then is the game reloaded with
 * it. IsProgress decides on both ways which files belong to a save, and the name of the zip is the
 * only record of a backup's name.
 */
#include "workbench/SaveBackups.h"

#include "engine/files/DataFolder.h"
#include "engine/files/Packing.h"
#include "engine/files/Preferences.h"
#include "engine/files/SafeFile.h"
#include "engine/time/LocalTime.h"
#include "state/outside/GameScene.h"
#include "state/outside/ProgressSaver.h"
#include "state/save/PlayerPersistence.h"
#include "state/save/SaveFile.h"
#include "state/save/Saves.h"

#include <algorithm>

namespace Purrfold {

namespace fs = std::filesystem;

namespace {

constexpr std::string_view ending = " Save Backup.zip", inside = "Save/";

// Only plain file names pass, so a name can't lead out of the folder. "Monday" becomes "Monday
// Save Backup.zip".
Result<fs::path> PathOf(const std::string& name) {
    if (name.empty() || !IsPlainFileName(name)) return Failure{"\"" + name + "\" can't be a file's name"};
    return SaveBackups::Folder() / (name + std::string(ending));
}

// The player or a board, without the copies that the game keeps for itself.
bool IsProgress(const std::string& name) {
    return IsPlainFileName(name) && name.ends_with(SaveFile::JSON_EXTENSION) &&
           (name == PlayerPersistence::FileName || name.starts_with("level_")) &&
           name.find(SaveFile::RESERVE_POSTFIX) == name.npos && name.find(".broken-") == name.npos;
}

} // namespace

fs::path SaveBackups::Folder() {
    const std::string chosen = Service<Preferences>().GetText("saves folder");
    return chosen.empty() ? Service<DataFolder>() / "Backups" : fs::path(chosen);
}

std::vector<SaveBackups::Backup> SaveBackups::List() {
    std::vector<Backup> backups;
    std::error_code missing;
    // The error code takes the place of exceptions: a folder that does not exist yet gives an
    // empty list, and an error on the way ends the loop with what was found so far.
    for (fs::directory_iterator at(Folder(), missing), end; !missing && at != end; at.increment(missing)) {
        const std::string file = at->path().filename().string();
        // Longer than the ending, not just as long, so that a backup without a name is left out.
        if (file.size() > ending.size() && file.ends_with(ending))
            backups.push_back({file.substr(0, file.size() - ending.size()), at->path()});
    }
    std::ranges::sort(backups, {}, &Backup::name);
    return backups;
}

std::string SaveBackups::NameOfNow() {
    return LocalMoment("%y.%m.%d %H-%M-%S");
}

Task<Result<Done>> SaveBackups::Make(std::string name) {
    auto path = PathOf(name);
    if (!path) co_return Failure{path.Reason()};
    std::error_code missing;
    // The number is put after the name as it was given: "A" is followed by "A (2)" and then "A
    // (3)", not "A (2) (3)".
    for (int number = 2; fs::exists(*path, missing); ++number)
        path = PathOf(name + " (" + std::to_string(number) + ")");
    // The zip is made from the files on disk, so what is still in memory must be written there
    // first.
    const bool isSaved = co_await Service<ProgressSaver>().SaveToDisk("Backup");
    if (!isSaved) co_return Failure{"the game can't be saved now"};
    std::vector<PackedFile> files;
    for (fs::directory_iterator at(GetSaveFolder(), missing), end; !missing && at != end;
         at.increment(missing)) {
        const std::string file = at->path().filename().string();
        if (!IsProgress(file)) continue;
        auto text = SafeFile(at->path()).Read();
        // One unreadable file ends the whole backup. Nothing has been written by then, so no half
        // zip is left in the folder.
        if (!text) co_return Failure{text.Reason()};
        files.push_back({std::string(inside) + file, std::move(*text)});
    }
    const auto packed = Zip(files);
    if (!packed) co_return Failure{packed.Reason()};
    co_return SafeFile(*path).Write(*packed);
}

Result<Done> SaveBackups::Rename(const Backup& backup, const std::string& name) {
    const auto path = PathOf(name);
    if (!path) return Failure{path.Reason()};
    // A link to its own name would fail because the file exists, so an unchanged name is answered
    // before that.
    if (name == backup.name) return Done{};
    std::error_code failed;
    // Unlike a move this never replaces anything.
    fs::create_hard_link(backup.path, *path, failed);
    if (failed) return Failure{"\"" + name + "\" can't be its name: " + failed.message()};
    fs::remove(backup.path, failed);
    return Done{};
}

Result<Done> SaveBackups::Delete(const Backup& backup) {
    std::error_code failed;
    // A file that is already gone is no error for remove, so deleting it twice succeeds.
    fs::remove(backup.path, failed);
    if (failed) return Failure{failed.message()};
    return Done{};
}

Result<CloudSaveObject> SaveBackups::Read(const fs::path& path) {
    // 32 MiB for the zip itself and 128 MiB for what comes out of it, as a small zip can unpack to
    // something huge.
    constexpr std::uintmax_t largest = 32 << 20;
    constexpr UnpackLimit unpacked{std::size_t(128) << 20};
    std::error_code failed;
    // The size is asked for first and sets failed, which the second half then reads; a missing
    // file therefore ends here too.
    if (fs::file_size(path, failed) > largest || failed)
        return Failure{"this is no backup, or far too large"};
    const auto bytes = SafeFile(path).Read();
    if (!bytes) return Failure{bytes.Reason()};
    auto files = Unzip(*bytes, unpacked);
    if (!files) return Failure{files.Reason()};
    CloudSaveObject save;
    save.deviceData.id = "backup"; // another island than the one that is here: none of its boards stays
    for (auto& [name, text] : *files) {
        // A name outside the inner folder turns into an empty one, which IsProgress refuses. A
        // single foreign or unreadable file turns down the whole zip.
        const std::string file = name.starts_with(inside) ? name.substr(inside.size()) : std::string();
        if (!IsProgress(file)) return Failure{"\"" + name + "\" belongs to no save"};
        if (!Saves::CanRead(file, text)) return Failure{"\"" + name + "\" can't be read"};
        if (file == PlayerPersistence::FileName)
            save.jsonPlayer = {file, std::move(text)};
        else
            save.jsonLevels[file] = std::move(text);
    }
    // Can be told only after the loop, since the player's file may stand anywhere in the zip.
    if (save.jsonPlayer.Value.empty()) return Failure{"there is no player in it"};
    return save;
}

Result<Done> SaveBackups::Restore(const fs::path& path) {
    // Read to the end before the reload is asked for, so a bad zip does not disturb the running
    // game.
    auto save = Read(path);
    if (!save) return Failure{save.Reason()};
    // The save is moved into the callback, which owns it from then on. Done means that the reload
    // was accepted; how ReplaceSaves went is told in the log only.
    const bool isBegun = Service<GameScene>().ReloadGame([save = std::move(*save)] {
        if (const auto replaced = ReplaceSaves(save))
            LogInfo("Restore done");
        else
            LogError("[SaveBackups] the saves stay as they were: " + replaced.Reason());
    });
    if (!isBegun) return Failure{"the game is on its way to another place"};
    return Done{};
}

} // namespace Purrfold
