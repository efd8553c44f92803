// The whole game without a window, on a data folder of its own. What lies in the folder at any moment is what
// a killed game leaves behind.
#pragma once

#include "../engine/files/TestFolder.h"
#include "app/Bindings.h"
#include "app/GameStart.h"
#include "board/World.h"
#include "data/settings/AllSettings.h"
#include "data/settings/Settings.h"
#include "engine/testing/PlayTest.h"
#include "engine/ui/Label.h"
#include "state/outside/GameScene.h"
#include "state/outside/ProgressSaver.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "state/save/Saves.h"
#include "ui/News.h"

#include <thread>

namespace Purrfold {

struct RoadGame : PlayTest {
    TestFolder folder;

    // With what another game left behind.
    explicit RoadGame(const std::filesystem::path& leftBehind = {},
                      std::filesystem::path place = TestFolder::NewPlace())
        : folder(std::move(place)) {
        if (!leftBehind.empty())
            std::filesystem::copy(leftBehind, folder.path, std::filesystem::copy_options::recursive);
        context.Bind<DataFolder>(std::make_unique<DataFolder>(folder.path));
        Service<LogHub>().SetConsole(false);
        BindServices(context);
        for (ISettings* settings : AllSettings(context))
            settings->Initialize();
    }
    // Who leaves the scene may still need the services: else a test that fails crashes before it says why.
    ~RoadGame() {
        stage.ChangeScene("End", [](Scene&) {});
        Frame(0);
    }
    // What lies there then is what a game leaves behind that is killed now.
    void LeaveIn(const std::filesystem::path& place) const {
        Service<Saves>().WaitForDisk(); // else a file gets its name while others are copied
        std::filesystem::remove_all(place);
        std::filesystem::copy(folder.path, place, std::filesystem::copy_options::recursive);
    }
    void Start(const std::string& board = {}) {
        Spawn(StartGame(board)).Release();
        Settle();
        if (board == "Camp") ReadHints();
    }
    // A first visit home begins with a few words.
    std::vector<std::string> ReadHints() {
        std::vector<std::string> told;
        for (int page = 0; page < 9 && Find("HintWindow"); ++page) {
            told.push_back(Need("HintWindow/Bubble/Text").Need<Label>().Text());
            Play(3.2);
            Tap("HintWindow");
        }
        Play(1);
        return told;
    }
    // Until the game may tell the next thing by itself.
    void PassPeace() { Frames(int(News::Peace.value / 0.2) + 10, 0.2); }
    // Until nothing moves between places any more.
    void Settle() {
        Play(0.75);
        for (int i = 0; i < 2000 && Service<GameScene>().IsMoving(); ++i)
            WaitForDisk(); // what is left is saved first
        Play(1.2);         // the loading screen fades
    }
    // Moving waits for the disk, which `Settle` doesn't.
    void Travel() {
        for (int i = 0; i < 3000 && (i < 5 || Service<GameScene>().IsMoving()); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            Play(0.1);
        }
        Play(1.5); // the loading screen fades
    }
    // Waits for what a save on the disk holds up, too.
    void WaitFor(std::string_view name) {
        for (int i = 0; i < 2000 && !Find(name); ++i)
            WaitForDisk();
        Play(3); // it moves into its place
    }
    // All that has happened lies on the disk.
    void Save() {
        Task<bool> saving = Service<ProgressSaver>().SaveToDisk("test");
        for (int i = 0; i < 2000 && !saving.IsFinished(); ++i)
            WaitForDisk();
        ASSERT_TRUE(saving.IsFinished() && saving.Result());
    }
    // Slow machines show all of it at once.
    void TapScoreAway(const std::string& picture = {}) {
        const auto find = [this] {
            return Find("ScoreResultEffect") ? Find("ScoreResultEffect") : Find("ScoreResultWindow");
        };
        for (int i = 0; i < 2000 && !find(); ++i) {
            if (Find("HintWindow")) Tap("HintWindow"); // what the win has opened
            WaitForDisk();
        }
        Play(4);
        if (!picture.empty()) SavePicture(picture);
        if (Object* score = find()) Tap(score->NeedChild("Shade"));
    }
    void WaitForDisk() {
        std::this_thread::sleep_for(std::chrono::milliseconds(3));
        Play(0.1);
    }
};

} // namespace Purrfold
