// One player, two devices, and the cloud between them, over real connections.
#include "app/DiskSteps.h"
#include "app/RoadGame.h"
#include "cloud/login/SocialLogin.h"
#include "cloud/save/ChooseSaveWindow.h"
#include "cloud/save/CloudSaves.h"
#include "cloud/standin/StandInServers.h"
#include "device/settings/SettingsWindow.h"
#include "device/update/AppVersionUpdateChecker.h"
#include "engine/files/JsonValue.h"
#include "engine/files/Preferences.h"
#include "engine/files/SafeFile.h"
#include "engine/input/Pointers.h"
#include "engine/net/LoopbackServer.h"
#include "engine/time/Farewell.h"
#include "framework/windows/WindowManager.h"
#include "online/IOnlineService.h"
#include "online/ServerData.h"
#include "shop/ads/ADManager.h"
#include "shop/purchases/IAPManager.h"
#include "state/board/LevelJState.h"
#include "state/offers/SpecialOfferStateList.h"
#include "state/outside/Ads.h"
#include "state/save/LevelPersistence.h"
#include "state/save/SaveFolder.h"
#include "state/save/Saves.h"

#include <chrono>
#include <mutex>

namespace Purrfold {
namespace {

namespace fs = std::filesystem;

// Servers of the game on this machine. What they answer may arrive damaged.
struct Cloud {
    // Declared before the server whose handler uses it and the flag below. Members are destroyed
    // in reverse order, so the server is gone before what it reads.
    StandInServers servers;
    // Atomic because a test flips it while the server may be busy answering.
    std::atomic<bool> damages = false;
    // Damage is done to answers that carry a blob, and to requests for one only. Four characters
    // are overwritten 600 places behind the start of the match, so the length stays the same and
    // just the content is wrong. The text must reach that far, as std::string::replace throws when
    // the position lies beyond the end.
    LoopbackServer server{[this](const HttpRequest& request) {
        HttpAnswer answer = servers.Answer(request);
        const auto blob = answer.text.find("\"blob\":\"");
        if (damages && request.url.ends_with("/request") && blob != std::string::npos)
            answer.text.replace(blob + 600, 4, "AAAA");
        return answer;
    }};

    // Asks the servers directly, without going over the connection. The name and password must be
    // known to them, since both fields of the answer are used without a check.
    AccessToken LogIn() {
        const HttpAnswer answer = servers.Answer(
            HttpRequest::Post("/accounts/login", R"({"name":"mia","password":"tuna"})", "application/json"));
        const auto json = JsonValue::Parse(answer.text);
        return {json->Find("id")->Text(), json->Find("access_token")->Text()};
    }
};

// An island is one when its purse and its camp tell the same.
struct Island {
    // Own writes one number into both, so {111, 111} is a whole island, while {111, 222} would be
    // a purse from one save with a camp from another.
    int coins = 0, camp = 0;
    bool operator==(const Island&) const = default;
};

// One visit to a device. The usual path is Begin, then Compare to let the cloud have its say, then
// some play through Own, then Close and LeaveIn, which hands the folder on to the next visit.
// SignIn can come before Begin or at the very end, when the login is meant for the visit after.
struct DeviceGame : RoadGame {
    // The limit for a wait that goes wrong. A wait that goes well ends as soon as its condition
    // holds.
    static constexpr std::chrono::minutes patience{1};

