/*
 * Sends game events through GameLogging to an event collector and an analytics service, both
 * played by servers inside the program, and reads back what arrived. ReportPlay sets up the clock,
 * the consent and the receivers; a test then reports events, calls LookAway so that they are sent,
 * and compares the lines or bundles. A second EventCollector or ProductAnalytics in the same
 * folder plays the next run of the game, which has to deliver what the first one left behind.
 */
#include "cloud/CloudPlay.h"
#include "cloud/reports/AttributionTracker.h"
#include "cloud/reports/EventCollector.h"
#include "cloud/reports/GameLogging.h"
#include "cloud/reports/ProductAnalytics.h"
#include "cloud/reports/ReportJson.h"
#include "data/catalogue/ConstantsLoader.h"
#include "device/consent/GDPRService.h"
#include "engine/files/Preferences.h"
#include "engine/time/Farewell.h"
#include "state/Clock.h"
#include "state/money/MaxMoney.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

using namespace Purrfold;

namespace {

// Time stands still until a test moves now, so differences between timestamps can be compared
// exactly.
struct SteppedClock final : ServerClock {
    ServerTime now = ServerTime::FromUnixSeconds(1'800'000'000);
    ServerTime Now() const override { return now; }
};

struct ReportPlay : CloudPlay {
    // The context takes ownership of the clock in the constructor, and this reference lets tests
    // go on setting it. It must not be deleted here.
    SteppedClock& clock = *new SteppedClock;
    EventCollector collector;
    ProductAnalytics analytics;
    GameLogging reports{collector, analytics};

    ReportPlay() {
        context.Bind<ServerClock>(std::unique_ptr<ServerClock>(&clock));
        // Consent is stored before the collector and the analytics are initialized, so that they
        // find it given when they start.
        Service<Preferences>().Set(GDPRService::AcceptGDPRKey, std::int64_t(1));
        context.Lend<IGameLogging>(&reports);
        collector.Initialize();
        analytics.Initialize();
    }
    ~ReportPlay() { context.Lend<IGameLogging>(nullptr); }

