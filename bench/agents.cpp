// A full camp with everybody in it: 50 x 50 cells, 60 cats, 20 helpers, 20 enemies. Budget: 2 ms a frame.
#include "agents/WorldAgents.h"
#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/EnemiesLoader.h"
#include "data/settings/AllSettings.h"
#include "data/settings/Settings.h"
#include "engine/files/DataFolder.h"
#include "engine/files/Resources.h"
#include "engine/testing/GameContent.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/player/SavedPlayerFigures.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"

#include <benchmark/benchmark.h>

#include <ctime>
#include <filesystem>
#include <fstream>

using namespace Purrfold;

namespace {

constexpr int size = 50;

// Holds everything one run of the benchmark needs. The members are in order of dependence: context
// comes first and so is destroyed last, and the agents, built on a reference to the world, come
// after it.
struct InhabitedCamp {
    GameContext context;
    std::filesystem::path folder = std::filesystem::temp_directory_path() / "purrfold-bench-agents";
    std::shared_ptr<LevelPersistence> save;
    std::unique_ptr<World> world;
    std::unique_ptr<WorldAgents> agents;

    InhabitedCamp() {
        // Whatever an interrupted run left behind goes first, so the camp starts from the grid
        // written next and not from an older save.
        std::filesystem::remove_all(folder);
        WriteGrid();
        context.Bind(std::make_unique<DataFolder>(folder));
        // Two roots: the temporary folder with the grid just written, and the game's own content
        // for the rest. The grid has to be on disk before this.
        context.Bind(std::make_unique<Resources>(std::vector<std::filesystem::path>{folder, GameContent()}));
        Service<LogHub>().SetConsole(false);
        BindSavedState(context);
        BindWorld(context);
        BindAgents(context);
        BindSettings(context);
        for (ISettings* settings : AllSettings(context))
            settings->Initialize();
        PlayerPersistence::Instance().SetState(
            std::make_unique<PlayerJState>(PlayerLoader::Instance().Get()));
        Player().Money->SetMoneyValue(MoneyName::CARROTS, 60);
        save = LevelPersistence::GetInstanceAsync("Camp").Result();
        auto& location = Service<Location>();
        location.SetLevel("Camp");
        location.Scene = SceneKind::Camp;
        location.LevelState = &save->State();
        // Has to be at least the number of cats added below, so change the two together. It is set
        // before the world and its agents are made.
        ConstantsLoader::Instance().Constants.MaxActiveCats = 60;
        world = std::make_unique<World>();
        world->StartLevel();
        agents = std::make_unique<WorldAgents>(*world);
        const auto& cats = CatLoader::Instance().GetAll();
        // Goes round the kinds: with 7 of them, the eighth cat (i = 7) is of the first kind again.
        // At least one kind must exist, or the remainder divides by zero.
        for (std::size_t i = 0; i < 60; ++i)
            agents->cats.AddCatAtRandomPosition(*cats[i % cats.size()]);
        const auto& types = Service<IAutomergerTypeSettingsProvider>().GetSettings();
        for (std::size_t i = 0; i < 20; ++i) {
            agents->automergers.AddAutomerger(*types[i % types.size()], AutomergerStatus::ACTIVE,
                                              agents->cats.GetRandomPosition());
            agents->enemies.AddEnemyAtRandomPosition(*EnemiesLoader::Instance().Get("slime_queen"));
        }
        // Ten seconds of game time in steps of a sixtieth, so the measuring starts with everybody
        // already under way.
        for (int i = 0; i < 60 * 10; ++i)
            agents->Update(1.f / 60);
    }
    // The agents refer to the world, so they go first. The location then lets go of its pointer
    // into save before save itself is destroyed.
    ~InhabitedCamp() {
        agents.reset();
        world.reset();
        Service<Location>().LevelState = nullptr;
        std::filesystem::remove_all(folder);
    }

    // Nobody gets tired, and what they bring home is merged away.
    void KeepBusy() const {
        for (const auto& cat : agents->cats.All())
            cat->state->SetStamina(cat->data.MaxStamina);
        // Stays: what can still be collected, and each yarn_1. Other items that can be interacted
        // with are removed, which keeps the cells from filling up over a long run.
        for (const BoardItem* item : world->board.Items())
            if (item->CanInteract() && !world->collecting.CanCollect(*item) && item->Name() != "yarn_1")
                world->board.Remove(item->Id, ItemRemoveSource::MERGE);
        Player().Money->SetMoneyValue(MoneyName::CARROTS, 60);
    }

private:
    // Writes a header line ",1,2,...,50" and then 50 lines, each its number followed by 50 cells
    // that begin with grass-a.
    void WriteGrid() const {
        const auto path = folder / "Data/Levels/Camp/grid.csv";
        std::filesystem::create_directories(path.parent_path());
        std::ofstream grid(path);
        for (int x = 1; x <= size; ++x)
            grid << "," << x;
        constexpr const char* things[]{"-bush",   "-tree", "-flower_1", "-flower_2", "-fruit_1",
                                       "-yarn_1", "",      "",          "",          ""};
        // A fixed seed gives the same camp in each run, so times can be compared.
        std::mt19937 random(5);
        for (int y = 1; y <= size; ++y) {
            grid << "\n" << y;
            for (int x = 0; x < size; ++x)
                grid << ",grass-a" << things[random() % std::size(things)];
        }
        grid << "\n";
    }
};

void FrameOfEverybody(benchmark::State& state) {
    InhabitedCamp camp;
    double longest = 0; // microseconds: when many decide at once
    int working = 0, frames = 0;
    for (auto _ : state) {
        // Once in 600 frames, or ten seconds of game time, the camp is refreshed and the cats at
        // work are counted, both with the timer stopped.
        if (++frames % 600 == 0) {
            state.PauseTiming();
            camp.KeepBusy();
            for (const auto& cat : camp.agents->cats.All())
                working += cat->state->HasItem() || cat->progress >= 0;
            state.ResumeTiming();
        }
        // Processor time in ticks: with 1,000,000 ticks a second, a difference of 1,500 is 1,500
        // microseconds. The average alone would hide such a frame.
        const std::clock_t start = std::clock();
        camp.agents->Update(1.f / 60);
        longest = std::max(longest, double(std::clock() - start) * 1e6 / CLOCKS_PER_SEC);
    }
    state.counters["longest"] = longest;
    // A count is taken at each 600th frame, so 1,800 frames give 3 of them, and a sum of 120 means
    // 40 cats. Under 600 frames there is none, and the division would be by zero.
    state.counters["working"] = frames < 600 ? 0 : double(working) / (frames / 600); // cats at a time
}
BENCHMARK(FrameOfEverybody)->Unit(benchmark::kMicrosecond);

} // namespace