    // Where a folder lies says which device it is: each has one place where it is played.
    DeviceGame(Cloud& cloud, const fs::path& device)
        : RoadGame(device, device.string() + "-open") {
        // Set before Begin, so that login and saves go to this test's own servers from the first
        // request on.
        Service<ServerData>().UseHost(cloud.server.Url());
    }
    // As the first login leaves it behind.
    void SignIn(Cloud& cloud) {
        // The token goes into the preferences, and they are flushed, so that it lies in the folder
        // for a later start as well.
        const AccessToken token = cloud.LogIn();
        Service<Preferences>().Set("account_user", token.userId);
        Service<Preferences>().Set("account_token", token.text);
        Service<Preferences>().Flush();
    }
    // Waits twice, as the hints may stand there before the camp has started. Whichever comes first
    // ends the first wait; then the hints are read, and the second wait lasts until the world runs
    // and the scene is at rest.
    void Begin() {
        Service<SocialLogin>().Initialize();
        Frames(2);
        Spawn(StartGame("Camp")).Release();
        ASSERT_TRUE(
            Until([this] { return Find("HintWindow") || (World::Find() && World::Find()->IsStarted()); }));
        ReadHints(); // the camp's welcome
        ASSERT_TRUE(Until(
            [] { return World::Find() && World::Find()->IsStarted() && !Service<GameScene>().IsMoving(); }));
    }
    // Goes online first and then brings up the store. A store that is ready or busy already is
    // left alone, so this may be called twice in one visit, as happens when an offer is paid and
    // then awaited.
    void ReachTheStore() {
        Service<HttpClient>().PretendReach(NetworkReach::LocalNetwork);
        Service<IOnlineService>().Initialize();
        ASSERT_TRUE(Until([] { return Service<IOnlineService>().IsReady(); }));
        auto& store = Service<IIAPManager>();
        if (!store.IsInitialized() && !store.IsBusy()) store.Initialize();
        ASSERT_TRUE(Until([&] { return store.IsInitialized(); }));
    }
    // Until he is asked, or there is nothing to ask about.
    void Compare() {
        // A solved conflict alone is not enough: the world may just be exchanged for the chosen
        // one. That is also why the world is checked for null here.
        ASSERT_TRUE(Until([this] {
            const World* world = World::Find();
            return IsAsked() || (Service<CloudSaves>().IsConflictResolved() && world && world->IsStarted() &&
                                 !Service<GameScene>().IsMoving());
        }));
    }
    // Servers and disks take their own time, and more of it on a busy machine.
    template <class Happened> bool Until(Happened happened) {
        // The limit is in real time, while each turn sleeps 2 milliseconds and plays 0.05 seconds
        // of the game. A minute allows at most 30,000 turns, so up to 25 minutes can pass in the
        // game.
        const auto end = std::chrono::steady_clock::now() + patience;
        while (!happened() && std::chrono::steady_clock::now() < end) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            Play(0.05);
        }
        // Asked once more, so that something that came true in the very last turn still counts.
        // The condition must bear being asked repeatedly.
        return happened();
    }
    void Own(int amount) {
        OwnUnsaved(amount);
        Save();
    }
    // Puts the same amount into the purse and into the camp, the pair that Now reads back. Saving
    // is left out, for tests in which closing the game or a later save has to do it.
    static void OwnUnsaved(int amount) {
        Player().Money->SetMoneyValue(MoneyName::COINS, amount, MoneyCap::Ignored);
        const auto camp = LevelPersistence::Find("Camp");
        camp->State().MergePointsBoughtCount = amount;
        camp->MarkChanged();
        Service<Pointers>().pressed({}); // he did it himself
    }
    // As the game's loop does it.
    void Close() {
        // Quitting only starts the farewell. Frames go on without game time until it is over or
        // patience runs out, and then the saves are finished, so that the files are complete
        // before the folder is handed on.
        Service<Stage>().TellQuit();
        const auto end = std::chrono::steady_clock::now() + patience;
        while (!Service<Farewell>().IsOver() && std::chrono::steady_clock::now() < end) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            Frame(0);
        }
        Service<Saves>().Finish();
    }
    static Island Now() {
        return {Player().Money->GetMoneyValue(MoneyName::COINS),
                LevelPersistence::Find("Camp")->State().MergePointsBoughtCount};
    }
    bool IsAsked() { return Find("ChooseSaveWindow") != nullptr; }
    // The argument is the side of the window, "Cloud" or "Local". It returns when the scene is at
    // rest; whether the chosen island is really there, the caller has to check.
    void Choose(const char* island) {
        Play(1);
        Tap("ChooseSaveWindow/Window/Body/" + std::string(island) + "/Choose");
        Play(0.5);
        Settle();
    }
};

// Takes the pair out of the two saved texts, for a copy from the cloud as well as for files on a
// disk. Both texts must have these fields, as they are used without a check.
Island IslandOf(const std::string& player, const std::string& camp) {
    return {JsonValue::Parse(player)->Find("Money")->Find("_storage")->Find("COINS")->Integer<int>(),
            JsonValue::Parse(camp)->Find("MergePointsBoughtCount")->Integer<int>()};
}
// What a game would find there.
Island Saved(const fs::path& data) {
    // Made for what its constructor does with the folder, since the variable isn't used again. It
    // has to come before the two reads.
    const SaveFolder finished(data / "Save");
    const auto read = [&](const char* file) { return *SafeFile(data / "Save" / file).Read(); };
    return IslandOf(read("player.json"), read("level_Camp.json"));
}

// A file may just be going.
void TakeAsItIs(const fs::path& from, const fs::path& to) {
    // Errors are collected here and not looked at: a file that vanishes between being listed and
    // being copied is simply left out, as it would be if the device died at that moment.
    std::error_code passing;
    for (fs::recursive_directory_iterator at(from, passing), end; at != end; at.increment(passing)) {
        const fs::path copy = to / fs::relative(at->path(), from);
        if (at->is_directory(passing))
            fs::create_directories(copy, passing);
        else
            fs::copy_file(at->path(), copy, passing);
    }
}

// Two different numbers, so that one look at an island tells whose it is and whether it is mixed.
constexpr Island phones{111, 111}, tablets{222, 222};

// The folders and the servers outlive the single visits, each of which is a DeviceGame of its own.
// PlayOnBoth leaves two islands that differ, ShareOneIsland settles that in favour of the phone's,
// and Open plays one further visit. The servers exist only after PlayOnBoth, unless a test makes
// them itself.
struct TwoDevices : testing::Test {
    std::unique_ptr<Cloud> servers;
    TestFolder phone, tablet;
    int day = 0; // of the next visits

