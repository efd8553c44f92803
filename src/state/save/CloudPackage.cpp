#include "state/save/CloudPackage.h"

#include "data/catalogue/EventData.h"
#include "engine/device/Device.h"
#include "state/Clock.h"
#include "state/events/EventStateList.h"
#include "state/outside/GameScene.h"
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

std::vector<std::string> BoardsInUse(const PlayerJState& player) {
    std::vector<std::string> boards{"Camp"};
    for (const auto& level : player.Levels)
        if (level->Status == LevelProgressStatus::ACTIVE) boards.push_back(level->Name);
    for (const auto& event : *player.EventStates)
        if (event->Proto() && event->Proto()->WithinLifeTime()) boards.push_back(event->Proto()->LevelName);
    return boards;
}

// A package comes from outside: it names boards, and nothing else of ours.
bool IsBoardFile(const std::string& name) {
    return IsPlainFileName(name) && name.starts_with("level_") && name.ends_with(SaveFile::JSON_EXTENSION) &&
           name.find(SaveFile::RESERVE_POSTFIX) == name.npos;
}

} // namespace

int CloudSaveObject::CompareTo(const PlayerJState& player) const {
    if (catPower != player.CatPower()) return catPower > player.CatPower() ? 1 : -1;
    const auto mine = utcTime.unixMilliseconds, other = player.UTCTime.unixMilliseconds;
    return mine == other ? 0 : mine > other ? 1 : -1;
}

CloudSaveObject ConstructCloudSave() {
    const PlayerJState& player = Player();
    const DeviceInfo& device = Service<Device>().Info();
    const auto& saves = Service<Saves>();
    CloudSaveObject package;
    package.catPower = player.CatPower();
    package.fish = player.Power();
    package.money.amounts = player.Money->Storage();
    package.stars = player.StarCount();
    package.deviceData = {device.id, device.model};
    package.utcTime = Now();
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
    SaveFolder::Files files{
        {PlayerPersistence::FileName, std::make_shared<std::string>(package.jsonPlayer.Value)}};
    for (const auto& [name, text] : package.jsonLevels)
        if (IsBoardFile(name))
            files[name] = std::make_shared<std::string>(text);
        else
            LogWarning("[SavingSystem] \"" + name + "\" is no board and is left out");
    for (const auto& [name, text] : files)
        if (!Saves::CanRead(name, *text)) return Failure{name + " of the package can't be read"};
    auto replaced = Service<Saves>().Replace(files);
    if (!replaced) return replaced;
    LevelPersistence::LoadAllAgain();
    LogInfo("Saves Replaced");
    return replaced;
}

bool ReplaceSavesAndReloadGame(CloudSaveObject package) {
    return Service<GameScene>().ReloadGame([package = std::move(package)] {
        if (const auto replaced = ReplaceSaves(package); !replaced)
            LogError("[SavingSystem] the saves stay as they were: " + replaced.Reason());
    });
}

} // namespace Purrfold
