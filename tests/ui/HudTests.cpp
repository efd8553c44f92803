/*
 * Plays whole boards with the HUD on top and checks what the player sees there: counters, flying
 * tokens, a pointer at the shop, windows and clouds that wait their turn, and the moment when a
 * level is lost. A test changes the wallet, the player or the world, lets game time run with Play,
 * and then reads labels and objects by their path in the scene. Counters follow the state with a
 * delay, so the length of a Play belongs to what is tested. Where the HUD must start from a
 * certain state, the one that UiPlay opened is destroyed and OpenHud builds another.
 */
#include "ui/UiPlay.h"

#include "agents/WorldAgents.h"
#include "agents/view/UnitsView.h"
#include "board/CellSearch.h"
#include "board/view/BoardEffects.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/EnemiesLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/LevelData.h"
#include "data/formats/StuffKinds.h"
#include "engine/ui/Slider.h"
#include "state/board/LevelJState.h"
#include "state/money/MaxMoney.h"
#include "state/outside/Location.h"
#include "ui/UIManager.h"
#include "ui/hud/CatPowerBar.h"
#include "ui/hud/HudButtons.h"
#include "ui/time/CountDown.h"
#include "ui/windows/InfoWindows.h"

namespace Purrfold {

namespace {

// Finds a counter by its index among the children of the purse, so it leans on the order in which
// the HUD lays them out; the coins are read at 0.
std::string Shown(UiPlay& play, int counter) {
    return play.Need("Hud/Purse").Children()[std::size_t(counter)]->NeedChild("Text").Need<Label>().Text();
}

} // namespace

TEST(HudTest, TheBarBelowTheCatPowerFillsFromLevelToLevel) {
    UiPlay play("Camp");
    const auto& levels = CatPowerLoader::Instance();
    // The bar shows the way from one level to the next, so reaching level 6 must empty it again,
    // not fill it. If level 5 began at 100 and level 6 at 140, a power of 120 would show 0.5.
    const int start = levels.CatPowerForLevel(5), end = levels.CatPowerForLevel(6);
    Object* bar = nullptr;
    // Known by its CatPowerBar and not by its position, so other counters may come and go around
    // it.
    for (Object* counter : play.Need("Hud/Play").Children())
        if (counter->Find<CatPowerBar>()) bar = &counter->NeedChild("Fill");
    ASSERT_TRUE(bar);
    for (const auto& [power, filled] : {std::pair(start, 0.f), {(start + end) / 2, 0.5f}, {end, 0.f}}) {
        Player().SetCatPower(power);
        play.Play(1);
        EXPECT_NEAR(bar->Need<ProgressBar>().Value(), filled, 0.1f) << power;
    }
}

// Ten tokens share the 25 coins, 2.5 each: two landed make 105, three about 107, and a fourth
// would reach 110, which the upper bound rules out.
TEST(HudTest, MoneyCountsUpWithTheTokensThatLand) {
    UiPlay play;
    play.Wallet().SetMoneyValue(MoneyName::COINS, 0);
    play.Wallet().AddMoneyValue(MoneyName::COINS, 100);
    play.Play(1);
    EXPECT_EQ(Shown(play, 0), "100") << "without a thing on the board nothing flies";

    // An empty state is enough, as a source that is not null marks the coins as coming from a
    // thing on the board. The wallet has them at once, but the counter holds them back.
    const ItemState source;
    play.Wallet().AddMoneyValue(MoneyName::COINS, 25, &source);
    play.Play(0.2);
    EXPECT_EQ(Shown(play, 0), "100");
    // Nothing on this board sends the tokens, so the test reports their start itself; before this
    // the counter stands still at 100.
    Service<RewardGoals>().moneySetsOut(MoneyName::COINS, {500, 300}, 25);
    play.Play(0.6);
    play.SavePicture("coins-fly");
    play.Play(0.6);
    const int onTheWay = std::stoi(Shown(play, 0));
    EXPECT_GT(onTheWay, 100);
    EXPECT_LT(onTheWay, 110) << "two or three of ten have landed";
    play.Play(1);
    EXPECT_EQ(Shown(play, 0), "125");

    // Here the start is not reported, so the counter has to give up waiting within four seconds
    // and show what the wallet holds.
    play.Wallet().AddMoneyValue(MoneyName::COINS, 5, &source);
    play.Play(4);
    EXPECT_EQ(Shown(play, 0), "130") << "tokens that never come are not waited for for ever";
}

TEST(HudTest, StarsComeFlyingToo) {
    UiPlay play("level_5");
    const auto shown = [&](int counter) {
        return play.Need("Hud/Play").Children()[std::size_t(counter)]->NeedChild("Text").Need<Label>().Text();
    };
    RewardOptions options;
    options.Coords = CellCoords{6, 6};
    // Takes options by reference, so clearing Coords further down changes the second gift as well.
    const auto give = [&](int stars) {
        WorldRewards::Instance().GiveStuff(std::make_shared<StuffStar>(stars), RewardSource::MERGE, nullptr,
                                           options);
    };
    give(3);
    play.Play(0.7);
    play.SavePicture("stars-fly");
    // Caught in flight: the number has not moved, while Landing already has children.
    EXPECT_EQ(shown(1), "0");
    EXPECT_FALSE(play.Need("Hud/Play").Children()[1]->NeedChild("Landing").Children().empty());
    play.Play(2);
    EXPECT_EQ(shown(1), "3");
    options.Coords = std::nullopt;
    give(2);
    play.Play(2.5);
    EXPECT_EQ(shown(1), "5") << "those from nowhere are not waited for for ever";
}

TEST(HudTest, ANewCatBringsItsPower) {
    // Binds the agents and their view on top of what UiPlay sets up, because the cat is added
    // through WorldAgents.
    UiPlay play("Camp", [](GameContext& context) {
        BindAgents(context);
        BindAgentsView(context);
    });
    const auto shown = [&] {
        // stoi stops at the first character that is not a digit, so this needs a number printed
        // without separators.
        return std::stoi(play.Need("Hud/Play").Children()[1]->NeedChild("Text").Need<Label>().Text());
    };
    const int before = shown();
    const CatData& cat = *CatLoader::Instance().Get("tabby_2");
    WorldAgents::Find()->cats.AddCatAtCell(cat, {20, 20}, WithEffect::Yes);
    play.Play(1.2);
    play.SavePicture("power-flies");
    // After 1.2 seconds the power is still on its way; two seconds later all of the cat's CatPower
    // must have been added, and nothing else.
    EXPECT_EQ(shown(), before);
    play.Play(2);
    EXPECT_EQ(shown(), before + cat.CatPower);
}

TEST(HudTest, AWonderIsNewsOnce) {
    UiPlay play("Camp");
    int praises = 0;
    // The comparison adds 1 for the window in question and 0 for others, so praises counts how
    // often it opened.
    const Connection opened = Service<IWindowManager>().WindowOpenedStream().Subscribe(
        [&](Window* window) { praises += window->WindowId() == "WonderCreatedEffect"; });
    World& world = play.GetWorld();
    const ItemData& wonder = *ItemLoader::Instance().Get("wonder_moon");
    // Asks for one free place near the centre with room for the wonder's full width and height;
    // taking the first result relies on there being one.
    const CellCoords cell =
        CollectNearestEmptyCells(world.board, world.levelData.Center, 1, {wonder.Width, wonder.Height})[0];
    const ItemId item = world.board.Place(Board::NewItem(wonder), cell);
    play.Play(9);
    EXPECT_EQ(praises, 1);
    // Wraps the same item in a bubble and taps it, so that it comes back without being new. The
    // wait is as long as before, to give a second window the same chance to open.
    world.bubbles.Tap(world.bubbles.Create(cell, item));
    play.Play(9);
    EXPECT_EQ(praises, 1) << "it has only been in a bubble";
}

TEST(HudTest, ABoughtIslandWaitsUntilThePlayerCanSeeIt) {
    UiPlay play("Camp");
    Clouds& clouds = play.GetWorld().clouds;
    int region = 0;
    // Finds the first region that is locked behind a purchase; the loop ends only because the camp
    // has one.
    while (clouds.LockOf(region) != CloudLock::Purchase)
        ++region;
    int seen = 0;
    const Connection leaving = play.View().cloudsLeave.Connect([&] { ++seen; });
    ShowInfo("SuperDeadWindow"); // as the till does
    play.Play(1);
    // The region opens behind a window, so its clouds must stay, even after two seconds, until
    // Escape has closed that window. Then they leave exactly once.
    clouds.Open(region);
    play.Play(2);
    EXPECT_EQ(seen, 0);
    play.Press(Key::Escape);
    play.Play(1.5);
    EXPECT_EQ(seen, 1);
}

TEST(HudTest, WithoutMergesLeftTheLevelIsLost) {
    UiPlay play;
    LevelJState& board = *Service<Location>().LevelState;
    // The HUD is away while the count is set, so the new one starts from a single merge left.
    play.Need("Hud").Destroy();
    board.SetMergePoints(1);
    OpenHud();
    play.Play(2);
    EXPECT_FALSE(board.IsFailed);
    // Running out does not lose the level at once: it is still open after one second and lost
    // after two.
    board.SetMergePoints(0);
    play.Play(1);
    EXPECT_FALSE(board.IsFailed) << "the last merge may have won it";
    play.Play(1);
    EXPECT_TRUE(board.IsFailed);
}

// Each merge pushes the next, long after the hand is empty.
TEST(HudTest, TheLastMoveMayMergeOnForAsLongAsItLikes) {
    UiPlay play;
    World& world = play.GetWorld();
    // Heals all the land and empties the board, so that only the yarn laid below can take part in
    // the chain.
    for (const CellCoords cell : world.board.Cells())
        world.deadLand.HealFull(cell, RewardSource::COMPLETE_HEAL);
    for (const BoardItem* item : world.board.Items())
        world.board.Remove(item->Id, ItemRemoveSource::SOLD);
    const CellCoords middle = world.levelData.Center;
    const auto lay = [&](const char* name, int x, int y) {
        return world.board.Place(Board::NewItem(*ItemLoader::Instance().Get(name)),
                                 {middle.X + x, middle.Y + y});
    };
    // Two equal yarns on each side of the middle, at distance 1 and 2: yarn_3 lies at (0, -1) and
    // (0, -2) from it.
    const std::pair<const char*, CellCoords> arms[] = {
        {"yarn_1", {-1, 0}}, {"yarn_2", {1, 0}}, {"yarn_3", {0, -1}}, {"yarn_4", {0, 1}}};
    for (const auto& [name, step] : arms)
        for (const int far : {1, 2})
            lay(name, step.X * far, step.Y * far);
    // The third yarn_1 lies at (2, 2), touching none of the arms, so nothing merges before the
    // move.
    const ItemId last = lay("yarn_1", 2, 2);
    play.Need("Hud").Destroy();
    world.levelState.SetMergePoints(1);
    OpenHud();
    play.Play(1);
    ASSERT_EQ(world.hand.Lift(last), Refusal::None);
    // Makes three yarn_1 in a row. The yarn_2 that comes of them meets the next pair, and so on,
    // until four merges from one move leave a single yarn_5.
    ASSERT_EQ(world.hand.Drop(middle), Refusal::None);
    double merging = 0;
    // Looks every tenth of a second, as a level failed too early could otherwise be missed;
    // merging adds up how long the chain took.
    for (; world.merging.IsResting(); merging += 0.1) {
        play.Play(0.1);
        ASSERT_FALSE(world.levelState.IsFailed) << "after " << merging << " s";
    }
    EXPECT_GT(merging, 1.5) << "else this shows nothing";
    EXPECT_EQ(world.board.Indexes.ItemsByName.GetCount("yarn_5"), 1);
    // Only once the chain is over does the usual delay begin: not lost after one second, lost
    // after two.
    play.Play(1);
    EXPECT_FALSE(world.levelState.IsFailed);
    play.Play(1);
    EXPECT_TRUE(world.levelState.IsFailed);
}

TEST(HudTest, APurseThatIsNearlyFullPointsAtTheShopAtHome) {
    {
        // On an island even 3000 coins bring no pointer; only the camp is to show it.
        UiPlay island;
        island.Wallet().SetMoneyValue(MoneyName::COINS, 3000);
        EXPECT_FALSE(island.Need("Hud/Purse").Children()[0]->NeedChild("Pointer").IsActive());
    }
    UiPlay play("Camp");
    const Object& pointer = play.Need("Hud/Purse").Children()[0]->NeedChild("Pointer");
    EXPECT_FALSE(pointer.IsActive());
    // Nine tenths, rounded up in whole numbers: a limit of 2505 gives (22545 + 9) / 10 = 2255, the
    // least amount that is not below 2254.5.
    const int nearlyFull = (MaxMoney::Instance().Get(MoneyName::COINS) * 9 + 9) / 10;
    play.Wallet().SetMoneyValue(MoneyName::COINS, nearlyFull - 1);
    EXPECT_FALSE(pointer.IsActive());
    play.Wallet().AddMoneyValue(MoneyName::COINS, 1);
    play.Play(0.5);
    EXPECT_TRUE(pointer.IsActive()) << "nine tenths of it";
    play.SavePicture("pointer");
    play.Tap(pointer);
    EXPECT_FALSE(pointer.IsActive());
    // The tap has put the pointer away. Gems must not bring it back, but the next coin does, as
    // the purse is still nearly full.
    play.Wallet().AddMoneyValue(MoneyName::GEMS, 1);
    EXPECT_FALSE(pointer.IsActive()) << "other money has nothing to do with it";
    play.Wallet().AddMoneyValue(MoneyName::COINS, 1);
    EXPECT_TRUE(pointer.IsActive());
}

TEST(HudTest, ButtonsOfManyFeaturesStandAroundTheBoard) {
    // Stands before play and so outlives the HUD, whose buttons write into it when tapped.
    std::string opened;
    const auto add = [&](HudPlace place, std::initializer_list<std::pair<const char*, const char*>> buttons) {
        int order = 0;
        // Orders count from 1 within a place, and the badges follow as order % 3, so five buttons
        // get 1, 2, 0, 1, 2. The text key is also the name by which a path such as Hud/Menu/ui_map
        // finds the button.
        for (const auto& [picture, text] : buttons)
            AddHudButton({.name = text,
                          .place = place,
                          .order = ++order,
                          .picture = picture,
                          .text = text,
                          .open = [&opened, text] { opened += text; },
                          .follow = [order](HudButton& button) { button.SetBadge(order % 3); }});
    };
    UiPlay play;
    play.Need("Hud").Destroy();
    add(HudPlace::Menu, {{"hud_shop", "ui_shop"},
                         {"hud_collection", "ui_collection"},
                         {"cat_ginger_head", "ui_cats"},
                         {"hud_map", "ui_map"},
                         {"hud_home", "ui_camp"}});
    add(HudPlace::Corner, {{"ui_icon_gear", "ui_settings"}, {"ui_icon_pause", "ui_leave"}});
    add(HudPlace::Offers,
        {{"hud_season", "season_window_label"}, {"hud_offer", "ui_claim"}, {"hud_calendar", "ui_calendar"}});
    add(HudPlace::Quests, {{"hud_quests", "ui_quests"}, {"yarn_3", "ui_quests"}});
    OpenHud();
    play.Frames(2);
    play.Need("Hud/Offers").Children()[1]->Need<HudButton>().Timer().StartCount(4000);
    UIManager::Find()->ShowAlert("no_room");
    play.Play(0.5);
    play.SavePicture("hud");
    play.Tap("Hud/Menu/ui_map");
    EXPECT_EQ(opened, "ui_map");
    // Only pictures for the eye; nothing is checked at these sizes. The width names the file, so
    // no two may share one.
    for (const Vec2 size : {Vec2{1024, 768}, Vec2{800, 600}, Vec2{480, 720}}) {
        play.Resize(size);
        play.SavePicture("hud-" + std::to_string(int(size.x)));
    }
}

} // namespace Purrfold