    int Uploads() const { return servers->servers.CountRequests("/apps/purrfold-pr/blobs/replace"); }
    // An earlier upload that is still on its way holds up this one: it is asked for until it is there.
    static void SaveToTheCloud(DeviceGame& game) {
        // Saves, then loads the copy back and compares it with the running game, up to fifty
        // times. A missing copy just means another try; only a copy with the same purse and camp
        // ends the loop.
        const CloudStore store;
        for (int tries = 0; tries < 50; ++tries) {
            game.Save();
            game.Play(1);
            auto loading = store.Load("test");
            ASSERT_TRUE(game.Until([&] { return loading.IsFinished(); }));
            const auto copy = loading.Result();
            if (!copy || !copy->save) continue;
            const CloudSaveObject& save = *copy->save;
            const std::string& camp = save.jsonLevels.at("level_Camp.json");
            if (IslandOf(save.jsonPlayer.Value, camp) == DeviceGame::Now()) return;
        }
        FAIL() << "it never arrived";
    }

    // There must be a copy in the cloud, as the result is used without a check. The wait is only
    // expected, not asserted, because ASSERT_TRUE can't stand in a function that returns a value.
    static CloudStore::Copy CopyInTheCloud(DeviceGame& game) {
        const CloudStore store;
        auto loading = store.Load("test");
        EXPECT_TRUE(game.Until([&] { return loading.IsFinished(); }));
        return *loading.Result();
    }
    // As a device does that is open at the same time.
    static void SendFromElsewhere(DeviceGame& game, const CloudSaveObject& save) {
        // This game saves first and is waited for, so that no upload of its own changes the
        // revision in between. The foreign save then takes the revision that lies in the cloud,
        // which lets it replace that copy; any other outcome than Done fails.
        game.Save();
        ASSERT_TRUE(game.Until([] { return !Service<CloudSaves>().IsBusy(); }));
        const CloudStore store;
        CloudBlob blob = *Pack(save);
        blob.revision = CopyInTheCloud(game).revision;
        auto sending = store.Replace(Service<ISocialLogin>().Token()->userId, std::move(blob));
        ASSERT_TRUE(game.Until([&] { return sending.IsFinished(); }));
        ASSERT_EQ(sending.Result().outcome, CloudStore::Replaced::Done);
    }

    // The phone's island is in the cloud; the tablet was played without a login.
    void PlayOnBoth() {
        // Starts from new servers and emptied folders, so tests can call this once for each round
        // of a loop.
        servers = std::make_unique<Cloud>();
        for (const TestFolder* device : {&phone, &tablet}) {
            fs::remove_all(device->path);
            fs::create_directory(device->path);
        }
        {
            DeviceGame game(*servers, phone.path);
            game.SignIn(*servers);
            game.MoveWallClock(-3600); // the other island is begun later
            game.Begin();
            game.Own(phones.coins);
            SaveToTheCloud(game);
            game.LeaveIn(phone.path);
        }
        DeviceGame game(*servers, tablet.path);
        game.Begin();
        game.Own(tablets.coins);
        // The tablet logs in after it was played, so its island and the cloud's meet for the first
        // time at its next visit.
        game.SignIn(*servers);
        game.LeaveIn(tablet.path);
    }
    // Both go on with the phone's island.
    void ShareOneIsland() {
        PlayOnBoth();
        DeviceGame game(*servers, tablet.path);
        game.Begin();
        ASSERT_TRUE(game.Until([&] { return game.IsAsked(); }));
        // Taking the cloud's side gives the tablet the phone's 111. Compare then waits until the
        // matter is closed, so that the visits that follow begin without an open question.
        game.Choose("Cloud");
        ASSERT_TRUE(game.Until([] { return DeviceGame::Now() == phones; }));
        game.Compare();
        game.Close();
        game.LeaveIn(tablet.path);
    }
    // These two make the play for a visit of Open: one sets an amount and saves it, the other only
    // checks what is there and changes nothing.
    static auto Owning(int coins) {
        return [coins](DeviceGame& game) { game.Own(coins); };
    }
    static auto Finding(int coins) {
        return [coins](DeviceGame&) { EXPECT_EQ(DeviceGame::Now().coins, coins); };
    }
    // A visit; whether he was asked for an island. When cut off, what he plays stays on the device.
    template <class Play>
    bool Open(const TestFolder& device, bool isCutOff, const Play& play, const char* choice = "Local") {
        DeviceGame game(*servers, device.path);
        // Each day is ten minutes longer than 24 hours, so day 2 lies 172,800 + 1,200 seconds
        // ahead. That keeps the visit clear of the exact turn of the day.
        game.MoveWallClock(day * (86400 + 600));
        game.Begin();
        game.Compare();
        // Noted before the play begins. A question that comes up during the play is not part of
        // the answer that Open returns.
        const bool isAsked = game.IsAsked();
        if (isAsked) game.Choose(choice);
        if (isAsked) game.Compare();
        // Cut only after comparing, so the device has still seen what the cloud holds. It is
        // mended after Close, because closing also tries to send.
        if (isCutOff) servers->servers.Fail("/apps", 0);
        play(game);
        game.Close();
        servers->servers.Mend();
        game.LeaveIn(device.path);
        return isAsked;
    }
};

