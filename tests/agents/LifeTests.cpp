// Hours of camp life, with everything that a player does in between: nothing is lost, doubled or stuck.
#include "agents/AgentsTest.h"
#include "agents/CatMerging.h"
#include "data/formats/StuffKinds.h"

#include "data/catalogue/EnemiesLoader.h"

#include <set>

using namespace Purrfold;

namespace {

// Plays hours of simulated camp life and looks for broken bookkeeping on the way. In the seeded
// test a turn lets time pass, checks Faults, does one random act with Interfere and then checks
// Faults and Idlers. Now and then it reloads the save and compares the cats before and after.
// Idlers remembers in tracks what it saw in earlier turns, so these are cleared after a reload.
// Acts are drawn from the seeded random service, and the last test checks that equal seeds give
// equal play.
struct CampLife : AgentsTest {
    // Where a cat was and what it did when it last counted as moving, and the time of that.
    struct Track {
        Vec2 place;
        std::string state;
        double since = 0;
    };
    std::map<std::int64_t, Track> tracks;

    // Any uses the result as an index, so this relies on Range leaving out its upper end.
    int DrawBelow(int count) { return Service<Random>().Range(0, count); }
    // The list must not be empty, as there would be nothing to draw.
    template <class List> auto& Any(List& list) { return list[std::size_t(DrawBelow(int(list.size())))]; }

    // Draws an item and a cat, whether or not the act needs them, then one of 16 numbers. Dragging
    // and sending a cat have three numbers each and so come up more often. The returned words name
    // the act in the failure message.
    std::string Interfere() {
        const auto items = world->board.Items();
        const auto& cats = agents->cats.All();
        if (items.empty() || cats.empty()) return "nothing";
        const BoardItem& item = *Any(items);
        // Name, id and wakefulness are taken before the act, which may sell or merge the item
        // away.
        const std::string name = item.Name();
        const ItemId id = item.Id;
        const bool isAwake = world->board.IsAwake(item);
        Cat& cat = *Any(cats);
        switch (DrawBelow(16)) {
        case 0:
        case 1:
        case 2:
            if (world->hand.Lift(id) == Refusal::None) world->hand.Drop(Any(world->board.Cells()));
            // Ends merges at once, so that Faults looks at a settled board.
            world->merging.FinishAll();
            return "drag " + name;
        case 3:
            if (isAwake) world->items.Sell(id);
            return "sell " + name;
        case 4:
        case 5:
        case 6:
            if (isAwake) world->collecting.RequestWork(id);
            return "send a cat to " + name;
        case 7: // carried about
            // The place is set before the event, so the cat already has somewhere to be when its
            // behaviour hears of the drag.
            cat.held = MiddleOf(Any(world->board.Cells()));
            cat.behavior.Send("Drag");
            Live(1);
            cat.held.reset();
            return "carry a cat";
        case 8:
            if (const auto& bubbles = world->bubbles.All(); !bubbles.empty())
                world->bubbles.Tap(std::next(bubbles.begin(), DrawBelow(int(bubbles.size())))->first);
            return "bubble";
        case 14: // alike and side by side
            // Three on one cell, so the last one has at least two of its kind beside it when
            // partners are sought.
            for (int i = 0; i < 3; ++i)
                AddCat("calico_1", cat.Cell());
            CatMerging::Merge(*agents, CatMerging::FindPartners(*agents, *agents->cats.All().back()),
                              cat.Cell());
            return "cats merge";
        case 15: // the player keeps it in hand for a while
            if (world->hand.Lift(id) != Refusal::None) return "nothing";
            // Cats and slimes go on living meanwhile and have to cope with an item that is in the
            // hand.
            Live(5);
            world->hand.Drop(Any(world->board.Cells()));
            world->merging.FinishAll();
            return "hold " + name;
        case 9:
            // Above six cats one is sold, otherwise one comes, which keeps the camp from growing
            // without end.
            if (cats.size() > 6)
                agents->cats.SellCat(*cat.state);
            else
                agents->cats.AddCatAtRandomPosition(*CatLoader::Instance().Get("tabby_2"));
            return "cats come and go";
        case 10:
            if (isAwake) world->bubbles.Create(item.Cell, id);
            return "into a bubble: " + name;
        case 11:
            if (agents->enemies.All().size() < 2)
                agents->enemies.AddEnemyAtRandomPosition(*EnemiesLoader::Instance().Get("slime_green"));
            return "slime";
        case 12:
            player.Money->AddMoneyValue(MoneyName::CARROTS, 3);
            // Draws anew for each helper: two chances in three to be switched on, one in three to
            // be switched off.
            for (const auto& automerger : agents->automergers.All())
                DrawBelow(3) ? agents->automergers.ActivateAutomerger(*automerger->state)
                             : agents->automergers.DeactivateAutomerger(*automerger->state);
            return "helpers";
        default:
            // Reached by 13, the one number without a case; the gift is a bush or a building site
            // with even chances.
            WorldRewards::Instance().GiveStuffsNoBubble(
                {std::make_shared<StuffItem>(DrawBelow(2) ? "bush" : "site_house", 1)}, RewardSource::TAP,
                nullptr, NearCell(Any(world->board.Cells())));
            return "gift";
        }
    }

