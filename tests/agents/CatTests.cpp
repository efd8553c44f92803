// Cats at work and at rest.
#include "agents/AgentsTest.h"

#include <set>

using namespace Purrfold;

namespace {

struct CatLife : AgentsTest {
    int CountOf(const std::string& item) const {
        const auto counts = CountItems();
        return counts.contains(item) ? counts.at(item) : 0;
    }
};

// Picking the fruit costs one stamina and frees the bush at that moment, before the fruit is home.
// The whole trip ends in one fruit and one "collect".
TEST_F(CatLife, ADoubleTapSendsACatThatBringsTheFruitHome) {
    Settle({"a:bush . . . .", ". . . . .", ". . . . ."});
    Cat& cat = AddCat("tabby_1", {4, 2});
    const int stamina = cat.state->Stamina();
    Live(2.5);
    world->collecting.RequestWork(ItemAt({0, 0}));
    ASSERT_TRUE(LiveUntil([&] { return cat.state->HasItem(); })) << cat.behavior.StateName();
    EXPECT_EQ(world->board.ItemAt({0, 0})->WorkerOf(ItemJob::Collect), 0) << "others may come now";
    EXPECT_EQ(cat.state->Stamina(), stamina - 1);
    ASSERT_TRUE(LiveUntil([&] { return !cat.state->HasItem(); }));
    EXPECT_EQ(CountOf("fruit_1"), 1);
    EXPECT_EQ(Heard("collect"), 1);
}

TEST_F(CatLife, WhatIsTakenAwayUnderItsPawsStopsItAndKeepsNobodyElseAway) {
    Settle({"a:bush . . . .", ". . . . .", ". . . . a:pond"});
    Cat& cat = AddCat("tabby_1", {3, 1});
    ASSERT_TRUE(LiveUntil([&] { return cat.progress > 0; }));
    const BoardItem* source = nullptr;
    for (const BoardItem* item : world->board.Items())
        if (item->WorkerOf(ItemJob::Collect) == cat.Id()) source = item;
    ASSERT_TRUE(source);
    // Whichever source the cat chose was found by its worker id; now it is moved away during the
    // work. Progress below zero then shows that the work was broken off.
    Drag(source->Cell, {2, 1});
    Live(0.2);
    EXPECT_LT(cat.progress, 0);
    EXPECT_TRUE(LiveUntil([&] { return cat.state->HasItem(); })) << "it finds other work";
}

TEST_F(CatLife, ADamagedSaveCantLoseACatForGood) {
    Settle({"a:bush . . . .", ". . . . ."});
    Cat& lost = AddCat("tabby_1", {4, 1});
    // A position far off the board goes into the save, and after loading the cat must stand on a
    // usable cell. The reference lost ends with the agents that Reload destroys, so the cat is
    // looked up again.
    lost.SetPlace({1e38f, -1e30f});
    Reload();
    const Cat& found = *agents->cats.All()[0];
    EXPECT_TRUE(world->board.IsUsable(found.Cell())) << found.Place().x << " " << found.Place().y;
}

// An item whose name is in no table is delivered into UnknownItems instead of being lost. Once it
// has a known name there, the next load turns it back into an item.
TEST_F(CatLife, WhatItCarriesAndNoTableKnowsAnyMoreIsKeptUntilOneDoes) {
    Settle({"a:bush . . . .", ". . . . .", ". . . . ."});
    Cat& cat = AddCat("tabby_1", {4, 2});
    ASSERT_TRUE(LiveUntil([&] { return cat.state->HasItem(); }));
    cat.state->Item()->Name = "plum_1"; // from before an update
    Reload();
    const Cat& later = *agents->cats.All()[0];
    ASSERT_TRUE(later.state->HasItem());
    EXPECT_TRUE(LiveUntil([&] { return !later.state->HasItem(); }));
    auto& unknown = save->State().UnknownItems;
    ASSERT_EQ(unknown.size(), 1u);
    EXPECT_EQ(unknown[0].Name, "plum_1");
    unknown[0].Name = "fruit_1"; // the next update knows it again
    Reload();
    EXPECT_GE(CountOf("fruit_1"), 1);
}

// The file breaks off in the middle of its JSON, and the save holds one cat, so there is somebody
// to move in when the constructor throws. Find must then give null, not a half-built object.
TEST_F(CatLife, WhereBehaviorIsDamagedNobodyIsLeftHalfMovedIn) {
    std::filesystem::create_directories(folder / "Behaviors");
    std::ofstream(folder / "Behaviors/cat.json") << "{\"start\": \"rest\", \"sta";
    // Play is called here because Settle would build the WorldAgents itself and throw outside the
    // expectation.
    Play({". ."});
    const auto cat = std::make_shared<CatState>("tabby_1", "Minka", CatStatus::ACTIVE, 5, BoardPosition{});
    StateFactory::RegisterState(cat, save->State().Cats);
    EXPECT_ANY_THROW(WorldAgents{*world});
    EXPECT_EQ(WorldAgents::Find(), nullptr);
}

// The usable cells are at x 0 and 1, and the cat starts at 7. Getting home is not enough: 100
// checks, a second apart, make sure it does not wander out again.
TEST_F(CatLife, ComesHomeFromDeadLand) {
    Settle({". . d9 d9 d9 d9 d9 d9"});
    const Cat& cat = AddCat("tabby_1", {7, 0});
    EXPECT_TRUE(LiveUntil([&] { return cat.Cell().X < 2; }, 300)) << cat.Place().x;
    for (int i = 0; i < 100; ++i) {
        Live(1);
        ASSERT_LT(cat.Cell().X, 2) << "and stays there";
    }
}

// While the yarn is held, 20 seconds pass without a worker at the bush. Putting it back where it
// was is enough for the cat to begin.
TEST_F(CatLife, BeginsNothingBelowThePlayersHand) {
    Settle({"a:bush . . . .", ". . . . .", ". . . yarn_1 ."});
    const Cat& cat = AddCat("tabby_1", {2, 1});
    ASSERT_EQ(world->hand.Lift(ItemAt({3, 2})), Refusal::None);
    Live(20);
    EXPECT_EQ(world->board.ItemAt({0, 0})->WorkerOf(ItemJob::Collect), 0);
    world->hand.Drop({3, 2});
    EXPECT_TRUE(LiveUntil([&] { return cat.state->HasItem(); }));
}

TEST_F(CatLife, ThrowsYarnAtWeedsUntilTheyAreGone) {
    Settle({"a:weed . . .", ". . . ."});
    Cat& cat = AddCat("bengal_1", {3, 1});
    int throws = 0;
    const Connection counting = cat.Shot.Connect([&](Vec2, float) { ++throws; });
    EXPECT_TRUE(LiveUntil([&] { return CountOf("weed") == 0; }, 300)) << cat.behavior.StateName();
    EXPECT_GT(throws, 0);
}

TEST_F(CatLife, BuildsAHouseAndSleepsInIt) {
    Settle({"site_house . . .", ". . . ."});
    Cat& cat = AddCat("tabby_1", {3, 1});
    ASSERT_TRUE(LiveUntil([&] { return CountOf("house_1") == 1; }));
    cat.state->SetStamina(0);
    ASSERT_TRUE(LiveUntil([&] { return cat.isHidden; }));
    EXPECT_TRUE(cat.state->IsSleeping());
    EXPECT_EQ(agents->cats.NotSleepingCatsCount(), 0);

    Reload(); // it dreams on, and not from the beginning
    // The first 83 seconds after loading still lie within the sleep, and the next 33 go past its
    // end.
    Wait(80);
    Cat& again = *agents->cats.All().front();
    Live(3);
    EXPECT_TRUE(again.isHidden);
    Wait(30);
    Live(3);
    EXPECT_FALSE(again.isHidden);
    EXPECT_EQ(again.state->Stamina(), again.data.MaxStamina);
}

TEST_F(CatLife, SleepersWakeOneAfterAnotherWhileTheGameIsClosed) {
    Settle({"house_2 . .", ". . ."}); // three spots, 85 seconds
    for (int i = 0; i < 3; ++i)
        AddCat("tabby_1", {i, 1}).state->SetStamina(0);
    ASSERT_TRUE(LiveUntil([&] { return agents->cats.NotSleepingCatsCount() == 0; }));
    EXPECT_TRUE(LiveUntil([&] { return agents->cats.AllCatsSleep(); }));
    // Sleeps of 85 seconds are reckoned in a row, so three cats are due about 255 seconds ahead.
    // The tolerance allows for sleep already done.
    EXPECT_NEAR(double(player.WakeupAllCatsBacktime - clock.now.UnixSeconds()), 3 * 85, 60);
    Reload();
    // 150 seconds lie between the first waking at 85 and the second at 170, so one cat is up.
    // Sleeping side by side, the three would wake together.
    Wait(2 * 85 - 20);
    Live(0.1);
    EXPECT_EQ(agents->cats.NotSleepingCatsCount(), 1);
    Wait(1'000'000);
    Live(1.1);
    EXPECT_EQ(agents->cats.NotSleepingCatsCount(), 3);
}

// With five cats and a limit of 2, three have to sleep. After one is taken away the count must
// again be two, neither one nor three. The limit is written before Settle builds the world.
TEST_F(CatLife, NoMoreCatsStayAwakeThanTheBoardAllows) {
    Table("constants", "key,value\nmax_active_cats,2\n");
    Settle({"house_4 . . .", ". . . ."});
    for (int i = 0; i < 5; ++i)
        AddCat("tabby_1", {i % 4, 1});
    EXPECT_TRUE(LiveUntil([&] { return agents->cats.NotSleepingCatsCount() == 2; }));
    agents->cats.RemoveCat(*agents->cats.All().back()->state);
    Live(20);
    EXPECT_EQ(agents->cats.NotSleepingCatsCount(), 2) << "another came out";
}

// The limit of 1 is exceeded by two cats, but there is no house to sleep in, so they must go on
// collecting instead of waiting for a bed.
TEST_F(CatLife, SurplusCatsWithoutABedWorkInPeace) {
    Table("constants", "key,value\nmax_active_cats,1\n");
    Settle({"a:bush . . . .", ". . . . .", ". . . . a:tree"});
    for (int i = 0; i < 3; ++i)
        AddCat("tabby_1", {i, 1});
    EXPECT_TRUE(LiveUntil([&] { return Heard("collect") >= 4; }));
}

TEST_F(CatLife, WorksWhereThePlayerPutsItDown) {
    Settle({"a:bush . . . . a:tree", ". . . . . ."});
    Cat& cat = AddCat("tabby_1", {1, 1});
    Live(2.5);
    // Held over the tree at x 5 and then released, the cat works there, though it stood beside the
    // bush before.
    cat.held = MiddleOf({5, 0});
    cat.behavior.Send("Drag");
    Live(0.5);
    cat.held.reset();
    ASSERT_TRUE(LiveUntil([&] { return cat.progress > 0; }, 5));
    EXPECT_EQ(world->board.ItemAt({5, 0})->WorkerOf(ItemJob::Collect), cat.Id());
}

TEST_F(CatLife, NobodyIsIdleBesideFreeWork) {
    Settle({"a:bush . a:tree . a:tree . .", ". . . . . . .", ". . . . . . .", ". . . . . . .",
            "a:pond . a:pond . a:meadow . ."});
    for (int i = 0; i < 4; ++i)
        AddCat("tabby_1", {i, 2});
    const auto isAtWork = [&](const Cat& cat) {
        return cat.state->HasItem() || std::ranges::any_of(world->board.Items(), [&](const BoardItem* item) {
                   return item->WorkerOf(ItemJob::Collect) == cat.Id() ||
                          item->WorkerOf(ItemJob::Build) == cat.Id();
               });
    };
    const auto isWorkFree = [&] {
        return std::ranges::any_of(world->board.Items(), [&](const BoardItem* item) {
            return (world->collecting.CanCollect(*item) && item->WorkerOf(ItemJob::Collect) == 0) ||
                   (world->collecting.CanBuild(*item) && item->WorkerOf(ItemJob::Build) == 0);
        });
    };
    std::map<std::int64_t, int> idle; // seconds in a row
    for (int second = 0; second < 600; ++second) {
        Live(1);
        // Goes through a copy, because selling takes items off the board while the loop runs.
        for (const BoardItem* item : std::vector(world->board.Items()))
            if (world->items.CanSell(item->Id) == Refusal::None) world->items.Sell(item->Id); // there is room
        for (const auto& cat : agents->cats.All()) {
            cat->state->SetStamina(cat->data.MaxStamina);
            // The count returns to 0 when the cat works or no work is free, and 25 seconds in a
            // row fail the test. Stamina is refilled beforehand, so tiredness is no excuse.
            idle[cat->Id()] = isAtWork(*cat) || !isWorkFree() ? 0 : idle[cat->Id()] + 1;
            ASSERT_LT(idle[cat->Id()], 25) << "after " << second << " seconds, " << cat->behavior.StateName();
        }
    }
}

TEST_F(CatLife, WishesWaitTheirTurnWhileTheOnlyCatIsBusy) {
    Settle({"a:bush . a:tree . a:pond", ". . . . .", ". . . . ."});
    const std::vector<ItemId> wishes{ItemAt({0, 0}), ItemAt({2, 0}), ItemAt({4, 0})};
    Cat& cat = AddCat("tabby_1", {4, 2});
    Live(2.5);
    std::set<ItemId> worked;
    // Run between short steps of LiveUntil, it marks a wish as done once progress passes 0.9,
    // while the cat is still named as its worker.
    const auto watch = [&] {
        for (const ItemId wish : wishes)
            if (world->board.Find(wish)->WorkerOf(ItemJob::Collect) == cat.Id() && cat.progress > 0.9f)
                worked.insert(wish);
        return worked.size() == wishes.size();
    };
    world->collecting.RequestWork(wishes[0]);
    ASSERT_TRUE(LiveUntil([&] { return cat.state->HasItem(); }));
    watch();
    // The first wish is entered by hand: watch did not run while it was worked on, and the bush is
    // let go once the cat has the fruit.
    worked.insert(wishes[0]);
    world->collecting.RequestWork(wishes[1]);
    Live(0.1);
    EXPECT_TRUE(cat.state->HasItem()) << "first it brings home what it has";
    ASSERT_TRUE(LiveUntil([&] { return !cat.state->HasItem(); }));
    Live(2);
    world->collecting.RequestWork(wishes[2]); // on the way to the second
    EXPECT_TRUE(LiveUntil(watch, 60)) << worked.size();
}

// What a removed cat carried ends up in a bubble, and the spot of a removed sleeper is free again.
// Otherwise the fruit would be lost and the house would stay occupied.
TEST_F(CatLife, ARemovedCatLeavesNothingBehind) {
    Settle({"a:bush house_1 . . . .", ". . . . . .", ". . . . . ."});
    Cat& cat = AddCat("tabby_1", {3, 1});
    ASSERT_TRUE(LiveUntil([&] { return cat.state->HasItem(); }));
    agents->cats.RemoveCat(*cat.state);
    Live(1);
    EXPECT_EQ(CountOf("fruit_1"), 1) << "in a bubble";
    EXPECT_EQ(world->bubbles.All().size(), 1u);

    Cat& sleeper = AddCat("tabby_1", {3, 1});
    sleeper.state->SetStamina(0);
    ASSERT_TRUE(LiveUntil([&] { return sleeper.isHidden; }));
    agents->cats.RemoveCat(*sleeper.state);
    Live(5);
    EXPECT_EQ(agents->houses.All().front().GetCount(), 0);
}

TEST_F(CatLife, ACatIsPaidForOnce) {
    Settle({". . .", ". . ."});
    // The state is kept so that the same cat can be sold twice; the second sale must add nothing
    // to the 10 coins of the first.
    const auto state = AddCat("tabby_1", {1, 1}).state;
    const int before = player.Money->GetMoneyValue(MoneyName::COINS);
    agents->cats.SellCat(*state);
    agents->cats.SellCat(*state);
    EXPECT_EQ(player.Money->GetMoneyValue(MoneyName::COINS), before + 10);
}

// The six cells are full. The fruit that was asked for goes into a bubble, and a minute later
// there is still one, so the cat fetches no more unasked.
TEST_F(CatLife, WithoutRoomWhatWasAskedForGoesIntoABubble) {
    Settle({"a:bush yarn_1 yarn_2", "yarn_3 yarn_4 yarn_5"});
    AddCat("tabby_1", {1, 1});
    Live(3);
    world->collecting.RequestWork(ItemAt({0, 0}));
    EXPECT_TRUE(LiveUntil([&] { return world->bubbles.All().size() == 1; }));
    Live(60);
    EXPECT_EQ(world->bubbles.All().size(), 1u) << "on its own account it waits for room";
}

TEST_F(CatLife, WhereThePlayerTookItsPlaceItFindsAnother) {
    Settle({"a:bush . . . . .", ". . . . . yarn_1"});
    Cat& cat = AddCat("tabby_1", {0, 1});
    Live(2.5);
    world->collecting.RequestWork(ItemAt({0, 0}));
    ASSERT_TRUE(LiveUntil([&] { return cat.state->HasItem(); }));
    // Finds a cell that is reserved but holds no item yet, which is where the fruit is headed. The
    // yarn is dropped there, and the fruit must land on another cell, not in a bubble.
    const auto reserved = [&] {
        return std::ranges::find_if(world->board.Cells(), [&](CellCoords cell) {
            return world->board.Find(cell)->ItemReserve && !world->board.ItemAt(cell);
        });
    };
    const auto& cells = world->board.Cells();
    ASSERT_TRUE(LiveUntil([&] { return reserved() != cells.end(); }));
    ASSERT_EQ(world->hand.Lift(ItemAt({5, 1})), Refusal::None);
    world->hand.Drop(*reserved());
    ASSERT_TRUE(LiveUntil([&] { return !cat.state->HasItem(); }));
    EXPECT_EQ(CountOf("fruit_1"), 1);
    EXPECT_TRUE(world->bubbles.All().empty());
}

TEST_F(CatLife, WithAllCatsAsleepTheWishIsRefused) {
    Settle({"a:bush house_1 .", ". . ."});
    std::vector<std::string> alerts;
    const Connection listening3 =
        agents->cats.Alert.Connect([&](const std::string& key) { alerts.push_back(key); });
    Live(2.1);
    world->collecting.RequestWork(ItemAt({0, 0}));
    AddCat("tabby_1", {2, 1}).state->SetStamina(0);
    ASSERT_TRUE(LiveUntil([&] { return agents->cats.AllCatsSleep(); }));
    world->collecting.RequestWork(ItemAt({0, 0}));
    // The keys are compared in order, so busy has to come before the two about sleep. The bush was
    // asked for twice, yet one wish is left waiting.
    EXPECT_EQ(alerts, (std::vector<std::string>{"all_cats_busy", "all_cats_sleep", "all_cats_sleep"}));
    EXPECT_EQ(world->collecting.WantedItems.size(), 1u);
}

} // namespace
