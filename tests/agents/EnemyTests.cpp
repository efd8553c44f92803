// Slimes against the land, and cats against slimes.
#include "agents/AgentsTest.h"

#include "data/catalogue/EnemiesLoader.h"

using namespace Purrfold;

namespace {

// Lets slimes loose on small settled boards and checks what they do to land, items and cats, and
// what their death pays. A test settles its board before AddSlime, which works through the agents
// of that world. It then lets time pass with Live or LiveUntil and reads the board, the slime and
// the events heard. The level name decides whether land is spoilt, so it is set before the world
// is settled.
struct Slimes : AgentsTest {
    Slimes() { level = "level_2"; }
    Enemy& AddSlime(CellCoords cell) {
        const EnemyData& data = *EnemiesLoader::Instance().Get("slime_green");
        return *agents->enemies.Find(
            agents->enemies.AddEnemy(data, EnemyStatus::SEARCH_TARGET, MiddleOf(cell))->ID);
    }
    bool IsLandDead() const { return world->board.Indexes.DeadFields.Count() > 0; }
};

TEST_F(Slimes, KillLandOnALevelButStrollInTheCamp) {
    Settle({". . . .", ". . . ."});
    AddSlime({0, 0});
    EXPECT_TRUE(LiveUntil([&] { return IsLandDead(); }));
    // The agents go first, then the world that they live in, and only then does the level get its
    // new name.
    agents.reset();
    Close();
    level = "Camp";
    Settle({". . . .", ". . . ."});
    const Enemy& slime = AddSlime({0, 0});
    // A copy, since slime refers to the living one, whose place changes during Live.
    const Vec2 start = slime.Place();
    Live(120);
    EXPECT_FALSE(IsLandDead());
    EXPECT_NE(slime.Place(), start);
}

TEST_F(Slimes, LeaveTheLandOfAWonLevelInPeace) {
    Settle({". . . .", ". . . ."});
    const Enemy& slime = AddSlime({0, 0});
    // The level is won in the middle of a kill, so that work already begun has to be given up.
    ASSERT_TRUE(LiveUntil([&] { return slime.progress > 0; }));
    world->levelState.IsFinished = true;
    Live(30);
    EXPECT_FALSE(IsLandDead());
    EXPECT_LT(slime.progress, 0);
}

TEST_F(Slimes, AreBeatenByCatsAndPayOnceWhateverHappens) {
    Settle({". . . . .", ". . . . ."});
    Enemy& slime = AddSlime({0, 0});
    AddCat("tabby_1", {4, 1});
    ASSERT_TRUE(LiveUntil([&] { return slime.IsDead(); }));
    // The reward may lie on the board or float in bubbles, so both are counted.
    const auto given = [&] { return std::size_t(CountItems().size()) + world->bubbles.All().size(); };
    EXPECT_EQ(given(), 0u) << "it still falls";
    Reload(); // and the game ends right now
    Live(0.1);
    EXPECT_TRUE(agents->enemies.All().empty());
    EXPECT_EQ(Heard("kill_enemies"), 1);
    // A second reload would pay again if the dead slime had stayed in the save.
    Reload();
    Live(5);
    EXPECT_EQ(Heard("kill_enemies"), 1);
}

TEST_F(Slimes, BreakNothingThatThePlayerHasCarriedAway) {
    Table(
        "enemies",
        "name,description,level,rarity,tags,defeat_reward,health,attack_speed,idle_time,attack_object_range,"
        "break_object_chance,break_object_level,damage,kill_tile_time,interaction_range,move_speed,"
        "move_speed_fast\nslime_green,,1,Common,slime,,4,3,9-14,1-3,100,1,1,9-14,5,6,10\n");
    Settle({"yarn_1 . . . .", ". . . . ."});
    const Enemy& slime = AddSlime({4, 1});
    ASSERT_TRUE(LiveUntil([&] { return slime.TargetItem() != ItemId::None; }));
    EXPECT_EQ(slime.Desire(), "yarn_1");
    // Kept by id, so that the same yarn can be looked up after the drag.
    const ItemId yarn = slime.TargetItem();
    Drag({0, 0}, {0, 1});
    EXPECT_TRUE(LiveUntil([&] { return world->board.Find(yarn)->User == ItemUser::Agent; }));
    EXPECT_EQ(slime.Cell(), world->board.Find(yarn)->Cell) << "it has to come after it";
}

TEST_F(Slimes, NewBoardsHaveThoseOfTheirTable) {
    // On this board of 4 by 2 cells, -150,50 comes out as cell 0,0 and 150,-50 as cell 3,1: a cell
    // is 100 wide, and y grows upwards while rows count downwards.
    Table("Levels/level_2/enemies", "name,x,y,z\nslime_green,-150,50,0\nnobody,0,0,0\n");
    Table("Levels/level_2/cats", "name,x,y,z\ntabby_1,150,-50,0\n");
    Settle({". . . .", ". . . ."});
    ASSERT_EQ(agents->enemies.GetCountByType("enemy"), 1);
    EXPECT_EQ(agents->enemies.All()[0]->Cell(), (CellCoords{0, 0}));
    EXPECT_EQ(agents->cats.GetCountByTag("tabby"), 1);
    EXPECT_EQ(agents->cats.All()[0]->Cell(), (CellCoords{3, 1}));
    EXPECT_TRUE(Logged("Can't find enemy model with name nobody"));
    Reload();
    // One slime and one cat: the tables must not fill the board again on a reload.
    EXPECT_EQ(agents->enemies.All().size() + agents->cats.All().size(), 2u);
}

} // namespace
