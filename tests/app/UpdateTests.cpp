// A newer version is offered once a day and thanked for once; a rating is asked for once.
#include "RoadGame.h"
#include "device/rating/RateUs.h"
#include "device/update/AppVersionUpdateChecker.h"
#include "engine/files/Preferences.h"
#include "engine/files/Resources.h"
#include "engine/net/HttpClient.h"
#include "engine/ui/Button.h"
#include "framework/windows/WindowManager.h"
#include "online/IOnlineService.h"
#include "online/ServerData.h"
#include "state/money/MoneyState.h"
#include "state/outside/GameWindows.h"

#include <fstream>

using namespace Purrfold;

namespace {

// Plays the whole game against a pretended server to test the offer of a newer version, the gift
// for updating and the request for a rating. The constructor writes a `urls.csv` and puts its
// folder first among the resources, points ServerData at the served address, and plays for a
// second. A test puts the server's answer into `version`; the handler reads it at each request, so
// it may change between two checks. Wait plays on until a checker's task has finished.
struct UpdatedGame : RoadGame {
    std::string version;
    int downloads = 0;
    // Declared after the two members that its handler uses, so it is destroyed before them.
    Connection server;

    UpdatedGame() {
        std::filesystem::create_directories(folder / "more/Data");
        std::ofstream(folder / "more/Data/urls.csv") << "key,address\nstore,https://new.example/get\n";
        Service<ServerData>().VersionUrl = "https://new.example/version.json";
        Service<Resources>().AddFirst(folder / "more");
        server = Service<HttpClient>().Serve("https://new.example", [this](const HttpRequest& request) {
            // A GET adds 1 and other methods add 0, so an unchanged count means that nothing was
            // downloaded again.
            downloads += request.method == "GET";
            return HttpAnswer{.text = version,
                              .headers = {{"Last-Modified", "Wed, 21 Oct 2026 07:28:00 GMT"}}};
        });
        Service<HttpClient>().PretendReach(NetworkReach::LocalNetwork);
        Service<IOnlineService>().Initialize();
        Play(1);
    }
    template <class T> T Wait(Task<T> task) {
        // At most 100 steps of 0.1, about 10 seconds of play; a finished task costs none.
        for (int i = 0; i < 100 && !task.IsFinished(); ++i)
            Play(0.1);
        return task.Result();
    }
    static AppVersionUpdateChecker& Checker() { return Service<AppVersionUpdateChecker>(); }
};

TEST(UpdateTest, AVersionIsThreeNumbers) {
    // The parts compare as numbers; as text, 1.10.0 would come before 1.9.99.
    EXPECT_LT(PackVersion("1.9.99"), PackVersion("1.10.0"));
    // Too few parts, a part that is empty or no number, one that is too large, and one that
    // overflows a signed 64-bit integer.
    for (const char* wrong : {"", "1", "1.2", "1.2.x", "1..2", "1.2.99999", "1.99999999999999999999.3"})
        EXPECT_FALSE(PackVersion(wrong)) << wrong;
    EXPECT_EQ(PackVersion("2.1.0-RC3"), PackVersion("2.1.0"));
}

TEST(UpdateTest, IsOfferedOnceADayAndThankedForOnce) {
    UpdatedGame game;
    game.Start("Camp");
    auto& checker = game.Checker();
    // No text, an array, a number in place of text, and text that is no version. None of them may
    // use up the day's check, as the good answer below must still count.
    for (const char* nonsense : {"", "[]", R"({"GooglePlayVersion":7})", R"({"GooglePlayVersion":"new"})"}) {
        game.version = nonsense;
        EXPECT_FALSE(game.Wait(checker.CheckForUpdate())) << nonsense;
    }
    game.version = R"({"GooglePlayVersion":"99.0.0"})";
    EXPECT_TRUE(game.Wait(checker.CheckForUpdate()));
    const int downloads = game.downloads;
    game.Play(2);
    EXPECT_TRUE(game.Wait(checker.CheckForUpdate()));
    EXPECT_EQ(game.downloads, downloads) << "it has not changed";
    checker.SetCurrentTimeAsLastCheck(true);
    EXPECT_FALSE(game.Wait(checker.CheckForUpdate())) << "asked today";
    EXPECT_FALSE(game.Wait(checker.IsRewardAvailable())) << "this is the old version still";
}

TEST(UpdateTest, TheOfferIsNewsLikeOthersAndLeavesPeaceBehind) {
    UpdatedGame game;
    game.version = R"({"GooglePlayVersion":"99.0.0"})";
    game.Start("Camp");
    Player().SetCatPower(20); // the calendar would come first
    Service<GameScene>().arrived();
    game.Play(2);
    EXPECT_FALSE(game.Find("AppVersionUpdateWindow")) << "he has only just come home";
    game.Play(10);
    ASSERT_TRUE(game.Find("AppVersionUpdateWindow"));
    // This news waits behind the offer: its callback fails the test if it runs during the 30
    // seconds after Later.
    Service<News>().Tell("next", News::Rank::Offer, []() -> Window* {
        ADD_FAILURE() << "too early";
        return nullptr;
    });
    game.Tap("AppVersionUpdateWindow/Window/Buttons/Later");
    game.Play(30);
    EXPECT_FALSE(game.Wait(game.Checker().CheckForUpdate())) << "answered today";
}

TEST(UpdateTest, WhoHasUpdatedIsThankedBeforeAnythingElseIsTold) {
    UpdatedGame game;
    AppVersionUpdateChecker& checker = game.Checker();
    // The server names the running version, so there is nothing newer to offer and the window must
    // be the thanks. If 2.1.0 is running, the pieces join to {"GooglePlayVersion":"2.1.0"}.
    game.version = R"({"GooglePlayVersion":")" + checker.RunningVersion() + "\"}";
    checker.SetCurrentTimeAsLastCheck(true);
    Service<Preferences>().Set("news_told", std::string("update")); // the offer, which he has accepted
    game.Start("Camp");
    Player().SetCatPower(20);
    Service<News>().Tell("next", News::Rank::Offer, []() -> Window* {
        ADD_FAILURE() << "too early";
        return nullptr;
    });
    Service<GameScene>().arrived();
    game.Play(12);
    EXPECT_TRUE(game.Find("AppVersionUpdateWindow"));
}

