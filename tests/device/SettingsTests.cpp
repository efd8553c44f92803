/*
 * Checks which music track plays in which scene and that the sound files named in the audio
 * dictionary can be loaded. Enter moves the player to a place and returns the track that the music
 * manager has chosen by then.
 */
#include "device/audio/SoundManager.h"
#include "engine/files/Preferences.h"
#include "engine/scene/Stage.h"
#include "state/StateTest.h"
#include "state/events/EventStateList.h"
#include "state/outside/AudioMixer.h"
#include "state/settings/SettingsPreset.h"

using namespace Purrfold;

namespace {

struct MusicTest : StateTest {
    MusicTest() {
        NewPlayer();
        StartSettings();
        // Asked for here without using the result, so that the manager is there before the first
        // scene is announced.
        Service<MusicManager>();
    }
    // The place has to be set before sceneLoaded is given, since the track is chosen for the place
    // found then.
    std::string Enter(SceneKind place) {
        Service<Location>().Scene = place;
        Service<Stage>().sceneLoaded();
        Service<Stage>().Frame({0.05});
        return Service<MusicManager>().Track();
    }
};

TEST_F(MusicTest, EachPlaceHasItsOwn) {
    EXPECT_EQ(Enter(SceneKind::Camp), "music_camp");
    EXPECT_EQ(Enter(SceneKind::Map), "music_map");
    Service<Location>().SetLevel("level_3");
    EXPECT_EQ(Enter(SceneKind::Level), "music_level");
    EXPECT_EQ(Enter(SceneKind::Event), "music_event");
    EXPECT_EQ(Enter(SceneKind::Nursery), "") << "it is quiet there";
}

TEST_F(MusicTest, AFinishedLevelLeadsOverToTheMap) {
    Enter(SceneKind::Camp);
    // The track changes with this call, before the map is entered, and entering the map keeps it.
    Service<SoundManager>().TransitionToMapSceneMusic(1);
    EXPECT_EQ(Service<MusicManager>().Track(), "music_map");
    EXPECT_EQ(Enter(SceneKind::Map), "music_map");
}

TEST_F(MusicTest, EveryClipIsThere) {
    const auto& dictionary = Service<AudioDictionary>();
    auto& sounds = Service<Sounds>();
    for (const auto* tracks : {&dictionary.CampMusic, &dictionary.MapMusic, &dictionary.LevelMusic,
                               &dictionary.SpeedLevelMusic, &dictionary.EventDefaultMusic}) {
        ASSERT_FALSE(tracks->empty());
        for (const std::string& track : *tracks)
            EXPECT_TRUE(sounds.Clip(track)) << track;
    }
    // Walks through the sounds by number, so CloudsRevealed has to stay the last one and the
    // numbers must have no holes; a sound added behind it would not be checked.
    for (int i = 0; i <= int(GameSound::CloudsRevealed); ++i) {
        const SoundInfo& info = dictionary.Get(GameSound(i));
        EXPECT_FALSE(info.Clips.empty()) << i;
        for (const std::string& clip : info.Clips)
            EXPECT_TRUE(sounds.Clip(clip)) << clip;
    }
}

} // namespace