TEST_F(TwoDevices, ThePlayerSeesBothIslandsAndEachChoiceHoldsEverywhere) {
    for (const auto& [choice, island] : {std::pair("Cloud", phones), {"Local", tablets}}) {
        PlayOnBoth();
        {
            DeviceGame game(*servers, tablet.path);
            game.Begin();
            ASSERT_TRUE(game.Until([&] { return game.IsAsked(); }));
            game.Play(1);
            game.SavePicture("choose_island");
            // Counted while the question stands open. A save made now has to stay on the device,
            // or the tablet's island would replace the phone's before he has answered.
            const int uploads = Uploads();
            game.Save();
            game.Play(1);
            EXPECT_EQ(Uploads(), uploads) << "nothing is sent before he has chosen";
            EXPECT_EQ(DeviceGame::Now(), tablets);
            game.Choose(choice);
            EXPECT_TRUE(game.Until([&] { return DeviceGame::Now() == island; })) << DeviceGame::Now().coins;
            EXPECT_FALSE(game.IsAsked());
            SaveToTheCloud(game);
            game.LeaveIn(tablet.path);
        }
        // The same device starts again, and isn't asked.
        DeviceGame next(*servers, tablet.path);
        next.Begin();
        next.Compare();
        EXPECT_FALSE(next.IsAsked()) << choice;
        EXPECT_EQ(DeviceGame::Now(), island);
    }
    // What was played on the phone is not in what he chose: one wrong tap doesn't take it from there, too.
    DeviceGame game(*servers, phone.path);
    game.Begin();
    game.Compare();
    // The last round ended with "Local", so the cloud holds the tablet's 222 while the phone still
    // has its own 111.
    EXPECT_TRUE(game.IsAsked());
    EXPECT_EQ(DeviceGame::Now(), phones);
}

TEST_F(TwoDevices, PlayedInTurnNothingIsAskedAndNothingLost) {
    servers = std::make_unique<Cloud>();
    {
        DeviceGame game(*servers, phone.path);
        game.SignIn(*servers);
        game.Begin();
        game.Own(1);
        game.Close();
        game.LeaveIn(phone.path);
    }
    fs::copy(phone.path / "preferences.json", tablet.path / "preferences.json"); // he logs in there, too
    int coins = 1;
    // Each visit must find the number that the last one left, and adds one. The two visits that
    // are cut off, beginning at 2 and at 4, belong to the phone and the tablet; each is followed
    // by another on the same device, which still has the unsent coin.
    for (const TestFolder* device : {&tablet, &phone, &phone, &tablet, &tablet, &phone, &tablet, &phone}) {
        // Now and then the last copy doesn't arrive, and the same device is opened next.
        const bool isCutOff = coins == 2 || coins == 4;
        DeviceGame game(*servers, device->path);
        game.Begin();
        game.Compare();
        ASSERT_FALSE(game.IsAsked()) << coins;
        ASSERT_EQ(DeviceGame::Now().coins, coins);
        if (isCutOff) servers->servers.Fail("/apps", 0);
        game.Own(++coins);
        game.Close();
        servers->servers.Mend();
        game.LeaveIn(device->path);
    }
}

TEST_F(TwoDevices, OnlyWhatWasPlayedOnBothIsAskedFor) {
    ShareOneIsland();
    // Adds one to whatever the device finds, or just looks. The return value tells whether he was
    // asked at the beginning of the visit.
    const auto open = [&](const TestFolder& device, bool isPlayed, bool isCutOff) {
        return Open(device, isCutOff, [&](DeviceGame& game) {
            if (isPlayed) game.Own(DeviceGame::Now().coins + 1);
        });
    };
    EXPECT_FALSE(open(tablet, true, false));
    EXPECT_FALSE(open(phone, false, true)) << "only looked at";
    EXPECT_FALSE(open(tablet, true, false));
    EXPECT_FALSE(open(phone, true, true));
    EXPECT_FALSE(open(tablet, true, false)) << "the phone's last minutes are not known here";
    // Both devices stand at 114 by now: the phone got there from 113 without sending it, and so
    // did the tablet, which sent it. The amounts are equal, yet the question must come, because it
    // is the play that counts.
    EXPECT_TRUE(open(phone, true, false)) << "both went on";
    EXPECT_TRUE(open(tablet, true, false)) << "what he chose there lacks what was played here";
}

TEST_F(TwoDevices, WhoOnlyClosesAWindowHasNotPlayed) {
    ShareOneIsland();
    // Opens the settings and closes them again. That is a touch, but it changes nothing on the
    // island.
    const auto closeAWindow = [](DeviceGame& game) {
        OpenSettings();
        game.Play(1);
        game.Tap("SettingsWindow/Window/Close");
        game.Play(1);
        EXPECT_FALSE(game.Find("SettingsWindow"));
    };
    EXPECT_FALSE(Open(tablet, false, Owning(300)));
    EXPECT_FALSE(Open(phone, true, Owning(400))) << "its last minutes stay here";
    EXPECT_FALSE(Open(tablet, false, closeAWindow));
    // The cloud still holds the 300 that the phone had taken before it went on to 400. If the
    // tablet's closed window had counted as play, there would be a question here.
    EXPECT_FALSE(Open(phone, false, Finding(400)));
}

