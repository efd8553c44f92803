/*
 * Reads a small two-bone wheel from json, plays its clips and compares the rim's place with values
 * worked out by hand. Read makes the shared SkeletonData, a SkeletonPlayer is built on it, Play
 * chooses a clip for a track, and Advance moves time on and sends the signals. The last test
 * leaves the wheel and asks the Skeletons service for the game's own figures.
 */
#include "engine/draw/DrawFixture.h"
#include "engine/draw/SkeletonPlayer.h"

using namespace Purrfold;

namespace {

// The rim rests at (3, 0): its own (2, 0) carried by the hub at (1, 0). Turn keys hold time and
// degrees, move keys hold time, x and y. The numbers expected in the tests follow from these, so a
// change here changes them too.
constexpr const char* wheel = R"({
  "bones": [{"name": "hub", "at": [1, 0]}, {"name": "rim", "parent": "hub", "at": [2, 0]}],
  "slots": [{"name": "rim", "sprite": "{skin}"}],
  "mixTime": 0.2,
  "clips": {
    "rest": {"length": 1},
    "turn": {"length": 1, "bones": {"hub": {"turn": [[0, 0, "linear"], [1, 360]]}}, "events": [[0, "start"], [0.5, "half"]]},
    "lift": {"length": 1, "bones": {"rim": {"move": [[0, 0, 4]]}}}
  }})";

struct SkeletonTest : DrawTest {
    std::vector<std::string> told;
    Connection listening;

    std::shared_ptr<const SkeletonData> Read(const char* json, const std::string& skin = "frame") {
        auto data = SkeletonData::Read(json, "wheel", skin);
        EXPECT_TRUE(data) << data.Reason();
        return std::make_shared<const SkeletonData>(*data);
    }
    static void ExpectRimAt(const SkeletonPlayer& player, Vec2 place) {
        EXPECT_NEAR(player.BoneAt("rim")->offset.x, place.x, 0.001);
        EXPECT_NEAR(player.BoneAt("rim")->offset.y, place.y, 0.001);
    }
};

TEST_F(SkeletonTest, BonesCarryEachOther) {
    SkeletonPlayer player(Read(wheel));
    ExpectRimAt(player, {3, 0});
    EXPECT_TRUE(player.Play("turn"));
    // A quarter of the turn is 90 degrees: the rim's (2, 0) becomes (0, 2), and the hub adds (1,
    // 0).
    player.Advance(0.25f);
    ExpectRimAt(player, {1, 2});
    EXPECT_NEAR(player.Bounds().Center().y, 2, 0.001);
    player.SetTimeScale(2);
    // At double speed 0.125 counts as 0.25, so the hub stands at 180 degrees and the rim at 1 - 2
    // = -1.
    player.Advance(0.125f);
    ExpectRimAt(player, {-1, 0});
}

TEST_F(SkeletonTest, EventsComeOncePerRound) {
    SkeletonPlayer player(Read(wheel));
    std::string heard;
    int rounds = 0;
    const auto listening1 = player.event.Connect([&](const std::string& name) { heard += name + " "; });
    const auto listening2 = player.ended.Connect([&](int) { ++rounds; });
    player.Play("turn");
    // Twenty steps make 2.2 seconds and pass 0, 0.5, 1, 1.5 and 2: five events and two finished
    // rounds. No step ends on a later event's time, so events must be found by what a step passes
    // over.
    for (int i = 0; i < 20; ++i)
        player.Advance(0.11f);
    EXPECT_EQ(heard, "start half start half start ");
    EXPECT_EQ(rounds, 2);
}

