// A game that goes on with one of the stored camps, on the day on which its player left it.
#pragma once

#include "app/RoadGame.h"
#include "engine/files/Packing.h"
#include "framework/windows/WindowManager.h"

#include <fstream>
#include <nlohmann/json.hpp>

namespace Purrfold {

struct StoredCamp : RoadGame {
    explicit StoredCamp(const std::string& day)
        : RoadGame({}, Unpack(day)) {
        Service<Clocks>().SetWall({LeftAt().unixMilliseconds});
    }

    // What comes by itself isn't what the tests look at.
    void CloseWindows() {
        for (int i = 0; i < 8 && !Service<IWindowManager>().GetWindows().empty(); ++i) {
            for (Window* window : Service<IWindowManager>().GetWindows())
                window->Close();
            Play(0.8);
        }
    }

    nlohmann::ordered_json ReadSave(std::string_view name) const {
        std::ifstream file(folder / name);
        return nlohmann::ordered_json::parse(file);
    }
    void WriteSave(std::string_view name, const nlohmann::ordered_json& save) const {
        std::ofstream(folder / name) << save;
    }
    static constexpr std::string_view PlayerSave = "Save/player.json", CampSave = "Save/level_Camp.json";

private:
    static std::filesystem::path Unpack(const std::string& day) {
        const auto place = TestFolder::NewPlace();
        const auto camp =
            std::filesystem::path(PURRFOLD_WORKBENCH_CONTENT) / "Camps" / ("Camp, day " + day + ".zip");
        EXPECT_TRUE(UnzipInto(camp, place));
        return place;
    }
    ServerTime LeftAt() const {
        constexpr std::int64_t minute = 60;
        return ServerTime::FromUnixSeconds(ReadSave(PlayerSave)["OfflineTimeStamp"].get<std::int64_t>() +
                                           minute);
    }
};

} // namespace Purrfold
