/*
 * Plays the bug report window as a user would and checks what reaches the support folder or a
 * server that the test puts up for itself. The fixture opens the window, fills its fields and
 * presses Send; Received then reads a file of the latest report back. Time is moved on with Play,
 * so the seconds given there decide which delay, lock or countdown has run out.
 */
#include "device/support/BugReportWindow.h"

#include "../ui/UiPlay.h"
#include "data/catalogue/GameConfig.h"
#include "device/support/SupportDesk.h"
#include "engine/device/Device.h"
#include "engine/files/Packing.h"
#include "engine/files/SafeFile.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"
#include "framework/windows/ScreenLocker.h"
#include "online/ServerData.h"
#include "ui/windows/ErrorWindow.h"

namespace Purrfold {

namespace {

struct BugReportTest : testing::Test {
    UiPlay play;
    LocalSupport& support = Service<LocalSupport>();

    BugReportTest() {
        dynamic_cast<WindowManager&>(Service<IWindowManager>())
            .Register<BugReportWindow>("Windows/BugReport");
        play.context.Bind<IScreenLockerManager>(std::make_unique<ScreenLockerManager>());
    }
    void Open(const BugReportWindow::Args& args = {}) {
        Service<IWindowManager>().Show<BugReportWindow>(args);
        play.Play(1);
    }
    // Sets the text and then gives the field's changed signal by hand, so that whoever listens to
    // the field hears of the new text too.
    void Write(const char* field, const std::string& text) {
        play.Need("BugReportWindow/Window/Body/" + std::string(field)).Need<TextField>().SetText(text);
        play.Need("BugReportWindow/Window/Body/" + std::string(field)).Need<TextField>().changed(text);
    }
    void Send() {
        play.Tap("BugReportWindow/Window/Buttons/Send");
        play.Play(0.5);
    }
    std::string Problem() { return play.TextAt("BugReportWindow/Window/Body/Problem"); }
    // What anybody finds in the folder that the player is told.
    std::string Received(const char* file = "message.txt") {
        // A file that cannot be read gives empty text, which the tests take as the sign that
        // nothing was sent.
        const auto content = SafeFile(support.Latest() / file).Read();
        return content ? *content : std::string();
    }
    void SaveGame(const std::string& json) {
        ASSERT_TRUE(SafeFile(play.folder / "Save/player.json").Write(json));
    }
};

} // namespace

TEST(BugReportText, AnAddressMayStandAnywhere) {
    const struct {
        std::string text;
        bool isAddress;
    } cases[] = {{"cat@island.example", true},
                 {"write to a.b@c-d.example, please", true},
                 {"Cat@island.example", true},
                 {"caT@island.example", true},
                 {"Cat@Island.Example", true},
                 {"cat@island", false},
                 {"cat@-island.example", false},
                 {"cat.@island.example", false},
                 {"@island.example", false},
                 {"cat@[10.0.0.1]", true},
                 {"cat@[10.0.0.256]", false},
                 {"cat@[10.0.0", false},
                 {"\"the cat\"@island.example", true},
                 {"", false},
                 {std::string(1 << 20, 'a') + "@" + std::string(1 << 20, '-'), false}};
    for (const auto& [text, isAddress] : cases)
        EXPECT_EQ(HasEmailAddress(text), isAddress) << text.substr(0, 60);
}

TEST_F(BugReportTest, ArrivesWithWhatThePlayerAttachesAndThenRests) {
    // This JSON ends in the middle of a string, has a space before one colon and an escaped quote
    // inside a token. In the packed copy both tokens lose their values: the first becomes an empty
    // string, and the one cut short keeps just its opening quote. The object under Secret stays as
    // it is, since its name is no token's.
    SaveGame(R"({"Name":"Mia","AccessToken" : "ab\"c","Coins":7,"Secret":{"x":1},"old_token":"cut o)");
    Open({.attachSave = true, .attachScreenshot = true});
    EXPECT_EQ(Problem(), "") << "nothing is wrong yet";
    Write("Email", "cat@");
    EXPECT_EQ(Problem(), "Check the e-mail address");
    Write("Email", "cat@island.example");
    EXPECT_EQ(Problem(), "Write a few words");
    Send();
    EXPECT_EQ(Received(), "") << "nothing is sent without a message";
    Write("Message", "The sea is too wet");
    play.SavePicture("bug-report");
    Send();
    const std::string report = Received();
    for (const char* part : {"cat@island.example", "The sea is too wet", "System device model: "})
        EXPECT_NE(report.find(part), std::string::npos) << part;
    // A JPEG begins with the bytes ff d8.
    EXPECT_EQ(Received("picture.jpg").substr(0, 2), "\xff\xd8");
    const auto files = Unzip(Received("save.zip"));
    ASSERT_TRUE(files && files->size() == 1);
    EXPECT_EQ((*files)[0],
              (PackedFile{"player.json",
                          R"({"Name":"Mia","AccessToken" : "","Coins":7,"Secret":{"x":1},"old_token":")"}));
    // No snapshot.jpg may be left in the game's folder once the report is out.
    EXPECT_FALSE(std::filesystem::exists(play.folder / "snapshot.jpg"));
    play.SavePicture("bug-report-sent");
    play.Play(4);
    const std::string told = play.TextAt("BugReportWindow/Window/Kept/Text");
    EXPECT_NE(told.find(support.Latest().string()), std::string::npos)
        << "nobody is thanked for what nobody reads";
    play.Press(Key::Escape);
    play.Play(1);
    EXPECT_FALSE(play.Open("BugReportWindow"));

    // A window opened again soon after a report shows a countdown on its Send button, so the time
    // of the last report outlives the window. After 60 more seconds the button has its usual text
    // back.
    Open();
    EXPECT_EQ(play.TextAt("BugReportWindow/Window/Buttons/Send/Text").substr(0, 3), "00:");
    play.Play(60);
    EXPECT_EQ(play.TextAt("BugReportWindow/Window/Buttons/Send/Text"), "Send");
}

TEST_F(BugReportTest, WithoutASaveThePlayerIsAskedWhetherTheMessageGoesAlone) {
    // No save has been written here, so Send brings up a question instead of a report. After No
    // the form can still be sent, and the question comes again; Yes lets the message go without
    // save.zip.
    Open({.message = "Help", .attachSave = true});
    Write("Email", "cat@island.example");
    Send();
    play.SavePicture("bug-report-without");
    play.errors.clear();
    play.Tap("MessageWindow/Window/Buttons/No");
    play.Play(1);
    EXPECT_EQ(Received(), "") << "he said no";
    Send();
    play.errors.clear();
    play.Tap("MessageWindow/Window/Buttons/Yes");
    play.Play(1);
    EXPECT_NE(Received().find("Help"), std::string::npos);
    EXPECT_EQ(Received("save.zip"), "");
}

TEST_F(BugReportTest, AnAnswerMayFindTheWindowGone) {
    const std::string server = "https://support.example/report/";
    GameConfig::Instance().SupportUrl = server;
    int received = 0;
    // The connection is declared after the counter and so ends before it, because the handler
    // holds the counter by reference. The answer takes two seconds while Send plays half a second,
    // so write still finds the screen locked.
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
    // The window goes while its request is under way. The next three seconds take in the late
    // answer, which must do without the window and still release the lock.
    play.Need("BugReportWindow").Destroy();
    play.Play(3);
    EXPECT_FALSE(Service<IScreenLockerManager>().IsLocked()) << "nothing waits for an answer any more";
    write();
    // Half a second has passed in Send, so after two more the answer is there and the thanks are
    // shown. Three seconds later the window has closed itself.
    play.Play(2);
    EXPECT_TRUE(play.Need("BugReportWindow/Window/Sent").IsActive());
    play.Play(3);
    EXPECT_FALSE(play.Open("BugReportWindow")) << "a thank you goes by itself";
    EXPECT_EQ(received, 2);
}

TEST_F(BugReportTest, ThePasswordIsMadeWithThePhraseWhereThereIsOne) {
    std::string login, password, log;
    const auto listening = Service<LogHub>().Listen([&](const LogLine& line) { log += line.message; });
    Service<ServerData>().SupportUrl = "https://support.test:8443/report/";
    // The server is registered with scheme, host and port alone and still gets the request for the
    // longer path.
    const auto serving =
        Service<HttpClient>().Serve("https://support.test:8443", [&](const HttpRequest& got) {
            login = HttpResponse::FindHeader(got.headers, "Login");
            password = HttpResponse::FindHeader(got.headers, "Password");
            return HttpAnswer{};
        });
    const auto send = [&] {
        auto sending = SendBugReport({"cat@island.example", "Help"});
        play.Play(0.5);
        EXPECT_TRUE(sending.IsFinished() && sending.Result());
        return password;
    };
    // Without a phrase the password is a random text of 32 characters that stays the same from one
    // report to the next.
    const std::string random = send();
    EXPECT_EQ(random.size(), 32u);
    EXPECT_EQ(send(), random);

    // The phrase has 20 letters and begins again when the id is longer: id character 20 is
    // combined with phrase letter 0.
    const std::string phrase = "whiskersandwetnosesz", id = Service<Device>().Info().id;
    GameConfig::Instance().CodingPhrase = phrase;
    const std::string letters = "0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
    // The decoded password is the id XORed with the phrase, followed by two to nine letters or
    // digits. XOR can give bytes that do not belong in a header, so the password travels
    // percent-encoded.
    const std::string plain = UrlDecode(send());
    EXPECT_EQ(login, id);
    EXPECT_EQ(password.find_first_not_of(letters + "%-._~"), password.npos);
    ASSERT_GE(plain.size(), id.size() + 2);
    EXPECT_LE(plain.size(), id.size() + 9);
    for (std::size_t i = 0; i < id.size(); ++i)
        EXPECT_EQ(plain[i] ^ phrase[i % phrase.size()], id[i]) << i;
    EXPECT_EQ(plain.find_first_not_of(letters, id.size()), plain.npos);
    for (const std::string& secret : {phrase, password, plain})
        EXPECT_EQ(log.find(secret), log.npos);
}

TEST_F(BugReportTest, WhatDidNotArriveIsToldAndCanBeSentAgain) {
    // After a failure the window keeps its text, the lock is released and no countdown holds the
    // button, so the second Send succeeds with nothing written again.
    support.status = 503;
    Open({.message = "Help"});
    Write("Email", "cat@island.example");
    Send();
    EXPECT_EQ(Problem(), "Your message did not arrive (response code 503). Please try again.");
    play.Play(2);
    EXPECT_FALSE(Service<IScreenLockerManager>().IsLocked());
    play.errors.clear();
    support.status = 200;
    Send();
    EXPECT_NE(Received().find("Help"), std::string::npos);
}

} // namespace Purrfold
