// The moments of play that have a sound of their own, and the music that goes with the place. Silent until
// the sound binds its own.
//
// What clips they are, how loud and how high, is written in content/AudioDictionary.json.
#pragma once

namespace Purrfold {

enum class GameSound {
    ItemOpenedInCollection,
    LevelComplete,
    LevelCompleteStar1,
    LevelCompleteStar2,
    LevelCompleteStar3,
    LevelCompleteRecord,
    MergeThree,
    MergeFive,
    ItemTap,
    CloudsRevealed,
    KeyCloudsRevealed,
    PremiumCloudsRevealed,
    OpenChest,
    QuestComplete,
    MiracleCreated,
};

class GameSounds {
public:
    virtual ~GameSounds() = default;

    void Play(GameSound sound) { PlayClip(sound, AnyClip); }
    // The clips of a chain rise from step to step.
    void PlayStep(GameSound sound, int step) { PlayClip(sound, step); }
    // By its place, from 0; there are three.
    void PlayStar(int star) {
        if (star >= 0 && star < 3) Play(GameSound(int(GameSound::LevelCompleteStar1) + star));
    }
    // The music changes by itself with the place. A finished level calls this before the map is there.
    virtual void TransitionToMapSceneMusic(float /*seconds*/) {}

protected:
    static constexpr int AnyClip = -1;
    virtual void PlayClip(GameSound, int /*clip*/) {}
};

} // namespace Purrfold
