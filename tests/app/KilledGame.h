// The whole game on a moved clock: killed at any moment, and opened again at another time.
#pragma once

#include "RoadGame.h"
#include "engine/net/HttpClient.h"
#include "framework/windows/WindowManager.h"
#include "online/IOnlineService.h"

#include <chrono>

namespace Purrfold {

// Of 2026, in milliseconds.
inline std::int64_t May(int day, int hour, int minute = 0, int second = 0) {
    using namespace std::chrono;
    const sys_days midnight = year_month_day(year(2026), month(5), std::chrono::day(unsigned(day)));
    return duration_cast<milliseconds>(midnight.time_since_epoch()).count() +
           ((hour * 60LL + minute) * 60 + second) * 1000;
}

struct KilledGame : testing::Test {
    std::unique_ptr<TestFolder> left; // by the last kill
    std::unique_ptr<RoadGame> game;

    // The game ends right now, and is opened again at that time.
    void KillAndOpen(std::int64_t when) {
        if (game) {
            auto killed = std::make_unique<TestFolder>();
            game->LeaveIn(killed->path); // with what was asked for more than two seconds ago
            game.reset();
            left = std::move(killed);
        }
        game = left ? std::make_unique<RoadGame>(left->path) : std::make_unique<RoadGame>();
        Service<Clocks>().SetWall({when});
        Service<HttpClient>().PretendReach(NetworkReach::LocalNetwork);
        Service<IOnlineService>().Initialize();
        game->Play(1);
        game->Start("Camp");
        game->Play(3);
    }
    // Some wait for others, or for a while.
    void CloseWindows() const {
        for (int quiet = 0; quiet < 4; ++quiet) {
            for (Window* window : Service<IWindowManager>().GetWindows()) {
                window->Close();
                quiet = 0;
            }
            game->Play(1);
        }
    }
};

} // namespace Purrfold
