/*
 * Checks the HTTP client against handlers that run behind a real loopback socket or inside the
 * program, and against a TLS server started from the shell. Ask sends a request and passes the
 * call to Finish, which plays stage frames while a coroutine waits for the response. Tests that
 * take a parameter run once for each way of serving; those that depend on exact bytes on the wire
 * build their own LoopbackServer. Requests that must be refused are checked with IsDone right
 * after Send, before a frame is played.
 */
#include "engine/files/Packing.h"
#include "engine/net/Echo.h"
#include "engine/net/HttpClient.h"
#include "engine/net/LoopbackServer.h"
#include "engine/scene/Stage.h"

#include <arpa/inet.h>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <sys/socket.h>
#include <unistd.h>

using namespace Purrfold;

namespace {

struct HttpTest : testing::Test {
    GameContext context;
    HttpClient& client = Service<HttpClient>();

    HttpTest() { Service<LogHub>().SetConsole(false); }
    // The call is held by value in the coroutine, while the response is written through a
    // reference, so the caller has to keep it alive until this ends.
    static Task<> Fetch(HttpCall call, HttpResponse& response) { response = co_await call; }
    // Plays frames until the answer is there.
    static HttpResponse Finish(const HttpCall& call) {
        // Declared before the coroutine's connection and therefore destroyed after it. If no
        // answer comes, it is returned as it was made.
        HttpResponse response;
        const auto fetching = Spawn(Fetch(call, response));
        // The coroutine stays connected until it has its answer. 2000 frames with 5 ms of sleep
        // give up after about 10 s, and the sleep leaves time for a server's thread to work.
        for (int frame = 0; fetching.IsConnected() && frame < 2000; ++frame) {
            Service<Stage>().Frame({0.005});
            ::usleep(5000);
        }
        EXPECT_FALSE(fetching.IsConnected()) << "no answer";
        return response;
    }
    HttpResponse Ask(HttpRequest request) { return Finish(client.Send(std::move(request))); }
};

// The same server over a real connection and inside the program: callers see no difference.
struct HttpServerTest : HttpTest, testing::WithParamInterface<bool> {
    // One of these two is filled, depending on the parameter, and is kept for the length of the
    // test.
    Connection inside;
    std::unique_ptr<LoopbackServer> loopback;
    // Returns the base address for either way of serving. Both end in /api, so a test can append
    // its path without knowing which one is in use.
    std::string Serve(HttpServer server) {
        if (GetParam()) {
            inside = client.Serve("https://backend.test/api", std::move(server));
            return "https://backend.test/api";
        }
        loopback = std::make_unique<LoopbackServer>(std::move(server));
        return loopback->Url("/api");
    }
};
INSTANTIATE_TEST_SUITE_P(Http, HttpServerTest, testing::Bool(),
                         [](const auto& about) { return about.param ? "Inside" : "Loopback"; });

TEST_P(HttpServerTest, CarriesMethodHeadersAndBodyBothWays) {
    // The address may reach the handler with or without its host, so it is cut from /api on to
    // give the same text both ways.
    const std::string url = Serve([](const HttpRequest& request) -> HttpAnswer {
        return {.text = request.method + " " + request.url.substr(request.url.find("/api")) + " " +
                        HttpResponse::FindHeader(request.headers, "authorization") + " " + request.body,
                .headers = {{"Version", "17"}}};
    });
    const auto answer =
        Ask(HttpRequest::PostForm(url + "/write", {{"data", "a&b=ж"}}).With("Authorization", "Bearer x"));
    EXPECT_EQ(answer.outcome, HttpOutcome::Success) << answer.error;
    // The form encodes what would be read as its own separators: & becomes %26 and = becomes %3D,
    // while ж becomes its two UTF-8 bytes, D0 and B6.
    EXPECT_EQ(answer.text, "POST /api/write Bearer x data=a%26b%3D%D0%B6");
    // Asked for in lower case although the handler wrote Version: header names match whatever
    // their case.
    EXPECT_EQ(answer.Header("version"), "17");
    // Without an Authorization header and a body, the last two pieces are empty, which leaves the
    // two spaces at the end.
    EXPECT_EQ(Ask(HttpRequest::Get(url + "?q=1")).text, "GET /api?q=1  ");
}

TEST_P(HttpServerTest, TellsHowARequestEnded) {
    const std::string url = Serve([](const HttpRequest& request) -> HttpAnswer {
        if (request.url.ends_with("/missing")) return {.status = 404, .text = "no cat"};
        if (request.url.ends_with("/slow")) return {.delay = {0.5}};
        // Status 0 stands for a server that hangs up without an answer.
        if (request.url.ends_with("/silent")) return {.status = 0};
        return {.status = 204};
    });
    EXPECT_EQ(Ask(HttpRequest::Get(url)).outcome, HttpOutcome::Success);
    const auto missing = Ask(HttpRequest::Get(url + "/missing"));
    // A 404 is a complete answer, so status and text must arrive along with the error.
    EXPECT_EQ(missing.outcome, HttpOutcome::ProtocolError);
    EXPECT_EQ(missing.status, 404);
    EXPECT_EQ(missing.text, "no cat");
    EXPECT_NE(missing.error.find("404"), std::string::npos);
    auto slow = HttpRequest::Get(url + "/slow");
    // Well below the handler's 0.5 s, so the limit ends the request before the answer is due.
    slow.timeLimit = {0.1};
    EXPECT_EQ(Ask(slow).outcome, HttpOutcome::ConnectionError);
    EXPECT_EQ(Ask(HttpRequest::Get(url + "/silent")).outcome, HttpOutcome::ConnectionError);

    // The same address succeeded at the top of this test, so the failure below comes from the
    // pretended lack of a network.
    client.PretendReach(NetworkReach::None);
    EXPECT_EQ(Ask(HttpRequest::Get(url)).outcome, HttpOutcome::ConnectionError);
}

TEST_P(HttpServerTest, AnAbortedRequestEndsAtOnceAsAConnectionError) {
    // The delay keeps the answer from arriving before the abort.
    const std::string url = Serve([](const HttpRequest&) -> HttpAnswer { return {.delay = {0.2}}; });
    const HttpCall call = client.Send(HttpRequest::Get(url));
    EXPECT_FALSE(call.IsDone());
    call.Abort();
    EXPECT_TRUE(call.IsDone());
    // Waiting for a call that is already done must still deliver its result.
    EXPECT_EQ(Finish(call).outcome, HttpOutcome::ConnectionError);
}

TEST_F(HttpTest, AnAnswerThatBreaksOffOrCannotBeDecodedIsADataError) {
    const LoopbackServer server([](const HttpRequest& request) -> HttpAnswer {
        // Promises 8 bytes and sends 4. The server keeps a Content-Length that the handler sets,
        // so the client sees the connection close halfway through the body.
        if (request.url == "/short") return {.text = "half", .headers = {{"Content-Length", "8"}}};
        // Only /packed is really compressed; /garbled sends plain text under the same gzip header.
        const bool sound = request.url == "/packed";
        return {.text = sound ? Gzip("meow") : "meow", .headers = {{"Content-Encoding", "gzip"}}};
    });
    EXPECT_EQ(Ask(HttpRequest::Get(server.Url("/short"))).outcome, HttpOutcome::DataProcessingError);
    EXPECT_EQ(Ask(HttpRequest::Get(server.Url("/garbled"))).outcome, HttpOutcome::DataProcessingError);
    EXPECT_EQ(Ask(HttpRequest::Get(server.Url("/packed"))).text, "meow");
}

TEST_F(HttpTest, AFormWithFilesIsMultipart) {
    const auto request = HttpRequest::PostParts(
        "http://a/", {{"message", "two\r\nlines"}, {"log", "x", "a\".txt", "text/plain"}});
    const std::string type = HttpResponse::FindHeader(request.headers, "Content-Type");
    // The boundary is chosen by PostParts, so it is read back from the header, 9 characters past
    // the start of "boundary=". Each part opens with -- and the boundary, and the last line adds
    // another --.
    const std::string line = "--" + type.substr(type.find("boundary=") + 9);
    EXPECT_EQ(request.body,
              line + "\r\nContent-Disposition: form-data; name=\"message\"\r\n\r\ntwo\r\nlines\r\n" + line +
                  "\r\nContent-Disposition: form-data; name=\"log\"; filename=\"a%22.txt\"\r\n"
                  "Content-Type: text/plain\r\n\r\nx\r\n" +
                  line + "--\r\n");
}

TEST_F(HttpTest, WhatMakesNoSenseIsNotSent) {
    for (const char* url : {"", "https://", "file:///etc/passwd", "meow"})
        EXPECT_TRUE(client.Send(HttpRequest::Get(url)).IsDone()) << url;
    // Plain http to this machine is allowed, so the header alone is the reason to refuse: its line
    // break would turn the rest of the value into a second header, B.
    EXPECT_TRUE(client.Send(HttpRequest::Get("http://127.0.0.1:9").With("X", "a\r\nB: c")).IsDone());
}

TEST_F(HttpTest, NothingGoesOverTheNetworkInTheClear) {
    const std::pair<const char*, bool> cases[] = {{"https://cats.example/x", true},
                                                  {"http://cats.example", false},
                                                  {"http://localhost:8080/x", true},
                                                  {"http://127.0.0.1", true},
                                                  {"http://[::1]:80/", true},
                                                  {"http://127.0.0.1:80@cats.example/", false},
                                                  {"http://localhost.cats.example", false},
                                                  {"ftp://localhost", false},
                                                  {"", false}};
    for (const auto& [url, isSafe] : cases)
        EXPECT_EQ(IsSafeFromOthers(url), isSafe) << url;
    // Send has to apply the same rule by itself, so the call is done without a frame being played.
    const HttpCall call = client.Send(HttpRequest::Post("http://cats.example/login", "tuna", "text/plain"));
    EXPECT_TRUE(call.IsDone());
}

TEST_F(HttpTest, ARequestThatMakesNoSenseEndsNoServer) {
    const LoopbackServer server([](const HttpRequest& request) -> HttpAnswer {
        if (request.url == "/throws") throw std::runtime_error("oh");
        return {.text = request.body};
    });
    const int port = std::stoi(server.Url().substr(server.Url().rfind(':') + 1));
    for (const char* request :
         {"POST / HTTP/1.1\r\nContent-Length: abc\r\n\r\n", "POST / HTTP/1.1\r\nContent-Length: -1\r\n\r\n",
          "POST / HTTP/1.1\r\nContent-Length: 99999999999999999999\r\n\r\n", "\r\n\r\n", "GET\r\n\r\n",
          "GET / HTTP/1.1\r\nno colon\r\n\r\n", " HTTP/1.1\r\n\r\n", "GET /throws HTTP/1.1\r\n\r\n"}) {
        // A bare socket is used because these bytes have to go out exactly as written, which a
        // client that builds its own requests would not do.
        const int visitor = ::socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        address.sin_port = htons(std::uint16_t(port));
        ASSERT_EQ(::connect(visitor, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
        ::send(visitor, request, std::strlen(request), MSG_NOSIGNAL);
        // Twelve bytes hold exactly "HTTP/1.1 400". MSG_WAITALL keeps recv from returning with
        // fewer unless the connection ends or fails.
        char answer[12] = {};
        ::recv(visitor, answer, sizeof answer, MSG_WAITALL);
        ::close(visitor);
        const std::string status(answer, sizeof answer);
        EXPECT_TRUE(status == "HTTP/1.1 400" || status == "HTTP/1.1 500") << request << status;
    }
    EXPECT_EQ(Ask(HttpRequest::Post(server.Url("/"), "meow", "text/plain")).text, "meow");
}

TEST_F(HttpTest, ADateIsReadAsServersWriteIt) {
    // 2026 begins at 1,767,225,600; the 293 days to 21 October add 25,315,200 and 07:28 adds
    // 26,880.
    EXPECT_EQ(ReadHttpDate("Wed, 21 Oct 2026 07:28:00 GMT"), 1'792'567'680);
    EXPECT_EQ(ReadHttpDate("meow"), std::nullopt);
    EXPECT_EQ(ReadHttpDate(""), std::nullopt);
}

TEST_F(HttpTest, ACertificateThatNobodyVouchesForEndsTheRequest) {
    const std::string folder =
        std::filesystem::temp_directory_path() / ("purrfold-tls-" + std::to_string(::getpid()));
    // Gives a port from 20000 to 39999 that differs between most processes running at once:
    // process 45678 takes 25678.
    const int port = 20000 + ::getpid() % 20000;
    const std::string at = "127.0.0.1:" + std::to_string(port);
    const std::string start =
        "mkdir -p " + folder + " && cd " + folder +
        " && openssl req -x509 -newkey rsa:2048 -nodes -keyout k -out c -days 2 -subj /CN=localhost"
        " -addext subjectAltName=IP:127.0.0.1 2>/dev/null && (openssl s_server -www -accept " +
        at +
        " -key k -cert c >log 2>&1 & echo $! >pid) && for i in $(seq 50); do grep -q ACCEPT log && exit 0; "
        "sleep 0.1; done; exit 1";
    ASSERT_EQ(std::system(start.c_str()), 0);
    const auto answer = Ask(HttpRequest::Get("https://" + at + "/"));
    // The process number lies in the folder, so the server is stopped before the folder is
    // removed.
    EXPECT_EQ(std::system(("kill $(cat " + folder + "/pid)").c_str()), 0);
    std::filesystem::remove_all(folder);
    EXPECT_EQ(answer.outcome, HttpOutcome::ConnectionError);
    // A server that was never reached would be a ConnectionError too; the word in the message
    // tells the two apart.
    EXPECT_NE(answer.error.find("certificate"), std::string::npos) << answer.error;
}

TEST(EchoTest, IsAnsweredByThisMachineWhereTheSystemAllowsIt) {
    EXPECT_FALSE(Echo("").IsAnswered());
    EXPECT_FALSE(Echo("no address").IsAnswered());
    Echo echo("127.0.0.1");
    // Waits up to about 100 ms. Without an answer the test is skipped and not failed, since a
    // system may forbid echo requests to ordinary users.
    for (int i = 0; i < 50 && !echo.IsAnswered(); ++i)
        ::usleep(2000);
    if (!echo.IsAnswered()) GTEST_SKIP() << "unprivileged echo requests are switched off here";
}

} // namespace
