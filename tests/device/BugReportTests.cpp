#include "device/support/BugReportWindow.h"

#include "../ui/UiPlay.h"
#include "data/catalogue/GameConfig.h"
#include "device/BindDevice.h"
#include "engine/files/Packing.h"
#include "engine/files/SafeFile.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"
#include "framework/windows/ScreenLocker.h"
#include "ui/windows/ErrorWindow.h"

namespace Purrfold {

namespace {

struct BugReportTest : testing::Test {
    UiPlay play;
    LocalSupport support;

    BugReportTest() {
        dynamic_cast<WindowManager&>(Service<IWindowManager>())
            .Register<BugReportWindow>("Windows/BugReport");
        play.context.Bind<IScreenLockerManager>(std::make_unique<ScreenLockerManager>());
    }
    void Open(const BugReportWindow::Args& args = {}) {
        Service<IWindowManager>().Show<BugReportWindow>(args);
        play.Play(1);
    }
    void Write(const char* field, const std::string& text) {
        play.Need("BugReportWindow/Window/Body/" + std::string(field)).Need<TextField>().SetText(text);
        play.Need("BugReportWindow/Window/Body/" + std::string(field)).Need<TextField>().changed(text);
    }
    void Send() {
        play.Tap("BugReportWindow/Window/Buttons/Send");
        play.Play(0.5);
    }
    std::string Problem() { return play.TextAt("BugReportWindow/Window/Body/Problem"); }
    std::string Received() {
        const auto report = SafeFile(play.folder / "Reports/1.txt").Read();
        return report ? *report : std::string();
    }
};

} // namespace

TEST(BugReportText, AnAddressMayStandAnywhere) {
    const struct {
        const char* text;
        bool isAddress;
    } cases[] = {{"cat@island.example", true},  {"write to a.b@c-d.example, please", true},
                 {"Cat@island.example", true},  {"caT@island.example", false},
                 {"cat@Island.example", false}, {"cat@island", false},
                 {"cat@[10.0.0.1]", true},      {"", false}};
    for (const auto& [text, isAddress] : cases)
        EXPECT_EQ(HasEmailAddress(text), isAddress) << text;
    EXPECT_EQ(MixWithPhrase(MixWithPhrase("a device", "phrase"), "phrase"), "a device");
}

TEST_F(BugReportTest, ArrivesWithWhatThePlayerAttachesAndThenRests) {
    ASSERT_TRUE(SafeFile(play.folder / "Save/player.json").Write("{}"));
    Open({.attachSave = true, .attachScreenshot = true});
    EXPECT_EQ(Problem(), "Check the e-mail address");
    Write("Email", "cat@island.example");
    EXPECT_EQ(Problem(), "Write a few words");
    Send();
    EXPECT_EQ(Received(), "") << "nothing is sent without a message";
    Write("Message", "The sea is too wet");
    play.SavePicture("bug-report");
    Send();
    const std::string report = Received();
    for (const char* part : {"cat@island.example", "The sea is too wet", "name=\"topic\"",
                             "name=\"snapshot\"", "name=\"archive\"", "System device model: "})
        EXPECT_NE(report.find(part), std::string::npos) << part;
    EXPECT_FALSE(std::filesystem::exists(play.folder / "snapshot.jpg"));
    EXPECT_FALSE(std::filesystem::exists(play.folder / "archive.zip"));
    play.SavePicture("bug-report-sent");
    play.Play(4);
    const std::string told = play.TextAt("BugReportWindow/Window/Kept/Text");
    EXPECT_NE(told.find((play.folder / "Reports").string()), std::string::npos)
        << "nobody is thanked for what nobody reads";
    play.Press(Key::Escape);
    play.Play(1);
    EXPECT_FALSE(play.Open("BugReportWindow"));

    Open();
    EXPECT_EQ(play.TextAt("BugReportWindow/Window/Buttons/Send/Text").substr(0, 3), "00:");
    play.Play(60);
    EXPECT_EQ(play.TextAt("BugReportWindow/Window/Buttons/Send/Text"), "Send");
}

TEST_F(BugReportTest, AnAnswerMayFindTheWindowGone) {
    const std::string server = "https://support.example/report/";
    GameConfig::Instance().SupportUrl = server;
    int received = 0;
    const Connection serving = Service<HttpClient>().Serve(server, [&](const HttpRequest&) {
        ++received;
        return HttpAnswer{.delay = RealSeconds{2}};
    });
    const auto write = [&] {
        Open({.message = "Help"});
        Write("Email", "cat@island.example");
        Send();
        EXPECT_TRUE(Service<IScreenLockerManager>().IsLocked());
    };
    write();
    play.Need("BugReportWindow").Destroy();
    play.Play(3);
    EXPECT_FALSE(Service<IScreenLockerManager>().IsLocked()) << "nothing waits for an answer any more";
    write();
    play.Play(2);
    EXPECT_TRUE(play.Need("BugReportWindow/Window/Sent").IsActive());
    play.Play(3);
    EXPECT_FALSE(play.Open("BugReportWindow")) << "a thank you goes by itself";
    EXPECT_EQ(received, 2);
}

TEST_F(BugReportTest, WhatDidNotArriveIsToldAndCanBeSentAgain) {
    support.status = 503;
    Open({.message = "Help"});
    Write("Email", "cat@island.example");
    Send();
    EXPECT_EQ(Problem(), "response code 503");
    play.Play(2);
    EXPECT_FALSE(Service<IScreenLockerManager>().IsLocked());
    play.errors.clear();
    support.status = 200;
    Send();
    EXPECT_NE(Received().find("Help"), std::string::npos);
}

} // namespace Purrfold
