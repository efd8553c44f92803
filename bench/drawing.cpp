// A full board as it is drawn: 1,500 sprites on 2,500 pieces of ground, and 60 cats. Budget: 1 ms for the
// draw lists.
#include "engine/draw/Drawing.h"
#include "engine/draw/FramePainter.h"
#include "engine/draw/Pages.h"
#include "engine/draw/SkeletonView.h"
#include "engine/draw/SoftwareCanvas.h"
#include "engine/draw/SpriteView.h"
#include "engine/draw/Text.h"
#include "engine/draw/WorldCamera.h"
#include "engine/scene/Stage.h"

#include <benchmark/benchmark.h>

using namespace Purrfold;

namespace {

// The members are initialised from top to bottom: the context has to exist before stage and
// painter ask for their services.
struct Board {
    GameContext context;
    Stage& stage = Service<Stage>();
    FramePainter painter{Service<Pages>()};
    std::vector<SkeletonView*> cats;

    Board() {
        StartDrawing();
        Scene& scene = stage.Current();
        scene.AddObject("Camera").Add<WorldCamera>().SetOrthographicSize(25);
        // The order falls with height and, more weakly, to the right: {0, -15} gets 12000, {1,
        // -15} gets 11990 and {0, -14} gets 11200. A row of 50 differs by 490 at most, less than
        // the 800 between rows, so rows don't mix.
        const auto add = [&](Vec2 place, const char* sprite, int layer) {
            Object& object = scene.AddObject(sprite);
            object.SetPosition(place);
            object.Add<SpriteView>(sprite).SetSorting(layer, int(-place.y * 800 - place.x * 10));
        };
        for (int i = 0; i < 2500; ++i)
            add({float(i % 50) - 25, float(i / 50) - 25}, "grass_PlaneEven", 0);
        for (int i = 0; i < 1500; ++i)
            add({float(i % 50) - 25, float(i / 50) - 15}, "heart", 2);
        const char* coats[] = {"cat/ginger", "cat/tabby", "cat/calico", "cat/tuxedo", "cat/siamese"};
        // The cats share layer 2 with the hearts, and their orders 0 to 59 lie within the hearts'
        // range, so the two have to be sorted among each other.
        for (int i = 0; i < 60; ++i) {
            Object& cat = scene.AddObject("Cat");
            cat.SetPosition({float(i % 10) * 4 - 20, float(i / 10) * 6 - 18});
            cats.push_back(&cat.Add<SkeletonView>(coats[i % 5]));
            cats.back()->SetSorting(2, i);
            cats.back()->player.Play("walk");
        }
        // One frame before anything is measured, so the first paint meets objects that have been
        // through an update.
        stage.Frame({0.016});
    }
    void Paint() {
        painter.Begin({1280, 720}, 1, {});
        Service<WorldView>().Paint(painter);
    }
};

void DrawLists(benchmark::State& state) {
    Board board;
    for (auto _ : state) {
        // Every cat walks on, which puts it in a new place in the order.
        state.PauseTiming();
        // The animation moves on with the timer stopped, as FrameOfAnimation measures it by
        // itself.
        board.stage.Frame({0.016});
        state.ResumeTiming();
        // Inside the timed part, so that the cost of a changed order is counted along with the
        // painting.
        for (SkeletonView* cat : board.cats)
            cat->SetSortingOrder(cat->Order() + 1);
        board.Paint();
    }
    state.counters["batches"] = double(board.painter.Frame().batches.size());
    // Three indices make a triangle.
    state.counters["triangles"] = double(board.painter.Frame().indices.size()) / 3;
}
BENCHMARK(DrawLists)->Unit(benchmark::kMicrosecond);

void FrameOfAnimation(benchmark::State& state) {
    Board board;
    for (auto _ : state)
        board.stage.Frame({0.016});
}
BENCHMARK(FrameOfAnimation)->Unit(benchmark::kMicrosecond);

// The frame is painted once and then filled into the same picture again and again, so only the
// filling is timed, by the wall clock.
void PictureWithoutDevice(benchmark::State& state) {
    Board board;
    board.Paint();
    Picture picture;
    for (auto _ : state)
        FillPicture(board.painter.Frame(), Service<Pages>(), picture);
}
BENCHMARK(PictureWithoutDevice)->Unit(benchmark::kMillisecond)->UseRealTime();

// A new context in each round, so nothing loaded carries over. Reading the width of page 0 makes
// the round include getting that page.
void StartDrawingFromDisk(benchmark::State& state) {
    for (auto _ : state) {
        GameContext context;
        StartDrawing();
        benchmark::DoNotOptimize(Service<Pages>().Get(0).width);
    }
}
BENCHMARK(StartDrawingFromDisk)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
