// What the player comes back to is what he left, whichever way he comes.
#include "StoredCamp.h"
#include "agents/WorldAgents.h"
#include "board/view/WorldZoomDrag.h"
#include "engine/platform/Screen.h"
#include "state/board/LevelJState.h"
#include "state/entities/AutomergerState.h"
#include "state/money/MaxMoney.h"
#include "state/outside/Location.h"

#include <set>

namespace Purrfold {

namespace {

// A line for each thing that a player could miss.
std::multiset<std::string> WhatIsThere() {
    // A multiset, since equal lines are common: of two houses with the same sleepers and others,
    // the loss of one must still show.
    std::multiset<std::string> lines;
    const World& world = *World::Find();
    const WorldAgents& agents = *WorldAgents::Find();
    const auto at = [](CellCoords cell) { return std::to_string(cell.X) + "," + std::to_string(cell.Y); };
    for (const CellCoords cell : world.board.Cells())
        lines.insert("cell " + at(cell) + " " + std::to_string(int(world.board.At(cell).Status())));
    for (const BoardItem* item : world.board.Items())
        lines.insert("thing " + item->Name() + " at " + at(item->Cell));
    // The bubble's id stays out of the line, so the contents are compared and not the numbering.
    for (const auto& [id, bubble] : world.bubbles.All())
        for (const BubbleItemData& item : bubble->Items)
            lines.insert("in a bubble: " + item.Name);
    for (const auto& cat : agents.cats.All())
        lines.insert("cat " + cat->state->Nick + (cat->isHidden ? " in house " : " outside ") +
                     std::to_string(cat->state->CatHouseID()));
    for (const CatHouse& house : agents.houses.All())
        lines.insert("house with " + std::to_string(house.state->CatIDs.Count()) + " sleepers and " +
                     std::to_string(house.state->IdleCatIDs.Count()) + " others");
    for (const auto& helper : agents.automergers.All())
        lines.insert("helper " + helper->state->TypeName + (helper->isHidden ? " asleep" : " awake"));
    // Three owners of quests seen through their common base; the player appears twice, for the
    // daily ones and for his own.
    for (const IQuestStateContainer* quests : std::initializer_list<const IQuestStateContainer*>{
             &Player().DailyQuests, &Player(), &world.levelState})
        for (const auto& quest : quests->Quests)
            lines.insert("quest " + quest->Name + " " + std::to_string(int(quest->Status)));
    // Value and limit share a line, so a changed limit counts as a difference too.
    for (const auto& [word, money] : EnumNames(MoneyName{}))
        lines.insert(std::string(word) + " " + std::to_string(Player().Money->GetMoneyValue(money)) + " of " +
                     std::to_string(MaxMoney::Instance().Get(money)));
    lines.insert("fish " + std::to_string(Player().Power()));
    return lines;
}

} // namespace

TEST(Return, TheCampIsTheSameFromTheMapAndAfterARestart) {
    const auto copy = TestFolder::NewPlace();
    std::multiset<std::string> fromTheMap, afterARestart;
    // Before anybody moves a paw.
    const auto lookOnArrival = [](std::multiset<std::string>& seen) {
        // Looks at the moment of arrival, before cats and helpers change anything. Arrivals
        // elsewhere are passed over. The set is held by reference and must outlive the connection.
        return Service<GameScene>().arrived.Connect([&seen] {
            if (Service<Location>().IsCamp()) seen = WhatIsThere();
        });
    };
    // Declared out here because it is needed after the first game has ended; the block closes that
    // game before the next one starts on its copy.
    WallTime now;
    {
        StoredCamp game("07");
        game.Start();
        game.Play(120);
        game.CloseWindows();
        Service<GameScene>().LoadMap();
        game.Travel();
        // Saved on the map and copied before the way back, so both arrivals start from the same
        // camp.
        game.Save();
        game.LeaveIn(copy);
        now = Service<Clocks>().Wall();
        const Connection looking = lookOnArrival(fromTheMap);
        Service<GameScene>().LoadCamp();
        game.Settle();
    }
    RoadGame game({}, copy);
    // Set to the moment of leaving; otherwise the restart would count the time between as absence
    // and the camps would differ by it.
    Service<Clocks>().SetWall(now);
    const Connection looking = lookOnArrival(afterARestart);
    game.Start();
    // Two empty sets would be equal as well, so this shows that an arrival was really seen.
    ASSERT_FALSE(fromTheMap.empty());
    std::vector<std::string> missing, added;
    // Works on sorted ranges, which multisets are, and respects counts: three equal lines against
    // two leave one. Here missing gets what only the restart shows, added what only the way from
    // the map shows.
    std::ranges::set_difference(afterARestart, fromTheMap, std::back_inserter(missing));
    std::ranges::set_difference(fromTheMap, afterARestart, std::back_inserter(added));
    EXPECT_EQ(missing, std::vector<std::string>());
    EXPECT_EQ(added, std::vector<std::string>());
}

TEST(Return, AnIslandIsSeenAsItWasLeft) {
    StoredCamp game("07");
    game.Start("level_8");
    game.CloseWindows();
    // Looked up at each call, because every journey replaces the scene and its camera with it.
    const auto camera = [&] { return game.CurrentScene().FindComponent<WorldZoomDrag>(); };
    for (const float zoom : {0.1f, 1.5f}) { // all of it, and its upper left corner
        Service<Pointers>().gesture(Gesture{Service<Screen>().size / 2, {600, -600}, zoom});
        // Two seconds let the view come to rest, so that what is measured is a settled place and
        // not one on the way.
        game.Play(2);
        const Vec2 place = camera()->Owner().Position();
        const float size = camera()->Size();
        Service<GameScene>().LoadMap();
        game.Travel();
        Service<GameScene>().LoadLevel("level_8");
        game.Travel();
        EXPECT_FLOAT_EQ(camera()->Size(), size);
        // The place may differ by less than a hundredth of a unit; the size has to agree to float
        // precision.
        EXPECT_LT(Distance(camera()->Owner().Position(), place), 0.01f) << zoom;
    }
}

} // namespace Purrfold
