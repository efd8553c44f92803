/*
 * Packs what is saved of the player into one CloudSaveObject and, the other way, puts such a
 * package in place of the saves on this device. ConstructCloudSave takes its figures from the
 * running player and its texts from Saves. ReplaceSaves gathers the new texts in one map by file
 * name, checks them, and hands the map to Saves in a single call. The checks must stay ahead of
 * that call, since a refusal has to leave the old saves as they were.
 */
#include "state/save/CloudPackage.h"

#include "data/catalogue/EventData.h"
#include "data/tables/FileLoader.h"
#include "engine/device/Device.h"
#include "state/Clock.h"
#include "state/events/EventStateList.h"
#include "state/player/PlayerJState.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"
#include "state/save/SaveFile.h"
#include "state/save/Saves.h"

namespace Purrfold {

namespace {

std::string FileOfBoard(const std::string& board) {
    return SaveFile("level_" + board).Name();
}

// A board may be listed twice, for instance when an active level is also the one whose result is
// waiting. ConstructCloudSave keeps texts by file name, so the second mention changes nothing.
std::vector<std::string> BoardsInUse(const PlayerJState& player) {
    std::vector<std::string> boards{"Camp", "Nursery"};
    for (const auto& level : player.Levels)
        if (level->Status == LevelProgressStatus::ACTIVE) boards.push_back(level->Name);
    if (player.LevelResult.IsWaiting()) boards.push_back(player.LevelResult.Level); // it holds what it gives
    for (const auto& event : *player.EventStates)
        if (!event->CanBeRemoved()) boards.push_back(event->Proto()->LevelName); // whatever the clock shows
    return boards;
}

// A package comes from outside: it names boards of the game, and nothing else of ours.
bool IsBoardFile(const std::string& name) {
    constexpr std::string_view prefix = "level_";
    // The plain-name check comes first, because the middle of the name becomes part of a path
    // below.
    if (!IsPlainFileName(name) || !name.starts_with(prefix) || !name.ends_with(SaveFile::JSON_EXTENSION))
        return false;
    const std::string board =
        name.substr(prefix.size(), name.size() - prefix.size() - SaveFile::JSON_EXTENSION.size());
    return FileLoader::Exists("Data\\Levels\\" + board + "\\level");
}

// So does its player: each of these may become a file's name.
Result<Done> CheckNames(const std::string& json) {
    // Read into a player of its own, so that a refused package leaves the running one alone.
    PlayerJState player;
    if (const auto read = FromJson(json, player); !read) return read;
    std::vector<std::string> names{player.LastLocation, player.SelectedLevel, player.LevelResult.Level};
    names.insert(names.end(), player.PendingFinishedLevels.begin(), player.PendingFinishedLevels.end());
    for (const auto& level : player.Levels)
        names.push_back(level->Name);
    for (const std::string& name : names)
        if (!name.empty() && !IsPlainFileName(name)) return Failure{"\"" + name + "\" is no board"};
    return Done{};
}

// The boards that this device has, as far as its player was there.
std::vector<std::string> BoardsHere() {
    std::vector<std::string> files;
    // With an error code, a folder that can't be opened gives an empty list instead of an
    // exception.
    std::error_code missing;
    for (const auto& entry : std::filesystem::directory_iterator(GetSaveFolder(), missing))
        if (const std::string name = entry.path().filename().string(); IsBoardFile(name))
            files.push_back(name);
    return files;
}

} // namespace

CloudSaveObject ConstructCloudSave() {
    const PlayerJState& player = Player();
    const DeviceInfo& device = Service<Device>().Info();
    auto& saves = Service<Saves>();
    CloudSaveObject package;
    package.catPower = player.CatPower();
    package.fish = player.Power();
    package.money.amounts = player.Money->Storage();
    package.stars = player.StarCount();
    package.deviceData = {device.id, device.model};
    package.utcTime = Now();
    // Without the player's text there is no package, hence the exception; a board without a text
    // is merely skipped.
    const auto text = saves.ReadText(PlayerPersistence::FileName);
    if (!text) throw std::runtime_error("[SavingSystem] the player was not saved yet");
    package.jsonPlayer = {PlayerPersistence::FileName, *text};
    for (const std::string& board : BoardsInUse(player))
        if (const std::string file = FileOfBoard(board); const auto saved = saves.ReadText(file))
            package.jsonLevels[file] = *saved;
    return package;
}

Result<Done> ReplaceSaves(const CloudSaveObject& package) {
    LogInfo("Replacing saves");
    // The player's text goes under our own file name, whatever Key the package gives.
    SaveFolder::Files files{
        {PlayerPersistence::FileName, std::make_shared<std::string>(package.jsonPlayer.Value)}};
    for (const auto& [name, text] : package.jsonLevels)
        if (IsBoardFile(name))
            files[name] = std::make_shared<std::string>(text);
        else
            LogWarning("[SavingSystem] \"" + name + "\" is no board and is left out");
    for (const auto& [name, text] : files)
        if (!Saves::CanRead(name, *text)) return Failure{name + " of the package can't be read"};
    if (auto checked = CheckNames(package.jsonPlayer.Value); !checked) return checked;
    // A null text marks a file for removal. try_emplace leaves alone what the package brought: if
    // it holds Camp and this device has Camp and Nursery, Camp keeps the new text and Nursery gets
    // the null.
    if (package.deviceData.id != Service<Device>().Info().id)
        for (const std::string& board : BoardsHere())
            files.try_emplace(board, nullptr);
    auto replaced = Service<Saves>().Replace(files);
    if (!replaced) return replaced;
    // Live boards still hold the replaced progress, and saving one of them would write it back.
    LevelPersistence::LoadAllAgain();
    LogInfo("Saves Replaced");
    return replaced;
}

} // namespace Purrfold
