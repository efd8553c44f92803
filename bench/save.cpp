// A full camp: 50 x 50 cells, 1,500 items, 60 cats. Budget: 50 ms to load.
#include "engine/base/Log.h"
#include "engine/files/DataFolder.h"
#include "engine/files/SafeFile.h"
#include "state/board/LevelJState.h"
#include "state/save/SaveFile.h"

#include <benchmark/benchmark.h>

#include <unistd.h>

using namespace Purrfold;

namespace {

// Builds the camp and writes it to disk once, so that both benchmarks measure the same content.
// The process id in the folder's name keeps two runs at the same time apart.
struct Camp {
    GameContext context;
    std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("purrfold-bench-" + std::to_string(getpid()));
    LevelJState board;
    SaveFile file{"level_Camp"};

    Camp() {
        Service<LogHub>().SetConsole(false);
        // Bound before the file is written at the end of the constructor, so that it lands in the
        // temporary folder which the destructor deletes.
        context.Bind(std::make_unique<DataFolder>(folder));
        board.FieldMatrix = Matrix<FieldState>(50, 50, FieldState({.Status = FieldStatus::ALIVE}));
        // Fills rows 0 to 29 of the 50. Item 1234 lies in row 24, column 34, and is a yarn_1;
        // every tenth item has a store, 150 in all.
        for (int i = 0; i < 1500; ++i) {
            auto item = std::make_shared<ItemState>();
            item->ID = 100000 + i;
            item->Name = "yarn_" + std::to_string(i % 9);
            item->InitTime = item->LastSpawnTime = item->NextSpawnTime = 1'800'000'000;
            if (i % 10 == 0) item->ItemStore = std::make_shared<ItemStoreState>(5, 10, 10);
            board.FieldMatrix.At(i / 50, i % 50).SetItem(item);
            // Each item is entered twice, in its cell and by ID. Cat IDs start at 200000, well
            // clear of the items' 100000 to 101499.
            board.Items.Silent().Set(item->ID, item);
        }
        for (int i = 0; i < 60; ++i) {
            auto cat = std::make_shared<CatState>("tabby_1", "minka", CatStatus::ACTIVE, 9,
                                                  BoardPosition{1.5f, 2.5f, 0});
            cat->ID = 200000 + i;
            board.Cats.Silent().Set(cat->ID, cat);
        }
        (void)SafeFile(file.Path()).Write(ToJson(board));
    }
    ~Camp() { std::filesystem::remove_all(folder); }
};

// All that a frame waits for; another thread writes. Budget: 4 ms.
void TextOfCamp(benchmark::State& state) {
    // Built outside the loop, so its cost is not measured.
    const Camp camp;
    for (auto _ : state)
        benchmark::DoNotOptimize(ToJson(camp.board));
}
BENCHMARK(TextOfCamp)->Unit(benchmark::kMillisecond);

void LoadCamp(benchmark::State& state) {
    const Camp camp;
    // Each round reads the file anew and builds a whole state. DoNotOptimize keeps the compiler
    // from dropping a result that nobody uses.
    for (auto _ : state)
        benchmark::DoNotOptimize(camp.file.Load<LevelJState>());
}
BENCHMARK(LoadCamp)->Unit(benchmark::kMillisecond);

} // namespace
