/*
 * Checks loading from end to end: how progress is turned into a figure, how content is fetched and
 * checked against a list of digests, and how the loader talks to the player meanwhile. A loopback
 * server plays the remote side, and its answers are what each content case varies. The list is
 * fetched first, files are compared with it, and what was downloaded is then used as a source of
 * resources. Waiting is done by playing frames with short real pauses, as requests need real time
 * while windows need game time.
 */
#include "../engine/files/TestFolder.h"
#include "app/LoadingScreen.h"
#include "app/ProgressManager.h"
#include "app/RoadGame.h"
#include "app/content/ContentLoader.h"
#include "engine/device/Device.h"
#include "engine/files/Digests.h"
#include "engine/files/Preferences.h"
#include "engine/files/Resources.h"
#include "engine/files/SafeFile.h"
#include "engine/net/LoopbackServer.h"
#include "engine/testing/PlayTest.h"
#include "engine/ui/Button.h"

namespace Purrfold {
namespace {

// Progress up to the first 1 is mapped to 0-50%, so 0.25 gives 12.5, shown as 12%. A fall after
// that 1 begins the second half: 0.99 gives 50 + 49.5 = 99.5, shown as 100%. There is no third
// half, so the last 0.5 gives 75%, though a second 1 came before it.
TEST(LoadPercentTest, TheFirstRunFillsTheFirstHalf) {
    LoadPercent percent;
    std::string seen;
    for (const float progress : {0.f, 0.25f, 0.5f, 1.f, 0.99f, 1.f, 0.5f})
        seen += percent.Show(progress) + " ";
    EXPECT_EQ(seen, "0% 12% 25% 50% 100% 100% 75% ");
}

// Progress is the weighted sum over all weights, here 100 + 1 + 1 = 102. The scene at 0.45 gives
// 45 / 102 = 0.441. Adding first twice must count once, as 45 / 103 = 0.437 would miss the
// tolerance. With the scene and first done it is 101 / 102 = 0.990, and exactly 1 only when second
// is done too.
TEST(ProgressManagerTest, SumsUpWhatIsOpenAndIsWholeWhenAllIsOver) {
    ProgressManager manager;
    const auto scene = std::make_shared<ReportedProgress>(100);
    const auto first = std::make_shared<ReportedProgress>(1), second = std::make_shared<ReportedProgress>(1);
    for (const auto& load : {scene, first, second, first})
        manager.AddProgressive(load);
    scene->Set(0.45f);
    EXPECT_NEAR(manager.Progress().Value(), 0.441f, 0.001f);
    scene->Set(1);
    first->Set(1);
    EXPECT_NEAR(manager.Progress().Value(), 0.990f, 0.001f);
    second->Set(1);
    EXPECT_EQ(manager.Progress().Value(), 1);
    manager.AddProgressive(scene); // over already
    manager.Reset();
    // After Reset the finished scene no longer counts, and an empty manager reads 0 and not 1.
    EXPECT_EQ(manager.Progress().Value(), 0);
}

// A server with one file, whose list may lie about it.
struct ContentTest : testing::Test {
    PlayTest play;
    TestFolder folder;
    std::string list;
    // The handler reads list at each request, so a test sets it before it calls FindMissing.
    // Members are built in the order they stand, and delivery needs both the server's address and
    // the folder.
    LoopbackServer server{[this](const HttpRequest& request) -> HttpAnswer {
        if (request.url == "/content.json") return {.text = list};
        if (request.url == "/Data/new.csv") return {.text = "name\ncat\n"};
        return {.status = 404};
    }};
    ContentDelivery delivery{server.Url(), folder.path / "Content"};

