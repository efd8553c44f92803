// A report on its whole way: from the player's device, over TLS, into the server's folder.
#include "../engine/files/TestFolder.h"
#include "cloud/standin/StandInServers.h"
#include "device/support/BugReport.h"
#include "engine/files/SafeFile.h"
#include "engine/net/LoopbackServer.h"
#include "engine/scene/Stage.h"
#include "online/ServerData.h"

#include <cstdlib>

namespace Purrfold {

TEST(Support, ReceivesAReportWhole) {
    GameContext context;
    const TestFolder device, desk;
    const LoopbackIdentity identity = LoopbackIdentity::Make();
    // The certificate has to lie in a file because the environment variable set next carries a
    // path, not the certificate's text.
    ASSERT_TRUE(SafeFile(desk / "certificate.pem").Write(identity.certificate));
    ::setenv("PURRFOLD_CERTIFICATE", (desk / "certificate.pem").c_str(), 1);
    StandInServers servers(desk.path);
    // Declared after `servers`, and therefore destroyed before it, since the handler keeps a
    // reference to it.
    const LoopbackServer server([&](const HttpRequest& request) { return servers.Answer(request); }, 0,
                                &identity);
    // Runs frames by hand until the report is sent, for at most 2000 rounds of 5 ms, about ten
    // seconds. A sending that never ends counts as a failure, and its result is not touched.
    const auto send = [](BugReport report) {
        auto sending = SendBugReport(std::move(report));
        for (int i = 0; i < 2000 && !sending.IsFinished(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            Service<Stage>().Frame({0.005});
        }
        return sending.IsFinished() && sending.Result();
    };
    Service<ServerData>().UseHost(server.Url());
    // The length is given because the bytes hold a zero, at which a plain C string would end. The
    // 9 also takes in the literal's closing zero, so a lost last byte would be noticed.
    const std::string picture("\xff\xd8\0\r\n--x", 9), save(300'000, 's');
    EXPECT_TRUE(send({"mia@island.example", "Привет!\nThe sea is wet", 2, picture, save}));
    const auto received = servers.Received("reports");
    ASSERT_EQ(received.size(), 1u);
    EXPECT_NE(received[0].find("Привет!"), std::string::npos);
    const std::filesystem::path kept = std::filesystem::directory_iterator(desk / "reports")->path();
    EXPECT_EQ(*SafeFile(kept / "picture.jpg").Read(), picture);
    EXPECT_EQ(*SafeFile(kept / "save.zip").Read(), save);

    servers.Fail("/report", 204); // only 200 says that it arrived
    EXPECT_FALSE(send({"mia@island.example", "Again"}));
    ::unsetenv("PURRFOLD_CERTIFICATE");
}

} // namespace Purrfold
