// The game's sounds by name, and the device that plays them. Without a device the game runs on in silence.
//
//     Service<Sounds>().Play("merge", {.minPitch = 0.95f, .maxPitch = 1.05f});
#pragma once

#include "engine/sound/Mixer.h"

#include <map>
#include <random>
#include <string>

namespace Purrfold {

struct SoundOptions {
    float volume = 1;
    float minPitch = 1, maxPitch = 1; // drawn anew each time
    MixerGroup group = MixerGroup::Sound;
};

class Sounds {
public:
    Sounds();
    ~Sounds();
    Sounds(const Sounds&) = delete;
    Sounds& operator=(const Sounds&) = delete;

    // Once, over whatever sounds already.
    void Play(const std::string& name, const SoundOptions& options = {});
    // For what loops, fades or must be stopped.
    SoundSource NewSource(MixerGroup group = MixerGroup::Sound) const { return {_mixer, group}; }

    // `content/Sounds/NAME.ogg`. Short ones are kept once loaded, music only while somebody plays it. None,
    // and one line in the log, when it can't be had.
    SoundClipPointer Clip(const std::string& name);

    Mixer& Volumes() { return *_mixer; }

private:
    std::shared_ptr<Mixer> _mixer = std::make_shared<Mixer>();
    std::map<std::string, SoundClipPointer> _clips;
    std::map<std::string, std::weak_ptr<const SoundClip>> _music;
    // Its own: how often something sounds must not change what the game draws.
    std::minstd_rand _random;
    bool _open = false;
};

} // namespace Purrfold