    // The size is fixed at 9, the length of "name\ncat\n" that the server sends, so only the path
    // and the digest differ between tests.
    static std::string ListOf(const std::string& path, const std::string& digest) {
        return R"({"files":[{"path":")" + path + R"(","size":9,"sha256":")" + digest + "\"}]}";
    }
    // Plays up to 2000 frames, with a pause of 1 ms after each so that the server gets time to
    // answer.
    template <class T> T Await(Task<T> task) {
        for (int i = 0; i < 2000 && !task.IsFinished(); ++i) {
            play.Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return task.Result();
    }
};

TEST_F(ContentTest, WhatIsMissingIsFetchedOnceAndKept) {
    list = ListOf("Data/new.csv", Sha256("name\ncat\n"));
    std::filesystem::create_directories(folder.path / "Content/Data");
    (void)SafeFile(folder.path / "Content/Data/old.csv").Write("dog");
    // Looking for what is missing also removes old.csv, which lies in the content folder but isn't
    // on the list.
    const auto missing = Await(delivery.FindMissing());
    ASSERT_TRUE(missing) << missing.Reason();
    EXPECT_FALSE(SafeFile(folder.path / "Content/Data/old.csv").Exists()) << "the list has forgotten it";
    ASSERT_EQ(missing->size(), 1u);
    // Starts below any real count, so the check for at least 0 also proves that follow was called.
    std::int64_t most = -1;
    const ContentDelivery::Follow follow = [&](std::int64_t received) { most = std::max(most, received); };
    EXPECT_TRUE(Await(delivery.Download(missing->front(), follow)));
    EXPECT_GE(most, 0);
    EXPECT_LE(most, 9);
    EXPECT_EQ(*SafeFile(folder.path / "Content/Data/new.csv").Read(), "name\ncat\n");
    // The second look finds the kept file matching its digest, so nothing is left to fetch.
    EXPECT_TRUE(Await(delivery.FindMissing())->empty());
}

// The size on the list fits what is sent, so the digest alone gives the damage away. The download
// then fails with the file's path in its reason and leaves nothing under the final name.
TEST_F(ContentTest, ADamagedFileIsNotKept) {
    list = ListOf("Data/new.csv", Sha256("something else"));
    const auto missing = Await(delivery.FindMissing());
    ASSERT_TRUE(missing && !missing->empty());
    EXPECT_EQ(Await(delivery.Download(missing->front())).Reason(), "Data/new.csv arrived damaged");
    EXPECT_FALSE(SafeFile(folder.path / "Content/Data/new.csv").Exists());
}

TEST_F(ContentTest, HalfATableIsLeftAside) {
    const auto& resources = Service<Resources>();
    const std::string whole = *resources.LoadText("Data\\items");
    const auto kept = folder.path / "Content/Data/items.csv";
    std::filesystem::create_directories(kept.parent_path());
    // The cut table comes first and must be passed over by Find. The whole one, written to the
    // same place, must then be taken after another Use.
    for (const std::string& text : {whole.substr(0, whole.size() / 2), whole}) {
        ASSERT_TRUE(SafeFile(kept).Write(text));
        delivery.Use();
        EXPECT_EQ(resources.Find("Data\\items", "csv") == kept, text == whole);
    }
}

// Tries a step up, an absolute path, a climb out from within a folder and an empty path. One such
// entry makes FindMissing fail as a whole, before any download.
TEST_F(ContentTest, AFileStaysInsideTheContentFolder) {
    for (const char* path : {"../player.json", "/etc/passwd", "Data/../../x", ""}) {
        list = ListOf(path, "0");
        EXPECT_FALSE(Await(delivery.FindMissing())) << path;
    }
}

TEST_F(ContentTest, OnlyASafeAddressIsAsked) {
    EXPECT_FALSE(ContentDelivery("http://cats.example", folder.path).HasAddress());
    EXPECT_FALSE(ContentDelivery("http://127.0.0.1.cats.example", folder.path).HasAddress());
    EXPECT_TRUE(ContentDelivery("https://cats.example", folder.path).HasAddress());
}

TEST(ContentLoaderTest, AsksBeforeTheFirstDownloadAndTriesAgainAfterAFailure) {
    RoadGame game;
    const std::string atlas = R"({"pages":["none.png"],"sprites":{"brand_new_cat":{"page":0,"x":0,"y":0,"w":8,
        "h":8,"pivotX":0.5,"pivotY":0.5,"pixelsPerUnit":100,"sourceW":8,"sourceH":8,"offsetX":0,"offsetY":0,
        "border":[0,0,0,0]}}})";
    const std::string list = R"({"files":[{"path":"art/atlas.json","size":)" + std::to_string(atlas.size()) +
                             R"(,"sha256":")" + Sha256(atlas) + "\"}]}";
    int asked = 0;
    // Requests for the list aren't counted. The first request for the atlas fails with 503 and
    // later ones get it, which is what Retry relies on.
    const LoopbackServer server{[&](const HttpRequest& request) -> HttpAnswer {
        if (request.url == "/content.json") return {.text = list};
        return ++asked == 1 ? HttpAnswer{.status = 503} : HttpAnswer{.text = atlas};
    }};
    auto& preferences = Service<Preferences>();
    preferences.Set("last_app_version", Service<Device>().Info().appVersion); // earlier content is here
    ContentLoader loader(ContentDelivery(server.Url(), game.folder.path / "Content"));
    loader.Initialize();
    // Each round gives 2 ms of real time to the network and 0.1 s of game time to the windows, for
    // at most 1000 rounds.
    const auto waitFor = [&](const std::function<bool()>& isThere) {
        for (int i = 0; i < 1000 && !isThere(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            game.Play(0.1);
        }
        return isThere();
    };
    // Makes a condition for waitFor that looks the panel up anew each time. Being found isn't
    // enough, as a panel may exist while it is switched off.
    const auto isShown = [&](const char* panel) {
        return [&game, panel] {
            const Object* object = game.Find(panel);
            return object && object->IsSelfActive();
        };
    };
    ASSERT_TRUE(waitFor(isShown("Preloader/Agreement")));
    game.SavePicture("content_agreement");
    EXPECT_EQ(asked, 0) << "nothing comes before he agreed";
    game.Tap("Preloader/Agreement/Buttons/Yes");
    ASSERT_TRUE(waitFor(isShown("Preloader/ConnectionLost")));
    game.SavePicture("content_connection_lost");
    // The version set above is wiped once a download has begun and failed, so a half-fetched
    // folder doesn't pass for content of this version.
    EXPECT_EQ(preferences.GetText("last_app_version"), "") << "half of it isn't used at the next start";
    game.Tap("Preloader/ConnectionLost/Buttons/Report");
    game.Play(1);
    // Both toggles start switched on, so a single tap must turn each off.
    for (const std::string attachment : {"Screenshot", "Save"}) {
        const std::string toggle = "BugReportWindow/Window/Body/" + attachment + "/Toggle";
        game.Tap(toggle);
        EXPECT_FALSE(game.Need(toggle).Need<Toggle>().IsOn()) << attachment;
    }
    game.SavePicture("content_report");
    game.Tap("BugReportWindow/Window/Close");
    game.Play(1);
    // The lost connection panel is still there under the closed report, and the second request for
    // the atlas succeeds.
    game.Tap("Preloader/ConnectionLost/Buttons/Retry");
    EXPECT_TRUE(waitFor([&] { return loader.IsReady(); }));
    EXPECT_TRUE(Service<Sprites>().Find("brand_new_cat"));

    // The folder now holds complete content, but the noted version differs from the app's. The
    // offline loader must still get ready, without adding the folder to the roots.
    Service<Preferences>().Set("last_app_version", std::string("before"));
    const auto roots = Service<Resources>().Roots().size();
    ContentLoader offline(ContentDelivery("http://127.0.0.1:1", game.folder.path / "Content"));
    offline.Initialize();
    EXPECT_TRUE(waitFor([&] { return offline.IsReady(); }));
    EXPECT_EQ(Service<Resources>().Roots().size(), roots) << "it came for another version";
}

// Units change at powers of 1024: 1023 is still in bytes, and 1048576 is 1024 * 1024. Only the
// larger units get two decimals.
TEST(BytesTest, AreWrittenShort) {
    EXPECT_EQ(GetBytesString(1023), "1023 B");
    EXPECT_EQ(GetBytesString(1024), "1.00 Kb");
    EXPECT_EQ(GetBytesString(1048576), "1.00 Mb");
}

} // namespace
} // namespace Purrfold
