/*
 * Checks how texts are kept in PFDatabase and how a model travels between devices through local
 * and remote data sources. The first test breaks and mends the servers to tell passing trouble
 * from a refusal that locks the database. The second runs two devices one after the other on the
 * same servers, with PersistManager and DataKeeper moving the diary between them.
 */
#include "cloud/CloudPlay.h"
#include "cloud/models/DataKeeper.h"
#include "cloud/models/DataSources.h"
#include "cloud/models/PFDatabase.h"

using namespace Purrfold;

namespace {

TEST(DatabaseTest, AnExpiredTokenIsRenewedAndOnlyARefusalLocks) {
    CloudPlay play;
    PFDatabase database;
    EXPECT_EQ(play.Await(database.Read("diary")).version, 0); // nobody is logged in
    // Without a login the read gives version 0 and does not even ask the servers.
    EXPECT_EQ(play.servers.CountRequests("/connect/"), 0);
    ASSERT_TRUE(play.LogIn());
    EXPECT_TRUE(play.Await(database.Write("a=b&c", "diary", 3)));
    const StoredText read = play.Await(database.Read("diary"));
    EXPECT_EQ(read.text, "a=b&c");
    EXPECT_EQ(read.version, 3);
    EXPECT_EQ(play.Await(database.Read("missing")).version, 0);
    EXPECT_TRUE(database.IsConnected());

    play.servers.ExpireTokens(); // of the backend and of the login
    // Both tokens are stale, yet one read is enough, so the renewal happens within it.
    EXPECT_EQ(play.Await(database.Read("diary")).version, 3);
    // Status 0 stands for a server that does not answer. The read fails, but the database must
    // work again once the servers are mended.
    play.servers.Fail("/connect", 0);
    EXPECT_EQ(play.Await(database.Read("diary")).version, 0);
    play.servers.Mend();
    EXPECT_EQ(play.Await(database.Read("diary")).version, 3);

    play.servers.Fail("/connect/data", 401); // and nobody answers who could give another token
    play.servers.Fail("/connect/login", 0);
    EXPECT_EQ(play.Await(database.Read("diary")).version, 0);
    play.servers.Mend();
    EXPECT_EQ(play.Await(database.Read("diary")).version, 3);

    play.servers.Fail("/connect", 401); // nor could anybody renew the login
    play.servers.Fail("/accounts", 0);
    EXPECT_EQ(play.Await(database.Read("diary")).version, 0);
    play.servers.Mend();
    EXPECT_EQ(play.Await(database.Read("diary")).version, 3);

    // This time the accounts do answer, so a new login can be had and is refused as well. That is
    // the refusal that locks.
    play.servers.Fail("/connect", 401);
    EXPECT_FALSE(play.Await(database.Write("x", "diary", 3)));
    play.servers.Mend();
    // The servers are well again, but a locked database gives version 0 without sending a request,
    // so the count stays the same.
    const int requests = play.servers.CountRequests("/");
    EXPECT_EQ(play.Await(database.Read("diary")).version, 0);
    EXPECT_EQ(play.servers.CountRequests("/"), requests);
}

struct Diary final : Model, IDataProcessor {
    std::string text;
    LocalJsonDataSource local;
    RemoteDBDataSource remote;
    // Both pipelines take a reference to a source, so local and remote are declared before them.
    DataPipeline here{"diary", *this, local}, there{"diary", *this, remote};

    explicit Diary(PFDatabase& database)
        : remote(database) {}
    std::string Key() const override { return "diary"; }
    IDataPipeline* GetDataPipelineForDataSource(const std::string& source) override {
        return source == LocalJsonDataSource::Name  ? &here
               : source == RemoteDBDataSource::Name ? &there
                                                    : nullptr;
    }
    Extract ExtractData() override { return {.text = text, .version = 2, .storageKey = "diary"}; }
    bool ApplyData(const StoredText& data, DataBehaviour, Silent) override {
        text = data.text;
        return true;
    }
};

TEST(ModelTest, ADiaryGoesOnOnAnotherDevice) {
    StandInServers servers;
    // The first device finds nothing and writes the text, and the second, with an empty folder of
    // its own, must receive it after logging in.
    for (const char* expected : {"", "slept all day"}) {
        CloudPlay play(&servers);
        auto& manager = Service<PersistManager>();
        EXPECT_FALSE(play.Await(manager.Save()));
        Diary diary(Service<PFDatabase>());
        manager.Add(diary);
        DataKeeper keeper;
        keeper.Initialize();
        play.Frames(3);
        ASSERT_TRUE(keeper.IsReady());
        EXPECT_FALSE(manager.AddRestoreDataSource(RemoteDBDataSource::Name, DataBehaviour::Append));
        ASSERT_TRUE(play.LogIn());
        play.Frames(20);
        EXPECT_EQ(diary.text, expected);

        diary.text = "slept all day";
        EXPECT_TRUE(play.Await(manager.Save())); // nobody said that it has changed
        EXPECT_FALSE(std::filesystem::exists(play.folder / "data"));
        // The second round saves over the file of the first, and the backup looked for below is
        // there after it.
        for (int i = 0; i < 2; ++i) {
            manager.Invalidate("diary");
            Service<Stage>().TellFocus(false);
            play.Frames(20);
        }
        EXPECT_TRUE(std::filesystem::exists(play.folder / "data/2/diary.json.backup"));
        // The diary was saved as version 2, so an older version 1 must not take its place.
        EXPECT_FALSE(play.Await(diary.local.SetData("older", "diary", 1)));
        // The diary ends before play does, so it is taken out of the manager while it still
        // exists.
        manager.Remove(diary);
    }
}

} // namespace
