/*
 * Checks the ad manager against a provider that the test plays by hand. Ask starts a show as a
 * task; the test then fires the provider's signals with the number of that show and lets frames
 * pass. The outcome is added to ends, either as a reward or as the text of the error, so the order
 * of outcomes can be compared.
 */
#include "engine/files/Preferences.h"
#include "engine/sound/Sounds.h"
#include "shop/ShopGame.h"
#include "shop/ads/ADManager.h"

using namespace Purrfold;

namespace {

// An ad provider that shows nothing. The test sets whether it is available or capped, and sends
// rewards, closings and failures itself.
struct TestAds final : AdsService {
    bool isAvailable = true;
    std::string capped;
    std::vector<std::string> shown;

    void Initialize(const std::string&, const std::string&) override {}
    bool IsAvailable() const override { return isAvailable; }
    bool IsCapped(std::string_view placement) const override { return placement == capped; }
    int Show(const std::string& placement) override {
        shown.push_back(placement);
        // Sent from inside Show, so the manager hears of the opening before it has the number of
        // the show.
        opened();
        // Shows are numbered from 1 in the order they begin; the tests use these numbers in their
        // signals.
        return int(shown.size());
    }
};

struct AdsTest : StateTest {
    // The manager made in the constructor takes ownership through its unique_ptr. This reference
    // is only for steering and must not be deleted.
    TestAds& service = *new TestAds;
    PlayerJState& player = NewPlayer();
    std::vector<std::string> ends;

    AdsTest() {
        StartSettings();
        context.Bind<IADManager>(std::make_unique<ADManager>(std::unique_ptr<AdsService>(&service)));
        Service<IADManager>().Initialize();
    }
    void Ask(const std::string& placement) {
        // Test and name are passed as parameters, because the coroutine keeps those in its frame.
        // Captures would live in the temporary lambda, which is gone before the video ends.
        Spawn([](AdsTest& test, std::string name) -> Task<> {
            try {
                const ADSettings watched = co_await Service<IADManager>().Show(name);
                test.ends.push_back("rewarded " + watched.Name);
            } catch (const VideoRewardsException& error) {
                test.ends.push_back(error.what());
            }
        }(*this, placement))
            .Release();
        // Time for an immediate refusal to reach ends before Ask returns.
        Pass(0.1);
    }
    // Runs the stage in steps of 0.05 seconds, so 0.1 gives two frames.
    void Pass(double seconds) {
        for (double left = seconds; left > 0; left -= 0.05)
            Service<Stage>().Frame({0.05});
    }
    // Builds the expected error text letter for letter; parts not given stay empty, as in
    // "VideoRewardsError [Code: BUSY, ProviderErrorCode: , Description:]".
    static std::string Error(const std::string& code, const std::string& number = "",
                             const std::string& text = "") {
        return "VideoRewardsError [Code: " + code + ", ProviderErrorCode: " + number +
               ", Description:" + text + "]";
    }
};

constexpr const char* unavailable = "PLACEMENT_CONTENT_CAPPED_OR_SERVICE_NOT_AVALIABLE";

TEST_F(AdsTest, AWatchedVideoPaysItsPlacementAndWhoeverAsked) {
    player.SetPower(5);
    auto& volumes = Service<Sounds>().Volumes();
    volumes.SetMasterVolume(0.6f);
    Ask("advertising_placement_name");
    EXPECT_EQ(volumes.MasterVolume(), 0);
    service.rewarded(1, "advertising_placement_name");
    service.closed(1);
    Pass(2);
    EXPECT_EQ(ends, std::vector<std::string>{"rewarded advertising_placement_name"});
    // The placement's own row adds 10 to the 5 set above.
    EXPECT_EQ(player.Power(), 15);
    EXPECT_FLOAT_EQ(volumes.MasterVolume(), 0.6f);
    Ask("nobody_knows_it");
    // No closing follows this time: the reward alone ends the wait.
    service.rewarded(2, "nobody_knows_it");
    Pass(0.1);
    EXPECT_EQ(ends.back(), "rewarded nobody_knows_it") << "a placement without a row pays nothing by itself";
}

TEST_F(AdsTest, ClosedEarlyItEndsAndALateRewardIsNotTakenForTheNext) {
    Ask("video_chest");
    service.closed(1);
    // After the closing the show is still open for a reward at 0.5 seconds, but has ended by 1.5.
    Pass(0.5);
    EXPECT_TRUE(ends.empty()) << "a reward may still come";
    Pass(1);
    EXPECT_EQ(ends, std::vector{Error("EXPIRED", "", "closed before its reward")});
    Ask("video_lamp");
    // The number belongs to the first show, so the second must go on waiting.
    service.rewarded(1, "video_chest");
    Pass(0.1);
    EXPECT_EQ(ends.size(), 1u);
    service.rewarded(2, "video_lamp");
    Pass(0.1);
    EXPECT_EQ(ends.back(), "rewarded video_lamp");
}

TEST_F(AdsTest, AfterAnEarlyEndTheNextCanBeginAtOnce) {
    Ask("video_chest");
    service.closed(1);
    Ask("video_lamp");
    // A new request cuts the wait short, and the error then carries no description.
    EXPECT_EQ(ends, std::vector{Error("EXPIRED")});
    Pass(2);
    service.rewarded(2, "video_lamp");
    Pass(0.1);
    EXPECT_EQ(ends.back(), "rewarded video_lamp");
}

TEST_F(AdsTest, OneAtATimeUntilItHasExpired) {
    Ask("video_chest");
    Wait(10);
    Ask("video_lamp");
    EXPECT_EQ(ends, std::vector{Error("BUSY")});
    // 10 + 51 seconds since the first show: it was still busy at 10 and has expired by 61.
    Wait(51);
    Ask("video_lamp");
    EXPECT_EQ(ends, (std::vector{Error("BUSY"), Error("EXPIRED")}));
    // Three requests but two shows: the busy one never reached the provider.
    EXPECT_EQ(service.shown, (std::vector<std::string>{"video_chest", "video_lamp"}));
}

TEST_F(AdsTest, SaysWhyThereIsNone) {
    service.capped = "video_chest";
    EXPECT_FALSE(Service<IADManager>().ContentHasAvailable("video_chest"));
    EXPECT_TRUE(Service<IADManager>().ContentHasAvailable("video_lamp"));
    Ask("video_chest");
    Ask("video_lamp");
    // The capped request was refused before any Show, so the lamp's show is number 1.
    service.showFailed(1, 509, "no film");
    Pass(0.1);
    EXPECT_EQ(ends, (std::vector{Error(unavailable), Error(unavailable, "509", "no film")}));
    // Starts as true, so only a delivered signal can make it false.
    bool isAvailable = true;
    const Connection following =
        Service<IADManager>().IsRewardedVideoAvailable().Subscribe([&](bool now) { isAvailable = now; });
    service.availabilityChanged(false);
    EXPECT_FALSE(isAvailable);
}

} // namespace
