// A grown camp as it is seen: every cloud gone, all land alive, an item on every cell, 60 cats.
// Budgets: 2 ms for a frame's game code, 1 ms for its draw lists, 300 ms to open it.
#include "../tests/level/BoardScenePlay.h"

#include "agents/WorldAgents.h"
#include "agents/view/UnitsView.h"
#include "board/Neighbours.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "engine/draw/FramePainter.h"
#include "state/save/Saves.h"

#include <benchmark/benchmark.h>

#include <chrono>

using namespace Purrfold;

namespace {

// Grows the camp in steps that build on each other: clouds, then land, then items, then cats. The
// game plays on after each stage, so the next one meets a board that has had time to settle.
struct GrownCamp : BoardScenePlay {
    FramePainter painter{Service<Pages>()};

    GrownCamp()
        : BoardScenePlay("Camp", 2, [](GameContext& game) {
            BindAgents(game);
            BindAgentsView(game);
        }) {
        World& world = GetWorld();
        Board& board = world.board;
        for (int region = 0; region < int(world.clouds.Regions().size()); ++region)
            world.clouds.Open(region);
        Play(6);
        for (const CellCoords cell : board.Cells())
            if (board.At(cell).IsDead()) world.deadLand.HealFull(cell, RewardSource::COMPLETE_HEAL);
        Play(6);
        std::vector<const ItemData*> kinds; // of one cell each
        // Only items of one cell fit on any free cell without covering a neighbour.
        for (const ItemData* item : ItemLoader::Instance().GetAll())
            if (item->Width == 1 && item->Height == 1) kinds.push_back(item);
        std::size_t next = 0;
        for (const CellCoords cell : board.Cells()) {
            // Cells that already hold something keep it; the free ones get the kinds in turn.
            if (!board.IsEmpty(cell)) continue;
            const ItemData& item = *kinds[next++ % kinds.size()];
            // Lives to the end of the loop's body, so placing the item and telling of it belong to
            // one act, which ends before the next cell.
            const Board::Act act(board);
            // The braces are evaluated from left to right: the item is placed first, and the id
            // this returns goes into the message.
            board.Tell(
                ItemAppeared{board.Place(Board::NewItem(item), cell), item.Name, cell, ItemEntry::Placed});
        }
        // Ten cats in each of six rows, 3 cells apart and 5 between rows. Cat 23 is in column 3 of
        // row 2 and stands at {19, 20}.
        for (int i = 0; i < 60; ++i)
            Service<CatsOnBoard>().AddCatAtCell(*CatLoader::Instance().Get("tabby_3"),
                                                {10 + i % 10 * 3, 10 + i / 10 * 5});
        Play(3);
        for (int i = 0; i < 40; ++i)
            Wheel({640, 360}, {0, -3}); // all of it is in view
        Play(1);
    }
};

void FrameOfAFullCamp(benchmark::State& state) {
    GrownCamp camp;
    for (auto _ : state)
        camp.Frame();
}
BENCHMARK(FrameOfAFullCamp)->Unit(benchmark::kMicrosecond);

// The frame in which the whole camp is turned into texts; another thread writes them. Budget: 4 ms.
void FrameThatSavesAFullCamp(benchmark::State& state) {
    GrownCamp camp;
    auto& saves = Service<Saves>();
    saves.UseWorker();
    double longest = 0;
    for (auto _ : state) {
        // The save is asked for before the clock starts, so what is timed is the first frame after
        // the request.
        const auto saving = saves.WriteAsync();
        const auto begin = std::chrono::steady_clock::now();
        camp.Frame();
        const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - begin;
        state.SetIterationTime(passed.count());
        longest = std::max(longest, passed.count() * 1000);
        // These frames are not timed. They let the save end, so that the next round doesn't begin
        // on top of it.
        while (!saving.IsFinished())
            camp.Frame();
    }
    state.counters["longest_ms"] = longest;
}
// The count is fixed because the library would otherwise choose it by the reported times alone,
// which leave out the frames spent waiting.
BENCHMARK(FrameThatSavesAFullCamp)->UseManualTime()->Iterations(300)->Unit(benchmark::kMillisecond);

void FrameWhileDragging(benchmark::State& state) {
    GrownCamp camp;
    camp.HoldOver({24, 24}, {25, 25});
    int way = 0;
    for (auto _ : state) {
        // Moves one cell to the right in each frame, from x = 20 to 28, and then jumps back to 20,
        // so the preview is for another cell each time.
        camp.Touch(PointerPhase::Move, camp.ToFrame(Purrfold::PlaceOf({20 + way++ % 9, 25})));
        camp.Frame();
    }
}
BENCHMARK(FrameWhileDragging)->Unit(benchmark::kMicrosecond);

void DrawListsOfAFullCamp(benchmark::State& state) {
    GrownCamp camp;
    for (auto _ : state) {
        camp.painter.Begin({1280, 720}, 1, {});
        Service<WorldView>().Paint(camp.painter);
    }
    state.counters["batches"] = double(camp.painter.Frame().batches.size());
}
BENCHMARK(DrawListsOfAFullCamp)->Unit(benchmark::kMicrosecond);

void OpeningTheCamp(benchmark::State& state) {
    for (auto _ : state) {
        // The camp is destroyed at the end of the round, after the timer has resumed, so closing
        // it is part of the time. The agents are not bound here.
        BoardScenePlay camp("Camp", 2);
        state.PauseTiming();
        state.counters["items"] = double(camp.GetWorld().board.Items().size());
        state.ResumeTiming();
    }
}
BENCHMARK(OpeningTheCamp)->Unit(benchmark::kMillisecond);

} // namespace