    // Every saved item is in exactly one place, and every claim has somebody who means it.
    std::string Faults() {
        std::ostringstream faults;
        // How often each item id was found with a cat, in a bubble or on the board; the right
        // answer is exactly 1.
        std::map<std::int64_t, int> places;
        std::map<std::int64_t, Cat*> workers;
        for (const auto& cat : agents->cats.All()) {
            if (const auto item = cat->state->Item()) ++places[item->ID];
            workers[cat->Id()] = cat.get();
        }
        // Content with id 0 is no saved item, and counting it would spoil the comparison of sizes
        // below.
        for (const auto& bubble : save->State().Bubbles)
            for (const BubbleItemData& item : bubble->Items)
                if (item.ItemId != 0) ++places[item.ItemId];
        // Counted over both jobs and the whole board, so a cat that collects one thing while it
        // builds another is found too.
        std::map<std::int64_t, int> claims;
        for (const BoardItem* item : world->board.Items()) {
            if (item->State->IsRegistered()) ++places[item->State->ID];
            for (const ItemJob job : {ItemJob::Collect, ItemJob::Build})
                if (const std::int64_t worker = item->WorkerOf(job)) {
                    if (!workers.contains(worker))
                        faults << item->Name() << " waits for a cat that is gone; ";
                    if (++claims[worker] > 1) faults << "a cat holds two things at once; ";
                }
            // Agents may use an item only for a merge or because an enemy has it as its target; a
            // claim to collect or build is no excuse here.
            if (item->User == ItemUser::Agent && item->WorkerOf(ItemJob::Merge) == 0 && !IsBitten(item->Id))
                faults << item->Name() << " is held by nobody; ";
        }
        // Asking places for an unknown id adds it with 0, so a lost item is told as being in 0
        // places and a doubled one as in 2.
        for (const auto& [id, item] : save->State().Items)
            if (places[id] != 1) faults << item->Name << " is in " << places[id] << " places; ";
        // After the loop places has a key for each saved item, even a lost one. A different size
        // therefore means an id that the save doesn't know: 11 keys for 10 saved items is one
        // stray.
        if (places.size() != save->State().Items.Count()) faults << "something unsaved lies about; ";
        // An empty cell may stay reserved only while some cat carries the very item that it is
        // kept for.
        for (const CellCoords cell : world->board.Cells())
            if (world->board.At(cell).ItemReserve && !world->board.ItemAt(cell) && !IsAwaited(cell))
                faults << "cell " << cell.X << " " << cell.Y << " waits for nobody; ";
        return faults.str();
    }
    bool IsBitten(ItemId item) const {
        return std::ranges::any_of(agents->enemies.All(),
                                   [&](const auto& e) { return e->TargetItem() == item; });
    }
    // The cell must have a reserve, which is read here without asking; Faults makes sure of it
    // first.
    bool IsAwaited(CellCoords cell) const {
        const auto item = world->board.At(cell).ItemReserve->State;
        return std::ranges::any_of(agents->cats.All(),
                                   [&](const auto& cat) { return cat->state->Item() == item; });
    }

