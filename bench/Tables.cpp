// Loading the game's tables. Budget: all of them within 200 ms.
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/OfferLoaders.h"
#include "data/check/CheckData.h"
#include "data/rewards/RewardLoader.h"
#include "data/settings/AllSettings.h"
#include "data/settings/Settings.h"
#include "engine/base/Log.h"
#include "engine/testing/GameContent.h"

#include <benchmark/benchmark.h>

using namespace Purrfold;

namespace {

const Resources content({GameContent()});

// What the game reads before its first location opens.
void StartTables(benchmark::State& state) {
    for (auto _ : state) {
        GameContext context;
        context.Bind(std::make_unique<Resources>(content));
        context.Get<LogHub>().SetConsole(false);
        BindSettings(context);
        for (ISettings* settings : AllSettings(context))
            settings->Initialize();
        ItemLoader::Instance();
        RewardLoader::Instance();
        MultiStuffLoader::Instance();
        ShowcaseTagsLoader::Instance();
    }
}
BENCHMARK(StartTables)->Unit(benchmark::kMillisecond);

// Every record of every table and level, and the check of them on top.
void AllTables(benchmark::State& state) {
    for (auto _ : state)
        benchmark::DoNotOptimize(CheckData(content));
}
BENCHMARK(AllTables)->Unit(benchmark::kMillisecond);

} // namespace
