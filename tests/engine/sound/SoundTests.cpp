/*
 * Plays made-up clips through a Mixer without a sound device and measures the samples that it
 * renders. A test starts a SoundSource, then Hear pulls audio out of the mixer, and this pulling
 * is what moves clips, fades and pitch along. Calls to Hear and LoudnessAfter therefore follow on
 * from one another in time. The last test goes through the game's own sound files instead and
 * reads the log.
 */
#include "engine/base/Connection.h"
#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/files/Resources.h"
#include "engine/sound/Sounds.h"
#include "engine/testing/GameContent.h"
#include <filesystem>

#include <cmath>
#include <filesystem>

using namespace Purrfold;

namespace {

struct MixerTest : testing::Test {
    std::shared_ptr<Mixer> mixer = std::make_shared<Mixer>();
    SoundSource sound{mixer, MixerGroup::Sound};

    // Half as loud as can be, for so long.
    static SoundClipPointer Steady(double seconds) {
        // Two samples make a frame, hence the * 2; 16384 of 32768 is the 0.5 that the tests count
        // with.
        return std::make_shared<SoundClip>(
            SoundClip{std::vector<std::int16_t>(std::size_t(seconds * SoundClip::Rate) * 2, 16384)});
    }
    std::vector<std::int16_t> Hear(double seconds) const {
        // Render counts in frames and the buffer in samples, so a piece of 1024 samples asks for
        // 512 frames. The last piece is cut to what is left.
        std::vector<std::int16_t> heard(std::size_t(seconds * SoundClip::Rate) * 2);
        // In pieces, as a device asks for it.
        for (std::size_t at = 0; at < heard.size(); at += 1024)
            mixer->Render(&heard[at], std::min<std::size_t>(1024, heard.size() - at) / 2);
        return heard;
    }
    // How loud it is at the end of that time, 0 to 1.
    float LoudnessAfter(double seconds) const { return float(Hear(seconds).back()) / 32768; }
};

TEST_F(MixerTest, GroupsAreTurnedDownApart) {
    SoundSource music(mixer, MixerGroup::Music);
    sound.SetLoop(true);
    sound.Play(Steady(0.1));
    EXPECT_NEAR(LoudnessAfter(0.3), 0.5, 0.01);
    // The sound group stays silent from here on, so the 0.25 below is the music alone: 0.5, halved
    // by -6.02 dB.
    mixer->SetParameter("SoundVolume", -80);
    EXPECT_EQ(LoudnessAfter(0.1), 0);
    music.SetLoop(true);
    music.Play(Steady(0.1));
    mixer->SetParameter("MusicVolume", -6.02f);
    EXPECT_NEAR(LoudnessAfter(0.1), 0.25, 0.01);
    mixer->SetMasterVolume(0);
    EXPECT_EQ(LoudnessAfter(0.1), 0);
}

TEST_F(MixerTest, AClipEndsInItsTimeWhichThePitchChanges) {
    // At double pitch one second of clip lasts 0.5 s, so the two looks below fall at 0.49 s and
    // 0.51 s.
    sound.SetPitch(2);
    sound.Play(Steady(1));
    EXPECT_GT(LoudnessAfter(0.49), 0);
    EXPECT_TRUE(sound.IsPlaying());
    EXPECT_EQ(LoudnessAfter(0.02), 0);
    EXPECT_FALSE(sound.IsPlaying());
}

TEST_F(MixerTest, FadesTakeTheirTime) {
    sound.SetLoop(true);
    sound.SetVolume(0);
    sound.Play(Steady(0.1));
    // After 1 of the 2 s the volume is 0.5, which leaves 0.5 * 0.5 = 0.25 of this clip; 2.1 s is
    // past the end of the fade.
    sound.FadeTo(1, {2});
    EXPECT_NEAR(LoudnessAfter(1), 0.25, 0.01);
    EXPECT_NEAR(sound.Volume(), 0.5, 0.01);
    EXPECT_NEAR(LoudnessAfter(1.1), 0.5, 0.01);
}

TEST_F(MixerTest, StoppingDoesNotClickAndASourceThatIsGoneIsSilent) {
    sound.SetLoop(true);
    sound.Play(Steady(1));
    Hear(0.1);
    // Assigning over the source ends the old one in mid-clip, without a call to stop it.
    sound = SoundSource(mixer, MixerGroup::Sound);
    const auto heard = Hear(0.1);
    // i - 2 is the previous sample of the same channel. Falling from 16384 in steps of at most 200
    // takes 82 frames or more.
    for (std::size_t i = 2; i < heard.size(); ++i)
        ASSERT_LE(std::abs(heard[i] - heard[i - 2]), 200) << i;
    EXPECT_EQ(heard.back(), 0);
}

TEST_F(MixerTest, ACrowdIsPressedTogetherNotTurnedOver) {
    std::vector<SoundSource> crowd;
    for (int i = 0; i < 12; ++i)
        crowd.emplace_back(mixer, MixerGroup::Sound).Play(Steady(1));
    // Twelve times 16384 is 196608, far above the 32767 that a sample can hold; simply cut to 16
    // bits it would come out as 0.
    for (const auto sample : Hear(0.1))
        ASSERT_GT(sample, 30000);
}

TEST(SoundsTest, EverySoundOfTheGameLoadsAndPlaysWithoutADevice) {
    GameContext context;
    std::string logged;
    Service<LogHub>().SetConsole(false);
    const auto listening = Service<LogHub>().Listen([&](const LogLine& line) {
        if (line.type == LogType::Error) logged += line.message + "\n";
    });
    Service<Resources>().AddFirst(GameContent());
    auto& sounds = Service<Sounds>();
    const auto folder = Service<Resources>().Find("Sounds/button", "ogg").value().parent_path();
    for (const auto& file : std::filesystem::directory_iterator(folder))
        EXPECT_TRUE(sounds.Clip(file.path().stem())) << file.path();
    sounds.Play("button", {.minPitch = 0.9f, .maxPitch = 1.1f});
    EXPECT_EQ(logged, "");
    // Two tries, one expected line: the second failure is not logged again.
    for (int i = 0; i < 2; ++i)
        sounds.Play("bark");
    EXPECT_EQ(logged, "[Sounds] \"bark\" cannot be loaded: no such file\n");
}

} // namespace
