/*
 * Tests what happens when the player gets to a place, be it a level, the map or the camp: what he
 * pays, what he is told, what ends and what is added. A test starts a game, changes the state by
 * hand and asks GameScene for another place. That call only begins the journey, so the game has to
 * settle or travel before the result can be read. Where something must outlast the end of the
 * game, the save is opened by a second game.
 */
#include "app/RoadGame.h"
#include "data/formats/CatalogueLookups.h"
#include "engine/draw/WorldCamera.h"
#include "engine/draw/WorldView.h"
#include "engine/net/HttpClient.h"
#include "engine/ui/Label.h"
#include "level/PowerReplenishment.h"
#include "online/IOnlineService.h"
#include "online/ServerData.h"
#include "state/outside/Location.h"
#include "state/outside/ProgressSaver.h"

namespace Purrfold {
namespace {

TEST(ArrivalTest, TheWayIsPaidOnArrival) {
    RoadGame game;
    game.Start("level_1");
    const int power = Player().Power();
    ASSERT_TRUE(Service<GameScene>().LoadLevel("level_2", 3));
    // One frame later the journey is still under way and the power is untouched; only after
    // settling are the 3 points gone.
    game.Frame();
    EXPECT_EQ(Player().Power(), power);
    game.Settle();
    EXPECT_EQ(Player().Power(), power - 3);
}

TEST(ArrivalTest, ALostLevelIsNotPlayedAgainForNothing) {
    RoadGame game;
    game.Start("level_1");
    Service<Location>().LevelState->SetFailed(*Player().GetLevelByName("level_1"));
    game.Save();
    RoadGame again(game.folder.path);
    // Started without naming a place, so the game itself chooses from the save. The failed level
    // must not be chosen.
    again.Start();
    EXPECT_TRUE(Service<Location>().IsMap());
}

// The same welcome is met three times. The first run notes the cat power and the number of cats,
// and the later two must find the same, or the board's gifts would have been given again.
TEST(ArrivalTest, KilledDuringTheWelcomeItIsReadAgainAndWhatTheBoardBroughtCameOnce) {
    const TestFolder left;
    std::optional<std::pair<int, std::size_t>> first;
    for (int start = 0; start < 3; ++start) {
        // The first start gets an empty path and so begins without a save; the others go on from
        // what the run before left.
        RoadGame game(start > 0 ? left.path : std::filesystem::path());
        Spawn(StartGame("Camp")).Release();
        game.Settle();
        EXPECT_TRUE(game.Find("HintWindow")) << start;
        const auto view = [] { return Service<WorldView>().MainCamera()->Owner().WorldPosition(); };
        const Vec2 home = view();
        game.Play(8); // whatever is to be saved is
        EXPECT_LT(Distance(view(), home), 0.1f) << "nobody would see what it flies to";
        const std::pair now(Player().CatPower(), Service<Location>().LevelState->Cats.Count());
        if (!first) first = now;
        EXPECT_EQ(now, *first) << start;
        // The hint has not been tapped away, so the next run must show it again.
        game.LeaveIn(left.path);
    }
}

TEST(ArrivalTest, WhatWasBoughtForSomeDaysEndsOnArrivalByTheServersTime) {
    RoadGame game;
    game.Start("level_1");
    Player().AddSubscription({"three_days", 0, 3});
    // Going to the map is the arrival at which subscriptions are looked through, so each call
    // gives them one chance to end.
    const auto isHeldOnTheMap = [&] {
        Service<GameScene>().LoadMap();
        game.Settle();
        return Player().GetSubscription("three_days") != nullptr;
    };
    EXPECT_TRUE(isHeldOnTheMap());
    game.MoveWallClock(9 * 86400);
    EXPECT_TRUE(isHeldOnTheMap()) << "nobody but this device says that it is over";
    const std::string address = "https://cats.invalid/connect";
    const auto server = Service<HttpClient>().Serve(address, [](const HttpRequest&) {
        // The server answers with the very time the device shows. Nothing changes but that
        // somebody else now confirms it, and this alone must end the subscription.
        return HttpAnswer{.status = 200, .text = std::to_string(Service<Clocks>().Wall().unixMilliseconds)};
    });
    Service<ServerData>().Url = address;
    Service<HttpClient>().PretendReach(NetworkReach::LocalNetwork);
    Service<IOnlineService>().Initialize();
    game.Play(1);
    EXPECT_FALSE(isHeldOnTheMap());
}

TEST(ArrivalTest, AClockThatWasAheadHoldsNoPowerBack) {
    RoadGame game;
    game.Start("level_1");
    // The units differ: year is in milliseconds, as LastPowerTime is, and day in seconds, as
    // SecondsToNext is.
    constexpr std::int64_t year = 365ll * 86'400'000, day = 86'400;
    // The last power seems to have come a year from now, as after a clock was set back.
    // Uncorrected, the next point would be a year away.
    Player().SetLastPowerTime(Player().LastPowerTime() + year);
    Service<GameScene>().LoadMap();
    game.Settle();
    EXPECT_LT(PowerReplenishment::SecondsToNext(), day);
}

TEST(ArrivalTest, ThePlaceSaysItsName) {
    for (const auto& [board, name] : {std::pair("Camp", "Home"), std::pair("level_2", "Clover Bay")}) {
        RoadGame game;
        game.Start("level_1");
        Player().IsCampEnabled = true;
        Player().UpdateLastLevel();
        std::string told;
        if (std::string(board) == "Camp")
            Service<GameScene>().LoadCamp();
        else
            Service<GameScene>().LoadLevel(board);
        // The alert shows only for a while, so it is looked for in every round, and windows that
        // may come before it are tapped away. If the name is not told, told keeps the last text
        // seen for the failure message.
        for (int i = 0; i < 2000 && told != name; ++i) {
            game.WaitForDisk();
            for (const char* word : {"HintWindow", "QuestInfoWindow/Window/Close"})
                if (game.Find(word)) game.Tap(word);
            if (Object* alert = game.Find("Hud/Alert"); alert && alert->IsActive())
                told = alert->NeedChild("Text").Need<Label>().Text();
        }
        EXPECT_EQ(told, name);
    }
}

TEST(ArrivalTest, WhatHomeTeachesIsToldThere) {
    const TestFolder left;
    {
        RoadGame game;
        game.Start("level_1");
        Player().IsCampEnabled = true;
        Player().FinishedQuests.Set("camp_1", true);
        Service<GameScene>().LoadCamp();
        game.Travel();
        // Hints met so far are read away here and on the island, so the last check finds only what
        // the tent teaches.
        game.ReadHints();
        Service<GameScene>().LoadLevel("level_8");
        game.Travel();
        game.ReadHints();
        const int onTheirWay = Player().OrbCount();
        World::Find()->clouds.Open(0);
        game.Play(5);
        EXPECT_TRUE(game.ReadHints().empty()) << "there is no tent on this island";
        // Opening the cloud must add exactly one orb to those already on their way, though its
        // lesson is put off until the camp.
        EXPECT_EQ(Player().OrbCount(), onTheirWay + 1) << "a lesson is no gift";
        game.Save();
        game.LeaveIn(left.path);
    }
    RoadGame game(left.path);
    Spawn(StartGame("Camp")).Release();
    game.Settle();
    // The whole list is compared: the hint comes in another run of the game, and none of those
    // already read comes with it.
    EXPECT_EQ(game.ReadHints(), std::vector{Translate("hint_home_tent")});
}

TEST(ArrivalTest, AnOldCampSellsWhatIsNewInTheShop) {
    RoadGame game;
    game.Start("Camp");
    const auto count = Service<Location>().LevelState->ShopState.States.size();
    // More than one is needed, so that the shop still has something after the last state is taken
    // out.
    ASSERT_GT(count, 1u);
    Service<Location>().LevelState->ShopState.States.pop_back(); // as if begun before the tables had it
    Service<GameScene>().LoadMap();
    game.Settle();
    Service<GameScene>().LoadCamp();
    game.Settle();
    EXPECT_EQ(Service<Location>().LevelState->ShopState.States.size(), count);
}

TEST(ArrivalTest, WhoDoesNotGetThereKeepsHisPower) {
    RoadGame game;
    game.Start("level_1");
    const int power = Player().Power();
    // The call succeeds although there is no such level, since that comes out only during the
    // loading. The price of 3 is due on arrival and so must not be taken.
    ASSERT_TRUE(Service<GameScene>().LoadLevel("level_that_nobody_made", 3));
    game.Settle();
    EXPECT_EQ(Player().Power(), power);
}

} // namespace
} // namespace Purrfold