int Gems() {
    return Player().Money->GetMoneyValue(MoneyName::GEMS);
}
// The offer brings 50 gems, so the two numbers tell whether it has been delivered.
constexpr int firstGems = 20, withTheOffer = 70;

// It comes at the next visit home, without a touch.
void PayAnOfferOnAnIsland(DeviceGame& game) {
    game.ReachTheStore();
    Player().SpecialOffers->Add("offer_starter");
    Service<GameScene>().LoadLevel("level_2");
    game.Travel();
    // Whatever greets him on the island is closed at once, so that nothing covers the offer's
    // button.
    for (Window* window : Service<IWindowManager>().GetWindows())
        window->Close(Immediately::Yes);
    game.Play(1);
    game.Tap("offer_starter");
    game.WaitFor("SpecialOfferWindow");
    game.Tap("SpecialOfferWindow/Window/Buttons/Buy");
    game.WaitFor("PretendPaymentWindow");
    game.Tap("PretendPaymentWindow/Window/Buttons/Pay");
    game.Play(3);
    // Paid, but not delivered yet: the gems must be the same until he is home again.
    EXPECT_EQ(Gems(), firstGems);
}
// Needs a game that is at home. The wait ends with exactly 70, so a purchase delivered twice would
// not go unnoticed.
void AwaitTheOffer(DeviceGame& game) {
    game.ReachTheStore();
    ASSERT_TRUE(game.Until([] { return Gems() == withTheOffer; }));
}

TEST_F(TwoDevices, ADeliveredPurchaseCountsAsPlay) {
    ShareOneIsland();
    EXPECT_FALSE(Open(phone, false, PayAnOfferOnAnIsland));
    EXPECT_FALSE(Open(tablet, true, Owning(300))) << "its last copy doesn't arrive";
    EXPECT_FALSE(Open(phone, false, AwaitTheOffer));
    // In the visit before this one the phone did nothing but receive the gems. Were that not play,
    // the cloud's copy would look like an old one, and the tablet's 300 would go on without a
    // question.
    EXPECT_TRUE(Open(tablet, false, Finding(300)));
    EXPECT_TRUE(Open(phone, false, [](DeviceGame&) { EXPECT_EQ(Gems(), withTheOffer); }));
}

// The phone leaves its island for the tablet's, the tablet later takes the one that the phone has left: by
// then each was played as often on either.
TEST_F(TwoDevices, WhatWasPlayedOnAnIslandThatHeBroughtIsAskedForToo) {
    ShareOneIsland();
    const TestFolder third;
    const auto buy = [](DeviceGame& game) {
        for (const int coins : {401, 402, 403})
            game.Own(coins);
    };
    EXPECT_FALSE(Open(tablet, true, Owning(300))) << "the second island begins";
    EXPECT_FALSE(Open(phone, false, buy));
    // Only the login is copied, no save. The third device therefore starts with the phone's island
    // from the cloud, and keeps its 403 while the other two move on.
    fs::copy(phone.path / "preferences.json", third.path / "preferences.json");
    EXPECT_FALSE(Open(third, false, Finding(403)));
    EXPECT_TRUE(Open(tablet, false, Finding(300)));
    // The offer is paid on an island and arrives at home, so he has to travel back to the camp
    // before it can be awaited.
    const auto pay = [](DeviceGame& game) {
        PayAnOfferOnAnIsland(game);
        Service<GameScene>().LoadCamp();
        game.Travel();
        AwaitTheOffer(game);
    };
    // The tablet kept its 300 and sent it, so "Cloud" moves the phone to that island, and there
    // the offer is delivered. The third device is asked next and brings the 403 back to the cloud.
    EXPECT_TRUE(Open(phone, false, pay, "Cloud"));
    EXPECT_TRUE(Open(third, false, Finding(403)));
    // The tablet takes that island and saves three times on it, as the phone did before. Still the
    // phone must be asked, because its gems are missing there.
    EXPECT_TRUE(Open(tablet, false, buy, "Cloud"));
    EXPECT_TRUE(Open(phone, false, [](DeviceGame&) { EXPECT_EQ(Gems(), withTheOffer); }));
}

TEST_F(TwoDevices, APurchaseThatComesWhileHeChoosesIsAskedForAgain) {
    ShareOneIsland();
    // Cut off, so the cloud doesn't learn of the payment. The tablet's 300 goes up afterwards, and
    // the phone is asked as soon as it starts.
    Open(phone, true, PayAnOfferOnAnIsland);
    Open(tablet, false, Owning(300));
    DeviceGame game(*servers, phone.path);
    game.Begin();
    ASSERT_TRUE(game.Until([&] { return game.IsAsked(); }));
    AwaitTheOffer(game);
    game.WaitFor("ReceivedWindow");
    game.Tap("ReceivedWindow/Window/Close");
    game.Choose("Cloud");
    // The first choice was made for an island without the gems. It must not be carried out now
    // that they have come; they are still there, and the question returns.
    ASSERT_EQ(Gems(), withTheOffer);
    ASSERT_TRUE(game.Until([&] { return game.IsAsked(); }));
    game.Choose("Cloud"); // now he knows what he leaves
    EXPECT_TRUE(game.Until([] { return DeviceGame::Now().coins == 300; }));
}