TEST_F(SkeletonTest, AClipPlayedOnceStaysAtItsEndUntilTheNextFollows) {
    SkeletonPlayer player(Read(wheel));
    player.Play("turn", Looping::No);
    player.PlayNext("lift");
    player.Advance(0.9f);
    EXPECT_EQ(player.Playing(), "turn");
    player.Advance(0.2f);
    EXPECT_EQ(player.Playing(), "lift");
    // The mix of 0.2 counts from the step that switched clips, so 0.1 later half of the lift's 4
    // is seen. The finished turn stands at 360 degrees, which looks like rest, so x stays 3.
    player.Advance(0.1f); // half mixed
    ExpectRimAt(player, {3, 2});
    player.Advance(0.2f);
    ExpectRimAt(player, {3, 4});
}

TEST_F(SkeletonTest, AHigherTrackOverrulesOnlyWhatItMoves) {
    SkeletonPlayer player(Read(wheel));
    player.Play("turn");
    player.Play("lift", Looping::Yes, 1);
    // The hub still obeys the turn on the lower track: (2, 4) turned by 180 degrees is (-2, -4),
    // and the hub adds (1, 0).
    player.Advance(0.5f);
    ExpectRimAt(player, {-1, -4});
    player.Stop(1);
    // This step is longer than the mixTime of 0.2, so nothing of the lift is left; 270 degrees
    // take (2, 0) to (0, -2).
    player.Advance(0.25f);
    ExpectRimAt(player, {1, -2});
}

TEST_F(SkeletonTest, NewDataGoesOnWithTheSameClip) {
    SkeletonPlayer player(Read(wheel));
    player.Play("turn");
    player.Advance(0.25f);
    // Clip and time carry over to the new data, so the rim is still at 90 degrees without another
    // Advance.
    player.SetData(Read(wheel, "flag"));
    ExpectRimAt(player, {1, 2});
    EXPECT_FALSE(player.Play("fly"));
    EXPECT_EQ(player.Playing(), "turn");
    player.SetData(nullptr);
    player.Advance(1);
    EXPECT_EQ(player.Bounds(), Rect());
}

TEST_F(SkeletonTest, AListenerMayTakeTheDataAway) {
    SkeletonPlayer player(Read(wheel));
    // The event at time 0 is sent from inside Advance, so the data goes while the player is still
    // at work, with the same clip waiting on a second track.
    const auto listening1 = player.event.Connect([&](const std::string&) { player.SetData(nullptr); });
    player.Play("turn");
    player.Play("turn", Looping::Yes, 1);
    player.Advance(0.6f);
    EXPECT_EQ(player.Data(), nullptr);
}

TEST_F(SkeletonTest, ABrokenFileNamesItsFault) {
    const auto reason = [](const char* json) { return SkeletonData::Read(json, "cat", "").Reason(); };
    EXPECT_NE(reason(R"({"bones": [{"name": "a", "parent": "b"}]})").find("no bone is called \"b\""),
              std::string::npos);
    EXPECT_NE(reason("{").find("cat: "), std::string::npos);
}

TEST_F(SkeletonTest, TheGamesFiguresKnowTheClipsTheyAreAskedFor) {
    const std::vector<std::string> cat{
        "idle",  "walk",       "collects_energy", "player_moves_cloud", "going_sleep",
        "sleep", "cat_idle01", "cat_idle02",      "cat_flying_cloud",   "death"};
    const std::vector<std::string> automerger{"cat_idle01",      "cat_idle02",         "walk",
                                              "collects_energy", "player_moves_cloud", "cat_flying_cloud"};
    const std::vector<std::string> enemy{"idle", "walk", "death"};
    const std::vector<std::pair<std::string, std::vector<std::string>>> figures{{"cat/ginger", cat},
                                                                                {"automerger", automerger},
                                                                                {"enemy_raven", enemy},
                                                                                {"enemy_mouse", enemy},
                                                                                {"enemy_slime", enemy}};
    for (const auto& [name, clips] : figures) {
        const auto data = Service<Skeletons>().Get(name);
        ASSERT_TRUE(data) << name;
        for (const auto& clip : clips)
            EXPECT_TRUE(data->FindClip(clip)) << name << " " << clip;
    }
}

} // namespace
