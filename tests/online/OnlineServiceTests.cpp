/*
 * Checks how the online service keeps the server's time, tells whether we are online and runs
 * timers by that time. Nothing leaves the program: addresses are served by functions in the test,
 * and the clocks move with the frames that the test plays. A test initializes the service with
 * Start, then asks through Ask or leaves it to ask by itself, and compares the server's time with
 * the wall clock. Settings that the first answer depends on, such as the backend's clock, have to
 * be made before Start.
 */
#include "engine/scene/Stage.h"
#include "online/LocalBackend.h"
#include "online/OnlineService.h"
#include "online/ServerData.h"
#include "online/SyncTime.h"

using namespace Purrfold;

namespace {

// The wall clock's fixed start, so that the results don't depend on when the tests run.
constexpr std::int64_t Noon = 1'750'000'000'000;

struct TestService : OnlineService {
    bool echoAnswers = false;
    std::function<bool()> SendEcho() override {
        // The flag is read when the returned function is called and not when the echo is sent, so
        // a test may change it in between.
        return [this] { return echoAnswers; };
    }
};

struct OnlineServiceTest : testing::Test {
    GameContext context;
    Clocks& clocks = Service<Clocks>();
    Stage& stage = Service<Stage>();
    HttpClient& client = Service<HttpClient>();
    LocalBackend& backend = Service<LocalBackend>();
    std::string logged;
    // Declared after the text it writes to, so it is destroyed first and cannot write into a dead
    // string.
    Connection listening =
        Service<LogHub>().Listen([this](const LogLine& line) { logged += line.message + "\n"; });
    TestService service;

    OnlineServiceTest() {
        Service<LogHub>().SetConsole(false);
        clocks.SetWall({Noon});
    }
    void Frames(int count, double seconds = 0.1) {
        for (int i = 0; i < count; ++i)
            stage.Frame({seconds});
    }
    void Start() {
        service.Initialize();
        // Frames of no length let the first answer come in without moving the clock.
        Frames(3, 0);
        // A failed ASSERT leaves this helper but not the test that called it.
        ASSERT_TRUE(service.IsReady());
    }
    std::int64_t Ahead() const {
        return service.ServerTime().unixMilliseconds - clocks.Wall().unixMilliseconds;
    }

