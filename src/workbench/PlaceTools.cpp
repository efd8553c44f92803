// Where the player can be, and in which state he finds it.
#include "board/World.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/LevelLoader.h"
#include "level/BoardInPlay.h"
#include "level/LevelFinish.h"
#include "screens/level/SceneInterface.h"
#include "state/outside/GameScene.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"
#include "ui/windows/MessageWindow.h"
#include "workbench/SavesEditor.h"
#include "workbench/ShowTool.h"
#include "workbench/Tool.h"

namespace Purrfold {

namespace {

// Does one of two things by location: the camp goes back to its starting values and is loaded
// anew, while a level with a World is reset in place. Anywhere else, such as where no World
// exists, nothing happens.
Task<> ResetLevel() {
    const auto& location = Service<Location>();
    PlayerJState& player = Player();
    if (location.IsCamp()) {
        // The values that a new player begins with, so cat power and its level fall back together
        // with the healed fields.
        const PlayerData& start = PlayerLoader::Instance().Get();
        player.SetCatPower(start.CatPower);
        player.SetCatPowerLevel(start.CatPowerLevel);
        player.Counters.SetValue("camp_healed_fields", 0);
        const auto camp = Service<BoardInPlay>().Saved();
        // Awaited, so that the camp is loaded only when its reset is through.
        co_await camp->ResetAsync();
        Service<GameScene>().LoadCamp();
    } else if (World::Find()) {
        // The count goes to zero before the scene resets; a level that the player has no progress
        // for is just reset.
        if (const auto progress = player.GetLevelByName(location.Level())) progress->SetCount(0);
        SceneInterface().ResetLevel();
    }
}

Task<> BeginNewGame() {
    auto* question = ShowTool<MessageWindow>({.title = "New game",
                                              .text = "Everything that this player has will be gone.",
                                              .yes = "Begin",
                                              .no = "Keep it"});
    // The coroutine sleeps here until the window closes. Anything but Yes keeps the progress, and
    // so does a window that could not be shown, as question is then null.
    if (question && co_await question->Closed() == DialogButtonType::Yes) Service<GameScene>().ResetCamp();
}

// Fits a travel function to a tool's use; the count and the result of the travel are dropped. It
// takes a plain function pointer, so the lambdas passed to it can't capture anything.
auto Go(bool (*travel)()) {
    return [travel](int) { travel(); };
}

} // namespace

Tools PlaceTools() {
    using enum Tool::Then;
    Tools tools = CampTools();
    // "Reset level" and "New game" start coroutines that the use does not await, so it can return
    // before they are through.
    const Tools places = {
        {.name = "Backup save", .picture = "chest_1", .use = [](int) { BackUpNow(); }},
        {.name = "Saves editor", .picture = "chest_2", .use = [](int) { OpenSavesEditor(); }},
        {.name = "Camp",
         .picture = "hud_home",
         .use = Go([] {
             // Set before the journey, and it stays set even when LoadCamp returns false.
             Player().IsCampEnabled = true;
             return Service<GameScene>().LoadCamp();
         }),
         .then = Closes},
        {.name = "Nursery",
         .picture = "hud_home",
         .use = Go([] {
             Player().IsNurseryEnabled = true;
             return Service<GameScene>().LoadNursery();
         }),
         .then = Closes},
        {.name = "Map",
         .picture = "hud_map",
         .use = Go([] { return Service<GameScene>().LoadMap(); }),
         .then = Closes},
        {.name = "Finish level",
         .picture = "ui_icon_check",
         .use = [](int) { FinishLevel(); },
         .then = Closes},
        {.name = "Reset level",
         .note = "or the camp",
         .picture = "ui_icon_back",
         .use = [](int) { Spawn(ResetLevel()).Release(); },
         .then = Closes},
        {.name = "New game", .picture = "ui_icon_bin", .use = [](int) { Spawn(BeginNewGame()).Release(); }}};
    tools.insert(tools.end(), places.begin(), places.end());
    // The levels come after the fixed places. Each use holds its own copy of the name and does not
    // depend on the loader's string.
    for (const std::string& level : LevelLoader::Instance().GetAllLevels())
        tools.push_back({.name = level,
                         .picture = "map_round_grass",
                         .use = [level](int) { Service<GameScene>().LoadLevel(level); },
                         .then = Closes});
    return tools;
}

} // namespace Purrfold
