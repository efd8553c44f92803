/*
 * Plays by the hints, to show that they lead to the goal. Follow takes the first hint that can be
 * acted on and does it as a claim, a drag or a tap; tests repeat it until the level is won, the
 * goal is met or nothing is shown. Where the choice of the spot matters, FindHintSpot is asked
 * directly. Quest tables have to be written before the board is opened, because the opening reads
 * them.
 */
#include "quests/QuestTest.h"

#include "quests/HintTargets.h"

#include <cmath>

namespace Purrfold {

namespace {

struct Hints : QuestTest {
    // Rounds down below zero too, where a plain cast would not: -0.5 lies in cell -1, not in cell
    // 0.
    static CellCoords CellOf(SignPlace place) { return {int(std::floor(place.X)), int(std::floor(place.Y))}; }
    // Does what the moving hand shows now. False: it shows nothing.
    bool Follow() {
        for (const auto& [mark, target, leavesStar] : WorldQuests::Instance().Hints()) {
            // A finished quest is claimed before its mark is looked up, because what it asked for
            // is done and the claim makes way for the next.
            if (const QuestPointer quest = Find(target); quest && quest->Status == QuestStatus::FINISHED)
                return QuestEnding::Claim(quest).Result();
            const auto spot = FindHintSpot(*world, *mark);
            // A hint without a spot doesn't end the search: a later one may still have something
            // to show.
            if (!spot) continue;
            if (spot->to)
                EXPECT_EQ(Drag(CellOf(spot->from), CellOf(*spot->to)), Refusal::None);
            else
                world->items.Tap(ItemAt(CellOf(spot->from)));
            // Running merges are brought to their end, so that the next call chooses from the
            // items they made.
            world->merging.FinishAll();
            return true;
        }
        return false;
    }
};

struct FirstLevels : Hints, testing::WithParamInterface<const char*> {};

} // namespace

// Nobody has to read: the hand alone leads through the first levels.
TEST_P(FirstLevels, AreWonByFollowingTheHand) {
    level = GetParam();
    Open();
    int steps = 0;
    // Follow stands last, so no step is taken once the level is won; the limit of 200 ends a run
    // in which hints go round in circles.
    while (!save->State().IsFinished && steps < 200 && Follow())
        ++steps;
    EXPECT_TRUE(save->State().IsFinished) << "after " << steps << " steps";
    RecordProperty("steps", steps);
}
INSTANTIATE_TEST_SUITE_P(Levels, FirstLevels, testing::Values("level_1", "level_2", "level_3"));

// All land is awake and the sparks were merged: any other sun counts for the quest that asks for one.
TEST_F(Hints, MeanEachThingOfATag) {
    level = "level_3";
    Open();
    Board& board = world->board;
    for (const CellCoords cell : board.Cells())
        world->deadLand.HealFull(cell, RewardSource::TAP);
    // Goes through a copy of the list, because Remove changes the board's own while the loop runs.
    for (const BoardItem* item : std::vector(board.Items()))
        if (item->Name() == "sun_1") board.Remove(item->Id, ItemRemoveSource::MERGE);
    WorldRewards::Instance().GiveItemNow("sun_2", nullptr, {});
    for (int steps = 0; !save->State().IsFinished && steps < 50 && Follow(); ++steps) {
    }
    EXPECT_TRUE(std::ranges::count(completed, "level_3_2")) << "before the island is left";
}

TEST_F(Hints, LeadToTheNextMergeOfAChain) {
    // The rows are written by hand because Quest() leaves the aim's fifth cell empty, and that is
    // where the mark m has to stand.
    marks = "m,yarn_2,swipe,1,0,0\n";
    quests = "q,-,t,t,yarn_1,-,q,-,-,true\n";
    aims = "q,have,t,yarn_3,m,-,-,yarn_3,1\n";
    WriteQuests();
    Play({"yarn_1 yarn_1 . . yarn_1", "yarn_2 . . yarn_2 .", "wood_1 wood_1 . wood_1 ."});
    ASSERT_TRUE(Follow());
    // Three yarn_1 became one yarn_2 beside the two that lay there, which makes the three for the
    // next merge.
    EXPECT_EQ(world->board.Indexes.ItemsByName.GetCount("yarn_2"), 3);
    while (Follow()) {
    }
    EXPECT_EQ(finished, std::vector<std::string>{"q"});
    // The wood could be merged as well, but leads to nothing the quest asks for, so the hand has
    // to leave it alone.
    EXPECT_EQ(world->board.Indexes.ItemsByName.GetCount("wood_1"), 3);
}

// Two lie side by side already, and the third can't come to them.
TEST_F(Hints, BringAPairToWhatLiesOnDeadLand) {
    marks = "m,fruit_2,swipe,1,0,0\n";
    quests = "q,-,t,t,yarn_1,-,q,-,-,true\n";
    aims = "q,have,t,fruit_3,m,-,-,fruit_3,1\n";
    WriteQuests();
    Play({"fruit_2 fruit_2 . . . d1:fruit_2"});
    EXPECT_TRUE(Follow());
    // Two steps have to be enough, and finished is told at the merge itself, without a claim.
    EXPECT_TRUE(Follow());
    EXPECT_EQ(finished, std::vector<std::string>{"q"});
}

TEST_F(Hints, FindCloudsByTheirLockAndBubblesByWhatTheyHold) {
    Play({"key_1 . ak2:key_1 l2 . c1"});
    Player().SetCatPower(1000);
    world->bubbles.Create({1, 0}, {{"wood_1"}, {"yarn_1"}});
    // The board has one row, so the column is enough to tell the spots apart; -1 means that there
    // is none.
    const auto find = [&](const char* target) {
        const auto spot = FindHintSpot(*world, {"m", target});
        return spot ? int(std::lround(spot->from.X)) : -1;
    };
    EXPECT_EQ(find("key_cloud"), 3);
    EXPECT_EQ(find("clouds"), 5);
    EXPECT_EQ(find("gold_cloud"), -1);
    EXPECT_NE(find("wood_1_bubble"), -1);
    EXPECT_EQ(find("yarn_1_bubble"), -1); // it comes out second
}

// A tap on the bubble would only say that there is no room.
TEST_F(Hints, MakeRoomOnAFullBoardBeforeABubbleIsOpened) {
    Play({"yarn_1 yarn_1 wood_1 yarn_1"});
    world->bubbles.Create({1, 0}, {{"fruit_1"}});
    const QuestMark mark{"m", "fruit_1_bubble"};
    const auto merge = FindHintSpot(*world, mark);
    // Stops the test here if there is no target cell, as the next line reads it.
    ASSERT_TRUE(merge && merge->to);
    ASSERT_EQ(Drag(CellOf(merge->from), CellOf(*merge->to)), Refusal::None);
    world->merging.FinishAll();
    // Three yarn_1 became one, so two of the four cells are free and the same mark can now lead to
    // the bubble.
    EXPECT_EQ(world->board.Indexes.ItemsByName.GetCount("yarn_2"), 1);
    const auto bubble = FindHintSpot(*world, mark);
    EXPECT_TRUE(bubble && bubble->isBubble);
}

TEST_F(Hints, PointAtWhatCanBeTouched) {
    marks = "m,wood_1,tap,1,0,0\n";
    quests = "q,-,t,t,yarn_1,-,q,-,-,true\n";
    aims = "q,tap,t,yarn_3,m,-,-,wood_1,false,1\n";
    WriteQuests();
    Play({"d3:wood_1 . yarn_1"});
    // The one wood_1 lies on dead land and takes no tap, so there is nothing to show until another
    // is given.
    EXPECT_FALSE(Follow());
    WorldRewards::Instance().GiveItemNow("wood_1", nullptr, {});
    EXPECT_TRUE(Follow());
    EXPECT_EQ(finished, std::vector<std::string>{"q"});
}

} // namespace Purrfold
