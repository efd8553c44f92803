// Servers on this machine's loopback address hear of one island, played from its first move to its reward.
#include "Newcomer.h"
#include "cloud/reports/AttributionTracker.h"
#include "cloud/reports/EventCollector.h"
#include "cloud/reports/ProductAnalytics.h"
#include "cloud/reports/ReportJson.h"
#include "cloud/standin/StandInServers.h"
#include "device/consent/GDPRService.h"
#include "engine/files/Preferences.h"
#include "engine/net/LoopbackServer.h"
#include "online/IOnlineService.h"
#include "online/ServerData.h"
#include "state/outside/Purchases.h"

namespace Purrfold {
namespace {

// The host is set before the three reporters start, so they find the test's server from their
// first request. Consent must be decided by the caller before this. A failed ASSERT leaves only
// this function, and the test goes on.
void PlayAnIsland(RoadGame& game, const std::string& host) {
    Service<ServerData>().UseHost(host);
    Service<EventCollector>().Initialize();
    Service<AttributionTracker>().Initialize();
    Service<ProductAnalytics>().Initialize();
    game.Start("level_1");
    ASSERT_TRUE(Newcomer(game).Win("level_1"));
    game.stage.TellFocus(false);
    // The servers answer in real time, so up to half a second or more is slept away, while frames
    // of zero length let the game handle the answers without moving its own clock.
    for (int i = 0; i < 50; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        game.Frame(0);
    }
}

TEST(ReportingTest, ACollectorHearsOfAnIslandThatWasPlayedWithConsent) {
    StandInServers servers;
    // The handler refers to `servers`, which is declared first and so outlives the server that
    // calls it.
    const LoopbackServer loopback([&](const HttpRequest& request) { return servers.Answer(request); });
    std::vector<std::string> faults;
    RoadGame game;
    // Reports that the table doesn't know show up only as log lines, so these are gathered and
    // must be none.
    const auto hearing = Service<LogHub>().Listen([&](const LogLine& line) {
        if (line.message.find("table of reports lacks") != std::string::npos) faults.push_back(line.message);
    });
    Service<Preferences>().Set(GDPRService::AcceptGDPRKey, std::int64_t(1));
    PlayAnIsland(game, loopback.Url());
    EXPECT_EQ(faults, std::vector<std::string>());

    std::map<std::string, int> heard;
    Json finish;
    for (const std::string& line : servers.Received("collector")) {
        const Json json = Json::parse(line);
        ++heard[json.at("event_name")];
        if (json.at("event_name") == "level_finish") finish = json.at("data");
    }
    // `heard[event]` makes a zero for a name that never came, so a missing event fails the check
    // instead of throwing.
    for (const char* event : {"session_start", "quest_get", "dlg_welcome", "first_start"})
        EXPECT_GT(heard[event], 0) << event;
    EXPECT_EQ(heard["level_finish"], 1);
    EXPECT_EQ(finish.value("level_id", ""), "level_1");
    EXPECT_EQ(finish.value("result", ""), "complete");
    EXPECT_NE(finish.value("merge_items", ""), "");
    EXPECT_NE(finish.value("target_type", ""), "") << "what it was won with";
    // The two defaults differ on purpose: if both fields were missing, "" and "-" would still not
    // be equal.
    EXPECT_EQ(finish.value("target_progress", ""), finish.value("target_value", "-"));
    // All bundles are joined, since it doesn't matter which of them carries an event.
    std::string analysed;
    for (const std::string& bundle : servers.Received("analytics"))
        analysed += bundle;
    for (const char* event : {"[level]started", "[level]ended", "MERGE_LEVEL", "QUEST_LEVEL"})
        EXPECT_NE(analysed.find(event), std::string::npos) << event;
    EXPECT_EQ(servers.Received("tracker").size(), 1u);
}

TEST(ReportingTest, TheTrackerHearsOfEachPurchaseWithConsent) {
    StandInServers servers;
    RoadGame game;
    const auto serving = servers.ServeInside("https://cats.test");
    Service<HttpClient>().PretendReach(NetworkReach::LocalNetwork);
    Service<IOnlineService>().Initialize();
    game.Play(1);
    game.Start("Camp");
    const auto buy = [&] {
        Spawn([]() -> Task<> { co_await Service<Purchases>().Buy("purrfold.gems.1", 0); }()).Release();
        game.WaitFor("PretendPaymentWindow");
        game.Tap("PretendPaymentWindow/Window/Buttons/Pay");
        // Each round plays 0.1 seconds and sleeps a little, so disk and server can finish. The
        // limit turns a purchase that hangs into a failed test instead of an endless one.
        for (int i = 0; i < 2000 && Service<Purchases>().CountUnderWay() > 0; ++i)
            game.WaitForDisk();
        game.Play(2);
    };
    buy();
    // The first purchase is made without consent. As exactly one report is expected after the
    // second, the first must not be sent later either.
    EXPECT_TRUE(servers.Received("tracker").empty());
    Service<Preferences>().Set(GDPRService::AcceptGDPRKey, std::int64_t(1));
    buy();
    for (int i = 0; i < 2000 && servers.Received("tracker").empty(); ++i)
        game.WaitForDisk();
    // An ASSERT, because `front` on an empty list would be undefined.
    ASSERT_EQ(servers.Received("tracker").size(), 1u);
    const Json heard = Json::parse(servers.Received("tracker").front());
    EXPECT_EQ(heard.value("event", ""), "purchase");
    // Millionths of the currency unit, as text: 990000 is 0.99 dollars.
    EXPECT_EQ(heard.value("price_amount_micros", ""), "990000.00");
    EXPECT_EQ(heard.value("price_currency_code", ""), "USD");
    EXPECT_NE(heard.value("json", "").find("purrfold.gems.1"), std::string::npos);
    EXPECT_NE(heard.value("signature", ""), "");
}

TEST(ReportingTest, NobodyHearsOfAnIslandThatWasPlayedWithoutConsent) {
    StandInServers servers;
    const LoopbackServer loopback([&](const HttpRequest& request) { return servers.Answer(request); });
    RoadGame game;
    PlayAnIsland(game, loopback.Url());
    // Quitting is a last chance to send what was held back, so it comes before the counting.
    game.stage.TellQuit();
    for (const char* path : {"/collector", "/analytics", "/tracker", "/accounts"})
        EXPECT_EQ(servers.CountRequests(path), 0) << path;
    // Nothing may wait on the disk for a later run either.
    EXPECT_FALSE(std::filesystem::exists(EventCollector::LogPath()));
}

} // namespace
} // namespace Purrfold
