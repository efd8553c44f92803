#include "Camp.h"

#include <benchmark/benchmark.h>

using namespace Purrfold;

namespace {

// Dragging over the board: each frame another cell, so nothing is remembered.
void PreviewWhileDragging(benchmark::State& state) {
    Camp camp(state.range(0) != 0);
    camp.Open();
    SettingsPreset::GameSettings().onlyOverlapMerge = false;
    Hand& hand = camp.world->hand;
    hand.Lift(camp.world->board.Items()[700]->Id);
    const auto& cells = camp.world->board.Cells();
    std::size_t next = 0, merging = 0;
    for (auto _ : state)
        merging += hand.Over(cells[next++ % cells.size()]).plan.merging.size();
    state.counters["merging"] = benchmark::Counter(double(merging), benchmark::Counter::kAvgIterations);
}
BENCHMARK(PreviewWhileDragging)->Arg(0)->Arg(1)->ArgName("all alike")->Unit(benchmark::kMicrosecond);

void RestingOnACell(benchmark::State& state) {
    Camp camp(false);
    camp.Open();
    Hand& hand = camp.world->hand;
    hand.Lift(camp.world->board.Items()[700]->Id);
    for (auto _ : state)
        benchmark::DoNotOptimize(&hand.Over({20, 20}));
}
BENCHMARK(RestingOnACell);

void OpeningTheCamp(benchmark::State& state) {
    Camp camp(false);
    for (auto _ : state)
        camp.Open();
}
BENCHMARK(OpeningTheCamp)->Unit(benchmark::kMillisecond);

void SavingTheCamp(benchmark::State& state) {
    Camp camp(false);
    camp.Open();
    for (auto _ : state)
        benchmark::DoNotOptimize(camp.save->SaveAsync().Result());
}
BENCHMARK(SavingTheCamp)->Unit(benchmark::kMillisecond);

} // namespace
