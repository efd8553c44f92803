/*
 * Drives the login through a simulated game, in which answers typed in advance, failing servers
 * and counted frames stand in for the player, the network and time. Each test starts a login task,
 * lets `Await` run it to its end and then reads the login's state, the reasons shown to the player
 * and the log. A second `SocialLogin` made beside the first shows what is kept between runs. The
 * last test replaces the network by one that throws.
 */
#include "cloud/CloudPlay.h"
#include "engine/files/Preferences.h"

using namespace Purrfold;

namespace {

TEST(SocialLoginTest, TheLoginOutlivesTheRunAndItsLossIsNoticed) {
    CloudPlay play;
    EXPECT_FALSE(play.login->IsLoggedIn());
    EXPECT_FALSE(play.login->IsDisconnected());
    // Collects each change as a word, so that one comparison at the end proves both the order of
    // events and that repeated calls add none.
    std::string heard;
    const auto listening =
        play.login->loggedInChanged.Connect([&](bool is) { heard += is ? "in " : "out "; });
    ASSERT_TRUE(play.LogIn());
    const AccessToken first = *play.login->Token();
    EXPECT_TRUE(play.Await(play.login->LogIn())); // at once
    EXPECT_EQ(heard, "in ");

    // Stands for the next start of the game: it shares nothing with `play.login` in memory, so the
    // user it finds must come from what the first login stored.
    SocialLogin next(std::make_unique<AccountNetwork>(nullptr));
    next.Initialize();
    play.Frames(2);
    ASSERT_TRUE(next.IsLoggedIn());
    EXPECT_EQ(next.Token()->userId, first.userId);

    play.servers.ExpireTokens();
    ASSERT_TRUE(play.Await(play.login->Renew()));
    EXPECT_EQ(play.login->Token()->userId, first.userId);
    EXPECT_NE(play.login->Token()->text, first.text);

    // A refused renewal counts as a lost login, which is reported as "out " and marked as
    // disconnected. A new login clears the mark.
    play.servers.Fail("/accounts", 401);
    EXPECT_FALSE(play.Await(play.login->Renew()));
    EXPECT_TRUE(play.login->IsDisconnected());
    play.servers.Mend();
    play.typed = {{"mia", "tuna"}};
    ASSERT_TRUE(play.Await(play.login->LogIn()));
    EXPECT_FALSE(play.login->IsDisconnected());
    play.login->LogOut();
    // The second call finds nobody logged in and must add no further "out " to `heard`.
    play.login->LogOut();
    EXPECT_FALSE(play.login->IsDisconnected());
    EXPECT_EQ(heard, "in out in out ");
    for (const char* secret : {first.text.c_str(), "tuna"})
        EXPECT_EQ(play.log.find(secret), std::string::npos);
}

TEST(SocialLoginTest, AWrongPasswordAsksAgainAndNothingIsOfferedWithoutServers) {
    CloudPlay play;
    ASSERT_TRUE(play.LogIn());
    play.login->LogOut();
    // The first pair is refused and the second accepted, so the player is asked twice: first with
    // an empty reason, then with the reason of the refusal.
    play.typed = {{"mia", "milk"}, {"mia", "tuna"}};
    play.reasons.clear();
    EXPECT_TRUE(play.Await(play.login->LogIn()));
    EXPECT_EQ(play.reasons, (std::vector<std::string>{"", "wrong_password"}));
    play.login->LogOut();
    play.servers.Fail("/accounts", 0);
    play.typed = {{"mia", "tuna"}};
    play.reasons.clear();
    EXPECT_FALSE(play.Await(play.login->LogIn())); // told that nobody answers, he gives up
    EXPECT_EQ(play.reasons, (std::vector<std::string>{"", "no_connection"}));

    // Counted before the address is cleared; the equal count at the end shows that a login without
    // an address sends no request at all.
    const int requests = play.servers.CountRequests("/");
    Service<ServerData>().AccountsUrl.clear();
    SocialLogin none(std::make_unique<AccountNetwork>(nullptr));
    none.Initialize();
    play.Frames(2);
    EXPECT_TRUE(none.IsReady());
    EXPECT_FALSE(none.IsOffered() || play.Await(none.LogIn()));
    EXPECT_EQ(play.servers.CountRequests("/"), requests);
}

TEST(SocialLoginTest, ANetworkThatFailsHoldsUpNoStart) {
    struct BrokenNetwork final : SocialNetwork {
        bool IsOffered() const override { return true; }
        bool IsInitialized() const override { return false; }
        Task<> Initialize() override { return Fail(); }
        void LogEvent(std::string) override {}
        std::optional<AccessToken> Token() const override { return std::nullopt; }
        // Not a coroutine, so it throws at the call itself, before there is a task to await.
        // `Fail` throws a frame later from inside its task, and `SocialLogin` has to survive both
        // ways.
        Task<Answer> LogIn() override { throw std::runtime_error("no network"); }
        Task<Answer> Renew() override { co_return Answer{}; }
        void LogOut() override {}
        static Task<> Fail() {
            co_await NextFrame();
            throw std::runtime_error("no network");
        }
    };
    CloudPlay play;
    SocialLogin login(std::make_unique<BrokenNetwork>());
    login.Initialize();
    play.Frames(3);
    EXPECT_TRUE(login.IsReady());
    EXPECT_FALSE(play.Await(login.LogIn()));
    EXPECT_NE(play.log.find("no network"), std::string::npos);
}

} // namespace
