// What the real tables promise is given, once, and what their quests ask for can be done.
#include "agents/CatMerging.h"
#include "app/IslandTurns.h"
#include "app/RoadGame.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/LevelLoader.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/catalogue/QuestAims.h"
#include "data/catalogue/QuestLoader.h"
#include "data/formats/StuffKinds.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Label.h"
#include "framework/windows/WindowManager.h"
#include "month/QuietGame.h"
#include "quests/AimCounting.h"
#include "screens/collection/CatsBook.h"
#include "screens/level/SceneInterface.h"
#include "screens/quests/QuestInfoWindow.h"
#include "state/debts/Debts.h"
#include "ui/hud/CatPowerBar.h"

namespace Purrfold {
namespace {

// RoadGame carries the tests that go through scenes, windows and saves, and QuietGame those that
// work on the board, its quests and its clouds. The helpers find a quest by name, count gems, lay
// an item on the board and bring the player home at a chosen point of the story. The tests then
// hold what a table says against what the player, the board or a quest's counter shows afterwards.
// The helpers read shared state, so a game must be made before they are called.
QuestPointer QuestNamed(std::string_view name) {
    for (const QuestPointer& quest : WorldQuests::Instance().Quests())
        if (quest->Name == name) return quest;
    // Nobody has this quest now. Whoever wants to read its status or aims must be sure it is
    // there.
    return nullptr;
}

int Gems() {
    return Player().Money->GetMoneyValue(MoneyName::GEMS);
}

// Tries the cells in the board's own order and takes the first from which the item's whole width
// and height is free. None means that it fits nowhere, which a test below uses to fill a board.
ItemId Lay(World& world, const std::string& name) {
    const ItemData& item = *ItemLoader::Instance().Get(name);
    const auto isEmpty = [&](CellCoords cell) { return world.board.IsEmpty(cell); };
    const Board::Act act(world.board);
    for (const CellCoords cell : world.board.Cells())
        if (world.board.CheckArea(cell, {item.Width, item.Height}, isEmpty))
            return world.board.Place(Board::NewItem(item), cell);
    return ItemId::None;
}

// At home, with all before this quest of the story behind him.
void ComeHomeFor(QuietGame& game, std::string_view name) {
    Player().IsCampEnabled = true;
    const QuestMap story = QuestLoader::LoadPlayerQuests();
    // Stops before the named quest, so that one is still open. A name that is not in the story
    // would leave every quest finished.
    for (const QuestData* quest : story.InOrder()) {
        if (quest->Name == name) break;
        Player().FinishedQuests.Set(quest->Name, true);
    }
    // Entered only now, so that the camp starts with the finished quests already known.
    game.Enter("Camp");
    game.Open();
    game.Play(1);
}

TEST(FirstWin, TheMapAndTheCatsBookAgreeOnWhoIsOnTheWayHome) {
    RoadGame game;
    game.Start("level_1");
    // These two are only owed to the player and stand on no board yet, but both places must count
    // them.
    Owe({std::make_shared<StuffCat>("tabby_1"), std::make_shared<StuffCat>("calico_1")});
    Service<GameScene>().LoadMap();
    game.Settle();
    CatsBook book;
    book.Read();
    // Without this the two could agree on zero and prove nothing.
    ASSERT_GT(book.TotalPower(), 0);
    const Object& shown = game.CurrentScene().FindComponent<CatPowerBar>()->Owner();
    EXPECT_EQ(shown.NeedChild("Text").Need<Label>().Text(), std::to_string(book.TotalPower()));
}

TEST(FirstWin, ItsRewardComesOnceAndItsWindowShowsWhatWasPaid) {
    RoadGame game;
    game.Start("level_4");
    // Counts any cat owed to the camp; other kinds of goods give null in the cast and are passed
    // over.
    const auto tabbies = [] {
        return std::ranges::count_if(
            Player().OwedToCamp, [](const StuffPointer& stuff) { return As<StuffCat>(stuff) != nullptr; });
    };
    const auto countShown = [&](const QuestPointer& quest) {
        // Old windows go at once, so that the search below finds the new one and not the one shown
        // before.
        for (Window* window : Service<IWindowManager>().GetWindows())
            window->Close(Immediately::Yes);
        Service<IWindowManager>().Show<QuestInfoWindow>({quest, {}});
        game.Play(1);
        return game.Need("QuestInfoWindow/Window/Body/Reward/Goods").Children().front()->Children().size();
    };
    // The first win gives three goods, and the two repeats one each. The number of cats owed must
    // stay 1 through all three rounds, for the first win brought it and no later one adds another.
    for (const std::size_t goods : {3, 1, 1}) { // parcel, cat and coins; later a few coins
        game.ReadHints();
        // Asked for anew in each round, since the level has been reset in between.
        const QuestPointer quest = QuestNamed("level_4_main");
        ASSERT_TRUE(quest);
        EXPECT_EQ(countShown(quest), goods) << "promised";
        QuestEnding::Finish(quest);
        game.Play(1);
        // After the first win the quest would promise only one thing for the next time, but the
        // window must still show the three that were paid.
        EXPECT_EQ(countShown(quest), goods) << "paid";
        EXPECT_EQ(tabbies(), 1);
        SceneInterface().ResetLevel();
        game.Settle();
    }
}

TEST(GoldClouds, EachHoldsWhatItIsSoldWithAndASecondPurchaseIsPaidBack) {
    // For each isle: what must lie under its cloud, and the gems that come back for buying it
    // twice.
    const struct {
        const char *isle, *source;
        int gems;
    } isles[] = {{"isle_orchard", "bush", 270}, {"isle_lagoon", "pond", 435}};
    QuietGame game(5);
    game.Enter("Camp");
    World& world = game.Board();
    int told = 0;
    // Notes the number the player would be told. The two isles pay back different sums, so one
    // left over from the first would not pass for the second.
    Service<RewardWindows>().tellCompensation = [&](const std::vector<std::string>&, int gems) {
        told = gems;
    };
    for (const auto& [isle, source, gems] : isles) {
        const auto& regions = world.clouds.Regions();
        const auto cloud =
            std::ranges::find(regions, PresetsLoader::Instance().Get(isle)->NumID, &CloudRegion::PresetID);
        // The distance from the first region is the region's number. The cells are noted before
        // anything is bought.
        const auto cells = world.clouds.CellsOf(int(cloud - regions.begin()));
        const auto buy = [&] {
            WorldRewards::Instance().GiveStuff(std::make_shared<StuffIsland>(std::vector<std::string>{isle}),
                                               RewardSource::PRESET);
            game.Play(1);
        };
        buy();
        EXPECT_TRUE(std::ranges::any_of(cells, [&](CellCoords cell) {
            return world.board.ItemAt(cell) && world.board.ItemAt(cell)->Name() == source;
        })) << isle;
        // Taken after the first purchase, so only what the second pays back is counted.
        const int before = Gems();
        buy();
        EXPECT_EQ(Gems() - before, gems) << isle;
        EXPECT_EQ(told, gems) << isle;
    }
}

// A fish takes a quarter of an hour; each of these hours adds that speed once more.
TEST(GoodCatch, ItsHourCountsAlsoWhenItEndsWhileTheGameIsClosed) {
    // A booster's hour counts double while it lasts, two at once count three times, and only whole
    // fish are given. Bought at closing, with 65 minutes away: 60 * 2 + 5 = 125 minutes' worth,
    // and 125 / 15 gives 8. With a second one bought 28 minutes earlier, its last 32 minutes come
    // on top: 157 / 15 gives 10. With none it is 65 / 15, so 4.
    const struct {
        std::vector<int> boughtBefore; // minutes before the game is closed
        int minutesAway, fish;
    } cases[] = {{{0}, 58, 7}, {{0}, 65, 8}, {{0}, 125, 12}, {{28}, 65, 6}, {{0, 28}, 65, 10}, {{}, 65, 4}};
    for (const auto& [boughtBefore, minutesAway, fish] : cases) {
        const TestFolder left;
        {
            RoadGame game;
            game.Start("Camp");
            // Set back by that many minutes, as if part of the hour had been used before the game
            // was closed.
            for (const int minutes : boughtBefore)
                Player().BoosterStates.Add(BoosterState{"boost_power_1h", Now().PlusSeconds(-60 * minutes)});
            // No fish and a count that begins now: whatever is there later has grown while the
            // game was closed.
            Player().SetPower(0);
            Player().SetLastPowerTime(Now().unixMilliseconds);
            game.Save();
            game.LeaveIn(left.path);
        }
        RoadGame game(left.path);
        // The clock moves before the camp starts, so the new game finds the whole absence behind
        // it.
        game.MoveWallClock(60 * minutesAway);
        game.Start("Camp");
        EXPECT_EQ(Player().Power(), fish)
            << boughtBefore.size() << " boosters, " << minutesAway << " minutes";
    }
}

// Plays the island twice, once as it comes and once from a poor start, and lets IslandTurns make
// the moves. All three quests must end within 600 turns without a gem spent.
TEST(NurseryQuests, ANewcomerEndsThemWithoutGemsHoweverHeHasMerged) {
    for (const bool wasWasteful : {false, true}) {
        QuietGame game(5);
        Player().SetCatPower(500); // of who has won the island that opens it
        game.Enter("Nursery");
        World& world = game.Board();
        if (wasWasteful) { // no egg and no hatchling is left, and three backpacks became one cat
            // The ids are gathered first and removed afterwards, because removing would change the
            // list being walked.
            std::vector<ItemId> gone;
            for (const BoardItem* item : world.board.Items())
                if (item->Name().starts_with("bird_") || item->Name() == "chest_cat")
                    gone.push_back(item->Id);
            for (const ItemId item : gone)
                world.board.Remove(item, ItemRemoveSource::MERGE);
            Lay(world, "bird_4"); // the first quest's backpack stands for that cat
        }
        int spent = 0;
        // Other money counts as zero, so coins may be spent freely.
        const Connection paying = Player().Money->OnMoneyTaken.Connect(
            [&](MoneyName name, int amount) { spent += name == MoneyName::GEMS ? amount : 0; });
        IslandTurns turns;
        const auto isOver = [&] { return world.levelState.FinishedQuests.Size() == 3; };
        for (int turn = 0; turn < 600 && !isOver(); ++turn) {
            // A bubble is opened before the move, one in each turn.
            if (!world.bubbles.All().empty()) world.bubbles.Tap(world.bubbles.All().begin()->first);
            turns.Act(world);
            game.Play(1.5);
        }
        EXPECT_TRUE(isOver()) << (wasWasteful ? "wasteful" : "") << WhatIsLeft();
        EXPECT_EQ(spent, 0);
    }
}

TEST(Story, ALandmarkCountsFromItsSecondStepOn) {
    // Steps 1 to 5 are laid for both landmarks. The first must leave the quest open, and each of
    // the other four must finish it.
    for (const auto& [quest, landmark] : {std::pair("camp_8", "lighthouse_"), {"camp_11", "market_"}})
        for (int step = 1; step <= 5; ++step) {
            // A new game for each step, or a quest finished by step 2 would still be finished at
            // step 3.
            QuietGame game(5);
            ComeHomeFor(game, quest);
            Lay(game.Board(), landmark + std::to_string(step));
            game.Play(1);
            ASSERT_TRUE(QuestNamed(quest));
            EXPECT_EQ(QuestNamed(quest)->Status == QuestStatus::FINISHED, step > 1) << landmark << step;
        }
}

TEST(Story, MarketDayComesWhenItsCloudCanBeOpened) {
    QuietGame game(5);
    game.Enter("Camp");
    const Board& board = game.Board().board;
    const auto items = board.Items();
    // Reads the cat power asked by the cloud over the market's first step, which must lie on the
    // board from the start.
    const int cloud = board.At((*std::ranges::find(items, "market_1", &BoardItem::Name))->Cell).CloudPower;
    int reached = 0;
    const QuestMap story = QuestLoader::LoadPlayerQuests();
    // Walks the story up to the market's quest and keeps the cat power last asked for. Who has
    // come that far has at least this much, and it must be enough for the cloud.
    for (const QuestData* quest : story.InOrder()) {
        if (quest->Name == "camp_11") break;
        if (const auto* aim = dynamic_cast<const QuestAimCatPower*>(quest->Aims.front().get()))
            reached = aim->CatPower;
    }
    EXPECT_GE(reached, cloud);
}

TEST(Story, FiveAtOnceMayBeAnythingThatMerges) {
    QuietGame game(5);
    ComeHomeFor(game, "camp_84");
    const QuestAimState& aim = *QuestNamed("camp_84")->Aims.front();
    // Goes both ways: what merges must count, and what has nothing to merge into must be refused.
    for (const ItemData* item : ItemLoader::Instance().GetAll())
        EXPECT_EQ(aim.Proto->StepFor({item->Tags}).has_value(), item->MergeResult != nullptr) << item->Name;
    // The counter runs on from one round to the next, so the order matters: three cats merge and
    // leave it at 0, then five bring it to 1.
    for (const auto& [cats, counted] : {std::pair(3, 0), {5, 1}}) {
        std::vector<std::int64_t> ids;
        for (int i = 0; i < cats; ++i)
            ids.push_back(
                game.Agents().cats.AddCatAtRandomPosition(*CatLoader::Instance().Get("tabby_1"))->ID);
        ASSERT_TRUE(CatMerging::Merge(game.Agents(), ids, {22, 24}));
        EXPECT_EQ(aim.Count, counted) << cats << " cats";
    }
}

// Two taps with room must count two sweets, and two taps on a full board none.
TEST(Shopkeeper, EachSweetOutOfAnyJarCountsAndNoRefusedTap) {
    QuietGame game(5);
    game.Enter("level_13");
    game.Play(1);
    World& world = game.Board();
    const QuestAimState& aim = *QuestNamed("level_13_2")->Aims.front();
    // Goes by cells, not by the list of items, so things can be taken away during the walk.
    // Sleeping ones stay.
    for (const CellCoords cell : world.board.Cells())
        if (const BoardItem* item = world.board.ItemAt(cell); item && world.board.IsAwake(*item))
            world.board.Remove(item->Id, ItemRemoveSource::SOLD); // room for the sweets
    const ItemId jars[] = {Lay(world, "store_candy"), Lay(world, "isle_candy")};
    for (const ItemId jar : jars)
        world.items.Tap(jar, Confirmed::Yes);
    EXPECT_EQ(aim.Count, 2);
    // Laying is done in the condition itself, and it ends when no cell is left for another weed.
    // The jars then have nowhere to put a sweet.
    while (Lay(world, "weed") != ItemId::None) {
    }
    for (const ItemId jar : jars)
        world.items.Tap(jar, Confirmed::Yes);
    // Still the two from before: a tap that brings nothing out must not count.
    EXPECT_EQ(aim.Count, 2) << "there was no room";
}

} // namespace
} // namespace Purrfold