// The tablet is only opened and closed, on the first day and without the cloud; the phone is played.
TEST_F(TwoDevices, ASubscriptionsDayIsAskedForOnlyWhenTheOtherDeviceMissedIt) {
    const struct {
        // The tablet gets the gems of day 1 without the cloud. With {2, 2} the phone never played
        // on that day, and with {0, 2} the day is over when the tablet returns, so taking the
        // cloud's island would lose them. With {0, 1} it is still day 1, and they can be had
        // again.
        int phonesDay, tabletsNextDay;
        bool isAsked;
    } cases[] = {{1, 1, false}, {1, 3, false}, {0, 1, false}, {2, 2, true}, {0, 2, true}};
    for (const auto& [phonesDay, tabletsNextDay, isAsked] : cases) {
        ShareOneIsland();
        Open(phone, false, [](DeviceGame& game) {
            Player().AddSubscription({"gems each day", 201, 30});
            game.Own(5);
        });
        Open(tablet, false, Finding(5));
        day = 1;
        // Cut before the visit begins, not by Open after comparing, because the tablet must not
        // reach the cloud at all on this day. Open mends it at its end.
        servers->servers.Fail("/apps", 0);
        Open(tablet, true, [](DeviceGame&) { EXPECT_EQ(Gems(), firstGems + 15); });
        day = phonesDay;
        EXPECT_FALSE(Open(phone, false, Owning(300)));
        day = tabletsNextDay;
        EXPECT_EQ(Open(tablet, false, Finding(isAsked ? 5 : 300)), isAsked) << phonesDay << ", " << day;
        // Back to the first day, since the next case begins with visits of its own.
        day = 0;
    }
}

TEST_F(TwoDevices, WhatElseComesOnlyOnceCountsAsPlay) {
    const std::pair<const char*, void (*)(DeviceGame&)> gifts[] = {
        {"what a film brings",
         [](DeviceGame& game) {
             dynamic_cast<ADManager&>(Service<IADManager>()).Initialize();
             auto watching = WatchVideo("video_shop");
             ASSERT_TRUE(game.Until([&] { return watching.IsFinished(); }));
             ASSERT_TRUE(watching.Result());
         }},
        {"the thanks for an update", [](DeviceGame&) {
             Service<AppVersionUpdateChecker>().SetCurrentTimeAsLastCheck(true);
             Service<AppVersionUpdateChecker>().TakeReward();
         }}};
    for (const auto& [gift, get] : gifts) {
        ShareOneIsland();
        EXPECT_FALSE(Open(tablet, true, Owning(300))) << gift;
        // Getting the gift is all that happens in this visit. If it were not counted, the tablet
        // would not be asked in the next one.
        EXPECT_FALSE(Open(phone, false, get)) << gift;
        EXPECT_TRUE(Open(tablet, false, Finding(300))) << gift;
    }
}

TEST_F(TwoDevices, WhatComesWhileTheCloudsCopyIsBeingTakenIsAskedFor) {
    ShareOneIsland();
    // The tablet's save is carried over in memory, because its own visit is cut off. The phone can
    // then put it into the cloud at the moment that the test needs.
    CloudSaveObject later;
    Open(tablet, true, [&](DeviceGame& game) {
        game.Own(300);
        later = ConstructCloudSave();
    });
    Open(phone, false, [&](DeviceGame& game) {
        SendFromElsewhere(game, later);
        game.Save();
        // The scene moves while the copy from the cloud takes the place of the phone's island.
        // What comes in just then is written into the purse directly and reported as play, without
        // a touch.
        ASSERT_TRUE(game.Until([] { return Service<GameScene>().IsMoving(); }));
        Player().Money->SetMoneyValue(MoneyName::COINS, 400, MoneyCap::Ignored);
        Service<ProgressSaver>().CountAsPlay();
        ASSERT_TRUE(game.Until([] { return !Service<GameScene>().IsMoving(); }));
        // The 400 must have survived the change of scene, and since the cloud's copy doesn't have
        // it, the question follows.
        EXPECT_EQ(DeviceGame::Now().coins, 400);
        EXPECT_TRUE(game.Until([&] { return game.IsAsked(); }));
    });
}

TEST_F(TwoDevices, ClosingSendsThoughAnUntouchedDeviceHasSentMeanwhile) {
    ShareOneIsland();
    Open(phone, false, [](DeviceGame& game) {
        game.Own(300);
        SaveToTheCloud(game);
        // The phone's own copy is sent again: the content is the same, but the cloud's revision
        // has moved on without the phone. Closing must still get the unsaved 400 there.
        SendFromElsewhere(game, *CopyInTheCloud(game).save);
        game.OwnUnsaved(400);
    });
    EXPECT_FALSE(Open(tablet, false, Finding(400)));

    // The same when the cloud could not be reached before.
    {
        servers->servers.Fail("/apps", 0);
        DeviceGame game(*servers, tablet.path);
        // There is no Compare here, as the cloud fails until the play is over. Close has to do the
        // looking and the sending by itself.
        game.Begin();
        game.OwnUnsaved(500);
        servers->servers.Mend();
        game.Close();
    }
    EXPECT_FALSE(Open(phone, false, Finding(500)));
}

