/*
 * Checks the state objects of a board without any window: land, items, cats, enemies, levels,
 * automergers and shop slots. The fixture makes its own board the current one of the location, so
 * lookups by identifier end at the things the test has put there. Most tests act on an object and
 * then compare its fields, the signals heard or the aims reported. Where settings matter, tables
 * are written first and StartSettings is called after them; time moves only by Wait.
 */
#include "StateTest.h"
#include "data/settings/AutomergerSettings.h"
#include "data/settings/ShopItemSettings.h"
#include "state/board/LevelJState.h"
#include "state/save/LevelPersistence.h"

using namespace Purrfold;

namespace {

struct BoardStateTest : StateTest {
    LevelJState board;
    PlayerJState& player = NewPlayer();

    BoardStateTest() { Service<Location>().LevelState = &board; }
    // The location holds a plain pointer to a member of this fixture, so it is cleared before the
    // board is destroyed.
    ~BoardStateTest() override { Service<Location>().LevelState = nullptr; }

    // Registering puts the item on the board and settles its ID, which tests read from the result.
    std::shared_ptr<ItemState> Put(const std::string& name) {
        auto item = std::make_shared<ItemState>(name, 1, 0, 0);
        StateFactory::RegisterState(item, board.Items);
        return item;
    }
};

// Writes down the names of the changed properties, each followed by a space, so that one string
// shows both their order and their number.
struct Listener : StateSubscriber {
    std::string heard;
    void Follow(const ISubscription& source, std::initializer_list<PropertyName> names) {
        for (const PropertyName name : names)
            Subscribe(source, *this, name, [this, name](auto&) { heard += std::string(name.Text()) + " "; });
    }
};

TEST_F(BoardStateTest, LandIsAliveOrDeadAndTellsWhichWhenTheCloudOpens) {
    using enum FieldStatus;
    struct Case {
        FieldStatus before;
        void (*act)(FieldState&);
        FieldStatus after;
        const char* heard;
    };
    // Opening the cloud repeats whether the land is alive or dead, though that flag itself did not
    // change. Land that is neither stays silent, and so does the removal of BLOCKED.
    const Case cases[] = {
        {DEAD | CLOUD, [](FieldState& f) { f.AddFlag(ALIVE); }, ALIVE | CLOUD, "Status.ALIVE "},
        {ALIVE, [](FieldState& f) { f.AddAndRemoveFlag(DEAD, ALIVE); }, DEAD, "Status.DEAD "},
        {DEAD | CLOUD, [](FieldState& f) { f.RemoveFlag(CLOUD); }, DEAD, "Status.DEAD "},
        {BLOCKED | CLOUD, [](FieldState& f) { f.RemoveFlag(CLOUD); }, BLOCKED, ""},
        {ALIVE | BLOCKED, [](FieldState& f) { f.RemoveFlag(BLOCKED); }, ALIVE, ""},
        {ALIVE, [](FieldState& f) { f.ReplaceStatusQuietly(DEAD); }, DEAD, ""},
    };
    for (const Case& c : cases) {
        FieldState field({.Status = c.before});
        // Declared after the field, so it is destroyed before the field it listens to.
        Listener listener;
        listener.Follow(field, {FieldState::StatusAliveProperty, FieldState::StatusDeadProperty});
        c.act(field);
        EXPECT_EQ(field.Status(), c.after);
        EXPECT_EQ(listener.heard, c.heard);
    }
}

TEST_F(BoardStateTest, HealedLandStaysAlive) {
    // Saved as alive, but with a DeadCount: the first SetField turns it dead. Once healed, a
    // second SetField must not do so again.
    FieldState field({.Status = FieldStatus::ALIVE, .DeadCount = 2});
    field.SetField(nullptr, {3, 4});
    EXPECT_TRUE(field.IsDead());
    field.AddAndRemoveFlag(FieldStatus::ALIVE, FieldStatus::DEAD);
    field.SetField(nullptr, {3, 4}); // shown again
    EXPECT_FALSE(field.IsDead());
    EXPECT_EQ(field.Name(), "3_4");
}

TEST_F(BoardStateTest, SavedThingsFindEachOtherOnTheBoardInPlay) {
    const auto item = Put("yarn_1");
    FieldState cell({.Status = FieldStatus::ALIVE});
    // The save holds only the number of the item; the cell finds the item itself on the current
    // board.
    ASSERT_TRUE(FromJson(R"({"Status":1,"ItemID":)" + std::to_string(item->ID) + "}", cell));
    EXPECT_EQ(cell.Item(), item);
    EXPECT_EQ(cell.GetConfigString("grass"), "grass-a-yarn_1");
    EXPECT_FALSE(cell.IsEmpty());

    auto cat = std::make_shared<CatState>("gatherer_1", "minka", CatStatus::SLEEP, 0, BoardPosition{});
    StateFactory::RegisterState(cat, board.Cats);
    cat->SetCatHouseID(999); // a house that is gone
    Service<Location>().LevelState = nullptr;
    EXPECT_FALSE(cat->InHouse());
    // With no board the saved status is believed. With one, the house proves to be missing and the
    // cat counts as awake.
    EXPECT_TRUE(cat->IsSleeping()) << "without its board nobody knows";
    Service<Location>().LevelState = &board;
    EXPECT_FALSE(cat->InHouse());
    EXPECT_FALSE(cat->IsSleeping());

    item->ProceedRemove();
    EXPECT_FALSE(item->IsRegistered());
    EXPECT_TRUE(board.Items.IsEmpty());

    // Losing cat power saves the game: the item must be gone from the board by then.
    reports.onAim = [&](std::string_view code) { EXPECT_TRUE(code != "cat_power" || board.Items.IsEmpty()); };
    // Compared with the value just before, so only the 14 points lost with this item count.
    const int before = player.CatPower();
    Put("yarn_5")->ProceedRemove();
    EXPECT_EQ(player.CatPower(), before - 14);
}

TEST_F(BoardStateTest, AnIdentifierThatTheBoardHoldsAlreadyIsDrawnAnew) {
    // Set silently and past the registration, so the player's counter does not know that 1 and 2
    // are taken. The new item must skip both and get 3.
    board.Items.Silent().Set(1, std::make_shared<ItemState>());
    board.Items.Silent().Set(2, std::make_shared<ItemState>());
    EXPECT_EQ(Put("yarn_1")->ID, 3);
    EXPECT_TRUE(Logged("Player is outdated!"));
}

TEST_F(BoardStateTest, AnEnemyJoinsTheBoardAndCountsAsDefeatedWhenItGoes) {
    // Create registers the enemy by itself, no call of RegisterState is needed.
    const auto enemy = EnemyState::Create("slime_1", EnemyStatus::SEARCH_TARGET, {}, 10);
    EXPECT_EQ(board.Enemies.Count(), 1u);
    // Drops what was reported on arrival, so that only the removal is compared.
    reports.aims.clear();
    enemy->ProceedRemove();
    EXPECT_EQ(reports.aims, (std::vector<std::string>{"die_collect", "die_collect_tag", "kill_enemies",
                                                      "kill_enemies_tag"}));
    EXPECT_TRUE(board.Enemies.IsEmpty());
}

TEST_F(BoardStateTest, TheLongestForgottenItemIsLookedUpEveryTenSeconds) {
    const auto first = Put("yarn_1"), second = Put("yarn_1");
    board.ForgottenItems = {first->ID, second->ID};
    // The first in the list is passed over for its high priority. After that is lowered the old
    // answer still stands at 10 seconds and is looked up anew at 11.
    first->CollectPriority = 9;
    EXPECT_EQ(board.GetForgottenItem(), second);
    first->CollectPriority = -1;
    Wait(10);
    EXPECT_EQ(board.GetForgottenItem(), second);
    Wait(1);
    EXPECT_EQ(board.GetForgottenItem(), first);
}

TEST_F(BoardStateTest, ALevelFailsOnceAndNeverAfterItWasFinished) {
    LevelProgressState level("level_1");
    board.SetFailed(level);
    EXPECT_EQ(level.Status, LevelProgressStatus::FAILED);
    // A failed level can be taken up again, which clears the mark of the board. After SetFinished
    // neither call changes the status.
    board.SetActive(level);
    EXPECT_FALSE(board.IsFailed);
    board.SetFinished(level);
    board.SetFailed(level);
    board.SetActive(level);
    EXPECT_EQ(level.Status, LevelProgressStatus::FINISHED);
}

TEST_F(BoardStateTest, AnAutomergerLearnsLevelByLevelAndInOneLeap) {
    Table("automerger_types", "t,a,b,c,model\nbunny,bunny,0,-,m,#FFFFFF,#FFFFFF,#FFFFFF\n");
    Table("automerger_levels", "h\nm,1,Common,flower,10,-,-,1,1\nm,2,Common,-,20,-,-,1,1\n");
    StartSettings();
    AutomergerState merger("bunny", AutomergerStatus::ACTIVE, 5, 9, {}, {});
    int upgrades = 0;
    const auto counting = merger.UpgradeEvent.Connect([&](auto&) { ++upgrades; });
    // Level 1 is complete at 10, level 2 at 20. Reaching 20 raises the event though no third level
    // exists, and 25 raises none. Going back to 3 lowers the level silently, and the leap to 500
    // passes both limits with a single event.
    struct {
        int experience, level, upgrades;
    } steps[] = {{9, 1, 0}, {10, 2, 1}, {20, 2, 2}, {25, 2, 2}, {3, 1, 2}, {500, 2, 3}};
    for (const auto& step : steps) {
        merger.SetExperience(step.experience);
        EXPECT_EQ(merger.GetLevelData()->Level, step.level) << step.experience;
        EXPECT_EQ(upgrades, step.upgrades) << step.experience;
    }
    // Each value set is added in full, not its difference to the last: 9 + 10 + 20 + 25 + 3 + 500
    // = 567.
    EXPECT_EQ(merger.ResourceSpent, 567);
    merger.SetStatus(AutomergerStatus::SLEEP);
    EXPECT_EQ(merger.ResourceSpent, 0);
}

struct ShopTest : BoardStateTest {
    ShopSlotData slot;
    ShopItemTypeData type;
    // yarn_1 is sold up to 10 stars and yarn_2 from 20 on, which leaves a gap between them. The
    // stock 3-6 means 3, 4 or 5, the upper end is left out.
    ShopTest() {
        Table("shop_items", "id,sells,picture,sold,cost,growth,u,v,top,stars,until,unlocks,tap,left\n"
                            "yarn_1,yarn_1,-,-,coins:1,-,-,-,-,0,10,-,false,3-6\n"
                            "yarn_2,yarn_2,-,-,coins:1,-,-,-,-,20,0,-,false,-\n");
        StartSettings();
        slot.Name = "slot";
        slot.Type = &type;
        slot.LifeTime = 3600;
        slot.Items =
            std::make_shared<MergeResultData>(std::vector<MergeResultData::Item>{{"yarn_1"}, {"yarn_2"}});
    }
};

TEST_F(ShopTest, SlotsRenewOnTheGridOfWholeLifetimes) {
    const std::int64_t start = NowSeconds();
    ShopState shop({&slot});
    EXPECT_EQ(shop.States[0]->ShopItemName, "yarn_1"); // the other one waits for stars
    EXPECT_GE(shop.States[0]->Count, 3);
    EXPECT_LE(shop.States[0]->Count, 5);
    EXPECT_TRUE(shop.States[0]->IsVisible());
    // 7300 seconds are two lifetimes of 3600 and 100 seconds more. The renewed slot starts at
    // 7200, not at the moment of the update, so late updates do not shift the grid.
    Wait(7300);
    EXPECT_FALSE(shop.States[0]->CanBeRendered());
    EXPECT_TRUE(shop.Update());
    EXPECT_EQ(shop.States[0]->CreateTimestamp, start + 7200);
    EXPECT_FALSE(shop.Update());

    player.SetStarCount(12); // too many for yarn_1, too few for yarn_2
    ShopSlotState later(slot, start);
    // In the gap the slot still takes goods, but keeps them hidden.
    EXPECT_EQ(later.ShopItemName, "yarn_2");
    EXPECT_FALSE(later.IsVisible());
}

TEST_F(ShopTest, ASlotOpensAfterThePurchasesThatItAsksForOrWhenThoseAreSoldOut) {
    ShopSlotData second = slot;
    second.Name = "second";
    second.RequiredSlots = {{"slot", 2}};
    // With stock left, one purchase of the two asked for is not enough and the second opens the
    // slot. With the first slot sold out, the next ItemBought opens it.
    for (const bool soldOut : {false, true}) {
        // Made anew for each round, so no purchase is carried over.
        ShopState shop({&slot, &second});
        EXPECT_TRUE(shop.States[1]->IsRequiresSlots());
        if (soldOut) shop.States[0]->Count = 0;
        shop.ItemBought(*shop.States[0]);
        EXPECT_EQ(shop.States[1]->IsRequiresSlots(), !soldOut);
        shop.ItemBought(*shop.States[0]);
        EXPECT_FALSE(shop.States[1]->IsRequiresSlots());
    }
}

} // namespace