TEST(UpdateTest, TheGiftForUpdatingComesOnce) {
    UpdatedGame game;
    game.Start("Camp");
    AppVersionUpdateChecker checker;
    game.version = R"({"GooglePlayVersion":")" + checker.RunningVersion() + "\"}";
    EXPECT_FALSE(game.Wait(checker.IsRewardAvailable())) << "he was not asked to update";
    checker.SetCurrentTimeAsLastCheck(true);
    EXPECT_TRUE(game.Wait(checker.IsRewardAvailable()));
    const std::size_t before = World::Find()->bubbles.All().size();
    // Two calls in a row must give one bubble; the count at the end shows it.
    checker.TakeReward();
    checker.TakeReward();
    EXPECT_TRUE(checker.UpdateWanted()) << "a kill would take the gift, and nobody would give it again";
    game.Save();
    game.Play(0.1);
    EXPECT_FALSE(checker.UpdateWanted());
    // The mark is back, yet the count must stay at `before + 1`, so the gift has to be remembered
    // apart from the mark.
    checker.SetCurrentTimeAsLastCheck(true); // as if the preferences had been lost
    checker.TakeReward();
    EXPECT_EQ(World::Find()->bubbles.All().size(), before + 1);
    EXPECT_FALSE(game.Wait(checker.IsRewardAvailable()));
}

TEST(RateUsTest, AsksOnceInARunAndNeverAgainAfterTheAnswer) {
    UpdatedGame game;
    game.Start("Camp");
    Player().SetCatPower(100);
    const auto open = [&](int clouds) {
        Service<GameWindows>().OfferRating(clouds);
        game.Play(8); // it waits until the player's hand rests
        return game.Find("RateUsWindow") != nullptr;
    };
    // Four clouds are too few and five are enough, so it is the answer given, not the number, that
    // keeps the window away at nine.
    EXPECT_FALSE(open(4));
    ASSERT_TRUE(open(5));
    EXPECT_FALSE(game.Need("RateUsWindow/Window/Buttons/Go").Need<Button>().IsInteractable());
    game.Tap("RateUsWindow/Window/Body/Stars/Five");
    // The later tap replaces the earlier one: five, then three, is saved as 3.
    game.Tap("RateUsWindow/Window/Body/Stars/Three");
    game.Play(0.6);
    game.SavePicture("rate_us");
    game.Tap("RateUsWindow/Window/Buttons/Go");
    game.Play(1.5);
    EXPECT_EQ(Player().RateUsRating(), 3);
    EXPECT_TRUE(Player().IsAppRated);
    ASSERT_TRUE(game.Find("RateThanksWindow"));
    game.SavePicture("rate_thanks");
    game.Tap("RateThanksWindow/Window/Buttons/Yes");
    game.Play(1);
    EXPECT_FALSE(open(9));
}

} // namespace