    // Nobody stands still for long; on the grass it may sleep a little longer.
    std::string Idlers() {
        constexpr double longest = 400, longestSleep = 2000;
        std::string idlers;
        for (const auto& cat : agents->cats.All()) {
            // A new cat gets an empty track, whose empty state differs from the cat's own, so its
            // wait starts now and not at time 0.
            Track& track = tracks[cat->Id()];
            const bool hasMoved =
                Distance(track.place, cat->Place()) > 0.01f || track.state != cat->behavior.StateName();
            // Being hidden counts as moving, so the wait begins only when the cat is out again.
            if (hasMoved || cat->isHidden) track = {cat->Place(), cat->behavior.StateName(), time};
            // With since at 1000, a waking cat is told of after 1400 and a sleeping one after
            // 3000.
            if (time - track.since > (cat->state->IsSleeping() ? longestSleep : longest))
                idlers += cat->data.Name + " in " + track.state + "; ";
        }
        return idlers;
    }
    // Describes cats by nick, stamina and load, without ids or order, so it can be compared across
    // a reload. Two cats alike in all three count as one.
    std::set<std::string> CatNames() const {
        std::set<std::string> names;
        for (const auto& cat : agents->cats.All())
            names.insert(cat->state->Nick + " " + std::to_string(cat->state->Stamina()) +
                         (cat->state->HasItem() ? " " + cat->state->Item()->Name : ""));
        return names;
    }
};

struct SeededCampLife : CampLife, testing::WithParamInterface<int> {};

TEST_P(SeededCampLife, HoursOfItLoseNothingAndNobodyGetsStuck) {
    Service<Random>().Seed(unsigned(GetParam()));
    if (GetParam() % 2) level = "level_2"; // where slimes spoil the land
    Settle({"a:bush . . . a:tree . . .", ". yarn_1 . . . . house_2 .", ". . . . site_house . . .",
            ". . a:pond . . . . .", "a:meadow . . . . . a:burrow .", ". . . d2 d2 . . a:weed",
            ". . . d2 s . . .", "a:boulder . . . . . . ."});
    for (const char* name : {"tabby_1", "calico_1", "siamese_1", "bengal_2"})
        AddCat(name, {3, 3});
    player.Money->SetMoneyValue(MoneyName::CARROTS, 5);
    agents->automergers.AddAutomerger(*Service<IAutomergerTypeSettingsProvider>().GetSetting("bunny"),
                                      AutomergerStatus::ACTIVE, {4, 4});
    constexpr int hours = 6, turnSeconds = 15;
    // 6 hours in turns of 15 seconds make 1440 turns; acts that let time pass come on top.
    for (int turn = 0; turn < hours * 3600 / turnSeconds; ++turn) {
        Live(turnSeconds, 0.1);
        // Checked before the act as well, so that a failure tells whether the camp or the act
        // caused it.
        ASSERT_EQ(Faults(), "") << "turn " << turn << " by itself";
        const std::string act = Interfere();
        ASSERT_EQ(Faults(), "") << "turn " << turn << ": " << act;
        ASSERT_EQ(Idlers(), "") << "turn " << turn;
        // Turn 0 and each 40th after it go on to the reload, 36 in all.
        if (turn % 40 != 0) continue;
        const auto before = CatNames();
        Reload();
        tracks.clear();
        ASSERT_EQ(CatNames(), before) << "turn " << turn << ": reload";
        ASSERT_EQ(Faults(), "") << "turn " << turn << ": reload";
    }
    EXPECT_GT(Heard("collect"), 30);
    EXPECT_GT(Heard("cat_sleep"), 0);
}

INSTANTIATE_TEST_SUITE_P(Seeds, SeededCampLife, testing::Values(6, 11));

TEST_F(CampLife, TheSameSeedGivesTheSamePlay) {
    const ServerTime start = clock.now;
    const auto play = [&] {
        NewPlayer();
        Service<Random>().Seed(3);
        // The clock and the time have moved on during the first play, so both are put back for the
        // second.
        clock.now = start;
        time = 0;
        Settle({"a:bush . . .", ". . . .", ". . . a:tree"});
        AddCat("tabby_1", {1, 1});
        AddCat("calico_1", {2, 1});
        Live(300);
        std::string picture;
        for (const std::string& row : Picture())
            picture += row + "\n";
        for (const auto& cat : agents->cats.All())
            picture += std::to_string(cat->Place().x) + " ";
        agents.reset();
        Close();
        // The saved level has to go, or the second play could find the board that the first one
        // left.
        EXPECT_TRUE(LevelPersistence::TryRemove(level).Result());
        return picture;
    };
    const std::string first = play();
    EXPECT_EQ(play(), first);
}

} // namespace
