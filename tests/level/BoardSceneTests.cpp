/*
 * Plays real levels with simulated fingers and compares what is seen with what the model holds. A
 * test opens a level, changes the board directly or by touch, lets time pass and then asks both
 * sides. Drops and merges change the model as soon as the finger is lifted, while pictures,
 * rewards and camera flights need played time to catch up. The camera tests at the end measure
 * positions before and after a movement, mostly against the place where the camera came to rest
 * first.
 */
#include "level/BoardScenePlay.h"

#include "board/CellSearch.h"
#include "board/view/GiftView.h"
#include "board/view/HandView.h"
#include "board/view/ItemSign.h"
#include "board/view/ItemView.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/LevelData.h"
#include "data/formats/StuffKinds.h"
#include "engine/draw/SpriteView.h"
#include "state/board/LevelJState.h"

namespace Purrfold {

namespace {

// Two balls of yarn lie side by side on level 1, a third one below.
constexpr CellCoords left{5, 4}, right{6, 4}, below{6, 6}, beside{7, 4};

TEST(BoardScene, AFingerCarriesAnItemToItsLikeAndTheyMerge) {
    BoardScenePlay play("level_1");
    ASSERT_EQ(play.NameAt(below), "yarn_1");
    // The yarn from below is held beside the two others, which makes three in a row at x 5, 6 and
    // 7. Holding alone changes nothing on the board. The merge happens when it is let go, and the
    // result lies in the cell of the drop.
    play.HoldOver(below, beside);
    EXPECT_TRUE(play.View().Hand().IsHolding());
    EXPECT_EQ(play.NameAt(below), "yarn_1") << "it keeps its cell until it is dropped";
    play.LetGo(beside);
    EXPECT_EQ(play.NameAt(beside), "yarn_2");
    EXPECT_EQ(play.NameAt(left) + play.NameAt(right) + play.NameAt(below), "");
    play.Play(1.5);
    const ItemMotion* shown = play.View().MotionOf(play.GetWorld().board.ItemAt(beside)->Id);
    ASSERT_TRUE(shown);
    EXPECT_LT(Distance(shown->Owner().Position(), PlaceOf(beside)), 0.01f);
    // Once the picture has arrived at its cell, its motion switches itself off.
    EXPECT_FALSE(shown->IsEnabled()) << "what rests costs nothing";
}

TEST(BoardScene, AFlungItemLandsBelowTheFingerHoweverSlowTheMachine) {
    // The part of the way that was done when the last frame before the end was shown.
    for (const float seenPart : {0.f, 0.4f, 0.7f}) {
        BoardScenePlay play("level_1");
        const Vec2 start = play.ToFrame(PlaceOf(below)), end = play.ToFrame(PlaceOf(beside));
        play.Touch(PointerPhase::Down, start);
        play.Frame();
        play.Touch(PointerPhase::Move, Lerp(start, end, seenPart));
        play.Frame(1.0 / 15);
        // No frame is played between this move and the release, so the view has last seen the
        // finger at seenPart of the way. The drop must count from where the finger was lifted, not
        // from the last picture.
        play.Touch(PointerPhase::Move, Lerp(start, end, 0.8f));
        play.LetGo(beside);
        EXPECT_EQ(play.NameAt(beside), "yarn_2") << seenPart;
    }
}

TEST(BoardScene, AChainGoesOnByItself) {
    BoardScenePlay play("level_1");
    Board& board = play.GetWorld().board;
    // Two yarn_2 wait below the cell of the drop. The first merge makes a third one there, and the
    // three then merge into yarn_3, but only after a while and not within the same drop.
    for (const CellCoords cell : {CellCoords{7, 5}, CellCoords{7, 6}})
        board.Place(Board::NewItem(*ItemLoader::Instance().Get("yarn_2")), cell);
    play.DragCell(below, beside);
    EXPECT_EQ(play.NameAt(beside), "yarn_2") << "one link after the other";
    play.Play(2);
    EXPECT_EQ(play.NameAt(beside), "yarn_3");
    EXPECT_EQ(play.NameAt({7, 5}) + play.NameAt({7, 6}), "");
}

TEST(BoardScene, ADropOnDeadLandGoesBackToItsStartAndOneOverWaterStaysWhereItWas) {
    BoardScenePlay play("level_1");
    Board& board = play.GetWorld().board;
    const CellCoords dead{7, 5};
    // The cell must be empty at first, so that it is the dead land and not an item that refuses
    // the drop.
    ASSERT_TRUE(board.IsEmpty(dead));
    board.SetDead(dead, 5);
    play.HoldOver(below, dead);
    play.SavePicture("drop_refused");
    play.LetGo(dead);
    EXPECT_EQ(play.NameAt(below), "yarn_1");
    play.HoldOver(below, {7, 6});
    // The item has already been over (7, 6), a free living cell. Going on over the water finds no
    // new cell for it, so the drop leaves it there and not at its start.
    play.Touch(PointerPhase::Move, play.ToFrame(PlaceOf({-3, 6})));
    play.Frames(3);
    play.LetGo({-3, 6});
    EXPECT_EQ(play.NameAt({7, 6}), "yarn_1");
}

TEST(BoardScene, ASpringOnDeadLandWakesWithItsNeighbourAndIsSpentByATap) {
    BoardScenePlay play("level_1");
    const CellCoords spring{6, 2}, neighbour{7, 2}, far{6, 3};
    Board& before = play.GetWorld().board;
    before.Place(Board::NewItem(*ItemLoader::Instance().Get("spring")), spring);
    for (const CellCoords cell : {spring, neighbour, far})
        before.SetDead(cell, 5);
    Spawn(OpenBoardScene("level_1")).Release(); // it comes to the board with the dead land
    play.Play(1);
    // The scene was opened a second time, so the board is asked for again instead of using the
    // reference from before.
    const Board& board = play.GetWorld().board;
    // Healing the cell beside the spring wakes the spring's own cell, but the far one stays dead.
    // That one lies next to the spring and is healed only when a tap uses the spring up.
    play.GetWorld().deadLand.HealFull(neighbour, RewardSource::COMPLETE_HEAL);
    play.Play(1);
    EXPECT_FALSE(board.At(spring).IsDead());
    EXPECT_TRUE(board.At(far).IsDead());
    play.TapCell(spring);
    play.Play(1);
    EXPECT_EQ(play.NameAt(spring), "");
    EXPECT_FALSE(board.At(far).IsDead());
}

TEST(BoardScene, PowerComesBackWhileThePlayerWasAway) {
    BoardScenePlay play("Camp");
    play.stage.TellFocus(false);
    Player().SetPower(1);
    // The last unit came 40 minutes ago. At 15 minutes each that makes two whole units, so 1
    // becomes 3, and the remaining 10 minutes don't count yet. While the focus is lost nothing is
    // added.
    Player().SetLastPowerTime(Now().unixMilliseconds - 40 * 60 * 1000);
    play.Play(1);
    EXPECT_EQ(Player().Power(), 1);
    play.stage.TellFocus(true);
    EXPECT_EQ(Player().Power(), 3) << "a unit takes a quarter of an hour";
}

TEST(BoardScene, AGiftThatFliesPastIsCaughtByATap) {
    BoardScenePlay play("level_2");
    const CellCoords center = play.GetWorld().levelData.Center;
    const std::size_t before = play.GetWorld().board.Items().size();
    WorldRewards::Instance().GiveItemNow("butterfly", nullptr, NearCell(center));
    play.Play(1);
    // The gift is looked up anew each time, because it is gone once it is caught.
    const auto gift = [&] { return play.CurrentScene().FindComponent<GiftView>(); };
    ASSERT_TRUE(gift());
    const Vec2 clear = PlaceOf(center) + Vec2{0.5f, 3.5f};
    // A gift can be dragged like an item and stays near where it was let go. The tap then turns it
    // into an item on the board, which is why the count grows by one.
    play.DragWorld(gift()->Owner().Position(), clear, 10);
    EXPECT_LT(Distance(gift()->Owner().Position(), clear), 0.2f);
    play.SavePicture("gift_flying");
    play.TapWorld(gift()->Owner().Position());
    play.Play(0.6);
    play.SavePicture("gift_caught");
    EXPECT_FALSE(gift());
    EXPECT_EQ(play.GetWorld().board.Items().size(), before + 1);
}

TEST(BoardScene, ABushThinsOutAsItIsPickedAndGrowsAgain) {
    BoardScenePlay play("Camp");
    World& world = play.GetWorld();
    const CellCoords cell = world.board.Indexes.ItemsByName.Get("bush").at(0);
    const BoardItem& bush = *world.board.ItemAt(cell);
    const ItemView& view = play.View().MotionOf(bush.Id)->Need<ItemView>();
    EXPECT_EQ(view.fullness, 1);
    // Picks four times through the model, without a worker or a finger. The view has to notice by
    // itself and thin the bush out.
    for (int i = 0; i < 4; ++i)
        world.collecting.FinishCollect(bush.Id);
    play.Play(1);
    const float picked = view.fullness;
    EXPECT_LT(picked, 0.8f);
    play.SavePicture("bush_picked");
    play.Play(241); // a bush takes its time
    EXPECT_GT(view.fullness, picked);
}

TEST(BoardScene, ABoughtIslandIsShownBeforeThePlayerHearsOfThoseThatWereOwned) {
    BoardScenePlay play("Camp");
    const auto give = [](std::vector<std::string> islands) {
        WorldRewards::Instance().GiveStuff(std::make_shared<StuffIsland>(islands), RewardSource::PRESET);
    };
    std::vector<std::string> told;
    // Replaces the window that tells of islands already owned by a recorder, so the test sees when
    // it would have opened and for which islands.
    Service<RewardWindows>().tellCompensation = [&](std::vector<std::string> owned, int) { told = owned; };
    // The first island is new, so there is nothing to make up for and nobody is told.
    give({"isle_lagoon"});
    play.Play(5);
    EXPECT_TRUE(told.empty());
    const Vec2 before = play.View().Camera().Owner().Position();
    give({"isle_orchard", "isle_lagoon"});
    // After 2.5 seconds the camera is on its way to the new island, and the message still waits.
    // One second later it comes and names only the island that was owned before.
    play.Play(2.5);
    EXPECT_GT(Distance(play.View().Camera().Owner().Position(), before), 1);
    EXPECT_TRUE(told.empty());
    play.Play(1);
    EXPECT_EQ(told, std::vector<std::string>{"isle_lagoon"});
}

TEST(BoardScene, AStoreCountsDownOnlyWhileItHasSpace) {
    BoardScenePlay play("level_1");
    World& world = play.GetWorld();
    const CellCoords at = CollectNearestEmptyCells(world.board, left, 1).at(0);
    const ItemId id = world.board.Place(Board::NewItem(*ItemLoader::Instance().Get("store_oven")), at);
    // Placing an item directly on the board doesn't announce it, so the test does that itself for
    // the view to show a sign.
    world.board.Tell(ItemAppeared{id, "store_oven", at, ItemEntry::Placed, {}});
    const auto isCounting = [&] {
        // 100 frames of 0.05 seconds are five seconds, long enough for each sign to get its turn.
        play.Frames(100, 0.05); // signs take turns
        return std::ranges::any_of(play.CurrentScene().AllComponents<ItemSign>(), [](const ItemSign* sign) {
            return sign->Owner().NeedChild("ItemSign/Timer").IsSelfActive();
        });
    };
    ItemStoreState& store = *world.board.Find(id)->State->ItemStore;
    // A full store has nothing to wait for and shows no timer. One free space is enough to start
    // the countdown.
    store.SetItemCount(store.MaxSpace());
    EXPECT_FALSE(isCounting());
    store.SetItemCount(store.MaxSpace() - 1);
    EXPECT_TRUE(isCounting());
}

TEST(BoardScene, EveryItemIsShownWhereTheModelHasIt) {
    BoardScenePlay play("level_5", 100);
    World& world = play.GetWorld();
    play.DragCell({6, 9}, {5, 7});
    // Regions are tried in order and CanOpen is asked again for each one, so a region may open
    // because an earlier one in the same pass did.
    for (int region = 0; region < int(world.clouds.Regions().size()); ++region)
        if (world.clouds.CanOpen(region)) world.clouds.Open(region);
    play.Play(6);
    int shown = 0;
    for (const BoardItem* item : world.board.Items()) {
        const ItemMotion* motion = play.View().MotionOf(item->Id);
        ASSERT_TRUE(motion) << item->Name();
        // The place depends on width and height as well, because a larger item is centred over
        // several cells.
        EXPECT_LT(Distance(motion->Owner().Position(), PlaceOf(item->Cell, item->Width(), item->Height())),
                  0.02f);
        shown += !motion->Find<ItemView>()->IsHidden();
    }
    // Keeps the test from passing on a board where nearly all items are still hidden.
    EXPECT_GT(shown, 20);
}

TEST(BoardScene, ADropOnDeadLandLeavesTheItemOnTheLastLivingCell) {
    BoardScenePlay play("level_1");
    play.HoldOver(below, {6, 7}); // dead
    play.LetGo({6, 7});
    // The cell of the start is the last living one the finger passed, so the item stays there and
    // the hand is empty again.
    play.Play(0.5);
    EXPECT_EQ(play.NameAt(below), "yarn_1");
    EXPECT_FALSE(play.GetWorld().hand.IsDragging());
}

TEST(BoardScene, AnItemDestroyedInTheHandFreesIt) {
    BoardScenePlay play("level_1");
    play.HoldOver(below, beside);
    World& world = play.GetWorld();
    // The item vanishes while the finger still holds it. The hand has to let go on its own, and
    // the later lifting of the finger must not disturb the next grip.
    world.board.Remove(world.hand.Held(), ItemRemoveSource::DESTROYBYENEMY);
    play.Frames(2);
    EXPECT_FALSE(play.View().Hand().IsHolding());
    play.LetGo(beside);
    play.HoldOver(left, beside);
    EXPECT_TRUE(play.View().Hand().IsHolding());
}

TEST(BoardScene, ATapOnACloudOpensItWhenThePowerIsThere) {
    for (const int power : {1, 3}) {
        BoardScenePlay play("level_5", power);
        int refused = 0;
        // The connection is kept in a variable so that it stays open while the scene plays.
        const auto listening = play.View().cloudTapped.Connect([&](int, CloudTap) { ++refused; });
        play.Play(1.5); // the camera looks at what can be opened
        play.TapCell({4, 4});
        // The cloud needs a power of 3. With 1 it stays shut and the tap is reported once instead,
        // with 3 it opens and nothing is reported.
        EXPECT_EQ(play.GetWorld().board.At({4, 4}).IsRevealed(), power >= 3);
        EXPECT_EQ(refused, power >= 3 ? 0 : 1);
    }
}

TEST(BoardScene, ABubbleCanBeDraggedAndPopped) {
    BoardScenePlay play("level_1");
    World& world = play.GetWorld();
    const BubbleId bubble = world.bubbles.Create({5, 2}, {{"yarn_3", 0, 0}});
    play.Play(1.2);
    // Reads the saved position anew at each call. It may be used only while the bubble exists, as
    // the result of Find is used unchecked.
    const auto place = [&] {
        return FromSaved(world.bubbles.Find(bubble)->X, world.bubbles.Find(bubble)->Y);
    };
    play.DragWorld(place(), PlaceOf({5, 3}), 10);
    EXPECT_LT(Distance(place(), PlaceOf({5, 3})), 0.1f) << "it is saved where it was let go";
    // The tap pops the bubble, and what it held drops onto the cell below it.
    play.TapWorld(place());
    EXPECT_FALSE(world.bubbles.Find(bubble));
    EXPECT_EQ(play.NameAt({5, 3}), "yarn_3");
}

TEST(BoardCamera, ItNeverLosesTheBoard) {
    BoardScenePlay play("level_5");
    WorldZoomDrag& camera = play.View().Camera();
    const auto seen = [&] { return Service<WorldView>().MainCamera()->VisibleArea(); };
    play.Wheel({640, 360}, {0, 6}); // a small island opens whole
    play.Play(1);
    // Six long drags in the same direction would carry the camera far off. It may show at most
    // INDENT beyond the edge of the board, with 0.01 left for rounding.
    for (int i = 0; i < 6; ++i)
        play.Drag({300, 300}, {1200, 700}, 4); // on the water, over and over
    play.Play(2);
    EXPECT_GE(seen().x, camera.BoardArea().x - WorldZoomDrag::INDENT - 0.01f);
    EXPECT_GE(seen().y, camera.BoardArea().y - WorldZoomDrag::INDENT - 0.01f);

    // The wheel keeps what lies below the pointer.
    const Vec2 pointer{900, 250};
    // The place below the pointer is taken before zooming and must still be there after it, so the
    // zoom turns about the pointer and not about the middle.
    const Vec2 before = Service<WorldView>().MainCamera()->ScreenToWorld(pointer);
    play.Wheel(pointer, {0, 3});
    play.Play(1);
    EXPECT_LT(Distance(before, Service<WorldView>().MainCamera()->ScreenToWorld(pointer)), 0.05f);

    // 60 turns are more than enough to reach the widest view. One more must then leave the size
    // exactly as it is.
    for (int i = 0; i < 60; ++i)
        play.Wheel(pointer, {0, -3});
    play.Play(1);
    EXPECT_LE(seen().x, camera.BoardArea().x) << "zoomed out, all of it is in view";
    EXPECT_GE(seen().Right(), camera.BoardArea().Right());
    const float widest = camera.Size();
    play.Wheel(pointer, {0, -3});
    play.Play(0.5);
    EXPECT_FLOAT_EQ(camera.Size(), widest);
}

TEST(BoardCamera, ItOpensOnTheLandToPlayOnClearOfTheCounters) {
    BoardScenePlay play("Camp");
    constexpr float counters = 80;
    play.View().Camera().SetCoveredEdges(0, 0, 0, counters);
    play.Frame();
    const Board& board = play.GetWorld().board;
    // Each active cell must lie within the picture of 1280 by 720 and above the strip of 80 that
    // the counters cover, so y stays below 640.
    for (const CellCoords cell : board.Cells())
        if (board.IsActive(cell)) {
            const Vec2 place = play.ToFrame(PlaceOf(cell));
            EXPECT_TRUE(place.x > 0 && place.x < 1280 && place.y > 0 && place.y < 720 - counters)
                << cell.X << " " << cell.Y;
        }
}

TEST(BoardCamera, ASecondMovementWaitsOrTakesOver) {
    BoardScenePlay play("level_5");
    WorldZoomDrag& camera = play.View().Camera();
    play.Play(3);
    std::string done;
    EXPECT_TRUE(camera.MoveCamera(CellCoords{2, 9}, [&] { done += "a"; }));
    // Refused because the first movement is still running, so its callback isn't called, now or
    // later.
    EXPECT_FALSE(camera.MoveCamera(CellCoords{9, 2}, [&] { done += "b"; }));
    // Taking over ends the first movement early. Its callback runs at once, before the new one has
    // arrived, so that nobody waits in vain.
    EXPECT_TRUE(camera.MoveCamera(
        CellCoords{9, 2}, [&] { done += "c"; }, WorldZoomDrag::OnTheWay::TakeOver));
    EXPECT_EQ(done, "a") << "whoever waits for the first is told";
    play.Play(2.5);
    EXPECT_EQ(done, "ac");
}

TEST(BoardCamera, AfterALookAtSeveralPlacesItComesHome) {
    BoardScenePlay play("Camp");
    WorldZoomDrag& camera = play.View().Camera();
    play.Play(12); // the first look at the place
    const Vec2 home = camera.Owner().Position();
    camera.Glance(home + Vec2{10, 0});
    play.Play(2); // on its way
    EXPECT_GT(Distance(camera.Owner().Position(), home), 1);
    // The second glance begins while the camera is still away. Home has to remain the place from
    // before the first glance, or the camera would come back to a point on the way.
    camera.Glance(home + Vec2{0, 9});
    play.Play(12);
    EXPECT_LT(Distance(camera.Owner().Position(), home), 0.1f);
}

TEST(BoardCamera, NobodyIsFlownHomeWithAThingInHisHand) {
    BoardScenePlay play("Camp");
    WorldZoomDrag& camera = play.View().Camera();
    const auto place = [&] { return camera.Owner().Position(); };
    play.Play(12); // the first look at the place
    const Vec2 home = place();
    const World& world = play.GetWorld();
    const auto items = world.board.Items();
    // Picks the item nearest to home that the hand may lift. Those it can't lift get a distance of
    // 1000 and so lose to one that can be lifted.
    const BoardItem& item = **std::ranges::min_element(items, {}, [&](const BoardItem* one) {
        return world.hand.CanLift(one->Id) == Refusal::None ? Distance(PlaceOf(one->Cell), home) : 1000;
    });
    CellCoords from = item.Cell, to{from.X + 1, from.Y};
    // After one second the camera is still out there, after 7.3 it is already flying back. The
    // grip has to stop it in both cases.
    for (const double halfway : {1., 7.3}) { // there, and on the way back
        ASSERT_TRUE(camera.MakeExcursion(home + Vec2{1.5f, 0}));
        play.Play(halfway);
        play.HoldOver(from, to);
        const Vec2 lifted = place();
        EXPECT_GT(Distance(lifted, home), 0.2f) << halfway;
        play.Play(10);
        // Compared exactly, since even a small drift would move the ground below the finger during
        // the ten seconds.
        EXPECT_EQ(place(), lifted) << halfway << ": the ground stays below his finger";
        play.LetGo(to);
        // The item lies in the other cell now, so the next round carries it back.
        std::swap(from, to);
        // Letting go doesn't send the camera home at once. It waits at least three seconds in case
        // the player goes on, and is home after eleven.
        play.Play(3);
        EXPECT_EQ(place(), lifted) << halfway << ": he may go on";
        play.Play(8);
        EXPECT_LT(Distance(place(), home), 0.1f) << halfway;
    }
}

TEST(BoardCamera, AFlickGlidesOnButGroundThatWasHeldStillStays) {
    const auto glideAfter = [](double secondsHeld, int stepsInAFrame = 1) {
        BoardScenePlay play("Camp");
        WorldZoomDrag& camera = play.View().Camera();
        camera.BeginPan();
        for (int frame = 0; frame < 10; ++frame) {
            // The same 15 pixels of a frame are split into several steps, as a fast mouse sends
            // them. The speed must come from the way per frame, so 16 small steps glide as far as
            // one.
            for (int step = 0; step < stepsInAFrame; ++step)
                camera.Pan({15.f / float(stepsInAFrame), 0});
            play.Frame();
        }
        if (secondsHeld > 0) play.Play(secondsHeld);
        camera.EndPan();
        // Measures the glide by where the origin of the world lies in the picture, starting after
        // the finger is lifted, so the 150 pixels of the pan itself don't count.
        const float before = play.ToFrame({}).x;
        play.Play(2);
        return play.ToFrame({}).x - before;
    };
    EXPECT_GT(glideAfter(0), 150);
    EXPECT_NEAR(glideAfter(0, 16), glideAfter(0), 1) << "with a quick mouse";
    // The speed fades while the finger rests: half a second leaves less than 2 pixels, two seconds
    // leave nothing at all.
    EXPECT_LT(glideAfter(0.5), 2);
    EXPECT_EQ(glideAfter(2), 0);
}

TEST(BoardCamera, AFingerOnTheWayDoesNotStrandItAmongTheClouds) {
    BoardScenePlay play("Camp");
    WorldZoomDrag& camera = play.View().Camera();
    play.Play(12); // the first look at the place
    const Vec2 home = camera.Owner().Position();
    camera.Glance(home + Vec2{10, 0});
    play.Play(2);
    // The short pan breaks off the flight. The camera still owes its return and must be home
    // within eight seconds.
    camera.BeginPan();
    camera.Pan({20, 0});
    camera.EndPan();
    play.Play(8);
    EXPECT_LT(Distance(camera.Owner().Position(), home), 0.1f);
}

} // namespace

} // namespace Purrfold
