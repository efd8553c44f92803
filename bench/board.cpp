// A camp as large as they get: 50 x 50 cells, 1,500 items.
#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/settings/AllSettings.h"
#include "data/settings/Settings.h"
#include "engine/base/Random.h"
#include "engine/files/DataFolder.h"
#include "engine/files/Resources.h"
#include "engine/testing/GameContent.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/player/SavedPlayerFigures.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"
#include "state/settings/SettingsPreset.h"

#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

using namespace Purrfold;

namespace {

constexpr int size = 50;

// Sets up the camp once. Open can then replace the world alone, while the settings, the player and
// the save stay as they are.
struct Camp {
    GameContext context;
    std::filesystem::path folder = std::filesystem::temp_directory_path() / "purrfold-bench-board";
    std::shared_ptr<LevelPersistence> save;
    std::unique_ptr<World> world;

    explicit Camp(bool isAllAlike) {
        std::filesystem::remove_all(folder);
        WriteGrid(isAllAlike);
        context.Bind(std::make_unique<DataFolder>(folder));
        context.Bind(std::make_unique<Resources>(std::vector<std::filesystem::path>{folder, GameContent()}));
        Service<LogHub>().SetConsole(false);
        BindSavedState(context);
        BindWorld(context);
        BindSettings(context);
        for (ISettings* settings : AllSettings(context))
            settings->Initialize();
        PlayerPersistence::Instance().SetState(
            std::make_unique<PlayerJState>(PlayerLoader::Instance().Get()));
        save = LevelPersistence::GetInstanceAsync("Camp").Result();
        auto& location = Service<Location>();
        location.SetLevel("Camp");
        location.Scene = SceneKind::Camp;
        // The location points into save, so save has to live until the destructor has cleared this
        // pointer. It is set before Open makes the first world.
        location.LevelState = &save->State();
        Open();
    }
    ~Camp() {
        world.reset();
        Service<Location>().LevelState = nullptr;
        std::filesystem::remove_all(folder);
    }
    // The old world is gone before the new one is built. With the assignment alone, both would
    // exist for a moment.
    void Open() {
        world.reset();
        world = std::make_unique<World>();
    }

private:
    void WriteGrid(bool isAllAlike) const {
        const auto path = folder / "Data/Levels/Camp/grid.csv";
        std::filesystem::create_directories(path.parent_path());
        std::ofstream grid(path);
        for (int x = 1; x <= size; ++x)
            grid << "," << x;
        std::mt19937 random(5);
        for (int y = 1; y <= size; ++y) {
            grid << "\n" << y;
            for (int x = 0; x < size; ++x) {
                grid << ",grass-a";
                // Three of five draws put a yarn on the cell, about 1,500 of 2,500. A draw of 7
                // leaves 2 and places one; a next draw of 6 makes it yarn_3. When all are alike
                // the second draw is skipped, so the two camps don't cover the same cells.
                if (random() % 5 < 3) grid << "-yarn_" << (isAllAlike ? 1 : random() % 4 + 1);
            }
        }
        grid << "\n";
    }
};

// Dragging over the board: each frame another cell, so nothing is remembered.
void PreviewWhileDragging(benchmark::State& state) {
    Camp camp(state.range(0) != 0);
    SettingsPreset::GameSettings().onlyOverlapMerge = false;
    Hand& hand = camp.world->hand;
    // Lifted once and never dropped, so each round asks about the same item. The index needs a
    // board of more than 700 items.
    hand.Lift(camp.world->board.Items()[700]->Id);
    const auto& cells = camp.world->board.Cells();
    // Walks through the cells in the board's order and starts over after the last. merging sums
    // the sizes of the plans and is shown as an average per frame.
    std::size_t next = 0, merging = 0;
    for (auto _ : state)
        merging += hand.Over(cells[next++ % cells.size()]).plan.merging.size();
    state.counters["merging"] = benchmark::Counter(double(merging), benchmark::Counter::kAvgIterations);
}
BENCHMARK(PreviewWhileDragging)->Arg(0)->Arg(1)->ArgName("all alike")->Unit(benchmark::kMicrosecond);

// The counterpart of the drag above: the item is held over the same cell in each round, so the
// answer can be the one already known.
void RestingOnACell(benchmark::State& state) {
    Camp camp(false);
    Hand& hand = camp.world->hand;
    hand.Lift(camp.world->board.Items()[700]->Id);
    for (auto _ : state)
        benchmark::DoNotOptimize(&hand.Over({20, 20}));
}
BENCHMARK(RestingOnACell);

// Each round pays for taking down the previous world as well as for building the next. Settings
// and save are loaded outside the loop.
void OpeningTheCamp(benchmark::State& state) {
    Camp camp(false);
    for (auto _ : state)
        camp.Open();
}
BENCHMARK(OpeningTheCamp)->Unit(benchmark::kMillisecond);

// Result() is taken within the round, so the time covers the whole save and not just its start.
// The camp doesn't change in between.
void SavingTheCamp(benchmark::State& state) {
    Camp camp(false);
    for (auto _ : state)
        benchmark::DoNotOptimize(camp.save->SaveAsync().Result());
}
BENCHMARK(SavingTheCamp)->Unit(benchmark::kMillisecond);

} // namespace