    // Plays until the answer is there, or gives up: nothing.
    std::optional<bool> Ask(double frame = 0.1) {
        std::optional<bool> answer;
        // The task and the result are parameters and not captures: a coroutine keeps its
        // parameters, while the captures would die with this temporary lambda at the end of the
        // statement.
        const auto asking = Spawn([](Task<bool> check, std::optional<bool>& result) -> Task<> {
            result = co_await check;
        }(service.CheckInternetConnection(), answer));
        // At most 50 frames, 5 seconds with the usual length, so a lost answer fails the
        // comparison instead of hanging the test.
        for (int i = 0; i < 50 && !answer; ++i)
            Frames(1, frame);
        return answer;
    }
};

TEST_F(OnlineServiceTest, ATimeIsTheServersUntilTheDevicesClockIsSet) {
    Start();
    EXPECT_FALSE(service.HasServerTime()) << "the program's own clock";
    Service<ServerData>().Url = "https://cats.invalid/connect";
    int requests = 0;
    bool isSilent = false;
    const auto server = client.Serve(Service<ServerData>().Url, [&](const HttpRequest&) {
        ++requests;
        return isSilent ? HttpAnswer{.status = 503}
                        : HttpAnswer{.text = std::to_string(clocks.Wall().unixMilliseconds)};
    });
    EXPECT_EQ(Ask(), true);
    EXPECT_TRUE(service.HasServerTime());
    // A long time passing by itself is no reason to distrust the server's time; setting the clock
    // is.
    Frames(1, 1000);
    EXPECT_TRUE(service.HasServerTime());
    // The server is asked by itself, and again after a while if it was silent.
    isSilent = true;
    const int before = requests;
    std::int64_t streamed = 0;
    const auto hearing = service.UnixTimeMillisecondsStream().Subscribe(
        [&](const ServerTime& time) { streamed = time.unixMilliseconds; });
    // The device's clock jumps forty days ahead while the server is silent.
    clocks.SetWall({Noon + 40LL * 86'400'000});
    // The stream must stay within a day of the start, so the jump has not reached those who listen
    // to it.
    Frames(1, 0);
    EXPECT_LT(streamed, Noon + 86'400'000) << "nobody's timer ends before the answer";
    EXPECT_FALSE(service.HasServerTime());
    // Ten seconds bring one request, which fails, and no flood of repeats.
    Frames(100);
    EXPECT_EQ(requests, before + 1);
    EXPECT_FALSE(service.HasServerTime());
    isSilent = false;
    // Another minute is enough for the service to ask again without being told to.
    Frames(600);
    EXPECT_TRUE(service.HasServerTime());
}

TEST_F(OnlineServiceTest, TheDevicesClockHoldsUntilTheServerTellsItsTime) {
    EXPECT_EQ(Ahead(), 0);
    // Asking before Initialize is a mistake of the caller and throws, unlike a failed check, which
    // answers false.
    EXPECT_THROW((void)service.CheckInternetConnection(), std::logic_error);
    backend.clockAheadMilliseconds = 5000;
    std::string heard;
    const auto online =
        service.IsOnlineChangesStream().Subscribe([&](const bool& is) { heard += is ? "on " : "off "; });
    // Both listeners are there before Start, so that the order is heard as well: online first,
    // then ready.
    const auto ready = service.IsReadyChangesStream().Subscribe([&](const bool&) { heard += "ready "; });
    Start();
    EXPECT_EQ(Ahead(), 5000);
    EXPECT_EQ(heard, "on ready ");
}

TEST_F(OnlineServiceTest, HalfTheWayThereAndBackIsAdded) {
    Start();
    std::int64_t told = 0;
    const auto other = client.Serve("https://clock.test", [&](const HttpRequest&) -> HttpAnswer {
        return {.text = std::to_string(told = clocks.Wall().unixMilliseconds)};
    });
    Service<ServerData>().Url = "https://clock.test";
    // The server tells the device's own time, so what it seems ahead is the half trip alone.
    // Halves go to the even number: 1 gives 0.5 and so 0, 3 gives 1.5 and so 2, 5 gives 2.5 and so
    // 2, 7 gives 3.5 and so 4.
    for (const auto& [trip, added] : {std::pair(1, 0), {3, 2}, {5, 2}, {7, 4}}) {
        // The trip is played as a frame of that many milliseconds.
        EXPECT_EQ(Ask(trip / 1000.0), true);
        EXPECT_EQ(Ahead(), added) << trip;
    }
}

TEST_F(OnlineServiceTest, AWrongAnswerKeepsTheClockAndAFailureTellsThatWeAreOffline) {
    backend.clockAheadMilliseconds = 5000;
    Start();
    std::string text = "abc";
    int status = 200;
    const auto other = client.Serve("https://odd.test", [&](const HttpRequest&) -> HttpAnswer {
        return {.status = status, .text = text};
    });
    Service<ServerData>().Url = "https://odd.test";
    // Among these are trailing letters, a minus sign and a number too big for 64 bits. Any answer
    // with status 200 proves the network, so Ask says true while the time itself is thrown away.
    for (const char* wrong : {"abc", "", "12x", "-5", "99999999999999999999"}) {
        text = wrong;
        logged.clear();
        EXPECT_EQ(Ask(), true);
        EXPECT_EQ(logged, "Wrong Server time received. Error code: 200\n") << wrong;
    }
    EXPECT_TRUE(service.IsOnline());
    status = 503;
    EXPECT_EQ(Ask(), false);
    EXPECT_FALSE(service.IsOnline());
    // The 5000 from Start have outlived the wrong texts and the failure.
    EXPECT_EQ(Ahead(), 5000);
}

TEST_F(OnlineServiceTest, ASilentBackendIsGivenUpAndTheNetworkAskedElsewhere) {
    Start();
    // Far longer than the service is ready to wait; it gives up after about 3 seconds, give or
    // take a few frames.
    backend.delay = {60};
    const RealSeconds before = clocks.Real();
    EXPECT_EQ(Ask(), false);
    EXPECT_NEAR((clocks.Real() - before).value, 3, 0.4);
    // With the backend still silent, the echo alone now decides that there is a network.
    service.echoAnswers = true;
    EXPECT_EQ(Ask(), true);
    EXPECT_NE(logged.find("ATTENTION: the backend https://purrfold.invalid/connect is unavailable."),
              std::string::npos);
    EXPECT_TRUE(service.IsOnline()); // as it was
}

TEST_F(OnlineServiceTest, OneRequestServesAllWhoAskAndNoneIsSentWithoutANetwork) {
    Start();
    int requests = 0;
    const auto counting = client.Serve("https://count.test", [&](const HttpRequest&) -> HttpAnswer {
        ++requests;
        return {.text = "1"};
    });
    Service<ServerData>().Url = "https://count.test";
    // Neither call is followed by a frame, so the second finds the first under way and shares its
    // request, as does the return of focus below.
    auto first = service.CheckInternetConnection(), second = service.CheckInternetConnection();
    stage.TellFocus(true);
    Frames(3);
    EXPECT_TRUE(first.Result() && second.Result());
    EXPECT_EQ(requests, 1);
    // Losing focus sends nothing; getting it back sends the second request.
    stage.TellFocus(false);
    Frames(3);
    EXPECT_EQ(requests, 1);
    stage.TellFocus(true);
    Frames(3);
    EXPECT_EQ(requests, 2);
    // Without a network the answer is there at once, with no frame played, and the count stays at
    // 2.
    client.PretendReach(NetworkReach::None);
    EXPECT_FALSE(service.CheckInternetConnection().Result());
    EXPECT_FALSE(service.IsOnline());
    Frames(3);
    EXPECT_EQ(requests, 2);
}

TEST_F(OnlineServiceTest, TimersFireOnceInTheFirstFrameOfTheirMoment) {
    std::string told;
    const auto tell = [&](const char* name) {
        return [&told, name](ServerTime now) {
            told += name + std::to_string(now.unixMilliseconds - Noon) + " ";
        };
    };
    auto late = SyncTime::GetTimerForSeconds(service, 0.25, tell("late"));
    auto past = SyncTime::GetTimerForTimestamp(service, {Noon - 1000}, tell("past"));
    auto cut = SyncTime::GetTimerForSeconds(service, 0.1, tell("cut"));
    // This one throws before "kept" has its turn in the same frame, and "kept" must fire all the
    // same. Release lets both go on without anyone holding their connection.
    SyncTime::GetTimerForSeconds(service, 0.1, [](ServerTime) {
        throw std::runtime_error("stumbled");
    }).Release();
    SyncTime::GetTimerForSeconds(service, 0.1, tell("kept")).Release();
    cut.Disconnect();
    // Even the timer whose moment has passed waits for a frame and doesn't fire inside the call
    // that makes it.
    EXPECT_EQ(told, "");
    Frames(5);
    // Frames end at 100, 200 and 300, so 0.25 seconds is met at 300. The timer that was cut tells
    // nothing, and no name comes twice.
    EXPECT_EQ(told, "past100 kept100 late300 ");
    EXPECT_FALSE(late.IsConnected());
    // Seconds become whole milliseconds with halves going to the even number: 2.5 gives 2 and 3.5
    // gives 4. Frames of one millisecond make the difference visible.
    for (const auto& [seconds, milliseconds] : {std::pair(0.0025, 2), {0.0035, 4}}) {
        const std::int64_t start = service.ServerTime().unixMilliseconds;
        std::int64_t fired = 0;
        const auto timer = SyncTime::GetTimerForSeconds(
            service, seconds, [&](ServerTime now) { fired = now.unixMilliseconds; });
        // Nine frames are more than either timer needs, and they end the loop if one never fires.
        for (int i = 0; i < 9 && !fired; ++i)
            Frames(1, 0.001);
        EXPECT_EQ(fired - start, milliseconds);
    }
}

TEST_F(OnlineServiceTest, AfterDisposalItAnswersNoAndItsStreamsEnd) {
    Start();
    std::string ended;
    const auto online =
        service.IsOnlineChangesStream().Subscribe({[](const bool&) {}, [&] { ended += "online "; }});
    const auto time =
        service.UnixTimeMillisecondsStream().Subscribe({[](const ServerTime&) {}, [&] { ended += "time "; }});
    // Begun before the disposal and still open then: it has to end with false, not hang.
    auto pending = service.CheckInternetConnection();
    service.Dispose();
    // After Dispose a check answers no at once instead of throwing, so late callers need no guard.
    EXPECT_FALSE(service.CheckInternetConnection().Result());
    Frames(2);
    EXPECT_FALSE(pending.Result());
    EXPECT_EQ(ended, "online time ");
}

} // namespace
