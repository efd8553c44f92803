// The camp as the player sees it.
#include "../level/BoardScenePlay.h"
#include "agents/WorldAgents.h"
#include "agents/view/UnitsView.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/EnemiesLoader.h"
#include "data/catalogue/LevelData.h"

using namespace Purrfold;

namespace {

void MoveIn(GameContext& context) {
    BindAgents(context);
    BindAgentsView(context);
}

TEST(InhabitedCamp, ABusyDay) {
    BoardScenePlay play("Camp", -1, MoveIn);
    auto& cats = *WorldCats::Find();
    const auto& catalogue = CatLoader::Instance().GetAll();
    for (std::size_t i = 0; i < 10; ++i)
        cats.AddCatAtRandomPosition(*catalogue[(i * 7) % catalogue.size()]);
    WorldEnemies::Find()->AddEnemyAtRandomPosition(*EnemiesLoader::Instance().Get("slime_green"));
    for (int i = 1; i <= 4; ++i) {
        play.Play(4);
        play.SavePicture("camp_life_" + std::to_string(i));
    }
}

TEST(InhabitedCamp, ACatCanBeCarriedAway) {
    BoardScenePlay play("Camp", -1, MoveIn);
    auto& cats = *WorldCats::Find();
    play.Play(2.5);
    Cat& cat = *cats.Find(
        cats.AddCatAtCell(*CatLoader::Instance().Get("tabby_1"), play.GetWorld().levelData.Center)->ID);
    play.Play(0.6);
    const Vec2 from = FromSaved(cat.Place().x, cat.Place().y), to = from + Vec2{2, 1};
    play.DragWorld(from, to, 30);
    EXPECT_LT(Distance(FromSaved(cat.Place().x, cat.Place().y), to), 0.6f)
        << cat.Place().x << " " << cat.Place().y << " instead of " << ToSaved(to).x << " " << ToSaved(to).y;
    EXPECT_FALSE(cat.held);
}

} // namespace
