// Lets cats, enemies and helpers live on a small board that the test draws; `Live` makes time pass.
//
//     Settle({"bush . .", ". . ."});
//     Cat& cat = AddCat("tabby_1", {2, 1});
//     LiveUntil([&] { return cat.state->HasItem(); });
#pragma once

#include "../board/BoardTest.h"
#include "agents/WorldAgents.h"
#include "data/catalogue/CatLoader.h"

namespace Purrfold {

struct AgentsTest : BoardTest {
    std::unique_ptr<WorldAgents> agents;
    double time = 0;

    AgentsTest() {
        level = "Camp";
        Table("Levels/Camp/cats", "name,x,y,z\n");
        BindAgents(context);
    }
    ~AgentsTest() override { agents.reset(); }

    void Settle(const Rows& rows) {
        Play(rows);
        agents = std::make_unique<WorldAgents>(*world);
    }
    Cat& AddCat(const std::string& name, CellCoords cell) {
        return *agents->cats.Find(
            agents->cats.AddCat(*CatLoader::Instance().Get(name), CatStatus::ACTIVE, MiddleOf(cell))->ID);
    }

    void Live(double seconds, double step = 0.05) {
        for (const double end = time + seconds; time < end; time += step) {
            clock.now.unixMilliseconds += std::int64_t(step * 1000);
            world->timers.Update();
            agents->Update(float(step));
        }
    }
    // False when it did not happen within the time.
    template <class Happened> bool LiveUntil(Happened happened, double seconds = 120) {
        for (const double end = time + seconds; !happened() && time < end;)
            Live(0.05);
        return happened();
    }
    void Reload() {
        ASSERT_TRUE(save->SaveAsync().Result());
        agents.reset();
        Close();
        Open();
        agents = std::make_unique<WorldAgents>(*world);
    }
};

} // namespace Purrfold
