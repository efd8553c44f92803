// The camp as the player sees it.
#include "../level/BoardScenePlay.h"
#include "agents/WorldAgents.h"
#include "agents/view/UnitsView.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/EnemiesLoader.h"
#include "data/catalogue/LevelData.h"
#include "state/settings/SettingsPreset.h"

using namespace Purrfold;

namespace {

// Plays the camp in its real scene, with the agents and their views bound in, and checks what the
// player sees and touches: cats that arrive, are carried, picked and merged. BoardScenePlay gets
// MoveIn, which binds the agents first and their view second. The tests then fetch the living
// cats, enemies and figures, let time pass with Play, and either touch the screen or change the
// world directly. Some of them save pictures on the way.
void MoveIn(GameContext& context) {
    BindAgents(context);
    BindAgentsView(context);
}

TEST(InhabitedCamp, ABusyDay) {
    BoardScenePlay play("Camp", -1, MoveIn);
    auto& cats = *WorldCats::Find();
    const auto& catalogue = CatLoader::Instance().GetAll();
    for (int region = 0; region < int(play.GetWorld().clouds.Regions().size()); ++region)
        play.GetWorld().clouds.Open(region);
    play.Play(3);
    // Land that is still dead after the clouds have opened is healed before the crowd is added.
    for (const CellCoords cell : play.GetWorld().board.Cells())
        if (play.GetWorld().board.At(cell).IsDead())
            play.GetWorld().deadLand.HealFull(cell, RewardSource::COMPLETE_HEAL);
    play.Play(5);
    const CellCoords center = cats.All()[0]->Cell();
    // Five columns with two cells between neighbours, around the first cat: i = 0 lands at -4,-2
    // from it and i = 7 on its own cell. Steps of 7 through the catalogue, wrapping at its end,
    // mix the kinds.
    for (int i = 0; i < 14; ++i)
        cats.AddCatAtCell(*catalogue[std::size_t(i * 7) % catalogue.size()],
                          {center.X + i % 5 * 2 - 4, center.Y + i / 5 * 2 - 2});
    WorldEnemies::Find()->AddEnemyAtRandomPosition(*EnemiesLoader::Instance().Get("slime_green"));
    for (int i = 1; i <= 4; ++i) {
        play.Play(4);
        play.View().Camera().MoveCamera(cats.All()[0]->Cell());
        // Gives the camera a moment to arrive before the picture.
        play.Play(1);
        play.SavePicture("camp_life_" + std::to_string(i));
    }
}

TEST(InhabitedCamp, BoughtCatsStepOutOfAPortal) {
    BoardScenePlay play("Camp", -1, MoveIn);
    auto& cats = *WorldCats::Find();
    play.Play(2.5);
    for (const char* name : {"persian_2", "bengal_3"})
        cats.AddCatAtCell(*CatLoader::Instance().Get(name), {2, 2});
    // The names stand in another order than the cats came, and one belongs to no cat. Still
    // persian_2, added first, has to step out first, and the unknown name must not hold up the
    // others.
    cats.CatsToShowPortalEffect = {"bengal_3", "persian_2", "nobody"};
    play.Play(0.1);
    const Cat &first = *cats.All()[cats.All().size() - 2], &second = *cats.All().back();
    EXPECT_TRUE(first.isHidden && second.isHidden);
    // Now 2.3 seconds after the names were set: the first cat is out and the second still waits
    // for its turn.
    play.Play(2.2);
    EXPECT_TRUE(!first.isHidden && second.isHidden);
    play.SavePicture("camp_portal");
    play.Play(3);
    EXPECT_FALSE(second.isHidden);
    EXPECT_LT(Distance(second.Place(), MiddleOf(play.GetWorld().levelData.Center)), 8);
}

TEST(InhabitedCamp, ACatCanBeCarriedAway) {
    BoardScenePlay play("Camp", -1, MoveIn);
    auto& cats = *WorldCats::Find();
    play.Play(2.5);
    // Carried slowly, each step of the finger gets its own frame; flung, all 30 steps and the
    // release fall into a single one. The cat has to land in the same spot both times.
    for (const bool isFlung : {false, true}) {
        Cat& cat = *cats.Find(
            cats.AddCatAtCell(*CatLoader::Instance().Get("tabby_1"), play.GetWorld().levelData.Center)->ID);
        play.Play(0.6);
        // Cats keep their places in saved units, so they are turned into scene units before the
        // goal is reckoned.
        const Vec2 from = FromSaved(cat.Place().x, cat.Place().y), to = from + Vec2{2, 1};
        // By its middle: elsewhere another cat, or a thing below it, may be meant.
        const Vec2 middle = play.CurrentScene().FindComponent<UnitsView>()->Find(cat.Id())->Middle();
        // The finger starts at the body's middle, away from the cat's place, but moves by the same
        // to - from, so the place itself should end at to.
        const Vec2 start = play.ToFrame(middle), end = play.ToFrame(middle + to - from);
        play.Touch(PointerPhase::Down, start);
        play.Frame();
        for (int step = 1; step <= 30; ++step) {
            play.Touch(PointerPhase::Move, Lerp(start, end, float(step) / 30));
            if (!isFlung) play.Frame();
        }
        play.Touch(PointerPhase::Up, end);
        play.Frame();
        EXPECT_LT(Distance(FromSaved(cat.Place().x, cat.Place().y), to), 0.6f)
            << cat.Place().x << " " << cat.Place().y << " instead of " << ToSaved(to).x << " "
            << ToSaved(to).y;
        EXPECT_FALSE(cat.held);
        EXPECT_EQ(play.GetWorld().selection.Get(), Selection::Thing(cat.state))
            << "the panel tells who it is";
    }
}

TEST(InhabitedCamp, AThingCanBeTakenFromBelowACat) {
    BoardScenePlay play("Camp", -1, MoveIn);
    play.Play(2.5);
    const Board& board = play.GetWorld().board;
    const auto items = board.Items();
    // PlaceOf below is asked for a single cell, hence a thing that is one cell wide.
    const auto thing = std::ranges::find_if(
        items, [&](const BoardItem* item) { return board.IsAwake(*item) && item->Width() == 1; });
    ASSERT_NE(thing, items.end());
    auto* units = play.CurrentScene().FindComponent<UnitsView>();
    UnitFigure* cat = units->Find(WorldCats::Find()->All()[0]->Id());
    const Vec2 middle = PlaceOf((*thing)->Cell);
    cat->Owner().SetPosition(middle + Vec2{0, -0.2f}); // it sits before the thing
    // PickObject wants a point on the screen, so world places go through the main camera.
    const auto pick = [&](Vec2 place) {
        return units->PickObject(Service<WorldView>().MainCamera()->WorldToScreen(place));
    };
    // With no unit picked, the touch is left to the board.
    EXPECT_EQ(pick(middle), nullptr) << "the board's thing is meant";
    EXPECT_EQ(pick(cat->Middle() + Vec2{0, 0.1f}), &cat->Owner());
}

TEST(InhabitedCamp, CatsBroughtTogetherBecomeOne) {
    BoardScenePlay play("Camp", -1, MoveIn);
    // Three cats have to be enough here, so the wish for merges of five is turned off.
    SettingsPreset::GameSettings().preferCatFiveMerges = false;
    auto& cats = *WorldCats::Find();
    play.Play(2.5);
    const CellCoords center = play.GetWorld().levelData.Center;
    std::vector<Cat*> three;
    // The first two stand 0.6 apart and the third more than 3 away, so they stay three until it is
    // dragged over.
    for (const Vec2 place : {Vec2{0, 0}, Vec2{0.6f, 0}, Vec2{3, 1}}) {
        const auto cat = cats.AddCatAtCell(*CatLoader::Instance().Get("siamese_1"), center);
        three.push_back(cats.Find(cat->ID));
        three.back()->SetPlace(MiddleOf(center) + place);
    }
    for (Cat* cat : three) { // nobody walks away
        cat->held = cat->Place();
        cat->behavior.Send("Drag");
    }
    play.Play(8); // their power opens a cloud, which the camera shows
    play.View().Camera().MoveCamera(center, {}, WorldZoomDrag::OnTheWay::TakeOver);
    play.Play(3);
    play.SavePicture("cats_apart");
    // By the body: a thing may lie at its feet.
    auto& units = *play.CurrentScene().FindComponent<UnitsView>();
    const auto at = [&](const Cat& cat) { return units.Find(cat.Id())->Middle(); };
    play.DragWorld(at(*three[2]), at(*three[1]) + Vec2{0.3f, 0}, 20);
    play.Play(0.2);
    play.SavePicture("cats_gathering");
    // Caught halfway: they stood 0.6 apart, so less than 0.5 shows that they have set off. It is
    // also the last look through three, whose cats are gone after the merge.
    EXPECT_LT(Distance(three[0]->Place(), three[1]->Place()), 0.5f) << "they run to each other";
    play.Play(0.25);
    play.SavePicture("cats_merged");
    // Counts in the living list by name, as the old pointers no longer serve.
    const auto count = [&](std::string_view name) {
        return std::ranges::count_if(cats.All(), [&](const auto& cat) { return cat->state->Name == name; });
    };
    EXPECT_EQ(count("siamese_1"), 0);
    EXPECT_EQ(count("siamese_2"), 1);
}

} // namespace
