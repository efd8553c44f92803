// Plays the sounds of the game's moments, and nothing while the player has switched sounds off.
#pragma once

#include "device/audio/AudioDictionary.h"
#include "device/audio/MusicManager.h"
#include "engine/sound/Sounds.h"
#include "engine/time/Scheduler.h"

#include <map>
#include <random>

namespace Purrfold {

class SoundManager final : public GameSounds {
public:
    void PlaySound(const SoundInfo& sound, int clip = AnyClip);
    void PlaySoundDelayed(const SoundInfo& sound, RealSeconds delay);
    void TransitionToMapSceneMusic(float seconds) override {
        Service<MusicManager>().TransitionToMapSceneMusic(RealSeconds{seconds});
    }

protected:
    void PlayClip(GameSound sound, int clip) override {
        PlaySound(Service<AudioDictionary>().Get(sound), clip);
    }

private:
    std::map<const SoundInfo*, SoundSource> _single; // of sounds that never sound twice
    std::minstd_rand _random{std::random_device{}()};
    Lifetime _delayed;
};

} // namespace Purrfold
