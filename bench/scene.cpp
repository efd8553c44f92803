// The whole scene of a full camp with 60 cats. Budgets: a frame's game code 2 ms, its draw lists 1 ms, opening
// 300 ms.
#include "Camp.h"

#include "engine/draw/Drawing.h"
#include "engine/draw/FramePainter.h"
#include "engine/draw/Pages.h"
#include "engine/draw/SkeletonView.h"
#include "engine/draw/WorldView.h"
#include "engine/scene/Stage.h"
#include "level/view/BoardScene.h"
#include "state/entities/CatState.h"

#include <benchmark/benchmark.h>

using namespace Purrfold;

namespace {

// The stage is a service that outlives this object, and the benchmarks share it. The constructor
// therefore opens the camp on it, and the destructor puts an empty scene there before the base
// class takes its state down.
struct CampScene : Camp {
    Stage& stage = Service<Stage>();
    FramePainter painter{Service<Pages>()};

    CampScene() : Camp(false) {
        StartDrawing();
        // Ten columns and six rows: cat 37 stands in column 7, row 3, at x = 7 * 400 - 2000 = 800
        // and y = 3 * 600 - 1800 = 0. The cats must be in the state before OpenScene() builds the
        // scene from it.
        for (int i = 0; i < 60; ++i) {
            auto cat = std::make_shared<CatState>();
            cat->Name = "tabby_1";
            cat->ID = 100000 + i;
            cat->Position = {float(i % 10) * 400 - 2000, float(i / 10) * 600 - 1800};
            save->State().Cats.Silent().Set(cat->ID, cat);
        }
        OpenScene();
    }
    ~CampScene() {
        stage.ChangeScene("Empty", [](Scene&) {});
        stage.Frame({0.016});
    }
    void OpenScene() {
        stage.ChangeScene("Camp", [](Scene& scene) { BuildBoardScene(scene); });
        stage.Frame({0.016});
    }
    void Paint() {
        painter.Begin({1280, 720}, 1, {});
        Service<WorldView>().Paint(painter);
    }
};

void OpeningTheScene(benchmark::State& state) {
    CampScene camp;
    // The constructor has opened the scene once already, so each measured round replaces a full
    // camp by a new one.
    for (auto _ : state) camp.OpenScene();
}
BENCHMARK(OpeningTheScene)->Unit(benchmark::kMillisecond);

void GameCodeOfAFrame(benchmark::State& state) {
    CampScene camp;
    for (auto _ : state) camp.stage.Frame({0.016});
    // Read after the loop, outside the measured time; they show how much the frames had to carry.
    state.counters["cats"] = double(camp.stage.Current().AllComponents<SkeletonView>().size());
    state.counters["drawables"] = double(camp.stage.Current().AllComponents<Drawable>().size());
}
BENCHMARK(GameCodeOfAFrame)->Unit(benchmark::kMicrosecond);

void DrawListsOfAFrame(benchmark::State& state) {
    CampScene camp;
    for (auto _ : state) {
        // The scene must move on between two paintings, but only Paint() is to be measured, so the
        // clock stands still during the frame.
        state.PauseTiming();
        camp.stage.Frame({0.016});
        state.ResumeTiming();
        camp.Paint();
    }
}
BENCHMARK(DrawListsOfAFrame)->Unit(benchmark::kMicrosecond);

} // namespace