TEST_F(TwoDevices, AnAnswerHoldsUntilTheOtherDeviceHasPlayedOn) {
    ShareOneIsland();
    CloudSaveObject seen, playedOn;
    // Two saves of the tablet are kept, the second with one step more than the first. The visit is
    // cut off, so the test decides when each reaches the cloud.
    Open(tablet, true, [&](DeviceGame& game) {
        game.Own(300);
        seen = ConstructCloudSave();
        game.Own(301);
        playedOn = ConstructCloudSave();
    });
    Open(phone, false, [&](DeviceGame& game) {
        game.Own(400);
        SendFromElsewhere(game, seen);
        game.Save();
        ASSERT_TRUE(game.Until([&] { return game.IsAsked(); }));
        const CloudStore store; // the tablet stands open, and saves by itself
        // The same save is sent again under a new revision while the window is still open. His
        // answer must hold against it, because nothing in it was played since.
        CloudBlob again = *Pack(seen);
        again.revision = CopyInTheCloud(game).revision;
        auto sending = store.Replace(Service<ISocialLogin>().Token()->userId, std::move(again));
        ASSERT_TRUE(game.Until([&] { return sending.IsFinished(); }));
        game.Choose("Local");
        ASSERT_TRUE(game.Until([&] { return game.IsAsked() || !Service<CloudSaves>().IsBusy(); }));
        ASSERT_FALSE(game.IsAsked());
        SaveToTheCloud(game);

        // This copy has 301, which he wasn't asked about, so the earlier answer doesn't cover it.
        SendFromElsewhere(game, playedOn);
        game.Save();
        ASSERT_TRUE(game.Until([&] { return game.IsAsked(); }));
        game.Choose("Local");
    });
    EXPECT_TRUE(Open(tablet, false, Finding(301))) << "the other device still asks";
}

// The tablet's 300 reaches the cloud just before the phone is closed. There is no time left to
// ask, so closing must not replace it, whether or not the phone has unsaved play; the phone keeps
// its own amount in either case.
TEST_F(TwoDevices, ClosingLeavesWhatWasPlayedElsewhereInTheCloud) {
    for (const bool isPlayedHere : {false, true}) {
        ShareOneIsland();
        CloudSaveObject elsewhere;
        Open(tablet, true, [&](DeviceGame& game) {
            game.Own(300);
            elsewhere = ConstructCloudSave();
        });
        DeviceGame game(*servers, phone.path);
        game.Begin();
        SendFromElsewhere(game, elsewhere);
        if (isPlayedHere) game.OwnUnsaved(400);
        game.Close();
        EXPECT_FALSE(game.IsAsked());
        EXPECT_EQ(DeviceGame::Now().coins, isPlayedHere ? 400 : phones.coins);
        EXPECT_EQ(CopyInTheCloud(game).save->jsonPlayer.Value, elsewhere.jsonPlayer.Value) << isPlayedHere;
    }
}

TEST_F(TwoDevices, ACopiedFolderGoesOnAsADeviceOfItsOwn) {
    PlayOnBoth();
    fs::remove_all(tablet.path);
    // The copy takes everything with it, saves, login and all. What remains to tell the two apart
    // is where the folders lie.
    fs::copy(phone.path, tablet.path, fs::copy_options::recursive);
    EXPECT_FALSE(Open(tablet, true, Owning(154))) << "the same island, with all that was played on it";
    EXPECT_FALSE(Open(phone, false, [](DeviceGame& game) {
        game.Own(103);
        game.Own(104);
    }));
    // The tablet saved once after the copying and the phone twice, so neither has what the other
    // played, even though the phone was played more.
    EXPECT_TRUE(Open(tablet, false, Finding(154)));
}

TEST_F(TwoDevices, KilledAtAnyStepOneIslandIsWholeAndTheOtherIsNotLost) {
    for (const char* choice : {"Cloud", "Local"}) {
        PlayOnBoth();
        const TestFolder left;
        // Guards the counter and the copying, as disk steps may come from more than one thread.
        std::mutex lock;
        int steps = 0;
        {
            DeviceGame game(*servers, tablet.path);
            // Before each step on the disk the open folder is copied to left/0, left/1 and so on.
            // Each copy is what a device would find if the game had been killed right there.
            beforeDiskStep = [&] {
                const std::scoped_lock one(lock);
                TakeAsItIs(game.folder.path, left / std::to_string(steps++));
            };
            game.Begin();
            ASSERT_TRUE(game.Until([&] { return game.IsAsked(); }));
            game.Choose(choice);
            const Island chosen = choice == std::string("Cloud") ? phones : tablets;
            ASSERT_TRUE(game.Until([&] { return !game.IsAsked() && DeviceGame::Now() == chosen; }));
            game.Save();
            // Waits for a copy that is under way, then takes the hook out before the game and the
            // variables that it refers to are gone.
            const std::scoped_lock one(lock);
            beforeDiskStep = nullptr;
        }
        // With just a few steps the copies would hardly show the middle of a change.
        ASSERT_GT(steps, 10);
        bool isReplaced = false;
        for (int step = 0; step < steps; ++step) {
            const Island found = Saved(left / std::to_string(step));
            // Once the phone's island was found, it must be found in the steps after it, too. A
            // row of 222, 222, 111, 111 is right; going back to 222 fails, and so does a mixed
            // pair, which equals neither.
            isReplaced |= found == phones;
            EXPECT_EQ(found, isReplaced ? phones : tablets) << choice << ", step " << step << " of " << steps;
        }
        EXPECT_EQ(isReplaced, choice == std::string("Cloud"));
        // Starting a game on each copy would take long, so four are picked: with 30 steps these
        // are 0, 10, 20 and 29. The game must start there with the island that the files tell of.
        for (const int step : {0, steps / 3, steps * 2 / 3, steps - 1}) {
            const fs::path data = left / std::to_string(step);
            const Island island = Saved(data);
            DeviceGame game(*servers, data);
            game.Begin();
            game.Play(2);
            EXPECT_EQ(DeviceGame::Now(), island);
        }
    }
}

