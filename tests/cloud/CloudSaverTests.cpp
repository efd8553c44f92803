/*
 * Uploads a player's progress with CloudSaver to servers that answer inside the program, and
 * checks whether a save is sent, dropped or outrun. UploadPlay first saves a player to the device
 * and logs in, so the tests can begin with an upload. The revision is passed by reference: a
 * successful save moves it on, and the next save has to bring it along.
 */
#include "cloud/CloudPlay.h"
#include "cloud/save/CloudSaver.h"
#include "data/catalogue/ConstantsLoader.h"
#include "state/money/MaxMoney.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

using namespace Purrfold;

namespace {

constexpr const char* request = "/apps/purrfold-pr/blobs/request";
constexpr const char* replace = "/apps/purrfold-pr/blobs/replace";

struct HeardFromTheCloud final : IGameLogging {
    std::string events;
    void OnAnyEvent(std::string_view name, const LogValues&) override { events += std::string(name) + " "; }
};

struct UploadPlay : CloudPlay {
    HeardFromTheCloud heard;
    CloudStore store;
    CloudSaver saver{store};

    UploadPlay() {
        context.Lend<IGameLogging>(&heard);
        MaxMoney::Instance().InitBaseValues();
        PlayerPersistence::Instance().SetState(
            std::make_unique<PlayerJState>(PlayerLoader::Instance().Get()));
        EXPECT_TRUE(Await(PlayerPersistence::Instance().SaveAsync()));
        EXPECT_TRUE(LogIn());
    }
    // The context holds a bare pointer to heard, which is destroyed before the context in the base
    // class, so it has to be taken back here.
    ~UploadPlay() { context.Lend<IGameLogging>(nullptr); }

    // The packing runs beside the frames.
    template <class T> T Await(Task<T> task) {
        // Real time has to pass for the packing, so each round sleeps a millisecond, for at most
        // 2000 rounds.
        for (int i = 0; i < 2000 && !task.IsFinished(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Frames(1, 0.001);
        }
        return task.Result();
    }
    CloudSaver::Outcome Save(int& revision) { return Await(saver.SaveToCloud("test", revision)); }
};

using enum CloudSaver::Outcome;

TEST(CloudSaverTest, AnUploadThatIsRefusedAgainAndAgainIsGivenUp) {
    UploadPlay play;
    play.servers.Fail(replace, 409);
    int revision = 0;
    Task<CloudSaver::Outcome> first = play.saver.SaveToCloud("first", revision);
    // The second save must begin while the first is still trying, so frames run just until the
    // first has asked for the revision.
    while (play.servers.CountRequests(request) == 0) // the revision is recalled
        play.Frames(1, 0.001);
    int other = 0;
    EXPECT_EQ(play.Save(other), Dropped) << "only the first may send again meanwhile";
    EXPECT_EQ(play.Await(std::move(first)), Dropped);
    // These counts cover both saves together, and the two dropped saves lead to a single error
    // event.
    EXPECT_EQ(play.servers.CountRequests(replace), 4);
    EXPECT_EQ(play.servers.CountRequests(request), 3);
    EXPECT_EQ(play.heard.events, "[progress]sync_error ");

    play.servers.Mend();
    EXPECT_EQ(play.Save(revision), Sent) << "the next save tries again";
    EXPECT_EQ(play.log.find(play.login->Token()->text), std::string::npos);
}

TEST(CloudSaverTest, ARefusalTellsWhoKnowsTheNewerProgress) {
    UploadPlay play;
    int revision = 0;
    ASSERT_EQ(play.Save(revision), Sent);
    ASSERT_EQ(play.Save(revision), Sent);
    EXPECT_EQ(revision, 2);
    // 7 is ahead of the cloud's 2, so the save goes out again from 2 and ends at 3.
    int tooHigh = 7;
    EXPECT_EQ(play.Save(tooHigh), Sent) << "sent again with the cloud's own";
    EXPECT_EQ(tooHigh, 3);
    // 1 is behind the cloud's 3: another device has saved since, and its progress must not be
    // overwritten.
    int anotherDevices = 1;
    EXPECT_EQ(play.Save(anotherDevices), Outrun);
    // The revision is the right one here, so the account alone makes this fail.
    EXPECT_EQ(play.Await(play.store.Replace("who was logged in before", {.revision = 3})).outcome,
              CloudStore::Replaced::Failed);
    EXPECT_EQ(*play.Await(play.store.LoadRevision("test")), 3) << "nothing was replaced";
}

} // namespace