    // This is not part of the constructor, because some events have to be reported before there is
    // a player. A further call puts a new state in place of the old one.
    void LoadPlayer() {
        MaxMoney::Instance().InitBaseValues();
        PlayerPersistence::Instance().SetState(
            std::make_unique<PlayerJState>(PlayerLoader::Instance().Get()));
    }
    // Losing the focus makes the receivers send. At 0.05 seconds a frame, the 20 frames give them
    // one second to do so and the 260 frames after the return last 13 seconds.
    void LookAway() {
        Service<Stage>().TellFocus(false);
        Frames(20);
        Service<Stage>().TellFocus(true);
        Frames(260); // longer than the pause between two bundles
    }
    std::vector<Json> Lines() const {
        std::vector<Json> lines;
        for (const std::string& line : servers.Received("collector"))
            lines.push_back(Json::parse(line));
        return lines;
    }
    std::string Names() const {
        std::string names;
        for (const Json& line : Lines())
            names += line.at("event_name").get<std::string>() + " ";
        return names;
    }
    // Gives the properties of the first event with this name in any bundle, or null when there is
    // none, so a test can ask is_null about an event that may be absent.
    Json Analysed(const std::string& event) const {
        for (const std::string& text : servers.Received("analytics")) {
            const Json bundle = Json::parse(text);
            for (const Json& one : bundle.at("events"))
                if (one.value("event", "") == event) return one.at("properties");
        }
        return {};
    }
};

TEST(ReportTest, WhatHappensBeforeThePlayerIsLoadedComesInItsOrderWithItsTime) {
    ReportPlay play;
    for (const char* file : {"a", "b", "c"}) {
        play.reports.TechDownloadStart(file);
        // The clock moves on after each event, so a, b and c are a second apart and c comes 2000
        // milliseconds after a, although all three are sent later together.
        play.clock.now = play.clock.now.PlusSeconds(1);
    }
    play.LoadPlayer();
    play.reports.TechDownloadComplete(3);
    play.LookAway();
    EXPECT_EQ(play.Names(), "session_start tech_download_start tech_download_start tech_download_start "
                            "tech_download_complete ");
    const auto lines = play.Lines();
    ASSERT_EQ(lines.size(), 5u);
    EXPECT_EQ(lines[2].at("data"), (Json{{"pack_id", "b"}}));
    EXPECT_EQ(lines[3].at("timestamp").get<std::int64_t>() - lines[1].at("timestamp").get<std::int64_t>(),
              2000);
    // A GUID in its usual form has 32 digits and 4 hyphens.
    EXPECT_EQ(lines[0].at("data").at("session_guid").get<std::string>().size(), 36u);
}

TEST(ReportTest, ALineTellsOfThePlayerOfNow) {
    ReportPlay play;
    for (const int power : {3, 8}) { // another device's progress has taken the place of the first
        play.LoadPlayer();
        Player().SetPower(power);
        play.reports.QuestGet("merge", "first");
    }
    play.LookAway();
    const auto lines = play.Lines();
    ASSERT_EQ(lines.size(), 3u);
    // Both lines are sent after the power has become 8, so the 3 shows that the balance is taken
    // when the event is reported and not when it is sent.
    EXPECT_TRUE(lines[1].at("resource_balance").get<std::string>().ends_with(":3"));
    EXPECT_TRUE(lines[2].at("resource_balance").get<std::string>().ends_with(":8"));
}

TEST(ReportTest, ALineIsLostOnlyWhenSomebodyHasIt) {
    ReportPlay play;
    play.LoadPlayer();
    play.reports.QuestGet("merge", "first");
    // No answer, a rejected request and a server error must all leave the line in store.
    for (const int status : {0, 400, 500}) {
        play.servers.Fail("/collector", status);
        play.LookAway();
    }
    Service<HttpClient>().PretendReach(NetworkReach::None);
    play.reports.QuestGet("merge", "second");
    play.LookAway();
    EXPECT_EQ(play.Names(), "");

    play.servers.Mend();
    Service<HttpClient>().PretendReach(std::nullopt);
    // The new collector knows the lines from the stored log alone. It sends them in their old
    // order, and the log is deleted once they have arrived.
    EventCollector next; // another run of the game
    next.Initialize();
    play.Frames(20);
    EXPECT_EQ(play.Names(), "session_start quest_get quest_get ");
    EXPECT_FALSE(std::filesystem::exists(EventCollector::LogPath()));

    play.servers.ExpireTokens();
    const int asked = play.servers.CountRequests("/collector/token");
    // The first collector still has the same three lines in memory and sends them again, which
    // makes six. With its token expired it asks for one new token, not one for each line.
    play.LookAway(); // the first run still has its own
    EXPECT_EQ(play.servers.CountRequests("/collector/token"), asked + 1);
    EXPECT_EQ(play.Lines().size(), 6u);
    // A line that is sent twice stays the same in all its fields, so a receiver can recognise the
    // repeat.
    EXPECT_EQ(play.Lines()[3], play.Lines()[0]); // known by its id
}

TEST(ReportTest, EachRunAndEachReturnFromALongRestIsASession) {
    ReportPlay play;
    play.LoadPlayer();
    play.reports.QuestGet("merge", "first");
    // The limit lies between 599 and 601: after the shorter rest the event joins the running
    // session, while the longer one ends that session and starts another before the event.
    Service<RunTimes>().TimeOfInactivity = 599;
    play.reports.QuestGet("merge", "second");
    Service<RunTimes>().TimeOfInactivity = 601;
    play.reports.QuestGet("merge", "third");
    Service<Stage>().TellQuit();
    EventCollector next;
    next.Initialize();
    GameLogging(next, play.analytics).QuestGet("merge", "fourth");
    Service<Stage>().TellFocus(false);
    play.Frames(20);
    const std::string all = "session_start quest_get quest_get session_end session_start quest_get "
                            "session_end session_start quest_get ";
    ASSERT_TRUE(play.Names().starts_with(all)) << play.Names();
    const auto lines = play.Lines();
    const auto session = [&](std::size_t line) {
        return lines[line].at("data").at("session_guid").get<std::string>();
    };
    EXPECT_EQ(session(0), session(3)); // its start and its end
    EXPECT_EQ(session(4), session(6));
    EXPECT_NE(session(0), session(4));
    EXPECT_NE(session(4), session(7));
}

TEST(ReportTest, TrackingAndRatingReachTheAnalyticsAsTheirRowsSay) {
    ReportPlay play;
    play.LoadPlayer();
    // The quotes in the campaign have to survive twice: as a plain value under af_campaign, and
    // escaped inside the JSON text under raw.
    play.reports.AF_OnTrackingSuccess({{"af_status", "Organic"}, {"campaign", "a \"cat\""}});
    play.reports.OnRateUsWindow();
    play.reports.OnThankYouWindow();
    play.reports.OnLeaveFeedback("too many slimes");
    play.LookAway();
    const Json tracked = play.Analysed("[af]tracking_succes");
    EXPECT_EQ(tracked.at("af_status"), "Organic");
    EXPECT_EQ(tracked.at("af_campaign"), "a \"cat\"");
    EXPECT_EQ(tracked.at("raw"), R"({"af_status":"Organic","campaign":"a \"cat\""})");
    EXPECT_FALSE(play.Analysed("[screen]window_rate_us_now").is_null());
    EXPECT_FALSE(play.Analysed("[screen]thank_you").is_null());
    EXPECT_EQ(play.Analysed("[screen]leave_feedback").at("feedback"), "too many slimes");
}

TEST(ReportTest, APurchaseIsReportedWhenTheGameIsClosedRightAfterIt) {
    ReportPlay play;
    play.LoadPlayer();
    // Counts which of the two products have arrived, not how often, so a bundle that is sent again
    // does not raise the number.
    const auto count = [&] {
        std::string all;
        for (const std::string& text : play.servers.Received("analytics"))
            all += text;
        return int(all.find("gems_1") != all.npos) + int(all.find("gems_2") != all.npos);
    };
    play.reports.LogRevenue("gems_1", 4.99, {});
    Service<Stage>().TellQuit();
    // Frames of zero length let no game time pass, so the purchase has to go out on quitting and
    // cannot wait for the next bundle.
    play.Frames(5, 0);
    EXPECT_TRUE(Service<Farewell>().IsOver());
    EXPECT_EQ(count(), 1);

    // Nobody answers while the game closes, so the purchase has to be stored and sent by the next
    // run, which gets 700 * 0.05 = 35 seconds for it.
    play.servers.Fail("/analytics", 0);
    play.reports.LogRevenue("gems_2", 4.99, {});
    Service<Stage>().TellQuit();
    play.Frames(5, 0);
    play.servers.Mend();
    ProductAnalytics next; // another run
    next.Initialize();
    play.Frames(700);
    EXPECT_EQ(count(), 2);

    AttributionTracker tracker;
    tracker.PurchaseMade({"990000.00", "USD", "{}", "signed"});
    // The farewell is not over while the tracker still has a purchase to send; a few frames later
    // it has arrived and the game may close.
    EXPECT_FALSE(Service<Farewell>().IsOver());
    play.Frames(5, 0);
    EXPECT_TRUE(Service<Farewell>().IsOver());
    EXPECT_EQ(play.servers.Received("tracker").size(), 1u);
}

TEST(ReportTest, StoredLinesHaveALimitAndABrokenOneSparesTheOthers) {
    CloudPlay play;
    LogBuilder log;
    // The second line is cut off and the third is empty. Both are dropped, and the two whole lines
    // keep their order.
    log.Restore("{\"a\":1}\r\n{\"b\r\n\r\n{\"c\":3}");
    EXPECT_EQ(log.Text(), "{\"a\":1}\r\n{\"c\":3}");
    const std::size_t mark = log.Mark();
    // Forty lines of 100,000 characters come to 4,000,000, more than the log keeps, so the oldest
    // have to make way.
    for (int i = 0; i < 40; ++i)
        log.AddLine(std::string(100'000, 'x'));
    EXPECT_LE(log.Text().size(), LogBuilder::Most + 100);
    // The mark points behind the first two lines, which have already been pushed out. Taking up to
    // it must not remove newer lines in their place, so the log stays nearly full.
    log.TakeUntil(mark); // these are gone long since
    EXPECT_GT(log.Text().size(), LogBuilder::Most - 200'000);
}

TEST(ReportTest, EachReceiverGetsWhatTheTableSays) {
    ReportPlay play;
    play.LoadPlayer();
    LevelProgressState level("level_5");
    level.Status = LevelProgressStatus::FINISHED;
    level.Run.AllStepsCount = 3;
    // There are more merges than steps in all, so 3 - 5 would be -2, but empty_steps has to be 0.
    level.Run.MergeStepsCount = 5;
    level.Run.Merge = {{"yarn_1", 4}, {"yarn_2", 1}};
    play.reports.LevelFinish(level, false, 40, 7);
    play.reports.PromoEnabled("MEOW", 9);
    play.reports.DlgRateUs(7, "send", 3);
    play.reports.OnAnyEvent("[nobody] listed it", {{"x", 1}});
    play.LookAway();
    EXPECT_EQ(play.Names(), "session_start level_finish promo_enabled dlg_rate_us ");
    const Json finish = play.Lines()[1].at("data");
    EXPECT_EQ(finish.at("result"), "complete");
    EXPECT_EQ(finish.at("empty_steps"), 0);
    EXPECT_EQ(finish.at("merge_items"), "yarn_1:4,yarn_2:1");
    const Json ended = play.Analysed("[level]ended");
    EXPECT_EQ(ended.at("is_speed_level"), 0);
    EXPECT_EQ(ended.at("speed_timer"), 40);
    // The merged items go to the collector, while the analytics get the end of the level without
    // them.
    EXPECT_FALSE(ended.contains("merge_items"));
    // The whole data is compared, so neither the code that was typed nor the 9 may appear in the
    // line.
    EXPECT_EQ(play.Lines()[2].at("data"), (Json{{"result", "incorrect"}}));
    EXPECT_EQ(play.Lines()[3].at("data").at("rate"), 7);
    // The same rating of 7 reaches the collector as it was given and the analytics as 5.
    EXPECT_EQ(play.Analysed("[screen]rate_us_now").at("rate"), 5);
    // An event that the table does not list still reaches the analytics with its values, is
    // missing from the collector's lines, and is named in the log.
    EXPECT_EQ(play.Analysed("[nobody] listed it").at("x"), 1);
    EXPECT_NE(play.log.find("lacks \"[nobody] listed it\""), std::string::npos);
}

} // namespace