TEST_F(TwoDevices, WhatDoesNotArriveWholeIsNeverTakenForNothing) {
    PlayOnBoth();
    // Each entry starts its own trouble. They are ended together further down, as it does no harm
    // to mend what wasn't broken.
    const std::pair<const char*, std::function<void()>> troubles[] = {
        {"a cut connection", [this] { servers->servers.Fail("/apps", 0); }},
        {"a server in trouble", [this] { servers->servers.Fail("/apps", 500); }},
        {"a damaged copy", [this] { servers->damages = true; }}};
    for (const auto& [trouble, begin] : troubles) {
        begin();
        DeviceGame game(*servers, tablet.path);
        game.Begin();
        game.Save();
        game.Play(3);
        // While the cloud can't be read, he must neither be asked nor lose his island. That the
        // question comes after mending shows that the failure wasn't taken for an empty cloud or a
        // settled matter.
        EXPECT_FALSE(game.IsAsked()) << trouble;
        EXPECT_EQ(DeviceGame::Now(), tablets) << trouble;
        servers->servers.Mend();
        servers->damages = false;
        game.Save(); // it looks again
        EXPECT_TRUE(game.Until([&] { return game.IsAsked(); })) << trouble;
    }
    DeviceGame game(*servers, phone.path);
    game.Begin();
    game.Compare();
    EXPECT_FALSE(game.IsAsked()) << "the phone's copy is what it was";
    EXPECT_EQ(DeviceGame::Now(), phones);
}

TEST_F(TwoDevices, AnExpiredTokenIsRenewedOnTheWay) {
    PlayOnBoth();
    // The token in the phone's folder is no longer valid when the visit begins. The upload must
    // arrive all the same, and the count of renewals shows how it got there.
    servers->servers.ExpireTokens();
    DeviceGame game(*servers, phone.path);
    game.Begin();
    game.Own(123);
    SaveToTheCloud(game);
    EXPECT_TRUE(Service<ISocialLogin>().IsLoggedIn());
    EXPECT_GT(servers->servers.CountRequests("/accounts/renew"), 0);
}

TEST_F(TwoDevices, ACopyThatIsNoLongerWantedGoesAndDoesNotComeBack) {
    PlayOnBoth();
    int uploads = 0;
    {
        DeviceGame game(*servers, phone.path);
        game.Begin();
        const auto remove = [&] {
            OpenSettings();
            game.Play(1);
            game.Tap("SettingsWindow/Window/Body/General/Account/Remove");
            game.Play(1.5);
            game.Tap("MessageWindow/Window/Buttons/Yes");
            game.Play(1);
        };
        // The first attempt meets a failing server. He must stay logged in then, so that the
        // second attempt can still remove the copy.
        servers->servers.Fail("/apps", 500);
        remove();
        EXPECT_TRUE(game.Until([&] { return game.Find("ConnectionErrorWindow"); }));
        EXPECT_TRUE(Service<ISocialLogin>().IsLoggedIn()) << "the copy is still there";
        game.Tap("ConnectionErrorWindow/Window/Buttons/Yes");
        game.Play(1);
        servers->servers.Mend();
        remove();
        EXPECT_TRUE(game.Until([] { return !Service<ISocialLogin>().IsLoggedIn(); }));
        // Counted after the removal. The save that follows must not add to it, or the copy would
        // be back at once.
        uploads = Uploads();
        game.Save();
        game.Play(1);
        EXPECT_EQ(Uploads(), uploads);
        EXPECT_EQ(DeviceGame::Now(), phones) << "the island itself stays";
    }
    // Who logs in on another device finds nothing to choose from.
    DeviceGame other(*servers, tablet.path);
    other.Begin();
    // The tablet was logged in after its play, and now finds the cloud empty. It sends its own
    // island without being told to, and there is no question.
    EXPECT_TRUE(other.Until([&] { return Uploads() > uploads; }));
    EXPECT_FALSE(other.IsAsked());
}

} // namespace
} // namespace Purrfold
